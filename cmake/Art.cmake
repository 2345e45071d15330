# Pictures: the scripts and drawings of art/ are staged, rendered and packed into the application folder (app/ in the
# build folder), which the game reads at run time. Then the pictures that somebody asks for and nobody has drawn are
# named; one that a layout, a table or code asks for fails the build.

file(GLOB_RECURSE art_sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/art/*)
list(FILTER art_sources EXCLUDE REGEX "__pycache__")
file(GLOB_RECURSE art_users CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/*.xml ${CMAKE_SOURCE_DIR}/src/*.h
  ${CMAKE_SOURCE_DIR}/src/*.cpp ${CMAKE_SOURCE_DIR}/sandbox/*)

add_executable(artpack ${CMAKE_SOURCE_DIR}/tools/artpack/artpack.cpp)
# It works in every build, so it is always fast: without velora_options, which may bring the sanitizers.
target_link_libraries(artpack PRIVATE velora::rsvg velora::cairo velora::zlib velora::json Threads::Threads)
target_compile_options(artpack PRIVATE -O2 -Wall -Wextra -Werror)

set(art_folder ${CMAKE_BINARY_DIR}/art)
add_custom_command(
  OUTPUT ${art_folder}/done
  COMMAND Python3::Interpreter -B ${CMAKE_SOURCE_DIR}/art/build.py ${art_folder}/staging
  COMMAND artpack ${art_folder}/staging ${CMAKE_BINARY_DIR}/app ${CMAKE_SOURCE_DIR}/build/art-cache
  COMMAND ${CMAKE_COMMAND} -E touch ${art_folder}/done
  DEPENDS ${art_sources} artpack
  COMMENT "Drawing and packing the art"
  VERBATIM)
add_custom_target(art ALL DEPENDS ${art_folder}/done)

add_custom_command(
  OUTPUT ${art_folder}/complete
  COMMAND Python3::Interpreter -B ${CMAKE_SOURCE_DIR}/art/gaps.py ${CMAKE_SOURCE_DIR} ${CMAKE_BINARY_DIR}/app ${art_folder}/missing.txt
  COMMAND ${CMAKE_COMMAND} -E touch ${art_folder}/complete
  DEPENDS ${art_folder}/done ${art_users}
  COMMENT "Looking for pictures that nobody has drawn"
  VERBATIM)
add_custom_target(art_gaps ALL DEPENDS ${art_folder}/complete)

velora_tests(artpack_test SOURCES ${CMAKE_SOURCE_DIR}/tools/artpack/artpack_test.cpp LINK velora_runtime)
target_compile_definitions(artpack_test PRIVATE ARTPACK="$<TARGET_FILE:artpack>" ART_GAPS="${CMAKE_SOURCE_DIR}/art/gaps.py")
add_dependencies(artpack_test artpack)
