#include <boost/asio/ip/tcp.hpp>

#include "engine/net/NetListener.h"
#include "engine/net/NetTest.h"
#include "support/FakeHost.h"

using namespace Engine;

class NetListenerTest : public NetTest {};

TEST_F(NetListenerTest, AnswersWhatTheHostAnswersAndRefusesWhatIsTooLarge) {
  const auto host = std::make_shared<FakeHost::Host>([](const HttpRequest& request, const FakeHost::Answer& answer) {
    const std::string path = request.Address.substr(request.Address.rfind('/'));
    if (path == "/throws") throw std::runtime_error("out of order");
    if (path == "/later") return PostToPool([answer] { answer({.Status = 200}); });
    answer({.Status = path == "/drops" ? 0 : 200, .Body = request.ClientAddress});
    if (path == "/twice") answer({.Status = 500});
  });
  const NetListener listener(host, {.LargestBody = 1000});
  Http::Current().AllowPlain(listener.Address());
  const struct {
    std::string Path;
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
  EXPECT_THAT(TakeErrors(), testing::ElementsAre("The server failed at /throws: out of order"));
}

TEST_F(NetListenerTest, ServesManyConnectionsAtOnce) {
  // The host answers the first request only when the last one has come.
  constexpr int Count = 50;
  std::vector<std::function<void(HttpAnswer)>> waiting;
  const auto host = std::make_shared<FakeHost::Host>([&](const HttpRequest&, const FakeHost::Answer& answer) {
    waiting.push_back(answer);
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

TEST_F(NetListenerTest, ANewClientTakesThePlaceOfTheConnectionThatIsIdleForLongest) {
  using boost::asio::ip::tcp;
  const NetListener listener(std::make_shared<EchoHost>(), {.MostConnections = 5});
  Http::Current().AllowPlain(listener.Address());
  boost::asio::io_context context;
  std::vector<tcp::socket> idle;
  for (int i = 0; i < 20; ++i) {
    idle.emplace_back(context).connect(
        {boost::asio::ip::address_v4::loopback(), static_cast<std::uint16_t>(listener.Port())});
    EXPECT_EQ(Fetch({.Address = listener.Address() + "/a"}).Status, 200);
  }
  boost::system::error_code error;
  char byte = 0;
  idle.front().read_some(boost::asio::buffer(&byte, 1), error);
  EXPECT_EQ(error, boost::asio::error::eof);
}

TEST_F(NetListenerTest, ReportsAPortThatIsTakenAndAMissingCertificate) {
  const auto host = std::make_shared<EchoHost>();
  const NetListener first(host);
  EXPECT_THAT([&] { NetListener(host, {.Port = first.Port()}); },
              testing::ThrowsMessage<std::runtime_error>(testing::EndsWith(": Address already in use")));
  EXPECT_THROW(NetListener(host, {.Certificate = "/missing.pem", .Key = "/missing.pem"}), std::exception);
}
