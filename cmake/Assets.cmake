# The files below assets/ go into the program enciphered. The key is this build's own: give one, or each build folder
# makes its own.
set(ASSET_ENCRYPTION_KEY "" CACHE STRING "32 bytes in Base64 that encipher the assets; empty: a fresh key for this build folder")
set(assets_folder ${CMAKE_BINARY_DIR}/assets)
set(asset_key_file ${assets_folder}/key)
if(ASSET_ENCRYPTION_KEY)
    file(WRITE ${asset_key_file} ${ASSET_ENCRYPTION_KEY})
elseif(NOT EXISTS ${asset_key_file})
    execute_process(COMMAND openssl rand -base64 32 OUTPUT_VARIABLE key OUTPUT_STRIP_TRAILING_WHITESPACE COMMAND_ERROR_IS_FATAL ANY)
    file(WRITE ${asset_key_file} ${key})
endif()
file(READ ${asset_key_file} asset_key)
file(CONFIGURE OUTPUT ${assets_folder}/assetkey.h CONTENT "#pragma once\ninline constexpr char assetKeyBase64[] = \"@asset_key@\";\n" @ONLY)

if(CMAKE_CROSSCOMPILING)
    include(ExternalProject)
    set(packassets ${CMAKE_BINARY_DIR}/tools/packassets)
    ExternalProject_Add(tools SOURCE_DIR ${CMAKE_SOURCE_DIR}/tools BINARY_DIR ${CMAKE_BINARY_DIR}/tools BUILD_BYPRODUCTS ${packassets}
        CMAKE_ARGS -DCMAKE_CXX_COMPILER=${CMAKE_CXX_COMPILER} INSTALL_COMMAND "")
    add_executable(packassets IMPORTED GLOBAL)
    set_target_properties(packassets PROPERTIES IMPORTED_LOCATION ${packassets})
    add_dependencies(packassets tools)
else()
    add_subdirectory(tools)
endif()

# asset_library(<name> <folder>): the files of a folder, enciphered, as a library that AssetBundle reads from.
# The second pass of rcc puts the bytes into the compiled object: as C++ source they would take seconds to compile.
function(asset_library name folder)
    set(packed ${CMAKE_BINARY_DIR}/${name})
    set(rcc Qt6::rcc --name ${name} --no-compress ${packed}/list.qrc)
    file(GLOB_RECURSE files CONFIGURE_DEPENDS ${folder}/*)
    add_custom_command(OUTPUT ${packed}/room.cpp
        COMMAND ${CMAKE_COMMAND} -E rm -rf ${packed}/assets_encrypted
        COMMAND packassets ${folder} ${packed}/list.qrc ${asset_key}
        COMMAND ${rcc} --pass 1 --output ${packed}/room.cpp
        DEPENDS packassets ${files}
        COMMENT "Enciphering ${name}" VERBATIM)
    add_library(${name}_room OBJECT ${packed}/room.cpp)
    set_target_properties(${name}_room PROPERTIES AUTOMOC OFF)
    set(object ${packed}/${name}${CMAKE_CXX_OUTPUT_EXTENSION})
    add_custom_command(OUTPUT ${object}
        COMMAND ${rcc} --pass 2 --temp $<TARGET_OBJECTS:${name}_room> --output ${object}
        DEPENDS ${name}_room $<TARGET_OBJECTS:${name}_room> VERBATIM)
    add_library(${name} STATIC ${object})
    set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX)
endfunction()

asset_library(assets ${CMAKE_SOURCE_DIR}/assets)
target_include_directories(assets INTERFACE ${assets_folder})
