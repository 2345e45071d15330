#include "Schema.h"
namespace schemac {
void writeCpp(const Schema&, const std::string&) {}
}  // namespace schemac
