/*
 * Keeps the connections of players who listen for changes, and speaks the graphql-transport-ws
 * protocol with them. A client must sign in with connection_init before it may subscribe; each
 * subscription is then tied to a channel. Whatever a Call publishes comes back from Backend::Run
 * to Deliver, which sends it to the listeners of that channel. Tick drives subscriptions that have
 * work to do every second, and its results take the same way.
 */
#include "server/core/Connections.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "server/core/Backend.h"

namespace Server {

namespace {

using Members = Engine::JsonValue::Members;

// The game has one subscription on each device.
constexpr std::size_t MostSubscriptions = 2;
constexpr int MostConnections = 5;  // of one player

// The type is put in front of the other members, so callers pass only what is special to their
// message.
void SendTo(Engine::SocketPeer& client, const char* type, Members members = {}) {
  members.insert(members.begin(), {"type", type});
  client.Send(Engine::ToText(members));
}

// For a message without a text as its type this gives "", which Handle closes as invalid.
std::string TextOf(const Engine::JsonValue& value) { return value.IsText() ? *value.AsText() : ""; }

}  // namespace

int Connections::Open(std::shared_ptr<Engine::SocketPeer> client) {
  // Ids rise and are not used again, so a late Receive or Tick for a closed connection cannot
  // reach a newer one.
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

// Close erases the connection that the reference leads to, so nothing here may touch it after a
// Close.
void Connections::Handle(int id, Connection& connection, const Engine::JsonValue& message) {
  const std::string type = TextOf(message["type"]), name = TextOf(message["id"]);
  if (type == "connection_init") {
    if (!connection.PlayerId.empty()) return Close(id, 4429, "Too many initialisation requests");
    // An empty PlayerId marks a connection that has not signed in, here and in
    // CloseUnlessSignedIn.
    connection.PlayerId = _backend.PlayerOf(TextOf(message["payload"]["token"])).value_or("");
    if (connection.PlayerId.empty()) return Close(id, 4403, "Forbidden");
    SendTo(*connection.Client, "connection_ack");
    // The new connection already has its player and is counted too, so a sixth one closes the
    // first.
    CloseOldest(connection.PlayerId);
  } else if (type == "ping") {
    SendTo(*connection.Client, "pong");
  } else if (type == "subscribe") {
    if (connection.PlayerId.empty()) return Close(id, 4401, "Unauthorized");
    if (connection.Subscriptions.contains(name)) return Close(id, 4409, "Subscriber already exists");
    if (connection.Subscriptions.size() >= MostSubscriptions) return Close(id, 4429, "Too many subscriptions");
    Subscribe(id, connection, name, message["payload"]);
  } else if (type == "complete") {
    // A name that is not known is no error: the client may end a subscription that was refused.
    connection.Subscriptions.erase(name);
  } else if (type != "pong") {
    Close(id, 4400, "Invalid message");
  }
}

// An error here ends only the subscription: the client gets an error message under its name, and
// the connection stays open.
void Connections::Subscribe(int id, Connection& connection, const std::string& name, const Engine::JsonValue& payload) {
  try {
    QueryField field = ReadQuery(TextOf(payload["query"]), payload["variables"]);
    const Subscription* source = Subscription::Find(field.Name);
    if (!source) throw Refusal("There is no subscription " + field.Name);
    Call call = _backend.NewCall(connection.PlayerId, field.Arguments);
    std::string channel;
    // What this publishes is delivered before the subscription is stored, so the new listener does
    // not get it.
    _backend.Run(call, [&] { channel = source->Channel(call); });
    Engine::Log::Info("Server: connection {} listens to {}", id, field.Name);
    // Stored only when all else has succeeded, so a refused name stays free. The log line comes
    // first because the field is moved away here.
    connection.Subscriptions[name] = {source, std::move(field), std::move(channel)};
  } catch (const std::exception& error) {
    SendTo(*connection.Client, "error",
           {{"id", name}, {"payload", Engine::JsonValue::List{Members{{"message", error.what()}}}}});
  }
}

// The id must exist, or at throws. The client is told before the entry, and with it this reference
// to the client, is gone.
void Connections::Close(int id, int code, const char* reason) {
  _all.at(id).Client->Close(code, reason);
  _all.erase(id);
}

void Connections::CloseUnlessSignedIn(int id) {
  const auto found = _all.find(id);
  if (found != _all.end() && found->second.PlayerId.empty()) Close(id, 4408, "Connection initialisation timeout");
}

void Connections::CloseOldest(const std::string& playerId) {
  const auto isOfPlayer = [&](const auto& entry) { return entry.second.PlayerId == playerId; };
  // The first match is the oldest only as long as _all is in the order of the rising ids.
  if (std::ranges::count_if(_all, isOfPlayer) > MostConnections)
    Close(std::ranges::find_if(_all, isOfPlayer)->first, 4429, "Too many connections");
}

// Close erases from _all, so each round takes the beginning anew instead of keeping an iterator.
void Connections::CloseAll() {
  while (!_all.empty()) Close(_all.begin()->first, 1012, "Service restart");
}

void Connections::Deliver(const std::string& channel, const Engine::JsonValue& message) {
  for (const auto& [id, connection] : _all)
    for (const auto& [name, listening] : connection.Subscriptions)
      if (listening.Channel == channel) {
        // Each listener gets only the fields that its own query selects, so one message can look
        // different to two of them.
        const Members data{{listening.Field.Name, listening.Field.Select(message)}};
        SendTo(*connection.Client, "next", {{"id", name}, {"payload", Members{{"data", data}}}});
      }
}

// Gives ids and names instead of references, because a connection may close before its Tick; Tick
// looks them up again.
Connections::Watched Connections::WatchedChannels() const {
  Watched channels;
  for (const auto& [id, connection] : _all)
    for (const auto& [name, listening] : connection.Subscriptions)
      if (listening.Source->EverySecond) channels.emplace(listening.Channel, std::pair(id, name));
  return channels;
}

void Connections::Tick(int id, const std::string& name) {
  const auto connection = _all.find(id);
  if (connection == _all.end() || !connection->second.Subscriptions.contains(name)) return;  // it has ended since
  const Listening& listening = connection->second.Subscriptions.at(name);
  // Runs in the name of this subscriber, with the arguments of his query, but what it publishes
  // reaches everyone on the channel.
  Call call = _backend.NewCall(connection->second.PlayerId, listening.Field.Arguments);
  _backend.Run(call, [&] { listening.Source->EverySecond(call); });
}

bool Connections::HasSubscriptions() const {
  return std::ranges::any_of(_all, [](const auto& entry) { return !entry.second.Subscriptions.empty(); });
}

}  // namespace Server
