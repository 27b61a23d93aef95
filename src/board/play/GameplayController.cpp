/*
 * Measures one play: FinishGameplay sets LevelTime from the time stored by StartGameplay before it
 * raises OnGameplayFinished, so listeners can already read the duration.
 */
#include "board/play/GameplayController.h"

#include "engine/assets/RegisterComponent.h"
#include "guidance/haptics/HapticManager.h"

ENGINE_COMPONENT(GameplayController);

void GameplayController::StartGameplay() {
  IsActive = true;
  _startTime = Time::Now();
}

void GameplayController::FinishGameplay(bool success) {
  IsActive = false;
  LevelTime = static_cast<float>(Time::Now() - _startTime);
  HapticManager::PlayPreset(success ? HapticPreset::Success : HapticPreset::Failure);
  OnGameplayFinished.Raise(success);
}
