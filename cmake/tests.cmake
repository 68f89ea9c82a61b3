# One program of tests for each folder.

house_tests(engine platform_engine)
house_tests(win32 platform_win32)
house_tests(database platform_database)
house_tests(runtime platform_runtime platform_engine)
house_tests(host platform_host platform_engine)
house_tests(looks platform_looks)
house_tests(control platform_control platform_newobject platform_runtime ZLIB::ZLIB)
house_test_program(servers zevoform_painter platform_control platform_newobject)  # .ci/servers runs it
target_sources(test_servers PRIVATE tests/control/main.cpp)
house_tests(surface surface resources)
house_scaled_tests(win32 1.5 Window.*:Resources.*-*Scrolling*)
house_scaled_tests(surface 1.25 PaintTest.Partial*:RandomWalk.*)
house_scaled_tests(surface 1.5 PaintTest.Partial*:RandomWalk.*)
house_tests(painter zevoform_painter platform_newobject)
# In the place of another maker's library.
add_library(question_library MODULE tests/question_library/library.cpp)
target_link_libraries(question_library PRIVATE headers_tests SQLite::SQLite3)
target_compile_definitions(test_painter PRIVATE QUESTION_LIBRARY="$<TARGET_FILE:question_library>"
  OTHER_LIBRARY="$<TARGET_FILE:platform_engine>")
add_dependencies(test_painter question_library)

house_random_programs(zevoform_painter platform_newobject Qt6::Widgets SQLite::SQLite3 ZLIB::ZLIB)
# The libraries call their DrawText.
set_target_properties(random_reports random_travels random_ways PROPERTIES ENABLE_EXPORTS ON)
