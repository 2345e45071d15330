/*
 * Makes the version label from the pieces between dots; a missing piece stays empty.
 */
#include "app/GDef.h"

#include <sstream>

namespace velora {

std::string GDef::versionLabel(const std::string& version) {
  std::istringstream parts(version);
  std::string first, second, third;
  std::getline(parts, first, '.');
  std::getline(parts, second, '.');
  std::getline(parts, third);
  return "Niteko1.0" + first + "Demo" + second + "_Build" + third;
}

}  // namespace velora
