/*
 * Collects events in a list and writes them to the cache on the thread pool.
 */
#include "analytics/service/cache/EventCacherManager.h"

#include "engine/frame/Time.h"
#include "engine/objects/Routine.h"

void EventCacherManager::CacheEvent(const Engine::JsonValue& event) {
  if (Engine::Time::IsStepped()) return _eventCacher->CacheEvent(event);  // so that a run can be repeated
  bool isFirst = false;
  {
    const std::lock_guard lock(_waitingMutex);
    isFirst = _waiting.empty();
    _waiting.push_back(event);
  }
  // Only the event that finds the list empty posts a task; later ones join its batch.
  if (isFirst) Engine::PostToPool([self = shared_from_this()] { self->WriteWaiting(); });
}

std::vector<IEventCacher::Batch> EventCacherManager::GetEvents() {
  WriteWaiting();
  return _eventCacher->GetEvents();
}

void EventCacherManager::WriteWaiting() {
  // Locked before the list is taken, so batches are written in order and GetEvents waits for a
  // running one.
  const std::lock_guard writing(_writing);
  std::vector<Engine::JsonValue> events;
  {
    const std::lock_guard lock(_waitingMutex);
    events.swap(_waiting);
  }
  for (const Engine::JsonValue& event : events) _eventCacher->CacheEvent(event);
}
