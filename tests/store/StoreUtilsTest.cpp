/*
 * Checks the helpers that turn store data into what the player sees: price texts, reward records,
 * and titles in the chosen language. The cases feed in small hand-made products and contents and
 * need no store screen. The language is shared state, so the last test sets it before each group
 * of lookups that depends on it.
 */
#include "engine/text/Terms.h"
#include "store/piggy_bank/PiggyBankWidgets.h"
#include "store/purchases/StoreUtils.h"
#include "support/GameTest.h"

namespace {

class StoreUtilsTest : public GameTest {};

TEST_F(StoreUtilsTest, PricesHaveAtMostSevenSignificantDigitsAndNoExponent) {
  // Each price is formatted by two functions that place the currency differently. Seven digits
  // turn 12345.678 into 12345.68 and 123456789 into 123456800, and a price of 0 becomes "-" in one
  // and "0" in the other.
  const struct {
    float Price;
    const char *Code, *Store, *Piggy;
  } cases[] = {{4.99f, "USD", "$ 4.99", "4.99$"},
               {4.99f, "TRY", "4.99 TL", "4.99TL"},
               {5, "EUR", "5 EUR", "5EUR"},
               {0, "", "-", "0"},
               {12345.678f, "HUF", "12345.68 HUF", "12345.68HUF"},
               {123456789.f, "IDR", "123456800 IDR", "123456800IDR"}};
  for (const auto& each : cases) {
    EXPECT_EQ(StoreUtils::GetIAPCostText(each.Price, each.Code), each.Store);
    EXPECT_EQ(IAPPriceButton::DecidePrice(each.Price, each.Code), each.Piggy);
  }
}

TEST_F(StoreUtilsTest, RewardsAreSummedPerCounterAndOfferTimesBecomeMinutes) {
  IAPProductData product;
  // Quantity times amount is summed per counter: 2 * 100 + 1 * 50 = 250 coins. The times are in
  // seconds: 7200 become 120 minutes, and 2 * 1800 become 60. The coins come first in the records
  // although a booster leads this list.
  product.products = {
      {"bombBoosterTimer", 2, 1800},      {"coin", 2, 100}, {"move", 1, 5}, {"coin", 1, 50}, {"health", 1, 5},
      {"unlimitedHealthBooster", 1, 7200}};
  const std::vector<IAPItemReward> rewards = StoreUtils::GetIAPItemRewardsFromIAPProductData(&product);
  EXPECT_EQ(rewards.size(), 6u);
  EXPECT_EQ(StoreUtils::GetEvenTypeAmountsFromIAPItemRewards(rewards).size(), 5u) << "moves are left out";

  const MenuRewardsDatas records = StoreUtils::GetRewardsToShow(rewards, true);
  ASSERT_EQ(records.size(), 3u);
  EXPECT_EQ(records[0]->Amount, 250);
  EXPECT_EQ(records[1]->Amount, 120);
  EXPECT_THAT(dynamic_cast<BoardElementEarnData&>(*records[2]).EventRewardTypes,
              testing::ElementsAre(EventTypeAmount{EventRewardType::BombBoosterTimed, 60}));
  // Without the second argument the time stays in seconds.
  EXPECT_EQ(StoreUtils::GetRewardsToShow(rewards)[1]->Amount, 7200);
  EXPECT_TRUE(StoreUtils::ContainBooster(records));
  EXPECT_FALSE(StoreUtils::ContainBooster(StoreUtils::GetRewardsToShow({{EventRewardType::RowBreakerPower, 1}})));
}

TEST_F(StoreUtilsTest, TextsFollowTheLanguageAndFallBack) {
  const std::vector<Iap::BundleContent> contents{{"tr", "Kasa", ""}, {"EN", "Crate", ""}};
  // English occurs twice, and the later entry, "New", is the one expected.
  const Iap::BadgeInfo badge{{{"en", "Old"}, {"tr", "Yeni"}, {"en", "New"}}};
  Engine::Terms::Current().SetLanguage("en");
  EXPECT_EQ(StoreUtils::GetBundleContentInfoForLanguage(contents).title, "Crate");
  Engine::Terms::Current().SetLanguage("de");
  // No content is German, so the first entry is taken, whatever its language. The badge below
  // falls back to English instead. "EN" above was found for "en", so case does not matter.
  EXPECT_EQ(StoreUtils::GetBundleContentInfoForLanguage(contents).title, "Kasa");
  EXPECT_EQ(StoreUtils::GetBundleContentInfoForEnglish(contents).title, "Crate");
  EXPECT_EQ(StoreUtils::GetBadgeTitleFromContent(&badge), "New");
  EXPECT_EQ(StoreUtils::ParseBadgeType("BestValue"), Game::Store::BadgeType::BestValue);
  EXPECT_THROW(StoreUtils::ParseBorderType("Pink"), std::invalid_argument);
}

}  // namespace
