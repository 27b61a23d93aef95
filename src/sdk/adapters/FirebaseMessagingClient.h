#pragma once
#include <map>

#include "engine/base/Event.h"
#include "sdk/adapters/ServiceClient.h"

// What the device shows of a push message.
struct FirebaseNotification {
  std::string Title, Body;
  std::optional<std::string> ChannelId;
};

// A push message. Without a notification it is only for the game.
struct FirebaseMessage {
  std::map<std::string, std::string> Data;
  std::optional<FirebaseNotification> Notification;
  std::string From;
  std::optional<std::string> Link;
};

// Firebase's push messages. Without the real service no message arrives.
class FirebaseMessagingClient : public ServiceClient<FirebaseMessagingClient> {
 public:
  ServiceOutcome outcome;  // of the next requests

  Engine::Event<std::string> TokenReceived;
  Engine::Event<std::optional<FirebaseMessage>> MessageReceived;

  virtual void SetTokenRegistrationOnInitEnabled(bool isEnabled);
  virtual void GetToken(const Engine::Action<std::string, ServiceOutcome>& done);
  virtual void Subscribe(const std::string& topic, const Engine::Action<ServiceOutcome>& done);
  virtual void Unsubscribe(const std::string& topic, const Engine::Action<ServiceOutcome>& done);
};
