# app_module(<name> <QML uri> [SOURCES ...] [QML_FILES ...] [SINGLETONS ...] [LINK ...] [USES ...])
# One folder below src/ is one static library with its QML module. LINK names libraries, USES the QML modules that its
# QML files import. SINGLETONS are QML files that the program has once.
function(app_module name uri)
    cmake_parse_arguments(M "" "" "SOURCES;QML_FILES;SINGLETONS;LINK;USES" ${ARGN})
    if(NOT CMAKE_BUILD_TYPE STREQUAL "Release")
        set(cache NO_CACHEGEN)
    endif()
    set_source_files_properties(${M_SINGLETONS} PROPERTIES QT_QML_SINGLETON_TYPE TRUE)
    qt_add_library(${name} STATIC)
    qt_add_qml_module(${name} URI ${uri} VERSION 1.0 RESOURCE_PREFIX /qt/qml ${cache}
        DEPENDENCIES QtQuick ${M_USES} SOURCES ${M_SOURCES} QML_FILES ${M_QML_FILES} ${M_SINGLETONS})
    target_link_libraries(${name} PUBLIC base ${M_LINK})
    target_precompile_headers(${name} REUSE_FROM base)
endfunction()

# app_test(<name> SOURCES ... LINK ...): one GoogleTest program, run without a screen.
function(app_test name)
    cmake_parse_arguments(T "" "" "SOURCES;LINK" ${ARGN})
    add_executable(${name} ${T_SOURCES})
    target_link_libraries(${name} PRIVATE testing ${T_LINK})
    target_precompile_headers(${name} REUSE_FROM base)
    add_test(NAME ${name} COMMAND ${name})
    set_tests_properties(${name} PROPERTIES ENVIRONMENT "QT_QPA_PLATFORM=offscreen;LC_ALL=C.UTF-8" TIMEOUT 120)
endfunction()
