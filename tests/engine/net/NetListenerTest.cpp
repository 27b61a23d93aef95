/*
 * Runs a NetListener on this machine and checks it from the client's side, while small hosts
 * written in the tests decide what is answered. Well-formed requests go through the HTTP client,
 * which needs AllowPlain for the listener's address first. Malformed requests and clients that
 * stall are written to bare sockets, where the test controls each byte and sees when the server
 * closes. Some tests set a low limit for body size, memory or connections, so that a few clients
 * are enough to reach it.
 */
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/read.hpp>
#include <boost/asio/write.hpp>

#include "engine/net/NetListener.h"
#include "engine/net/NetTest.h"
#include "support/FakeHost.h"

using namespace Engine;
using boost::asio::ip::tcp;

class NetListenerTest : public NetTest {};

TEST_F(NetListenerTest, AnswersWhatTheHostAnswersAndRefusesWhatIsTooLarge) {
  const auto host = std::make_shared<FakeHost::Host>([](const HttpRequest& request, const FakeHost::Answer& answer) {
    // The part from the last slash on picks the behaviour.
    const std::string path = request.Address.substr(request.Address.rfind('/'));
    if (path == "/throws") throw std::runtime_error("out of order");
    // The answer is copied into the task, because the task may run after this function has
    // returned.
    if (path == "/later") return PostToPool([answer] { answer({.Status = 200}); });
    // Status 0 makes the listener end the connection without an answer, which the client also
    // reports as 0.
    answer({.Status = path == "/drops" ? 0 : 200, .Body = request.ClientAddress});
    // The first answer counts, and this one must have no effect.
    if (path == "/twice") answer({.Status = 500});
  });
  const NetListener listener(host, {.LargestBody = 1000});
  Http::Current().AllowPlain(listener.Address());
  const struct {
    std::string Path;
    // The sizes of one header's value and of the body. A body of 1000 bytes is still accepted and
    // 1001 gives 413, so the limit itself is allowed. The last case shows that the listener still
    // serves after a dropped connection.
    std::size_t Header, Body;
    int Status;
  } cases[] = {
      {"/a", 1000, 1000, 200}, {"/a", 0, 1001, 413},   {"/a", 100000, 0, 431}, {"/later", 0, 0, 200},
      {"/twice", 0, 0, 200},   {"/throws", 0, 0, 500}, {"/drops", 0, 0, 0},    {"/a", 0, 0, 200},
  };
  for (const auto& request : cases)
    EXPECT_EQ(Fetch({.Method = "POST",
                     .Address = listener.Address() + request.Path,
                     .Headers = {{"X-Name", std::string(request.Header, 'a')}},
                     .Body = std::string(request.Body, 'b')})
                  .Status,
              request.Status)
        << request.Path << " " << request.Header << " " << request.Body;
  EXPECT_EQ(Fetch({.Address = listener.Address() + "/a"}).Body, "127.0.0.1") << "the client's address";
  // Only the exception is reported as an error. Requests refused for their size and the dropped
  // connection leave no entry.
  EXPECT_THAT(TakeErrors(), testing::ElementsAre("The server failed at /throws: out of order"));
}

// The connection comes from this machine, so the listener takes the visitor's address from the
// header a proxy adds.
TEST_F(NetListenerTest, AProxyOnThisMachineNamesItsVisitors) {
  const NetListener listener(
      std::make_shared<FakeHost::Host>([](const HttpRequest& request, const FakeHost::Answer& answer) {
        answer({200, request.ClientAddress});
      }));
  Http::Current().AllowPlain(listener.Address());
  // The last entry of the last header counts, being the one the nearest proxy wrote. An IPv6
  // address is cut to its first four groups. If the last entry can't be read as an address, the
  // connection's own address is used.
  const std::pair<std::vector<std::string>, std::string> cases[] = {
      {{"203.0.113.7"}, "203.0.113.7"},
      {{"10.1.1.1, 203.0.113.8"}, "203.0.113.8"},  // the visitor has made up the first one
      {{"10.1.1.1", "203.0.113.9"}, "203.0.113.9"},
      {{"2001:db8:1:2:3:4:5:6"}, "2001:db8:1:2::"},
      {{"203.0.113.7, unknown"}, "127.0.0.1"},
      {{""}, "127.0.0.1"},
      {{}, "127.0.0.1"},
  };
  for (const auto& [headers, address] : cases) {
    HttpRequest request{.Address = listener.Address()};
    for (const std::string& header : headers) request.Headers.push_back({"X-Forwarded-For", header});
    EXPECT_EQ(Fetch(request).Body, address) << testing::PrintToString(headers);
  }
}

TEST_F(NetListenerTest, ServesManyConnectionsAtOnce) {
  // The host answers the first request only when the last one has come.
  constexpr int Count = 50;
  std::vector<std::function<void(HttpAnswer)>> waiting;
  const auto host = std::make_shared<FakeHost::Host>([&](const HttpRequest&, const FakeHost::Answer& answer) {
    waiting.push_back(answer);
    // No request is answered until all 50 are waiting here, so a listener that served one after
    // the other would never get past the first.
    if (waiting.size() < Count) return;
    for (const auto& one : waiting) one({.Status = 200});
  });
  const NetListener listener(host);
  Http::Current().AllowPlain(listener.Address());
  int answered = 0;
  for (int i = 0; i < Count; ++i)
    Http::Current().Get(listener.Address(), 100,
                        {this, [&](const HttpAnswer& answer) { answered += answer.IsSuccess(); }});
  WaitFor([&] { return answered == Count; });
}

TEST_F(NetListenerTest, TheLastAnswerIsFollowedByTheEnd) {
  const NetListener listener(std::make_shared<EchoHost>());
  const struct {
    // The three digits expected after "HTTP/1.1 ", which has nine characters; hence the comparison
    // of the first twelve below.
    std::string Request, Status;
  } cases[] = {
      {"nonsense\r\n\r\n", "400"},
      {"POST /a HTTP/1.1\r\nContent-Length: -1\r\n\r\n", "400"},
      {"POST /a HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n1\r\na\r\n", "411"},
      {"GET /a HTTP/1.0\r\n\r\n", "200"},  // it asks for no more
  };
  for (const auto& each : cases) {
    boost::asio::io_context context;
    tcp::socket client(context);
    client.connect({boost::asio::ip::address_v4::loopback(), static_cast<std::uint16_t>(listener.Port())});
    write(client, boost::asio::buffer(each.Request));
    std::string answer;
    boost::system::error_code error;
    // Reading has no other end than an error, so it returns only when the connection is over. The
    // end of file shows that the server closed it in order, after its answer.
    read(client, boost::asio::dynamic_buffer(answer), error);
    EXPECT_EQ(error, boost::asio::error::eof) << each.Request;
    EXPECT_EQ(answer.substr(0, 12), "HTTP/1.1 " + each.Status) << each.Request;
  }
}

TEST_F(NetListenerTest, SlowClientsShareTheMemoryForLargeTransfers) {
  // Eight stalled transfers of 4 MiB would need 32 MiB, but the listener below may use only 20
  // MiB, so some must give way to the ninth client.
  constexpr std::size_t large = 4 << 20, clientCount = 8;
  const auto host = std::make_shared<FakeHost::Host>([](const HttpRequest& request, const FakeHost::Answer& answer) {
    answer({.Status = 200, .Body = std::string(request.Method == "GET" ? large : 0, 'a')});
  });
  const NetListener listener(host, {.LargestBody = large, .MostBytes = 5 * large});
  Http::Current().AllowPlain(listener.Address());
  boost::asio::io_context context;
  // Announces 4 MiB and sends none of it, so the upload stays open.
  const std::string unfinished = Format("POST /a HTTP/1.1\r\nContent-Length: {}\r\n\r\n", large);
  for (const std::string& request : {unfinished, std::string("GET /a HTTP/1.1\r\n\r\n")}) {
    // Belongs to one round, so these connections are closed before the next kind of slow client
    // starts.
    std::vector<tcp::socket> slow;
    for (std::size_t i = 0; i < clientCount; ++i) {
      slow.emplace_back(context).connect(
          {boost::asio::ip::address_v4::loopback(), static_cast<std::uint16_t>(listener.Port())});
      write(slow.back(), boost::asio::buffer(request));
    }
    const HttpAnswer answer =
        Fetch({.Method = "POST", .Address = listener.Address() + "/a", .Body = std::string(large, 'b')});
    EXPECT_EQ(answer.Status, 200) << request;
    // Twice the size of a full answer, so the read can't end by filling the buffer, only by the
    // connection's end.
    std::vector<char> received(2 * large);
    boost::system::error_code error;
    // A complete download would bring more than 4 MiB with its headers. Less shows that the oldest
    // transfer was cut off.
    EXPECT_LT(read(slow.front(), boost::asio::buffer(received), error), large) << request;
    EXPECT_TRUE(error) << "the slowest one was closed: " << request;
  }
}

TEST_F(NetListenerTest, ANewClientTakesThePlaceOfTheConnectionThatIsIdleForLongest) {
  const NetListener listener(std::make_shared<EchoHost>(), {.MostConnections = 5});
  Http::Current().AllowPlain(listener.Address());
  boost::asio::io_context context;
  std::vector<tcp::socket> idle;
  // Each new socket stays silent while a real request is served, so 20 idle clients compete for
  // five places and none of them may keep the request out.
  for (int i = 0; i < 20; ++i) {
    idle.emplace_back(context).connect(
        {boost::asio::ip::address_v4::loopback(), static_cast<std::uint16_t>(listener.Port())});
    EXPECT_EQ(Fetch({.Address = listener.Address() + "/a"}).Status, 200);
  }
  boost::system::error_code error;
  char byte = 0;
  // This client has sent nothing and so is owed no answer; the read can only return because the
  // server has closed the connection.
  idle.front().read_some(boost::asio::buffer(&byte, 1), error);
  EXPECT_EQ(error, boost::asio::error::eof);
}

TEST_F(NetListenerTest, ReportsAPortThatIsTakenAndAMissingCertificate) {
  const auto host = std::make_shared<EchoHost>();
  const NetListener first(host);
  // The first listener still holds its port. The system's reason must stand at the end of the
  // message.
  EXPECT_THAT([&] { NetListener(host, {.Port = first.Port()}); },
              testing::ThrowsMessage<std::runtime_error>(testing::EndsWith(": Address already in use")));
  // A certificate that can't be read stops the construction, so no listener comes up without
  // encryption in its place.
  EXPECT_THROW(NetListener(host, {.Certificate = "/missing.pem", .Key = "/missing.pem"}), std::exception);
}
