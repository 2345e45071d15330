# The codec beside Protocol Buffers, where they are installed. Their messages come from the same schemas.

find_package(Protobuf QUIET)
if(Protobuf_FOUND)
  set(compared ${CMAKE_BINARY_DIR}/gen/wire_compared)
  add_executable(wire_proto EXCLUDE_FROM_ALL ${CMAKE_SOURCE_DIR}/bench/wire/proto.cpp)
  target_link_libraries(wire_proto PRIVATE velora_wire)
  add_custom_command(OUTPUT ${compared}.pb.cc ${compared}.pb.h COMMAND wire_proto > ${compared}.proto
    COMMAND protobuf::protoc --cpp_out=${CMAKE_BINARY_DIR}/gen -I${CMAKE_BINARY_DIR}/gen ${compared}.proto
    DEPENDS wire_proto)
  velora_bench(wire_bench velora_wire protobuf::libprotobuf)
  target_sources(wire_bench PRIVATE ${compared}.pb.cc)
  target_include_directories(wire_bench PRIVATE ${CMAKE_SOURCE_DIR}/bench)
endif()
