/*
 * Keeps a registry for each kind of answering object, filled by the constructors of constants and
 * searched by name when a request arrives. An operation is looked up by field and action, then
 * run, and its result is packed in the form it was declared with. The registries store plain
 * pointers, so a registered object must stay where it was built.
 */
#include "server/core/Operation.h"

#include "engine/data/Record.h"

ENGINE_RECORD(Server::Status);

namespace Server {

namespace {

// The registered objects of one kind by name. They live as long as the process.
template <class T>
std::map<std::string, const T*>& Registered() {
  // One map for each type T, so an operation and a subscription may share a field name. It is
  // created on first use, which lets constants in any source file register during start-up.
  static std::map<std::string, const T*> all;
  return all;
}

template <class T>
void Register(const std::string& name, const T* entry) {
  // For a constant this throws before main begins, so a duplicate name stops the program at its
  // start.
  if (!Registered<T>().emplace(name, entry).second) throw std::logic_error("Registered twice: " + name);
}

template <class T>
const T* FindRegistered(const std::string& name) {
  const auto found = Registered<T>().find(name);
  return found == Registered<T>().end() ? nullptr : found->second;
}

std::string NameOf(const std::string& field, const std::string& action) {
  return action.empty() ? field : field + '/' + action;
}

}  // namespace

Operation::Operation(const char* field, const char* action, Form form, std::size_t largestRequest, Answer answer)
    : Name(NameOf(field, action)), LargestRequest(largestRequest), _form(form), _answer(std::move(answer)) {
  Register(Name, this);
}

const Operation* Operation::Find(const std::string& field, const Engine::JsonValue& arguments) {
  const std::string* action = arguments["action"].AsText();
  const Operation* specific = action ? FindRegistered<Operation>(NameOf(field, *action)) : nullptr;
  // An action that is absent, not text or not registered falls back to the entry for the field
  // alone, and to null if there is none.
  return specific ? specific : FindRegistered<Operation>(field);
}

Engine::JsonValue Operation::Run(Call& call) const {
  Engine::JsonValue result = _answer(call);
  // With JsonText the client gets one string, so an object with a 1 in it arrives as quoted text
  // that it must parse again.
  return _form == Form::JsonText ? Engine::JsonValue(Engine::ToText(result)) : result;
}

Subscription::Subscription(const char* field, std::string (*channel)(Call&), void (*everySecond)(Call&))
    : Channel(channel), EverySecond(everySecond) {
  Register(field, this);
}
const Subscription* Subscription::Find(const std::string& field) { return FindRegistered<Subscription>(field); }

Endpoint::Endpoint(const char* method, const char* path, std::size_t largestBody, Answer answer)
    : Run(answer), LargestBody(largestBody) {
  // Method and path are simply joined, "GET" and "/a" to "GET/a", and Find has to build its key
  // the same way.
  Register(std::string(method) + path, this);
}
const Endpoint* Endpoint::Find(const std::string& method, const std::string& path) {
  return FindRegistered<Endpoint>(method + path);
}

DebugCommand::DebugCommand(const char* name, const char* syntax, Handler run) : Syntax(syntax), Run(run) {
  Register(name, this);
}
const std::map<std::string, const DebugCommand*>& DebugCommand::All() { return Registered<DebugCommand>(); }

Engine::HttpAnswer JsonAnswer(int status, const Engine::JsonValue& body) {
  return {.Status = status, .Body = Engine::ToText(body), .Headers = {{"Content-Type", "application/json"}}};
}

Status AcceptIf(bool isAccepted) {
  // The default Status, with code 0 and available true, stands for success.
  return isAccepted ? Status() : Status{.statusCode = 1078, .statusMsg = "Not possible now", .available = false};
}

}  // namespace Server
