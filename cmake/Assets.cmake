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

add_executable(packassets tools/packassets.cpp src/base/assetcipher.cpp)
target_include_directories(packassets PRIVATE src)
target_link_libraries(packassets PRIVATE Qt6::Core OpenSSL::Crypto)

file(GLOB_RECURSE asset_files CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/*)
add_custom_command(OUTPUT ${assets_folder}/qrc_assets.cpp
    COMMAND ${CMAKE_COMMAND} -E rm -rf ${assets_folder}/assets_encrypted
    COMMAND packassets ${CMAKE_SOURCE_DIR}/assets ${assets_folder} ${asset_key}
    COMMAND Qt6::rcc --name assets --no-compress ${assets_folder}/assets.qrc -o ${assets_folder}/qrc_assets.cpp
    DEPENDS packassets ${asset_files}
    COMMENT "Enciphering assets" VERBATIM)
add_library(assets STATIC ${assets_folder}/qrc_assets.cpp)
target_include_directories(assets INTERFACE ${assets_folder})
target_link_libraries(assets PRIVATE Qt6::Core)
