# What comes from outside, thrown at what reads it: tests/fuzz/NAME.cpp. The preset "fuzz" builds them for libFuzzer
# with clang; all others replay the examples that are kept in tests/fuzz/NAME.

option(VELORA_FUZZ "Build tests/fuzz for libFuzzer" OFF)
if(VELORA_FUZZ)
  target_compile_options(velora_options INTERFACE -fsanitize=fuzzer-no-link -Wno-error)
endif()

function(velora_fuzz name)
  # Remaining arguments: libraries.
  add_executable(${name}_fuzz ${CMAKE_SOURCE_DIR}/tests/fuzz/${name}.cpp)
  target_link_libraries(${name}_fuzz PRIVATE ${ARGN})
  if(VELORA_FUZZ)
    target_link_options(${name}_fuzz PRIVATE -fsanitize=fuzzer)
  else()
    target_sources(${name}_fuzz PRIVATE ${CMAKE_SOURCE_DIR}/tests/fuzz/replay.cpp)
    add_test(NAME ${name}.examples COMMAND ${name}_fuzz ${CMAKE_SOURCE_DIR}/tests/fuzz/${name})
  endif()
endfunction()

velora_fuzz(frames velora_tables)
velora_fuzz(content velora_runtime)
