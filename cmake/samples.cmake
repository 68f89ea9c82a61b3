# The sample library and database, made again whenever one of their sources changes.

# Takes the library's few sources instead of the whole runtime, which would bring the window layer along.
house_sources(library_sources platform/runtime/library)
add_executable(make_samples ${CMAKE_SOURCE_DIR}/samples/make_samples.cpp ${library_sources})
target_include_directories(make_samples PRIVATE ${CMAKE_SOURCE_DIR}/platform)
target_link_libraries(make_samples PRIVATE platform_database platform_engine Qt6::Core SQLite::SQLite3)

file(GLOB sample_sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/samples/*.srz ${CMAKE_SOURCE_DIR}/samples/*.srq
  ${CMAKE_SOURCE_DIR}/samples/*.sql)
set(sample_files ${CMAKE_BINARY_DIR}/samples/samples.db ${CMAKE_BINARY_DIR}/samples/samples.kxl)
add_custom_command(
  OUTPUT ${sample_files}
  COMMAND make_samples ${CMAKE_SOURCE_DIR}/samples ${CMAKE_BINARY_DIR}/samples
  DEPENDS make_samples ${sample_sources}
  VERBATIM)
add_custom_target(samples ALL DEPENDS ${sample_files})
