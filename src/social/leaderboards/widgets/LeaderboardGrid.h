#pragma once
#include "social/leaderboards/LeaderboardRows.h"
#include "social/leaderboards/widgets/LeaderboardPanelUIItem.h"
#include "social/leaderboards/widgets/ViewTeamOperationContainer.h"
#include "ui/widgets/scroll/OptimizedScrollRect.h"

// A board of any length. It creates only the rows that can be seen, and keeps the player's row at the edge of the list
// while it is out of sight; a tap on it scrolls there. A tap on any other row offers to view its team.
class LeaderboardGrid : public Component {
 public:
  Ref<OptimizedScrollRect> scrollRect;
  Ref<ViewTeamOperationContainer> viewTeamOperationContainer;
  int gridFirstItemRank = 1;  // the ranks before it are shown elsewhere, for example on a podium

  // `rows` must live as long as the grid shows them.
  void Show(const LeaderboardRows& rows);
  virtual void UpdateView();  // after the shown rows have changed

  void ScrollToTop();
  void ScrollToPlayer();
  void StopScroll() { scrollRect->StopScroll(); }
  void CloseOperationGO() { viewTeamOperationContainer->Hide(); }
  float ContentPosition() const { return scrollRect->Content().AnchoredY(); }
  void SetContentPosition(float y);  // one that ContentPosition has returned

  void OnCreated() override;
  void OnDisabled() override;
  void OnPaused(bool) override { StopScroll(); }
  void OnFocusChanged(bool) override { StopScroll(); }

 protected:
  const LeaderboardRows* Rows() const { return _rows.Get(); }
  void ViewTeamOf(const LeaderboardUIItem& item, bool flipDownwards);

 private:
  friend class LeaderboardPanelUIItem;
  void ShowRow(LeaderboardUIItem& row, int index, bool isPinned) const;
  void OnRowClicked(const LeaderboardPanelUIItem& item);
  void ScrollTo(int index);

  Ref<const LeaderboardRows> _rows;
  float _lastPosition = 0;
  BOOST_DESCRIBE_CLASS(LeaderboardGrid, (Component), (scrollRect, viewTeamOperationContainer, gridFirstItemRank), (),
                       ())
};
