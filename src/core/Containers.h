#pragma once

// Small containers with the exact edges that the game relies on: what counts as absent, what a removal
// answers.
//
// A value counts as absent when it is false: a null pointer or reference, 0, an empty text, an empty
// optional.

#include <algorithm>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <stdexcept>
#include <vector>

#include "base/Ref.h"

namespace velora {

namespace absent {
template <class T>
constexpr bool canBeNull = requires(const T& v) {
  v == nullptr;
};

/// Null, for what can be null. 0 and empty texts are values.
template <class T>
bool isNull(const T& value) {
  if constexpr (canBeNull<T>) return value == nullptr;
  return false;
}

template <class T>
bool isFalse(const T& value) {
  if constexpr (canBeNull<T>) {
    return value == nullptr;
  } else {
    return value == T{};
  }
}
}  // namespace absent

/// Keys to values; a key never holds null.
template <class K, class V>
class HashMap {
 public:
  int size() const { return static_cast<int>(content_.size()); }
  bool isEmpty() const { return content_.empty(); }
  bool containsKey(const K& key) const { return content_.count(key) > 0; }
  bool containsValue(const V& value) const {
    return std::any_of(content_.begin(), content_.end(), [&](const auto& e) { return e.second == value; });
  }
  /// The value, or an empty one when the key is not there.
  V get(const K& key) const {
    const auto found = content_.find(key);
    return found == content_.end() ? V{} : found->second;
  }
  V getValue(const K& key) const { return get(key); }

  /// Stores a value and answers the one before it. Putting null removes the key.
  V put(const K& key, V value) {
    if (absent::isNull(key)) throw std::invalid_argument("cannot put a value with undefined or null key!");
    if (absent::isNull(value)) return remove(key);
    return std::exchange(content_[key], std::move(value));
  }
  V remove(const K& key) {
    const auto found = content_.find(key);
    if (found == content_.end()) return {};
    V value = std::move(found->second);
    content_.erase(found);
    return value;
  }
  void clear() { content_.clear(); }

  std::vector<K> keys() const {
    std::vector<K> all;
    for (const auto& [key, value] : content_) all.push_back(key);
    return all;
  }
  std::vector<V> values() const {
    std::vector<V> all;
    for (const auto& [key, value] : content_) all.push_back(value);
    return all;
  }
  template <class Call>
  void eachKey(Call call) const {
    for (const K& key : keys()) call(key);
  }
  template <class Call>
  void eachValue(Call call) const {
    for (const V& value : values()) call(value);
  }
  HashMap clone() const { return *this; }

 private:
  std::map<K, V> content_;
};

/// Values in the order in which they came; the same one may be there twice.
template <class T>
class ArrayList {
 public:
  void push(T value) { elements_.push_back(std::move(value)); }
  bool contains(const T& value) const {
    return std::find(elements_.begin(), elements_.end(), value) != elements_.end();
  }
  T back() const { return elements_.empty() ? T{} : elements_.back(); }
  /// Removes the first that is equal.
  void remove(const T& value) {
    const auto found = std::find(elements_.begin(), elements_.end(), value);
    if (found != elements_.end()) elements_.erase(found);
  }
  void clear() { elements_.clear(); }
  bool isEmpty() const { return elements_.empty(); }
  std::uint32_t length() const { return static_cast<std::uint32_t>(elements_.size()); }
  T getElement(std::uint32_t index) const { return index < length() ? elements_[index] : T{}; }
  std::vector<T> elements_copy() const { return elements_; }

 private:
  std::vector<T> elements_;
};

/// Several values under one key. Keys and values that count as absent are ignored.
template <class K, class V>
class MultiMap {
 public:
  void put(const K& key, V value) {
    if (!absent::isFalse(key) && !absent::isFalse(value)) lists_[key].push(std::move(value));
  }
  bool remove(const K& key, const V& value) {
    const auto found = lists_.find(key);
    if (found == lists_.end() || !found->second.contains(value)) return false;
    found->second.remove(value);
    if (found->second.isEmpty()) lists_.erase(found);
    return true;
  }
  /// The one added last.
  V get(const K& key) const {
    const auto found = lists_.find(key);
    return found == lists_.end() ? V{} : found->second.back();
  }
  /// The key's own list, or none.
  ArrayList<V>* getList(const K& key) {
    const auto found = lists_.find(key);
    return found == lists_.end() ? nullptr : &found->second;
  }
  std::vector<K> keys() const {
    std::vector<K> all;
    for (const auto& [key, list] : lists_) all.push_back(key);
    return all;
  }
  void clearListener() { lists_.clear(); }

 private:
  std::map<K, ArrayList<V>> lists_;
};

/// Chance, from the running game's own source.
class Random {
 public:
  /// A whole number from min to max; the two ends come half as often as each number between.
  static int getIntRandom(int min, int max);
  /// From min, included, to max, excluded.
  static double getNumberRandom(double min, double max);
};

class Algorithm {
 public:
  /// Searches the first `len` elements of a sorted vector by halving. `compairFunc(key, element)` answers 0
  /// for a match, a negative number when the key lies before the element, a positive one when behind. None
  /// when nothing matches or `len` does not fit the vector.
  template <class T, class Key, class Compare>
  static const T* bSearch(const std::vector<T>& vec, std::int64_t len, const Key& key, Compare compairFunc) {
    if (len <= 0 || len > static_cast<std::int64_t>(vec.size())) return nullptr;
    std::int64_t first = 0, last = len - 1;
    while (first <= last) {
      const std::int64_t middle = (first + last) / 2;
      const auto answer = static_cast<int>(compairFunc(key, vec[middle]));
      if (answer == 0) return &vec[middle];
      (answer < 0 ? last : first) = answer < 0 ? middle - 1 : middle + 1;
    }
    return nullptr;
  }
};

/// Things by key, for as long as somebody else holds them.
template <class K, class T>
class WeakCache {
 public:
  void addResource(const K& key, const Ref<T>& target) { references_[key] = target; }
  Ref<T> getResource(const K& key) const {
    const auto found = references_.find(key);
    return found == references_.end() ? Ref<T>() : found->second.get();
  }
  void removeResource(const K& key) { references_.erase(key); }

 private:
  std::map<K, WeakRef<T>> references_;
};

/// Things in the order in which they came, for as long as somebody else holds them.
template <class T>
class WeakVector {
 public:
  void push(T* value) { data_.emplace_back(value); }
  /// Those that still live.
  const std::vector<WeakRef<T>>& getData() {
    std::erase_if(data_, [](const WeakRef<T>& reference) { return reference.expired(); });
    return data_;
  }
  void kill(const T* value) {
    std::erase_if(data_, [&](const WeakRef<T>& reference) { return reference.get() == value; });
  }

 private:
  std::vector<WeakRef<T>> data_;
};

}  // namespace velora
