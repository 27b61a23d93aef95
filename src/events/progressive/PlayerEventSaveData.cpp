#include "events/progressive/PlayerEventSaveData.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/data/Record.h"
#include "sdk/core/save/SaveDefinitionClass.h"

static const SaveDefinitionClass<PlayerEventSaveData> PlayerEventSaved(SaveFieldType::Synced);

void PlayerEventSaveData::SetProgress(int amount) {
  _progressAmount = amount;
  TallymetricEventHelper::UpdateUserDataExperience(amount);
}

int PlayerEventSaveData::GetEventIdJoinCount(int eventId) {
  const auto found = eventIdJoinCountDictionary.find(eventId);
  return found == eventIdJoinCountDictionary.end() ? 0 : found->second;
}
