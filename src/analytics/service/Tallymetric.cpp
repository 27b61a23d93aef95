/*
 * Runs the single analytics component, from its creation to the sending of cached events.
 * OnCreated prepares the global data and the event cache, so events can be cached before the
 * service answers. Initialize then waits for a network, fetches the configuration and installs the
 * tracker that works from the same cache. The global data is shared state: callbacks change its
 * user and advertising ids, and StampGlobalData renews its session values and event id for an
 * event.
 */
#include "analytics/service/Tallymetric.h"

#include <algorithm>

#include "analytics/service/AppUtils.h"
#include "analytics/service/SessionHelper.h"
#include "analytics/service/TallymetricLogs.h"
#include "analytics/service/TallymetricSettings.h"
#include "analytics/service/client/Client.h"
#include "analytics/service/tracker/AmazonEventTracker.h"
#include "engine/data/Bytes.h"
#include "engine/data/EnumWords.h"
#include "engine/device/DeviceFacts.h"
#include "engine/objects/Objects.h"
#include "engine/storage/Preferences.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/records/LogData.h"
#include "sdk/core/analytics/tallymetric/TallymetricManager.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/DeviceUtils.h"
#include "sdk/core/util/UserUtils.h"

using Brivanta::Tallymetric::Client::Client;

namespace {

const SaveDefinitionClass<TallymetricSave> usernameSave(SaveFieldType::Synced);

constexpr const char* USERNAME_CACHE_KEY = "TALLYMETRIC_USERNAME";  // of older builds
constexpr const char* IsPlayedWithTempUserIdPrefKey = "Tallymetric_IsPlayedWithTempUserId";
constexpr double NetworkPollInterval = 2;  // seconds
constexpr int LargestBatchSize = 499;      // a file has one event more, and the stream takes 500 at once
constexpr int ShortestSendInterval = 100;  // milliseconds

// A store name that matches no enumerator gives Unknown instead of failing.
MarketName InstallStore() {
  return Engine::EnumFromName<MarketName>(DeviceUtils::StoreName).value_or(MarketName::Unknown);
}

}  // namespace

Tallymetric& Tallymetric::Create() {
  return Engine::Object::New("Tallymetric", &Engine::Objects::Current().Root()).Add<Tallymetric>();
}

void Tallymetric::OnCreated() {
  // A second component destroys its own object and returns before it touches the shared pointer or
  // subscribes to anything, so the first keeps working.
  if (_instance) {
    TallymetricLogs::Error("Can only have one Tallymetric SDK component at a time! Destroying second instance!",
                           __func__);
    return GetObject().Destroy();
  }
  _instance = this;
  // Must exist before the advertising id is requested and the user id handlers are added, because
  // their callbacks write into it.
  _globalData = CreateGlobalData();
  RefreshAdvertisingId();
  TallymetricLogs::Init(MarketingSDK::Settings().LogLevel, Engine::Time::UnscaledNow());
  // Kept in its own member as well as in the manager, because OnConfigFetched later sets the
  // number of events in a file on it directly.
  _fileSystemEventCacher = std::make_shared<FileSystemEventCacher>(TallymetricSettings::Current().cachePassPhrase);
  _eventCacherManager = std::make_shared<EventCacherManager>(_fileSystemEventCacher);
  _adapter = std::make_unique<TallymetricAdapter>();
  UserUtils::OnUserIdChangedTempToConstant.Add(this, &Tallymetric::OnUserIdChangedTempToConstant);
  UserUtils::OnConstantUserIdChanged.Add(this, [this] { _globalData->UserId = UserUtils::UserId(); });
}

TallymetricData::GlobalData Tallymetric::CreateGlobalData() const {
  const MarketingSettings& settings = MarketingSDK::Settings();
  SessionHelper& session = SessionHelper::Current();
  // The values are positional and must follow the member order of GlobalData. Session number,
  // event id and session time are first values that StampGlobalData replaces; the advertising id
  // and server region arrive later through RefreshAdvertisingId and OnConfigFetched.
  return {UserUtils::UserId(),
          session.SessionCount(),
          Engine::RandomUuid(),
          settings.OverrideAppName(),
          Engine::DeviceFacts::ApplicationId,
          InstallStore(),
          false,
          DeviceUtils::GetDevicePlatform(),
          UserUtils::GetLocaleLanguage(),
          "",
          UserUtils::GetVendorId(),
          settings.AppVersion(),
          settings.GameType,
          "",
          static_cast<std::int64_t>(session.SessionLength()),
          TallymetricData::GlobalData::AbTests()};
}

void Tallymetric::RefreshAdvertisingId() {
  UserUtils::GetAdvertisingId({this, [this](const std::string& id, bool) { _globalData->IdfaGpsAdid = id; }});
}

void Tallymetric::Initialize(const Engine::Action<bool>& onComplete) {
  if (!_instance) return;
  switch (_instance->_initializationStatus) {
    case InitializationStatus::None: _instance->StartRoutine(_instance->InitializeAsync(onComplete)); break;
    case InitializationStatus::InProgress: TallymetricLogs::Info("Initialization in progress", __func__); break;
    case InitializationStatus::Successful:
      TallymetricLogs::Info("SDK successfully initialized", __func__);
      return onComplete(true);
    // A failed start is not tried again: the status stays Failed, and later calls are answered
    // with false at once.
    case InitializationStatus::Failed:
      TallymetricLogs::Info("SDK initialization failed", __func__);
      return onComplete(false);
  }
}

bool Tallymetric::Initialized() {
  return _instance && _instance->_initializationStatus == InitializationStatus::Successful;
}

Engine::Task<> Tallymetric::InitializeAsync(Engine::Action<bool> onComplete) {
  co_await AppUtils::CheckForInternet(NetworkPollInterval);
  // The status is still None during the wait for a network, so several calls may be waiting here.
  // The first to continue sets InProgress before its next wait, and the others stop at this test.
  if (_initializationStatus != InitializationStatus::None) co_return;  // another call has waited as well
  _initializationStatus = InitializationStatus::InProgress;
  const bool isReady = co_await Client::Initialize(MarketingSDK::Settings().TrackingEnvironment);
  _initializationStatus = isReady ? InitializationStatus::Successful : InitializationStatus::Failed;
  // The configuration is applied before the callback, so the tracker is in place when the caller
  // hears of success.
  if (isReady) OnConfigFetched();
  onComplete(isReady);
}

void Tallymetric::OnUserIdChangedTempToConstant() {
  // The exchange stores the new user id and returns the old one in a single step. The old id
  // serves as the temporary one when no TempUserId is saved.
  const std::string before = std::exchange(_globalData->UserId, UserUtils::UserId());
  const std::string& temporary = UserUtilsSave::TempUserId.empty() ? before : UserUtilsSave::TempUserId;
  // The user id has already been changed at this point; before the SDK has started, the
  // "reinstall" event alone is left out.
  if (MarketingSDK::IsStarted())
    MarketingSDK::Tallymetric().SendEvent(TallymetricData::LogData(
        "reinstall", TallymetricData::ReinstallMessageData(IsPlayedWithTempUserId(), temporary)));
}

bool Tallymetric::IsPlayedWithTempUserId() { return Engine::Preferences::GetInt(IsPlayedWithTempUserIdPrefKey) == 1; }

void Tallymetric::SetIsPlayedWithTempUserId(bool isPlayed) {
  Engine::Preferences::SetInt(IsPlayedWithTempUserIdPrefKey, isPlayed);
}

void Tallymetric::OnConfigFetched() {
  const auto& answer = *Client::AnalyticsConfig;
  // Keeps the configured size between 1 and 499: 0 becomes 1 and 1000 becomes 499.
  _fileSystemEventCacher->SetMaxEventCountInFile(std::clamp(answer.config.batchSize, 1, LargestBatchSize));
  _eventTrackerManager.SetTracker(std::make_shared<AmazonEventTracker>(
      _eventCacherManager, std::max(answer.config.batchTimeoutMs, ShortestSendInterval)));
  DeviceUtils::IPAddress = answer.requestIp;
  // Replaces the built-in 60 seconds, and applies from the next pause that is settled.
  SessionHelper::Current().SessionIdRenewalIntervalInSeconds = answer.config.sessionIdleTimeout;
  _globalData->ServerRegion = answer.bestRegion;
}

// Returns the shared object itself, so the caller must use or copy the values before the next
// event is stamped.
const TallymetricData::GlobalData& Tallymetric::StampGlobalData() {
  SessionHelper& session = SessionHelper::Current();
  // The length must be read before the session count. If a long pause ends session 4 here, the
  // event then carries 5 with a time near 0; in the other order it would carry the old number.
  _globalData->SessionTime = static_cast<std::int64_t>(session.SessionLength());  // may begin a new session
  _globalData->SessionId = session.SessionCount();
  _globalData->EventUUID = Engine::RandomUuid();
  return *_globalData;
}

void Tallymetric::CacheEvent(std::optional<Engine::JsonValue> event) {
  if (!event) return TallymetricLogs::Error("Couldn't save event because generated event is null", __func__);
  // A failure in the cache is logged and the event is lost, but the exception does not reach the
  // code that reported the event.
  try {
    _eventCacherManager->CacheEvent(std::move(*event));
  } catch (const std::exception& error) {
    TallymetricLogs::Error(error.what(), __func__);
  }
}

void Tallymetric::AddOrUpdateABTestData(const TallymetricData::ABTestData& abTestData) {
  auto& tests = *_globalData->AbTestObj;
  // A test that is already known is updated in place and keeps its key, so repeated calls do not
  // add entries.
  for (auto& [key, test] : tests)
    if (test.test_id == abTestData.test_id) return test.From(abTestData);
  // Keys are numbered from the size of the map: with two tests present the next is "ab_test_3".
  // Removing entries would break this, as a number could then be in use already.
  tests.emplace(Engine::Format("ab_test_{0}", tests.size() + 1), abTestData.Clone());
}

std::string Tallymetric::Username() {
  // The old preference is read as long as the save has no name, and is not copied into it. A name
  // given to SetUsername takes over from then on.
  return TallymetricSave::Username.empty() ? Engine::Preferences::GetText(USERNAME_CACHE_KEY)
                                           : TallymetricSave::Username;
}

void Tallymetric::SetUsername(const std::string& username) {
  TallymetricSave::Username = username;
  SaveManager::SaveClassAtFrameEnd<TallymetricSave>();
}
