#pragma once

// Where the configuration tables come from: the reply of the server (ResTempState) or, until the first reply
// of a run, what earlier runs kept on the device (ResLocalStates).

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "tables/ResTypeDef.h"

namespace velora {

/// What a state holds under a name: the rows of a table, a single value, or nothing.
struct ResObject {
  const ResTable* table = nullptr;
  const void* rows = nullptr;  // of the table
  std::optional<std::uint32_t> value;

  template <class Row>
  const std::vector<Row>* rowsAs() const {
    const bool fits = table && &table->row() == &wireType(static_cast<const Row*>(nullptr));
    return fits ? static_cast<const std::vector<Row>*>(rows) : nullptr;
  }
};

using ResSet = std::shared_ptr<cspkg::CSResourceRsp>;

class IResState {
 public:
  virtual ~IResState() = default;

  /// The table's count; 0 without such a table.
  virtual std::uint32_t getResNum(std::string_view resType) = 0;
  /// Rows stay where they are until the state starts anew or ends.
  virtual ResObject getResObj(std::string_view resType) = 0;
  /// The complete set, if the state has one.
  virtual ResSet getCsRes() = 0;
  virtual bool clearLocalCache() = 0;
  virtual void start(const ResSet& context) = 0;
  virtual void end() = 0;
  virtual std::string_view stateID() const = 0;
};

}  // namespace velora
