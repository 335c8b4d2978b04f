# How everything is compiled.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

option(SANITIZE "Build with address and undefined-behaviour checks" OFF)

add_compile_options(-Wall -Wextra -Wcomma -Werror -Wno-missing-field-initializers)
add_compile_options(-Wno-deprecated-declarations)  # libstdc++ 12 uses what it advises against itself
if(CMAKE_SYSTEM_PROCESSOR STREQUAL "aarch64")
  # Rounds each product before something is added to it, as x86 does: battles then go as the stored stories tell.
  add_compile_options(-ffp-contract=off)
endif()
include_directories(${CMAKE_SOURCE_DIR})

if(SANITIZE)
  # `function` writes the types of all functions out: 90 MB of names in each program that opens a WebSocket.
  add_compile_options(-fsanitize=address,undefined -fno-sanitize=vptr,function -fno-sanitize-recover=undefined
                      -fno-omit-frame-pointer -gline-tables-only)
  add_link_options(-fsanitize=address,undefined -fno-sanitize=vptr,function)
  add_compile_definitions(SANITIZED)
endif()

find_program(CCACHE ccache)
if(CCACHE)
  # One cache serves every checkout on a machine: paths count from the checkout's own folder.
  set(CMAKE_CXX_COMPILER_LAUNCHER
      ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1
      CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime CCACHE_PCH_EXTSUM=1 ${CCACHE})
endif()
