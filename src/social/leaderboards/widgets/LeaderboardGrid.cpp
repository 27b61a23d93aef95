/*
 * Feeds a recycling list from a set of rows that it refers to but does not own. UpdateView passes
 * the scroll rect a count and one shared data object; a row that gets a new index comes back
 * through OnItemChanged to ShowRow for its entry. The team popup hangs on a row, so scrolling,
 * disabling and jumps close it.
 */
#include "social/leaderboards/widgets/LeaderboardGrid.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(LeaderboardGrid);
ENGINE_COMPONENT(LeaderboardPanelUIItem);

namespace {
constexpr float LeastMovement = 0.1f;  // of the content; when the list is stopped, rounding can move it by less
}

void LeaderboardPanelUIItem::OnCreated() {
  row->OnClicked.Add(this, [this] {
    if (_grid) _grid->OnRowClicked(*this);
  });
}

void LeaderboardPanelUIItem::OnItemChanged(OptimizedScrollViewItemData& data) {
  _grid = static_cast<LeaderboardPanelUIItemData&>(data).Grid;
  _grid->ShowRow(*row, ItemIndex(), IsConstantItem());
}

void LeaderboardGrid::OnCreated() {
  scrollRect->Scrolled.Add(this, [this](const Vec2&) {
    const float position = ContentPosition();
    if (std::abs(std::exchange(_lastPosition, position) - position) > LeastMovement) CloseOperationGO();
  });
}

void LeaderboardGrid::OnDisabled() {
  StopScroll();
  CloseOperationGO();
}

void LeaderboardGrid::Show(const LeaderboardRows& rows) {
  _rows = rows;
  UpdateView();
}

void LeaderboardGrid::UpdateView() {
  if (!_rows) return;
  // With gridFirstItemRank 4 and ten rows, three are skipped and seven listed. Player index 5
  // becomes 2; index 1, on the podium, becomes -2 and is raised to -1 for no row here.
  const int skipped = gridFirstItemRank - 1, count = std::max(_rows->Count() - skipped, 0);
  const auto data = std::make_shared<LeaderboardPanelUIItemData>(*this);
  scrollRect->UpdateData(OptimizedScrollRect::Items(static_cast<std::size_t>(count), data), false,
                         std::max(_rows->PlayerIndex() - skipped, -1));
}

void LeaderboardGrid::ShowRow(LeaderboardUIItem& row, int index, bool isPinned) const {
  const int position = index + gridFirstItemRank - 1;
  // Set before Initialize, because derived rows read the rank while they fill their frame.
  row.SetRankOfItem(position + 1);
  row.Initialize(_rows->EntryAt(position), true, isPinned);
}

void LeaderboardGrid::OnRowClicked(const LeaderboardPanelUIItem& item) {
  if (item.IsConstantItem()) return ScrollToPlayer();
  ViewTeamOf(*item.row, scrollRect->ContainsFirstHalfItem(item.ItemIndex()));
}

void LeaderboardGrid::ViewTeamOf(const LeaderboardUIItem& item, bool flipDownwards) {
  StopScroll();
  // Without this, the jump caused by stopping could count as scrolling and close the popup just
  // opened.
  _lastPosition = ContentPosition();  // a list that was past its end is back there now
  viewTeamOperationContainer->Toggle(item.Entry().teamID, item.GetObject(), flipDownwards);
}

void LeaderboardGrid::ScrollToTop() { ScrollTo(0); }

void LeaderboardGrid::ScrollToPlayer() {
  if (_rows) ScrollTo(_rows->PlayerIndex() - gridFirstItemRank + 1);
}

// Ten times the distance takes a second more.
void LeaderboardGrid::ScrollTo(int index) {
  // Also catches a player who is missing or ranked before the first listed row, as the index is
  // then negative.
  if (index < 0 || index >= std::ssize(scrollRect->Data())) return;
  CloseOperationGO();
  const float distance = std::abs(scrollRect->GetContentPositionYFromItemIndex(index) - ContentPosition());
  // A distance of 100 takes two seconds and 1000 takes three. The lower bound of 1 keeps the
  // logarithm from going negative.
  scrollRect->SetItemPositionToCenterFromItemIndex(index, std::log10(std::max(distance, 1.0f)), Engine::Ease::OutQuint);
}

void LeaderboardGrid::SetContentPosition(float y) {
  scrollRect->Stop();
  scrollRect->Content().SetAnchoredY(y);
  scrollRect->StopScroll();  // also brings it back into the range of the present rows
}
