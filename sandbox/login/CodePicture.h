#pragma once

#include <string_view>

#include "runtime/files/Bytes.h"

namespace velora::sandbox {

/// A PNG file that shows some digits, a little crooked.
rt::Bytes codePicture(std::string_view digits);

}  // namespace velora::sandbox
