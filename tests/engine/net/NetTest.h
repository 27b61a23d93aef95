#pragma once
#include <atomic>
#include <thread>

#include "engine/net/NetListener.h"
#include "engine/net/TestAuthority.h"
#include "support/EngineTest.h"

// Answers a request with its method, its path and its body, and sends the texts of a WebSocket back.
class EchoHost : public Engine::NetHost {
 public:
  void Answer(Engine::HttpRequest request, std::function<void(Engine::HttpAnswer)> answer) override {
    answer({.Status = 200,
            .Body = request.Method + " " + request.Address.substr(request.Address.rfind('/')) + " " + request.Body});
  }
  std::shared_ptr<Engine::SocketPeer> Connect(const Engine::HttpRequest&,
                                              std::shared_ptr<Engine::SocketPeer> client) override {
    struct Echo : Engine::SocketPeer {
      explicit Echo(std::shared_ptr<Engine::SocketPeer> client) : Client(std::move(client)) {}
      void Send(std::string text) override { Client->Send(std::move(text)); }
      void Close(int, const std::string&) override {}
      const std::shared_ptr<Engine::SocketPeer> Client;
    };
    return std::make_shared<Echo>(std::move(client));
  }
};

// A fixture for real connections on the loopback interface.
class NetTest : public EngineTest, public Engine::Tracked {
 protected:
  // Runs frames until the condition is true. The limit only ends a test that would hang.
  void WaitFor(const std::function<bool()>& condition) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(2);
    while (!condition()) {
      ASSERT_LT(std::chrono::steady_clock::now(), end) << "Nothing has come over the network";
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      World->Step(1.0f / 60);
    }
  }

  Engine::HttpAnswer Fetch(Engine::HttpRequest request) {
    // A busy machine may need longer than a player would wait.
    if (request.Timeout == Engine::HttpRequest().Timeout) request.Timeout = 100;
    int count = 0;
    Engine::HttpAnswer answer;
    Engine::Http::Current().Send(std::move(request), {this, [&](const Engine::HttpAnswer& given) {
                                                        ++count;
                                                        answer = given;
                                                      }});
    EXPECT_EQ(count, 0) << "answered inside the call";
    WaitFor([&] { return count > 0; });
    World->Step(1.0f / 60);
    EXPECT_EQ(count, 1);
    return answer;
  }
};
