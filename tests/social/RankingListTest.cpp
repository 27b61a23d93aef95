/*
 * Tests the ranking list by itself, built from the game's own template inside a FrameTest. Show
 * fills the list with entries or with groups under separators, and the tests then look at the
 * rows, at the pinned copy of the player's row and at the bubble that leads to a team. Taps are
 * clicks made by code, and scrolling needs World->Run to take effect on the screen.
 */
#include "engine/assets/Templates.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "social/leaderboards/widgets/RankingList.h"
#include "ui/FrameScene.h"

using testing::ElementsAre;

namespace {

class RankingListTest : public FrameTest {
 protected:
  RankingListTest() {
    const auto parts = std::filesystem::path("templates/screens/parts");
    // Creates the parent folder alone: create_symlink makes the last part itself and fails if
    // something is already there. The link has to stand before the template is looked up.
    std::filesystem::create_directories(Engine::AssetRoot() / parts.parent_path());
    std::filesystem::create_symlink(std::filesystem::path(KNOTWELL_SOURCE) / "assets" / parts,
                                    Engine::AssetRoot() / parts);
    List =
        Engine::Templates::Find("leaderboards/RankingList")->Copy(&Frame->MainCanvas().GetObject()).Get<RankingList>();
    World->Run(0.1);
  }

  // Entries come best first: for a count of 40 they run from rank 1 with score 40 to rank 40 with
  // score 1. Entries with an odd index have no team, and the default of -1 marks none as the
  // player.
  static std::vector<RankingEntry> Players(int count, int player = -1) {
    std::vector<RankingEntry> entries;
    for (int i = 0; i < count; ++i)
      entries.push_back({.userID = Format("id{}", i),
                         .username = Format("P{}", i),
                         .rank = i + 1,
                         .score = count - i,
                         .isPlayer = i == player,
                         .teamID = i % 2 ? "" : Format("team{}", i)});
    return entries;
  }

  bool IsPinned() const { return List->pinnedRow->GetObject().IsActive(); }
  // Judges by the centre of the row, so a row that is partly cut off still counts as in view.
  bool IsInView(const LeaderboardUIItem& row) const {
    return List->scrollView->Viewport().WorldBounds().Contains(row.GetObject().GetRect().WorldCenter());
  }
  LeaderboardUIItem& Row(int child) { return *List->rowsParent->Child(child).Get<LeaderboardUIItem>(); }

  Ref<RankingList> List;
};

TEST_F(RankingListTest, ThePlayersRowStaysInViewAndATapOnItsCopyScrollsThere) {
  List->Show(Players(40, 30));
  ASSERT_TRUE(IsPinned());
  EXPECT_EQ(List->pinnedRow->nameText->text, "P30");
  // The real row is transparent while its copy is pinned, so the player is not seen twice.
  EXPECT_EQ(List->PlayerRow()->canvasGroup->alpha, 0);

  List->pinnedRow->backgroundButton->Click();
  World->Run(0.6);
  EXPECT_FALSE(IsPinned());
  EXPECT_TRUE(IsInView(*List->PlayerRow()));
  EXPECT_EQ(List->PlayerRow()->canvasGroup->alpha, 1);

  List->ScrollToTop();
  EXPECT_TRUE(IsPinned());
  List->Show(Players(5));  // a list without the player, with the same rows
  EXPECT_FALSE(IsPinned());
  EXPECT_FALSE(List->PlayerRow());
  // Rows beyond the new count stay as children but are switched off: five entries use children 0
  // to 4.
  EXPECT_TRUE(Row(4).GetObject().IsActive());
  EXPECT_FALSE(Row(5).GetObject().IsActive());
}

TEST_F(RankingListTest, SeparatorsStandAboveTheirGroupsAndHideWithThem) {
  Object& idle = Object::New("idle", List->rowsParent.Get());
  Object& absent = Object::New("absent", List->rowsParent.Get());
  // Reads the active children from top to bottom; a row gives its username, and a separator, which
  // has no row component, the name of its object.
  const auto order = [&] {
    std::vector<std::string> names;
    for (int i = 0; i < List->rowsParent->ChildCount(); ++i) {
      const Object& child = List->rowsParent->Child(i);
      const auto* row = child.Get<LeaderboardUIItem>();
      if (child.IsActive()) names.push_back(row ? row->Entry().username : child.Name());
    }
    return names;
  };
  auto entries = Players(4);
  List->Show({{{entries[0], entries[1]}}, {{entries[2]}, idle}, {{entries[3]}, absent}});
  EXPECT_THAT(order(), ElementsAre("P0", "P1", "idle", "P2", "absent", "P3"));
  // The middle group is empty now, so its separator must vanish although it is still passed in.
  List->Show({{{entries[0]}}, {{}, idle}, {{entries[3]}, absent}});
  EXPECT_THAT(order(), ElementsAre("P0", "absent", "P3"));
}

TEST_F(RankingListTest, TheBubbleOpensTheTeamOfTheTappedRow) {
  List->Show(Players(40));
  std::vector<std::string> requested;
  Action<bool> answer;
  Signals::Get<LeaderboardViewTeamInfoRequested>().AddListener(
      &*List, [&](const std::string& team, const Action<bool>& onComplete) {
        requested.push_back(team);
        // Keeps the callback instead of calling it, so the test decides when and how the request
        // ends.
        answer = onComplete;
      });
  ViewTeamOperationContainer& bubble = *List->viewTeamBubble;
  const auto tap = [&](int row) {
    Row(row).backgroundButton->Click();
    return bubble.IsShown();
  };
  EXPECT_TRUE(tap(0));
  EXPECT_FALSE(tap(0));  // the same row again
  EXPECT_TRUE(tap(0));
  EXPECT_TRUE(tap(2));
  EXPECT_FALSE(tap(1));  // has no team
  EXPECT_TRUE(tap(2));
  List->scrollView->SetVerticalPosition(0.5f);
  World->Run(0.1);
  EXPECT_FALSE(bubble.IsShown());
  // A negative position lies past the end. Row 38 is near that end and has a team, as its index is
  // even; the springing back must not close the bubble as the scrolling above did.
  List->scrollView->SetVerticalPosition(-0.05f);
  EXPECT_TRUE(tap(38));
  World->Run(0.5);
  EXPECT_TRUE(bubble.IsShown()) << "the list has sprung back from its end";

  tap(2);
  bubble.button->Click();
  EXPECT_THAT(requested, ElementsAre("team2"));
  // An open request blocks further bubbles. Two things lift the block here: the signal that the
  // panel has closed, and further down an answer of false.
  EXPECT_FALSE(tap(0));  // until the panel of the team has closed
  Signals::Get<TeamInfoClosedSignal>().Dispatch();
  EXPECT_TRUE(tap(0));
  bubble.button->Click();
  answer(false);  // the team could not be fetched
  EXPECT_TRUE(tap(0));
}

}  // namespace
