#pragma once
// Registers a component for use in templates. Its .cpp includes this header and contains once:
//
//   ENGINE_COMPONENT(SpriteRenderer);
//
// The class lists its fields in BOOST_DESCRIBE_CLASS, along with any methods that events are to be bound to.
#include "engine/assets/BoundEvent.h"
#include "engine/assets/TemplateTree.h"
#include "engine/data/Record.h"

#define ENGINE_COMPONENT(...) ENGINE_COMPONENT_AT(__COUNTER__, __VA_ARGS__)
#define ENGINE_COMPONENT_AT(number, ...) ENGINE_COMPONENT_AS(number, __VA_ARGS__)
#define ENGINE_COMPONENT_AS(number, ...) \
  static const ::Engine::RegisterComponent<__VA_ARGS__> registered##number(#__VA_ARGS__)

namespace Engine {

// Resolves a reference and returns the first component there that `as` can cast. Returns null for an empty reference.
void* FindComponent(const JsonValue& from, JsonReader& reader, void* (*as)(Component&), const std::type_info& type);
Object* FindObject(const JsonValue& from, JsonReader& reader);
// Resolves a reference such as "@header:Popup.Close" to a component and one of its methods.
std::pair<Component*, const RecordOperation*> FindOperation(const JsonValue& from, JsonReader& reader,
                                                            const std::type_info& signature);
void AddComponentType(ComponentType& type, std::string_view name);

// Reads a reference to an object, a component or a component's interface from an object path such as "@header/title".
template <class T>
requires(!std::is_arithmetic_v<T>) struct JsonOf<Ref<T>> {
  static void Read(const JsonValue& from, Ref<T>& into, JsonReader& reader) {
    if constexpr (std::is_same_v<T, Object>) {
      into = FindObject(from, reader);
    } else {
      const auto as = [](Component& component) -> void* { return dynamic_cast<T*>(&component); };
      into = static_cast<T*>(FindComponent(from, reader, as, typeid(T)));
    }
  }
  static JsonValue Write(const Ref<T>&, JsonWriter& writer) { writer.Fail("is a reference, not serializable"); }
  static bool IsUnbound(const Ref<T>& reference) { return !reference; }
  static void Detach(Ref<T>& copy, const CopyMap& map) {
    if constexpr (std::is_same_v<T, Object>) {
      copy = map.Of(copy.Get());
    } else if constexpr (std::is_base_of_v<Component, T>) {
      copy = static_cast<T*>(map.Of(static_cast<Component*>(copy.Get())));
    } else {
      copy = dynamic_cast<T*>(map.Of(dynamic_cast<Component*>(copy.Get())));
    }
  }
};

// Reads one method reference or a list of them.
template <class... Args>
struct JsonOf<BoundEvent<Args...>> {
  static void Read(const JsonValue& from, BoundEvent<Args...>& into, JsonReader& reader) {
    into.Unbind();
    if (from.IsNull()) return;
    if (!from.IsList()) return Bind(from, into, reader);
    for (std::size_t i = 0; i < from.Items().size(); ++i) {
      const JsonWalk::Step step(reader, i);
      Bind(from.Items()[i], into, reader);
    }
  }
  static JsonValue Write(const BoundEvent<Args...>&, JsonWriter& writer) {
    writer.Fail("is an event, not serializable");
  }
  static void Detach(BoundEvent<Args...>& copy, const CopyMap& map) { copy.PointInto(map); }

 private:
  static void Bind(const JsonValue& from, BoundEvent<Args...>& into, JsonReader& reader) {
    const std::type_info& full = typeid(void(std::remove_cvref_t<Args>...));
    const auto [component, operation] = FindOperation(from, reader, full);
    if (*operation->Signature == full)
      into.Bind(*component, reinterpret_cast<typename BoundEvent<Args...>::Call>(operation->Call));
    else
      into.Bind(*component, nullptr, reinterpret_cast<typename BoundEvent<Args...>::PlainCall>(operation->Call));
  }
};

template <class T, class D>
struct OperationCall {
  template <class Owner, class Result, class... Args>
  static RecordOperation Of(Result (Owner::*)(Args...)) {
    using Call = void (*)(Component&, const std::remove_cvref_t<Args>&...);
    const Call call = [](Component& component, const std::remove_cvref_t<Args>&... args) {
      static_cast<void>((static_cast<T&>(component).*D::pointer)(args...));
    };
    return {D::name, &typeid(void(std::remove_cvref_t<Args>...)), reinterpret_cast<void (*)()>(call)};
  }
  template <class Owner, class Result, class... Args>
  static RecordOperation Of(Result (Owner::*)(Args...) const) {
    return Of(static_cast<Result (Owner::*)(Args...)>(nullptr));
  }
};

template <class T, class From = T>
void DescribeOperations(std::vector<RecordOperation>& into) {
  using namespace boost::describe;
  [&]<template <class...> class L, class... B>(L<B...>) {
    [[maybe_unused]] const auto add = [&]<class Base>(Base**) {
      if constexpr (has_describe_members<Base>::value) DescribeOperations<T, Base>(into);
    };
    (add(static_cast<typename B::type**>(nullptr)), ...);
  }(describe_bases<From, mod_any_access>());
  [&into]<template <class...> class L, class... D>(L<D...>) {
    (into.push_back(OperationCall<T, D>::Of(D::pointer)), ...);
  }(describe_members<From, mod_any_access | mod_function>());
}

// Registers a component class with its fields and methods. Use it through ENGINE_COMPONENT.
template <class T>
struct RegisterComponent {
  static_assert(std::is_base_of_v<Component, T>);
  static_assert(DescribedRecord<T>, "Describe the class with BOOST_DESCRIBE_CLASS, and name its base there.");

  explicit RegisterComponent(std::string_view name) {
    static RecordDescription fields = DescriptionOf<T>();
    DescribeOperations<T>(fields.Operations);
    ComponentType& type = TypeOf<T>();
    type.Fields = &fields;
    type.CopyFields = [](const Component& from, Component& to, const CopyMap& map) {
      CopyRecord(fields, &from, &to, map);
    };
    AddComponentType(type, name);
  }
};

}  // namespace Engine
