# One function for each kind of target in the house. Sources are found by folder.

function(house_sources out folder)
  file(GLOB_RECURSE found CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
  set(${out} ${found} PARENT_SCOPE)
endfunction()

# platform/<name>, included as "<name>/….h"
function(platform_library name)
  house_sources(sources platform/${name})
  if(NOT sources)
    return()
  endif()
  add_library(platform_${name} SHARED ${sources})
  target_include_directories(platform_${name} PUBLIC ${CMAKE_SOURCE_DIR}/platform)
  if(ARGN)
    target_link_libraries(platform_${name} ${ARGN})
  endif()
endfunction()

# A folder of the system, included as "<folder>/….h"
function(system_library folder)
  house_sources(sources ${folder})
  if(NOT sources)
    return()
  endif()
  string(REPLACE "/" "_" target ${folder})
  add_library(${target} STATIC ${sources})
  target_include_directories(${target} PUBLIC ${CMAKE_SOURCE_DIR})
  target_link_libraries(${target} PUBLIC ${ARGN})
endfunction()

# What the host loads: the folders given, with surface and resources inside.
function(painter_library name)
  foreach(folder IN LISTS ARGN)
    house_sources(found ${folder})
    list(APPEND sources ${found})
  endforeach()
  add_library(${name} SHARED ${sources} $<TARGET_OBJECTS:surface> $<TARGET_OBJECTS:resources>)
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR})
  target_link_libraries(${name} PUBLIC platform_engine platform_host platform_runtime platform_database)
endfunction()

# tests/<name>/*.cpp make one program; every test in it is a test of ctest's.
function(house_tests name)
  house_sources(sources tests/${name})
  if(NOT sources)
    return()
  endif()
  add_executable(test_${name} ${sources})
  target_include_directories(test_${name} PRIVATE ${CMAKE_SOURCE_DIR})
  target_link_libraries(test_${name} PRIVATE ${ARGN} GTest::gtest)
  include(GoogleTest)
  gtest_discover_tests(test_${name} DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60
    WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
    PROPERTIES ENVIRONMENT "QT_QPA_PLATFORM=offscreen" TIMEOUT 300)
endfunction()

# bench/<name>*.cpp, each a program of its own; built on demand, never run as a test.
function(house_bench name)
  file(GLOB found CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/bench/${name}*.cpp)
  foreach(source IN LISTS found)
    cmake_path(GET source STEM stem)
    add_executable(bench_${stem} EXCLUDE_FROM_ALL ${source})
    target_include_directories(bench_${stem} PRIVATE ${CMAKE_SOURCE_DIR})
    target_link_libraries(bench_${stem} PRIVATE ${ARGN})
  endforeach()
endfunction()
