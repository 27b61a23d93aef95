#pragma once
#include <functional>
#include <map>
#include <string>

#include "engine/net/Http.h"
#include "server/core/Call.h"

namespace Server {

class Backend;

// Each of these classes registers an answering function with a constant beside it. Such a function may throw Refusal.
// Described records that it returns become JSON; its file includes engine/data/Record.h for them.

// Answers a field of the GraphQL interface. With an action, only the requests that name it in their argument "action".
//
//   const Operation Join("levelRaceAction", "join", [](Call& call) { return Status(); });
class Operation {
 public:
  using Answer = std::function<Engine::JsonValue(Call&)>;
  enum class Form { JsonText, Object };                  // the result is a string that holds JSON, or a GraphQL object
  static constexpr std::size_t SmallRequest = 16 << 10;  // bytes; only few operations get more from the game

  template <class F>
  Operation(const char* field, F answer) : Operation(field, SmallRequest, std::move(answer)) {}
  template <class F>
  Operation(const char* field, std::size_t largestRequest, F answer)
      : Operation(field, "", Form::JsonText, largestRequest, Wrap(std::move(answer))) {}
  template <class F>
  Operation(const char* field, const char* action, F answer, Form form = Form::JsonText)
      : Operation(field, action, form, SmallRequest, Wrap(std::move(answer))) {}

  // Returns null if nothing answers the field.
  static const Operation* Find(const std::string& field, const Engine::JsonValue& arguments);
  Engine::JsonValue Run(Call& call) const;
  const std::string Name;  // for logs and debug commands, such as "levelRaceAction/join"
  const std::size_t LargestRequest;

 private:
  Operation(const char* field, const char* action, Form form, std::size_t largestRequest, Answer answer);
  template <class F>
  static Answer Wrap(F answer) {
    return [answer](Call& call) { return Engine::ToJson(answer(call)); };
  }

  const Form _form;
  const Answer _answer;
};

// A GraphQL subscription. `channel` checks that the player may listen, and names the channel of Call::Publish.
struct Subscription {
  // `everySecond` runs for each subscribed player; simulated players can act there.
  Subscription(const char* field, std::string (*channel)(Call&), void (*everySecond)(Call&) = nullptr);
  static const Subscription* Find(const std::string& field);

  std::string (*const Channel)(Call&);
  void (*const EverySecond)(Call&);
};

// Answers an HTTP path outside of GraphQL. Nobody is signed in; the arguments of the call are the JSON body.
struct Endpoint {
  using Answer = Engine::HttpAnswer (*)(Call& call, const Engine::HttpRequest& request);
  Endpoint(const char* method, const char* path, Answer answer) : Endpoint(method, path, 4 << 10, answer) {}
  Endpoint(const char* method, const char* path, std::size_t largestBody, Answer answer);
  static const Endpoint* Find(const std::string& method, const std::string& path);

  const Answer Run;
  const std::size_t LargestBody;
};

// Adds a debug command, which the game takes as `debug server NAME TEXT` and ./serve as a line of its standard input.
// The call belongs to the player who signed in last.
struct DebugCommand {
  using Handler = void (*)(Backend& backend, Call& call, const std::string& text);
  DebugCommand(const char* name, const char* syntax, Handler run);
  static const std::map<std::string, const DebugCommand*>& All();

  const char* const Syntax;  // such as "race-score POINTS"
  const Handler Run;
};

// The common answer of actions.
struct Status {
  int statusCode = 0;
  std::string statusMsg;
  bool available = true;
  BOOST_DESCRIBE_CLASS(Status, (), (statusCode, statusMsg, available), (), ())
};
Status AcceptIf(bool isAccepted);  // otherwise 1078, a failure

Engine::HttpAnswer JsonAnswer(int status, const Engine::JsonValue& body);

}  // namespace Server
