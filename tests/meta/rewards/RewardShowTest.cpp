/*
 * Plays the real reward animations in the menu and checks that counters, popup, item pools and
 * save agree afterwards. The usual path is Grant, which writes the save and returns the records,
 * then Show, which animates them without changing the save, then WaitForRewards. ExpectMenuAtRest
 * holds the common end state and is used after normal, interrupted and broken shows alike.
 * Expected amounts come from Owned, a snapshot of the save, so a test has to take it at the right
 * moment around Grant.
 */
#include "RewardsTest.h"
#include "engine/base/Random.h"
#include "engine/data/EnumWords.h"
#include "engine/input/Seen.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/utils/DisplayTexts.h"
#include "meta/rewards/DoubleRewardsManager.h"
#include "meta/rewards/PlayerHealthManager.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "meta/rewards/items/GoldHudRewardAnimationUIItem.h"
#include "meta/rewards/items/MenuPoolManager.h"
#include "meta/rewards/popup/BaseRewardEarnPopup.h"
#include "player/GlobalSaveData.h"
#include "player/SuperPowerSaveData.h"
#include "support/RecordedAnalytics.h"
#include "ui/framework/BasicWindowProperties.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/hud/CurrencyHudWidget.h"
#include "ui/menu/home/MainMenuPanel.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A date in the past gives 0 rather than a negative number. Rounding to the nearest minute absorbs
// the seconds that a show takes.
int MinutesLeft(DateTime end) {
  return std::max<int>(0, std::chrono::round<std::chrono::minutes>(end - TimeManager::GetUtcTime()).count());
}

// What the player owns of each kind that can be granted.
std::map<EventRewardType, int> Owned() {
  using enum EventRewardType;
  using Saved = GlobalSaveData;
  // Double rewards are read as remaining seconds, so they are added to this time to pass through
  // the same rounding as the other timed kinds.
  const DateTime now = TimeManager::GetUtcTime();
  return {{Gold, Saved::PlayerGold()},
          {RocketBooster, Saved::RocketBooster.boosterCount},
          {BombBooster, Saved::BombBooster.boosterCount},
          {ColorBlasterBooster, Saved::ColorBlasterBooster.boosterCount},
          {RocketBoosterTimed, MinutesLeft(Saved::RocketBooster.unlimitedTime)},
          {BombBoosterTimed, MinutesLeft(Saved::BombBooster.unlimitedTime)},
          {ColorBlasterBoosterTimed, MinutesLeft(Saved::ColorBlasterBooster.unlimitedTime)},
          {TileBreakerPower, SuperPowerSaveData::GetSuperPowerCount(SuperPowerType::TileBreaker)},
          {RowBreakerPower, SuperPowerSaveData::GetSuperPowerCount(SuperPowerType::RowBreaker)},
          {ColumnBreakerPower, SuperPowerSaveData::GetSuperPowerCount(SuperPowerType::ColumnBreaker)},
          {Health, PlayerHealthSaveData::PlayerHealth()},
          {UnlimitedHealthBooster, MinutesLeft(PlayerHealthSaveData::UnlimitedHealthDateTime())},
          {DoubleBoosterTimed,
           MinutesLeft(now + std::chrono::seconds(DoubleRewardsManager::DoubleRewardsRemainingTime()))}};
}

// Takes its kinds from the keys of Owned and ignores the amounts there. A kind added to Owned is
// thereby granted in the tests that use this list.
std::vector<EventTypeAmount> OneOfEveryKind() {
  std::vector<EventTypeAmount> entries;
  for (const auto& [type, amount] : Owned()) entries.push_back({type, 2});
  return entries;
}

class RewardShowTest : public RewardsTest {
 protected:
  using Hud = UI::Widgets::Menu::CurrencyHudWidget;

  static Hud& Bar() { return *MainMenuPanel::Instance()->currencyHudWidget; }
  static Object& Frame() { return UIFrameHelper::UIFrame->GetObject(); }
  // Counts inactive objects too. An equal count before and after a show means that the pools
  // neither lost objects nor had to make new ones.
  static int PooledCount() {
    return static_cast<int>(Frame().GetAllInChildren<BaseRewardAnimationUIItem>(true).size() +
                            Frame().GetAllInChildren<BaseRewardItemContainer>(true).size() +
                            Frame().GetAllInChildren<Engine::ParticleGraphic>(true).size());
  }
  // Finds just the active items. The screen is used without a null check, so the frame has to know
  // the popup by then.
  static std::vector<BaseRewardAnimationUIItem*> ItemsInPopup() {
    return UIFrameHelper::UIFrame->FindScreen(BaseRewardEarnPopup::Id)
        ->GetObject()
        .GetAllInChildren<BaseRewardAnimationUIItem>();
  }
  static void Interrupt() { Signals::Get<RequestMenuRewardsInterrupt>().Dispatch(); }

  // Every counter shows what the save holds, all items are back in their pools, and nothing blocks input.
  void ExpectMenuAtRest() {
    // Gives closing animations, fading trails and counters time to run out before the exact
    // comparisons below.
    Wait(2.5);
    EXPECT_FALSE(MenuRewardsManager::IsShowingAnyRewards());
    EXPECT_FALSE(IsOpen(BaseRewardEarnPopup::Id));
    EXPECT_TRUE(UIFrameHelper::CanUserGiveInput());
    // Taps can speed up time during blocked rewards, so the normal scale has to be back.
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_EQ(Bar().goldAmount->text, std::to_string(GlobalSaveData::PlayerGold()));
    EXPECT_EQ(Bar().starAmount->text, std::to_string(GlobalSaveData::PlayerStar()));
    const bool isUnlimited = PlayerHealthManager::UnlimitedRemainingTime() > 0;
    // The number of lives is blank while unlimited lives run.
    EXPECT_EQ(Bar().healthAmount->text, isUnlimited ? "" : std::to_string(PlayerHealthSaveData::PlayerHealth()));
    EXPECT_EQ(MainMenuPanel::GetDoubleBoosterMenuItem()->IsActive(), DoubleRewardsManager::IsDoubleRewardsActive());
    // Compared with exactly 1: a scale animation cut short on one of these targets would leave it
    // slightly larger or smaller.
    for (const Object* target : {MainMenuPanel::GetGoldIconTransform(), MainMenuPanel::GetHealthIconTransform(),
                                 MainMenuPanel::GetStarIconTransform(), MainMenuPanel::GetActivePlayButton()})
      EXPECT_EQ(target->GetTransform().LocalScale().x, 1) << target->Path();
    const Object& canvas = MenuRewardsManager::Instance()->GetObject();
    // Reaching the loop body is already the failure, and it names the object that was left
    // visible.
    for (const Engine::Graphic* graphic : canvas.GetAllInChildren<Engine::Graphic>())
      ADD_FAILURE() << graphic->GetObject().Path() << " is still shown";
    // Looks at inactive items as well, because a pooled item that still holds its visual or its
    // in-use flag would be wrong at its next use.
    for (const auto* item : canvas.GetAllInChildren<BaseRewardAnimationUIItem>(true))
      EXPECT_FALSE(item->IsInUse || item->HasRewardVisual()) << item->GetObject().Path();
    // Even an inactive item left under the popup counts as a failure, since it never went back to
    // its pool.
    EXPECT_THAT(UIFrameHelper::UIFrame->FindScreen(BaseRewardEarnPopup::Id)
                    ->GetObject()
                    .GetAllInChildren<BaseRewardAnimationUIItem>(true),
                IsEmpty());
  }
};

TEST_F(RewardShowTest, EveryKindIsGrantedAtOnceAndShownWithoutChangingTheSave) {
  // Leaves room for the 2 lives granted below: 1 + 2 = 3 stays under the normal maximum of 5. At
  // the maximum the simple sum would not hold.
  Do("debug lives 1");
  const int pooled = PooledCount();
  const RecordedAnalytics analytics;
  Note<RewardVisuallyFinished>("landed");
  for (const auto& [type, amount] : OneOfEveryKind()) {
    SCOPED_TRACE(Engine::EnumName(type));
    auto expected = Owned();
    expected[type] += amount;
    const MenuRewardsDatas datas = Grant({{type, amount}});
    // Compares the whole map, so a grant that also touched another kind would be noticed.
    EXPECT_EQ(Owned(), expected);
    Show(datas);
    // The save is already complete here, but landing and completion need frames and must not
    // happen inside Show.
    EXPECT_THAT(Events, IsEmpty());
    ASSERT_TRUE(WaitForRewards());
    EXPECT_THAT(TakeEvents(), ElementsAre("landed", "complete"));
    EXPECT_EQ(Owned()[type], expected[type]);
  }
  // Three records of different kinds form one request, which has a single landing and a single
  // completion.
  Show({std::make_shared<GoldenProfileRewardData>(MenuRewardsType::GoldenProfile, 1, Vec3(-2.5f, 0)),
        std::make_shared<HudRewardData>(MenuRewardsType::MaxHealth, 8),
        std::make_shared<TeamGiftRewardData>(MenuRewardsType::TeamGift, 1, Vec3(2.5f, 0))});
  ASSERT_TRUE(WaitForRewards());
  EXPECT_THAT(TakeEvents(), ElementsAre("landed", "complete"));
  ExpectMenuAtRest();
  EXPECT_EQ(PooledCount(), pooled);
  EXPECT_TRUE(analytics.EconomyAddsUp());
}

TEST_F(RewardShowTest, TheCountersOfAWonLevelRiseWhenItsStarAndCoinsLand) {
  // Texts from before the level. They are compared as text later, so the test needs no fixed
  // amounts.
  const std::string gold = Bar().goldAmount->text, stars = Bar().starAmount->text;
  Do("debug start DL3");  // level 60 is a bonus level, which pays only for collected coins
  Do("debug win");
  ASSERT_TRUE(World->RunUntil([] { return IsOpen("GameSuccessPanel"); }, 60));
  Do("tap GameSuccessPanel/continue");
  Note<RewardVisuallyFinished>("landed");
  Note<MenuRewardsDataAnimationFinished>("finished");
  Wait(0.5);
  EXPECT_EQ(Bar().starAmount->text, stars);
  // Stops at the first landing, which is the star's. Its counter has to change shortly afterwards,
  // while the gold keeps its old text until the coins land as the second "landed".
  ASSERT_TRUE(World->RunUntil([this] { return !Events.empty(); }, 5));
  EXPECT_TRUE(Engine::SeenRect(*MainMenuPanel::GetStarIconTransform())) << "the star landed before its counter came";
  Wait(0.2);
  EXPECT_NE(Bar().starAmount->text, stars);
  EXPECT_EQ(Bar().goldAmount->text, gold);
  ASSERT_TRUE(WaitForRewards());
  EXPECT_THAT(Events, ElementsAre("landed", "landed", "finished"));
  EXPECT_NE(Bar().goldAmount->text, gold);
  UIFrameHelper::UIFrame->HideAll();
  Game().ChangeGameState(GameState::Menu);  // without whatever popup follows the rewards
  Wait(1);
  ExpectMenuAtRest();
}

TEST_F(RewardShowTest, AfterTheLastRewardTheCountersShowEveryGrant) {
  using enum EventRewardType;
  Grant({{Gold, 100}, {UnlimitedHealthBooster, 15}});
  Grant({{Gold, 500}, {UnlimitedHealthBooster, 15}});
  // Shows in one request what was granted in two: 100 + 500 gold and 15 + 15 minutes. The counters
  // must end at the saved totals. The amounts are minutes already, hence false.
  Show(Game::Common::Utils::GetMenuRewardsDatas({{Gold, 600}, {UnlimitedHealthBooster, 30}}, false));
  ASSERT_TRUE(WaitForRewards());
  ExpectMenuAtRest();
  EXPECT_EQ(Bar().healthRemainingTime->text,
            Game::Common::ToDisplayTime(PlayerHealthManager::UnlimitedRemainingTime(), false));

  // The gold of a won level waits for its own coins, whatever is shown in the popup before them.
  static std::shared_ptr<BasicWindowProperties> popup;
  popup = std::make_shared<BasicWindowProperties>();
  const MenuRewardsHook hook({.PopupsBeforeRewards = [] {
    return std::vector<MenuRewardsHook::Popup>{{"WinStreak_Info_PopUp_New", popup}};
  }});
  const std::string gold = Bar().goldAmount->text;
  // This gold is saved but not shown. The popup from the hook stays open and holds the level's
  // rewards back, so the finished show of the rocket booster must not let the counter jump ahead
  // by 50.
  Grant({{Gold, 50}});
  Signals::Get<MenuShownAfterLevelFinished>().Dispatch(true);
  Signals::Get<OnMenuShown>().Dispatch();
  Show(Grant({{RocketBooster, 1}}));
  ASSERT_TRUE(WaitForRewards());
  Wait(1);
  EXPECT_EQ(Bar().goldAmount->text, gold);
}

TEST_F(RewardShowTest, BoardElementsStartWithGrowingGaps) {
  const auto record = std::make_shared<BoardElementEarnData>(
      MenuRewardsType::BoardElementEarn, 0,
      std::vector<EventTypeAmount>{
          {EventRewardType::RocketBooster, 2}, {EventRewardType::BombBooster, 0}, {EventRewardType::RocketBooster, 3}});
  // With splitting on, each unit becomes an item of its own: 2 + 0 + 3 gives five landings, and
  // the entry with amount 0 gives none.
  record->UpdateSplitSameTypeItems(true);
  std::vector<double> landings;
  // The start time is captured when the listener is added, right before Show, so landings are
  // measured from the start of the show.
  Signals::Get<RewardVisuallyFinished>().AddListener(
      this, [&, start = Time::Now()] { landings.push_back(Time::Now() - start); });
  Show({record});
  ASSERT_TRUE(WaitForRewards());
  // The gaps grow by a tenth of a second: 0.2, 0.3, 0.4, 0.5. The tolerance leaves room for
  // landings falling on whole frames.
  EXPECT_THAT(landings, testing::Pointwise(testing::DoubleNear(0.04), {0.5, 0.7, 1.0, 1.4, 1.9}));
}

TEST_F(RewardShowTest, EveryPresentationOfThePopupTakesTapsWhileTheMenuIsBlocked) {
  using enum MenuRewardsAcquireType;
  const struct {
    MenuRewardsAcquireType AcquireType;
    // The buttons in the order they are tapped. The chest takes two taps on the same button, the
    // piggy bank one on each of two.
    std::vector<std::string> Taps;
  } cases[] = {
      {Default, {"collect"}}, {None, {"collect"}}, {ChestSilver, {"chest", "chest"}}, {PiggyBank, {"break", "claim"}}};
  const int pooled = PooledCount();
  for (const auto& [acquireType, taps] : cases) {
    SCOPED_TRACE(Engine::EnumName(acquireType));
    Show(InPopup(Grant(OneOfEveryKind()), {acquireType, "Well done", "You won the race!", true, true}));
    const std::string gold = Bar().goldAmount->text;
    Do("tap 540 1660");  // too early for every presentation
    for (const std::string& button : taps) {
      Wait(3.3);
      ASSERT_TRUE(IsOpen(BaseRewardEarnPopup::Id));
      EXPECT_FALSE(UIFrameHelper::CanUserGiveInput());
      // Items are out only before the last tap. The addresses are compared because the chest lists
      // the same text twice, and comparing the text would already match at its first tap. This
      // needs the loop variable to be a reference.
      EXPECT_EQ(ItemsInPopup().size(), &button == &taps.back() ? Owned().size() : 0);
      // The gold is already in the save, but its counter has to stand still as long as the popup
      // is open.
      EXPECT_EQ(Bar().goldAmount->text, gold);
      Do("tap BaseRewardEarnPopup/" + button);
    }
    ASSERT_TRUE(WaitForRewards());
    EXPECT_THAT(TakeEvents(), ElementsAre("complete"));
    ExpectMenuAtRest();
  }
  EXPECT_EQ(PooledCount(), pooled);
}

TEST_F(RewardShowTest, LayoutsKeepItemsApartAndADescriptionLowersThem) {
  // An idle animation could move the items while their heights are measured below.
  MenuRewardsManager::Instance()->blockPlayingIdleRewardAnimations = true;
  for (int count = 1; count <= 15; ++count) {
    const MenuRewardsPlacementInformation& layout = MenuRewardsManager::Instance()->GetPlacement(count);
    for (const bool hasChest : {false, true})
      for (int i = 0; i < count; ++i) {
        // An item is 220 wide before scaling. At scale 1 its centre may be at most 430 from the
        // middle, so that its edge stays within 540.
        const float size = 220 * layout.GetItemScale(hasChest).x;
        EXPECT_LE(std::abs(layout.GetItemPosition(i, hasChest).x) + size / 2, 540) << count;
        // Compares each pair once. Centres at least one item size apart keep the items from
        // covering each other.
        for (int k = 0; k < i; ++k)
          EXPECT_GE(Distance(layout.GetItemPosition(i, hasChest), layout.GetItemPosition(k, hasChest)), size) << count;
      }
  }
  // A count above 15 gets the layout for 15 instead of failing.
  EXPECT_EQ(MenuRewardsManager::Instance()->GetPlacement(40).itemPositions.size(), 15u);

  std::vector<float> heights;
  for (const char* description : {"", "A gift"}) {
    // The same reward is shown with and without a description, and the text must push the item
    // down by 199. Interrupting closes each popup before the next opens.
    Show(InPopup(Grant({{EventRewardType::BombBooster, 1}}), {.Description = description}));
    Wait(1);
    heights.push_back(ItemsInPopup().at(0)->GetTransform().LocalPosition().y);
    Interrupt();
  }
  EXPECT_NEAR(heights[0] - heights[1], 199, 0.01);
}

TEST_F(RewardShowTest, BannersShowCountsAndDurations) {
  using enum EventRewardType;
  const struct {
    EventRewardType Type;
    int Amount;
    bool IsTimed;
    const char* Text;
    // Being timed is not enough for the icon: the double booster is timed too but has none.
    bool HasInfinity;
  } cases[] = {{Gold, 250, false, "250", false},          {MaxHealth, 8, false, "8", false},
               {RocketBooster, 3, false, "x3", false},    {BombBoosterTimed, 90, true, "1.5h", true},
               {BombBoosterTimed, 59, true, "59m", true}, {DoubleBoosterTimed, 60, true, "1h", false}};
  // One item is initialised again for each case, so the single child also proves that the previous
  // visual was taken off. Durations change to hours from 60 minutes on: 59 gives "59m", 60 gives
  // "1h", 90 gives "1.5h".
  auto& item = MenuPoolManager::Instance()->GetRewardAnimationItemFromPool(Gold, Frame(), 1, false);
  for (const auto& each : cases) {
    item.Initialize(each.Type, each.Amount, each.IsTimed);
    EXPECT_EQ(item.GetObject().ChildCount(), 1);
    EXPECT_EQ(item.RewardVisual->amountText->text, each.Text);
    EXPECT_EQ(item.RewardVisual->infIcon->GetObject().IsSetActive(), each.HasInfinity) << each.Text;
  }
}

TEST_F(RewardShowTest, ACoinFliesStraightToATargetAndStaysUntilItsTrailHasFaded) {
  Object& target = *MainMenuPanel::GetGoldIconTransform();
  // The cast is to a reference, so an item of another class would throw here instead of giving
  // null.
  auto& coin =
      dynamic_cast<GoldHudRewardAnimationUIItem&>(MenuPoolManager::Instance()->GetHudRewardAnimationItemFromPool(
          EventRewardType::Gold, MenuRewardsManager::Instance()->GetObject(), 1, false));
  // Starts at an impossible distance, so the check below also fails if the target is never
  // reached.
  float missedBy = -1;
  coin.OnReachedTarget.Add(
      this, [&] { missedBy = Distance(coin.GetTransform().Position(), target.GetTransform().Position()); });
  coin.GoToTarget(target, 0.2f, 0.5f, true);
  ASSERT_TRUE(World->RunUntil([&] { return !coin.IsInUse; }, 2));
  EXPECT_NEAR(missedBy, 0, 0.001);
  // The coin is no longer in use, but its object has to stay active while the trail fades.
  // ExpectMenuAtRest then checks that nothing remains visible.
  EXPECT_TRUE(coin.GetObject().IsActive());
  ExpectMenuAtRest();
}

TEST_F(RewardShowTest, CoinsFlyUnderABorrowedParentAndComeBack) {
  Object& popup = Object::New("popup", UIFrameHelper::GetUIFrameAnimContainer());
  // Both a finished and an interrupted show have to take the coins out from under the parent named
  // in the record. Left there, they would be missing from their pool.
  for (const bool isInterrupted : {false, true}) {
    Show({std::make_shared<HudRewardData>(MenuRewardsType::Gold, 10, popup)});
    Wait(0.5);
    EXPECT_FALSE(popup.GetAllInChildren<GoldHudRewardAnimationUIItem>().empty());
    if (isInterrupted) Interrupt();
    ASSERT_TRUE(WaitForRewards());
    EXPECT_EQ(popup.ChildCount(), 0);
    ExpectMenuAtRest();
  }
}

TEST_F(RewardShowTest, BrokenRecordsAndAPopupClosedFromOutsideDoNotStallTheFlow) {
  // The type asks for board elements but the record is a HudRewardData, so its controller cannot
  // show it. This request and the empty bundle both complete without waiting for a frame.
  Show({std::make_shared<HudRewardData>(MenuRewardsType::BoardElementEarn, 1)}, "wrong kind");
  Show(InPopup({}), "empty bundle");
  EXPECT_THAT(TakeEvents(), ElementsAre("wrong kind", "empty bundle"));
  // The popup has no item for a TeamGift, which is logged as an error, and the request must
  // complete all the same.
  Show(InPopup({std::make_shared<TeamGiftRewardData>(MenuRewardsType::TeamGift, 1, Vec3())}), "no items");
  ASSERT_TRUE(WaitForRewards());
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("cannot show its reward"),
                                        "Unhandled case in MenuRewardsPoolManager: TeamGift"));

  Show(InPopup(Grant(OneOfEveryKind()), {MenuRewardsAcquireType::ChestGold}), "closed");
  Wait(0.5);
  // Closes the window through the frame instead of its button, in the middle of the chest
  // presentation. The request still has to complete.
  UIFrameHelper::UIFrame->CloseWindow(BaseRewardEarnPopup::Id);
  ASSERT_TRUE(WaitForRewards());
  EXPECT_THAT(TakeEvents(), ElementsAre("no items", "closed"));
  ExpectMenuAtRest();
}

TEST_F(RewardShowTest, ShowsInterruptedAtRandomFramesLeaveTheMenuAtRest) {
  // The fixed seed makes a failing round come back the same way on the next run.
  Engine::RandomSource random(20);
  // Stops at the first failure, because later rounds would start from a menu that is not at rest.
  for (int round = 0; round < 60 && !HasFailure(); ++round) {
    SCOPED_TRACE(round);
    Do("debug lives 1");
    // Clears timed lives and, with -1, double rewards, so what earlier rounds granted does not
    // pile up.
    PlayerHealthSaveData::SetUnlimitedHealth(TimeManager::UnsetDateTime);
    Signals::Get<RequestDoubleRewardsBoost>().Dispatch(-1, Gift, false);
    const int requests = random.Range(1, 4);
    for (int i = 0; i < requests; ++i) {
      std::vector<EventTypeAmount> entries = OneOfEveryKind();
      random.Shuffle(entries);
      // Cutting a shuffled list gives a random subset without duplicates. The sizes stay below the
      // 13 kinds of Owned, so resize never adds empty entries.
      entries.resize(random.Range(1, 9));
      const PopupShowProperties properties{static_cast<MenuRewardsAcquireType>(random.Range(1, 6)),
                                           "Yours",
                                           "",
                                           true,
                                           true,
                                           random.Chance(0.3f) ? 0.5f : 0};
      Show(random.Chance(0.6f) ? InPopup(Grant(entries), properties) : Grant(entries));
    }
    // Completes under its own name, so that counting "complete" below still gives exactly the
    // number of requests.
    if (random.Chance(0.3f)) Show({std::make_shared<TeamGiftRewardData>(MenuRewardsType::TeamGift, 1, Vec3())}, "gift");
    // Read after the last grant. From here on, neither showing nor interrupting may change the
    // save.
    const int gold = GlobalSaveData::PlayerGold(), rockets = GlobalSaveData::RocketBooster.boosterCount;

    // Multiplying two random values favours early interruptions, when popups are still opening,
    // while some shows still run for many seconds.
    const double end = Time::Now() + random.Range(0.0f, 1.0f) * random.Range(0.0f, 9.0f);
    while (Time::Now() < end) {
      // Taps are sent just while the popup is open and the menu blocked; otherwise they could
      // press something in the menu.
      if (IsOpen(BaseRewardEarnPopup::Id) && !UIFrameHelper::CanUserGiveInput() && random.Chance(0.1f))
        Do(Format("tap 540 {}", UIFrameHelper::GetUIFrameCanvasHeight() / 2 + 700));
      else
        Wait(1.0 / 60);
    }
    // Rounds 9, 19 and so on end the show by starting a level, which must clean up as fully as the
    // interrupt signal does.
    if (round % 10 == 9) {
      ASSERT_TRUE(StartLevel());
      EXPECT_EQ(Time::Scale(), 1);
      Game().ResetAllInGameActions();
      Game().ChangeGameState(GameState::Menu);
    } else {
      Interrupt();
    }
    ExpectMenuAtRest();
    const std::vector<std::string> events = TakeEvents();
    // An interrupted request must complete too, and no request may complete twice.
    EXPECT_EQ(std::count(events.begin(), events.end(), "complete"), requests);
    EXPECT_EQ(GlobalSaveData::PlayerGold(), gold);
    EXPECT_EQ(GlobalSaveData::RocketBooster.boosterCount, rockets);
  }
}

TEST_F(RewardShowTest, KillingTheGameDuringAShowLosesAndDoublesNothing) {
  Do("debug lives 0");
  // Ends the game once before a single frame of the show has run and once in the middle of it.
  for (const double seconds : {0.0, 0.9}) {
    Show(Grant(OneOfEveryKind()));
    // Taken after Grant, so it includes the new rewards. Losing them would make the reloaded
    // amounts smaller, and granting them again on restart would make them larger.
    const auto owned = Owned();
    if (seconds > 0) Wait(seconds);
    Kill();
    GlobalSaveData::_playerGold = 0;  // Only what was written comes back.
    ASSERT_TRUE(Begin());
    ASSERT_TRUE(WaitFor("MenuPanel"));
    EXPECT_EQ(Owned(), owned);
    ExpectMenuAtRest();
  }
}

}  // namespace
