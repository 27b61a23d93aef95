/*
 * Signals the end of a manager's turn, tells the listeners of its data about a backend answer
 * before the registry, and takes the base priority from the remote settings.
 */
#include "events/framework/IBaseEventManager.h"

#include "events/framework/EventSystemController.h"
#include "events/framework/EventSystemRemoteConfigs.h"
#include "foundation/signals/EventSignals.h"

void IBaseEventManager::OnAutoUIDismissed() { Signals::Get<RequestAutoUISequence>().Dispatch(this); }

void IBaseEventManager::BackendAnswered() {
  DataUpdated();
  EventSystemController::OnBackendAnswered(*this);
}

float IBaseEventManager::GetBaseEventPriority() const {
  return static_cast<float>(EventSystemRemoteConfigs::GetManagerPriority(GetManagerIdentifierName()));
}
