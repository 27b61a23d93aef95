/*
 * Works out what the event's records say about the player: his rank, his pins, the chests he has
 * opened and whether one is still waiting. A backend answer becomes the local record in the
 * constructor of TeamProgressiveEventLeaderboardLocalData, which turns remaining seconds into
 * dates. The running and the previous event share the same queries through their common base.
 * Marking a reward as collected changes only the record in memory and sends nothing.
 */
#include "events/team_progressive/TeamProgressiveEventData.h"

#include "engine/data/Record.h"
#include "meta/rewards/RewardGrants.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/remote_config/RemoteRange.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"
#include "sdk/core/util/UserUtils.h"

static const RemoteConfigDefinitionClass<TeamProgressiveEventRemoteConfigs> teamProgressiveRemote;
static const RemoteRange teamProgressiveGainRanges[] = {
    {TeamProgressiveEventRemoteConfigs::NLevelTeamProgressiveGain, 0, 1000},
    {TeamProgressiveEventRemoteConfigs::HLevelTeamProgressiveGain, 0, 1000},
    {TeamProgressiveEventRemoteConfigs::VHLevelTeamProgressiveGain, 0, 1000}};
static const SaveDefinitionClass<TeamProgressiveEventSaveData> teamProgressiveSave(SaveFieldType::OfServer);

void TeamProgressiveEventSaveData::Save() { SaveManager::SaveClassAtFrameEnd<TeamProgressiveEventSaveData>(); }

void TeamProgressiveEventSaveData::StartCounting(const std::string& eventID) {
  // The same event keeps its counters, so this can be called before each count without losing the
  // earlier ones.
  if (AutoPoppedEventID == eventID) return;
  AutoPoppedEventID = eventID;
  AutoJoinPopupShowCountForCurrentEventID = AutoSuccessPopupShowCountForCurrentEventID =
      AutoFailPopupShowCountForCurrentEventID = 0;
  Save();
}

Game::MenuRewards::EventTypeAmount TeamProgressiveEventReward::GetEventTypeAmount() const {
  return {Game::Common::Utils::ParseRewardType(reward), count};
}

bool TeamProgressiveEventResult::IsChestClaimed(int chest) const {
  // Flag hands out a pointer for writing and is not const, so a copy is asked. Without
  // chestCollect the copy has no chest opened, and a number outside 1 to 3 gives null and so
  // false.
  ChestCollectInfo info = chestCollect.value_or(ChestCollectInfo());
  const bool* flag = info.Flag(chest);
  return flag && *flag;
}

void TeamProgressiveEventResult::SetChestClaimed(int chest) {
  if (bool* flag = chestCollect ? chestCollect->Flag(chest) : nullptr) *flag = true;
}

void TeamProgressiveEventResult::SetCollected(int reward) {
  // HasRankReward looks for "rewarded" alone, so any other text marks the reward as collected.
  if (reward == RankReward)
    userStatus = "notRewarded";
  else
    SetChestClaimed(reward);
}

int TeamProgressiveEventResult::RankOf(const std::string& userID) const {
  const auto found = std::ranges::find(leaderboardUsers, userID, &TeamProgressiveEventParticipants::userID);
  // The third user, at index 2, gets rank 3.
  return found == leaderboardUsers.end() ? 0 : static_cast<int>(found - leaderboardUsers.begin()) + 1;
}

int TeamProgressiveEventResult::PinsOf(const std::string& userID) const {
  const int rank = RankOf(userID);
  // A 0 can mean no pins or not in the list, and the -1 of a member who does not take part comes
  // through unchanged.
  return rank > 0 ? leaderboardUsers[rank - 1].pin : 0;
}

bool TeamProgressiveEventResult::HasAnyUnclaimedChest(const std::vector<ChestRewards>& chests) const {
  if (!chestCollect || PinsOf(UserUtils::UserId()) <= 0) return false;
  // Index i holds chest i + 1, and the limit of 3 is the number of flags in ChestCollectInfo. With
  // targets 100, 300 and 600, a score of 350 and chest 1 opened, the second pass finds chest 2 and
  // returns true.
  for (int i = 0; i < std::min(static_cast<int>(chests.size()), 3); ++i)
    if (!IsChestClaimed(i + 1) && teamScore >= chests[i].target) return true;
  return false;
}

// With both times at 0 the end date is the moment of the call, so the event does not count as
// running; waitingForResults is what tells it from one that has ended.
TeamProgressiveEventLeaderboardLocalData::TeamProgressiveEventLeaderboardLocalData(
    const TeamProgressiveEventLeaderboard& answer)
    : TeamProgressiveEventResult(answer),
      chestRewards(answer.chestRewards),
      leaderboardRewards(answer.leaderboardRewards),
      prev(answer.prev),
      endDate(TimeManager::GetSystemTime() + std::chrono::seconds(answer.remainingTime)),
      rewardEndDate(TimeManager::GetSystemTime() + std::chrono::seconds(answer.remainingRewardedTime)),
      waitingForResults(answer.remainingTime == 0 && answer.remainingRewardedTime == 0) {}

namespace {

template <class F>
TeamProgressiveEventUtils::Participants Filter(const TeamProgressiveEventUtils::Leaderboard& leaderboard, bool previous,
                                               F isWanted) {
  TeamProgressiveEventUtils::Participants wanted;
  // Asking for the previous event when there is none gives an empty list.
  if (previous && !leaderboard.prev) return wanted;
  for (const auto& user : previous ? leaderboard.prev->leaderboardUsers : leaderboard.leaderboardUsers)
    if (isWanted(user.pin)) wanted.push_back(user);
  return wanted;
}

}  // namespace

TeamProgressiveEventUtils::Participants TeamProgressiveEventUtils::GetContributors(const Leaderboard& leaderboard,
                                                                                   bool previous) {
  return Filter(leaderboard, previous, [](int pin) { return pin > 0; });
}

TeamProgressiveEventUtils::Participants TeamProgressiveEventUtils::GetNonContributors(const Leaderboard& leaderboard,
                                                                                      bool previous) {
  return Filter(leaderboard, previous, [](int pin) { return pin == 0; });
}

TeamProgressiveEventUtils::Participants TeamProgressiveEventUtils::GetNonParticipants(const Leaderboard& leaderboard,
                                                                                      bool previous) {
  return Filter(leaderboard, previous, [](int pin) { return pin == -1; });
}
