/*
 * Keeps a deep copy of each described static member of a class, so that Restore can put it back.
 * Keep must run before Restore, which reads the copies without checking that they exist.
 */
#pragma once
#include <optional>

#include "engine/data/Record.h"

// Stores and restores the initial values of a class's described static members.
template <class T>
class StaticDefaults {
 public:
  static void Keep() {
    ForEach([]<class D>(D) {
      // The first copy wins, so a repeated Keep does not replace it with changed values.
      if (!_kept<D>) _kept<D> = Engine::DeepCopy(*D::pointer);
    });
  }
  static void Restore() {
    ForEach([]<class D>(D) { *D::pointer = Engine::DeepCopy(*_kept<D>); });
  }

 private:
  template <class D>
  static inline std::optional<typename Engine::PointedTo<std::remove_const_t<decltype(D::pointer)>>::Member> _kept;

  template <class F>
  static void ForEach(F f) {
    using namespace boost::describe;
    [&]<template <class...> class L, class... D>(L<D...>) {
      (f(D()), ...);
    }(describe_members<T, mod_any_access | mod_static | mod_inherited>());
  }
};
