# The servers that the game talks to, small enough to run inside it: everything in sandbox/ belongs to one library,
# every *_test.cpp to its tests. Includes are written from the root: "sandbox/login/LoginService.h".

pkg_check_modules(httplib_compiled REQUIRED IMPORTED_TARGET cpp-httplib)

file(GLOB_RECURSE sandbox CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/sandbox/*.cpp)
set(sandbox_tests ${sandbox})
list(FILTER sandbox EXCLUDE REGEX "_test\\.cpp$")
list(FILTER sandbox_tests INCLUDE REGEX "_test\\.cpp$")
add_library(velora_sandbox STATIC ${sandbox})
target_include_directories(velora_sandbox PUBLIC ${CMAKE_SOURCE_DIR})
target_link_libraries(velora_sandbox PUBLIC velora_start PRIVATE PkgConfig::httplib_compiled velora::sqlite)
velora_joins(velora_sandbox)
if(sandbox_tests)
  velora_tests(sandbox_test SOURCES ${sandbox_tests} LINK velora_sandbox)
endif()
# The tables lie beside the program, where a person can tune them.
file(GLOB tables CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/sandbox/*.table ${CMAKE_SOURCE_DIR}/sandbox/*.plan
  ${CMAKE_SOURCE_DIR}/sandbox/tables/*.table)
set(copied ${CMAKE_BINARY_DIR}/app/sandbox/copied)
add_custom_command(OUTPUT ${copied}
  COMMAND ${CMAKE_COMMAND} -E make_directory ${CMAKE_BINARY_DIR}/app/sandbox/tables
  COMMAND sh -c "cp *.table *.plan '${CMAKE_BINARY_DIR}/app/sandbox/' && cp tables/*.table '${CMAKE_BINARY_DIR}/app/sandbox/tables/' && touch '${copied}'"
  DEPENDS ${tables} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}/sandbox COMMENT "Copying the sandbox's tables" VERBATIM)
add_custom_target(sandbox_tables ALL DEPENDS ${copied})
add_dependencies(velora_sandbox sandbox_tables)
