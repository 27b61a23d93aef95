/*
 * Checks the conversions between enum values, their names, difficulty codes and group ids, and the
 * snake case of texts. The tests share no state and need no world: they compare results with a
 * small table or a range of numbers. Much of each table covers input that has no match, since
 * these functions fall back to a value instead of failing.
 */
#include <gmock/gmock.h>

#include "engine/base/Text.h"
#include "foundation/enums/AnalyticsWords.h"
#include "foundation/enums/AudioEnum.h"
#include "foundation/enums/BoardState.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/enums/EnumExtensions.h"

using namespace Game::Enum;

namespace {

template <class E>
std::string Word(int value) {
  // The cast from int lets a test pass a number that has no enumerator, which a named constant
  // could not express.
  return ToStringFast(static_cast<E>(value));
}

TEST(EnumWordsTest, ValuesConvertToTheirNames) {
  EXPECT_EQ(Word<DiffReason>(35), "health_correction");
  EXPECT_EQ(Word<DiffReasonAction>(48), "session_check");
  EXPECT_EQ(Word<PieceType>(1025), "ObstacleSpawnerPieceBox");  // the one exception
  EXPECT_EQ(Word<PieceType>(1043), "CoinPieceUnlinkable");
  // A number without a name comes back as its own digits.
  EXPECT_EQ(Word<PieceType>(1029), "1029");
  EXPECT_EQ(Word<BoardState>(-1), "None");
  EXPECT_EQ(Word<Game::Audio::AudioEnum>(117), "LockImageShake");
  EXPECT_EQ(Word<GameEventJoinType>(0), "auto");
  EXPECT_EQ(Word<Game::Team::Data::TeamEventReason>(12), "team");
}

TEST(EnumWordsTest, DifficultiesAreReadExactly) {
  // Letter case counts, so "vh" is not VH. Text that matches no code, the empty one included,
  // gives N.
  for (const auto& [text, level] : std::map<std::string, LevelDifficulty>{{"N", LevelDifficulty::N},
                                                                          {"H", LevelDifficulty::H},
                                                                          {"VH", LevelDifficulty::VH},
                                                                          {"vh", LevelDifficulty::N},
                                                                          {"B", LevelDifficulty::B},
                                                                          {"M", LevelDifficulty::M},
                                                                          {"CI", LevelDifficulty::N},
                                                                          {"", LevelDifficulty::N}})
    EXPECT_EQ(ToLevelDifficulty(text), level) << text;
}

TEST(EnumWordsTest, RandomGroupsAreTwoToSix) {
  EXPECT_FALSE(RandomGroupsContains(std::nullopt));
  // The loop runs past both ends of the range: 1 and 7 must be refused, 2 and 6 accepted.
  for (int id = 0; id < 9; ++id) EXPECT_EQ(RandomGroupsContains(id), id >= 2 && id <= 6) << id;
}

TEST(EnumWordsTest, SnakeCase) {
  // A capital starts a new word unless it is the first letter, so "HUD" falls apart into three
  // words. A space before a letter becomes one underscore however many there are, a space before a
  // digit just disappears, and spaces at the ends are dropped.
  for (const auto& [text, snake] : std::map<std::string, std::string>{{"level start popup", "level_start_popup"},
                                                                      {"PlayButton", "play_button"},
                                                                      {"showAds", "show_ads"},
                                                                      {"HUD", "h_u_d"},
                                                                      {"level2Start", "level2_start"},
                                                                      {"from 7 days", "from7_days"},
                                                                      {"already_snake", "already_snake"},
                                                                      {" a  b ", "a_b"},
                                                                      {"", ""}})
    EXPECT_EQ(Engine::ToSnakeCase(text), snake) << text;
}

}  // namespace
