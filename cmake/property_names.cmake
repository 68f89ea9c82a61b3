# The names of the language's properties as a header of their own: who names a property compiles anew when a name
# changes, not with every change of the engine's table.
add_executable(property_names cmake/property_names.cpp)
target_link_libraries(property_names PRIVATE headers_platform_engine)
set(names ${CMAKE_BINARY_DIR}/include/property_names)
file(MAKE_DIRECTORY ${names})
add_custom_command(OUTPUT ${names}/property_names.h
  COMMAND property_names > ${names}/new.h
  COMMAND ${CMAKE_COMMAND} -E copy_if_different ${names}/new.h ${names}/property_names.h
  DEPENDS property_names VERBATIM)
target_sources(platform_engine PRIVATE ${names}/property_names.h)
target_include_directories(platform_engine PUBLIC ${names})
