# The records: schemac turns every .schema file below src/ into a header and a table for the codec. The headers are
# included like the others, as "features/wine/mixing.schema.h".

file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tools/schemac/*.cpp)
add_executable(schemac ${sources})
add_test(NAME schemac.messages COMMAND ${CMAKE_SOURCE_DIR}/tools/schemac/wrong/check $<TARGET_FILE:schemac>)

set(gen ${CMAKE_BINARY_DIR}/gen)
file(GLOB_RECURSE schemas CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/src ${CMAKE_SOURCE_DIR}/src/*.schema)
list(TRANSFORM schemas PREPEND ${gen}/ OUTPUT_VARIABLE records)
list(TRANSFORM schemas PREPEND ${CMAKE_SOURCE_DIR}/src/)
set(headers ${records})
list(TRANSFORM records APPEND .cpp)
list(TRANSFORM headers APPEND .h)
list(APPEND records ${gen}/wire/types.cpp)
# A schema that has gone is no newer than the records; the list of all of them is.
file(CONFIGURE OUTPUT ${gen}/schemas.txt CONTENT "${schemas}\n")
add_custom_command(OUTPUT ${records} ${headers} COMMAND schemac ${CMAKE_SOURCE_DIR}/src --out ${gen}
  DEPENDS schemac ${schemas} ${gen}/schemas.txt COMMENT "Generating the wire records")

velora_layer(wire LINK velora_base velora::json)
target_sources(velora_wire PRIVATE ${records} ${headers})

add_executable(wire ${CMAKE_SOURCE_DIR}/tools/wire/main.cpp)
target_link_libraries(wire PRIVATE velora_wire)
set_target_properties(wire PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR})
add_test(NAME wire.command COMMAND ${CMAKE_SOURCE_DIR}/tools/wire/check $<TARGET_FILE:wire>)
