/*
 * Keeps the list of won races in step with the current race and looks up prizes that still wait.
 * Save() names a joined race before listing its win, because WonRaces is keyed by that name.
 */
#include "events/rush/RushEventSaveData.h"

#include "engine/data/Record.h"
#include "engine/text/DateForms.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

static const SaveDefinitionClass<RushEventSaveData> RushEventSaved(SaveFieldType::Synced);

void RushEventSaveData::Save() {
  if (auto& race = RushRace(); race.rushEventJointDateTime != DateTime()) {
    // An older build saved no name, and marked a won race as observed when its prize was claimed.
    const bool isOfOldBuild = race.claimId.empty() && race.isFinishedStateObservedFromUser;
    if (race.claimId.empty())
      race.claimId = Format("rush/{}/{}", Engine::WriteDate(race.rushEventJointDateTime, "yyyy-MM-dd"), joinCount);
    // try_emplace leaves an existing entry alone, so saving again cannot turn a claimed prize back
    // into an unclaimed one.
    if (race.IsWon()) WonRaces.try_emplace(race.claimId, isOfOldBuild);
  }
  SaveManager::SaveClassAtFrameEnd<RushEventSaveData>();
}

std::string RushEventSaveData::FindWaitingPrize() {
  const bool isCurrentWon = RushRace().GetMyPlayerRank() == 1;
  for (const auto& [race, isClaimed] : WonRaces)
    if (!isClaimed && !(isCurrentWon && race == RushRace().claimId)) return race;
  return {};
}

void RushEventSaveData::FollowCurrentEventID() {
  // exchange hands back the old value: going from 3 to 4 clears the count, while a second call
  // compares 4 with 4 and keeps it.
  if (std::exchange(lastEventID, currentEventID) != currentEventID) AutoJoinPopupShowCountForCurrentEventID = 0;
}
