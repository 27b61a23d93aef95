#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/Random.h"
#include "server/core/Calendar.h"
#include "server/core/Refusal.h"
#include "server/core/Store.h"

namespace Server {

// One request and what is needed to answer it. Everything it changes becomes valid together, or not at all if the
// answering function throws.
class Call {
 public:
  Call(Store& records, Engine::DateTime now, std::string playerId, Engine::JsonValue arguments)
      : Records(records), Now(now), PlayerId(std::move(playerId)), Arguments(std::move(arguments)) {}

  Store& Records;
  const Engine::DateTime Now;
  const std::string PlayerId;  // empty if nobody has signed in
  const Engine::JsonValue Arguments;

  // Throws Refusal if the argument has another type, and the first one also if it is missing.
  template <class T>
  T Argument(const char* name) const {
    const Engine::JsonValue* argument = Arguments.Find(name);
    if (!argument) throw Refusal(std::string("The argument ") + name + " is missing");
    return ReadArgument<T>(name, *argument);
  }
  template <class T>
  T Argument(const char* name, T otherwise) const {
    const Engine::JsonValue* argument = Arguments.Find(name);
    return argument ? ReadArgument<T>(name, *argument) : otherwise;
  }

  // The current or last run of the event in assets/server/<name>.json.
  EventRun Event(const std::string& name) { return CurrentRun(Records, name, Now); }

  std::string NewId();
  // A generator that depends only on the server's seed and the subject: the same rival progresses in the same way in
  // every request.
  Engine::RandomSource RandomFor(std::string_view subject);

  // Throws Refusal with the type "TooManyRequests" if the player has done this more often within the time.
  void LimitRate(const std::string& what, std::size_t most, std::chrono::seconds time);

  // Sends a message to everybody who has subscribed to the channel, once the request has succeeded.
  void Publish(std::string channel, Engine::JsonValue message) {
    _published.emplace_back(std::move(channel), std::move(message));
  }
  const std::vector<std::pair<std::string, Engine::JsonValue>>& Published() const { return _published; }

 private:
  template <class T>
  T ReadArgument(const char* name, const Engine::JsonValue& argument) const {
    T value{};
    std::string error;
    if (!Engine::FromJson(argument, value, error)) throw Refusal(std::string("The argument ") + name + ": " + error);
    return value;
  }

  std::vector<std::pair<std::string, Engine::JsonValue>> _published;
};

}  // namespace Server
