#include "board/effects/flights/CollectableTicketAnimController.h"

#include "board/level/LevelManager.h"
#include "engine/data/RegisterComponent.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/MissionPanelConstants.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "ui/level/hud/MissionPanel.h"

ENGINE_COMPONENT(CollectableTicketAnimController);

float CollectableTicketAnimController::TicketSizeScaleMultiplier(int missionCount) {
  const auto& sizes = ConstantsManager::MissionPanelConstants().MissionCellSizes;
  return missionCount < 1 || missionCount > 3 ? 1
                                              : sizes.at(static_cast<std::size_t>(missionCount - 1)).x / sizes.at(3).x;
}

void CollectableTicketAnimController::OnCreated() {
  Signals::Get<BoardGamePlayWindowTopPartAnimFinishedSignal>().AddListener(
      this, &CollectableTicketAnimController::CalculateTargetPos);
}

void CollectableTicketAnimController::CalculateTargetPos() {
  const auto& missions = LevelManager::Instance()->CurrentLevel()->missions;
  _finalScaleMultiplier = TicketSizeScaleMultiplier(static_cast<int>(missions.size()));
  for (std::size_t i = 0; i < std::min(missions.size(), MissionPanel::MissionItems.size()); ++i) {
    if (!missions[i]->IsInTargetIds(static_cast<int>(ObstacleType::TicketBox))) continue;
    _targetPos =
        MissionPanel::MissionItems[i]->GetTransform().Position() - Vec3(boneOffSetMissionSize4 * _finalScaleMultiplier);
    _isTargetPosCalculated = true;
    return;
  }
}

void CollectableTicketAnimController::OnSentBackToPool() {
  if (ticketTweenStart) ticketTweenStart->GetTransform().SetLocalScale(1);
}
