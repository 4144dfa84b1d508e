# A folder's files need no list: whatever lies in it belongs to it.
function(files_of_folder result)
    list(TRANSFORM ARGN PREPEND ${CMAKE_CURRENT_SOURCE_DIR}/)
    file(GLOB found RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} CONFIGURE_DEPENDS ${ARGN})
    set(${result} ${found} PARENT_SCOPE)
endfunction()

# Headers that are compiled once: those of `base`, and for whatever stands on `session` its own, which hold them.
function(use_precompiled_headers target)
    if(target STREQUAL "session")
        target_precompile_headers(session PRIVATE pch.h)
    elseif("session" IN_LIST ARGN OR "app" IN_LIST ARGN)
        target_precompile_headers(${target} REUSE_FROM session)
    else()
        target_precompile_headers(${target} REUSE_FROM base)
    endif()
endfunction()

# app_library(<name> LINK ...): one folder below src/ that QML knows nothing of.
function(app_library name)
    cmake_parse_arguments(L "" "" "LINK" ${ARGN})
    files_of_folder(sources *.cpp *.h)
    qt_add_library(${name} STATIC ${sources})
    target_link_libraries(${name} PUBLIC base ${L_LINK})
    target_precompile_headers(${name} REUSE_FROM base)
endfunction()

# app_module(<name> <QML uri> [SINGLETONS ...] [LINK ...] [USES ...])
# One folder below src/ is one static library with its QML module. Its files may lie in folders of their own, by subject: the module
# knows QML files by name alone. LINK names libraries, USES the QML modules that its QML files import. SINGLETONS are QML files that
# the program has once.
function(app_module name uri)
    cmake_parse_arguments(M "" "" "SINGLETONS;LINK;USES" ${ARGN})
    files_of_folder(M_SOURCES *.cpp *.h */*.cpp */*.h)
    list(REMOVE_ITEM M_SOURCES main.cpp pch.h)
    files_of_folder(M_QML_FILES *.qml */*.qml)
    list(REMOVE_ITEM M_QML_FILES ${M_SINGLETONS} "")
    if(NOT CMAKE_BUILD_TYPE STREQUAL "Release")
        set(cache NO_CACHEGEN)
    endif()
    set_source_files_properties(${M_SINGLETONS} PROPERTIES QT_QML_SINGLETON_TYPE TRUE)
    foreach(file ${M_QML_FILES} ${M_SINGLETONS})
        get_filename_component(plain ${file} NAME)
        set_source_files_properties(${file} PROPERTIES QT_RESOURCE_ALIAS ${plain})
    endforeach()
    qt_add_library(${name} STATIC)
    qt_add_qml_module(${name} URI ${uri} VERSION 1.0 RESOURCE_PREFIX /qt/qml ${cache}
        DEPENDENCIES QtQuick ${M_USES} SOURCES ${M_SOURCES} QML_FILES ${M_QML_FILES} ${M_SINGLETONS})
    # No C++ from QML: what Qt 6.4 makes of dates and of `??` reckons otherwise than the same QML interpreted.
    set_target_properties(${name} PROPERTIES QT_QMLCACHEGEN_ARGUMENTS --only-bytecode)
    target_link_libraries(${name} PUBLIC base ${M_LINK})
    use_precompiled_headers(${name} ${M_LINK})
    # What Qt writes to register types includes their headers by name alone.
    list(FILTER M_SOURCES INCLUDE REGEX /)
    list(TRANSFORM M_SOURCES REPLACE "/[^/]*$" "" OUTPUT_VARIABLE subjects)
    list(REMOVE_DUPLICATES subjects)
    target_include_directories(${name} PRIVATE ${subjects})
    if(M_QML_FILES)
        string(REPLACE "." "_" module ${uri})
        set(resources ${CMAKE_CURRENT_BINARY_DIR}/.rcc)
        qml_lint_test(${name} OPTIONS --resource ${resources}/qmake_${module}.qrc --resource ${resources}/${name}_raw_qml_0.qrc
            FILES ${M_QML_FILES} ${M_SINGLETONS})
    endif()
endfunction()

# qml_lint_test(<name> [OPTIONS ...] FILES ...): passes when qmllint has nothing to say about the files.
function(qml_lint_test name)
    cmake_parse_arguments(L "" "" "OPTIONS;FILES" ${ARGN})
    # An id in a contentItem is fine: our controls are not restyled by others.
    add_test(NAME ${name}_qmllint COMMAND Qt6::qmllint --deferred-property-id disable -I ${QT_QML_OUTPUT_DIRECTORY} ${L_OPTIONS} ${L_FILES}
        WORKING_DIRECTORY ${CMAKE_CURRENT_SOURCE_DIR})
    set_tests_properties(${name}_qmllint PROPERTIES FAIL_REGULAR_EXPRESSION "Warning;Error;Info")
endfunction()

# Seconds. It ends what hangs, and must never end what is slow: tests take seconds here, minutes on a busy machine.
set(test_time_limit 1200)

# app_test(<folder> LINK ...): the *_test.cpp files of a folder below tests/ as one GoogleTest program, run without a screen.
function(app_test folder)
    cmake_parse_arguments(T "" "" "LINK" ${ARGN})
    set(name ${folder}_test)
    files_of_folder(sources ${folder}/*_test.cpp)
    list(REMOVE_ITEM sources ${left_out} "")
    add_executable(${name} ${sources})
    target_link_libraries(${name} PRIVATE testing ${T_LINK})
    use_precompiled_headers(${name} ${T_LINK})
    add_test(NAME ${name} COMMAND ${name})
    set_tests_properties(${name} PROPERTIES ENVIRONMENT "QT_QPA_PLATFORM=offscreen;LC_ALL=C.UTF-8" TIMEOUT ${test_time_limit})
endfunction()

# app_ui_test(<name> FOLDERS <folder> ... [SOURCES ...] LINK ...): one program that runs the tst_*.qml files of folders without a
# screen, each as a test of its own, side by side and in a shop of its own. LINK names modules; SOURCES replace testing/uitestmain.cpp
# where the pages need more than the controls. A warning is a failure. Keys have a delay, because one that is let go and pressed again in
# the same millisecond counts as held.
function(app_ui_test name)
    cmake_parse_arguments(T "" "" "FOLDERS;SOURCES;LINK" ${ARGN})
    if(NOT T_SOURCES)
        set(T_SOURCES ${PROJECT_SOURCE_DIR}/tests/testing/uitestmain.cpp)
    endif()
    list(TRANSFORM T_LINK APPEND plugin OUTPUT_VARIABLE plugins)
    add_executable(${name} ${T_SOURCES} ${PROJECT_SOURCE_DIR}/tests/testing/uitest.h)
    target_include_directories(${name} PRIVATE ${PROJECT_SOURCE_DIR}/tests)
    target_link_libraries(${name} PRIVATE ${T_LINK} ${plugins} testkeys testkeysplugin Qt6::QuickTest)
    use_precompiled_headers(${name} ${T_LINK})
    add_dependencies(${name} silentsound paperlessprinters fakedevices)
    foreach(folder ${T_FOLDERS})
        files_of_folder(pages ${folder}/tst_*.qml)
        foreach(page ${pages})
            string(REGEX REPLACE "^.*/tst_(.*)\\.qml$" "pages_${folder}_\\1" test ${page})
            add_test(NAME ${test} COMMAND ${name} -input ${CMAKE_CURRENT_SOURCE_DIR}/${page})
            set_tests_properties(${test} PROPERTIES ENVIRONMENT "QT_QPA_PLATFORM=offscreen;QT_QUICK_BACKEND=software;LC_ALL=C.UTF-8"
                TIMEOUT ${test_time_limit} FAIL_REGULAR_EXPRESSION "QWARN;QCRITICAL")
        endforeach()
    endforeach()
endfunction()
