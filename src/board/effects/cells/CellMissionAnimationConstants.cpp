/*
 * Supplies one table from an item's type ID to its flight time in seconds, mostly taken from the
 * UI animation constants. The lambda fills it on the first call and later calls return the same
 * map by reference, so constants changed after that have no effect here.
 */
#include "board/effects/cells/CellMissionAnimationConstants.h"

#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/enums/ItemTypes.h"

using namespace Game::Enum;

const Engine::OrderedMap<int, float>& CellMissionAnimationConstants::CellTypeIDToMissionAnimDuration() {
  static const Engine::OrderedMap<int, float> durations = [] {
    const Game::Common::UIAnimationConstants& c = ConstantsManager::UIAnimationConstants();
    constexpr int BasicPiecesAll = 5005;
    constexpr float Invasion = 0.01f;
    // Obstacle and piece types share these int keys, so a value used by both would keep just the
    // time written last.
    Engine::OrderedMap<int, float> made;
    made[static_cast<int>(ObstacleType::TicketBox)] = c.ticketPart1Duration + c.ticketPart2Duration;
    for (const PieceType type : {PieceType::Bird, PieceType::LargeBird, PieceType::Red, PieceType::Green,
                                 PieceType::Blue, PieceType::Yellow, PieceType::Purple})
      made[static_cast<int>(type)] = c.missionElementMoveUpDuration + c.missionElementMoveDownDuration;
    made[BasicPiecesAll] = c.missionElementMoveUpDuration + c.missionElementMoveDownDuration;
    made[static_cast<int>(ObstacleType::Invader)] = Invasion;
    made[static_cast<int>(ObstacleType::DestroyableCollectionTarget)] = c.pieOvenPart1Duration + c.pieOvenPart2Duration;
    return made;
  }();
  return durations;
}
