#include "store/retention/WelcomeBackGiftManager.h"

#include <algorithm>

#include "engine/assets/RegisterComponent.h"
#include "engine/data/DateText.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/managers/GameStatus.h"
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
  using Saved = WelcomeBackGiftSaveData;
  if (Saved::AwaySince == DateTime()) return 0;
  // Nobody is away while he plays on another device, which may also have paid the gift of this absence.
  const DateTime elsewhere{std::chrono::seconds(EconomySave::Present().LastChangeElsewhere())};
  const DateTime lastSeen = std::max({Saved::AwaySince, elsewhere, Saved::LastWelcomeBackGiftGivenDateTime});
  return static_cast<int>(std::chrono::duration_cast<std::chrono::days>(TimeManager::GetUtcTime() - lastSeen).count());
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
  NoteAbsence();
  MarketingSDK::OnApplicationPreFocus.Add(this, [this](bool hasFocus) {
    constexpr double longest = 10;  // seconds
    if (!hasFocus || GameStatus::CurrentGameState <= GameState::Loading) return;
    _hasReturned = true;
    NoteAbsence();
    OtherDevices::Await(longest, {this, [this] {
                                    // In a level the news may still come. A knot puzzle starts no popups when it ends.
                                    if (CanShowWelcomeBackRewards() || CanShowWelcomeBackGift())
                                      EventSystemController::OnPlayerReturned(*this);
                                  }});
  });
}

// The next loss of focus would overwrite the time at which the player left. He is back from now on, even if the game is
// killed, so a later absence counts from here.
void WelcomeBackGiftManager::NoteAbsence() {
  const DateTime left = TimeManager::GetGameLastLeaveTime();
  if (left == TimeManager::UnsetDateTime) return;
  DateTime& since = WelcomeBackGiftSaveData::AwaySince;
  if (since == DateTime()) since = left - Time::LocalOffset();
  TimeManager::NoteLeaving();
  SaveManager::SaveClassAtFrameEnd<WelcomeBackGiftSaveData>();
}

bool WelcomeBackGiftManager::CanShowWelcomeBackRewards() {
  using Saved = WelcomeBackGiftSaveData;
  // Whoever returns to a level may have played elsewhere. A start waits for the news before.
  if (Saved::AwaySince == DateTime() || (_hasReturned && OtherDevices::MayHaveNews())) return false;
  if (CanShowWelcomeBackGift()) return true;
  bool& isAllowed = Saved::IsEverConnectedToInternetAfterWelcomeGift;
  if (!isAllowed && !MarketingSDK::IsConnectedToInternet()) return false;
  Saved::AwaySince = {};
  // From a day after the last gift on, a return is like a start of the game.
  const auto sinceLastGift = TimeManager::GetUtcTime() - Saved::LastWelcomeBackGiftGivenDateTime;
  isAllowed |= !_hasReturned || sinceLastGift >= std::chrono::days(1);
  SaveManager::SaveClassAtFrameEnd<Saved>();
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
  WelcomeBackGiftSaveData::AwaySince = {};
  // A game that goes on has no start at which it could be online.
  WelcomeBackGiftSaveData::IsEverConnectedToInternetAfterWelcomeGift =
      _hasReturned && MarketingSDK::IsConnectedToInternet();
  GrantAndShow<WelcomeBackGiftSaveData>(
      records, DiffInfo{DiffReason::welcome_back_gift, DiffReasonAction::welcome_back_collect}.Once(claim),
      welcomeBackGiftTitleLocalizedString, welcomeBackGiftDescriptionLocalizedString);
}
