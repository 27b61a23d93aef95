#include "sdk/backend/CloudRecords.h"

#include "engine/data/Record.h"
#include "engine/device/Application.h"
#include "engine/frame/Time.h"
#include "sdk/core/MarketingSDK.h"

using Engine::Action;
using Engine::StoredRecords;

struct CloudRecords::CloudSave {
  std::int64_t revision = 0;
  StoredRecords records;
  BOOST_DESCRIBE_CLASS(CloudSave, (), (revision, records), (), ())
};

namespace {

constexpr int CloudTimeout = 8;                // seconds
constexpr double SecondsUntilLoadFails = 12, SecondsBetweenStores = 3, SecondsBetweenChecks = 30;
constexpr const char* GetSaveQuery = "query GetSave($since: Int!) { getSave(since: $since) }";
constexpr const char* PutSaveQuery = "mutation PutSave($records: AWSJSON!) { putSave(records: $records) }";

struct CloudStored {
  int statusCode = -1;
  BOOST_DESCRIBE_CLASS(CloudStored, (), (statusCode), (), ())
};

// Merges members into the known records. Returns whether one of them is new or different.
bool MergeRecords(StoredRecords& known, const StoredRecords& changes) {
  bool isDifferent = false;
  for (const auto& [record, members] : changes)
    for (const auto& [member, text] : members) {
      std::string& before = known[record][member];
      isDifferent |= before != text;
      before = text;
    }
  return isDifferent;
}

}  // namespace

CloudRecords::CloudRecords() : _nextCheck(Engine::Time::Real() + SecondsBetweenChecks) {
  Engine::Loop::Current().In(Engine::Phase::Queue).Add(this, &CloudRecords::Poll);
  Engine::Application::Current().FocusChanged.Add(this, [this](bool hasFocus) {
    if (hasFocus) _nextCheck = 0;
  });
}

void CloudRecords::Request(std::int64_t since, const Action<bool, CloudSave>& done) {
  MarketingSDK::BackendServiceManager().SendQueryForJson<CloudSave>("getSave", GetSaveQuery, done, {{"since", since}},
                                                                    false, CloudTimeout, false);
}

// The stores open before the player has signed in, so the first attempts may fail.
void CloudRecords::Load(Action<bool, StoredRecords> done) {
  Engine::RunTask([this, self = Engine::Ref<CloudRecords>(this), done]() -> Engine::Task<> {
    const double giveUp = Engine::Time::Real() + SecondsUntilLoadFails;
    while (self && Engine::Time::Real() < giveUp) {
      std::optional<bool> isRead;
      CloudSave save;
      Request(0, {this, [&](bool isSuccess, const CloudSave& answer) {
                    isRead = isSuccess;
                    save = answer;
                  }});
      co_await Engine::Until([&] { return isRead.has_value() || !self; });
      if (!self) co_return;
      if (*isRead) {
        MergeRecords(_remote, save.records);
        _revision = save.revision;
        done(true, save.records);
        co_return;
      }
      co_await Engine::RealSeconds(1);
    }
    if (self) done(false, {});
  });
}

void CloudRecords::Store(std::string record, Engine::StoredRecord members, Action<bool> done) {
  MergeRecords(_waiting, {{std::move(record), std::move(members)}});
  _callbacks.Add(std::move(done));
}

void CloudRecords::Poll() {
  const double now = Engine::Time::Real();
  if (!_waiting.empty() && !_isStoring && now >= _nextStore) SendStored();
  if (!_isChecking && now >= _nextCheck) CheckForChanges();
}

void CloudRecords::SendStored() {
  _isStoring = true;
  ++_stores;
  const StoredRecords records = std::exchange(_waiting, {});
  const Engine::Event<bool> callbacks = std::exchange(_callbacks, {});
  const auto onStored = [this, records, callbacks](bool isRead, const CloudStored& result) {
    _isStoring = false;
    const bool isStored = isRead && result.statusCode == 0;
    if (isStored) {
      MergeRecords(_remote, records);
      _pause.Reset();
    }
    _nextStore = Engine::Time::Real() + (isStored ? SecondsBetweenStores : _pause.Next());
    callbacks.Raise(isStored);
  };
  MarketingSDK::BackendServiceManager().SendQueryForJson<CloudStored>("putSave", PutSaveQuery, {this, onStored},
                                                                      {{"records", Engine::WriteJson(records)}}, false,
                                                                      CloudTimeout, false);
}

void CloudRecords::CheckForChanges() {
  _isChecking = true;
  Request(_revision, {this, [this, stores = _stores](bool isRead, const CloudSave& save) {
                        _isChecking = false;
                        _nextCheck = Engine::Time::Real() + SecondsBetweenChecks;
                        // An answer from before a store of this device would look like a change by another one.
                        if (!isRead || stores != _stores || _isStoring) return;
                        _revision = save.revision;
                        if (MergeRecords(_remote, save.records)) ChangedElsewhere.Raise();
                      }});
}
