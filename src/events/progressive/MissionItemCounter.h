#pragma once
#include <optional>
#include <vector>

#include "events/progressive/EventItem.h"

class BoardCell;
class Piece;
enum class DamageType : int;
namespace Game::Enum {
enum class PieceType : int;
}

// Watches the board for the items that the mission of the progressive event asks for.
//
// A piece of the mission's colour is counted in exactly one way: with its link; by itself when a rocket or a super
// power hits it or when it turns into another piece; or among the cells that a bomb, propeller or blaster reports.
class MissionItemCounter : public Tracked {
 public:
  MissionItemCounter();

  std::optional<EventMissionType> Mission;  // Nothing is counted without one.
  Event<Vec3, int, int, bool> OnCounted;    // position, item id of the sprite, amount, whether to turn the sprite

  // The points for the moves and special pieces that are left when a level is won.
  int FinishingBonus() const;

 private:
  bool IsCounting() const;
  bool IsMissionColor(int itemId) const;
  void OnLinkFinished(int itemId, Vec3 position, int count, const std::vector<Vec2Int>& locations);
  void OnItemExploded(int itemId, int damageId, DamageType damageType, Vec3 position);
  void OnItemConverted(int itemId, DamageType damageType, Vec3 position);
  void OnSpecialPieceCreated(PieceType pieceType, const Ref<Piece>& piece);
  void OnCellsDestroyed(int specialPieceId, Vec3 position, const std::vector<Ref<BoardCell>>& cells);
};
