/*
 * Turns an HTTP request into a reply and does the work behind it as a transaction on the records.
 * Queries and endpoints take separate paths, but both build a Call and hand it to Run, which
 * commits first and then delivers the published messages through Live. Work that needs a slow
 * result leaves by throwing SlowWork, and the request starts again from the beginning with the
 * results so far. Answers to queries with an idempotency key are kept for a while, so that a
 * repeated request gets the first answer again.
 */
#include "server/core/Backend.h"

#include <algorithm>
#include <chrono>
#include <iterator>

#include "engine/base/Log.h"
#include "server/core/Data.h"
#include "server/core/Token.h"

namespace Server {

namespace {

constexpr std::string_view BearerScheme = "Bearer ";
// With a 64-bit hash, the space and the digits take up to 21 of these, which leaves 179 for the
// client's key.
constexpr std::size_t LongestKey = 200;  // of a request, with the hash of its content

std::string PathOf(const std::string& address) {
  const std::size_t host = address.find("://");
  const std::size_t begin = host == address.npos ? 0 : address.find('/', host + 3);
  return begin == address.npos ? "/" : address.substr(begin, address.find_first_of("?#", begin) - begin);
}

// `name` is in lower case. Empty if there is no such header.
std::string_view HeaderOf(const Engine::HttpRequest& request, std::string_view name) {
  const auto isNamed = [name](const Engine::HttpHeader& header) {
    // The four iterators make names of different lengths unequal. tolower needs an unsigned char,
    // because most negative values are undefined for it.
    return std::equal(header.Name.begin(), header.Name.end(), name.begin(), name.end(),
                      [](unsigned char a, char b) { return std::tolower(a) == b; });
  };
  const auto header = std::find_if(request.Headers.begin(), request.Headers.end(), isNamed);
  return header == request.Headers.end() ? std::string_view() : header->Value;
}

std::string_view TokenOf(const Engine::HttpRequest& request) {
  const std::string_view value = HeaderOf(request, "authorization");
  return value.starts_with(BearerScheme) ? value.substr(BearerScheme.size()) : std::string_view();
}

// An empty body counts as an empty object.
Engine::JsonValue ReadBody(const Engine::HttpRequest& request) {
  Engine::JsonValue body = Engine::JsonValue::EmptyObject();
  std::string error;
  // This comes before parsing, so that a body with too many values is refused before a tree is
  // built from them.
  CheckValueCount(request.Body);
  if (!request.Body.empty() && !Engine::ParseJson(request.Body, body, error)) throw Refusal("The body: " + error);
  return body;
}

// GraphQL errors travel in the body, so even a refusal has status 200; AnswerEndpoint uses 400
// instead.
Engine::HttpAnswer ErrorAnswer(const Refusal& refusal) {
  const Engine::JsonValue::Members error{{"message", refusal.what()}, {"errorType", refusal.Type}};
  return JsonAnswer(200, Engine::JsonValue::Members{{"errors", Engine::JsonValue::List{error}}, {"data", nullptr}});
}

}  // namespace

// Live is declared before _records and so is built first: its constructor gets a Backend whose
// records do not exist yet, and must not use them.
Backend::Backend(const std::filesystem::path& folder) : Live(*this), _records(folder / "server.db") { ReadAllData(); }

Call Backend::NewCall(std::string playerId, Engine::JsonValue arguments) {
  return {_records, Engine::Time::Utc(), std::move(playerId), std::move(arguments)};
}

void Backend::Run(Call& call, const std::function<void()>& work) {
  // Carries a pause out of the transaction. Thrown inside, it would undo what the request has
  // stored.
  std::optional<SlowWork> pause;
  try {
    _records.Transact([&] {
      try {
        work();
      } catch (const SlowWork& slow) {
        // Work with a function comes from Call::Beside. It leaves as an exception, so this attempt
        // stores nothing and the next one starts afresh.
        if (slow.Run) throw;
        pause = slow;  // and what the request has stored so far stays
      }
    });
  } catch (const Engine::SqlError& error) {
    _records.Recover(error);
    throw;
  }
  // This comes before the delivery: what a paused attempt has published is dropped with its Call.
  if (pause) throw *pause;
  for (const auto& [channel, message] : call.Published()) Live.Deliver(channel, message);
}

std::optional<std::string> Backend::PlayerOf(std::string_view token) {
  return PlayerOfToken(_records, token, Engine::Time::Utc());
}

std::optional<std::string> Backend::PlayerOf(const Engine::HttpRequest& request) {
  const std::string_view token = TokenOf(request);
  return token.empty() ? std::nullopt : PlayerOf(token);
}

Reply Backend::Answer(const Engine::HttpRequest& request) {
  Request read{.Http = request, .PlayerId = PlayerOf(request), .Results = {}};
  return AnswerAtOnce(read);
}

Reply Backend::AnswerAtOnce(Request& request) {
  // A request that calls Beside twice runs three times, with 0, 1 and 2 results. A pause has no
  // function, so it adds no result and the request just runs again.
  while (true) try {
      return Answer(request);
    } catch (const SlowWork& work) {
      if (work.Run) request.Results.push_back(work.Run());
    }
}

Reply Backend::Answer(const Request& request) {
  // A steady clock does not jump when the system time is set. The log rounds to two decimals:
  // 3.14159 ms becomes 3.14.
  const auto begin = std::chrono::steady_clock::now();
  const std::string path = PathOf(request.Http.Address);
  // AnswerQuery replaces this by the operation's name, so that the log tells queries apart.
  std::string name = path;
  Reply reply;
  try {
    if (request.Http.Method == "POST" && path == "/graphql")
      reply = AnswerQuery(request, name);
    else if (const Endpoint* endpoint = Endpoint::Find(request.Http.Method, path))
      reply = NextFaults.Apply(path, request.Http, [&] { return AnswerEndpoint(*endpoint, request); });
    else
      return {{.Status = 404}};
  } catch (const std::exception& error) {
    // AnswerEndpoint and AnswerQuery answer a Refusal themselves, so this is for other errors. The
    // client learns only the status; the reason goes to the log.
    Engine::Log::Error("Server: {} failed: {}", name, error.what());
    reply = {{.Status = 500}};
  }
  // Players ask for the path /ping every two seconds.
  if (const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - begin; path != "/ping")
    Engine::Log::Info("Server: {} {} in {} ms", name, reply.Answer.Status, std::round(time.count() * 100) / 100);
  return reply;
}

bool Backend::Sync() {
  try {
    _records.Sync();
    return true;
  } catch (const Engine::SqlError& error) {
    Engine::Log::Error("Server: the changes may be lost: {}", error.what());
    return false;
  }
}

Reply Backend::AnswerEndpoint(const Endpoint& endpoint, const Request& request) {
  try {
    if (request.Http.Body.size() > endpoint.LargestBody)
      return {JsonAnswer(413, Engine::JsonValue::Members{{"message", "The request is too large"}})};
    // Endpoints get a call without a player, even if the request carries a valid token.
    Call call = NewCall({}, ReadBody(request.Http));
    // Beside hands these out in order. Without them each attempt would ask for the same work
    // again, without end.
    call.Results = request.Results;
    Reply reply;
    Run(call, [&] { reply.Answer = endpoint.Run(call, request.Http); });
    reply.Delay = call.Delay;
    return reply;
  } catch (const Refusal& refusal) {
    return {JsonAnswer(400, Engine::JsonValue::Members{{"message", refusal.what()}})};
  }
}

Reply Backend::AnswerQuery(const Request& request, std::string& operationName) {
  const std::optional<std::string>& player = request.PlayerId;
  if (!player) return {{.Status = 401}};
  _lastPlayer = *player;
  try {
    const Engine::JsonValue body = ReadBody(request.Http);
    const std::string* query = body["query"].AsText();
    if (!query) throw Refusal("The query is missing");
    const QueryField field = ReadQuery(*query, body["variables"]);
    const Operation* operation = Operation::Find(field.Name, field.Arguments);
    if (!operation) throw Refusal("There is no operation " + field.Name);
    operationName = operation->Name;
    if (request.Http.Body.size() > operation->LargestRequest) throw Refusal("The request is too large", "TooLarge");
    const std::string_view key = HeaderOf(request.Http, "idempotency-key");
    return NextFaults.Apply(operation->Name, request.Http, [&]() -> Reply {
      // Another request under the same key is no repetition.
      const std::string id =
          key.empty() ? "" : Engine::Format("{} {}", key, std::hash<std::string>()(request.Http.Body));
      if (id.size() > LongestKey) throw Refusal("The idempotency key is too long");
      // The operation does not run again, so its changes are made once. An empty id finds nothing,
      // because none is remembered.
      if (const Engine::HttpAnswer* known = FindAnswer(*player, id)) return {*known};
      Call call = NewCall(*player, field.Arguments);
      call.ClientAddress = request.Http.ClientAddress;
      call.Results = request.Results;
      Engine::JsonValue result;
      // Select is inside the transaction too: if it throws, the operation's changes are undone.
      Run(call, [&] { result = field.Select(operation->Run(call)); });
      const Engine::HttpAnswer answer =
          JsonAnswer(200, Engine::JsonValue::Members{{"data", Engine::JsonValue::Members{{field.Name, result}}}});
      // Only a finished operation gets here. A Refusal or SlowWork leaves by exception, so the
      // same key can be tried again.
      if (!id.empty()) Remember(*player, id, answer);
      return {answer};
    });
  } catch (const Refusal& refusal) {
    return {ErrorAnswer(refusal)};
  }
}

// The pointer leads into the deque and holds only until Remember drops the answer, so the caller
// copies it at once. Age is not checked here.
const Engine::HttpAnswer* Backend::FindAnswer(const std::string& playerId, const std::string& request) const {
  const auto own = _lastAnswers.find(playerId);
  if (own == _lastAnswers.end()) return nullptr;
  const auto found = std::ranges::find(own->second.All, request, &KnownAnswer::Request);
  return found == own->second.All.end() ? nullptr : &found->Answer;
}

// They are kept for as long as the network may take, however busy other players are.
void Backend::Remember(const std::string& playerId, const std::string& request, const Engine::HttpAnswer& answer) {
  constexpr double longestDelay = 30;  // seconds
  constexpr std::size_t mostAnswers = 500, mostBytesOfOne = 2 << 20, mostBytes = 128 << 20;
  // Makes small answers count too: 500 of them without a body make 250,000 bytes.
  constexpr std::size_t bytesBesideBody = 500;
  const double now = Engine::Time::Real();
  const auto forgetOldest = [this](LastAnswers& answers) {
    // This must equal what was added for the answer, or the two sums would drift away from the
    // deques. It is read before the answer is gone.
    const std::size_t size = answers.All.front().Answer.Body.size() + bytesBesideBody;
    answers.Bytes -= size;
    _answerBytes -= size;
    answers.All.pop_front();
  };
  const auto [entry, isNew] = _lastAnswers.try_emplace(playerId);
  LastAnswers& own = entry->second;
  if (isNew) own.Place = _answered.insert(_answered.end(), playerId);
  // splice moves the node without copying it, so Place stays valid and the list stays in the order
  // of the last answers.
  _answered.splice(_answered.end(), _answered, own.Place);
  own.All.push_back({request, answer, now});
  own.Bytes += answer.Body.size() + bytesBesideBody;
  _answerBytes += answer.Body.size() + bytesBesideBody;
  // A body of more than 2 MiB removes everything, its own answer included, hence the test for an
  // empty deque.
  while (!own.All.empty() &&
         (own.All.size() > mostAnswers || own.Bytes > mostBytesOfOne || now - own.All.front().Time > longestDelay))
    forgetOldest(own);

  // The player just answered is last in the list, so the loop stops there at the latest and never
  // erases `own`.
  while (_answered.front() != playerId) {
    const auto quietest = _lastAnswers.find(_answered.front());
    std::deque<KnownAnswer>& answers = quietest->second.All;
    // Players further back were answered later, so the first one with a fresh answer ends the
    // search. Above 128 MiB fresh answers go too, all those of the quietest player at once.
    if (!answers.empty() && now - answers.back().Time <= longestDelay && _answerBytes <= mostBytes) break;
    while (!answers.empty()) forgetOldest(quietest->second);
    _lastAnswers.erase(quietest);
    _answered.pop_front();
  }
}

void Backend::RunCommand(const std::string& line) {
  // "end level_race" gives "end" and "level_race". For "help" this is 4, the length, and the rest
  // is empty.
  const std::size_t space = std::min(line.find(' '), line.size());
  try {
    const auto command = DebugCommand::All().find(line.substr(0, space));
    if (command == DebugCommand::All().end()) throw std::runtime_error("there is no such command; help lists them");
    // The player is the one who last sent a query while signed in, and empty before the first.
    Call call = NewCall(_lastPlayer, {});
    Run(call, [&] { command->second->Run(*this, call, line.substr(std::min(space + 1, line.size()))); });
  } catch (const std::exception& error) {
    Engine::Log::Error("Server: {}: {}", line, error.what());
  }
}

namespace {

const DebugCommand Help("help", "help", [](Backend&, Call&, const std::string&) {
  for (const auto& [name, command] : DebugCommand::All()) Engine::Log::Info("{}", command->Syntax);
});
const DebugCommand EndEvent("end", "end EVENT", [](Backend&, Call& call, const std::string& event) {
  EndRun(call.Records, event, call.Now);
});
const DebugCommand BeginEvent("begin", "begin EVENT", [](Backend&, Call& call, const std::string& event) {
  BeginNextRun(call.Records, event, call.Now);
});
// The first space ends the operation's name and the rest is the fault, so the JSON after "says"
// may contain spaces. Endpoints go by their path instead, as Answer passes it to Apply.
const DebugCommand AddFault("answer", "answer OPERATION 503|1045|late SECONDS|twice|cut|lost|says JSON",
                            [](Backend& backend, Call&, const std::string& text) {
                              const std::size_t space = std::min(text.find(' '), text.size() - 1);
                              backend.NextFaults.Add(text.substr(0, space), text.substr(space + 1));
                            });
const DebugCommand Drop("drop", "drop", [](Backend& backend, Call&, const std::string&) { backend.Live.CloseAll(); });

}  // namespace

}  // namespace Server
