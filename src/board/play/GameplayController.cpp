#include "board/play/GameplayController.h"

#include "engine/assets/RegisterComponent.h"
#include "guidance/haptics/HapticManager.h"

ENGINE_COMPONENT(GameplayController);

void GameplayController::StartGameplay() {
  IsActive = true;
  _startTime = Time::Now();
}
