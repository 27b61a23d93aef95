/*
 * Tests both ends of a WebSocket connection. RecordingHost notes what the server sees, the fixture
 * notes the client's events as texts, and a test waits until a list is long enough before it
 * compares the whole of it. The first group of tests runs with either kind of server; the last two
 * tests speak raw bytes over a socket to produce faults that a proper peer would not. Client
 * events arrive while WaitFor runs frames, so a test has to keep stepping the world to see them.
 */
#include <openssl/sha.h>

#include <boost/asio/write.hpp>

#include "engine/data/Bytes.h"
#include "engine/net/NetTest.h"
#include "engine/net/RawServer.h"
#include "engine/net/WebSocket.h"

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

namespace {
// Records what a server sees of a connection, and gives the test a hand on it.
struct RecordingHost : NetHost {
  // The server's end of one connection. It keeps a plain reference, so the host has to outlive it.
  struct Server : SocketPeer {
    explicit Server(RecordingHost& host) : Host(host) {}
    void Send(std::string text) override { Host.Add("received " + text); }
    void Close(int code, const std::string& reason) override { Host.Add(Format("closed {} {}", code, reason)); }
    RecordingHost& Host;
  };
  void Answer(HttpRequest, std::function<void(HttpAnswer)> answer) override { answer({.Status = 404}); }
  // The protocol is noted before the refusal, so a refused connection leaves an event, too.
  // "welcome" is sent before the connection is accepted, and the client must still get it after
  // "opened".
  std::shared_ptr<SocketPeer> Connect(const HttpRequest& request, std::shared_ptr<SocketPeer> client) override {
    for (const HttpHeader& header : request.Headers)
      if (header.Name == "Sec-WebSocket-Protocol") Add("connected for " + header.Value);
    if (IsRefusing) return nullptr;
    client->Send("welcome");
    Client = client;
    return std::make_shared<Server>(*this);
  }
  void Add(const std::string& event) {
    const std::lock_guard lock(Mutex);
    Events.push_back(event);
  }
  // Returns a copy made under the lock, so a test can compare it while Add goes on.
  std::vector<std::string> Seen() {
    const std::lock_guard lock(Mutex);
    return Events;
  }

  std::mutex Mutex;
  std::vector<std::string> Events;
  std::shared_ptr<SocketPeer> Client;
  std::atomic<bool> IsRefusing = false;
};
}  // namespace

// Every test runs against a server inside the process and against one behind a real port.
class WebSocketTest : public NetTest, public testing::WithParamInterface<bool> {
 protected:
  // With a port, the listener's address replaces the made-up one; without, requests to the made-up
  // name go straight to the host. AllowPlain comes last because it needs the final address.
  WebSocketTest() {
    if (GetParam())
      Address = Listener.emplace(Server).Address();
    else
      Http::Current().SetHost(Address, Server);
    Http::Current().AllowPlain(Address);
  }

  std::unique_ptr<WebSocket> Connect() {
    auto socket =
        std::make_unique<WebSocket>(HttpRequest{.Address = "ws" + Address.substr(4) + "/live", .Timeout = 100}, "chat");
    socket->Opened.Add(this, [this] { Events.push_back("opened"); });
    socket->Received.Add(this, [this](const std::string& text) { Events.push_back("received " + text); });
    socket->Closed.Add(
        this, [this](int code, const std::string& reason) { Events.push_back(Format("closed {} {}", code, reason)); });
    return socket;
  }
  // The count is the total since the test began, not the number of new events. The same goes for
  // WaitForEvents.
  void WaitForServer(std::size_t count) {
    WaitFor([&] { return Server->Seen().size() >= count; });
  }
  void WaitForEvents(std::size_t count) {
    WaitFor([&] { return Events.size() >= count; });
  }

  const std::shared_ptr<RecordingHost> Server = std::make_shared<RecordingHost>();
  std::optional<NetListener> Listener;
  std::string Address = "http://server.test";
  std::vector<std::string> Events;
};
INSTANTIATE_TEST_SUITE_P(, WebSocketTest, testing::Bool(),
                         [](const auto& run) { return run.param ? "OverAPort" : "InTheProcess"; });

// Both sides reach five entries before the close: "opened", the welcome and three texts here, the
// connection, "early" and three texts there.
TEST_P(WebSocketTest, TextsArriveInOrderOnBothSides) {
  const auto socket = Connect();
  // Sent before the connection is open, so it has to be kept and delivered ahead of the later
  // texts.
  socket->Send("early");
  EXPECT_THAT(Events, IsEmpty());
  WaitForEvents(2);
  for (const char* text : {"a", "b", "c"}) {
    socket->Send(text);
    Server->Client->Send(text);
  }
  WaitForEvents(5);
  WaitForServer(5);
  Server->Client->Close(4001, "enough");
  // A text sent after the close must be dropped on either side. The step below gives a wrongly
  // delivered one the time to show up.
  Server->Client->Send("too late");
  WaitForEvents(6);
  socket->Send("too late");
  World->Step(1);
  EXPECT_THAT(Events, ElementsAre("opened", "received welcome", "received a", "received b", "received c",
                                  "closed 4001 enough"));
  EXPECT_THAT(Server->Seen(),
              ElementsAre("connected for chat", "received early", "received a", "received b", "received c"));
}

TEST_P(WebSocketTest, TheServerLearnsOfTheEndWhetherTheClientClosesOrIsDestroyed) {
  auto closed = Connect();
  WaitForEvents(2);
  closed->Close();
  WaitForEvents(3);
  EXPECT_EQ(Events.back(), "closed 1000 ");
  WaitForServer(2);

  // The counts go on from the first socket: its three client events plus "opened" and the welcome
  // make five, and its two server events plus two more make four. A destroyed socket tells its own
  // side nothing, so Events stays at five.
  auto destroyed = Connect();
  WaitForEvents(5);
  destroyed.reset();
  WaitForServer(4);
  EXPECT_THAT(Server->Seen(), ElementsAre("connected for chat", "closed 1000 ", "connected for chat", "closed 1000 "));
  EXPECT_EQ(Events.size(), 5);
}

// Code 0 stands for an end without a close code from the other side. As the list has a single
// entry, "opened" was never reported.
TEST_P(WebSocketTest, ARefusedConnectionIsClosedWithoutBeingOpened) {
  Server->IsRefusing = true;
  const auto socket = Connect();
  WaitForEvents(1);
  EXPECT_THAT(Events, ElementsAre(StartsWith("closed 0 ")));
}

TEST_P(WebSocketTest, ALostConnectionIsClosedOnBothSides) {
  // Inside the process there is no listener to take away, so this case ends at once.
  if (!GetParam()) return;
  const auto socket = Connect();
  WaitForEvents(2);
  Listener.reset();
  WaitForEvents(3);
  EXPECT_THAT(Events.back(), StartsWith("closed 0 "));
  EXPECT_THAT(Server->Seen().back(), StartsWith("closed 0 "));
}

class WebSocketFaultTest : public NetTest {};

TEST_F(WebSocketFaultTest, AClientThatNeverReadsIsGivenUp) {
  const auto host = std::make_shared<RecordingHost>();
  const NetListener listener(host);
  boost::asio::io_context context;
  boost::asio::ip::tcp::socket client(context);
  client.connect({boost::asio::ip::address_v4::loopback(), static_cast<std::uint16_t>(listener.Port())});
  write(client, boost::asio::buffer(std::string(
                    "GET / HTTP/1.1\r\nHost: a\r\nConnection: Upgrade\r\nUpgrade: websocket\r\nSec-WebSocket-Version: "
                    "13\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n\r\n")));
  char first = 0;
  client.read_some(boost::asio::buffer(&first, 1));  // the connection is open
  // 4,000 texts of 1,000 bytes make about 4 MB, which pile up because the client reads no more
  // than one byte. Its request names no protocol, so the host has no "connected for" entry and the
  // close is the only event.
  for (int i = 0; i < 4000; ++i) host->Client->Send(std::string(1000, 'a'));
  WaitFor([&] { return !host->Seen().empty(); });
  EXPECT_THAT(host->Seen(), ElementsAre("closed 0 the other side does not read"));
}

TEST_F(WebSocketFaultTest, EveryFaultOfAServerClosesTheConnectionOnce) {
  // Completes the handshake and sends the given bytes.
  const auto accept = [](const std::string& protocol, const std::string& bytes) {
    // Captures copies, since the parameters are gone by the time a server calls it.
    return [=](RawServer::Connection& client, const std::string& request) {
      const std::string name = "Sec-WebSocket-Key: ";
      // The key is 16 bytes, which are 24 characters in Base64. Its SHA-1 together with the
      // standard's fixed text must be sent back, or the client would turn down the handshake and
      // the later faults would never be reached.
      const std::string key =
          request.substr(request.find(name) + name.size(), 24) + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
      unsigned char hash[SHA_DIGEST_LENGTH];
      SHA1(reinterpret_cast<const unsigned char*>(key.data()), key.size(), hash);
      client.Send(
          Format("HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
                 "Sec-WebSocket-Protocol: {}\r\nSec-WebSocket-Accept: {}\r\n\r\n{}",
                 protocol, ToBase64({reinterpret_cast<const char*>(hash), sizeof(hash)}), bytes));
    };
  };
  // IsOpened tells whether the handshake succeeds before the fault. The text cut short announces 5
  // bytes and sends 4. The large one announces 0x06000000 bytes, about 100 million, and sends
  // none; its string needs the explicit length 10 because it contains zeros.
  const struct {
    const char* Name;
    std::function<void(RawServer::Connection&, const std::string&)> Serve;
    bool IsOpened;
  } cases[] = {
      {"no answer", [](auto& client, auto&) { client.WaitForClient(); }, false},
      {"closed without an answer", [](auto&, auto&) {}, false},
      {"no WebSocket", [](auto& client, auto&) { client.Send("HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok"); },
       false},
      {"another protocol", accept("mail", ""), false},
      {"closed in the middle of a text", accept("chat", "\x81\x05half"), true},
      {"a text of 100 MB", accept("chat", std::string("\x81\x7f\0\0\0\0\x06\0\0\0", 10)), true},
      {"broken UTF-8", accept("chat", "\x81\x01\xff"), true},
  };
  for (const auto& fault : cases) {
    SCOPED_TRACE(fault.Name);
    const RawServer server([&](RawServer::Connection& client) { fault.Serve(client, client.ReadRequest()); });
    Http::Current().AllowPlain(server.Address());
    // Only the silent server is meant to run into the timeout. The others get a long one, so that
    // a slow machine can't pass them for the wrong reason.
    const double timeout = fault.Name == std::string_view("no answer") ? 0.05 : 100;
    WebSocket socket({.Address = "ws" + server.Address().substr(4), .Timeout = timeout}, "chat");
    int opened = 0, closed = 0;
    socket.Opened.Add(this, [&] { ++opened; });
    socket.Received.Add(this, [](const std::string& text) { ADD_FAILURE() << text; });
    socket.Closed.Add(this, [&](int code, const std::string&) {
      EXPECT_EQ(code, 0);
      ++closed;
    });
    WaitFor([&] { return closed > 0; });
    // One more step would reveal a second close.
    World->Step(1);
    EXPECT_EQ(opened, fault.IsOpened);
    EXPECT_EQ(closed, 1);
  }
}
