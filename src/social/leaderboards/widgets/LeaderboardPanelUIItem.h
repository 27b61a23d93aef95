#pragma once
#include "social/leaderboards/widgets/LeaderboardUIItem.h"
#include "ui/widgets/scroll/OptimizedScrollViewItem.h"

class LeaderboardGrid;

// What all rows of a board share: each asks the grid for the entry at its index.
struct LeaderboardPanelUIItemData : OptimizedScrollViewItemData {
  explicit LeaderboardPanelUIItemData(LeaderboardGrid& grid) : Grid(grid) {}
  Ref<LeaderboardGrid> Grid;
};

// Puts a LeaderboardUIItem into the recycling list of a LeaderboardGrid.
class LeaderboardPanelUIItem : public OptimizedScrollViewItem {
 public:
  Ref<LeaderboardUIItem> row;

  void OnCreated() override;
  void OnItemChanged(OptimizedScrollViewItemData& data) override;

 private:
  Ref<LeaderboardGrid> _grid;
  BOOST_DESCRIBE_CLASS(LeaderboardPanelUIItem, (OptimizedScrollViewItem), (row), (), ())
};
