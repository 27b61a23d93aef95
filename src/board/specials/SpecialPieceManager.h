#pragma once
#include <vector>

#include "board/pieces/Piece.h"
#include "board/specials/propeller/PropellerAnimationType.h"

namespace Game::SpecialPiece {
enum class SpecialComboPieceType : int;
}

// The single entry point for firing special pieces, alone or as a combo with those that touch them.
class SpecialPieceManager {
 public:
  using Pieces = std::vector<Ref<Piece>>;

  // Returns whether the piece fires alone. With the take-damage flag a single piece is fired by a tap hit, which calls
  // this function again. A damage id of -1 takes a new one.
  static bool Activate(Piece& specialPiece, bool checkForNeighbourSpecialPieces,
                       bool shouldUseTakeDamageOnSingleSpecialPiece, int turnId, int damageId);
  // Fires a link of special pieces as one combo at the centre piece.
  static void ActivateWithSpecificList(Piece& centerSpecialPiece, const Pieces& otherSpecialPieces, int turnId);
  // Fires a kind at a location, whatever the cell holds.
  static void Activate(PieceType pieceType, Vec2Int location, bool isTriggeredFromPropellerProjectile, int turnId,
                       int damageId);
  // Fires a combo without merging pieces. The combo frees its cell once more than it reserves it, so the caller
  // reserves the cell first.
  static void Activate(Vec2Int location, Game::SpecialPiece::SpecialComboPieceType specialComboPieceType, int turnId,
                       int damageId);
  static void OperateProjectileTargetReached(BoardCell& boardCellToExplode,
                                             PropellerAnimationType propellerAnimationType,
                                             bool isConvertedFromColorBlaster, int turnId, int damageId);

  // The two pieces with the highest priority decide the combo; ties keep the earlier piece.
  static Game::SpecialPiece::SpecialComboPieceType GetSpecialPieceType(const Pieces& specialPieces);

 private:
  static void ActivateCombo(const Pieces& pieces, bool isDiagonal, int turnId);
};
