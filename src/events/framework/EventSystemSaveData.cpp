/*
 * Reads and changes the saved event state, which lives in static maps keyed by the kind of event.
 * The getters look keys up with find, so reading adds no entry, and a missing key counts as false
 * or zero. The setters change the map first and then request the save.
 */
#include "events/framework/EventSystemSaveData.h"

#include "engine/data/Record.h"
#include "foundation/utils/Texts.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"

static const SaveDefinitionClass<EventSystemSaveData> EventSystemSaved(SaveFieldType::OfServer);

void EventSystemSaveData::SetHasJoined(KnotwellEventType eventType, bool hasJoined) {
  // Joining again on a later day counts as a change although the flag is already true, so the time
  // is renewed. A second call on the same day returns early. Leaving and rejoining within a day
  // sets the flag but keeps the earlier time.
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

// Looks only at the time, so it stays true after the player leaves on the day of joining.
bool EventSystemSaveData::GetHasJointedToday(KnotwellEventType eventType) {
  const auto found = JointDateTimes.find(eventType);
  return found != JointDateTimes.end() &&
         Game::Common::Utils::AreDateTimesOnSameDay(found->second, TimeManager::GetSystemTime());
}

void EventSystemSaveData::SetJoinRequested(KnotwellEventType eventType, bool isRequested) {
  if (IsJoinRequested(eventType) == isRequested) return;
  JoinRequests[eventType] = isRequested;
  SaveManager::SaveClassAtFrameEnd<EventSystemSaveData>();
}

bool EventSystemSaveData::IsJoinRequested(KnotwellEventType eventType) {
  const auto found = JoinRequests.find(eventType);
  return found != JoinRequests.end() && found->second;
}

void EventSystemSaveData::SetEarnedEventScore(KnotwellEventType eventType, int amount) {
  // Replaces the stored score, so the caller passes the new total and not an increase.
  EarnedEventScore[eventType] = amount;
  SaveManager::SaveClassAtFrameEnd<EventSystemSaveData>();
}

int EventSystemSaveData::GetEarnedEventScore(KnotwellEventType eventType) {
  const auto found = EarnedEventScore.find(eventType);
  return found == EarnedEventScore.end() ? 0 : found->second;
}
