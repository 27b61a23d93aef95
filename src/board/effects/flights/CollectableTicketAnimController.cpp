/*
 * Works out where a collected ticket should land and keeps the result for TargetPos. A signal
 * connected on creation starts the calculation, which takes the first mission that both accepts
 * the ticket box and has a position. If there is none, the target keeps its earlier value.
 */
#include "board/effects/flights/CollectableTicketAnimController.h"

#include "board/level/LevelManager.h"
#include "board/play/BoardHud.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/MissionPanelConstants.h"
#include "foundation/signals/LevelScreenSignals.h"

ENGINE_COMPONENT(CollectableTicketAnimController);

// Gives the cell width for one to three missions relative to that for four, and 1 for other
// counts. Widths of 1.2 for two missions and 0.8 for four give 1.5.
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
  for (std::size_t i = 0; i < missions.size(); ++i) {
    const std::optional<Vec3> position = BoardHud::Current().MissionPosition(i);
    if (!position || !missions[i]->IsInTargetIds(static_cast<int>(ObstacleType::TicketBox))) continue;
    // The offset fits the cell size of four missions, so it is scaled too: 1.5 turns (-0.34, 1.65)
    // into (-0.51, 2.475).
    _targetPos = *position - Vec3(boneOffSetMissionSize4 * _finalScaleMultiplier);
    _isTargetPosCalculated = true;
    return;
  }
}

void CollectableTicketAnimController::OnSentBackToPool() {
  if (ticketTweenStart) ticketTweenStart->GetTransform().SetLocalScale(1);
}
