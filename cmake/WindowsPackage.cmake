# What shops get: `cmake --build --preset windows --target package` makes an archive. Its folder runs wherever it is put.
set(modules talvoro-sound talvoro-printers talvoro-devices talvoro-mail)
install(TARGETS talvoro-pos ${modules} RUNTIME DESTINATION . LIBRARY DESTINATION .)
install(FILES cmake/qt.conf DESTINATION .)
install(DIRECTORY assets/licences/ DESTINATION licences)
foreach(work fonts/Almarai-OFL.txt icons/LICENSE flags/LICENSE)
    string(REPLACE / - name ${work})
    install(FILES assets/${work} DESTINATION licences RENAME ${name})
endforeach()

set(qt ${QT6_INSTALL_PREFIX})
foreach(kind platforms imageformats multimedia printsupport tls)
    install(DIRECTORY ${qt}/${QT6_INSTALL_PLUGINS}/${kind} DESTINATION plugins OPTIONAL)
endforeach()
foreach(module QtQml QtQuick)
    install(DIRECTORY ${qt}/${QT6_INSTALL_QML}/${module} DESTINATION qml)
endforeach()

# The libraries that all of these need. Those of Windows itself can't be found when it is built elsewhere.
list(TRANSFORM modules REPLACE ".+" "$<TARGET_FILE:\\0>")
install(CODE "
    set(CMAKE_GET_RUNTIME_DEPENDENCIES_PLATFORM windows+pe)
    set(CMAKE_GET_RUNTIME_DEPENDENCIES_TOOL objdump)
    set(CMAKE_GET_RUNTIME_DEPENDENCIES_COMMAND \"${CMAKE_OBJDUMP}\")
    file(GLOB_RECURSE parts \"\${CMAKE_INSTALL_PREFIX}/plugins/*.dll\" \"\${CMAKE_INSTALL_PREFIX}/qml/*.dll\")
    file(GET_RUNTIME_DEPENDENCIES EXECUTABLES \"$<TARGET_FILE:talvoro-pos>\" MODULES \"${modules}\" \${parts}
        DIRECTORIES \"${qt}/bin\" POST_INCLUDE_REGEXES \"^${qt}\" POST_EXCLUDE_REGEXES .
        RESOLVED_DEPENDENCIES_VAR libraries UNRESOLVED_DEPENDENCIES_VAR others)
    list(FILTER others INCLUDE REGEX \"^(lib|Qt)\")
    if(others)
        message(FATAL_ERROR \"${qt}/bin lacks \${others}\")
    endif()
    file(INSTALL \${libraries} DESTINATION \"\${CMAKE_INSTALL_PREFIX}\")")

set(CPACK_GENERATOR ZIP)
set(CPACK_PACKAGE_FILE_NAME "Talvoro POS ${PROJECT_VERSION}")
set(CPACK_STRIP_FILES ON)
include(CPack)
