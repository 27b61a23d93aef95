/*
 * Lets tests act as signed-up players against a Backend in the same process. A Player signs up in
 * its constructor and sends queries through ServerTest::Post, which hands the request straight to
 * Backend->Answer. Subscribe opens a live connection whose Inbox fills the player's Received.
 * Players look the Backend up through the fixture at each call, so they can go on sending after
 * Restart, but a subscription was made with the Backend of its time.
 */
#include "support/ServerTest.h"

using Engine::JsonValue;

namespace {

JsonValue Parse(const std::string& text) {
  JsonValue value;
  std::string error;
  EXPECT_TRUE(Engine::ParseJson(text, value, error)) << error << ": " << text;
  return value;
}

// Keeps the data of the messages that a subscriber gets.
struct Inbox : Engine::SocketPeer {
  // The inbox writes into the player's own vector, so the player must stay alive and in place as
  // long as the connection.
  explicit Inbox(std::vector<JsonValue>& received) : Received(received) {}
  void Send(std::string text) override {
    const JsonValue message = Parse(text);
    EXPECT_NE(message["type"], "error") << text;
    // The data has a single field named after the subscription, and its value is taken without the
    // name: {"onGift": 5} is stored as 5. Other message types, such as the acknowledgement, are
    // dropped.
    if (message["type"] == "next") Received.push_back(message["payload"]["data"].Object().front().Value);
  }
  void Close(int code, const std::string& reason) override { ADD_FAILURE() << code << ' ' << reason; }
  std::vector<JsonValue>& Received;
};

}  // namespace

ServerTest::Player::Player(ServerTest& test) : _test(test) {
  const JsonValue answer = Parse(test.Post("/sign-up", JsonValue::EmptyObject()).Body);
  Id = *answer["user_id"].AsText();
  Password = *answer["password"].AsText();
  Secret = *answer["secret"].AsText();
  Token = *answer["token"].AsText();
}

void ServerTest::Player::SignIn() {
  const JsonValue answer =
      Parse(_test.Post("/sign-in", JsonValue::Members{{"user_id", Id}, {"password", Password}}).Body);
  Token = *answer["token"].AsText();
}

JsonValue ServerTest::Player::Send(const std::string& query, JsonValue variables) {
  const JsonValue request = JsonValue::Members{{"query", query}, {"variables", std::move(variables)}};
  Engine::HttpAnswer answer = _test.Post("/graphql", request, Token);
  // An expired token is renewed and the same request repeated once; a second 401 fails the test
  // below.
  if (answer.Status == 401) {
    SignIn();
    answer = _test.Post("/graphql", request, Token);
  }
  EXPECT_EQ(answer.Status, 200) << query;
  const JsonValue body = Parse(answer.Body);
  const JsonValue* errors = body.Find("errors");
  // Only the first error's type is kept, and a success clears the type of an earlier error.
  ErrorType = errors ? *errors->Items().front()["errorType"].AsText() : "";
  if (errors) return {};
  const JsonValue& result = body["data"].Object().front().Value;
  // A text result must itself be JSON: the text "{\"gold\": 5}" becomes an object, and any other
  // plain text fails in Parse.
  return result.IsText() ? Parse(*result.AsText()) : result;
}

void ServerTest::Player::Subscribe(const std::string& query, JsonValue variables) {
  // Takes a fresh token first, because nothing below signs in and tries again as Send does.
  SignIn();
  const int connection = _test.Backend->Live.Open(std::make_shared<Inbox>(Received));
  // The order matters: the connection must be opened with its token before it may subscribe.
  const JsonValue messages[] = {
      JsonValue::Members{{"type", "connection_init"}, {"payload", JsonValue::Members{{"token", Token}}}},
      JsonValue::Members{{"type", "subscribe"},
                         {"id", "1"},
                         {"payload", JsonValue::Members{{"query", query}, {"variables", std::move(variables)}}}}};
  for (const JsonValue& message : messages) _test.Backend->Live.Receive(connection, Engine::ToText(message));
}

Engine::HttpAnswer ServerTest::Post(const std::string& path, const JsonValue& body, const std::string& token) {
  return Backend
      ->Answer({.Method = "POST",
                .Address = "http://server" + path,
                .Headers = {{"Authorization", "Bearer " + token}},
                .Body = Engine::ToText(body),
                .ClientAddress = ClientAddress})
      .Answer;
}

void ServerTest::Restart() {
  // The old Backend is destroyed before the new one opens the same folder, so what is on disk
  // carries over and what was only in memory is lost.
  Backend.reset();
  Backend.emplace(Engine::DataRoot() / "server");
}
