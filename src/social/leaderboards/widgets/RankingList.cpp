/*
 * Keeps a pool of rows in step with the entries last passed to Show. Show places rows and
 * separators, RowAt makes the rows that are still lacking, and ShowRow fills each one and
 * remembers the player's. Scrolling, by hand or by the routine that a tap on the pinned row
 * starts, ends in OnScrolled, which closes the bubble and decides between the player's row and its
 * pinned copy.
 */
#include "social/leaderboards/widgets/RankingList.h"

#include <algorithm>

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/Layouts.h"

ENGINE_COMPONENT(RankingList);

namespace {
constexpr float SecondsToPlayer = 0.5f;
constexpr float LeastListMovement = 0.0001f;  // of the normalized position; less keeps the bubble open
}  // namespace

void RankingList::OnCreated() {
  scrollView->Scrolled.Add(this, &RankingList::OnScrolled);
  scrollView->DragBegan.Add(this, &RankingList::StopScroll);
  if (pinnedRow) {
    pinnedRow->OnClicked.Add(this, &RankingList::ScrollToPlayer);
    pinnedRow->GetObject().SetActive(false);
  }
}

void RankingList::OnDisabled() {
  if (viewTeamBubble) viewTeamBubble->Hide();
}

// Makes rows until `index` exists. Rows are not destroyed when a later list is shorter, so
// RowCreated is raised once for each and its listeners need not expect a row twice.
LeaderboardUIItem& RankingList::RowAt(int index) {
  while (std::ssize(_rows) <= index) {
    Object& made = rowTemplate->GetObject().Copy(rowsParent.Get());
    made.SetLayer(GetObject().Layer(), true);
    _rows.emplace_back(made.Get<LeaderboardUIItem>());
    _rows.back()->OnClicked.Add(this, &RankingList::OnRowClicked);
    RowCreated.Raise(*_rows.back());
  }
  return *_rows[index];
}

void RankingList::Show(const std::vector<Group>& groups) {
  // Raised with the first Show and not in OnCreated, so listeners added in between still hear of
  // the pinned row.
  if (pinnedRow && !std::exchange(_isPinnedRowCreated, true)) RowCreated.Raise(*pinnedRow);
  if (groups == _groups) return UpdatePinnedRow();  // the list may have another height
  _groups = groups;
  StopScroll();
  // Cleared first, because the new entries may not contain the player and ShowRow only ever sets
  // it.
  _playerRow = nullptr;
  int index = 0, place = 0;
  // `place` counts separators and rows, `index` only rows. Two groups of 2 and 3 entries with
  // separators take places 0 to 6, but rows 0 to 4.
  for (const Group& group : groups) {
    if (group.separator) {
      group.separator->SetActive(!group.entries.empty());
      group.separator->SetSiblingIndex(place++);
    }
    for (const RankingEntry& entry : group.entries) {
      RowAt(index).GetObject().SetSiblingIndex(place++);
      ShowRow(index++, entry);
    }
  }
  _count = index;
  for (; index < std::ssize(_rows); ++index) _rows[index]->GetObject().SetActive(false);
  // Must come before UpdatePinnedRow, which compares positions that are out of date until the
  // layout has run.
  Engine::Layouts::Current().Rebuild(scrollView->GetObject());
  UpdatePinnedRow();
}

void RankingList::ShowRow(int index, const RankingEntry& entry) {
  LeaderboardUIItem& row = *_rows[index];
  row.GetObject().SetActive(true);
  row.Initialize(entry);
  row.SetRankOfItem(index);
  if (!entry.isPlayer) return;
  _playerRow = row;
  if (!pinnedRow) return;
  pinnedRow->Initialize(entry, true, true);
  pinnedRow->SetRankOfItem(index);
}

void RankingList::OnRowClicked(LeaderboardUIItem& row) {
  StopScroll();
  scrollView->Stop();
  // Remembered before the position is set, so that a Scrolled event from the next line counts as
  // no movement and leaves the bubble alone.
  _lastPosition = std::clamp(scrollView->VerticalPosition(), 0.0f, 1.0f);
  scrollView->SetVerticalPosition(_lastPosition);  // a list that is past its end would spring back under the bubble
  if (!viewTeamBubble) return;
  const Engine::RectTransform& view = scrollView->Viewport();
  // A row in the upper half gets its bubble below it, one in the lower half above it.
  const bool isInUpperHalf = row.GetObject().GetRect().WorldCenter().y > view.WorldCenter().y;
  viewTeamBubble->Toggle(row.Entry().teamID, row.GetObject(), isInUpperHalf);
}

void RankingList::OnScrolled() {
  const float position = scrollView->VerticalPosition();
  if (std::abs(std::exchange(_lastPosition, position) - position) > LeastListMovement && viewTeamBubble)
    viewTeamBubble->Hide();
  UpdatePinnedRow();
}

// The row itself keeps its place in the list and is only transparent while its copy is shown.
void RankingList::UpdatePinnedRow() {
  if (!pinnedRow) return;
  // A smaller y is further down. Without a player's row this is false and the copy stays hidden.
  const bool isBelow = _playerRow && _playerRow->GetTransform().Position().y < pinnedRow->GetTransform().Position().y;
  pinnedRow->GetObject().SetActive(isBelow);
  if (_playerRow) isBelow ? _playerRow->Hide() : _playerRow->Show();
}

void RankingList::StopScroll() { _scrollRoutine.Stop(); }

void RankingList::ScrollToTop() {
  StopScroll();
  scrollView->Stop();
  scrollView->SetVerticalPosition(1);
  // Called directly, so the bubble and the pinned row are right whether or not setting the
  // position raised Scrolled.
  OnScrolled();
}

void RankingList::ScrollToPlayer() {
  if (!_playerRow) return;
  StopScroll();
  scrollView->Stop();
  if (viewTeamBubble) viewTeamBubble->Hide();
  _scrollRoutine = StartRoutine(Scroll(_playerRow->RankOfItem()));
}

Engine::Task<> RankingList::Scroll(int index) {
  // Position 1 is the top and 0 the end: of 11 rows, index 5 gives 1 - 5/10 = 0.5. The lower bound
  // of 1 avoids a division by zero for a single row.
  const float target = 1 - static_cast<float>(index) / static_cast<float>(std::max(1, _count - 1));
  for (float elapsed = 0; elapsed < SecondsToPlayer; elapsed += Time::Delta()) {
    const float position = scrollView->VerticalPosition();
    // Starts from the present position each frame, so the movement slows down towards the target:
    // at 0.25 seconds a step covers half of what remains.
    scrollView->SetVerticalPosition(Engine::Lerp(position, target, elapsed / SecondsToPlayer));
    co_await Engine::NextFrame();
  }
}
