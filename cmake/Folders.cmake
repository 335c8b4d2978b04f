# One folder of sources is one OBJECT library, and its *_test.cpp are one test program.
#
#   folder(physics USES engine-core LIBRARIES Bullet)
#
# makes `engine-physics` from engine/physics, and `engine-physics-test`. Test programs are linked with the objects of the
# folder, of the folders that it uses, and of those that they use. Tests that wait for real time more than they work are run
# side by side: `PROCESSES 4`.

# Heavy standard headers, compiled once for everybody.
add_library(precompiled OBJECT ${CMAKE_SOURCE_DIR}/cmake/Precompiled.cpp)
target_precompile_headers(precompiled PRIVATE ${CMAKE_SOURCE_DIR}/cmake/Precompiled.h)
target_compile_options(precompiled PRIVATE -Xclang -fno-pch-timestamp)
# Another build of the compiler refuses it, even of the same version. The compiler's folder is as new as its installation.
file(REAL_PATH ${CMAKE_CXX_COMPILER} compiler)
cmake_path(GET compiler PARENT_PATH compilerFolder)
set_source_files_properties(${CMAKE_BINARY_DIR}/CMakeFiles/precompiled.dir/cmake_pch.hxx.cxx TARGET_DIRECTORY precompiled
                            PROPERTIES OBJECT_DEPENDS ${compilerFolder})
file(SHA256 ${CMAKE_SOURCE_DIR}/cmake/Precompiled.h precompiledSum)
file(WRITE ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/precompiled.dir/cmake_pch.hxx.pch.sum
     "${precompiledSum} ${CMAKE_CXX_COMPILER_VERSION} ${CMAKE_BUILD_TYPE} ${SANITIZE}")

# Not REUSE_FROM: it writes this checkout's full path into each command, so no other checkout could use the cached
# object.
function(compile_like_ours target)
  set(header ${CMAKE_BINARY_DIR}/CMakeFiles/precompiled.dir/cmake_pch.hxx.pch)
  target_compile_options(${target} PRIVATE -Xclang -fno-pch-timestamp "SHELL:-include-pch \"${header}\"")
  # With this alone the sources would be compiled while the header still is. So they depend on it, too.
  add_dependencies(${target} precompiled)
  get_target_property(sources ${target} SOURCES)
  list(FILTER sources EXCLUDE REGEX "^\\$<")
  set_source_files_properties(${sources} TARGET_DIRECTORY ${target} PROPERTIES OBJECT_DEPENDS ${header})
endfunction()

# Puts the objects and libraries of the named folders, and of all that they use, into `objects` and `libraries`.
function(collect_folders)
  set(open ${ARGN})
  set(seen)
  set(foundObjects)
  set(foundLibraries)
  while(open)
    list(POP_FRONT open next)
    if(next IN_LIST seen OR NOT TARGET ${next})
      continue()
    endif()
    list(APPEND seen ${next})
    list(APPEND foundObjects $<TARGET_OBJECTS:${next}>)
    get_property(used GLOBAL PROPERTY "uses_${next}")
    get_property(needed GLOBAL PROPERTY "libraries_${next}")
    list(APPEND open ${used})
    list(APPEND foundLibraries ${needed})
  endwhile()
  list(REMOVE_DUPLICATES foundLibraries)
  set(objects ${foundObjects} PARENT_SCOPE)
  set(libraries ${foundLibraries} PARENT_SCOPE)
endfunction()

function(folder name)
  cmake_parse_arguments(FOLDER "" "PROCESSES" "USES;LIBRARIES;TEST_USES" ${ARGN})
  cmake_path(RELATIVE_PATH CMAKE_CURRENT_SOURCE_DIR BASE_DIRECTORY ${CMAKE_SOURCE_DIR} OUTPUT_VARIABLE group)
  string(REPLACE "/" "-" group ${group})
  set(target ${group}-${name})

  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${name}/*.cpp)
  set(tests ${sources})
  list(FILTER tests INCLUDE REGEX "_test\\.cpp$")
  list(FILTER sources EXCLUDE REGEX "_(test|bench|fuzz)\\.cpp$")

  if(sources)
    add_library(${target} OBJECT ${sources})
    target_link_libraries(${target} PRIVATE ${FOLDER_LIBRARIES})
    compile_like_ours(${target})
    set_property(GLOBAL PROPERTY "uses_${target}" ${FOLDER_USES})
    set_property(GLOBAL PROPERTY "libraries_${target}" ${FOLDER_LIBRARIES})
  endif()

  if(tests)
    # Waits until all folders are known: some use each other.
    cmake_language(EVAL CODE "cmake_language(DEFER DIRECTORY [[${CMAKE_SOURCE_DIR}]] CALL
      test_program ${target} [[${tests}]] [[${target};${FOLDER_USES};${FOLDER_TEST_USES}]] ${FOLDER_PROCESSES})")
  endif()
endfunction()

function(test_program folder tests uses)
  collect_folders(${uses} engine-testing)
  add_executable(${folder}-test ${tests} ${objects})
  target_link_libraries(${folder}-test PRIVATE ${libraries} GTest::gmock GTest::gtest_main)
  compile_like_ours(${folder}-test)

  if(ARGN)
    set(run ${CMAKE_SOURCE_DIR}/tools/side-by-side ${ARGN})
  endif()
  add_test(NAME ${folder} COMMAND ${run} $<TARGET_FILE:${folder}-test> WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  set_tests_properties(${folder} PROPERTIES TIMEOUT 600)
  if(ARGN)
    set_tests_properties(${folder} PROPERTIES COST 20${ARGN})  # run first: later so many cores are rarely free at once
  endif()
  if(ARGN AND SANITIZE)  # slow clients that keep real time: without cores of their own they would starve
    set_tests_properties(${folder} PROPERTIES PROCESSORS ${ARGN})
  endif()
endfunction()

# A program from one or more sources and the folders named.
function(program name)
  cmake_parse_arguments(PROGRAM "" "" "SOURCES;USES;LIBRARIES" ${ARGN})
  collect_folders(${PROGRAM_USES})
  add_executable(${name} ${PROGRAM_SOURCES} ${objects})
  target_link_libraries(${name} PRIVATE ${libraries} ${PROGRAM_LIBRARIES})
  compile_like_ours(${name})
endfunction()
