/*
 * Runs the subscriptions over one socket. Poll opens the socket, watches its silence and drops it,
 * while the socket's events move the state on: the opening sends the token, the acknowledgement
 * sets _isReady and subscribes the entries, and later messages are routed by id to an entry's
 * OnData. Entries outlive the socket, so a new connection subscribes them again under the same
 * ids.
 */
#include "sdk/backend/LiveSubscriptions.h"

#include <algorithm>
#include <cstdlib>

#include "engine/frame/Time.h"
#include "sdk/core/util/SDKLog.h"

using Engine::Format;
using Engine::JsonValue;

namespace {
constexpr double ConnectionTimeout = 10;  // seconds, also for the server's answer to the token
// After 20 silent seconds a ping goes out, which leaves the server 10 more to send anything before
// the connection is given up.
constexpr double SilenceBeforePing = 20, LongestSilence = 30;
constexpr int TokenRefused = 4401, Forbidden = 4403;  // close codes
}  // namespace

LiveSubscriptions::LiveSubscriptions(BackendSession& session) : _session(session) {
  Engine::Loop::Current().In(Engine::Phase::Application).Add(this, &LiveSubscriptions::Poll);
}

// Until the acknowledgement, an entry only waits in the map. Ids start at 1, because 0 stands for
// "no id" in Send and OnReceived.
int LiveSubscriptions::Add(BackendSubscription subscription) {
  const int id = ++_lastId;
  const Entry& entry = _entries[id] = {std::move(subscription)};
  if (_isReady) Subscribe(id, entry);
  return id;
}

void LiveSubscriptions::Remove(int id) {
  if (_entries.erase(id) && _isReady) Send("complete", id);
}

// Keeps the connection in step with the subscriptions: opens and closes it, and notices when it is dead.
void LiveSubscriptions::Poll() {
  // Remove erases from the map that is being searched, so the search starts anew after each
  // removal.
  while (true) {
    const auto ended = std::find_if(_entries.begin(), _entries.end(),
                                    [](const auto& each) { return !each.second.Subscription.OnData.IsAlive(); });
    if (ended == _entries.end()) break;
    Remove(ended->first);
  }
  const double now = Engine::Time::Real();
  if (_entries.empty()) return Disconnect();
  if (!_socket) {
    if (!_session.IsAuthorized()) return NoteMissedMessages();
    if (now >= _nextConnection) Connect();
    return;
  }
  // Connect also sets _lastMessage, so the server has 10 seconds to acknowledge. Once ready, a
  // last message at 100 leads to one ping just after 120, none after that since _lastPing is now
  // the later one, and the end after 130.
  const double silence = now - _lastMessage;
  if (_isLost || silence > (_isReady ? LongestSilence : ConnectionTimeout)) {
    ConnectLater();
  } else if (_isReady && silence > SilenceBeforePing && _lastPing < _lastMessage) {
    _lastPing = now;
    Send("ping");
  }
}

void LiveSubscriptions::Connect() {
  _token = _session.Token();
  _lastMessage = Engine::Time::Real();
  // https becomes wss, and http becomes ws.
  _socket = std::make_unique<Engine::WebSocket>(
      Engine::HttpRequest{.Address = "ws" + _session.Server().address.substr(4) + "/graphql",
                          .Timeout = ConnectionTimeout},
      "graphql-transport-ws");
  _socket->Opened.Add(this, &LiveSubscriptions::OnOpened);
  _socket->Received.Add(this, &LiveSubscriptions::OnReceived);
  _socket->Closed.Add(this, &LiveSubscriptions::OnClosed);
}

void LiveSubscriptions::Disconnect() {
  _isReady = _isLost = false;
  _socket.reset();
}

void LiveSubscriptions::NoteMissedMessages() {
  for (auto& [id, entry] : _entries) entry.HasMissedMessages = true;
}

void LiveSubscriptions::ConnectLater() {
  Disconnect();
  NoteMissedMessages();
  _nextConnection = Engine::Time::Real() + _pause.Next();
}

void LiveSubscriptions::OnOpened() { Send("connection_init", 0, JsonValue::Members{{"token", _token}}); }

// Only notes the loss, as this runs inside the socket's own event. The next Poll removes the
// socket.
void LiveSubscriptions::OnClosed(int code, const std::string& reason) {
  SDKLog::Info(Format("The live connection was closed: {0} {1}", code, reason));
  _isReady = false;
  _isLost = true;
  if (code == TokenRefused || code == Forbidden) _session.Renew(_token, {});
}

void LiveSubscriptions::OnReceived(const std::string& text) {
  _lastMessage = Engine::Time::Real();
  JsonValue message;
  std::string error;
  if (!Engine::ParseJson(text, message, error))
    return SDKLog::Warning(Format("A live message is unreadable: {0}", error));
  const std::string type = message["type"].IsText() ? *message["type"].AsText() : "";
  if (type == "connection_ack") return OnAcknowledged();
  if (type == "ping") return Send("pong");

  const std::string* idText = message["id"].AsText();
  const auto found = _entries.find(idText ? std::atoi(idText->c_str()) : 0);
  if (found == _entries.end()) return;  // it was ended meanwhile
  if (type == "next") {
    // A copy, because the action may call Remove and so erase the entry that holds it.
    const Engine::Action<JsonValue> onData = found->second.Subscription.OnData;
    if (message["payload"]["data"].IsObject()) onData(message["payload"]["data"]);
  } else if (type == "error" || type == "complete") {
    if (type == "error") SDKLog::Warning("The backend refuses a live subscription.");
    _entries.erase(found);
  }
}

void LiveSubscriptions::OnAcknowledged() {
  _isReady = true;
  _pause.Reset();
  // The actions are gathered and raised after the loop, since they may add or remove entries. By
  // then all are subscribed again.
  Engine::Event<> reconnected;
  for (auto& [id, entry] : _entries) {
    Subscribe(id, entry);
    if (std::exchange(entry.HasMissedMessages, false)) reconnected.Add(entry.Subscription.OnReconnected);
  }
  reconnected.Raise();
}

void LiveSubscriptions::Subscribe(int id, const Entry& entry) {
  Send("subscribe", id,
       JsonValue::Members{{"query", entry.Subscription.Text}, {"variables", entry.Subscription.Variables}});
}

// Needs a socket: the callers are its own events or check _isReady, which Disconnect clears.
void LiveSubscriptions::Send(const char* type, int id, JsonValue payload) {
  JsonValue message = JsonValue::Members{{"type", type}};
  if (id != 0) message.Set("id", std::to_string(id));
  if (!payload.IsNull()) message.Set("payload", std::move(payload));
  _socket->Send(ToText(message));
}
