#pragma once
#include <vector>

#include "engine/base/Describe.h"
#include "foundation/Names.h"

// The layout of a given number of reward items, in canvas units.
struct MenuRewardsPlacementInformation {
  std::vector<Vec2> itemPositions, itemPositionsForChest;
  Vec2 itemScale{1, 1}, chestScale{1, 1};

  // Items beyond the layout share its places.
  Vec2 GetItemPosition(std::size_t index, bool hasChest) const {
    const auto& positions = hasChest && !itemPositionsForChest.empty() ? itemPositionsForChest : itemPositions;
    return positions.empty() ? Vec2() : positions[index % positions.size()];
  }
  Vec2 GetItemScale(bool hasChest) const { return hasChest ? chestScale : itemScale; }

  BOOST_DESCRIBE_CLASS(MenuRewardsPlacementInformation, (),
                       (itemPositions, itemPositionsForChest, itemScale, chestScale), (), ())
};
