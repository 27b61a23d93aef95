// Answers in place of the services that take the game's analytics events: their configuration, the credentials and the
// event stream. It keeps the last events for the debug panel, and nothing leaves the machine.
#include <strings.h>

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/data/Bytes.h"
#include "engine/data/Record.h"
#include "engine/net/NetAddress.h"
#include "server/core/Operation.h"

namespace Server {

namespace {

using Engine::JsonValue;

// The number of an event modulo this is its key, so event 1234 is stored under 234, where event
// 234 was.
constexpr std::int64_t KeptEventCount = 1000;
constexpr std::size_t LargestBatch = 500;
constexpr std::size_t LargestEvent = 16 << 10;  // bytes; the game's have one or two KB
constexpr auto CredentialsLifetime = std::chrono::hours(1);

// The state of the event stream.
struct EventStream {
  static constexpr auto Table = "analytics_stream";
  std::int64_t Received = 0;
  int Refuse = 0;  // so many of the next events are refused
  BOOST_DESCRIBE_CLASS(EventStream, (), (Received, Refuse), (), ())
};

// Number is stored with the text because the keys are reused and do not tell the order.
struct ReceivedEvent {
  static constexpr auto Table = "analytics_events";
  std::int64_t Number = 0;
  std::string Text;
  BOOST_DESCRIBE_CLASS(ReceivedEvent, (), (Number, Text), (), ())
};

// Takes the part after the first dot of the target header, so "Service.PutRecord" gives
// "PutRecord". Without a dot, npos + 1 wraps to 0 and the whole value is returned. Header names
// are compared without regard to case, as HTTP requires.
std::string OperationOf(const Engine::HttpRequest& request) {
  for (const Engine::HttpHeader& header : request.Headers)
    if (strcasecmp(header.Name.c_str(), "X-Amz-Target") == 0) return header.Value.substr(header.Value.find('.') + 1);
  return {};
}

const Endpoint Config("GET", "/analytics/config", [](Call&, const Engine::HttpRequest& request) {
  // The region names the address that this request was sent to, so that the client is pointed back
  // to the same server. An address that cannot be parsed gives a default one.
  const Engine::NetAddress address = Engine::NetAddress::Of(request.Address).value_or(Engine::NetAddress());
  const JsonValue::Members region{
      {"cloudPing", address.HostAndPort()}, {"region", "local"}, {"poolId", "local"}, {"streamName", "events"}};
  const std::string& client = request.ClientAddress;  // empty for the game that has this server inside
  return JsonAnswer(
      200,
      JsonValue::Members{
          {"status", "ok"},
          {"defaultRegion", "local"},
          {"regions", JsonValue::List{region}},
          {"requestIp", client.empty() ? "127.0.0.1" : client},
          {"config", JsonValue::Members{{"sessionIdleTimeout", 60}, {"batchSize", 10}, {"batchTimeoutMs", 2000}}}});
});

const Endpoint Identity("POST", "/analytics/identity", [](Call& call, const Engine::HttpRequest& request) {
  if (OperationOf(request) == "GetId") return JsonAnswer(200, JsonValue::Members{{"IdentityId", "local:player"}});
  if (OperationOf(request) != "GetCredentialsForIdentity") throw Refusal("There is no such operation");
  // Expiration is sent as a count of whole seconds, so the fraction is cut off: a call at 100.7 s
  // gets 3700.
  const auto end = std::chrono::floor<std::chrono::seconds>(call.Now + CredentialsLifetime);
  return JsonAnswer(
      200, JsonValue::Members{
               {"IdentityId", call.Argument<std::string>("IdentityId")},
               {"Credentials", JsonValue::Members{{"AccessKeyId", "local"},
                                                  {"SecretKey", "local"},
                                                  {"SessionToken", "local"},
                                                  {"Expiration", std::int64_t(end.time_since_epoch().count())}}}});
});

// Keeps the event, unless it is refused or no JSON object.
JsonValue::Members Take(Call& call, EventStream& stream, const JsonValue& record) {
  // A record whose Data is missing or no text gives null here and counts as unreadable.
  const std::string* data = record["Data"].AsText();
  const std::optional<std::string> text = data ? Engine::FromBase64(*data) : std::nullopt;
  JsonValue event;
  std::string error;
  // The order matters: the text is dereferenced only if the decoding worked, and parsed only if it
  // is within the size limit.
  const bool isReadable = text && text->size() <= LargestEvent && ParseJson(*text, event, error) && event.IsObject() &&
                          record["PartitionKey"].IsText();
  if (!isReadable || stream.Refuse > 0) {
    // An unreadable event uses up one of the refusals too. The lower bound keeps the count at 0
    // when an event is unreadable and none are left to refuse.
    stream.Refuse = std::max(stream.Refuse - 1, 0);
    return {{"ErrorCode", "InternalFailure"}, {"ErrorMessage", isReadable ? "Refused for a test" : "Unreadable"}};
  }
  // Numbers are given out only here, after the checks, so refused events leave no gaps in the
  // sequence.
  const std::int64_t number = stream.Received++;
  // The key of a new event is that of the oldest one, which it replaces.
  call.Records.Put(std::to_string(number % KeptEventCount), ReceivedEvent{number, *text});
  return {{"ShardId", "shardId-000000000000"}, {"SequenceNumber", std::to_string(number)}};
}

// A file of the game has 11 events of one or two KB.
constexpr std::size_t LargestUpload = 256 << 10;

const Endpoint Stream("POST", "/analytics/stream", LargestUpload, [](Call& call, const Engine::HttpRequest& request) {
  // The state is read once, changed by Take through the reference and written once at the end. A
  // Refusal thrown on the way skips that write.
  auto stream = call.Records.Get<EventStream>("state");
  JsonValue answer;
  int status = 200;
  if (OperationOf(request) == "PutRecord") {
    answer = Take(call, stream, call.Arguments);
    // A single record reports its failure by the status. A batch keeps 200 and reports failures by
    // FailedRecordCount and by an ErrorCode in the result of each failed record.
    if (answer.Find("ErrorCode")) status = 400;
  } else if (OperationOf(request) == "PutRecords") {
    const JsonValue::List& records = call.Arguments["Records"].Items();
    if (records.empty() || records.size() > LargestBatch) throw Refusal("A request has 1 to 500 records");
    JsonValue results = JsonValue::EmptyList();
    int failed = 0;
    for (const JsonValue& record : records) {
      // One result is added for each record, in the same order, so the sender can match them by
      // position.
      results.Append(Take(call, stream, record));
      failed += results.Items().back().Find("ErrorCode") != nullptr;
    }
    answer = JsonValue::Members{{"FailedRecordCount", failed}, {"Records", results}};
  } else {
    throw Refusal("There is no such operation");
  }
  // Written after failures as well, because a refusal has lowered Refuse.
  call.Records.Put("state", stream);
  return JsonAnswer(status, answer);
});

// Oldest first.
std::vector<ReceivedEvent> LastEvents(Call& call, std::size_t count) {
  std::vector<ReceivedEvent> events;
  for (auto& [key, event] : call.Records.List<ReceivedEvent>()) events.push_back(std::move(event));
  // The keys are numbers as text and start again from 0, so only Number gives the order of
  // arrival.
  std::sort(events.begin(), events.end(), [](const auto& a, const auto& b) { return a.Number < b.Number; });
  // Drops from the front what exceeds the count: of 50 events with a count of 20, the first 30 go.
  // The minimum keeps the iterator in range when there are fewer events than asked for.
  events.erase(events.begin(), events.end() - static_cast<std::ptrdiff_t>(std::min(count, events.size())));
  return events;
}

// For the debug panel of the game that has this server inside. The events of others are nobody's business.
const Endpoint PanelEvents("GET", "/analytics/events", [](Call& call, const Engine::HttpRequest& request) {
  constexpr std::size_t panelRows = 20;
  if (!request.ClientAddress.empty()) throw Refusal("Only the game itself may read the events");
  JsonValue newestFirst = JsonValue::EmptyList();
  const std::vector<ReceivedEvent> events = LastEvents(call, panelRows);
  // LastEvents gives the oldest first, so the list is walked backwards.
  for (auto event = events.rbegin(); event != events.rend(); ++event) {
    JsonValue parsed;
    // The events are stored as text and parsed again here, so that the panel gets JSON objects and
    // not strings.
    if (std::string error; ParseJson(event->Text, parsed, error)) newestFirst.Append(std::move(parsed));
  }
  return JsonAnswer(200, JsonValue::Members{{"events", std::move(newestFirst)}});
});

const DebugCommand ListEvents("events", "events [COUNT]", [](Backend&, Call& call, const std::string& text) {
  // Shows 10 events if the text gives no number. A negative count becomes 0 before the cast, which
  // would otherwise turn it into a huge unsigned one.
  for (const ReceivedEvent& event :
       LastEvents(call, static_cast<std::size_t>(std::max(Engine::ParseNumber(text).value_or(10), 0))))
    Engine::Log::Info("Event {}: {}", event.Number, event.Text);
});

const DebugCommand RefuseEvents("refuse-events", "refuse-events COUNT",
                                [](Backend&, Call& call, const std::string& text) {
                                  auto stream = call.Records.Get<EventStream>("state");
                                  // Replaces what is left of an earlier count: 3 makes the next
                                  // three events fail, 0 ends the refusals, and text without a
                                  // number means 1.
                                  stream.Refuse = Engine::ParseNumber(text).value_or(1);
                                  call.Records.Put("state", stream);
                                });

}  // namespace

}  // namespace Server
