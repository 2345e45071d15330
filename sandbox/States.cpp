/*
 * Takes over the kept texts that carry the state prefix, still unread, and later compares two
 * copies of the states to report what has to be written.
 */
#include "sandbox/States.h"

#include "base/Claims.h"

namespace velora::sandbox {

States::States(const Store::Texts& kept, Unreadable unreadable) : unreadable_(std::move(unreadable)) {
  for (const auto& [name, text] : kept) {
    if (name.starts_with(kPrefix)) held_.emplace(name.substr(kPrefix.size()), std::make_shared<Kept>(text));
  }
}

bool States::claim(const std::string& name, const std::type_info& state) {
  static Claims names("state");
  names.claim(name, state);
  return true;
}

void States::changes(const States& before, const Change& call) const {
  for (const auto& [name, held] : held_) {
    const auto old = before.held_.find(name);
    // Since of() hands out a fresh copy of a shared state, the same pointer in both needs no
    // comparing of texts.
    if (!held->isWritten() || (old != before.held_.end() && old->second == held)) continue;
    std::string text = held->text();
    if (old == before.held_.end() || old->second->text() != text) {
      call(std::string(kPrefix) + name, std::move(text));
    }
  }
}

}  // namespace velora::sandbox
