#pragma once
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/data/JsonValue.h"

namespace Engine {

class TemplateTree;

// How a T is read from JSON and written to it. A module adds a kind of its own by specialising it beside the type:
//
//   template <>
//   struct JsonOf<Sprite> {
//     static void Read(const JsonValue& from, Sprite& into, JsonReader& reader);  // reader.Fail(...) when it is wrong
//     static JsonValue Write(const Sprite& value, JsonWriter& writer);
//   };
//
// `static void Detach(Sprite& copy, const CopyMap& map)` beside them is called for each copy that is made of a value,
// where it points into a tree of objects or owns something that must not be shared.
template <class T>
struct JsonOf;

// A text that is no JSON, or does not fit what it is read into or written from.
class JsonError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// Knows where in the text the work stands, so that an error can name the place: "reward.items[2].count".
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
  // Throws "path: what"; what ends in ": " gets the path behind it instead.
  [[noreturn]] void Fail(std::string_view what) const;

 private:
  Step* _step = nullptr;
};

class JsonReader : public JsonWalk {
 public:
  TemplateTree* Tree = nullptr;  // what references point into; none outside of templates
  std::string_view Source;       // the name of the text

  // Logs what is missing; the rest is read all the same.
  void Report(std::string_view what) const;
  // Fails with what was expected and what stands there.
  [[noreturn]] void Refuse(const JsonValue& found, std::string_view expected) const;
};

class JsonWriter : public JsonWalk {};

}  // namespace Engine
