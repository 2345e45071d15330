/*
 * Turns an error code into its text by using the negated code as an index, so the texts must keep
 * the order of the codes.
 */
#include "wire/ErrorMap.h"

#include <iterator>

namespace velora::wire {

const char* ErrorMap::getErrorString(int code) {
  static constexpr const char* texts[] = {
      "no error",
      "data in buffer do not cover a complete package",
      "version-indicator is invalid",
      "reference is null",
      "refer to an invalid position, when set sizeinfo",
      "refer to an invalid position, when set version-indicator",
      "length of string surpass customed-size",
      "array-type reference is null",
      "value of refer is bigger than that of count",
      "element of array is undefined",
      "value of refer is minus",
  };
  // Code -3 gives texts[3]; 5 and -11 are out of range and give texts[0].
  return texts[code <= 0 && code > -static_cast<int>(std::size(texts)) ? -code : 0];
}

}  // namespace velora::wire
