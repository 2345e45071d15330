#pragma once

// Shared ownership for display objects, pictures and everything else that several places hold at once.
//
//   Ref<Panel> panel = make<Panel>(arguments);   // the only way to make one
//   WeakRef<Panel> later = panel;                // does not keep it alive
//   if (Ref<Panel> p = later.get()) p->show();
//
// A counted class derives from Counted. make() calls its created() once the constructor has run, so that
// hooks which a derived class overrides see the whole object.

#include <cstddef>
#include <functional>
#include <type_traits>
#include <utility>

namespace velora {

template <class T>
class Ref;
template <class T, class... Args>
Ref<T> make(Args&&... args);

class Counted {
 public:
  Counted() = default;
  Counted(const Counted&) = delete;
  Counted& operator=(const Counted&) = delete;

 protected:
  virtual ~Counted() = default;
  /// Runs once, right after construction. Overrides call the base first.
  virtual void created() {}

 private:
  template <class T>
  friend class Ref;
  template <class T>
  friend class WeakRef;
  template <class T, class... Args>
  friend Ref<T> make(Args&&... args);

  struct Watch {  // outlives the object as long as weak references look at it
    Counted* object;
    int watchers;
  };

  void retain() const { ++holders_; }
  void release() const {
    if (--holders_ > 0) return;
    detachWatch();
    holders_ = kDying;  // a destructor may hand out references to the dying object for as long as it runs
    delete this;
  }
  Watch* watch() const {
    if (!watch_ && holders_ < kDying) watch_ = new Watch{const_cast<Counted*>(this), 1};
    return watch_;
  }
  static void unwatch(Watch* watch) {
    if (watch && --watch->watchers == 0) delete watch;
  }
  void detachWatch() const {
    if (!watch_) return;
    watch_->object = nullptr;
    unwatch(std::exchange(watch_, nullptr));
  }

  static constexpr int kDying = 1 << 30;

  mutable int holders_ = 0;
  mutable Watch* watch_ = nullptr;
};

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  /// Another holder of an object that is already held somewhere, such as `this` of a made object.
  explicit Ref(T* object) : object_(object) { retain(); }
  Ref(const Ref& other) : object_(other.object_) { retain(); }
  Ref(Ref&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
  template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
  Ref(const Ref<U>& other) : object_(other.get()) {
    retain();
  }
  template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
  Ref(Ref<U>&& other) noexcept : object_(other.leak()) {}
  ~Ref() { drop(); }

  Ref& operator=(Ref other) noexcept {
    std::swap(object_, other.object_);
    return *this;
  }

  T* get() const { return object_; }
  T* operator->() const { return object_; }
  T& operator*() const { return *object_; }
  explicit operator bool() const { return object_ != nullptr; }

  /// The same object as another class, or none when it is not one.
  template <class U>
  Ref<U> as() const {
    return Ref<U>(dynamic_cast<U*>(object_));
  }
  /// Gives up the hold without letting go; for conversions only.
  T* leak() { return std::exchange(object_, nullptr); }

  template <class U>
  bool operator==(const Ref<U>& other) const {
    return object_ == other.get();
  }
  bool operator==(const T* other) const { return object_ == other; }
  bool operator==(std::nullptr_t) const { return object_ == nullptr; }

 private:
  void retain() const {
    if (object_) static_cast<const Counted*>(object_)->retain();
  }
  void drop() {
    if (object_) static_cast<const Counted*>(std::exchange(object_, nullptr))->release();
  }
  T* object_ = nullptr;
};

template <class T>
class WeakRef {
 public:
  WeakRef() = default;
  WeakRef(std::nullptr_t) {}
  explicit WeakRef(const T* object)
      : watch_(object ? static_cast<const Counted*>(object)->watch() : nullptr) {
    join();
  }
  template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
  WeakRef(const Ref<U>& object) : WeakRef(static_cast<const T*>(object.get())) {}
  WeakRef(const WeakRef& other) : watch_(other.watch_) { join(); }
  WeakRef(WeakRef&& other) noexcept : watch_(std::exchange(other.watch_, nullptr)) {}
  ~WeakRef() { Counted::unwatch(watch_); }
  WeakRef& operator=(WeakRef other) noexcept {
    std::swap(watch_, other.watch_);
    return *this;
  }

  /// The object while it lives, else none.
  Ref<T> get() const { return Ref<T>(watch_ ? static_cast<T*>(watch_->object) : nullptr); }
  bool expired() const { return !watch_ || !watch_->object; }

 private:
  void join() {
    if (watch_) ++watch_->watchers;
  }
  Counted::Watch* watch_ = nullptr;
};

template <class T, class... Args>
Ref<T> make(Args&&... args) {
  Ref<T> object(new T(std::forward<Args>(args)...));
  static_cast<Counted&>(*object).created();
  return object;
}

}  // namespace velora

template <class T>
struct std::hash<velora::Ref<T>> {
  std::size_t operator()(const velora::Ref<T>& ref) const { return std::hash<T*>()(ref.get()); }
};
