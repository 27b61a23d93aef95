/*
 * The JsonOf specializations turn values into JSON and back and, where a copy would still share
 * data, detach it. ValueTypeOf wraps them in a table of function pointers, so that non-template
 * code can work on void pointers. DescriptionOf lists a record's members with such tables;
 * ReadRecord, WriteRecord and DetachRecord walk that list and so come back to JsonOf for each
 * member. Lists and maps put a JsonWalk::Step on the walk before they go down, so that an error
 * can name its place.
 */
#pragma once
// Generates the code that reads, writes and copies described records. Only the .cpp files that instantiate it for their
// own records include this header.
#include <array>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <set>

#include "engine/assets/Resources.h"
#include "engine/base/Describe.h"
#include "engine/base/Math.h"
#include "engine/data/CurveOf.h"
#include "engine/data/EnumWords.h"
#include "engine/data/Json.h"
#include "engine/data/Kinds.h"
#include "engine/data/RecordDescription.h"
#include "engine/frame/Time.h"

// Instantiates that code, so that other files can read and write the record without this header.
#define ENGINE_RECORD(...) template const Engine::ValueType& Engine::ValueTypeOf<__VA_ARGS__>()

namespace Engine {

// A declaration is enough: std::is_base_of needs the derived class to be complete, not the base,
// so RecordBase compiles for records that have nothing to do with components.
class Component;

template <class T>
concept DescribedRecord = std::is_class_v<T> && boost::describe::has_describe_members<T>::value;

// True when a copy of T may still share something with its original. JsonOf<int> has no Detach, so
// the one for std::vector<int> drops out and ValueType::Detach stays null; a vector of shared
// pointers has one.
template <class T>
concept Detachable = requires(T& copy, const CopyMap& map) {
  JsonOf<T>::Detach(copy, map);
};

// The members of a described record, with those of its described bases.
template <class T>
const RecordDescription& DescriptionOf();

// Non-template helpers for the specializations below.
std::int64_t ReadWhole(const JsonValue& from, JsonReader& reader, std::int64_t least, std::int64_t most);
double ReadReal(const JsonValue& from, JsonReader& reader, double most);
std::int64_t ReadEnum(const JsonValue& from, JsonReader& reader, EnumWordList names);
double ShortestDouble(float value);  // converts 0.1f to exactly 0.1

template <std::integral T>
struct JsonOf<T> {
  static void Read(const JsonValue& from, T& into, JsonReader& reader) {
    using Limits = std::numeric_limits<T>;
    // The bounds travel as std::int64_t, so a larger maximum is capped: std::uint8_t gives 0 to
    // 255, std::uint64_t gives 0 to 9223372036854775807.
    constexpr std::int64_t most = std::cmp_greater(Limits::max(), std::numeric_limits<std::int64_t>::max())
                                      ? std::numeric_limits<std::int64_t>::max()
                                      : static_cast<std::int64_t>(Limits::max());
    // Null keeps the value that was there, so a member's default survives it.
    if (!from.IsNull()) into = static_cast<T>(ReadWhole(from, reader, static_cast<std::int64_t>(Limits::min()), most));
  }
  static JsonValue Write(T value, JsonWriter&) { return static_cast<std::int64_t>(value); }
};

template <>
struct JsonOf<bool> {
  static void Read(const JsonValue& from, bool& into, JsonReader& reader);
  static JsonValue Write(bool value, JsonWriter&) { return value; }
};

template <std::floating_point T>
struct JsonOf<T> {
  static void Read(const JsonValue& from, T& into, JsonReader& reader) {
    // The largest T goes along as the bound, because a double such as 1e300 has no float to be
    // cast to.
    if (!from.IsNull()) into = static_cast<T>(ReadReal(from, reader, std::numeric_limits<T>::max()));
  }
  static JsonValue Write(T value, JsonWriter&) {
    // A plain cast would write 0.1f as 0.10000000149011612; 0.1 is shorter and still reads back as
    // the same float.
    if constexpr (std::is_same_v<T, float>)
      return ShortestDouble(value);
    else
      return static_cast<double>(value);
  }
};

template <>
struct JsonOf<std::string> {
  static void Read(const JsonValue& from, std::string& into, JsonReader& reader);
  static JsonValue Write(const std::string& value, JsonWriter&) { return value; }
};

template <>
struct JsonOf<JsonValue> {
  static void Read(const JsonValue& from, JsonValue& into, JsonReader&) { into = from; }
  static JsonValue Write(const JsonValue& value, JsonWriter&) { return value; }
};

template <>
struct JsonOf<DateTime> {
  static void Read(const JsonValue& from, DateTime& into, JsonReader& reader);
  static JsonValue Write(DateTime value, JsonWriter&);
};

// An enum is written as a number; its name is read too.
template <DescribedEnum E>
struct JsonOf<E> {
  static void Read(const JsonValue& from, E& into, JsonReader& reader) {
    if (from.IsNull()) return;
    const std::int64_t number = ReadEnum(from, reader, EnumNames<E>());
    // The cast to the underlying type and back shows whether the number fits: with std::uint8_t,
    // 300 comes back as 44 and is refused. Refuse throws, so the assignment below is not reached.
    if (static_cast<std::int64_t>(static_cast<std::underlying_type_t<E>>(number)) != number)
      reader.Refuse(from, "a smaller number");
    into = static_cast<E>(number);
  }
  static JsonValue Write(E value, JsonWriter&) { return static_cast<std::int64_t>(value); }
};

// Vectors are objects {"x": 1, "y": 2}; a list [1, 2] is read too, and "#ffcc00" for a colour.
void ReadFloats(const JsonValue& from, JsonReader& reader, const char* names, std::initializer_list<float*> parts);
void ReadWholes(const JsonValue& from, JsonReader& reader, std::initializer_list<int*> parts);
// The names hold one letter for each part, in the order of the parts: "xy" goes with {v.x, v.y}. A
// call must keep the two in step.
JsonValue WriteFloats(const char* names, std::initializer_list<float> parts);

template <>
struct JsonOf<Vec2> {
  static void Read(const JsonValue& from, Vec2& v, JsonReader& r) { ReadFloats(from, r, "xy", {&v.x, &v.y}); }
  static JsonValue Write(const Vec2& v, JsonWriter&) { return WriteFloats("xy", {v.x, v.y}); }
};
template <>
struct JsonOf<Vec3> {
  static void Read(const JsonValue& from, Vec3& v, JsonReader& r) { ReadFloats(from, r, "xyz", {&v.x, &v.y, &v.z}); }
  static JsonValue Write(const Vec3& v, JsonWriter&) { return WriteFloats("xyz", {v.x, v.y, v.z}); }
};
template <>
struct JsonOf<Vec4> {
  static void Read(const JsonValue& from, Vec4& v, JsonReader& r) {
    ReadFloats(from, r, "xyzw", {&v.x, &v.y, &v.z, &v.w});
  }
  static JsonValue Write(const Vec4& v, JsonWriter&) { return WriteFloats("xyzw", {v.x, v.y, v.z, v.w}); }
};
template <>
struct JsonOf<Color> {
  static void Read(const JsonValue& from, Color& c, JsonReader& r) {
    ReadFloats(from, r, "rgba", {&c.r, &c.g, &c.b, &c.a});
  }
  static JsonValue Write(const Color& c, JsonWriter&) { return WriteFloats("rgba", {c.r, c.g, c.b, c.a}); }
};
template <>
struct JsonOf<Vec2Int> {
  static void Read(const JsonValue& from, Vec2Int& v, JsonReader& r) { ReadWholes(from, r, {&v.x, &v.y}); }
  // Integers do not go through WriteFloats, because a float would turn 16777217 into 16777216.
  static JsonValue Write(const Vec2Int& v, JsonWriter&) { return JsonValue::Members{{"x", v.x}, {"y", v.y}}; }
};
template <>
struct JsonOf<Vec3Int> {
  static void Read(const JsonValue& from, Vec3Int& v, JsonReader& r) { ReadWholes(from, r, {&v.x, &v.y, &v.z}); }
  static JsonValue Write(const Vec3Int& v, JsonWriter&) {
    return JsonValue::Members{{"x", v.x}, {"y", v.y}, {"z", v.z}};
  }
};

template <class T>
struct JsonOf<std::optional<T>> {
  static void Read(const JsonValue& from, std::optional<T>& into, JsonReader& reader) {
    if (from.IsNull()) {
      into.reset();
    } else {
      // A value already held is the starting point, so members of a record that the JSON leaves
      // out keep their contents.
      if (!into) into.emplace();
      JsonOf<T>::Read(from, *into, reader);
    }
  }
  static JsonValue Write(const std::optional<T>& value, JsonWriter& writer) {
    return value ? JsonOf<T>::Write(*value, writer) : JsonValue();
  }
  static void Detach(std::optional<T>& copy, const CopyMap& map) requires Detachable<T> {
    if (copy) JsonOf<T>::Detach(*copy, map);
  }
};

// Lists and sets.
template <class List>
struct JsonListOf {
  using Item = typename List::value_type;

  // Replaces the whole list, and null gives an empty one. If an item throws, the items before it
  // stay in the list.
  static void Read(const JsonValue& from, List& into, JsonReader& reader) {
    into.clear();
    if (from.IsNull()) return;
    if (!from.IsList()) reader.Refuse(from, "a list");
    for (std::size_t i = 0; i < from.Items().size(); ++i) {
      const JsonWalk::Step step(reader, i);
      // Each item starts from a fresh value. For a list of int, [1, null, 3] gives 1, 0, 3, as
      // null leaves the fresh 0 alone.
      Item item{};
      JsonOf<Item>::Read(from.Items()[i], item, reader);
      // This form fits both containers: a vector appends, while a set takes the position as a hint
      // and drops a duplicate, so [3, 1, 3] gives {1, 3}.
      into.insert(into.end(), std::move(item));
    }
  }
  static JsonValue Write(const List& value, JsonWriter& writer) {
    JsonValue::List list;
    list.reserve(value.size());
    for (const Item& item : value) {
      const JsonWalk::Step step(writer, list.size());
      list.push_back(JsonOf<Item>::Write(item, writer));
    }
    return list;
  }
};

template <class T>
struct JsonOf<std::vector<T>> : JsonListOf<std::vector<T>> {
  static void Detach(std::vector<T>& copy, const CopyMap& map) requires Detachable<T> {
    for (T& item : copy) JsonOf<T>::Detach(item, map);
  }
};
// The items of a set are const, so there is no Detach here; pointers in a copied set go on sharing
// their records.
template <class T>
struct JsonOf<std::set<T>> : JsonListOf<std::set<T>> {};

template <class T, std::size_t N>
struct JsonOf<std::array<T, N>> {
  // Unlike a list, an array keeps its contents on null, and its items are read in place: over {7,
  // 8, 9}, [1, null, 3] gives {1, 8, 3}.
  static void Read(const JsonValue& from, std::array<T, N>& into, JsonReader& reader) {
    if (from.IsNull()) return;
    if (!from.IsList() || from.Size() != N) reader.Refuse(from, "a list of " + ToText(N));
    for (std::size_t i = 0; i < N; ++i) {
      const JsonWalk::Step step(reader, i);
      JsonOf<T>::Read(from.Items()[i], into[i], reader);
    }
  }
  static JsonValue Write(const std::array<T, N>& value, JsonWriter& writer) {
    return JsonOf<std::vector<T>>::Write(std::vector<T>(value.begin(), value.end()), writer);
  }
  static void Detach(std::array<T, N>& copy, const CopyMap& map) requires Detachable<T> {
    for (T& item : copy) JsonOf<T>::Detach(item, map);
  }
};

// A map key is a string, an integer, or an enum by name or number.
template <class K>
std::string KeyText(const K& key) {
  if constexpr (std::is_same_v<K, std::string>) {
    return key;
  } else if constexpr (std::is_enum_v<K>) {
    return EnumName(key);
  } else {
    return ToText(key);
  }
}
template <class K>
K ReadKey(const std::string& key, JsonReader& reader) {
  if constexpr (std::is_same_v<K, std::string>) {
    return key;
  } else {
    K read{};
    // The text is read like any value of type K, so a std::uint8_t key gets the same bounds, 0 to
    // 255.
    JsonOf<K>::Read(JsonValue(key), read, reader);
    return read;
  }
}

// Fits containers with a mapped_type, such as std::map. Lists and sets have none and go to their
// own specializations.
template <class Map>
requires requires { typename Map::mapped_type; }
struct JsonOf<Map> {
  using Key = typename Map::key_type;
  using Item = typename Map::mapped_type;

  static void Read(const JsonValue& from, Map& into, JsonReader& reader) {
    into.clear();
    if (from.IsNull()) return;
    if (!from.IsObject()) reader.Refuse(from, "an object");
    for (const JsonMember& member : from.Object()) {
      const JsonWalk::Step step(reader, member.Name);
      Item item{};
      JsonOf<Item>::Read(member.Value, item, reader);
      // Two spellings can give the same key, as when an enum stands once by name and once by
      // number; the later member wins.
      into.insert_or_assign(ReadKey<Key>(member.Name, reader), std::move(item));
    }
  }
  static JsonValue Write(const Map& value, JsonWriter& writer) {
    JsonValue::Members members;
    members.reserve(value.size());
    for (const auto& [key, item] : value) {
      std::string name = KeyText(key);
      const JsonWalk::Step step(writer, name);
      // Written before name is moved away, because the step still refers to name. In one braced
      // list the name would be moved out first, and an error in the item would lack it in its
      // path.
      JsonValue written = JsonOf<Item>::Write(item, writer);
      members.push_back({std::move(name), std::move(written)});
    }
    return members;
  }
  static void Detach(Map& copy, const CopyMap& map) requires Detachable<Item> {
    for (auto& [key, item] : copy) JsonOf<Item>::Detach(item, map);
  }
};

// Reads a record, or a registered subclass selected by "$type". A string is instead the path of an asset, which is
// shared by everything that refers to it.
template <class T>
struct JsonOf<std::shared_ptr<T>> {
  static void Read(const JsonValue& from, std::shared_ptr<T>& into, JsonReader& reader) {
    // Lets go of the old record instead of reading into it, as others may share it.
    // ValueType::Replace depends on this: its working copy holds the same pointer as the original.
    into = nullptr;
    if (from.IsNull()) return;
    if (const std::string* path = from.AsText()) {
      std::string error;
      if (!path->empty()) into = Resources::Load<T>(*path, error);
      // Report logs and returns, so an asset that fails to load does not stop the reading of the
      // rest.
      if (!error.empty()) reader.Report(error);
      return;
    }
    if (!from.IsObject()) reader.Refuse(from, "an object");
    const JsonValue* type = from.Find("$type");
    // If no class is registered under T, "$type" is ignored and the JSON is read as a plain T.
    if (type && !Kinds<T>::All().empty()) {
      const auto* kind = type->IsText() ? Kinds<T>::Find(*type->AsText()) : nullptr;
      const JsonWalk::Step step(reader, "$type");
      // The kind is null for a "$type" that is not text or not registered; Values is null for a
      // registered class without a description.
      if (!kind || !kind->Values) reader.Refuse(*type, "a known kind");
      into = kind->Make();
      // Values().Read casts its void pointer to the registered class, so Whole first turns the
      // base into that class. With several bases the two addresses can differ.
      kind->Values().Read(from, kind->Whole(*into), reader);
    } else if constexpr (!std::is_abstract_v<T>) {
      into = std::make_shared<T>();
      JsonOf<T>::Read(from, *into, reader);
    } else {
      reader.Fail("lacks its $type");
    }
  }
  static JsonValue Write(const std::shared_ptr<T>& value, JsonWriter& writer) {
    if (!value) return {};
    if (const std::string* path = Resources::PathOf(value.get())) return *path;
    if constexpr (std::is_polymorphic_v<T>) {
      const auto* kind = Kinds<T>::Of(*value);
      if (kind && kind->Values) {
        JsonValue::Members members{{"$type", kind->Name}};
        const JsonValue written = kind->Values().Write(kind->Whole(*value), writer);
        members.insert(members.end(), written.Object().begin(), written.Object().end());
        return members;
      }
    }
    // Without a usable kind the object is written as a plain T, which leaves out the members that
    // a subclass adds. An abstract T has no such form.
    if constexpr (std::is_abstract_v<T>)
      writer.Fail("is of no registered kind");
    else
      return JsonOf<T>::Write(*value, writer);
  }
  // Assets stay shared; any other record is deep-copied.
  static void Detach(std::shared_ptr<T>& copy, const CopyMap& map) {
    if (!copy || Resources::PathOf(copy.get())) return;
    // Until now only the pointer was copied, so both sides hold one record. This keeps that record
    // alive while copy is pointed at a new one.
    const std::shared_ptr<T> original = copy;
    if constexpr (std::is_polymorphic_v<T>) {
      const auto* kind = Kinds<T>::Of(*original);
      if (kind && kind->Values) {
        copy = kind->Make();
        // Copy assigns and then detaches in turn, so the records further down are separated too.
        // Two pointers that shared one record end up with a record each.
        kind->Values().Copy(kind->Whole(*original), kind->Whole(*copy), map);
        return;
      }
    }
    // An abstract T cannot be made here, so without a usable kind the pointer stays shared.
    if constexpr (!std::is_abstract_v<T>) {
      copy = std::make_shared<T>();
      ValueTypeOf<T>().Copy(original.get(), copy.get(), map);
    }
  }
};

template <DescribedRecord T>
struct JsonOf<T> {
  static void Read(const JsonValue& from, T& into, JsonReader& reader) {
    // Null resets the whole record, whereas an object changes the members it names and leaves the
    // others as they are.
    if (from.IsNull())
      into = T{};
    else
      ReadRecord(DescriptionOf<T>(), &into, from, reader);
  }
  static JsonValue Write(const T& value, JsonWriter& writer) { return WriteRecord(DescriptionOf<T>(), &value, writer); }
  // This makes every described record Detachable, even one that holds just numbers; DetachRecord
  // then finds nothing to do.
  static void Detach(T& copy, const CopyMap& map) { DetachRecord(DescriptionOf<T>(), &copy, map); }
};

template <class T>
const ValueType& ValueTypeOf() {
  static_assert(
      requires { sizeof(JsonOf<T>); },
      "Nothing describes this type. BOOST_DESCRIBE_STRUCT stands after a struct, BOOST_DESCRIBE_CLASS in one.");
  // Built at compile time, so it is ready before static objects such as RegisterKind are
  // constructed. The lambdas capture nothing, which lets them convert to the plain function
  // pointers of ValueType.
  static constexpr ValueType type = [] {
    ValueType made;
    made.Type = &typeid(T);
    made.Read = [](const JsonValue& from, void* into, JsonReader& reader) {
      JsonOf<T>::Read(from, *static_cast<T*>(into), reader);
    };
    // Reads into a copy and moves it over once nothing has thrown. The copy starts from the
    // current value, so members absent from the JSON keep theirs.
    made.Replace = [](const JsonValue& from, void* into, JsonReader& reader) {
      T read = *static_cast<T*>(into);
      JsonOf<T>::Read(from, read, reader);
      *static_cast<T*>(into) = std::move(read);
    };
    made.Write = [](const void* from, JsonWriter& writer) {
      return JsonOf<T>::Write(*static_cast<const T*>(from), writer);
    };
    // After this a shared_ptr inside still points to the original's record, which is why
    // ValueType::Copy runs Detach afterwards.
    made.Assign = [](const void* from, void* to) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
    if constexpr (Detachable<T>)
      made.Detach = [](void* copy, const CopyMap& map) { JsonOf<T>::Detach(*static_cast<T*>(copy), map); };
    if constexpr (requires { &JsonOf<T>::IsUnbound; })
      made.IsUnbound = [](const void* value) { return JsonOf<T>::IsUnbound(*static_cast<const T*>(value)); };
    return made;
  }();
  return type;
}

// Boost.Describe gives a pointer to member for an ordinary member and a plain pointer for a static
// one. So int Foo::* yields int with IsStatic false, and int* yields int with IsStatic true.
template <class Pointer>
struct PointedTo;
template <class Owner, class Type>
struct PointedTo<Type Owner::*> {
  using Member = Type;
  static constexpr bool IsStatic = false;
};
template <class Type>
struct PointedTo<Type*> {
  using Member = Type;
  static constexpr bool IsStatic = true;
};

// The most common member types are instantiated once, in Record.cpp.
extern template const ValueType& ValueTypeOf<bool>();
extern template const ValueType& ValueTypeOf<int>();
extern template const ValueType& ValueTypeOf<std::int64_t>();
extern template const ValueType& ValueTypeOf<float>();
extern template const ValueType& ValueTypeOf<double>();
extern template const ValueType& ValueTypeOf<std::string>();
extern template const ValueType& ValueTypeOf<Vec2>();
extern template const ValueType& ValueTypeOf<Vec3>();
extern template const ValueType& ValueTypeOf<Vec2Int>();
extern template const ValueType& ValueTypeOf<Color>();
extern template const ValueType& ValueTypeOf<Curve>();
extern template const ValueType& ValueTypeOf<Ease>();
extern template const ValueType& ValueTypeOf<std::vector<int>>();
extern template const ValueType& ValueTypeOf<std::vector<float>>();
extern template const ValueType& ValueTypeOf<std::vector<std::string>>();

// The type that a record's void pointer points to. Components are always passed as Component, whatever their bases.
template <class T>
using RecordBase = std::conditional_t<std::is_base_of_v<Component, T>, Component, T>;

template <class T, class D>
RecordMember DescribeMember() {
  using Pointed = PointedTo<std::remove_const_t<decltype(D::pointer)>>;
  // A void pointer must be cast back to the type it came from. For a component that is Component,
  // and the second cast then finds the T around it, even where Component is not its first base.
  const auto address = [](void* record) -> void* {
    if constexpr (Pointed::IsStatic)
      return D::pointer;
    else
      return &(static_cast<T*>(static_cast<RecordBase<T>*>(record))->*D::pointer);
  };
  // The C++ name serves as the JSON name too, until a Note replaces it in Apply.
  return {D::name, D::name, &ValueTypeOf<typename Pointed::Member>(), address, Pointed::IsStatic};
}

// Adds the members of the bases first, then those of From, statics last. T stays the whole record
// through the recursion, because Address receives a pointer to that and not to the base. With a in
// the base, and b and a static c in the class, the order is a, b, c, and WriteRecord keeps it.
template <class T, class From = T>
void DescribeMembers(std::vector<RecordMember>& into) {
  using namespace boost::describe;
  [&]<template <class...> class L, class... B>(L<B...>) {
    [[maybe_unused]] const auto add = [&]<class Base>(Base**) {
      // A base without a description is passed over, together with whatever its own bases
      // describe.
      if constexpr (has_describe_members<Base>::value) DescribeMembers<T, Base>(into);
    };
    (add(static_cast<typename B::type**>(nullptr)), ...);
  }(describe_bases<From, mod_any_access>());
  [[maybe_unused]] const auto add = [&into]<template <class...> class L, class... D>(L<D...>) {
    (into.push_back(DescribeMember<T, D>()), ...);
  };
  add(describe_members<From, mod_any_access>());
  add(describe_members<From, mod_any_access | mod_static>());
}

template <class T>
const RecordDescription& DescriptionOf() {
  // Built on the first call and constant from then on, so pointers into Members stay valid.
  static const RecordDescription description = [] {
    RecordDescription made;
    DescribeMembers<T>(made.Members);
    if constexpr (requires { T::RefusesNull; }) made.RefusesNull = T::RefusesNull;
    // Ordinary name lookup applies: a class without Notes takes those of its base, while one with
    // its own hides them and must repeat the options of inherited members. This runs after
    // DescribeMembers, because Apply looks the members up.
    if constexpr (requires { T::Notes; })
      for (const Note& note : T::Notes) made.Apply(note);
    return made;
  }();
  return description;
}

// Registers a class under its base: static const RegisterKind<TutorialStep, ForcedMove> kind("ForcedMove");
template <class Base, class T>
struct RegisterKind {
  explicit RegisterKind(std::string name) {
    typename Kinds<Base>::Kind kind;
    kind.Name = std::move(name);
    kind.Type = &typeid(T);
    // T needs a default constructor. The pointer starts as a shared_ptr<T>, so it destroys a T
    // even when held through Base.
    kind.Make = []() -> std::shared_ptr<Base> { return std::make_shared<T>(); };
    // The cast is unchecked: the caller must pass an object that really is a T.
    kind.Whole = [](Base& object) -> void* { return static_cast<T*>(&object); };
    // Stores the function itself and does not call it. A class without a description can be
    // registered, but the shared_ptr reader refuses it.
    if constexpr (DescribedRecord<T>) kind.Values = &ValueTypeOf<T>;
    Kinds<Base>::Add(std::move(kind));
  }
};

}  // namespace Engine
