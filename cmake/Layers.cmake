# A layer of the house is a folder of src/: everything in it belongs to its library, every *_test.cpp to its tests.
# New files join by existing.

function(velora_layer name)
  # velora_layer(<folder> [LINK <targets>...])
  cmake_parse_arguments(arg "" "" "LINK" ${ARGN})
  set(folder ${CMAKE_SOURCE_DIR}/src/${name})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  set(tests ${sources})
  list(FILTER sources EXCLUDE REGEX "_test\\.cpp$")
  list(FILTER tests INCLUDE REGEX "_test\\.cpp$")
  if(sources)
    add_library(velora_${name} STATIC ${sources})
    target_link_libraries(velora_${name} PUBLIC velora_options ${arg_LINK})
  else()
    add_library(velora_${name} INTERFACE)
    target_link_libraries(velora_${name} INTERFACE velora_options ${arg_LINK})
  endif()
  if(tests)
    velora_tests(${name}_test SOURCES ${tests} LINK velora_${name})
  endif()
endfunction()

function(velora_tests name)
  cmake_parse_arguments(arg "" "" "SOURCES;LINK" ${ARGN})
  add_executable(${name} ${arg_SOURCES})
  target_link_libraries(${name} PRIVATE ${arg_LINK} GTest::gmock GTest::gtest_main)
  gtest_discover_tests(${name} DISCOVERY_TIMEOUT 60 PROPERTIES TIMEOUT 120
    ENVIRONMENT "SDL_VIDEODRIVER=dummy;SDL_AUDIODRIVER=dummy")
endfunction()

function(velora_joins target)
  # Some files of this library are named by nobody: they join programs by existing. So a program takes all of them.
  target_link_options(${target} INTERFACE "LINKER:--whole-archive,$<TARGET_FILE:${target}>,--no-whole-archive")
endfunction()
