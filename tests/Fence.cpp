/*
 * Takes over the program's operator new and delete so that, while a Fence stands, the larger
 * blocks its thread makes come from one reserved range of addresses. Each begins on a page of its
 * own and is closed again when freed, so that a later touch raises SIGSEGV, whose handler prints
 * the calls that led there and ends the program. With AddressSanitizer none of this is built and a
 * Fence does nothing.
 */
#include "tests/Fence.h"

#ifdef __SANITIZE_ADDRESS__

namespace velora {
Fence::Fence() = default;
Fence::~Fence() = default;
}  // namespace velora

#else

#include <execinfo.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <new>

extern const char __executable_start;

namespace velora {
namespace {

constexpr std::size_t kPage = 4096, kSpace = std::size_t{1} << 36,
                      kSmallest = 128;  // bytes; screens are larger
thread_local bool fencing = false;
std::atomic<char*> space = nullptr;
// Only grows: no freed address is handed out again.
std::size_t used = 0;

bool fenced(const void* memory) {
  const char* begin = space;
  return begin && memory >= begin && memory < begin + kSpace;
}

/// A page before each block keeps its size.
void* allocate(std::size_t size) {
  // For 5000 bytes this is 4096 + 8192 = 12288.
  const std::size_t whole = kPage + (size + kPage - 1) / kPage * kPage;
  if (!fencing || size < kSmallest || used + whole > kSpace) return std::malloc(size ? size : 1);
  char* block = space + used;
  if (mprotect(block, whole, PROT_READ | PROT_WRITE) != 0) return std::malloc(size);
  used += whole;
  std::memcpy(block, &whole, sizeof whole);
  return block + kPage;
}

void release(void* memory) {
  // The address decides, not `fencing`: a fenced block may be freed after its Fence has gone, or
  // by another thread.
  if (!fenced(memory)) return std::free(memory);
  char* block = static_cast<char*>(memory) - kPage;
  std::size_t whole;
  // Has to be read before the page that holds it is closed.
  std::memcpy(&whole, block, sizeof whole);
  madvise(block, whole, MADV_DONTNEED);
  mprotect(block, whole, PROT_NONE);
}

constexpr int kFrames = 16;
/// Says who has touched it, and ends the program.
void onFault(int signal, siginfo_t* fault, void*) {
  // Returning runs the same instruction again, which now ends the program in the usual way.
  if (!fenced(fault->si_addr)) {
    ::signal(signal, SIG_DFL);
    return;
  }
  constexpr char kTold[] =
      "\nSomething has touched an object that has gone. Whatever calls a screen later (a timer, a load, an "
      "answer, an event) takes the screen's own scope. It was called in:\n";
  (void)!write(STDOUT_FILENO, kTold, sizeof kTold - 1);
  void* frames[kFrames];
  const int count = backtrace(frames, kFrames);
  static char program[32], addresses[kFrames][20];
  std::snprintf(program, sizeof program, "/proc/%d/exe", getpid());
  const char* arguments[kFrames + 4] = {"addr2line", "-Cfps", "-e", program};
  for (int i = 2; i < count; ++i) {
    // A return address lies behind its call; one less falls within it. The first two frames belong
    // to the signal.
    const auto offset = static_cast<const char*>(frames[i]) - &__executable_start - 1;
    std::snprintf(addresses[i], sizeof addresses[i], "%tx", offset);
    arguments[i + 2] = addresses[i];
  }
  if (fork() == 0) {
    execvp(arguments[0], const_cast<char**>(arguments));
    _exit(1);
  }
  wait(nullptr);
  _exit(1);
}

}  // namespace

Fence::Fence() {
  // Done once; later Fences share the range and go on behind what is used.
  if (!space) {
    void* reserved = mmap(nullptr, kSpace, PROT_NONE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
    if (reserved != MAP_FAILED) space = static_cast<char*>(reserved);
    struct sigaction action {};
    action.sa_sigaction = onFault;
    action.sa_flags = SA_SIGINFO;
    sigaction(SIGSEGV, &action, nullptr);
  }
  fencing = space != nullptr;
}

Fence::~Fence() {
  fencing = false;
}

}  // namespace velora

void* operator new(std::size_t size) {
  if (void* memory = velora::allocate(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
  velora::release(memory);
}
void operator delete(void* memory, std::size_t) noexcept {
  velora::release(memory);
}
#endif
