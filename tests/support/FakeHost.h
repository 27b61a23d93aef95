#pragma once
#include "engine/net/NetHost.h"

// Answers the HTTP requests for one address until it is destroyed. It refuses WebSocket connections.
class FakeHost {
 public:
  using Answer = std::function<void(Engine::HttpAnswer)>;
  using Handler = std::function<void(const Engine::HttpRequest&, const Answer&)>;

  struct Host : Engine::NetHost {
    explicit Host(Handler handler) : Respond(std::move(handler)) {}
    void Answer(Engine::HttpRequest request, std::function<void(Engine::HttpAnswer)> answer) override {
      Respond(request, answer);
    }
    std::shared_ptr<Engine::SocketPeer> Connect(const Engine::HttpRequest&,
                                                std::shared_ptr<Engine::SocketPeer>) override {
      return nullptr;
    }
    Handler Respond;
  };

  FakeHost(std::string address, Handler handler) : _address(std::move(address)) {
    Engine::Http::Current().SetHost(_address, std::make_shared<Host>(std::move(handler)));
  }
  ~FakeHost() { Engine::Http::Current().SetHost(_address, nullptr); }
  FakeHost(const FakeHost&) = delete;
  FakeHost& operator=(const FakeHost&) = delete;

 private:
  const std::string _address;
};
