# Layouts (src/**/*.xml) become classes: src/features/wine/tiaojiu.xml gives "features/wine/tiaojiuUI.h". All of them are
# compiled in one run, since they name each other; a class whose layout did not change is left alone. What many elements
# have in common stands in src/ui/looks.xml.

file(GLOB_RECURSE layouts RELATIVE ${CMAKE_SOURCE_DIR}/src CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/*.xml)
list(REMOVE_ITEM layouts ui/looks.xml)
set(layout_sources ${CMAKE_BINARY_DIR}/gen/ui/AllLayouts.cpp)
set(layout_headers "")
# The classes, too: layoutc wants each layout to be named like the one that derives from it.
file(GLOB_RECURSE layout_files CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/*.h)
list(APPEND layout_files ${CMAKE_SOURCE_DIR}/src/ui/looks.xml)
foreach(layout ${layouts})
  string(REGEX REPLACE "\\.xml$" "UI" class ${layout})
  list(APPEND layout_sources ${CMAKE_BINARY_DIR}/gen/${class}.cpp)
  list(APPEND layout_headers ${CMAKE_BINARY_DIR}/gen/${class}.h)
  list(APPEND layout_files ${CMAKE_SOURCE_DIR}/src/${layout})
endforeach()

add_executable(layoutc ${CMAKE_SOURCE_DIR}/tools/layoutc/layoutc.cpp)
target_link_libraries(layoutc PRIVATE velora_ui)
add_test(NAME layoutc.messages COMMAND ${CMAKE_SOURCE_DIR}/tools/layoutc/wrong/check $<TARGET_FILE:layoutc>)

add_custom_command(
  # The headers, too: whoever includes one is compiled again in the same run when a member has joined.
  OUTPUT ${layout_sources} ${layout_headers}
  COMMAND layoutc ${CMAKE_SOURCE_DIR}/src ${CMAKE_BINARY_DIR}/gen ${layouts}
  DEPENDS layoutc ${layout_files}
  COMMENT "Compiling layouts"
  VERBATIM)
add_library(velora_layouts STATIC ${layout_sources})
target_link_libraries(velora_layouts PUBLIC velora_ui)
