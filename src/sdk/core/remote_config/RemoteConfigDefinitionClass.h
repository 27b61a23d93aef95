#pragma once
#include "sdk/core/remote_config/RemoteConfigClasses.h"
#include "sdk/core/remote_config/RemoteRange.h"
#include "sdk/core/remote_config/RemoteValue.h"
#include "sdk/core/util/StaticDefaults.h"

// Registers the public, described static members of a class as remote config keys. Their initial values are the
// defaults. In the class's .cpp:
//
//   static const RemoteConfigDefinitionClass<HintSystemRemoteSettings> remote;
template <class T>
struct RemoteConfigDefinitionClass {
  RemoteConfigDefinitionClass() {
    RemoteConfigClassRecord record(typeid(T));
    record.KeepDefaults = &StaticDefaults<T>::Keep;
    record.RestoreDefaults = &StaticDefaults<T>::Restore;
    record.Fields = &Fields;
    RemoteConfigClasses::Add(std::move(record));
  }

 private:
  static std::vector<RemoteField> Fields() {
    using namespace boost::describe;
    return []<template <class...> class L, class... D>(L<D...>) {
      return std::vector<RemoteField>{Describe<D>()...};
    }(describe_members<T, mod_public | mod_static>());
  }

  template <class D>
  static RemoteField Describe() {
    using Value = std::remove_reference_t<decltype(*D::pointer)>;
    return {D::name, D::pointer, &RemoteValue::ReadInto<Value>, &RemoteValue::Write<Value>};
  }
};
