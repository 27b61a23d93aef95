#include "sdk/backend/CloudRecords.h"

#include "engine/data/Record.h"
#include "engine/device/Application.h"
#include "engine/frame/Time.h"
#include "engine/input/Touches.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/UserUtils.h"

using Engine::Action;
using Engine::StoredRecords;

struct CloudRecords::CloudSave {
  std::int64_t revision = 0;
  StoredRecords records;
  BOOST_DESCRIBE_CLASS(CloudSave, (), (revision, records), (), ())
};

namespace {

constexpr int CloudTimeout = 8;  // seconds
constexpr double SecondsUntilLoadFails = 12, SecondsBetweenStores = 3, SecondsBetweenChecks = 30;
constexpr int OutdatedStatus = 1409;  // another device has stored something that this one has not loaded yet
constexpr const char* GetSaveQuery = "query GetSave($since: Int!) { getSave(since: $since) }";
constexpr const char* PutSaveQuery =
    "mutation PutSave($records: AWSJSON!, $after: Int) { putSave(records: $records, after: $after) }";

// The newest revision that this device has seen, by player.
struct CloudRevisions {
  static inline std::map<std::string, std::int64_t> Newest;
  BOOST_DESCRIBE_CLASS(CloudRevisions, (), (Newest), (), ())
};
const SaveDefinitionClass<CloudRevisions> revisionsSaved;

std::int64_t& NewestRevision() { return CloudRevisions::Newest[UserUtils::ConstantUserId()]; }

struct CloudStored {
  int statusCode = -1;
  std::int64_t revision = 0;
  BOOST_DESCRIBE_CLASS(CloudStored, (), (statusCode, revision), (), ())
};

}  // namespace

CloudRecords::CloudRecords() : _nextCheck(Engine::Time::Real() + SecondsBetweenChecks) {
  Engine::Loop::Current().In(Engine::Phase::FrameEnd).Add(this, &CloudRecords::Poll);
  Engine::Application& application = Engine::Application::Current();
  const auto onReturn = [this] {
    _nextCheck = 0;
    _isUsed = true;
  };
  application.FocusChanged.Add(this, [onReturn](bool hasFocus) {
    if (hasFocus) onReturn();
  });
  application.PauseChanged.Add(this, [onReturn](bool isPaused) {
    if (!isPaused) onReturn();
  });
}

void CloudRecords::Request(std::int64_t since, const Action<bool, CloudSave>& done) {
  MarketingSDK::BackendServiceManager().SendQueryForJson<CloudSave>("getSave", GetSaveQuery, done, {{"since", since}},
                                                                    {.Timeout = CloudTimeout});
}

// The stores open before the player has signed in, so the first attempts may fail.
void CloudRecords::Load(Action<bool, StoredRecords> done) {
  Engine::RunTask([this, self = Engine::Ref<CloudRecords>(this), done]() -> Engine::Task<> {
    const double giveUp = Engine::Time::Real() + SecondsUntilLoadFails;
    while (self && Engine::Time::Real() < giveUp) {
      co_await Engine::Until([&] { return !self || !_isStoring; });
      if (!self) co_return;
      std::optional<bool> isRead;
      CloudSave save;
      ++_loads;
      Request(0, {this, [&](bool isSuccess, const CloudSave& answer) {
                    isRead = isSuccess;
                    save = answer;
                  }});
      co_await Engine::Until([&] { return isRead.has_value() || !self; });
      if (!self) co_return;
      --_loads;
      if (*isRead) {
        Know(save.revision);
        done(true, save.records);
        co_return;
      }
      co_await Engine::RealSeconds(1);
    }
    if (!self) co_return;
    _revision = -1;  // the next check finds news in any case
    done(false, {});
  });
}

void CloudRecords::Store(Collect collect, Action<bool> done) {
  _collect = std::move(collect);
  _onStored = std::move(done);
}

void CloudRecords::EndStore(bool isStored) {
  _collect = {};
  std::exchange(_onStored, {})(isStored);
}

void CloudRecords::Poll() {
  const double now = Engine::Time::Real();
  // The last frame before the game goes to the background is the last chance to send something.
  const bool isLeaving = !Engine::Application::Current().HasFocus() || Engine::Application::Current().IsPaused();
  // Another device must not load a balance whose changes the backend does not know yet.
  const bool isComplete = !MarketingSDK::BackendServiceManager().HasUnsentChanges();
  const bool isFree = !_isStoring && _loads == 0;
  if (_collect && isFree && isComplete && (now >= _nextStore || (isLeaving && !_hasFailed))) SendStored();
  // Only a device in use looks for changes. The start of the game scene changes some saves, so two open games would
  // make each other load it again and again.
  _isUsed |= !Engine::Touches::Current().All().empty();
  if (!_isChecking && _isUsed && now >= _nextCheck) CheckForChanges();
}

bool CloudRecords::MayHaveChanged() const { return _isChecking || (_isUsed && Engine::Time::Real() >= _nextCheck); }

void CloudRecords::SendStored() {
  const StoredRecords records = _collect();
  if (records.empty()) return EndStore(true);
  _isStoring = true;
  const auto onStored = [this, before = NewestRevision()](bool isRead, const CloudStored& result) {
    _isStoring = false;
    const bool isOutdated = isRead && result.statusCode == OutdatedStatus;
    _hasFailed = !isOutdated && (!isRead || result.statusCode != 0);
    _nextStore = Engine::Time::Real() + (_hasFailed ? _pause.Next() : SecondsBetweenStores);
    if (_hasFailed) return;  // repeated after the pause, with what was changed since then
    _pause.Reset();
    if (result.revision == before + 1) Know(result.revision);  // else the next check finds another device's changes
    EndStore(!isOutdated);
  };
  MarketingSDK::BackendServiceManager().SendQueryForJson<CloudStored>(
      "putSave", PutSaveQuery, {this, onStored}, {{"records", Engine::WriteJson(records)}, {"after", NewestRevision()}},
      {.Timeout = CloudTimeout});
}

void CloudRecords::Know(std::int64_t revision) {
  _revision = revision;
  if (revision <= NewestRevision()) return;
  NewestRevision() = revision;
  SaveManager::SaveClassAtFrameEnd<CloudRevisions>();
}

void CloudRecords::CheckForChanges() {
  _isChecking = true;
  _isUsed = false;
  Request(_revision, {this, [this](bool isRead, const CloudSave& save) {
                        _isChecking = false;
                        _nextCheck = Engine::Time::Real() + SecondsBetweenChecks;
                        if (isRead && save.revision != _revision && !_isStoring) ChangedElsewhere.Raise();
                      }});
}
