/*
 * Checks the currency bar of the main menu: gold, stars and lives, the effects that start from it,
 * and the look of a price button. The fixture writes a balance into the save data and then sends
 * the matching signal, because the widgets react to signals. Once history is requested, changes
 * queue up and the display holds its value until an update signal releases the next one.
 */
#include "MenuFixture.h"
#include "engine/assets/Templates.h"
#include "engine/draw/Screen.h"
#include "engine/text/Terms.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "meta/rewards/MenuRewardsManager.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "ui/hud/CurrencyHudWidget.h"
#include "ui/hud/GoldIndicator.h"
#include "ui/widgets/controls/PriceLook.h"

namespace {

class CurrencyHudTest : public MenuFixture {
 protected:
  static CurrencyHudWidget& Hud() { return *Home().currencyHudWidget; }
  static void SetGold(int amount) {
    GlobalSaveData::_playerGold = amount;
    Send<PlayerGoldChanged>(true);
  }
  static void SetStars(int amount) {
    GlobalSaveData::_playerStar = amount;
    Send<PlayerStarChanged>();
  }
};

// Both labels count to the next queued amount but take their time from different distances. On the
// first update the bar goes from 100 to 140 in the time for 180 - 100 = 80; on the second, 180 -
// 140 = 40 gives both 0.5 s.
TEST_F(CurrencyHudTest, TheBarTimesAStepByTheSavedGoldAndTheIndicatorByTheQueuedGold) {
  const std::string& bar = Hud().goldAmount->text;
  const std::string& indicator =
      Engine::Templates::Find("hud/GoldIndicator")->Copy(&Home().GetObject()).Get<GoldIndicator>()->goldAmount->text;
  SetGold(100);
  Send<RequestGoldWidgetUseHistory>();
  SetGold(140);
  SetGold(180);
  World->Run(1);
  EXPECT_EQ(bar + " " + indicator, "100 100");

  Send<UpdateGoldWidget>();  // the bar takes 1 s for its 80, the indicator 0.5 s for its 40
  World->Run(0.52);
  EXPECT_EQ(indicator, "140");
  EXPECT_LT(std::stoi(bar), 140);
  World->Run(0.5);
  EXPECT_EQ(bar, "140");

  Send<UpdateGoldWidget>();
  World->Run(0.52);
  EXPECT_EQ(bar + " " + indicator, "180 180");
  SetGold(185);  // history mode has ended
  World->Run(0.1);
  // 5 gold at the rate above would take about 0.06 s, yet the count still runs after 0.15 s, so
  // small steps last longer than their share. An update with an empty queue must neither restart
  // the count nor finish it.
  Send<UpdateGoldWidget>();  // without news
  World->Run(0.05);
  EXPECT_LT(std::stoi(bar), 185) << "the count goes on";
  World->Run(0.17);
  EXPECT_EQ(bar + " " + indicator, "185 185");
}

TEST_F(CurrencyHudTest, ASpendDuringACountIsNotOverwrittenByIt) {
  SetGold(5000);
  World->Run(0.3);
  // A lower amount shows at once and has to stop the running count to 5000, which would otherwise
  // write over it.
  SetGold(70);
  EXPECT_EQ(Hud().goldAmount->text, "70");
  World->Run(1);
  EXPECT_EQ(Hud().goldAmount->text, "70");
}

TEST_F(CurrencyHudTest, OnlyTheStartOfALevelDropsTheHistory) {
  SetStars(0);
  Send<RequestStarWidgetUseHistory>();
  SetStars(4);
  Send<GameStateChanged>(GameState::FinishSuccess, GameState::Loading);
  Hud().Show();
  World->Run(0.4);
  EXPECT_EQ(Hud().starAmount->text, "0");
  ASSERT_TRUE(StartLevel());
  World->Run(0.4);
  EXPECT_EQ(Hud().starAmount->text, "4");
}

TEST_F(CurrencyHudTest, LivesShowFullATimerOrUnlimitedTime) {
  // Joins amount, timer, font size and plus icon; the size drops from 34 to 25 for the longer
  // hh:mm:ss text.
  const auto shown = [] {
    return Format("{}|{}|{}|{}", Hud().healthAmount->text, Hud().healthRemainingTime->text,
                  Hud().healthRemainingTime->size, Hud().healthPlusIconObject->IsSetActive() ? "+" : "");
  };
  const int& popups = Count<RequestShowNoMoreLivesPopup>();
  const DiffInfo reason{DiffReason::sign_up, DiffReasonAction::initialize};
  EXPECT_EQ(shown(), "5|Full|34|");
  Hud().healthButton->Click();
  EXPECT_EQ(popups, 0);

  Do("debug lives 3");
  World->Run(2.5);
  EXPECT_THAT(shown(), testing::MatchesRegex(R"(3\|29:5.\|34\|\+)"));

  Send<RequestHealthWidgetUseHistory>();
  // 120 minutes read 02:00:00. Two seconds pass before the update, so a live timer would show
  // less.
  Send<RequestUnlimitedHealthBoost>(120, reason, false);
  World->Run(2);
  EXPECT_THAT(shown(), testing::StartsWith("3|"));
  Send<UpdateHealthWidget>();  // shows the moment of the grant
  EXPECT_EQ(shown(), "|02:00:00|25|");
  EXPECT_EQ(Hud().healthImage->sprite, Hud().unlimitedHealthSprite);
  Hud().healthButton->Click();
  EXPECT_EQ(popups, 0);

  // Changes the save data without a signal: the click must look at the saved time, not at what the
  // widget still shows.
  PlayerHealthSaveData::_unlimitedHealthDateTime = {};
  Hud().healthButton->Click();
  EXPECT_EQ(popups, 1);
}

TEST_F(CurrencyHudTest, RewardsAimAtTheIconsAfterAResizeOnAnotherPage) {
  EXPECT_LT(
      Distance(MenuRewardsManager::StarImagePos, MainMenuPanel::GetStarIconTransform()->GetTransform().Position()),
      1e-3);
  // The aim points are stored positions, so they must be taken again after a resize that happens
  // while another page is selected.
  Send<NavigationMenuItemClickedSignal>(0, true);
  Engine::Screen::Current().SetWindow({900, 1600});
  Send<NavigationMenuItemClickedSignal>(2, true);
  World->Run(0.1);
  EXPECT_LT(
      Distance(MenuRewardsManager::GoldImagePos, MainMenuPanel::GetGoldIconTransform()->GetTransform().Position()),
      1e-3);
}

TEST_F(CurrencyHudTest, SpentStarsLeaveOneByOne) {
  SetStars(7);
  std::string calls;
  Send<CurrencyHudStarPlayUseAnimationRequested>(3, Ref<Object>(MainMenuPanel::GetActivePlayButton()),
                                                 Action<>(this, [&calls] { calls += "s"; }),
                                                 Action<>(this, [&calls] { calls += "!"; }));
  // Runs on from the previous call, so the checks fall at 0.1, 0.3, 0.6, 1.05 and 1.25 s. The
  // number drops before the first callback, which comes once per star as 's'; '!' marks the end of
  // all three.
  const auto after = [&](double seconds) {
    World->Run(seconds);
    return Hud().starAmount->text + calls;
  };
  EXPECT_EQ(after(0.1), "6");
  EXPECT_EQ(after(0.2), "5");
  EXPECT_EQ(after(0.3), "4s");
  EXPECT_EQ(after(0.45), "4sss");
  EXPECT_EQ(after(0.2), "4sss!");
  EXPECT_TRUE(Hud().useAnimationStartImageContainer->GetAllInChildren<Engine::Image>().empty());
}

TEST_F(CurrencyHudTest, TheTrailDropsARequestInFlightButNotOneAfterItsArrival) {
  const int& arrivals = Count<UI::FX::MetaProgressTrailParticleCompleted>();
  const Vec3 from = MainMenuPanel::MetaProgressBarFxTransform()->GetTransform().Position() + Vec3(-3, 4, 0);
  Send<UI::FX::PlayMetaProgressTrailParticle>(from);
  World->Run(0.2);
  Send<UI::FX::PlayMetaProgressTrailParticle>(from);
  // 5 / 11 is 0.45 s, and the flight has had 0.5 s. Had the request at 0.2 s replaced it, the
  // arrival would fall at 0.65 s; had it been added, the final count would be 3.
  World->Run(0.3);  // 5 units at a speed of 11
  EXPECT_EQ(arrivals, 1);
  Send<UI::FX::PlayMetaProgressTrailParticle>(from);
  World->Run(3);
  EXPECT_EQ(arrivals, 2);
}

TEST_F(CurrencyHudTest, AButtonIsGreyWhileItsPriceCannotBePaidButStaysUsable) {
  Object& button = Engine::Templates::Find("screens/parts/PriceButton")->Copy(&Home().GetObject());
  const Engine::Image& face = *button.Get<Engine::Image>();
  const Engine::Sprite green = face.sprite;
  SetGold(99);
  PriceLook::Show(*button.Find("face/price")->Get<Engine::Label>(), 100);
  EXPECT_NE(face.sprite, green);
  EXPECT_TRUE(button.Get<GenericButton>()->interactable);
  // The change of gold alone has to recolour the button; PriceLook::Show is not called again.
  SetGold(100);
  EXPECT_EQ(face.sprite, green);
}

}  // namespace
