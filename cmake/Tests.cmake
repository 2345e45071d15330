# What spans folders: tests/*_test.cpp, one program. The rest, such as the whole game for tests, is a library, since
# benchmarks use it too.

file(GLOB playing CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/*.cpp)
list(FILTER playing EXCLUDE REGEX "_test\\.cpp$")
add_library(velora_playing STATIC ${playing})
target_link_libraries(velora_playing PUBLIC velora_gallery velora_sandbox GTest::gtest)
target_compile_definitions(velora_playing PUBLIC VELORA_APP="${CMAKE_BINARY_DIR}/app")
add_dependencies(velora_playing art)

file(GLOB game_tests CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/*_test.cpp)
velora_tests(game_test SOURCES ${game_tests} LINK velora_playing)
target_compile_definitions(game_test PRIVATE VELORA_PROGRAM="$<TARGET_FILE:velora>")
add_dependencies(game_test velora)
target_link_libraries(features_test PRIVATE velora_playing)  # features are tested in the game that they belong to
add_test(NAME layers.includes COMMAND ${CMAKE_SOURCE_DIR}/tools/check-includes)
add_test(NAME layers.format COMMAND ${CMAKE_SOURCE_DIR}/tools/check-format)
