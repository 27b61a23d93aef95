#include "events/framework/EventSystemSaveData.h"

#include "engine/data/Record.h"
#include "foundation/utils/Texts.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"

static const SaveDefinitionClass<EventSystemSaveData> EventSystemSaved(SaveFieldType::Synced);

void EventSystemSaveData::SetHasJoined(KnotwellEventType eventType, bool hasJoined) {
  const bool isNewDay = hasJoined && !GetHasJointedToday(eventType);
  if (GetHasJoined(eventType) == hasJoined && !isNewDay) return;
  HasJoined[eventType] = hasJoined;
  if (isNewDay) JointDateTimes[eventType] = TimeManager::GetSystemTime();
  SaveManager::SaveClassAtFrameEnd<EventSystemSaveData>();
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

void EventSystemSaveData::SetEarnedEventScore(KnotwellEventType eventType, int amount) {
  if (GetEarnedEventScore(eventType) == amount) return;
  EarnedEventScore[eventType] = amount;
  SaveManager::SaveClassAtFrameEnd<EventSystemSaveData>();
}

int EventSystemSaveData::GetEarnedEventScore(KnotwellEventType eventType) {
  const auto found = EarnedEventScore.find(eventType);
  return found == EarnedEventScore.end() ? 0 : found->second;
}

UnansweredPush& EventSystemSaveData::UnansweredPushOf(KnotwellEventType eventType) {
  const auto [push, isNew] = UnansweredPushes.try_emplace(eventType);
  if (isNew) SaveManager::SaveClassAtFrameEnd<EventSystemSaveData>();
  return push->second;
}
