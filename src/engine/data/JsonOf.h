#pragma once
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/data/JsonValue.h"

namespace Engine {

class TemplateTree;

// Defines how a T is read from and written to JSON. A module supports its own type with a specialization next to it:
//
//   template <>
//   struct JsonOf<Sprite> {
//     static void Read(const JsonValue& from, Sprite& into, JsonReader& reader);  // reader.Fail(...) on bad input
//     static JsonValue Write(const Sprite& value, JsonWriter& writer);
//   };
//
// An optional `static void Detach(Sprite& copy, const CopyMap& map)` is called for each copy of a value. Add it if the
// value points into an object tree or owns something that must not be shared.
template <class T>
struct JsonOf;

// Thrown for invalid JSON, and for a value that does not fit the type it is read into or written from.
class JsonError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// Tracks the current position in a JSON tree, so that an error can give its path: "reward.items[2].count".
class JsonWalk {
 public:
  class Step {
   public:
    Step(JsonWalk& walk, std::string_view name) : _walk(walk), _outer(walk._step), _name(name) { walk._step = this; }
    Step(JsonWalk& walk, std::size_t index) : _walk(walk), _outer(walk._step), _index(index) { walk._step = this; }
    ~Step() { _walk._step = _outer; }
    Step(const Step&) = delete;
    Step& operator=(const Step&) = delete;

   private:
    friend class JsonWalk;
    JsonWalk& _walk;
    Step* _outer;
    std::string_view _name;
    std::size_t _index = 0;
  };

  std::string Path() const;
  // Throws JsonError with "path: what". If `what` ends in ": ", the path is appended instead.
  [[noreturn]] void Fail(std::string_view what) const;

 private:
  Step* _step = nullptr;
};

// The context of a deserialization.
class JsonReader : public JsonWalk {
 public:
  TemplateTree* Tree = nullptr;  // the tree that references resolve in; null outside of templates
  std::string_view Source;       // the name of the text, for log messages

  // Logs a non-fatal problem; reading continues.
  void Report(std::string_view what) const;
  // Throws JsonError with the expected and the actual value.
  [[noreturn]] void Refuse(const JsonValue& found, std::string_view expected) const;
};

// The context of a serialization.
class JsonWriter : public JsonWalk {};

}  // namespace Engine
