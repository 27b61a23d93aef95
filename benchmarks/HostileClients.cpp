// How long an honest player waits at most while others attack the server. Everything runs over real connections on one
// machine, so the clients compete with the server for its processors.
#include <benchmark/benchmark.h>
#include <curl/curl.h>
#include <unistd.h>

#include <atomic>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/write.hpp>
#include <thread>

#include "engine/base/Log.h"
#include "engine/net/NetListener.h"
#include "server/core/Host.h"
#include "support/HostileRequests.h"

namespace {

using Engine::JsonValue;
using Clock = std::chrono::steady_clock;

// A client with a connection of its own, from one of this machine's addresses.
class Client {
 public:
  explicit Client(std::string server, const std::string& address = "127.0.0.1") : _server(std::move(server)) {
    curl_easy_setopt(_curl, CURLOPT_INTERFACE, address.c_str());
  }
  ~Client() { curl_easy_cleanup(_curl); }

  JsonValue SignUp() {
    Post("/sign-up", R"({"country": "NL"})");
    JsonValue answer;
    std::string error;
    Engine::ParseJson(_answer, answer, error);
    UseToken(*answer["token"].AsText());
    return answer;
  }
  void UseToken(const std::string& token) { _token = token; }
  // Returns the HTTP status; 0 without an answer. With a visitor's address, the client is a proxy on this machine.
  long Post(const std::string& path, const std::string& body, const std::string& visitor = {}) {
    _answer.clear();
    curl_slist* headers = curl_slist_append(nullptr, ("Authorization: Bearer " + _token).c_str());
    if (!visitor.empty()) headers = curl_slist_append(headers, ("X-Forwarded-For: " + visitor).c_str());
    curl_easy_setopt(_curl, CURLOPT_HTTPHEADER, headers);
    curl_easy_setopt(_curl, CURLOPT_URL, (_server + path).c_str());
    curl_easy_setopt(_curl, CURLOPT_POSTFIELDS, body.data());
    curl_easy_setopt(_curl, CURLOPT_POSTFIELDSIZE, static_cast<long>(body.size()));
    curl_easy_setopt(_curl, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(_curl, CURLOPT_TIMEOUT, 20L);
    curl_easy_setopt(_curl, CURLOPT_WRITEDATA, &_answer);
    curl_easy_setopt(
        _curl, CURLOPT_WRITEFUNCTION, +[](char* data, std::size_t, std::size_t size, std::string* answer) {
          answer->append(data, size);
          return size;
        });
    long status = 0;
    if (curl_easy_perform(_curl) == CURLE_OK) curl_easy_getinfo(_curl, CURLINFO_RESPONSE_CODE, &status);
    curl_slist_free_all(headers);
    return status;
  }

 private:
  const std::string _server;
  CURL* const _curl = curl_easy_init();
  std::string _token, _answer;
};

class AttackedServer {
 public:
  std::string Address() const { return _listener.Address(); }

 private:
  struct TemporaryFolder {
    ~TemporaryFolder() { std::filesystem::remove_all(Path); }
    const std::filesystem::path Path =
        std::filesystem::temp_directory_path() / ("knotwell-attacked-server-" + std::to_string(getpid()));
  };
  const TemporaryFolder _folder;
  const Engine::NetListener _listener{std::make_shared<Server::Host>(_folder.Path), {.LargestBody = 1 << 20}};
};

// Sends what a game sends all the time. Returns the milliseconds until the slower answer.
double PlayHonestly(Client& client, int number) {
  const std::string events = Engine::Format(R"([{"number": {}, "key": "coin", "value": 1, "count": 5}])", number);
  const std::string requests[] = {
      ToText(JsonValue::Members{{"query", "mutation S($e: AWSJSON!) { syncEvents(events: $e) }"},
                                {"variables", JsonValue::Members{{"e", events}}}}),
      R"({"query": "{ getMyTeam }"})"};
  double slowest = 0;
  for (const std::string& request : requests) {
    const Clock::time_point begin = Clock::now();
    if (client.Post("/graphql", request) != 200) throw std::runtime_error("The server does not answer");
    slowest = std::max(slowest, std::chrono::duration<double, std::milli>(Clock::now() - begin).count());
  }
  return slowest;
}

double SlowestAnswerInASecond(Client& honest) {
  double slowest = 0;
  const Clock::time_point end = Clock::now() + std::chrono::seconds(1);
  for (int number = 1; Clock::now() < end; ++number) {
    slowest = std::max(slowest, PlayHonestly(honest, number));
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  return slowest;
}

// 50 connections of one player repeat the request, from one address or each time from a new one.
void HonestPlayerDuring(benchmark::State& state, const std::string& attack, bool areAddressesNew) {
  Engine::Log::SetConsole(false);
  constexpr int attackers = 50;
  double slowest = 0;
  std::atomic<int> requests = 0;
  for (auto _ : state) {
    const AttackedServer server;
    const std::string address = server.Address();
    Client honest(address), attacker(address);
    honest.SignUp();
    const JsonValue account = attacker.SignUp();
    const auto all = HostileRequests(*account["user_id"].AsText());
    const auto hostile = std::find_if(all.begin(), all.end(), [&](auto& each) { return each.Name == attack; });
    std::atomic<bool> isOver = false;
    std::vector<std::thread> threads;
    for (int i = 0; i < attackers && hostile != all.end(); ++i)
      threads.emplace_back([&] {
        Client client(address);
        client.UseToken(*account["token"].AsText());
        while (!isOver) {
          const int number = ++requests;
          const std::string visitor =
              Engine::Format("10.{}.{}.{}", number >> 16 & 255, number >> 8 & 255, number & 255);
          client.Post(hostile->Path, hostile->Body, areAddressesNew ? visitor : "");
        }
      });
    slowest = SlowestAnswerInASecond(honest);
    isOver = true;
    for (std::thread& thread : threads) thread.join();
  }
  state.counters["slowest_ms"] = slowest;
  state.counters["attacks"] = requests.load();
}

// 400 players at one address load large saves.
void HonestPlayerDuringManyAccounts(benchmark::State& state) {
  Engine::Log::SetConsole(false);
  constexpr int attackers = 400;
  double slowest = 0;
  std::atomic<int> requests = 0;
  for (auto _ : state) {
    const AttackedServer server;
    const std::string address = server.Address(), text(500'000, 'x');
    const std::string save =
        ToText(JsonValue::Members{{"query", "mutation P($r: AWSJSON!) { putSave(records: $r) }"},
                                  {"variables", JsonValue::Members{{"r", R"({"Big": {"text": ")" + text + "\"}}"}}}});
    Client honest(address);
    honest.SignUp();
    std::atomic<int> ready = 0;
    std::atomic<bool> isOver = false;
    std::vector<std::jthread> threads;
    for (int i = 0; i < attackers; ++i)
      threads.emplace_back([&, i] {
        // An address can sign up only so many.
        const JsonValue account = Client(address, Engine::Format("127.0.1.{}", 1 + i / 50)).SignUp();
        Client client(address, "127.0.0.2");
        client.UseToken(*account["token"].AsText());
        client.Post("/graphql", save);
        for (++ready; !isOver; ++requests) client.Post("/graphql", R"({"query": "{ getSave(since: 0) }"})");
      });
    while (ready < attackers) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    slowest = SlowestAnswerInASecond(honest);
    isOver = true;
  }
  state.counters["slowest_ms"] = slowest;
  state.counters["attacks"] = requests.load();
}
BENCHMARK(HonestPlayerDuringManyAccounts)->Iterations(1)->Unit(benchmark::kMillisecond);

// 400 connections that never end a large request, or ask for large answers and do not read them.
void HonestPlayerDuringSlowTransfers(benchmark::State& state, bool areAnswers) {
  Engine::Log::SetConsole(false);
  double slowest = 0;
  for (auto _ : state) {
    const AttackedServer server;
    Client honest(server.Address()), attacker(server.Address());
    honest.SignUp();
    const std::string token = *attacker.SignUp()["token"].AsText(), text(400'000, 'x');
    const auto request = [&](const std::string& body, std::size_t missing) {
      return Engine::Format("POST /graphql HTTP/1.1\r\nAuthorization: Bearer {}\r\nContent-Length: {}\r\n\r\n{}", token,
                            body.size() + missing, body);
    };
    attacker.UseToken(token);
    attacker.Post("/graphql", ToText(JsonValue::Members{
                                  {"query", "mutation P($r: AWSJSON!) { putSave(records: $r) }"},
                                  {"variables", JsonValue::Members{{"r", R"({"Big": {"text": ")" + text + "\"}}"}}}}));
    std::string sent = request(text + text, 1);
    if (areAnswers) sent = request(R"({"query": "{ getSave(since: 0) }"})", 0), sent += sent + sent;
    boost::asio::io_context context;
    std::vector<boost::asio::ip::tcp::socket> slow;
    const auto port = static_cast<std::uint16_t>(std::stoi(server.Address().substr(server.Address().rfind(':') + 1)));
    for (int i = 0; i < 400; ++i) {
      slow.emplace_back(context).connect({boost::asio::ip::address_v4::loopback(), port});
      boost::system::error_code closed;
      write(slow.back(), boost::asio::buffer(sent), closed);
    }
    slowest = SlowestAnswerInASecond(honest);
  }
  state.counters["slowest_ms"] = slowest;
}
BENCHMARK_CAPTURE(HonestPlayerDuringSlowTransfers, requests, false)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(HonestPlayerDuringSlowTransfers, answers, true)->Iterations(1)->Unit(benchmark::kMillisecond);

const bool AreAttacksRegistered = [] {
  std::vector<HostileRequest> all = HostileRequests("");
  all.insert(all.begin(), {.Name = "Nothing"});
  for (const bool areAddressesNew : {false, true})
    for (const HostileRequest& request : all)
      benchmark::RegisterBenchmark(
          ((areAddressesNew ? "HonestPlayerDuringNewAddresses/" : "HonestPlayerDuring/") + request.Name).c_str(),
          HonestPlayerDuring, request.Name, areAddressesNew)
          ->Iterations(1)
          ->Unit(benchmark::kMillisecond);
  return true;
}();

}  // namespace
