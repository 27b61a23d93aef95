#pragma once
#include <vector>

#include "engine/canvas/ScrollView.h"
#include "engine/objects/Routine.h"
#include "social/leaderboards/widgets/LeaderboardUIItem.h"
#include "social/leaderboards/widgets/ViewTeamOperationContainer.h"

// The list of an event's ranking, with at most about a hundred rows. It makes its rows from a template and reuses them,
// pins a copy of the player's row to its lower edge while that row is further down, scrolls to the row when the copy is
// tapped, and offers to view the team of a tapped row. docs/rankings.md shows how a popup uses it.
class RankingList : public Component {
 public:
  Ref<Engine::ScrollView> scrollView;
  Ref<Object> rowsParent;  // a Stack that holds the rows and the separators
  Ref<LeaderboardUIItem> rowTemplate;
  Ref<LeaderboardUIItem> pinnedRow;                // optional
  Ref<ViewTeamOperationContainer> viewTeamBubble;  // optional

  // Entries that belong together. The separator, an object below `rowsParent`, stands above them and is hidden while
  // there are none.
  struct Group {
    std::vector<RankingEntry> entries;
    Ref<Object> separator = nullptr;

    bool operator==(const Group&) const = default;
  };
  // Popups call it with every tick of their clock, so entries that are shown already change nothing.
  void Show(const std::vector<Group>& groups);
  void Show(std::vector<RankingEntry> entries) { Show({Group{std::move(entries)}}); }

  void ScrollToTop();
  void ScrollToPlayer();
  const LeaderboardUIItem* PlayerRow() const { return _playerRow.Get(); }  // null when the player is not in the list

  Event<LeaderboardUIItem&> RowCreated;  // also raised for the pinned row

  void OnCreated() override;
  void OnDisabled() override;

  static constexpr Engine::Note Notes[] = {{"pinnedRow", Engine::MayBeUnbound},
                                           {"viewTeamBubble", Engine::MayBeUnbound}};

 private:
  LeaderboardUIItem& RowAt(int index);
  void ShowRow(int index, const RankingEntry& entry);
  void OnRowClicked(LeaderboardUIItem& row);
  void OnScrolled();
  void UpdatePinnedRow();
  void StopScroll();
  Engine::Task<> Scroll(int index);

  std::vector<Ref<LeaderboardUIItem>> _rows;  // in display order; those beyond the entries are inactive
  std::vector<Group> _groups;                 // as shown
  int _count = 0;
  Ref<LeaderboardUIItem> _playerRow;
  Engine::Routine _scrollRoutine;
  bool _isPinnedRowCreated = false;
  float _lastPosition = 0;
  BOOST_DESCRIBE_CLASS(RankingList, (Component), (scrollView, rowsParent, rowTemplate, pinnedRow, viewTeamBubble), (),
                       ())
};
