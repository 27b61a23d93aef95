/*
 * Plays small levels in the whole game by drawn links and taps, and checks the analytics they
 * leave behind. The fixture hands a drawn board to the level manager, starts it and links pieces
 * in the bottom row until both missions are met. One test compares the complete record of a won
 * level; the other follows the player's balances over a win, a level cut short and an unlock.
 */
#include "app/debug/autoplay/AutoPlayer.h"
#include "board/level/LevelManager.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveClasses.h"
#include "support/BoardTest.h"
#include "support/RecordedAnalytics.h"
#include "support/WholeGameTest.h"

using testing::ElementsAre;

namespace {

// The using declaration makes MakeLevel callable from a fixture that does not derive from
// BoardTest.
struct DrawnLevel : BoardTest {
  using BoardTest::MakeLevel;
};

class WholeGameAnalyticsTest : public WholeGameTest {
 protected:
  // A link of the greens and a link of the reds win it.
  bool StartSmallLevel(int moveCount) {
    // The last string is the bottom row, y = 0. Once the five greens there are linked and gone,
    // the three reds above them drop into their place, which is why WinSmallLevel links five cells
    // first and then three. Changing a row here means changing those lengths.
    const auto level = DrawnLevel::MakeLevel({"BYBYB", "YBYBY", "RRRYB", "GGGGG"}, {PieceType::Blue});
    level->maxMoveCount = moveCount;
    // Five pieces of 1001 and three of 1004, which the level's record calls Green and Red.
    level->missions = {std::make_shared<LevelMission>(5, 1001), std::make_shared<LevelMission>(3, 1004)};
    LevelManager::Instance()->GetLevelWithTestTxt(level);
    return StartLevel();
  }
  void LinkBottomRow(int length) {
    std::vector<Vec2Int> cells;
    for (int x = 0; x < length; ++x) cells.push_back({x, 0});
    AutoPlayer(*World).Draw(cells);
    // Gives the board time to settle, because the next link is drawn on the pieces that have
    // fallen into the row.
    World->Run(2);
  }
  void WinSmallLevel() {
    LinkBottomRow(5);
    LinkBottomRow(3);
    ASSERT_TRUE(WaitFor("GameSuccessPanel"));
  }

  RecordedAnalytics Analytics;
};

TEST_F(WholeGameAnalyticsTest, ALevelPlayedByTouchesSendsItsEvents) {
  ASSERT_TRUE(Begin());
  // Drops what the start of the game recorded, so the lists below hold only this level's events.
  Analytics.Clear();
  ASSERT_TRUE(StartSmallLevel(4));
  WinSmallLevel();
  Do("tap continue");
  World->Run(0.1);

  EXPECT_THAT(Analytics.Named("level"),
              ElementsAre(HasMembers(R"({"progress_type": "start", "old_level": 0, "new_level": 1, "level_id": "-1",
                              "level_session_id": "", "level_time": null, "progress_detail": "experience"})"),
                          HasMembers(R"({"progress_type": "finish", "old_level": 0, "new_level": 1})")));
  EXPECT_THAT(Analytics.Clicks(), ElementsAre("level_success/continue"));
  ASSERT_EQ(Analytics.Named("link_game").size(), 1u);
  Engine::JsonValue record = Analytics.Named("link_game")[0];
  // Each of the two links lets two seconds pass, so the duration can't be shorter than this. It is
  // checked as a lower bound because its exact value varies.
  EXPECT_GE(*record["link_game_session_duration"].AsWhole(), 2);
  EXPECT_EQ(record["link_game_session_id"].AsText()->size(), 36u);
  // Remove also reports whether the key was there, so a missing field fails here. What is left
  // must equal the expected record completely: two of four moves remain, with one link of 5 and
  // one of 3.
  for (const char* varying : {"link_game_session_duration", "link_game_session_id", "gold", "star"})
    EXPECT_TRUE(record.Remove(varying)) << varying;
  EXPECT_EQ(record, ParsedJson(R"({
      "boosters": {},
      "created_special_pieces": {"rocket": {"created": 1, "used": 0}, "bomb": {"created": 0, "used": 0},
                                 "color_blaster": {"created": 0, "used": 0}},
      "is_extended": false, "is_plane_filled": false, "is_special_piece_created": true,
      "is_special_piece_linked": false, "join_type": "new_game", "link_game_level": 1, "link_game_level_id": "-1",
      "link_game_type": "normal", "link_sizes": [{"link_count": 1, "link_size": 5}, {"link_count": 1, "link_size": 3}],
      "remaining_move_count": 2, "result_status": "complete", "special_piece_links": [],
      "super_powers": {"column_breaker": {"spent": 0, "total_count": 0}, "row_breaker": {"spent": 0, "total_count": 0},
                       "tile_breaker": {"spent": 0, "total_count": 0}},
      "target_specs": {"target_1001": {"name": "Green", "target": 5, "completed": 1, "remaining": 0},
                       "target_1004": {"name": "Red", "target": 3, "completed": 1, "remaining": 0}},
      "total_move_count": 4, "lose_protection": false, "buffs": [], "network_reachability": "wifi", "is_endless": false,
      "heart": {"property_name": "heart", "property_amount": 5},
      "level": {"property_name": "level", "property_amount": 1},
      "experience": {"property_name": "experience", "property_amount": 0}})"));
}

TEST_F(WholeGameAnalyticsTest, EconomyEventsAddUpFromTheFirstStartOverWinsLossesAndUnlocks) {
  SaveClasses::ResetStaticVariables();  // the balances of a new player
  Analytics.Clear();
  ASSERT_TRUE(Begin());
  // Searching the text of the whole envelope finds the amount at whatever depth it is written.
  for (const Engine::JsonValue& envelope : Analytics.Envelopes)
    EXPECT_THAT(ToText(envelope), testing::Not(testing::HasSubstr("_amount\":-1")))
        << "before the first lives and stars";
  ASSERT_TRUE(StartSmallLevel(4));
  WinSmallLevel();
  Do("tap continue");
  ASSERT_TRUE(WaitFor(GameState::Menu));

  ASSERT_TRUE(StartSmallLevel(4));
  // Completes only the green mission, so the level is still running when the game is closed.
  LinkBottomRow(5);
  Kill();  // closing the game during a level costs a life at the next start
  ASSERT_TRUE(Begin());
  GlobalSaveData::SetLevelForDebug(30);  // unlocks the super powers with their first stock

  for (const char* change :
       {R"({"item_id": "gold", "reason": "level_end"})", R"({"item_id": "star", "reason": "level_end"})",
        R"({"item_id": "health", "item_amount": -1})", R"({"item_id": "tile_breaker"})"})
    EXPECT_THAT(Analytics.Named("diff"), testing::Contains(HasMembers(change)));
  // Nothing was cleared after Begin, so the sum covers each change from the first balance on,
  // across the restart.
  EXPECT_TRUE(Analytics.EconomyAddsUp());
}

}  // namespace
