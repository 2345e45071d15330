# Pictures: the scripts and drawings of art/ are staged, rendered and packed into the application folder (app/ in the
# build folder), which the game reads at run time.

file(GLOB_RECURSE art_sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/art/*)
list(FILTER art_sources EXCLUDE REGEX "__pycache__")

add_executable(artpack ${CMAKE_SOURCE_DIR}/tools/artpack/artpack.cpp)
target_link_libraries(artpack PRIVATE velora_options velora::rsvg velora::cairo velora::zlib velora::json Threads::Threads)
target_compile_options(artpack PRIVATE -O2 -fno-sanitize=all)
if(VELORA_SANITIZE)
  target_link_options(artpack PRIVATE -fno-sanitize=all)
endif()

set(art_stamp ${CMAKE_BINARY_DIR}/art/done)
add_custom_command(
  OUTPUT ${art_stamp}
  COMMAND Python3::Interpreter -B ${CMAKE_SOURCE_DIR}/art/build.py ${CMAKE_BINARY_DIR}/art/staging
  COMMAND artpack ${CMAKE_BINARY_DIR}/art/staging ${CMAKE_BINARY_DIR}/app ${CMAKE_SOURCE_DIR}/build/art-cache
  COMMAND ${CMAKE_COMMAND} -E touch ${art_stamp}
  DEPENDS ${art_sources} artpack
  COMMENT "Drawing and packing the art"
  VERBATIM)
add_custom_target(art ALL DEPENDS ${art_stamp})
