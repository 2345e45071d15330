# What spans folders: tests/*_test.cpp, one program.

file(GLOB game_tests CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/*_test.cpp)
velora_tests(game_test SOURCES ${game_tests} ${CMAKE_SOURCE_DIR}/tests/Playing.cpp LINK velora_gallery velora_sandbox)
target_compile_definitions(game_test PRIVATE VELORA_APP="${CMAKE_BINARY_DIR}/app")
add_dependencies(game_test art)
