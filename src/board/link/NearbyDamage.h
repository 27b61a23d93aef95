#pragma once
#include "board/grid/BoardCell.h"
#include "engine/base/OrderedMap.h"

class BoardManager;

// Damages the items next to linked pieces: boxes and the like, and items that accept only the link's colour.
class NearbyDamage : public Tracked {
 public:
  explicit NearbyDamage(BoardManager& board) : _board(board) {}

  void ChangeLatestLinkNearbyDamageType(PieceType pieceType);
  // Remembers the colour of a link, whose hits may still be running when the next link is finished.
  void BeginLink(int damageId) { _typesOfLinks[damageId] = _latestLinkNearbyDamageType; }

  // Reserves the neighbours that will be hit, so that they do not fall before the hit.
  BoardCells FindAndOccupyBoardCellsTakingNearbyDamage(Vec2Int location, int turnId, bool isShiftNeeded);
  static BoardCells GetNearbyBoardCells(Vec2Int location);
  void OnPieceDamagedByLink(Vec2Int location, int damageId, int turnId);
  void Reset();

 private:
  using Reservation = std::pair<Ref<BoardCell>, int>;  // the cell and the turn

  void Release(const Reservation& reservation);

  BoardManager& _board;
  DamageType _latestLinkNearbyDamageType = DamageType::None;
  Engine::OrderedMap<int, DamageType> _typesOfLinks;  // of this level, by damage id
  std::vector<Reservation> _occupiedBoardCellsByNearbyDamaged;
};
