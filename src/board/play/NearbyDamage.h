#pragma once
#include "board/grid/BoardCell.h"
#include "engine/base/OrderedMap.h"

class BoardManager;

// What linked pieces do to their neighbours when they go: boxes wear down, and colours open what waits for them.
class NearbyDamage : public Tracked {
 public:
  explicit NearbyDamage(BoardManager& board) : _board(board) {}

  void ChangeLatestLinkNearbyDamageType(PieceType pieceType);
  // A link keeps its colour while the next one is drawn.
  void BeginLink(int damageId) { _typesOfLinks[damageId] = _latestLinkNearbyDamageType; }

  // Reserves the neighbours that will be hit, so that they stay where they are until then.
  BoardCells FindAndOccupyBoardCellsTakingNearbyDamage(Vec2Int location, int turnId, bool isShiftNeeded);
  static BoardCells GetNearbyBoardCells(Vec2Int location);
  void OnPieceDamagedByLink(Vec2Int location, int damageId);
  void Reset();

 private:
  void Release(const BoardCell& boardCell);

  BoardManager& _board;
  DamageType _latestLinkNearbyDamageType = DamageType::None;
  Engine::OrderedMap<int, DamageType> _typesOfLinks;  // of this level, by damage id
  BoardCells _occupiedBoardCellsByNearbyDamaged;  // once for each reservation
};
