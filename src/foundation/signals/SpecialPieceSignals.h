#pragma once
#include <vector>

#include "foundation/signals/Signals.h"

class BoardCell;
class Piece;
namespace Game::Enum {
enum class PieceType : int;
enum class SuperPowerType : int;
}  // namespace Game::Enum
namespace Game::SpecialPiece {
enum class SpecialComboPieceType : int;
}

// Special pieces, the propeller and super powers.
struct SpecialPieceCreated : ASignal<PieceType, Ref<Piece>> {};
struct SpecialPieceConsumed : ASignal<Ref<Piece>, Vec3> {};  // piece, centralSpecialPieceUIPos
// pieces, specialComboPieceType, centralSpecialPieceUIPos
struct SpecialComboPiecesConsumed : ASignal<std::vector<Ref<Piece>>, Game::SpecialPiece::SpecialComboPieceType, Vec3> {
};
// itemType, position, boardCells
struct SpecialPieceDestroyedCell : ASignal<int, Vec3, std::vector<Ref<BoardCell>>> {};
struct ColorBlasterActionFinished : ASignal<int> {};                      // colorBlasterID
struct ColorBlasterHitCountIncreased : ASignal<int, int, bool, Vec3> {};  // colorBlasterID, amount, isFirstHit, pos
struct PropellerSpawnPointUpdated : ASignal<float> {};                    // value
struct PlayPropellerGenerationAnimation : ASignal<Ref<BoardCell>, Action<>> {};      // targetBoardCell, onComplete
struct PropellerGenerationAnimationFinished : ASignal<Ref<BoardCell>, Action<>> {};  // boardCell, onComplete
struct PropellerTooltipBgClicked : ASignal<> {};
struct SuperPowerSelected : ASignal<SuperPowerType> {};
// superPowerTypeToChange, value
struct RequestChangeSuperPowerButtonImageVisibility : ASignal<SuperPowerType, bool> {};
struct RequestSuperpowerButtonAnimation : ASignal<SuperPowerType> {};
