# The servers that the game talks to, small enough to run inside it: everything in sandbox/ belongs to one library,
# every *_test.cpp to its tests. Includes are written from the root: "sandbox/login/LoginService.h".

pkg_check_modules(httplib_compiled REQUIRED IMPORTED_TARGET cpp-httplib)

file(GLOB_RECURSE sandbox CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/sandbox/*.cpp)
set(sandbox_tests ${sandbox})
list(FILTER sandbox EXCLUDE REGEX "_test\\.cpp$")
list(FILTER sandbox_tests INCLUDE REGEX "_test\\.cpp$")
add_library(velora_sandbox STATIC ${sandbox})
target_include_directories(velora_sandbox PUBLIC ${CMAKE_SOURCE_DIR})
target_link_libraries(velora_sandbox PUBLIC velora_features PRIVATE PkgConfig::httplib_compiled)
if(sandbox_tests)
  velora_tests(sandbox_test SOURCES ${sandbox_tests} LINK velora_sandbox)
endif()
if(TARGET features_test)
  target_link_libraries(features_test PRIVATE velora_sandbox)  # features are tested against their servers
endif()
