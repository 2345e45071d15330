#pragma once

// What encoding and decoding answer: 0, or one of these.

namespace velora::wire {

struct ErrorMap {
  static constexpr int NO_ERROR = 0;
  static constexpr int ERR_PARTIAL_MSG = -1;
  static constexpr int ERR_INVALIED_CUTOFF_VERSION = -2;
  static constexpr int ERR_REFERENCE_IS_NULL = -3;
  static constexpr int ERR_NO_BUF_FOR_SIZEINFO = -4;
  static constexpr int ERR_NO_BUF_FOR_INDICATOR = -5;
  static constexpr int ERR_STR_SURPASS_DEFINED_SIZE = -6;
  static constexpr int ERR_ARRAY_REFER_IS_NULL = -7;
  static constexpr int ERR_REFER_BIGGER_THAN_COUNT = -8;
  static constexpr int ERR_ARRAY_ELEMENT_UNDEFIND = -9;
  static constexpr int ERR_MINUS_REFER_VALUE = -10;

  /// "no error" for any other code.
  static const char* getErrorString(int code);
};

}  // namespace velora::wire
