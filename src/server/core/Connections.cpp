#include "server/core/Connections.h"

#include "engine/base/Log.h"
#include "server/core/Backend.h"

namespace Server {

namespace {

using Members = Engine::JsonValue::Members;

void SendTo(Engine::SocketPeer& client, const char* type, Members members = {}) {
  members.insert(members.begin(), {"type", type});
  client.Send(Engine::ToText(members));
}

std::string TextOf(const Engine::JsonValue& value) { return value.IsText() ? *value.AsText() : ""; }

}  // namespace

int Connections::Open(std::shared_ptr<Engine::SocketPeer> client) {
  _all[++_lastId].Client = std::move(client);
  return _lastId;
}

void Connections::Receive(int id, const std::string& text) {
  const auto found = _all.find(id);
  if (found == _all.end()) return;  // it was closed here before the client knew
  Engine::JsonValue message;
  std::string error;
  if (Engine::ParseJson(text, message, error))
    Handle(id, found->second, message);
  else
    Close(id, 4400, "Invalid message");
}

void Connections::Handle(int id, Connection& connection, const Engine::JsonValue& message) {
  const std::string type = TextOf(message["type"]), name = TextOf(message["id"]);
  if (type == "connection_init") {
    if (!connection.PlayerId.empty()) return Close(id, 4429, "Too many initialisation requests");
    connection.PlayerId = _backend.PlayerOf(TextOf(message["payload"]["token"])).value_or("");
    if (connection.PlayerId.empty()) return Close(id, 4403, "Forbidden");
    SendTo(*connection.Client, "connection_ack");
  } else if (type == "ping") {
    SendTo(*connection.Client, "pong");
  } else if (type == "subscribe") {
    if (connection.PlayerId.empty()) return Close(id, 4401, "Unauthorized");
    if (connection.Subscriptions.contains(name)) return Close(id, 4409, "Subscriber already exists");
    Subscribe(id, connection, name, message["payload"]);
  } else if (type == "complete") {
    connection.Subscriptions.erase(name);
  } else if (type != "pong") {
    Close(id, 4400, "Invalid message");
  }
}

void Connections::Subscribe(int id, Connection& connection, const std::string& name, const Engine::JsonValue& payload) {
  try {
    QueryField field = ReadQuery(TextOf(payload["query"]), payload["variables"]);
    const Subscription* source = Subscription::Find(field.Name);
    if (!source) throw Refusal("There is no subscription " + field.Name);
    Call call = _backend.NewCall(connection.PlayerId, field.Arguments);
    std::string channel;
    _backend.Run(call, [&] { channel = source->Channel(call); });
    Engine::Log::Info("Server: connection {} listens to {}", id, field.Name);
    connection.Subscriptions[name] = {source, std::move(field), std::move(channel)};
  } catch (const std::exception& error) {
    SendTo(*connection.Client, "error",
           {{"id", name}, {"payload", Engine::JsonValue::List{Members{{"message", error.what()}}}}});
  }
}

void Connections::Close(int id, int code, const char* reason) {
  _all[id].Client->Close(code, reason);
  _all.erase(id);
}

void Connections::CloseAll() {
  while (!_all.empty()) Close(_all.begin()->first, 1012, "Service restart");
}

void Connections::Deliver(const std::string& channel, const Engine::JsonValue& message) {
  for (const auto& [id, connection] : _all)
    for (const auto& [name, listening] : connection.Subscriptions)
      if (listening.Channel == channel) {
        const Members data{{listening.Field.Name, listening.Field.Select(message)}};
        SendTo(*connection.Client, "next", {{"id", name}, {"payload", Members{{"data", data}}}});
      }
}

void Connections::Tick() {
  std::vector<std::pair<std::string, const Listening*>> active;
  for (const auto& [id, connection] : _all)
    for (const auto& [name, listening] : connection.Subscriptions)
      if (listening.Source->EverySecond) active.emplace_back(connection.PlayerId, &listening);
  for (const auto& [player, listening] : active) {
    Call call = _backend.NewCall(player, listening->Field.Arguments);
    Engine::Guarded([&] { _backend.Run(call, [&] { listening->Source->EverySecond(call); }); });
  }
}

bool Connections::HasSubscriptions() const {
  return std::any_of(_all.begin(), _all.end(), [](const auto& entry) { return !entry.second.Subscriptions.empty(); });
}

}  // namespace Server
