#include "store/retention/WelcomeBackGiftManager.h"

#include <algorithm>

#include "engine/assets/RegisterComponent.h"
#include "engine/data/DateText.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/managers/OtherDevices.h"
#include "player/GlobalSaveData.h"
#include "sdk/backend/EconomySync.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"
#include "sdk/core/util/UserUtils.h"

ENGINE_COMPONENT(WelcomeBackGiftManager);

namespace {

const RemoteConfigDefinitionClass<WelcomeBackGiftRemoteSettings> welcomeBackSettings;
const SaveDefinitionClass<WelcomeBackGiftSaveData> welcomeBackSave(SaveFieldType::Synced);

struct WelcomeBackTier {
  int MinAwayDays;
  GiftContents Contents;
};
constexpr WelcomeBackTier WelcomeBackTiers[] = {
    {7, {0, 60, 30, 0}}, {14, {1000, 180, 180, 1}}, {30, {2000, 720, 720, 2}}};

bool IsWelcomeBackUnlocked() {
  return WelcomeBackGiftRemoteSettings::WelcomeBackGiftsActive &&
         GlobalSaveData::Level() >= WelcomeBackGiftRemoteSettings::WelcomeBackGiftsActiveLevel;
}

}  // namespace

bool WelcomeBackGiftManager::CanArrangeNotification() {
  return IsWelcomeBackUnlocked() && WelcomeBackGiftSaveData::IsEverConnectedToInternetAfterWelcomeGift;
}

std::vector<DateTime> WelcomeBackGiftManager::GetNextWelcomeBackGiftsDateTimes() {
  std::vector<DateTime> dates;
  for (const WelcomeBackTier& tier : WelcomeBackTiers)
    dates.push_back(TimeManager::GetSystemTime() + std::chrono::days(tier.MinAwayDays));
  return dates;
}

int WelcomeBackGiftManager::GetAwayDayCount() const {
  if (tempAwayDayOverrideValue != -1) return tempAwayDayOverrideValue;
  const DateTime lastLeave = TimeManager::GetGameLastLeaveTime();
  if (lastLeave == TimeManager::UnsetDateTime) return 0;
  // A game that is killed records no leave time, and the same absence must not earn a second gift. Nobody is away while
  // he plays on another device.
  const DateTime elsewhere{std::chrono::seconds(EconomySave::Present().LastChangeElsewhere())};
  const DateTime lastSeen =
      std::max({lastLeave - Time::LocalOffset(), elsewhere, WelcomeBackGiftSaveData::LastWelcomeBackGiftGivenDateTime});
  const auto away = std::chrono::duration_cast<std::chrono::days>(TimeManager::GetUtcTime() - lastSeen);
  return std::max(static_cast<int>(away.count()), WelcomeBackGiftSaveData::DaysInBackground);
}

bool WelcomeBackGiftManager::CanShowWelcomeBackGift() const {
  if (!IsWelcomeBackUnlocked()) return false;
  const DateTime now = TimeManager::GetUtcTime();
  DateTime& lastGift = WelcomeBackGiftSaveData::LastWelcomeBackGiftGivenDateTime;
  if (now < lastGift) {
    Log::Error("DateTime Violation ({}-{}) for WelcomeBackGift : {}", Engine::ToText(now), Engine::ToText(lastGift),
               UserUtils::UserId());
    lastGift = now;  // The clock was ahead. The next gift must not wait until it has caught up.
    SaveManager::SaveClassAtFrameEnd<WelcomeBackGiftSaveData>();
    return false;
  }
  if (!WelcomeBackGiftSaveData::IsEverConnectedToInternetAfterWelcomeGift) {
    Log::Info("Playing is continued playing offline after welcome back gift !");
    return false;
  }
  return GetAwayDayCount() >= WelcomeBackGiftRemoteSettings::MinAwayDaysForWelcomeBackGifts;
}

void WelcomeBackGiftManager::OnCreated() {
  AGiftManager::OnCreated();
  MarketingSDK::OnApplicationPreFocus.Add(this, [this](bool hasFocus) {
    constexpr double longest = 10;  // seconds
    if (hasFocus) OtherDevices::Await(longest, {this, &WelcomeBackGiftManager::OnPlayerReturned});
  });
}

// From a day after the last gift on, this is like a start of the game.
void WelcomeBackGiftManager::OnPlayerReturned() {
  using Saved = WelcomeBackGiftSaveData;
  const auto sinceLastGift = TimeManager::GetUtcTime() - Saved::LastWelcomeBackGiftGivenDateTime;
  if (Saved::DaysInBackground > 0 || sinceLastGift < std::chrono::days(1)) return;
  _hasReconnectedInThisSession = false;
  if (!CheckGiftAndConnection()) return;
  Saved::DaysInBackground = GetAwayDayCount();
  EventSystemController::OnPlayerReturned(*this);
}

bool WelcomeBackGiftManager::CanShowWelcomeBackRewards() {
  if (WelcomeBackGiftSaveData::DaysInBackground > 0) return true;
  return EventSystemController::EventSystemState() == EventSystemState::SessionStart && CheckGiftAndConnection();
}

bool WelcomeBackGiftManager::CheckGiftAndConnection() {
  if (_hasReconnectedInThisSession) return false;
  if (CanShowWelcomeBackGift()) return true;
  if (!WelcomeBackGiftSaveData::IsEverConnectedToInternetAfterWelcomeGift && MarketingSDK::IsConnectedToInternet()) {
    WelcomeBackGiftSaveData::IsEverConnectedToInternetAfterWelcomeGift = _hasReconnectedInThisSession = true;
    SaveManager::SaveClass<WelcomeBackGiftSaveData>();
  }
  return false;
}

MenuRewardsDatas WelcomeBackGiftManager::GetWelcomeBackGifts() const {
  GiftContents contents;
  for (const WelcomeBackTier& tier : WelcomeBackTiers)
    if (GetAwayDayCount() >= tier.MinAwayDays) contents = tier.Contents;
  return contents.ToRecords();
}

void WelcomeBackGiftManager::ShowWelcomeBackGifts() {
  const MenuRewardsDatas records = GetWelcomeBackGifts();
  DateTime& lastGift = WelcomeBackGiftSaveData::LastWelcomeBackGiftGivenDateTime;
  // Each device of the player may be the first one that is used after the absence.
  const std::string claim = "welcome_back/after " + Engine::ToText(lastGift);
  lastGift = TimeManager::GetUtcTime();
  WelcomeBackGiftSaveData::DaysInBackground = 0;
  WelcomeBackGiftSaveData::IsEverConnectedToInternetAfterWelcomeGift = false;
  GrantAndShow<WelcomeBackGiftSaveData>(
      records, DiffInfo{DiffReason::welcome_back_gift, DiffReasonAction::welcome_back_collect}.Once(claim),
      welcomeBackGiftTitleLocalizedString, welcomeBackGiftDescriptionLocalizedString);
}
