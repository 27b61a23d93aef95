/*
 * Runs a loop that asks the cache for batches, sends them one after the other and reports each
 * outcome back to the cache. The constructor starts the loop, and it goes on until the shared flag
 * turns false, which both StopTracking and the destructor bring about. The coroutines hold shared
 * pointers of their own, so the loop can outlive the tracker by a round.
 */
#include "analytics/service/tracker/AmazonEventTracker.h"

#include "analytics/service/TallymetricLogs.h"
#include "analytics/service/client/Client.h"
#include "engine/objects/BesideFrames.h"

using Brivanta::Tallymetric::Client::Client;
using Brivanta::Tallymetric::Client::Events;

namespace {

constexpr const char* TAG = "AmazonEventTracker";

struct SendResult {
  bool IsSuccess = false;
  IEventCacher::FailedEvents Failed;
};

Engine::Task<> SendAndDeleteFile(std::shared_ptr<EventCacherManager> cache, IEventCacher::Batch data) {
  std::optional<SendResult> result;
  if (data->Events.empty()) {
    TallymetricLogs::Info("Sending events failed", TAG);
    result.emplace();
  } else {
    TallymetricLogs::Debug("Sending events", TAG);
    try {
      co_await Client::SendBatchedEvents(data->Events, [&](bool isSuccess, const Events::FailedIndexes& indexes) {
        result = {isSuccess, {}};
        if (isSuccess) return;
        result->Failed.emplace();
        // Turns the failed indexes back into events: indexes 0 and 2 put the first and the third
        // event of the batch into Failed. After a success Failed stays empty.
        for (const int index : indexes) result->Failed->push_back(data->Events[index]);
      });
    } catch (const std::exception&) {
      TallymetricLogs::Warning("Error when sending events", TAG);
      // The exception does not tell which events got through, so the whole batch is reported as
      // failed.
      result = {false, data->Events};
    }
  }
  // Still empty if the client returned without calling back; the cache is then told nothing about
  // this batch.
  if (result)
    co_await Engine::BesideFrames(
        [cache, data, result] { cache->OnTrackResult(result->IsSuccess, data, result->Failed); });
}

Engine::Task<> RetrieveAndSendEvents(std::shared_ptr<EventCacherManager> cache) {
  TallymetricLogs::Debug("Retrieve events", TAG);
  try {
    const std::vector<IEventCacher::Batch> batches =
        co_await Engine::BesideFrames([cache] { return cache->GetEvents(); });
    for (const IEventCacher::Batch& batch : batches) co_await SendAndDeleteFile(cache, batch);
  } catch (const std::exception&) {
    TallymetricLogs::Warning("Error when retrieving events", TAG);
  }
}

Engine::Task<> SendUntilStopped(std::shared_ptr<EventCacherManager> cache, std::shared_ptr<bool> flushing,
                                int waitMilliseconds) {
  // Read once per round, so after a stop the current round and its wait still run to their end.
  while (*flushing) {
    co_await RetrieveAndSendEvents(cache);
    co_await Engine::RealSeconds(waitMilliseconds / 1000.0);
  }
}

}  // namespace

AmazonEventTracker::AmazonEventTracker(std::shared_ptr<EventCacherManager> eventCacherManager, int senderWaitIntervalMS)
    : _senderWaitIntervalMS(senderWaitIntervalMS) {
  // Has to come before FlushEvents, which copies the pointer into the loop.
  SetEventCacher(std::move(eventCacherManager));
  AmazonEventTracker::FlushEvents();
}

AmazonEventTracker::~AmazonEventTracker() { *_flushing = false; }

void AmazonEventTracker::StopTracking() { *_flushing = false; }

void AmazonEventTracker::FlushEvents() {
  Engine::RunTask(SendUntilStopped(_eventCacherManager, _flushing, _senderWaitIntervalMS));
}
