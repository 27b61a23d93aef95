/*
 * Stores key-value pairs in a vector in the order of their first insertion and finds them by
 * linear search while they are few. Above MaxLinearSearchSize entries, a hash index from key to
 * vector position takes over. Lookups by key end in IndexOf, which consults the index alone as
 * soon as it is not empty, so a change to the vector must leave the index either empty or
 * complete. Iterators are those of the vector, so adding or removing entries can invalidate them.
 */
#pragma once
#include <functional>
#include <stdexcept>
#include <unordered_map>
#include <utility>
#include <vector>

namespace Engine {

// A map that iterates in insertion order. Removing an entry keeps the order of the rest.
template <class K, class V>
class OrderedMap {
 public:
  using key_type = K;
  using mapped_type = V;
  using value_type = std::pair<K, V>;
  using iterator = typename std::vector<value_type>::iterator;
  using const_iterator = typename std::vector<value_type>::const_iterator;

  OrderedMap() = default;
  // For a repeated key the last value wins but the first position stays: {a,1}, {b,2}, {a,3} gives
  // a=3, b=2.
  OrderedMap(std::initializer_list<value_type> entries) {
    for (const value_type& entry : entries) insert_or_assign(entry.first, entry.second);
  }

  // Keys must not be changed through an iterator, because the index would keep the old key.
  iterator begin() { return _entries.begin(); }
  iterator end() { return _entries.end(); }
  const_iterator begin() const { return _entries.begin(); }
  const_iterator end() const { return _entries.end(); }
  std::size_t size() const { return _entries.size(); }
  bool empty() const { return _entries.empty(); }
  void reserve(std::size_t capacity) { _entries.reserve(capacity); }
  void clear() {
    _entries.clear();
    _indices.clear();
  }

  // IndexOf returns size() for a missing key, which makes this end().
  iterator find(const K& key) { return begin() + static_cast<std::ptrdiff_t>(IndexOf(key)); }
  const_iterator find(const K& key) const { return begin() + static_cast<std::ptrdiff_t>(IndexOf(key)); }
  bool contains(const K& key) const { return IndexOf(key) < size(); }
  std::size_t count(const K& key) const { return contains(key); }

  V& at(const K& key) { return const_cast<V&>(std::as_const(*this).at(key)); }
  const V& at(const K& key) const {
    const auto found = find(key);
    if (found == end()) throw std::out_of_range("The map has no such key");
    return found->second;
  }
  // A missing key is added with a value-initialized V; an existing value is returned untouched.
  V& operator[](const K& key) { return emplace(key, V()).first->second; }

  // As in the standard maps, an existing entry is not overwritten.
  std::pair<iterator, bool> emplace(K key, V value) {
    const iterator found = find(key);
    if (found != end()) return {found, false};
    _entries.emplace_back(std::move(key), std::move(value));
    if (size() > MaxLinearSearchSize) {
      // The 13th entry builds the index for all 13; the 14th only adds its own position, 13. The
      // key is read back from the vector because the parameter has been moved from.
      if (_indices.empty())
        BuildIndex();
      else
        _indices.emplace(_entries.back().first, size() - 1);
    }
    return {end() - 1, true};
  }
  std::pair<iterator, bool> insert_or_assign(const K& key, V value) {
    const iterator found = find(key);
    if (found == end()) return emplace(key, std::move(value));
    found->second = std::move(value);
    return {found, false};
  }

  std::size_t erase(const K& key) {
    const iterator found = find(key);
    if (found == end()) return 0;
    erase(found);
    return 1;
  }
  iterator erase(iterator at) {
    const iterator next = _entries.erase(at);
    // Entries behind the removed one move down by one, so their stored positions are wrong and the
    // index is made anew. Going from 13 to 12 entries leaves it empty, which brings back the
    // linear search.
    _indices.clear();
    if (size() > MaxLinearSearchSize) BuildIndex();
    return next;
  }

  // Order counts: the same entries inserted in a different order compare unequal.
  friend bool operator==(const OrderedMap& a, const OrderedMap& b) { return a._entries == b._entries; }

 private:
  static constexpr std::size_t MaxLinearSearchSize = 12;  // up to this size a linear search is faster than hashing

  std::size_t IndexOf(const K& key) const {
    if (!_indices.empty()) {
      const auto found = _indices.find(key);
      return found == _indices.end() ? size() : found->second;
    }
    std::size_t i = 0;
    while (i < size() && !(_entries[i].first == key)) ++i;
    return i;
  }
  void BuildIndex() {
    for (std::size_t i = 0; i < size(); ++i) _indices.emplace(_entries[i].first, i);
  }

  std::vector<value_type> _entries;
  std::unordered_map<K, std::size_t> _indices;
};

}  // namespace Engine
