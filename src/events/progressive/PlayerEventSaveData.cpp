/*
 * Reads and writes the progress of the run chosen by Enter, which must come first. A run without
 * an entry falls back to the values that were saved last.
 */
#include "events/progressive/PlayerEventSaveData.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/data/Record.h"
#include "sdk/core/save/SaveDefinitionClass.h"

static const SaveDefinitionClass<PlayerEventSaveData> PlayerEventSaved(SaveFieldType::Synced);

bool PlayerEventSaveData::Enter(const std::string& run, int eventId) {
  _run = run;
  // A save without any runs still counts as joined if its event id matches, and Reached then takes
  // its plain members.
  const bool isOfEarlierBuild = Runs.empty() && _eventId == eventId;
  return isOfEarlierBuild || Runs.contains(run);
}

PlayerEventSaveData::RunProgress PlayerEventSaveData::Reached() {
  const auto found = Runs.find(_run);
  if (found == Runs.end()) return {_eventId, _currentMissionStep, _progressAmount};
  const std::string& reached = found->second;
  // atoi stops at the slash: "3/45" gives step 3, the part behind the slash gives 45, and run
  // "203/2026-03-09" gives event 203.
  return {std::atoi(_run.c_str()), std::atoi(reached.c_str()), std::atoi(reached.c_str() + reached.find('/') + 1)};
}

void PlayerEventSaveData::Reach(int step, int progress) {
  _currentMissionStep = step;
  _progressAmount = progress;
  Runs[_run] = Engine::Format("{0}/{1}", step, progress);
}

void PlayerEventSaveData::SetProgress(int amount) {
  Reach(CurrentMissionStep(), amount);
  TallymetricEventHelper::UpdateUserDataExperience(amount);
}

int PlayerEventSaveData::GetEventIdJoinCount(int eventId) {
  const auto found = eventIdJoinCountDictionary.find(eventId);
  return found == eventIdJoinCountDictionary.end() ? 0 : found->second;
}
