#pragma once
#include <vector>

#include "foundation/signals/Signals.h"

class BoardCell;
class SoilObstacle;
enum class DamageType : int;
struct ItemDamageParams;
namespace Game::Obstacles {
class InvaderObstacle;
}

// Obstacles, hints and the levels on which items are connected.
struct InvaderTookDamage : ASignal<int, Ref<Game::Obstacles::InvaderObstacle>> {};  // dmgID, invader
// damageIds, neighborBoardCells, cloudMakersBoardCells
struct CloudMakerActionRequested : ASignal<std::vector<int>, std::vector<Ref<BoardCell>>, std::vector<Ref<BoardCell>>> {
};
struct SoilExploded : ASignal<Ref<SoilObstacle>, const ItemDamageParams&> {};
struct RequestUpdateHint : ASignal<> {};
// boardCells, shouldHideVisuals, shouldUseControlGroup
struct RequestUpdateHintForGivenBoardCells : ASignal<std::vector<Ref<BoardCell>>, bool, bool> {};
struct RequestUpdateHintDataInstantly : ASignal<> {};
// itemId, damageId, damageType, position
struct ConnectItemsGameModeItemExplosionRecovered : ASignal<int, int, DamageType, Vec3> {};
struct ConnectItemGameModeSkipClicked : ASignal<> {};
struct ConnectItemGameModeCrossMarkRequested : ASignal<Vec3, float> {};  // position, displayDuration
struct ConnectItemGameModeLevelFinished : ASignal<> {};
