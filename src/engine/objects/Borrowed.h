#pragma once
#include <memory>
#include <vector>

namespace Engine {

// A temporary list or map from a pool. It starts empty, and on destruction it is cleared and returned with its memory:
//   Borrowed<std::vector<BoardCell*>> cells; cells->push_back(...);
template <class T>
class Borrowed {
 public:
  Borrowed() {
    if (Idle().empty()) {
      _value = std::make_unique<T>();
    } else {
      _value = std::move(Idle().back());
      Idle().pop_back();
    }
  }
  ~Borrowed() {
    if (!_value) return;
    _value->clear();
    Idle().push_back(std::move(_value));
  }
  Borrowed(Borrowed&&) noexcept = default;
  Borrowed& operator=(Borrowed&& other) noexcept {
    std::swap(_value, other._value);
    return *this;
  }

  T& operator*() const { return *_value; }
  T* operator->() const { return _value.get(); }
  auto begin() const { return _value->begin(); }
  auto end() const { return _value->end(); }

 private:
  static std::vector<std::unique_ptr<T>>& Idle() {
    static thread_local std::vector<std::unique_ptr<T>> idle;
    return idle;
  }

  std::unique_ptr<T> _value;
};

}  // namespace Engine
