# What servers send, thrown at the readers of frames and tables. The preset "fuzz" builds it for libFuzzer with clang;
# all others replay the examples that are kept.

option(VELORA_FUZZ "Build tests/fuzz for libFuzzer" OFF)
add_executable(frames_fuzz ${CMAKE_SOURCE_DIR}/tests/fuzz/frames.cpp)
target_link_libraries(frames_fuzz PRIVATE velora_tables)
if(VELORA_FUZZ)
  target_compile_options(velora_options INTERFACE -fsanitize=fuzzer-no-link -Wno-error)
  target_link_options(frames_fuzz PRIVATE -fsanitize=fuzzer)
else()
  target_sources(frames_fuzz PRIVATE ${CMAKE_SOURCE_DIR}/tests/fuzz/replay.cpp)
  add_test(NAME frames.examples COMMAND frames_fuzz ${CMAKE_SOURCE_DIR}/tests/fuzz/frames)
endif()
