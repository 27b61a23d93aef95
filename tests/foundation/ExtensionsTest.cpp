/*
 * Checks the helpers for seeded random numbers, lists, display texts and reward types. The seeded
 * draws must repeat exactly, so they are compared with fixed values or with each other, while the
 * unseeded shuffle gets its draws from a replayed list. The display tests fix the exact text at
 * the limits where the format changes. The reward test runs a range of type numbers through the
 * predicates and compares the numbers that each accepts.
 */
#include "foundation/utils/DisplayTexts.h"
#include "foundation/utils/Lists.h"
#include "foundation/utils/LocalizationUtils.h"
#include "foundation/utils/RewardKinds.h"
#include "support/GameTest.h"

using namespace Game::Common;
using namespace std::chrono_literals;
using testing::ElementsAre;

namespace {

using Numbers = std::vector<int>;

TEST(SeededRandomTest, DrawsAreTheSameEverywhere) {
  EXPECT_EQ(SeededRandom(0).Next(), 1559595546);
  // The sign of a seed is ignored. INT32_MIN has no positive counterpart in 32 bits, so it shares
  // the sequence of INT32_MAX.
  EXPECT_EQ(SeededRandom(-7).Next(), SeededRandom(7).Next());
  EXPECT_EQ(SeededRandom(INT32_MIN).Next(), SeededRandom(INT32_MAX).Next());
  SeededRandom random(123847612);
  for (int i = 0; i < 100'000; ++i) {
    const int draw = random.Next();
    ASSERT_TRUE(draw >= 0 && draw < INT32_MAX);
  }
}

TEST(ListsTest, ASeedGivesOneOrderForAllListsOfALength) {
  Numbers numbers{0, 1, 2, 3, 4, 5, 6, 7};
  std::string letters = "abcdefgh";
  ShuffleWithSeed(numbers, 42);
  ShuffleWithSeed(letters, 42);
  EXPECT_FALSE(std::is_sorted(numbers.begin(), numbers.end()));
  // Both lists had the same length and seed, so the number now at a place tells which letter must
  // stand there: a 3 goes with 'd'.
  for (int i = 0; i < 8; ++i) EXPECT_EQ(letters[i], 'a' + numbers[i]);
  Numbers one{5}, none;
  // Lists of one or no element must pass through without an invalid draw or access.
  ShuffleWithSeed(one, 1);
  ShuffleWithSeed(none, 1);
  Shuffle(none);
  EXPECT_THAT(one, ElementsAre(5));
}

TEST(ListsTest, ShuffleDrawsFromTheFront) {
  // Place 0 swaps with place 3, giving 4 2 3 1. Place 1 stays, and place 2 swaps with place 3,
  // giving 4 2 1 3. The last place needs no draw.
  Engine::Random().Replay({0.99, 0.0, 0.5});  // the last of four, then itself, then the later of two
  Numbers numbers{1, 2, 3, 4};
  Shuffle(numbers);
  EXPECT_THAT(numbers, ElementsAre(4, 2, 1, 3));
}

TEST(ListsTest, MembersAreAddedAndRemovedOnce) {
  Numbers list{3};
  // The list is checked again after each addition, so the second 2 is already present and is left
  // out.
  AddRangeIfNotExists(list, Numbers{2, 2, 3});
  EXPECT_THAT(list, ElementsAre(3, 2));
  list = {5, 1, 5};
  // One entry of the argument removes one match, the first: the later 5 stays. The missing 9 is
  // ignored.
  RemoveRangeIfExists(list, Numbers{5, 9});
  EXPECT_THAT(list, ElementsAre(1, 5));
  // An empty list does not count as containing only the value.
  EXPECT_FALSE(ContainsOnly(Numbers{}, 1));
  EXPECT_TRUE(ContainsOnly(Numbers{1, 1}, 1));
  EXPECT_FALSE(ContainsOnly(Numbers{1, 2}, 1));
  EXPECT_TRUE(AreSameListOrSubsetOfOther(Numbers{2, 1}, Numbers{1, 2, 3}));
  EXPECT_FALSE(AreSameListOrSubsetOfOther(Numbers{1, 1}, Numbers{1}));
  // The result follows the order of the second list and keeps its duplicates; the first list only
  // decides which cells stay.
  EXPECT_THAT(GetExistingBoardCells(Numbers{1, 2}, Numbers{3, 2, 1, 2}), ElementsAre(2, 1, 2));
}

TEST(DisplayNumbersTest, NumbersHaveThousandsSeparators) {
  const auto comma = DisplayStringType::Comma;
  EXPECT_EQ(ToDisplayString(0), "0");
  EXPECT_EQ(ToDisplayString(999), "999");
  EXPECT_EQ(ToDisplayString(1000), "1.000");
  EXPECT_EQ(ToDisplayString(-123456), "-123.456");
  // The smallest 64-bit number cannot be negated within its type, so it tests how the sign is
  // split off.
  EXPECT_EQ(ToDisplayString(INT64_MIN, comma), "-9,223,372,036,854,775,808");
  // A float that rounds to zero gives an empty text, unlike the integer 0. Halves round away from
  // zero, and seven significant digits are kept, so 12345678 ends in 680.
  EXPECT_EQ(ToDisplayString(0.4f), "");
  EXPECT_EQ(ToDisplayString(-2.5f), "-3");
  EXPECT_EQ(ToDisplayString(12345678.0f, comma), "12,345,680");
  EXPECT_EQ(ToStoreAmountDisplayString(1234567), "1 234 567");
  // Every cell is followed by a comma, the last one too.
  EXPECT_EQ(ToDisplayString(std::vector<Vec2Int>{{1, 2}, {3, 4}}), "1-2,3-4,");
}

class DisplayTextsTest : public GameTest {};

TEST_F(DisplayTextsTest, TimesAreFormattedAsAClockOrWithUnits) {
  // The suffixes are static, so they are set here to make the expected texts independent of the
  // language.
  LocalizationUtils::DaySuffix = "d";
  LocalizationUtils::HourSuffix = "h";
  LocalizationUtils::MinuteSuffix = "m";
  LocalizationUtils::SecondSuffix = "s";
  EXPECT_EQ(ToDisplayTime(75), "01:15");
  EXPECT_EQ(ToDisplayTime(75, true), "00:01:15");
  EXPECT_EQ(ToDisplayTime(3599), "59:59");
  EXPECT_EQ(ToDisplayTime(3600), "01:00:00");
  // Hours are not carried into days: 25 hours and 61 seconds stay 25:01:01.
  EXPECT_EQ(ToDisplayTime(25 * 3600 + 61), "25:01:01");
  EXPECT_EQ(ToDisplayTimeWithMaximumHour(90min), "1.5h");
  EXPECT_EQ(ToDisplayTimeWithMaximumHour(48h), "48h");

  struct Case {
    std::chrono::seconds Span;
    int Parts;
    std::string Text;
  };
  // With -1 parts, a span of a day or more shows days and hours, so 53 h 3 min is 2d 5h, and a
  // shorter one is a clock. Otherwise the number limits the units shown: 9 exceeds the four
  // available and shows them all, and 0 shows none.
  for (const Case& each : std::vector<Case>{{53h + 3min, -1, "2d 5h"},
                                            {24h + 30min, -1, "1d 0h"},
                                            {24h + 30min, 9, "1d 0h 30m 0s"},
                                            {45s, 2, "45s"},
                                            {45s, 0, ""},
                                            {45s, -1, "00:45"},
                                            {23h + 59min, -1, "23:59:00"}})
    EXPECT_EQ(ToDisplayTimeWithDay(each.Span, each.Parts), each.Text) << each.Span.count() << " " << each.Parts;
}

TEST(RewardKindsTest, RewardTypesAreClassified) {
  std::string timed, booster, power, board, hud;
  for (int i = 0; i <= 20; ++i) {
    const auto type = static_cast<EventRewardType>(i);
    // Appends the type's number if the predicate holds, so one text lists all accepted types and a
    // failure shows which one differs.
    const auto note = [&](std::string& text, bool is) { text += is ? std::to_string(i) + " " : ""; };
    note(timed, IsTimedReward(type));
    note(booster, IsBoosterReward(type));
    note(power, IsSuperPowerReward(type));
    note(board, IsBoardElementReward(type));
    note(hud, IsHudReward(type));
  }
  EXPECT_EQ(timed, "3 5 7 9 14 20 ");
  EXPECT_EQ(booster, "2 3 4 5 6 7 8 9 ");
  EXPECT_EQ(power, "10 11 12 ");
  EXPECT_EQ(board, "2 3 4 5 6 7 8 9 10 11 12 ");
  EXPECT_EQ(hud, "1 14 16 17 18 ");
  EXPECT_EQ(ConvertRewardToBoosterType(EventRewardType::BombBoosterTimed), BoosterType::Bomb);
  EXPECT_THROW(ConvertRewardToBoosterType(EventRewardType::PropellerBooster), std::invalid_argument);
  EXPECT_THROW(ConvertRewardToSuperPowerType(EventRewardType::Gold), std::invalid_argument);
}

}  // namespace
