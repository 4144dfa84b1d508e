# Windows: with the Clang that is installed there, or across from Debian, with Clang on its MinGW.
if(CMAKE_HOST_WIN32)
    set(CMAKE_CXX_COMPILER clang++)
    return()
endif()
set(CMAKE_SYSTEM_NAME Windows)
set(CMAKE_SYSTEM_PROCESSOR x86_64)
set(triple x86_64-w64-mingw32)
set(CMAKE_CXX_COMPILER clang++-16)
set(CMAKE_CXX_COMPILER_TARGET ${triple})
set(CMAKE_AR /usr/bin/${triple}-ar CACHE FILEPATH "")
set(CMAKE_RANLIB /usr/bin/${triple}-ranlib CACHE FILEPATH "")
set(CMAKE_RC_COMPILER ${triple}-windres)

# Clang doesn't see where Debian has the C++ library, whose variables of threads are those of GCC.
execute_process(COMMAND ${triple}-g++-posix -print-libgcc-file-name OUTPUT_VARIABLE gcc COMMAND_ERROR_IS_FATAL ANY)
cmake_path(GET gcc PARENT_PATH gcc)
set(CMAKE_CXX_FLAGS_INIT "-femulated-tls -stdlib++-isystem ${gcc}/include/c++ -stdlib++-isystem ${gcc}/include/c++/${triple}")
foreach(kind EXE SHARED MODULE)
    set(CMAKE_${kind}_LINKER_FLAGS_INIT "-B${gcc} -L${gcc} -pthread")
endforeach()

set(CMAKE_FIND_ROOT_PATH /usr/${triple} ${CMAKE_PREFIX_PATH})
set(CMAKE_FIND_ROOT_PATH_MODE_PROGRAM NEVER)
set(CMAKE_FIND_ROOT_PATH_MODE_INCLUDE ONLY)
set(CMAKE_FIND_ROOT_PATH_MODE_LIBRARY ONLY)
set(CMAKE_FIND_ROOT_PATH_MODE_PACKAGE ONLY)
set(QT_HOST_PATH /usr) # the tools that run while it is built
set(QT_HOST_PATH_CMAKE_DIR /usr/lib/x86_64-linux-gnu/cmake)
set(CMAKE_CROSSCOMPILING_EMULATOR env WINEDEBUG=-all WINEPATH=Z:${CMAKE_PREFIX_PATH}/bin
    # Wine keeps back what begins with QT_, which may be meant for the host's programs.
    WINEQT_QPA_PLATFORM=offscreen WINEQT_QUICK_BACKEND=software WINEQT_FORCE_STDERR_LOGGING=1 wine)
