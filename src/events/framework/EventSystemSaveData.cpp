#include "events/framework/EventSystemSaveData.h"

#include "engine/data/Record.h"
#include "foundation/utils/Texts.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/util/TimeManager.h"

static const SaveDefinitionClass<EventSystemSaveData> EventSystemSaved(SaveFieldType::Synced);

void EventSystemSaveData::SetHasJoined(KnotwellEventType eventType, bool hasJoined) {
  HasJoined[eventType] = hasJoined;
  if (hasJoined) JointDateTimes[eventType] = TimeManager::GetSystemTime();
}

bool EventSystemSaveData::GetHasJoined(KnotwellEventType eventType) {
  const auto found = HasJoined.find(eventType);
  return found != HasJoined.end() && found->second;
}

bool EventSystemSaveData::GetHasJointedToday(KnotwellEventType eventType) {
  const auto found = JointDateTimes.find(eventType);
  return found != JointDateTimes.end() &&
         Game::Common::Utils::AreDateTimesOnSameDay(found->second, TimeManager::GetSystemTime());
}

int EventSystemSaveData::GetEarnedEventScore(KnotwellEventType eventType) {
  const auto found = EarnedEventScore.find(eventType);
  return found == EarnedEventScore.end() ? 0 : found->second;
}
