# Each file of bench/ is a program of its own, built only by the target "bench": cmake --build --preset release --target bench

find_package(benchmark QUIET)
if(NOT benchmark_FOUND)
  add_custom_target(bench COMMAND ${CMAKE_COMMAND} -E echo
    "The benchmarks need packages: sudo apt-get install libbenchmark-dev libprotobuf-dev protobuf-compiler, then cmake --preset release"
    COMMAND ${CMAKE_COMMAND} -E false VERBATIM)
  return()
endif()
add_custom_target(bench)
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/bench)
file(CREATE_LINK ${CMAKE_BINARY_DIR}/app ${CMAKE_BINARY_DIR}/bench/app SYMBOLIC)  # the game looks for it beside the program
function(velora_bench name)
  add_executable(${name} EXCLUDE_FROM_ALL ${CMAKE_SOURCE_DIR}/bench/${name}.cpp)
  target_link_libraries(${name} PRIVATE benchmark::benchmark ${ARGN})
  set_target_properties(${name} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bench)
  add_dependencies(bench ${name})
endfunction()

velora_bench(display_bench velora_runtime)
velora_bench(ui_bench velora_ui)
velora_bench(club_bench velora_club)
velora_bench(signin_bench velora_playing)
velora_bench(world_bench velora_playing PkgConfig::httplib_compiled)
velora_bench(crowd_bench velora_playing)
include(cmake/WireBench.cmake)
