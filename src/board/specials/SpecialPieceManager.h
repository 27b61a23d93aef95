#pragma once
#include <vector>

#include "board/pieces/Piece.h"
#include "board/specials/propeller/PropellerAnimationType.h"

namespace Game::SpecialPiece {
enum class SpecialComboPieceType : int;
}

// Fires special pieces, alone or with those that touch them: the one way in which any of them goes off.
class SpecialPieceManager {
 public:
  using Pieces = std::vector<Ref<Piece>>;

  // Gives whether the piece is fired alone. Then it may be asked to go off by a tap, which comes back here. A damage id
  // of -1 takes a new one.
  static bool Activate(Piece& specialPiece, bool checkForNeighbourSpecialPieces,
                       bool shouldUseTakeDamageOnSingleSpecialPiece, int turnId, int damageId);
  // A link of special pieces: one combination, where the last one stands.
  static void ActivateWithSpecificList(Piece& centerSpecialPiece, const Pieces& otherSpecialPieces, int turnId);
  // Without a look at what lies there.
  static void Activate(PieceType pieceType, Vec2Int location, bool isTriggeredFromPropellerProjectile, int turnId,
                       int damageId);
  // Fires a combo without merging pieces. The combo frees its cell once more than it reserves it, so the caller
  // reserves the cell first.
  static void Activate(Vec2Int location, Game::SpecialPiece::SpecialComboPieceType specialComboPieceType, int turnId,
                       int damageId);
  static void OperateProjectileTargetReached(BoardCell& boardCellToExplode,
                                             PropellerAnimationType propellerAnimationType,
                                             bool isConvertedFromColorBlaster, int turnId, int damageId);

  // The two strongest decide; of equals the one that comes first.
  static Game::SpecialPiece::SpecialComboPieceType GetSpecialPieceType(const Pieces& specialPieces);

 private:
  static void ActivateCombo(const Pieces& pieces, bool isDiagonal, int turnId);
};
