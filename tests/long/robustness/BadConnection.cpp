/*
 * Puts a layer between the game and its built-in server that can refuse, spoil or rewrite what
 * passes. BadConnection replaces the host of the server's address with a DisturbedHost, which
 * handles requests itself and wraps each live connection in a DisturbedClient. All of them share
 * one NetworkWeather, so a test that keeps its pointer can change the conditions while the game
 * runs.
 */
#include "long/robustness/BadConnection.h"

#include "engine/storage/Files.h"
#include "server/BuiltInServer.h"
#include "server/core/Host.h"
#include "server/core/Operation.h"
#include "server/core/QueryField.h"

namespace {

// The game's end of a WebSocket connection, with changed live messages.
class DisturbedClient : public Engine::SocketPeer {
 public:
  DisturbedClient(std::shared_ptr<Engine::SocketPeer> client, std::shared_ptr<NetworkWeather> weather)
      : _client(std::move(client)), _weather(std::move(weather)) {}

  void Send(std::string text) override {
    Engine::JsonValue message;
    std::string error;
    ParseJson(text, message, error);
    // Messages without an object there carry no result and go on with their text untouched.
    if (message["payload"]["data"].IsObject()) {
      Engine::JsonValue& data = *message.Find("payload")->Find("data");
      // The first member of the data names the live message, and Change gets its value to edit in
      // place.
      const std::string field = data.Object().front().Name;
      _weather->Change(field, *data.Find(field));
      text = ToText(message);
    }
    _client->Send(std::move(text));
  }
  void Close(int code, const std::string& reason) override { _client->Close(code, reason); }

 private:
  const std::shared_ptr<Engine::SocketPeer> _client;
  const std::shared_ptr<NetworkWeather> _weather;
};

class DisturbedHost : public Server::Host {
 public:
  explicit DisturbedHost(std::shared_ptr<NetworkWeather> weather)
      : Host(Engine::DataRoot() / "server"), _weather(std::move(weather)) {}

  void Answer(Engine::HttpRequest request, std::function<void(Engine::HttpAnswer)> answer) override {
    // The server never sees this request, so nothing changes on its side.
    if (_weather->IsOffline) return answer({.Failure = Engine::HttpFailure::NotReached});
    if (!request.Address.ends_with("/graphql")) return Host::Answer(std::move(request), std::move(answer));
    Engine::JsonValue body;
    std::string error;
    ParseJson(request.Body, body, error);
    Server::QueryField field;
    try {
      field = Server::ReadQuery(*body["query"].AsText(), body["variables"]);
    } catch (const std::exception&) {  // such as an endless id of a team, which the server refuses
      return Host::Answer(std::move(request), std::move(answer));
    }
    const Server::Operation* operation = Server::Operation::Find(field.Name, field.Arguments);
    // The operation found by the arguments may have a longer name than the field, such as
    // "levelRaceAction/join". Faults and changes go by that name, while the result in the answer
    // is found by the field.
    const std::string name = operation ? operation->Name : field.Name;
    // The fault must be set before the request is passed on, as it is meant for this one.
    if (const std::string fault = _weather->Fault(name); !fault.empty())
      RunCommand(Engine::Format("answer {} {}", name, fault));
    // The callback holds its own share of the weather and so does not depend on this host. An
    // answer that does not parse or has no data object is delivered unchanged.
    Host::Answer(std::move(request), [name, field = field.Name, weather = _weather,
                                      answer = std::move(answer)](Engine::HttpAnswer response) {
      Engine::JsonValue content;
      std::string error;
      if (ParseJson(response.Body, content, error) && content["data"].IsObject()) {
        weather->Change(name, *content.Find("data")->Find(field));
        response.Body = ToText(content);
      }
      answer(std::move(response));
    });
  }
  std::shared_ptr<Engine::SocketPeer> Connect(const Engine::HttpRequest& request,
                                              std::shared_ptr<Engine::SocketPeer> client) override {
    if (_weather->IsOffline) return nullptr;
    return Host::Connect(request, std::make_shared<DisturbedClient>(std::move(client), _weather));
  }

 private:
  const std::shared_ptr<NetworkWeather> _weather;
};

}  // namespace

BadConnection::BadConnection(Engine::Loop& loop, std::shared_ptr<NetworkWeather> weather) : _server(loop) {
  auto& http = loop.Get<Engine::Http>();
  // Two calls are needed, because the new host would otherwise be built, as an argument, while the
  // old one was still in place on the same folder.
  http.SetHost(BuiltInServer::Address, nullptr);  // the first one closes its file of records
  http.SetHost(BuiltInServer::Address, std::make_shared<DisturbedHost>(std::move(weather)));
}
