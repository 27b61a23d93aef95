#pragma once
#include <map>
#include <memory>

#include "engine/net/WebSocket.h"
#include "sdk/backend/BackendSession.h"

// The live GraphQL subscriptions, which share one WebSocket connection (subprotocol graphql-transport-ws). It is open
// while there is a subscription, and comes back by itself after a break.
class LiveSubscriptions : public Engine::Tracked {
 public:
  explicit LiveSubscriptions(BackendSession& session);

  int Add(BackendSubscription subscription);
  void Remove(int id);

 private:
  struct Entry {
    BackendSubscription Subscription;
    bool HasMissedMessages = false;  // there was no connection for a while
  };

  void Connect();
  void Disconnect();
  void ConnectLater();
  void NoteMissedMessages();
  void OnOpened();
  void OnReceived(const std::string& text);
  void OnClosed(int code, const std::string& reason);
  void OnAcknowledged();
  void Subscribe(int id, const Entry& entry);
  void Send(const char* type, int id = 0, Engine::JsonValue payload = nullptr);
  void Poll();

  BackendSession& _session;
  std::map<int, Entry> _entries;
  int _lastId = 0;
  std::unique_ptr<Engine::WebSocket> _socket;
  std::string _token;     // that the socket was opened with
  bool _isReady = false;  // the server has accepted the token
  bool _isLost = false;
  double _nextConnection = 0, _lastMessage = 0, _lastPing = 0;
  RetryPause _pause;
};
