# Warnings, and what keeps a build short: ccache, a linker that is fast, small debug information.
add_compile_options(-Wall -Wextra -Wno-missing-field-initializers -Winvalid-pch)

if(WIN32)
    add_compile_definitions(NOMINMAX) # else its headers take std::min and std::max apart
endif()

find_program(CCACHE ccache)
if(CCACHE)
    # Without the timestamp a precompiled header is the same file in every build folder, so ccache can answer.
    add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
    # Else qWarning in a header puts the path of its clone into the precompiled text.
    add_compile_options("-fmacro-prefix-map=${CMAKE_SOURCE_DIR}/=")
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env
        CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
        CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1 ${CMAKE_SOURCE_DIR}/scripts/compile)
endif()

find_program(LLD NAMES ld.lld-16 ld.lld)
if(LLD)
    add_link_options(--ld-path=${LLD})
endif()

set(CMAKE_CXX_FLAGS_DEBUG "-O0 -g1")

if(TALVORO_SANITIZE)
    add_compile_options(-fsanitize=address,undefined -fno-sanitize=vptr -fno-omit-frame-pointer)
    add_link_options(-fsanitize=address,undefined)
endif()
