// The part of JourneyPassEventManager that fetches the season and keeps the saved one in step with it.
#include <algorithm>
#include <cstdint>
#include <limits>

#include "analytics/TallymetricEventHelper.h"
#include "foundation/managers/OtherDevices.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "foundation/utils/ObjectExtensions.h"
#include "meta/rewards/RewardGrants.h"
#include "store/offers/backend/BackendOffer.h"
#include "store/purchases/IAPPurchaseHandler.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "ui/popups/InternetNeededPopup.h"

namespace {

using SeasonSave = JourneyPassEventSaveData;
using SeasonSettings = JourneyPassEventRemoteSettings;

constexpr const char* SeasonQuery = R"(mutation journeyPassAction($action: String!) {
                                journeyPassAction(action: $action)
                            })";

// Says what makes a season unusable; null if nothing does.
const char* FindFault(const JourneyPassContainer& season) {
  // UpdateSeason dereferences the bank, the premium rewards and the parsed end time without
  // checking them, so these tests must come before it.
  if (season.id.empty()) return "no id";
  if (!season.bonusBank) return "no bonus bank";
  if (!season.premiumRewards) return "no premium rewards";
  if (season.journeyPass.empty()) return "no steps";
  if (season.journeyPass.size() > BackendOffer::MostParts) return "too many steps";
  if (!BackendOffer::ReadEndTime(season.end_time)) return "no readable end_time";
  return nullptr;
}

std::vector<EventTypeAmount> ReadSeasonRewards(const std::vector<Game::Common::BackendRewardData>& rewards) {
  std::vector<EventTypeAmount> amounts;
  // A negative count is read as 0, so an answer cannot take anything away.
  for (const auto& reward : rewards)
    Game::Common::Utils::AddNamedReward(amounts, reward.key, std::max(reward.count, 0));
  return amounts;
}

// The saved step keeps its points and its collected flags.
void UpdateStep(JourneyPassEventStepData& saved, const JourneyPass& answer) {
  saved.stepId = answer.step;
  // Step 0 needs no points, whatever target the answer names.
  saved.targetPoint = answer.step == 0 ? 0 : answer.target;
  // A missing list differs from an empty one: without a list the step gives one BombBooster, with
  // an empty list it gives nothing. Missing premium rewards simply mean none.
  saved.freeRewards = answer.freeRewards ? ReadSeasonRewards(*answer.freeRewards)
                                         : std::vector<EventTypeAmount>{{EventRewardType::BombBooster, 1}};
  saved.premiumRewards =
      answer.premiumRewards ? ReadSeasonRewards(*answer.premiumRewards) : std::vector<EventTypeAmount>();
}

void UpdateSeason(JourneyPassEventData& saved, const JourneyPassContainer& answer) {
  saved.eventId = answer.id;
  saved.metaId = answer.metaID;
  saved.bonusBankMilesPoint = answer.bonusBank->milesPoint;
  saved.bonusBankBonusCoin = answer.bonusBank->bonusCoin;
  saved.bonusBankMaxCollectCoin = answer.bonusBank->maxCollectCoin;
  // A limit of at least 1 replaces the backend's cap: 3 bank steps of 100 gold give 300. The
  // product is formed in 64 bits and cut to the largest int, so it cannot overflow the field.
  if (const std::int64_t limit = SeasonSettings::JourneyPassTempBonusBankStageLimit; limit >= 1)
    saved.bonusBankMaxCollectCoin =
        static_cast<int>(std::min<std::int64_t>(limit * saved.bonusBankBonusCoin, std::numeric_limits<int>::max()));
  saved.logoFrameID = answer.premiumRewards->logoFrameID;
  saved.usernameEffectID = answer.premiumRewards->usernameEffectID;
  saved.premiumRewards = answer.premiumRewards;
  // Has to follow the copy above, which would otherwise put the backend's bonus back.
  saved.premiumRewards->maxHealthBonus = saved.MaxHealth();
  saved.journeyPassEventFinishTime = *BackendOffer::ReadEndTime(answer.end_time);

  std::size_t count = answer.journeyPass.size();
  // One entry is kept on top of the limit: a limit of 5 leaves 6 of 30 steps.
  if (const int limit = SeasonSettings::JourneyPassTempStageLimit; limit >= 1)
    count = std::min(count, static_cast<std::size_t>(limit) + 1);
  auto& steps = saved.journeyPassEventStepDatas;
  // The list grows but never shrinks here, and steps are matched by position, not by number. Saved
  // steps beyond count stay as they were.
  if (steps.size() < count) steps.resize(count);
  for (std::size_t i = 0; i < count; ++i) UpdateStep(steps[i], answer.journeyPass[i]);
}

}  // namespace

bool JourneyPassEventManager::FetchSeason() {
  // True means that a request went out, not that a season has arrived.
  if (!Instance() || !HasSeasonToFetch()) return false;
  Instance()->FetchDataFromBackend();
  return true;
}

void JourneyPassEventManager::ReduceHealth(DiffReasonAction action) const {
  // While the backend reports a premium that the saved season does not show yet, the check is held
  // back, as it would judge the player without that premium.
  if (!_isPremiumElsewhere) Signals::Get<RequestCheckMaxHealth>().Dispatch(action);
}

bool JourneyPassEventManager::HasSeasonToFetch() {
  // Fetching begins before the unlock level, by the foreshadowing difference: with an unlock level
  // of 20 and a difference of 5, from level 15 on.
  return SeasonSettings::JourneyPassIsActive &&
         GlobalSaveData::Level() >= SeasonSettings::JourneyPassUnlockLevel -
                                        MainMenuFloatingButtonRemoteSettings::FloatingForeshadowingMaxDifference;
}

void JourneyPassEventManager::FetchDataFromBackend() {
  if (!HasSeasonToFetch()) return;
  const auto onAnswer = [this](bool isSuccess, const JourneyPassAction& answer) {
    // Cleared on success and failure alike, so one wait of the player leads to at most one popup.
    const bool isPlayerWaiting = std::exchange(_isPlayerWaiting, false);
    if (!isSuccess) {
      // The saves of another device may tell of its premium, too. The next frame does not come if the game quits before
      // the answer.
      constexpr double longest = 10;  // seconds
      const Engine::Action<> reduce(this, [this] { ReduceHealth(DiffReasonAction::session_check); });
      Engine::Tweens::Call(0, this, [reduce] { OtherDevices::Await(longest, reduce); });
      if (isPlayerWaiting) ShowInternetNeededPopup();
      return;
    }
    _lastStatusCodeForJourneyPassData = answer.statusCode;
    ConvertJourneyPassActionToData(answer);
    // Comes after the conversion, which updates both the saved season and the premium flag that
    // ReduceHealth looks at.
    ReduceHealth(DiffReasonAction::session_check);
    BackendAnswered();
  };
  MarketingSDK::BackendServiceManager().SendQueryForJson<JourneyPassAction>("journeyPassAction", SeasonQuery,
                                                                            {this, onAnswer}, {{"action", "info"}});
}

void JourneyPassEventManager::AnnounceUpdate() {
  Signals::Get<JourneyPassEventDataUpdated>().Dispatch();
  DataUpdated();
}

void JourneyPassEventManager::ApplyWaitingAnswer() {
  // The slot is emptied first, so the conversion can store the answer again if a purchase is still
  // under way.
  if (const auto answer = std::exchange(_waitingAnswer, {})) ConvertJourneyPassActionToData(*answer);
}

bool JourneyPassEventManager::EndsSeason(const JourneyPassAction& answer) {
  const auto& season = SeasonSave::JourneyPassEventData;
  // Without a saved season there is nothing to end. An answer that has neither the NoSeason code
  // nor a season leaves the saved one alone.
  return season && (answer.statusCode == JourneyPassAction::NoSeason ||
                    (answer.journeyPass && answer.journeyPass->id != season->eventId));
}

void JourneyPassEventManager::ConvertJourneyPassActionToData(const JourneyPassAction& journeyPassAction) {
  // A purchase under way belongs to the present season.
  if (IsPurchasing()) {
    // Holds one answer: a later one replaces it. ApplyWaitingAnswer brings it back here.
    _waitingAnswer = journeyPassAction;
    return;
  }
  // Set before the early returns and the reset below, because ReduceHealth depends on it even when
  // no season is updated.
  _isPremiumElsewhere = journeyPassAction.userStatus == JourneyPassEventUserStatus::premium;
  auto& season = SeasonSave::JourneyPassEventData;
  auto& previous = SeasonSave::PreviousJourneyPassEventData;
  const bool hasNoSeason = journeyPassAction.statusCode == JourneyPassAction::NoSeason;
  const auto& answer = journeyPassAction.journeyPass;
  if (previous && !season && !hasNoSeason && answer && answer->id == previous->eventId)
    season = std::exchange(previous, {});  // it is not over after all
  if (previous) return;                    // The next season begins when the rewards of this one are collected.
  // Checked before the present season can end, so an unusable successor does not push it out.
  if (!hasNoSeason && answer) {
    if (const char* fault = FindFault(*answer))
      return Log::Error("The season \"{}\" of the backend has {}, so it is ignored", answer->id, fault);
  }
  if (EndsSeason(journeyPassAction)) {
    // The old season is kept for collecting only if its popup was shown and rewards are left.
    // Otherwise it goes to the dropped ones, from which TakeBack can fetch it by id.
    if (season->isJourneyPassEventPopupTutorialShown && season->GetUnClaimedRewardCount() > 0)
      previous = ObjectExtensions::Copy(*season);
    else
      SeasonSave::Drop(std::move(*season));
    // The new season is not taken from this answer. If "A" is saved and "B" arrives, "A" is
    // cleared and a new query is sent, whose answer then finds no saved season and sets up "B".
    ResetJourneyPassEventData(false, !previous && !hasNoSeason);  // without rewards to collect the next one begins now
    AnnounceUpdate();
    return;
  }
  if (hasNoSeason || !answer) return;

  if (!season) season = SeasonSave::TakeBack(answer->id).value_or(JourneyPassEventData());
  // Must run before UpdateSeason, which writes the new id and so makes the two equal. Later
  // answers for the same season then send nothing.
  if (season->eventId != answer->id) SendEligibilityData(answer->id);
  UpdateSeason(*season, *answer);
  // The saved season now carries the premium status, so the flag is handed over and cleared, and
  // ReduceHealth works again.
  season->hasPremiumStatusFromBackend = std::exchange(_isPremiumElsewhere, false);
  SeasonSave::Save();
  AnnounceUpdate();
}

void JourneyPassEventManager::ResetJourneyPassEventData(bool resetPreviousEventIdAndData, bool sendQueryAfter) {
  SeasonSave::PopupLastAnimatedStepMinifiedData.reset();
  SeasonSave::JourneyPassEventData.reset();
  // A caller that has just moved the ended season to the previous one passes false, or its
  // uncollected rewards would be lost.
  if (resetPreviousEventIdAndData) {
    SeasonSave::PreviousJourneyPassEventData.reset();
    SeasonSave::DroppedSeasons.clear();
  }
  SeasonSave::Save();
  Signals::Get<JourneyPassEventDataResetted>().Dispatch();
  if (sendQueryAfter) FetchDataFromBackend();
  ReduceHealth(DiffReasonAction::journeypass_reset);
}
