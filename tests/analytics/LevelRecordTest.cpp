/*
 * Checks the record that TallymetricEventHelper keeps of one level and sends as the "link_game"
 * event. Start builds a board, which opens the record; helper calls then add links, moves, pieces
 * and targets to it, and Send returns the resulting event. The record is held by the helper, not
 * by the fixture: it survives being sent and is replaced by the next Start. Values therefore
 * differ by when they are taken, some at the start of the level and others on sending, which makes
 * the order of calls in a test matter.
 */
#include "analytics/TallymetricEventHelper.h"
#include "analytics/events/KnotwellData.h"
#include "board/items/Shield.h"
#include "board/level/Level.h"
#include "foundation/config/RemoteConfigs.h"
#include "meta/rewards/DoubleRewardsSaveData.h"
#include "player/GlobalSaveData.h"
#include "player/SuperPowerSaveData.h"
#include "social/leaderboards/EndlessLeagueSaveData.h"
#include "support/BoardTest.h"
#include "support/RecordedAnalytics.h"

using Game::SpecialPiece::SpecialComboPieceType;
using testing::ElementsAre;

namespace {

class LevelRecordTest : public BoardTest {
 protected:
  using Helper = TallymetricEventHelper;

  // The flag is static and would turn the levels of later tests into league levels.
  ~LevelRecordTest() override { EndlessLeagueSaveData::_hasJoinedEndlessLeague = false; }

  // Building the board starts the record.
  void Start(const std::vector<std::string>& rows = {"GGG"}, const std::vector<std::pair<int, int>>& missions = {}) {
    const auto level = MakeLevel(rows);
    for (const auto& [count, itemId] : missions)
      level->missions.push_back(std::make_shared<LevelMission>(count, itemId));
    Played = &Build(level);
    // With missions given, the record opened by Build already has the right targets. Without them
    // the placeholder has to go and a new record be created, or it would be sent as a target.
    if (!missions.empty()) return;
    Played->missions.clear();  // Build adds a placeholder
    Helper::CreateKnotwellData(LevelJoinType::NewGame, *Played);
  }
  Engine::JsonValue Send(ResultStatus result = ResultStatus::Fail) {
    // Drops events of earlier sends, so that the first "link_game" event found belongs to this
    // call. If none was sent, the result is a null value.
    Analytics.Clear();
    Helper::SendKnotwellData(*Played, result);
    const auto events = Analytics.Named("link_game");
    return events.empty() ? Engine::JsonValue() : events[0];
  }

  Level* Played = nullptr;
  RecordedAnalytics Analytics;
};

TEST_F(LevelRecordTest, LinksAreCountedInTheOrderOfFirstOccurrence) {
  Start();
  // Size 4 occurs first and twice, so it leads the list with a count of 2. Special links share an
  // entry only if they also agree on being diagonal, which splits the three below into 2 and 1.
  for (const int size : {4, 3, 4}) Helper::AddLink(size);
  for (const bool isDiagonal : {true, false, true})
    Helper::AddSpecialLink(SpecialComboPieceType::BombWithBomb, 2, isDiagonal);
  EXPECT_THAT(Send(), HasMembers(R"({"is_special_piece_linked": true,
      "link_sizes": [{"link_count": 2, "link_size": 4}, {"link_count": 1, "link_size": 3}],
      "special_piece_links": [{"end_result": "BombWithBomb", "link_count": 2, "link_size": 2, "is_diagonal_link": true},
          {"end_result": "BombWithBomb", "link_count": 1, "link_size": 2, "is_diagonal_link": false}]})"));

  // A second start must carry nothing over. Lists of links are then empty, while counters that
  // were not touched are null instead of 0.
  Start();
  EXPECT_THAT(Send(), HasMembers(R"({"is_special_piece_linked": false, "link_sizes": [], "special_piece_links": [],
      "target_specs": {}, "boosters": {}, "created_special_pieces": null, "plane_fulfillment": null,
      "extension_count": null})"));
}

TEST_F(LevelRecordTest, BoughtMovesSpecialPiecesAndTimeAddUp) {
  Start();
  // The duration is sent in whole seconds, rounded down: 3.9 becomes 3.
  World->Run(3.9);
  // The total includes bought moves: 25 after this purchase and 30 after the next, so the level
  // itself has 20.
  Helper::BuyExtraMove(5);
  Helper::UsePlane();
  EXPECT_THAT(Send(), HasMembers(R"({"extension_count": 1, "is_extended": true, "total_move_count": 25,
      "link_game_session_duration": 3, "is_plane_filled": false, "plane_fulfillment": {"created": 0, "used": 1}})"));
  // Continues the record that was just sent: the extension count goes on to 2 and the earlier
  // plane use is still counted. The plane counts as filled only now, since it depends on created
  // planes, not used ones.
  Helper::BuyExtraMove(5);
  Helper::CreatePlane();
  // Rainbow and red blasters are counted together, giving color_blaster 2 created. Once one kind
  // of piece is recorded, all three are listed, the rocket with zeros.
  Helper::CreatedSpecialPiece(PieceType::RainbowBlaster);
  Helper::CreatedSpecialPiece(PieceType::ColorBlasterRed);
  Helper::UsedSpecialPiece(PieceType::Bomb);
  EXPECT_THAT(Send(ResultStatus::NotComplete), HasMembers(R"({"extension_count": 2, "total_move_count": 30,
      "result_status": "not_complete", "is_plane_filled": true, "plane_fulfillment": {"created": 1, "used": 1},
      "is_special_piece_created": true, "created_special_pieces": {"rocket": {"created": 0, "used": 0},
          "bomb": {"created": 0, "used": 1}, "color_blaster": {"created": 2, "used": 0}}})"));
}

TEST_F(LevelRecordTest, APropellerFromALinkIsAnErrorOnlyWhenLinksCannotCreateOne) {
  Start();
  RemoteConfigs::PropellerSpawnLinkCount = 4;
  Helper::CreatedSpecialPiece(PieceType::Propeller);
  EXPECT_THAT(Errors, testing::IsEmpty());
  // With 0 links create no propeller, so the same call that passed with 4 now logs an error.
  RemoteConfigs::PropellerSpawnLinkCount = 0;
  Helper::CreatedSpecialPiece(PieceType::Propeller);
  EXPECT_THAT(TakeErrors(), ElementsAre("Propeller is not a special piece"));
}

TEST_F(LevelRecordTest, BoostersAndSuperPowersShowTheirStockAtTheStart) {
  const DiffInfo bought{DiffReason::store_iap, DiffReasonAction::buy};
  GlobalSaveData::BombBooster.isUnlocked = true;
  GlobalSaveData::BombBooster.boosterCount = 3;
  GlobalSaveData::ColorBlasterBooster.isUnlocked = true;
  GlobalSaveData::ColorBlasterBooster.isUnlimitedInLevel = true;  // and its time has ended since the player tapped Play
  SuperPowerSaveData::IncreaseSuperPowerCount(SuperPowerType::RowBreaker, 2, bought, false);
  Start();
  // The stock was noted at the start, so the event still says 3 after one is taken; the decrease
  // itself marks the booster as used.
  GlobalSaveData::BombBooster.DecreaseBoosterCount(1, bought, false);
  Helper::SetBoosterUsed(BoosterType::Rocket);  // locked
  // Of the two bought before the start one is spent, and total_count stays at 2.
  Helper::UseSuperPower(SuperPowerType::RowBreaker);
  // Set after the start and reported all the same, with the seconds left as its count.
  DoubleRewardsSaveData::SetDoubleRewardsTimer(Time::Utc() + std::chrono::seconds(90));
  EXPECT_THAT(Send(), HasMembers(R"({
      "boosters": {"booster_2": {"booster_name": "bomb", "booster_count": 3, "is_timed": false, "used": true},
                   "booster_3": {"booster_name": "color_blaster", "booster_count": 0, "is_timed": true, "used": false},
                   "booster_4": {"booster_name": "double_rewards", "booster_count": 90, "is_timed": true, "used": true}},
      "super_powers": {"column_breaker": {"spent": 0, "total_count": 0}, "row_breaker": {"spent": 1, "total_count": 2},
                       "tile_breaker": {"spent": 0, "total_count": 0}}})"));
}

TEST_F(LevelRecordTest, RemainingTargetsAreCountedByHealthAndABigItemOnce) {
  Start({"..GGG", "W.VVV"}, {{3, 1018}, {1, 1016}, {1, 1001}, {1, 2003}});
  // The last row of the text is row 0 of the board, so this is the rightmost vase. At health 1 it
  // falls into tier 1, while the other two stay in tier 2.
  At(4, 0).Cell->CurrentHealth = 1;
  At(0, 0).Cell->CurrentHealth = 1;
  // The grass target is met by a shield lying on a green piece, not by a piece of its own.
  At(2, 1).AddShieldToBoardCell(ShieldType::Grass, {}, false);
  At(2, 1).Shields.at(0)->CurrentHealth = 1;
  // Mission 2 is the green one, 1001. Its target remains 1 as noted at the start, and nothing
  // remains although three green pieces are still on the board.
  Played->missions[2]->SetMissionCount(0);
  Helper::AddCompletedTarget(1001);
  EXPECT_THAT(Send()["target_specs"], HasMembers(R"({
      "target_1018": {"name": "Vase", "target": 3, "completed": 0, "remaining": 3,
                      "detail": [{"tier": "2", "remaining": 2}, {"tier": "1", "remaining": 1}]},
      "target_1016": {"name": "LargeBird", "target": 1, "completed": 0, "remaining": 1,
                      "detail": [{"tier": "1", "remaining": 1}]},
      "target_1001": {"name": "Green", "target": 1, "completed": 1, "remaining": 0},
      "target_2003": {"name": "Grass", "target": 1, "completed": 0, "remaining": 1,
                      "detail": [{"tier": "1", "remaining": 1}]}})"));
}

TEST_F(LevelRecordTest, EndlessLeagueLevelsAreReportedAsLevel9999) {
  // Set before Start, because building the board already creates the record. The level event
  // replaces just the new level by 9999; the old one is the saved 300.
  EndlessLeagueSaveData::_hasJoinedEndlessLeague = true;
  GlobalSaveData::_previousLevel = 300;
  Start();
  EXPECT_EQ(Send()["link_game_level"], 9999);
  Helper::SendLevelEvent(ProgressType::Start);
  EXPECT_THAT(Analytics.Named("level"), ElementsAre(HasMembers(R"({"old_level": 300, "new_level": 9999})")));
}

TEST_F(LevelRecordTest, ALinkOfOnePieceDropsTheRecord) {
  Start();
  // The size is accepted here and refused when the event is turned into JSON. One bad value costs
  // the whole event, and the helper logs the error instead of throwing it.
  Helper::AddLink(1);
  EXPECT_TRUE(Send().IsNull());
  EXPECT_THAT(TakeErrors(),
              ElementsAre(testing::HasSubstr("Cannot marshal type long - path: link_sizes[0].link_size")));
}

TEST_F(LevelRecordTest, BuffsAreWordsAndTargetKeysNeedTheirPrefix) {
  using namespace TallymetricHelper::Events;
  KnotwellData record(LevelJoinType::Restart, 1, "DL1", "session", LinkGameType::ConnectTheDots, {}, {}, {}, false,
                      std::vector<Word<Buff>>{Buff::DoubleWindmill, Buff::TriplePlane});
  record.link_sizes.emplace();
  EXPECT_THAT(record.ToJObject(), HasMembers(R"({"join_type": "restart", "link_game_type": "connect_the_dots",
                                                 "buffs": ["double_windmill", "triple_plane"]})"));
  // Keys must look like "target_1001". A bare id makes the conversion of the whole record throw,
  // and called directly, ToJson passes the exception on to the caller.
  record.target_specs["1001"] = {};
  EXPECT_THAT([&] { record.ToJson(); }, testing::ThrowsMessage<Engine::JsonError>(
                                            testing::StrEq("Cannot marshal type Dictionary<string, object>")));
}

}  // namespace
