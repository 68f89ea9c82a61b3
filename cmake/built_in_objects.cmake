# The objects that come with the program, compiled into it: resources/objects/<name>.srz is a row of name and source.

file(GLOB built_in_objects CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/resources/objects/*.srz)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${built_in_objects})
set(rows "")
foreach(object IN LISTS built_in_objects)
  cmake_path(GET object STEM name)
  file(READ ${object} source)
  string(APPEND rows "{\"${name}\", R\"srz(${source})srz\"},\n")
endforeach()
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/include/built_in/built_in_objects.inc CONTENT "${rows}" @ONLY)
target_include_directories(resources PRIVATE ${CMAKE_BINARY_DIR}/include/built_in)
