/*
 * Follows a new player from the first open and reports early play and later returns. OnCreated
 * settles the first open date, derives the day from it, builds the milestones and then hooks up
 * the callbacks that use them. When the remote config has loaded, reached milestones are sent and
 * the play timer starts on day 0; focus changes refresh the day and check the score events. The
 * static fields of the save struct hold the progress that these steps share.
 */
#include "analytics/PlayerValueSystem.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/assets/Resources.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/AppTrackingManager.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/services/AdManager.h"
#include "sdk/core/util/TimeManager.h"

ENGINE_COMPONENT(PlayerValueSystem);

namespace {

using Save = PlayerValueSystemSaveData;
const SaveDefinitionClass<Save> saved;

auto TimeSinceFirstOpen() { return TimeManager::GetUtcTime() - Save::FirstOpenDate; }

}  // namespace

int PlayerValueSystem::DaysSinceFirstOpen() {
  // Days are full 24-hour spans since the first open, not calendar dates, and the cast drops the
  // rest: 47 hours give 1.
  return static_cast<int>(std::chrono::duration_cast<std::chrono::days>(TimeSinceFirstOpen()).count());
}

void PlayerValueSystem::OnCreated() {
  if (Save::FirstOpenDate == DateTime() || TimeSinceFirstOpen().count() < 0) {  // the clock may have been ahead
    Save::FirstOpenDate = TimeManager::GetUtcTime();
    SaveManager::SaveClassAtFrameEnd<Save>();
  }
  // Must come after the date check above and before the list, whose return milestones are built
  // with _currentDay.
  _currentDay = DaysSinceFirstOpen();
  CreatePlayerValueDataList();
  MarketingSDK::OnApplicationPreFocus.Add(this, &PlayerValueSystem::OnApplicationPreFocus);
  MarketingSDK::RemoteConfig().ListenToLoadingCompleted({this, &PlayerValueSystem::OnRemoteConfigLoaded});
  MarketingSDK::Ads().OnInitializeFinished.Add(this, &PlayerValueSystem::SetMediationTags);
}

void PlayerValueSystem::CreatePlayerValueDataList() {
  constexpr float EarlyPlayTime = 30 * 60;  // seconds
  _earlyPlay = std::make_unique<D0PlayerValueData>("EarlyPlayerD0PT30", "EarlyPlayerD0PT30",
                                                   Save::EarlyPlayerD0PT30Sent, Save::D0PlayTime, EarlyPlayTime);
  const auto add = [this](const char* key, bool& isSent, int day) {
    _returns.push_back(std::make_unique<RetainedPlayerValueData>(key, "LastActiveDay", isSent, _currentDay, day));
  };
  add("RetainedPlayerD1", Save::RetainedPlayerD1Sent, 1);
  add("RetainedPlayerD3", Save::RetainedPlayerD3Sent, 3);
  add("RetainedPlayerD7", Save::RetainedPlayerD7Sent, 7);
  add("RetainedPlayerD30", Save::RetainedPlayerD30Sent, 30);
  for (PlayerValueDataBase* each : Milestones()) each->OnTargetReached.Add(this, &PlayerValueSystem::SetMediationTags);
}

std::vector<PlayerValueDataBase*> PlayerValueSystem::Milestones() const {
  std::vector<PlayerValueDataBase*> all{_earlyPlay.get()};
  for (const auto& each : _returns) all.push_back(each.get());
  return all;
}

void PlayerValueSystem::OnRemoteConfigLoaded() {
  for (PlayerValueDataBase* each : Milestones())
    if (each->IsTargetReached()) each->SendAnalytics();
  if (_currentDay == 0) StartDOSessionLenghtTimer();
  SetMediationTags();
}

void PlayerValueSystem::StartDOSessionLenghtTimer() {
  if (_playTimer) return;
  // 2^31 seconds are about 68 years, so in practice the timer runs until it is reset; the unsigned
  // literal keeps the value positive.
  constexpr float Endless = 1U << 31;
  _playTimer = std::make_unique<CoroutineTimer>(
      *this, Ref<float>([] { return Save::D0PlayTime; }, [](float time) { Save::D0PlayTime = time; }), Endless);
  _playTimer->OnUpdate({this, [this] { _earlyPlay->UpdatePlayTime(Save::D0PlayTime); }}).Start();
}

void PlayerValueSystem::OnApplicationPreFocus(bool isFocused) {
  if (!isFocused) {
    CheckAndSendSkanPlayerValueEvent();
  } else if (const int day = DaysSinceFirstOpen(); day != _currentDay) {
    _currentDay = day;
    for (const auto& each : _returns) each->UpdateDay(day);
    // Time played after the first day must not count towards D0PlayTime.
    _playTimer.reset();
  }
}

// The ad service may choose its ads by how much the player plays.
void PlayerValueSystem::SetMediationTags() {
  AdPlatformBase::Tags tags;
  // Milestones with the same Tag share one entry, and the later one in the list wins, so the
  // ascending order of the days matters.
  for (const PlayerValueDataBase* each : Milestones())
    if (const std::string value = each->TagValue(); !value.empty()) tags[each->Tag()] = value;
  MarketingSDK::Ads().SetTargetingTags(tags);
}

// Also a switch: the first call after 24 hours clears the saved flag, and the score check then
// stops at that flag.
bool PlayerValueSystem::IsInFirst24Hours() {
  if (TimeSinceFirstOpen() <= std::chrono::hours(24)) return true;
  Save::ShouldCheckSKANPlayerValue = false;
  SaveManager::SaveClassAtFrameEnd<Save>();
  return false;
}

void PlayerValueSystem::CheckAndSendSkanPlayerValueEvent() {
  if (!Save::ShouldCheckSKANPlayerValue || !IsInFirst24Hours() || !_skanPlayerValueCalculation) return;
  const auto config = Engine::Resources::Load<PlayerValueSKANConfig>("PlayerValueSKANConfig");
  if (!config || !(config->skanEventScoreThreshold > 0)) return;
  const int due = static_cast<int>(_skanPlayerValueCalculation() / config->skanEventScoreThreshold);
  // With a threshold of 10, a score of 25 makes 2 events due; if 1 was sent before, 1 is sent now.
  // A fallen score gives zero or less and leaves the stored count alone.
  const int count = due - Save::SentPlayerScoreEventCount;
  if (count <= 0) return;
  Save::SentPlayerScoreEventCount = due;
  // Saved before the events go out, so that an interruption in the loop cannot make the next run
  // send them again.
  SaveManager::SaveClass<Save>();
  for (int i = 0; i < count; ++i) MarketingSDK::AppTracking().TrackEvent(config->skanEventName);
}
