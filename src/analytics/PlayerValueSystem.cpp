#include "analytics/PlayerValueSystem.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/assets/Resources.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/AnalyticsManager.h"
#include "sdk/core/analytics/AppTrackingManager.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"

ENGINE_COMPONENT(PlayerValueSystem);

namespace {

using Save = PlayerValueSystemSaveData;
const SaveDefinitionClass<Save> saved;

constexpr float EarlyPlayTime = 30 * 60;  // seconds

struct Return {
  int Day;
  const char* Event;
  bool& IsSent;
};
const Return Returns[] = {{1, "RetainedPlayerD1", Save::RetainedPlayerD1Sent},
                          {3, "RetainedPlayerD3", Save::RetainedPlayerD3Sent},
                          {7, "RetainedPlayerD7", Save::RetainedPlayerD7Sent},
                          {30, "RetainedPlayerD30", Save::RetainedPlayerD30Sent}};

auto TimeSinceFirstOpen() { return TimeManager::GetUtcTime() - Save::FirstOpenDate; }
int DaysSinceFirstOpen() {
  return static_cast<int>(std::chrono::duration_cast<std::chrono::days>(TimeSinceFirstOpen()).count());
}

// The flag is saved first, so that a crash cannot make the event count twice.
void SendOnce(std::string event, bool& isSent) {
  if (std::exchange(isSent, true)) return;
  SaveManager::SaveClass<Save>();
  MarketingSDK::Analytics().LogGenericEvent(event);
  event[0] = static_cast<char>(event[0] - 'A' + 'a');
  TallymetricEventHelper::SendUserTagEvent(event);
  MarketingSDK::AppTracking().TrackEvent(event, AppTrackingManager::Params{{"af_quantity", "1"}});
}

void SendEarlyPlay() {
  if (Save::D0PlayTime >= EarlyPlayTime) SendOnce("EarlyPlayerD0PT30", Save::EarlyPlayerD0PT30Sent);
}

}  // namespace

void PlayerValueSystem::OnCreated() {
  if (Save::FirstOpenDate == DateTime()) {
    Save::FirstOpenDate = TimeManager::GetUtcTime();
    SaveManager::SaveClassAtFrameEnd<Save>();
  }
  _currentDay = DaysSinceFirstOpen();
  MarketingSDK::OnApplicationPreFocus.Add(this, &PlayerValueSystem::OnApplicationPreFocus);
  MarketingSDK::RemoteConfig().ListenToLoadingCompleted({this, &PlayerValueSystem::OnRemoteConfigLoaded});
}

void PlayerValueSystem::OnRemoteConfigLoaded() {
  SendEarlyPlay();
  SendReturn();
  if (_currentDay != 0 || _playTimer) return;
  constexpr float Endless = 1U << 31;
  _playTimer = std::make_unique<CoroutineTimer>(
      *this, Ref<float>([] { return Save::D0PlayTime; }, [](float time) { Save::D0PlayTime = time; }), Endless);
  _playTimer->OnUpdate(&SendEarlyPlay).Start();
}

void PlayerValueSystem::OnApplicationPreFocus(bool isFocused) {
  if (!isFocused) {
    CheckAndSendSkanPlayerValueEvent();
  } else if (const int day = DaysSinceFirstOpen(); day != _currentDay) {
    _currentDay = day;
    _playTimer.reset();
    SendReturn();
  }
}

// Only a return on the very day counts.
void PlayerValueSystem::SendReturn() const {
  for (const Return& each : Returns)
    if (each.Day == _currentDay) SendOnce(each.Event, each.IsSent);
}

void PlayerValueSystem::CheckAndSendSkanPlayerValueEvent() {
  if (!Save::ShouldCheckSKANPlayerValue || !SkanPlayerValueCalculation) return;
  if (TimeSinceFirstOpen() > std::chrono::hours(24)) {
    Save::ShouldCheckSKANPlayerValue = false;
    SaveManager::SaveClass<Save>();
    return;
  }
  const auto config = Engine::Resources::Load<PlayerValueSKANConfig>("PlayerValueSKANConfig");
  if (!config || !(config->skanEventScoreThreshold > 0)) return;
  const int due = static_cast<int>(SkanPlayerValueCalculation() / config->skanEventScoreThreshold);
  const int count = due - Save::SentPlayerScoreEventCount;
  if (count <= 0) return;
  Save::SentPlayerScoreEventCount = due;
  SaveManager::SaveClass<Save>();
  for (int i = 0; i < count; ++i) MarketingSDK::AppTracking().TrackEvent(config->skanEventName);
}
