# One function for each kind of target in the house. Sources are found by folder.

function(house_sources out folder)
  file(GLOB_RECURSE found CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
  set(${out} ${found} PARENT_SCOPE)
endfunction()

# Makes headers_<name>, through which <folder>'s headers, and no other folder's, are found as "<root>/….h".
# Who doesn't link it can't include them: a wrong arrow doesn't build.
function(house_headers name folder root)
  set(include ${CMAKE_BINARY_DIR}/include/${name})
  cmake_path(GET root PARENT_PATH parent)
  file(MAKE_DIRECTORY ${include}/${parent})
  file(CREATE_LINK ${CMAKE_SOURCE_DIR}/${folder} ${include}/${root} SYMBOLIC)
  add_library(headers_${name} INTERFACE)
  target_include_directories(headers_${name} INTERFACE ${include})
endfunction()

# Nothing but headers, which every folder may use.
house_headers(platform_ascii platform/ascii ascii)
house_headers(platform_scope platform/scope scope)
# platform/<name>, included as "<name>/….h"
function(platform_library name)
  house_sources(sources platform/${name})
  house_headers(platform_${name} platform/${name} ${name})
  add_library(platform_${name} SHARED ${sources})
  target_link_libraries(platform_${name} PUBLIC headers_platform_${name} headers_platform_ascii headers_platform_scope
    ${ARGN})
endfunction()

# A folder of the system with the folders that it may use; those of the system give their headers only, and all
# of them meet in the painter's library.
function(system_folder folder)
  house_sources(sources ${folder})
  string(REPLACE "/" "_" name ${folder})
  house_headers(${name} ${folder} ${folder})
  if(NOT sources)
    return()
  endif()
  add_library(${name} OBJECT ${sources})
  target_link_libraries(${name} PUBLIC headers_${name})
  foreach(used IN LISTS ARGN)
    if(used MATCHES "^platform_")
      target_link_libraries(${name} PUBLIC ${used})
    else()
      string(REPLACE "/" "_" used ${used})
      target_link_libraries(${name} PUBLIC headers_${used})
    endif()
  endforeach()
endfunction()

house_headers(tests tests tests)
target_compile_definitions(headers_tests INTERFACE MADE_SAMPLES="${CMAKE_BINARY_DIR}/samples")
# tests/<name>/*.cpp make one program.
function(house_test_program name)
  house_sources(sources tests/${name})
  if(NOT sources)
    return()
  endif()
  add_executable(test_${name} ${sources})
  target_link_libraries(test_${name} PRIVATE headers_tests ${ARGN} GTest::gtest)
  add_dependencies(test_${name} samples)
endfunction()

# Every test in it is a test of ctest's.
function(house_tests name)
  house_test_program(${name} ${ARGN})
  if(NOT TARGET test_${name})
    return()
  endif()
  include(GoogleTest)
  gtest_discover_tests(test_${name} DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60
    WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
    PROPERTIES ENVIRONMENT "QT_QPA_PLATFORM=offscreen" TIMEOUT 300)
endfunction()

# bench/<name>*.cpp, each a program of its own; built on demand, never run as a test. The target try_benches runs each
# once with its smallest size, so that none rots.
function(house_bench name)
  file(GLOB found CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/bench/${name}*.cpp)
  foreach(source IN LISTS found)
    cmake_path(GET source STEM stem)
    add_executable(bench_${stem} EXCLUDE_FROM_ALL ${source})
    target_link_libraries(bench_${stem} PRIVATE headers_tests ${ARGN})
    add_custom_command(TARGET try_benches POST_BUILD VERBATIM
      COMMAND ${CMAKE_COMMAND} -E env BENCH_SMALLEST=yes QT_QPA_PLATFORM=offscreen $<TARGET_FILE:bench_${stem}>)
  endforeach()
endfunction()

# tests/random/*.cpp, each a program of its own, which tests/random/run builds and calls.
function(house_random_programs)
  file(GLOB found CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/random/*.cpp)
  foreach(source IN LISTS found)
    cmake_path(GET source STEM stem)
    add_executable(random_${stem} EXCLUDE_FROM_ALL ${source})
    target_link_libraries(random_${stem} PRIVATE headers_tests ${ARGN} GTest::gtest)
    add_dependencies(random_${stem} samples)
  endforeach()
endfunction()

# The same tests on a scaled display; `filter` names those whose pictures don't depend on its pixels.
function(house_scaled_tests name factor filter)
  add_test(NAME ${name}_at_${factor} COMMAND test_${name} --gtest_filter=${filter}
    WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  set_tests_properties(${name}_at_${factor} PROPERTIES TIMEOUT 300
    ENVIRONMENT "QT_QPA_PLATFORM=offscreen;QT_SCALE_FACTOR=${factor}")
endfunction()
