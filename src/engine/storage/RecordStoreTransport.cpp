/*
 * Implements the remote storage as a second record store in a local file. Answers are delivered
 * later through the main thread or the store's own callback, and a poll in the frame loop reports
 * writes by others.
 */
#include "engine/storage/RecordStoreTransport.h"

#include "engine/frame/Loop.h"
#include "engine/frame/Time.h"
#include "engine/objects/Routine.h"

namespace Engine {

namespace {
constexpr double SecondsBetweenPolls = 1;

// Owns the answers, which still come when the transport is gone.
struct TransportAnswers : Service {
  using Service::Service;
};
}  // namespace

LocalRecordTransport::LocalRecordTransport(std::filesystem::path file, std::filesystem::path key)
    : _store(std::move(file), std::move(key)) {
  Loop::Current().In(Phase::Queue).Add(this, &LocalRecordTransport::Poll);
}

void LocalRecordTransport::Load(Action<bool, StoredRecords> done) {
  StoredRecords records;
  bool isRead = false;
  Guarded([&] {
    for (const std::string& name : _store.Names()) records[name] = _store.Load(name);
    // Set last, so a load that throws halfway does not count as read.
    isRead = true;
  });
  PostToMain([done, isRead, records = std::move(records)] { done(isRead, records); });
}

void LocalRecordTransport::Store(Collect collect, Action<bool> done) {
  // The answer is tied to a service instead of this transport, so it can outlive it.
  _store.SaveTogether(collect(), {&Loop::Of<TransportAnswers>(), [done] { done(true); }});
}

void LocalRecordTransport::Poll() {
  if (Time::Real() < _nextPoll) return;
  _nextPoll = Time::Real() + SecondsBetweenPolls;
  if (_store.HasOtherWriter()) ChangedElsewhere.Raise();
}

}  // namespace Engine
