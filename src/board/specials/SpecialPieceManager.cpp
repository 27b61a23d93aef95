/*
 * Decides how a special piece goes off and passes it to the right controller. A tapped piece may
 * gather neighbouring special pieces; two or more become a combo whose type comes from the two of
 * highest priority, while a lone one is hit through its cell or activated directly. The other
 * entry points start from a given list, type or location. Throughout, the first piece of a list is
 * the centre at which the combo fires, and the rest are passed as the others.
 */
#include "board/specials/SpecialPieceManager.h"

#include "analytics/TallymetricEventHelper.h"
#include "board/grid/BoardSearches.h"
#include "board/grid/LinkRules.h"
#include "board/items/DamageType.h"
#include "board/play/BoardManager.h"
#include "board/specials/SpecialPieceController.h"
#include "board/specials/SpecialPieceControllerFactory.h"
#include "board/specials/combos/SpecialComboPropellerPieceController.h"
#include "board/specials/propeller/PropellerController.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/enums/ItemTypes.h"
#include "foundation/signals/SpecialPieceSignals.h"

using Game::SpecialPiece::SpecialComboPieceType;

namespace {

using Pieces = SpecialPieceManager::Pieces;

// Only ever sets the flag, so a later call without a blaster does not undo an earlier one.
void WaitForBlaster(const Pieces& pieces) {
  if (std::any_of(pieces.begin(), pieces.end(), [](const Ref<Piece>& piece) {
        return BoardUtils::IsAnyColorBlasterPieceType(piece->GetPieceType());
      }))
    BoardManager::Instance()->ShouldWaitStabilizationAfterSpecialPieceAction = true;
}

// Both coordinates must differ: (2, 3) and (3, 4) are diagonal, (2, 3) and (2, 4) are not.
bool AreDiagonal(const Piece& a, const Piece& b) {
  return a.Location.x != b.Location.x && a.Location.y != b.Location.y;
}

}  // namespace

// Returns true when the piece went off alone and false when it became part of a combo. A combo
// does not use the given damage id but passes on -1.
bool SpecialPieceManager::Activate(Piece& specialPiece, bool checkForNeighbourSpecialPieces,
                                   bool shouldUseTakeDamageOnSingleSpecialPiece, int turnId, int damageId) {
  Pieces pieces{specialPiece};
  if (checkForNeighbourSpecialPieces) {
    BoardUtils::FindAllNeighbourSpecialPiecesAndAddToResult(specialPiece, RemoteConfigs::ComboConsumesAllSpecials,
                                                            false, pieces);
    WaitForBlaster(pieces);
  }
  if (pieces.size() > 1) {
    ActivateCombo(pieces, false, turnId);
    return false;
  }

  specialPiece.FinishPieceTypeChangeTween(PieceChangeAnimInterruptType::Explode);
  BoardCell& cell = *specialPiece.CurrentBoardCell;
  // On this path the hit on the cell sets off whatever follows, so neither the consumed signal nor
  // the controller is called here.
  if (shouldUseTakeDamageOnSingleSpecialPiece) {
    BoardManager* board = BoardManager::Instance().Get();
    cell.Hit(DamageType::Tap, turnId, damageId, Action<bool>(board, [board] { board->Shift(); }));
    return true;
  }
  // Type and location are copied before the signal, so the activation does not depend on what
  // listeners do to the piece.
  const PieceType type = specialPiece.GetPieceType();
  const Vec2Int location = specialPiece.Location;
  Signals::Get<SpecialPieceConsumed>().Dispatch(specialPiece, cell.PositionOnUILayer);
  // Needed again because the check above is skipped when neighbours are not searched.
  WaitForBlaster(pieces);
  SpecialPieceControllerFactory::GetController(type).Activate(location, turnId, damageId);
  return true;
}

void SpecialPieceManager::ActivateWithSpecificList(Piece& centerSpecialPiece, const Pieces& otherSpecialPieces,
                                                   int turnId) {
  Pieces pieces{centerSpecialPiece};
  pieces.insert(pieces.end(), otherSpecialPieces.begin(), otherSpecialPieces.end());
  // The others are taken as a chain that ends next to the centre, so only the last one is compared
  // with it. For a centre at (2, 2) and others at (1, 1) and (2, 1), the pairs (2, 1)-(2, 2) and
  // (1, 1)-(2, 1) are both straight, so the link is not diagonal.
  bool isDiagonal = !otherSpecialPieces.empty() && AreDiagonal(*otherSpecialPieces.back(), centerSpecialPiece);
  for (std::size_t i = 1; i < otherSpecialPieces.size(); ++i)
    isDiagonal = isDiagonal || AreDiagonal(*otherSpecialPieces[i - 1], *otherSpecialPieces[i]);
  ActivateCombo(pieces, isDiagonal, turnId);
}

void SpecialPieceManager::ActivateCombo(const Pieces& pieces, bool isDiagonal, int turnId) {
  const SpecialComboPieceType type = GetSpecialPieceType(pieces);
  TallymetricEventHelper::AddSpecialLink(type, static_cast<int>(pieces.size()), isDiagonal);
  // Running type changes are finished before the listeners and the controller get the pieces.
  for (const auto& piece : pieces) piece->FinishPieceTypeChangeTween(PieceChangeAnimInterruptType::Merge);
  Signals::Get<SpecialComboPiecesConsumed>().Dispatch(pieces, type,
                                                      pieces.front()->CurrentBoardCell->PositionOnUILayer);
  const Vec2Int location = pieces.front()->Location;
  const Pieces others(pieces.begin() + 1, pieces.end());
  // The range test relies on the enum listing the propeller combos next to each other. One
  // declared outside these bounds would go to the other factory method and end in its default.
  if (type >= SpecialComboPieceType::PropellerWithPropeller &&
      type <= SpecialComboPieceType::PropellerWithVerticalRocket)
    SpecialPieceControllerFactory::GetPropellerComboController(type).Activate(
        location, others, BoardUtils::GetPropellerAnimationTypeFromSpecialComboType(type), turnId, -1);
  else
    SpecialPieceControllerFactory::GetController(type).Activate(location, others, turnId, -1);
}

void SpecialPieceManager::Activate(Vec2Int location, SpecialComboPieceType specialComboPieceType, int turnId,
                                   int damageId) {
  // The others are empty, as no pieces are merged here and the type is given rather than worked
  // out.
  SpecialPieceControllerFactory::GetController(specialComboPieceType).Activate(location, {}, turnId, damageId);
}

void SpecialPieceManager::OperateProjectileTargetReached(BoardCell& boardCellToExplode,
                                                         PropellerAnimationType propellerAnimationType,
                                                         bool isConvertedFromColorBlaster, int turnId, int damageId) {
  SpecialPieceControllerFactory::GetPropellerController().OperateProjectileTargetReached(
      boardCellToExplode, propellerAnimationType, isConvertedFromColorBlaster, turnId, damageId);
}

void SpecialPieceManager::Activate(PieceType pieceType, Vec2Int location, bool isTriggeredFromPropellerProjectile,
                                   int turnId, int damageId) {
  SpecialPieceController& controller = SpecialPieceControllerFactory::GetController(pieceType);
  // Must follow GetController, which resets this flag each time it hands out the controller.
  controller.SetTriggeredFromPropellerProjectile(isTriggeredFromPropellerProjectile);
  controller.Activate(location, turnId, damageId);
}

// Finds the two highest priorities in one pass; any further pieces do not affect the type. Fewer
// than two pieces give RocketWithRocket.
SpecialComboPieceType SpecialPieceManager::GetSpecialPieceType(const Pieces& specialPieces) {
  if (specialPieces.size() < 2) return SpecialComboPieceType::RocketWithRocket;
  PieceType best = PieceType::None, second = PieceType::None;
  int bestPriority = -1, secondPriority = -1;
  for (const auto& piece : specialPieces) {
    const PieceType type = piece->GetPieceType();
    const int priority = BoardUtils::GetPieceTypePriorityValue(type);
    // A new best pushes the old one down to second, and a tie with the best lands in second.
    // Priorities 2, 5, 5 give best 5 with second 2, and then the last 5 replaces the 2.
    if (priority > bestPriority) {
      second = std::exchange(best, type);
      secondPriority = std::exchange(bestPriority, priority);
    } else if (priority > secondPriority) {
      second = type;
      secondPriority = priority;
    }
  }
  return BoardUtils::GetSpecialPieceTypeFromTwoPieceType(best, second);
}
