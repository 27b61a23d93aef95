#include "analytics/service/client/Events.h"

#include <numeric>

#include "analytics/service/TallymetricLogs.h"
#include "analytics/service/client/StreamClient.h"
#include "engine/data/Bytes.h"

namespace Brivanta::Tallymetric::Client {

namespace {

using Engine::JsonValue;
constexpr const char* EventsTag = "Events";

std::shared_ptr<StreamClient> streamClient;

JsonValue::Members MakeRecord(const JsonValue& event) {
  const std::string text = ToText(event);
  TallymetricLogs::Debug("Putting event : " + text, EventsTag);
  const std::string* id = event["event_uuid"].AsText();
  return {{"Data", Engine::ToBase64(text)}, {"PartitionKey", id ? *id : Engine::RandomUuid()}};
}

bool IsAccepted(const JsonValue& result) {
  const std::string* shard = result["ShardId"].AsText();
  return shard && !shard->empty();
}

}  // namespace

void Events::Initialize(const Region& region) { streamClient = std::make_shared<StreamClient>(region); }

Engine::Task<Events::FailedIndexes> Events::SendBatchedEvents(std::vector<JsonValue> events) {
  const std::shared_ptr<StreamClient> client = streamClient;
  TallymetricLogs::Debug("Put Records Called", EventsTag);
  JsonValue records = JsonValue::EmptyList();
  for (const JsonValue& event : events) records.Append(MakeRecord(event));
  FailedIndexes failed(events.size());
  std::iota(failed.begin(), failed.end(), 0);
  TallymetricLogs::Debug("Record Formatted", "PutRecords");
  try {
    const JsonValue answer = co_await client->Call(
        "PutRecords", JsonValue::Members{{"StreamName", client->Where().streamName}, {"Records", records}});
    const JsonValue::List& results = answer["Records"].Items();
    const std::int64_t* failedCount = answer["FailedRecordCount"].AsWhole();
    if (!failedCount || results.size() != events.size()) throw std::runtime_error("the answer is incomplete");
    if (*failedCount < 1) {
      TallymetricLogs::Info(Engine::Format("All Records Successfully Sent : {0}", results.size()), EventsTag);
      co_return FailedIndexes();
    }
    std::erase_if(failed, [&results](int index) { return IsAccepted(results[index]); });
    TallymetricLogs::Info(Engine::Format("Failed Records: {0} \nSuccessful Records Sent : {1}", *failedCount,
                                         static_cast<std::int64_t>(results.size()) - *failedCount),
                          EventsTag);
  } catch (const std::exception& error) {
    TallymetricLogs::Warning(Engine::Format("Failed Records Sent : {0}", error.what()), "PutRecords");
  }
  co_return failed;
}

Engine::Task<bool> Events::SendEvent(JsonValue event) {
  const std::shared_ptr<StreamClient> client = streamClient;
  TallymetricLogs::Debug("Put Record Called", EventsTag);
  JsonValue record = MakeRecord(event);
  record.Set("StreamName", client->Where().streamName);
  bool isAccepted = false;
  try {
    isAccepted = IsAccepted(co_await client->Call("PutRecord", record));
    TallymetricLogs::Debug(isAccepted ? "Record Successfully Sent" : "Failed Record", EventsTag);
  } catch (const std::exception& error) {
    TallymetricLogs::Warning(Engine::Format("Failed Record Sent : {0}", error.what()), "PutRecord");
  }
  co_return isAccepted;
}

}  // namespace Brivanta::Tallymetric::Client
