#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/Random.h"
#include "server/core/Calendar.h"
#include "server/core/Refusal.h"
#include "server/core/Request.h"
#include "server/core/Store.h"

namespace Server {

// The id that follows from a secret. Whoever has the secret can prove that the id is his, even to a server that has
// lost it.
std::string IdOf(std::string_view secret);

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
  std::string ClientAddress;  // of a GraphQL request; empty within the game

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

  // The same for an argument that is a JSON text.
  template <class T>
  T JsonArgument(const char* name, std::optional<std::string> otherwise = {}) const {
    const std::string text = otherwise ? Argument(name, *otherwise) : Argument<std::string>(name);
    CheckValueCount(text);
    T value{};
    std::string error;
    if (!Engine::ReadJson(text, value, error)) throw Refusal(std::string("The argument ") + name + ": " + error);
    return value;
  }

  // How much of something a player has collected since the last request. Throws Refusal beyond what the game can yield.
  int Amount(const char* name) const {
    constexpr int most = 10'000;
    const int amount = Argument<int>(name);
    if (amount < 0 || amount > most) throw Refusal(std::string("The argument ") + name + " is out of range");
    return amount;
  }

  // The current or last run of the event in assets/server/<name>.json.
  EventRun Event(const std::string& name) { return CurrentRun(Records, name, Now); }

  std::string NewId() { return IdOf(NewSecret()); }
  std::string NewSecret();
  // A generator that depends only on the server's seed and the subject: the same rival progresses in the same way in
  // every request.
  Engine::RandomSource RandomFor(std::string_view subject);

  // Throws Refusal with the type "TooManyRequests" if the player has done this more often within the time.
  void LimitRate(const std::string& what, std::size_t most, std::chrono::seconds time);

  // Runs work that would make all players wait, such as hashing a password, on another thread. It must not use the
  // records. This throws, and the request is carried out again when the result is there; so call it before anything
  // that is slow itself. It takes the turn of the given player.
  template <class F>
  auto Beside(const std::string& playerId, F work) {
    using Result = std::invoke_result_t<F>;
    if (_usedResults == Results.size()) throw SlowWork{[work] { return std::any(work()); }, playerId};
    return std::any_cast<Result>(Results[_usedResults++]);
  }
  std::vector<std::any> Results;  // of earlier attempts
  // Lets others take their turns. The request is carried out again, and goes on with what it has left in
  // Store::Memory. What it has stored so far stays.
  [[noreturn]] void Pause() const { throw SlowWork{nullptr, PlayerId}; }

  double Delay = 0;  // seconds after which the answer is sent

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

  std::size_t _usedResults = 0;
  std::vector<std::pair<std::string, Engine::JsonValue>> _published;
};

}  // namespace Server
