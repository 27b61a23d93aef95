/*
 * Holds the rules of a season's progress: filling steps, the arithmetic of the bonus bank,
 * counting and marking claims, and joining the progress of several devices. The methods of a
 * season change only that season and leave granting and saving to the caller. The functions of the
 * save class work on the shared static slots for the current, the ended and the dropped seasons.
 * After a restore, OnRestored first settles a season that is both running and ended, and then
 * looks for a dropped one with rewards left.
 */
#include "store/season_pass/JourneyPassEventData.h"

#include <algorithm>

#include "engine/data/Record.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/enums/EconomyWords.h"
#include "meta/rewards/PlayerHealthRemoteConfigs.h"
#include "meta/rewards/RewardGrants.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/save/SaveMerger.h"

ENGINE_RECORD(JourneyPassAction);
ENGINE_RECORD(JourneyPassEventData);

namespace {

using SeasonSave = JourneyPassEventSaveData;

const SaveDefinitionClass<SeasonSave> seasonSaved(SaveFieldType::Synced);
const RemoteConfigDefinitionClass<JourneyPassEventRemoteSettings> seasonSettings;

[[maybe_unused]] const bool isPremiumMaximumSet = [] {
  // The function is stored, not its result, so a premium bought later counts from the next call
  // on. Without a season or its premium it returns nothing.
  PlayerHealthRemoteConfigs::PremiumMaxHealth = []() -> std::optional<int> {
    const auto& season = SeasonSave::JourneyPassEventData;
    if (!season || !season->HasJourneyPassPremiumFromBackendOrSaveData()) return {};
    return season->MaxHealth();
  };
  return true;
}();

}  // namespace

void JourneyPassEventSaveData::Save() { SaveManager::SaveClassAtFrameEnd<JourneyPassEventSaveData>(); }

void JourneyPassEventSaveData::Drop(::JourneyPassEventData season) {
  constexpr std::size_t most = 2;
  // The newest season goes to the front, so when a third one comes in, the oldest falls off the
  // end.
  DroppedSeasons.insert(DroppedSeasons.begin(), std::move(season));
  if (DroppedSeasons.size() > most) DroppedSeasons.pop_back();
}

std::optional<::JourneyPassEventData> JourneyPassEventSaveData::TakeBack(const std::string& eventId) {
  const auto found = std::ranges::find(DroppedSeasons, eventId, &::JourneyPassEventData::eventId);
  if (found == DroppedSeasons.end()) return std::nullopt;
  // The season is moved out before its emptied entry is erased; after the erase the iterator is no
  // longer valid.
  std::optional season = std::move(*found);
  DroppedSeasons.erase(found);
  return season;
}

// Adds what was reached and collected in the same season on another device.
static void JoinSeason(JourneyPassEventData& season, const JourneyPassEventData& other) {
  std::string error;
  // Both seasons are joined as JSON under the Merging rules, and the result is read back into the
  // first one. The other stays as it was.
  Engine::FromJson(JoinGrowth(Engine::ToJson(season), Engine::ToJson(other), JourneyPassEventData::Merging), season,
                   error);
}

// One device may have seen the end of a season that the other one still plays without a network, and may have collected
// its rewards. Then they wait for all steps that either of them has reached, as far as nobody has collected them.
static void EndSeasonThatIsOverElsewhere() {
  std::optional<JourneyPassEventData>& season = SeasonSave::JourneyPassEventData;
  std::optional<JourneyPassEventData>& ended = SeasonSave::PreviousJourneyPassEventData;
  if (!ended) return;
  // The same season is running here and has ended elsewhere. Its progress must be joined into the
  // ended one before the running copy is cleared, or the points won here would be lost.
  if (season && season->eventId == ended->eventId) {
    JoinSeason(*ended, *season);
    season.reset();
    SeasonSave::Save();
  }
  // A dropped copy of the ended season may know of claims that the ended one does not. After the
  // join, a season with nothing left to claim goes back to the dropped ones instead of being
  // offered again.
  if (const auto collected = SeasonSave::TakeBack(ended->eventId)) {
    JoinSeason(*ended, *collected);
    if (ended->GetUnClaimedRewardCount() == 0) SeasonSave::Drop(*std::exchange(ended, {}));
    SeasonSave::Save();
  }
}

// Rewards may also wait in a season that this device has played to its end while another one was in the next.
void JourneyPassEventSaveData::OnRestored() {
  // This has to run first, because it can empty the slot for the ended season, which is checked
  // below.
  EndSeasonThatIsOverElsewhere();
  const auto waits = [](const ::JourneyPassEventData& season) {
    return season.isJourneyPassEventPopupTutorialShown && season.GetUnClaimedRewardCount() > 0;
  };
  const auto found = std::ranges::find_if(DroppedSeasons, waits);
  // There is one slot for an ended season, so a dropped one returns only when the slot is free,
  // and one at a time, the newest first.
  if (PreviousJourneyPassEventData || found == DroppedSeasons.end()) return;
  PreviousJourneyPassEventData = TakeBack(found->eventId);
  Save();
}

std::string JourneyPassEventStepData::ToString() const { return Engine::WriteJson(*this); }
std::string JourneyPassEventStepMinifiedData::ToString() const { return Engine::WriteJson(*this); }
std::string JourneyPassEventData::ToString() const { return Engine::WriteJson(*this); }

// Takes no more than the step has room for and returns the rest. With 7 of 10 points and an amount
// of 5 it takes 3 and returns 2; a full step returns the whole amount.
int JourneyPassEventStepData::AddPointsAndReturnRemainingAmountIfLeft(int amount) {
  const int room = std::max(targetPoint - collectedPoint, 0), taken = std::min(amount, room);
  collectedPoint += taken;
  return amount - taken;
}

// A bonus of 0 or missing premium rewards give the default of 8.
int JourneyPassEventData::MaxHealth() const {
  constexpr int Default = 8;
  return premiumRewards && premiumRewards->maxHealthBonus > 0 ? premiumRewards->maxHealthBonus : Default;
}

// The index must have reached the last step and that step must be filled. The check for an empty
// list comes first, since back() needs an element.
bool JourneyPassEventData::AreAllStepsCompleted() const {
  return !journeyPassEventStepDatas.empty() &&
         currentStepIndex >= static_cast<int>(journeyPassEventStepDatas.size()) - 1 &&
         journeyPassEventStepDatas.back().CanCollectFreeRewards();
}

const JourneyPassEventStepData& JourneyPassEventData::GetCurrentStepData() const {
  const int last = static_cast<int>(journeyPassEventStepDatas.size()) - 1;
  // An index outside the list is brought to its nearest end: with 5 steps, 7 becomes 4. For an
  // empty list the upper bound is raised from -1 to 0, because clamp needs ordered bounds, and
  // at() then throws.
  return journeyPassEventStepDatas.at(static_cast<std::size_t>(std::clamp(currentStepIndex, 0, std::max(last, 0))));
}

JourneyPassEventStepData& JourneyPassEventData::GetCurrentStepData() {
  return const_cast<JourneyPassEventStepData&>(std::as_const(*this).GetCurrentStepData());
}

// The pointer leads into the season's own list, so changes through it are kept, and it is valid
// only as long as the list is not resized.
JourneyPassEventStepData* JourneyPassEventData::FindStep(int stepId) {
  const auto found = std::ranges::find(journeyPassEventStepDatas, stepId, &JourneyPassEventStepData::stepId);
  return found == journeyPassEventStepDatas.end() ? nullptr : &*found;
}

// Filling the last step gets here too. The index then stays on that step, where
// AreAllStepsCompleted expects it.
void JourneyPassEventData::IncrementCurrentStepIndex() {
  if (++currentStepIndex < static_cast<int>(journeyPassEventStepDatas.size())) return;
  Engine::Log::Info("currentStepIndex incremented more than last value !");
  currentStepIndex = static_cast<int>(journeyPassEventStepDatas.size()) - 1;
}

int JourneyPassEventData::GetBonusBankStepCount() const {
  // A maximum of 1000 coins at 100 per bar gives 10 bars; a remainder is dropped. A missing bonus
  // or bar size gives 0 and avoids the division by zero.
  return bonusBankBonusCoin > 0 && bonusBankMilesPoint > 0 ? bonusBankMaxCollectCoin / bonusBankBonusCoin : 0;
}

bool JourneyPassEventData::IsBankFull(int points) const {
  // With 10 bars of 50 points the bank is full at 500. The product is taken in 64 bits so that
  // large settings cannot overflow.
  return bonusBankMilesPoint > 0 && points >= std::int64_t{GetBonusBankStepCount()} * bonusBankMilesPoint;
}

bool JourneyPassEventData::CanFillBonusBank() const {
  return AreAllStepsCompleted() && !AreBonusBankCompleted() && HasJourneyPassPremiumFromBackendOrSaveData();
}

// Bank bars are numbered on after the steps: with 30 steps, bars of 50 points and 120 points
// collected, the index is 30 + 2 = 32, and the method below gives the 20 points in that bar.
int JourneyPassEventData::GetBonusBankCurrentStepIndex() const {
  return static_cast<int>(journeyPassEventStepDatas.size()) +
         (bonusBankMilesPoint > 0 ? bonusBankCollectedPoint / bonusBankMilesPoint : 0);
}

int JourneyPassEventData::GetCurrentBonusBankStepCollectedPoint() const {
  return bonusBankMilesPoint > 0 ? bonusBankCollectedPoint % bonusBankMilesPoint : bonusBankCollectedPoint;
}

int JourneyPassEventData::GetClaimableBonusBankStepCount() const {
  // Only whole bars count: 120 points collected and 50 claimed leave 70, which is one bar.
  return bonusBankMilesPoint > 0 ? std::max(GetUnclaimedBonusBankPoint(), 0) / bonusBankMilesPoint : 0;
}

int JourneyPassEventData::GetClaimRewardsCount() const {
  int count = 0;
  for (const JourneyPassEventStepData& step : journeyPassEventStepDatas)
    count += step.freeRewardsAreCollected + step.premiumRewardsAreCollected;
  return count;
}

// Counts the free and the premium reward of each filled step separately. The premium side of step
// 0 is left out, as in CollectAndGetUnClaimRewards, so the badge does not promise something that
// cannot be claimed.
int JourneyPassEventData::GetUnClaimedRewardCount() const {
  const bool hasPremium = HasJourneyPassPremiumFromBackendOrSaveData();
  int count = AreAllStepsCompleted() && hasPremium ? GetClaimableBonusBankStepCount() : 0;
  for (const JourneyPassEventStepData& step : journeyPassEventStepDatas) {
    if (!step.CanCollectFreeRewards()) continue;
    count += !step.freeRewardsAreCollected;
    count += hasPremium && step.stepId != 0 && !step.premiumRewardsAreCollected;
  }
  return count;
}

DiffInfo JourneyPassEventData::StepReason(int stepId, bool isPremium) const {
  return {DiffReason::journeypass, isPremium ? DiffReasonAction::iap_claim : DiffReasonAction::free_claim, eventId,
          stepId, Format("{}/{}/{}", eventId, stepId, isPremium ? "premium" : "free")};
}

DiffInfo JourneyPassEventData::ClaimBankStep() {
  // The index is read before the points go up: with 100 points claimed and bars of 50 this is bar
  // 2, and 150 are claimed afterwards. Callers first make sure that a bar is claimable, which also
  // rules out a bar size of 0.
  const int index = bonusBankClaimedPoint / bonusBankMilesPoint;
  bonusBankClaimedPoint += bonusBankMilesPoint;
  return {DiffReason::journeypass,
          DiffReasonAction::journeypass_event_earn,
          eventId,
          {},
          Format("{}/bank/{}", eventId, index)};
}

std::pair<std::vector<JourneyPassEventData::Claim>, std::vector<EventTypeAmount>>
JourneyPassEventData::CollectAndGetUnClaimRewards() {
  std::vector<Claim> claims;
  std::vector<EventTypeAmount> amounts;
  const auto claim = [&](bool& isCollected, const std::vector<EventTypeAmount>& rewards, int stepId, bool isPremium) {
    // Marks and checks in one step, so a reward that was collected before enters neither list.
    if (std::exchange(isCollected, true)) return;
    claims.emplace_back(Game::Common::Utils::GetMenuRewardsDatas(rewards, true), StepReason(stepId, isPremium));
    amounts.insert(amounts.end(), rewards.begin(), rewards.end());
  };
  for (JourneyPassEventStepData& step : journeyPassEventStepDatas) {
    if (!step.CanCollectFreeRewards()) continue;
    claim(step.freeRewardsAreCollected, step.freeRewards, step.stepId, false);
    if (step.stepId != 0 && HasJourneyPassPremiumFromBackendOrSaveData())
      claim(step.premiumRewardsAreCollected, step.premiumRewards, step.stepId, true);
  }
  // The number of bars is fixed before the loop, because each ClaimBankStep lowers it. Two bars of
  // 100 gold become two claims with their own reasons, but a single shown amount of 200.
  if (const int bankSteps = GetClaimableBonusBankStepCount()) {
    for (int i = 0; i < bankSteps; ++i)
      claims.emplace_back(
          MenuRewardsDatas{Game::Common::Utils::GetMenuRewardsData(EventRewardType::Gold, bonusBankBonusCoin)},
          ClaimBankStep());
    amounts.push_back({EventRewardType::Gold, bonusBankBonusCoin * bankSteps});
  }
  return {std::move(claims), std::move(amounts)};
}

JourneyPassEventStepMinifiedData JourneyPassEventData::GetCurrentStateMinifiedData() const {
  if (journeyPassEventStepDatas.empty()) return {};
  // In a full bank the remainder would be 0 and the bar would look empty, so the full bar size is
  // given instead.
  if (AreAllStepsCompleted() && HasJourneyPassPremiumFromBackendOrSaveData())
    return {GetBonusBankCurrentStepIndex(),
            AreBonusBankCompleted() ? bonusBankMilesPoint : GetCurrentBonusBankStepCollectedPoint(),
            bonusBankMilesPoint};
  const JourneyPassEventStepData& step = GetCurrentStepData();
  return {step.stepId, step.collectedPoint, step.targetPoint};
}

// Gives the state of any step or bank bar by its running index, or nothing outside that range.
std::optional<JourneyPassEventStepMinifiedData> JourneyPassEventData::GetGivenStepIdMinifiedData(int stepIndex) const {
  const int stepCount = static_cast<int>(journeyPassEventStepDatas.size()), bankStep = stepIndex - stepCount;
  if (stepIndex < 0 || bankStep >= GetBonusBankStepCount()) return {};
  if (bankStep < 0) {
    const JourneyPassEventStepData& step = journeyPassEventStepDatas[static_cast<std::size_t>(stepIndex)];
    return {{step.stepId, step.collectedPoint, step.targetPoint}};
  }
  // With 30 steps, bars of 50 and 120 points collected, index 31 has 70 points left and is cut to
  // a full 50, index 32 gets 20, and index 33 would be at -30 and gets 0.
  const std::int64_t points = bonusBankCollectedPoint - std::int64_t{bankStep} * bonusBankMilesPoint;
  return {{stepIndex, static_cast<int>(std::clamp<std::int64_t>(points, 0, bonusBankMilesPoint)), bonusBankMilesPoint}};
}
