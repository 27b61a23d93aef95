/*
 * Sends requests through the HTTP client to servers on the same machine and checks the single
 * answer each one gets. RawServer plays scripted bytes, for answers that break the protocol;
 * NetListener with an EchoHost gives well-formed answers made of method, path and body; FakeHost
 * answers inside the process. A plain server must be named with AllowPlain, and a test authority
 * with TrustAuthority, before a request to it can succeed. Fetch hands back the answer directly,
 * while tests that pass a callback must move the frames on with World->Step or WaitFor before they
 * look at the result.
 */
#include "engine/net/Http.h"
#include "engine/net/NetTest.h"
#include "engine/net/NetTrust.h"
#include "engine/net/RawServer.h"
#include "engine/net/WebSocket.h"
#include "engine/storage/Files.h"
#include "support/FakeHost.h"

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

class HttpTest : public NetTest {
 protected:
  Http& Client = Http::Current();
};

namespace {
// The announced length matches the two letters of "ok", so the client knows where the answer ends
// while the connection stays open.
constexpr const char* Success = "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok";

// 20,000 times the letter a.
constexpr std::string_view Compressed(
    "\x1f\x8b\x08\x00\x00\x00\x00\x00\x02\x03\xed\xc1\x31\x01\x00\x00\x00\xc2\xa0\xac\xeb\x5f\xc2\x1a\x1e\x40\x01\x00"
    "\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\xf0\x60\x31\x87\xbd\xca\x20\x4e\x00\x00",
    55);
}  // namespace

// A failed request must hand over nothing of what had already come: in the case that is cut off in
// the body, a status of 200 and four bytes arrive, yet the answer has status 0 and an empty body.
TEST_F(HttpTest, EveryFaultOfAServerEndsTheRequestOnce) {
  const std::string piece(1 << 20, 'a');
  struct Case {
    const char* Name;
    // Runs once the request has been read. The connection ends when it returns, which is why the
    // empty function stands for a server that closes without an answer.
    std::function<void(RawServer::Connection&)> Serve;
    HttpFailure Failure;
  } cases[] = {
      {"no answer", [](auto& client) { client.WaitForClient(); }, HttpFailure::TimedOut},
      {"closed without an answer", [](auto&) {}, HttpFailure::NotReached},
      {"cut off in the headers", [](auto& client) { client.Send("HTTP/1.1 200 OK\r\nConte"); },
       HttpFailure::NotReached},
      {"cut off in the body", [](auto& client) { client.Send("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf"); },
       HttpFailure::NotReached},
      {"no HTTP", [](auto& client) { client.Send("good morning\r\n\r\n"); }, HttpFailure::NotReached},
      {"100 MB announced", [](auto& client) { client.Send("HTTP/1.1 200 OK\r\nContent-Length: 100000000\r\n\r\n"); },
       HttpFailure::TooLarge},
      {"100 MB without an announcement",
       [&](auto& client) {
         // Without a Content-Length the body lasts until the connection closes, so the client can
         // find it too large only by counting what arrives.
         client.Send("HTTP/1.1 200 OK\r\n\r\n");
         // At most 100 pieces of 1,048,576 bytes, which is 104,857,600. The loop ends earlier when
         // sending fails.
         for (int i = 0; i < 100 && client.Send(piece); ++i) {
         }
       },
       HttpFailure::TooLarge},
      {"endless headers",
       [&](auto& client) {
         // The blank line that would end the headers never comes.
         client.Send("HTTP/1.1 200 OK\r\n");
         // Each line has 8 + 1000 + 2 = 1010 bytes, so up to 101,000,000 bytes of headers. The
         // expected failure is NotReached here, while TooLarge is for bodies.
         for (int i = 0; i < 100000 && client.Send("X-Name: " + std::string(1000, 'a') + "\r\n"); ++i) {
         }
       },
       HttpFailure::NotReached},
  };
  for (const Case& fault : cases) {
    SCOPED_TRACE(fault.Name);
    const RawServer server([&](RawServer::Connection& client) {
      if (!client.ReadRequest().empty()) fault.Serve(client);
    });
    Client.AllowPlain(server.Address());
    // Only the case that is meant to time out gets a short limit. The others get a long one, so
    // that a slow machine can't turn their failure into TimedOut.
    const double timeout = fault.Failure == HttpFailure::TimedOut ? 0.05 : 100;
    const HttpAnswer answer = Fetch({.Address = server.Address(), .Timeout = timeout});
    EXPECT_EQ(answer.Failure, fault.Failure);
    EXPECT_EQ(answer.Status, 0);
    EXPECT_EQ(answer.Body, "");
  }
}

// Each answer carries a running number, which makes a leftover copy visible: if the second "1"
// were taken for the answer to the second request, the body would be "1" instead of "2".
TEST_F(HttpTest, AnAnswerThatComesTwiceIsNotTakenForTheNextOne) {
  for (const bool isLate : {false, true}) {
    SCOPED_TRACE(isLate ? "the copy comes after the client has read the answer" : "the copy comes with the answer");
    // Shared between the server's thread and the test: count is the answers made, taken the
    // answers the test has read, copied the rounds in which both copies are out.
    std::atomic<int> count = 0, taken = 0, copied = 0;
    const RawServer server([&](RawServer::Connection& client) {
      while (!client.ReadRequest().empty()) {
        const std::string answer = Format("HTTP/1.1 200 OK\r\nContent-Length: 1\r\n\r\n{}", ++count);
        // In the early case both copies leave in one piece, so the second can already be there
        // while the client reads the first.
        client.Send(isLate ? answer : answer + answer);
        while (isLate && taken < count) std::this_thread::yield();
        // The late copy waits until taken has caught up with count. For the first answer count is
        // 1 and taken is 0 until Fetch has returned.
        if (isLate) client.Send(answer);
        ++copied;
      }
    });
    Client.AllowPlain(server.Address());
    for (const char* expected : {"1", "2", "3"}) {
      EXPECT_EQ(Fetch({.Address = server.Address()}).Body, expected);
      ++taken;
      // The next request must not start before the copy is out, or the copy might come too late to
      // be mistaken for its answer.
      WaitFor([&] { return copied == taken; });
    }
  }
}

TEST_F(HttpTest, TheLimitCountsTheBytesAfterDecompression) {
  const RawServer server([](RawServer::Connection& client) {
    while (!client.ReadRequest().empty()) {
      // The length announced is that of the 55 compressed bytes. It is far below both limits, so
      // the header alone can't tell the client that the answer is too large.
      client.Send(Format("HTTP/1.1 200 OK\r\nContent-Encoding: gzip\r\nContent-Length: {}\r\n\r\n", Compressed.size()));
      client.Send(Compressed);
    }
  });
  Client.AllowPlain(server.Address());
  EXPECT_EQ(Fetch({.Address = server.Address()}).Body, std::string(20000, 'a'));
  // 55 bytes travel, but they unfold to 20,000, twice the 10,000 allowed here.
  EXPECT_EQ(Fetch({.Address = server.Address(), .LargestAnswer = 10000}).Failure, HttpFailure::TooLarge);
}

TEST_F(HttpTest, OnlyAServerWithItsOwnValidCertificateIsTrusted) {
  // Only the first authority is made known to the client. The certificate of the other one names
  // the right host and differs from the valid one just in who issued it.
  const TestAuthority known, unknown;
  Client.TrustAuthority(known.Certificate());
  const struct {
    const char* Name;
    // Each bad case breaks one condition alone: the host's name, the validity or the issuer. A
    // check that was dropped would therefore show in its own case.
    TestAuthority::Issued Files;
    bool IsTrusted;
  } cases[] = {
      {"valid", known.Issue("127.0.0.1"), true},
      {"for another host", known.Issue("another.test"), false},
      {"expired", known.Issue("127.0.0.1", -1), false},
      {"of an unknown authority", unknown.Issue("127.0.0.1"), false},
  };
  for (const auto& server : cases) {
    SCOPED_TRACE(server.Name);
    const NetListener listener(std::make_shared<EchoHost>(),
                               {.Certificate = server.Files.Certificate, .Key = server.Files.Key});
    const HttpAnswer answer = Fetch({.Address = listener.Address()});
    EXPECT_EQ(answer.Failure, server.IsTrusted ? HttpFailure::None : HttpFailure::Certificate);
    EXPECT_EQ(answer.IsSuccess(), server.IsTrusted);

    // Cutting off the five letters of "https" leaves "://" with host and port, so the socket meets
    // the same listener and certificate as the request above.
    WebSocket socket({.Address = "wss" + listener.Address().substr(5), .Timeout = 100}, "");
    // Stays empty until one of the two events comes, which tells "still connecting" from
    // "refused".
    std::optional<bool> isOpen;
    socket.Opened.Add(this, [&] { isOpen = true; });
    // A connection that is refused before it opens reports the code 0.
    socket.Closed.Add(this, [&](int code, const std::string&) {
      EXPECT_EQ(code, 0);
      isOpen = false;
    });
    WaitFor([&] { return isOpen.has_value(); });
    EXPECT_EQ(isOpen, server.IsTrusted);
  }
}

TEST_F(HttpTest, PlainRequestsGoOnlyToAServerThatThePlayerHasNamed) {
  // Both listeners run on this machine, so the permission has to hold for one address with its
  // port and not for the whole machine.
  const NetListener named(std::make_shared<EchoHost>()), other(std::make_shared<EchoHost>());
  Client.AllowPlain(named.Address());
  EXPECT_TRUE(Fetch({.Address = named.Address() + "/ping"}).IsSuccess());
  EXPECT_EQ(Fetch({.Address = other.Address() + "/ping"}).Failure, HttpFailure::NeedsHttps);
  // This address lies in a range reserved for documentation and isn't private. Naming it changes
  // nothing: AllowPlain opens the way to private addresses only.
  const char* const outside = "http://192.0.2.1:8470";
  Client.AllowPlain(outside);
  EXPECT_EQ(Fetch({.Address = outside}).Failure, HttpFailure::NeedsHttps);

  for (const char* address : {"127.0.0.2", "10.1.2.3", "172.31.0.1", "192.168.1.5", "169.254.0.1", "100.64.0.1",
                              "100.127.255.254", "::1", "fd00::1", "fe80::1", "::ffff:10.1.2.3"})
    EXPECT_TRUE(IsPrivate(boost::asio::ip::make_address(address))) << address;
  for (const char* address : {"1.1.1.1", "11.0.0.1", "172.32.0.1", "192.169.0.1", "100.63.255.254", "100.128.0.1",
                              "0.0.0.0", "2001:db8::1", "::ffff:1.1.1.1"})
    EXPECT_FALSE(IsPrivate(boost::asio::ip::make_address(address))) << address;
}

TEST_F(HttpTest, RedirectsStayEncryptedAndTellTheHostThatAnswered) {
  const TestAuthority authority;
  Client.TrustAuthority(authority.Certificate());
  // Two names for the same machine, so that the host in the answer shows which of the two servers
  // gave it.
  const auto files = authority.Issue("127.0.0.1"), other = authority.Issue("localhost");
  const NetListener plain(std::make_shared<EchoHost>()),
      target(std::make_shared<EchoHost>(),
             {.Address = "localhost", .Certificate = other.Certificate, .Key = other.Key});
  // With this permission a direct plain request would be allowed, so the failure at the end comes
  // from the redirect that leaves encryption.
  Client.AllowPlain(plain.Address());
  // The redirecting host reads this by reference at each request, so it must be set before each
  // Fetch.
  std::string location;
  const auto redirect = std::make_shared<FakeHost::Host>([&](const HttpRequest&, const FakeHost::Answer& answer) {
    answer({.Status = 302, .Headers = {{"Location", location}}});
  });
  const NetListener first(redirect, {.Certificate = files.Certificate, .Key = files.Key});
  location = target.Address() + "/there";
  const HttpAnswer answer = Fetch({.Address = first.Address()});
  // The space at the end stands before the request's body, which is empty.
  EXPECT_EQ(answer.Body, "GET /there ");
  EXPECT_EQ(answer.Host, "localhost");
  location = plain.Address();
  EXPECT_EQ(Fetch({.Address = first.Address()}).Failure, HttpFailure::NotReached);
}

TEST_F(HttpTest, MethodsAndLargeBodiesArrive) {
  const NetListener server(std::make_shared<EchoHost>());
  Client.AllowPlain(server.Address());
  // 3 MiB, or 3,145,728 bytes, go out and come back whole.
  const std::string large(3 << 20, 'b');
  EXPECT_EQ(Fetch({.Method = "POST", .Address = server.Address() + "/a", .Body = large}).Body, "POST /a " + large);
  EXPECT_EQ(Fetch({.Method = "POST", .Address = server.Address() + "/a"}).Body, "POST /a ");
  EXPECT_EQ(Fetch({.Method = "PUT", .Address = server.Address() + "/b", .Body = "c"}).Body, "PUT /b c");
  EXPECT_EQ(Fetch({.Method = "DELETE", .Address = server.Address() + "/b"}).Body, "DELETE /b ");
  // An answer to HEAD has no body whatever its headers announce, so the client must not wait for
  // one.
  const HttpAnswer head = Fetch({.Method = "HEAD", .Address = server.Address() + "/b"});
  EXPECT_EQ(head.Body, "");
  EXPECT_EQ(head.Status, 200);
}

// The first download succeeds. The next two aim at the same file and fail in different ways, and
// the file must still hold the first text afterwards.
TEST_F(HttpTest, ADownloadReplacesItsFileOnlyWhenItIsWhole) {
  const NetListener server(std::make_shared<EchoHost>());
  const RawServer faulty([](RawServer::Connection& client) {
    client.ReadRequest();
    client.Send("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf");
  });
  const RawServer missing([](RawServer::Connection& client) {
    client.ReadRequest();
    client.Send("HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\ngone");
  });
  for (const std::string& address : {server.Address(), faulty.Address(), missing.Address()}) Client.AllowPlain(address);
  const std::filesystem::path file = DataRoot() / "picture";
  const HttpAnswer answer = Fetch({.Address = server.Address() + "/new", .Download = file});
  EXPECT_TRUE(answer.IsSuccess());
  // The content goes to the file, so the body stays empty.
  EXPECT_EQ(answer.Body, "");
  EXPECT_EQ(Fetch({.Address = faulty.Address(), .Download = file}).Failure, HttpFailure::NotReached);
  // The text of an error answer is put in the body and leaves the file alone.
  EXPECT_EQ(Fetch({.Address = missing.Address(), .Download = file}).Body, "gone");
  EXPECT_EQ(Files::Read(file), "GET /new ");
  // No partly written file may be left beside the finished one.
  EXPECT_THAT(Files::List(""), ElementsAre("picture"));
  // A missing folder isn't created. The request ends with NotSaved, although the server has
  // answered.
  EXPECT_EQ(Fetch({.Address = server.Address(), .Download = DataRoot() / "no folder" / "a"}).Failure,
            HttpFailure::NotSaved);
}

// The requests "get-vanilla", "get-vanilla-with-session-token" and "post-x-www-form-urlencoded" of the scheme's
// published test suites.
TEST_F(HttpTest, SignaturesMatchThePublishedExamples) {
  // An empty Token leaves the token's header out of the signed ones, and an empty Body leaves out
  // the content type.
  struct Case {
    std::string Method, Body, Token, SignedHeaders, Signature;
  };
  const Case cases[] = {
      {"GET", "", "", "host;x-amz-date", "5fa00fa31553b73ebf1942676e86291e8372ff2a2260956d9b8aae1d763fbf31"},
      {"GET", "", "6e86291e8372ff2a2260956d9b8aae1d763fbf315fa00fa31553b73ebf194267",
       "host;x-amz-date;x-amz-security-token", "07ec1639c89043aa0e3e2de82b96708f198cceab042d4a97044c66dd9f74e7f8"},
      {"POST", "Param1=value1", "", "content-type;host;x-amz-date",
       "ff11897932ad3f4e8b18135d722051e5ac45fc38421b1da7b9d196a0fe09473a"},
  };
  std::string signature;
  const RawServer server([&](RawServer::Connection& client) {
    const std::string request = client.ReadRequest();
    const std::size_t start = request.find("Authorization: ");
    // Keeps the line without its line break. This is written before the answer is sent, so the
    // test can read it once Fetch has returned.
    signature = request.substr(start, request.find("\r\n", start) - start);
    client.Send(Success);
  });
  Client.AllowPlain(server.Address());
  for (const Case& one : cases) {
    // Host and time are part of what is signed. Left to the client, the listener's port and the
    // present time would give a different signature on every run.
    std::vector<HttpHeader> headers = {{"Host", "example.amazonaws.com"}, {"X-Amz-Date", "20150830T123600Z"}};
    if (!one.Body.empty()) headers.push_back({"Content-Type", "application/x-www-form-urlencoded"});
    Fetch({.Method = one.Method,
           .Address = server.Address() + "/",
           .Headers = headers,
           .Body = one.Body,
           .Signature = HttpSignature{.Region = "us-east-1",
                                      .Service = "service",
                                      .KeyId = "AKIDEXAMPLE",
                                      .Secret = "wJalrXUtnFEMI/K7MDENG+bPxRfiCYEXAMPLEKEY",
                                      .Token = one.Token}});
    EXPECT_EQ(signature,
              "Authorization: AWS4-HMAC-SHA256 Credential=AKIDEXAMPLE/20150830/us-east-1/service/aws4_request, "
              "SignedHeaders=" +
                  one.SignedHeaders + ", Signature=" + one.Signature);
  }
}

// Covers a server on the network and one inside the process, each with one request that is
// cancelled and one that is still open when the world closes.
TEST_F(HttpTest, CancelledRequestsAndThoseOpenAtTheEndAreAnsweredOnce) {
  const RawServer server([](RawServer::Connection& client) { client.WaitForClient(); });
  Client.AllowPlain(server.Address());
  const FakeHost silent("https://silent.test", [](const auto&, const auto&) {});
  std::vector<HttpFailure> cancelled, open;
  Cancellation cancellation;
  for (const std::string& address : {server.Address(), std::string("https://silent.test")}) {
    // Makes a callback that notes the failure in the given list, so a second answer to the same
    // request would show as an extra entry.
    const auto answered = [this](std::vector<HttpFailure>& list) {
      return Action<HttpAnswer>(this, [&list](const HttpAnswer& answer) { list.push_back(answer.Failure); });
    };
    Client.Send({.Address = address, .Cancellation = cancellation}, answered(cancelled));
    Client.Send({.Address = address}, answered(open));
  }
  World->Step(0.1f);
  cancellation.Cancel();
  World->Step(0.1f);
  EXPECT_THAT(cancelled, ElementsAre(HttpFailure::Cancelled, HttpFailure::Cancelled));
  EXPECT_THAT(open, IsEmpty());
  // Closing answers the open requests at once, without another step.
  World->Closing.Raise();
  EXPECT_THAT(open, ElementsAre(HttpFailure::Cancelled, HttpFailure::Cancelled));
  // The requests cancelled earlier must not be answered again by the closing.
  EXPECT_EQ(cancelled.size(), 2);
}

TEST_F(HttpTest, AFrameGetsOneLongAnswerAndAllShortOnes) {
  const FakeHost host("https://pages.test", [](const HttpRequest& request, const FakeHost::Answer& answer) {
    // 100,000 bytes count as long and 10 as short.
    answer({.Status = 200, .Body = std::string(request.Address.ends_with("long") ? 100'000 : 10, 'a')});
  });
  std::vector<std::size_t> sizes;
  for (const char* path : {"/long", "/short", "/long", "/short"})
    Client.Get(std::string("https://pages.test") + path, 8,
               {this, [&](const HttpAnswer& answer) { sizes.push_back(answer.Body.size()); }});
  World->Step(0.1f);
  // The second short answer overtakes the second long one, which has to wait for the next frame.
  EXPECT_THAT(sizes, ElementsAre(100'000, 10, 10));
  World->Step(0.1f);
  EXPECT_THAT(sizes, ElementsAre(100'000, 10, 10, 100'000));
}

TEST_F(HttpTest, AServerInsideTheProcessAnswersInStepWithTheFrames) {
  struct Case {
    const char* Name;
    std::function<void(const FakeHost::Answer&)> Answer;
    // Frame is the step in which the answer has to come. Status 0 means that the server gave none.
    int Frame, Status;
  } cases[] = {
      {"at once", [](const auto& answer) { answer({.Status = 200}); }, 1, 200},
      {"twice", [](const auto& answer) { answer({.Status = 200}), answer({.Status = 500}); }, 1, 200},
      {"never", [](const auto&) {}, 3, 0},
      {"by ending the connection", [](const auto& answer) { answer({}); }, 1, 0},
  };
  for (const Case& server : cases) {
    SCOPED_TRACE(server.Name);
    const FakeHost host("https://own.test", [&](const auto&, const auto& answer) { server.Answer(answer); });
    std::vector<std::pair<int, int>> answers;
    int frame = 0;
    // The limit of 3 runs out in the third step of length 1, which is where the server that never
    // answers is given up.
    Client.Get("https://own.test/a", 3,
               {this, [&](const HttpAnswer& answer) { answers.emplace_back(frame, answer.Status); }});
    // Even a host that answers at once is not heard before the first step, so a callback never
    // runs inside Get.
    EXPECT_THAT(answers, IsEmpty());
    while (++frame < 6) World->Step(1);
    // Five steps have run by now, so a second answer in a later frame would be caught as well.
    EXPECT_THAT(answers, ElementsAre(Pair(server.Frame, server.Status)));
  }
}
