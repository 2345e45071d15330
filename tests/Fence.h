#pragma once

// Notices who touches an object that has gone.
//
// Mostly that is not seen: the memory is still there, with something else in it. While a Fence stands, each
// object that this thread makes gets pages of its own, which nobody can touch once it is freed, however much
// later. Who does ends the program, which says where it was. Programs that check addresses anyway need
// nothing of this.

namespace velora {

class Fence {
 public:
  Fence();
  ~Fence();
  Fence(const Fence&) = delete;
  Fence& operator=(const Fence&) = delete;
};

}  // namespace velora
