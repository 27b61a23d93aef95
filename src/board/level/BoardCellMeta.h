#pragma once
#include <optional>
#include <string>

#include "board/level/CellExtras.h"

// One shield of a cell as the level describes it.
struct ShieldInfo {
  ::ShieldType shieldType = {};
  int health = 0;
  std::shared_ptr<ShieldExtraBase> shieldExtraBase;
};

// One cell as the level describes it.
struct BoardCellMeta {
  Vec2Int location;               // column from the left, row from the bottom
  bool isActive = true;           // false: a hole in the board
  std::optional<int> health = 0;  // empty: the item's maximum
  std::optional<int> pieceId = 0;
  std::optional<int> obstacleId = 0;
  std::optional<int> navigationId = 0;
  std::optional<int> navigationPairId = -1;
  std::shared_ptr<CellExtraBase> extra;
  std::vector<ShieldInfo> shieldInfos;  // the lowest first
  Vec2 itemAdditionalPos;

  bool HasOutPointNavigationItem() const;
  std::string ToString() const;
};
