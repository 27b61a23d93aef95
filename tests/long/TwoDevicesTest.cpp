// Two devices of one player, which play, lose the network, change the server, die and come back in any order.
// KNOTWELL_SEEDS=FIRST-LAST plays other seeds.
#include <iostream>
#include <random>
#include <set>

#include "engine/device/ProductStore.h"
#include "engine/frame/SteppedClock.h"
#include "events/progressive/PlayerEventProgression.h"
#include "events/progressive/PlayerEventSaveData.h"
#include "events/rush/RushEventManager.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/OfferSignals.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "long/robustness/RandomPlayer.h"
#include "meta/rewards/PlayerHealthManager.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "meta/scenes/MetaSceneManager.h"
#include "player/GlobalSaveData.h"
#include "player/SuperPowerSaveData.h"
#include "store/offers/chain/ChainRewardsEventData.h"
#include "store/piggy_bank/PiggyBankManager.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "support/DevicesTest.h"

namespace {

using Season = JourneyPassEventSaveData;
using Chain = ChainRewardsEventSaveData;

// What must never shrink. Where two devices play apart, their numbers may add up.
struct Progress {
  int Level = 0, Place = 0, PiggyGold = 0;
  std::map<std::string, int> SeasonPoints;  // also of those that have ended
  std::set<std::string> Tasks;
  std::map<std::string, int> Collected;  // steps of the seasons and of the chain, and the gold that they have paid
  std::tuple<int, int, int> Hunt;
  std::string ChainId;
  // When this was read; ExpectKeptBy needs it to tell a hunt from a later one with the same id.
  DateTime At = Time::Utc();

  static Progress Read() {
    Progress now;
    now.Level = GlobalSaveData::Level();
    now.Place = MetaSceneSaveData::GetMetaSceneLevel();
    // The place is part of the key, so equal task ids in two places stay apart.
    for (const int task : MetaSceneSaveData::CompletedTaskIds()) now.Tasks.insert(Format("{}/{}", now.Place, task));
    now.ChainId = Chain::chainRewardsEventData ? Chain::chainRewardsEventData->eventId : "";
    // A season can be the current one, the previous one or a dropped one, and its points count
    // wherever it is. Add fails if the same season is found in two of these.
    for (const auto& season : {Season::JourneyPassEventData, Season::PreviousJourneyPassEventData})
      if (season) now.Add(*season);
    for (const JourneyPassEventData& season : Season::DroppedSeasons) now.Add(season);
    if (const auto& chain = Chain::chainRewardsEventData)
      for (const ChainRewardsEventStepData& step : chain->chainRewardsEventStepDatas)
        if (step.isCollected) now.Collected[Format("{} {}", now.ChainId, step.stepId)] = GoldOf(step.rewards);
    now.PiggyGold = PiggyBankSaveData::piggyBankSaveItem.value_or(PiggyBankSaveItem()).amount;
    now.Hunt = {PlayerEventSaveData::EventID(), PlayerEventSaveData::CurrentMissionStep(),
                PlayerEventSaveData::ProgressAmount()};
    return now;
  }

  static int GoldOf(const std::vector<EventTypeAmount>& rewards) {
    int gold = 0;
    for (const EventTypeAmount& reward : rewards)
      if (reward.EventRewardType == EventRewardType::Gold) gold += reward.Amount;
    return gold;
  }

  void Add(const JourneyPassEventData& season) {
    int points = 0;
    for (const JourneyPassEventStepData& step : season.journeyPassEventStepDatas) {
      points += step.collectedPoint;
      if (step.freeRewardsAreCollected)
        Collected[Format("{} {}", season.eventId, step.stepId)] = GoldOf(step.freeRewards);
    }
    EXPECT_TRUE(SeasonPoints.try_emplace(season.eventId, points).second) << "twice: " << season.eventId;
  }

  void ExpectKeptBy(const Progress& later) const {
    EXPECT_GE(later.Level, Level);
    EXPECT_GE(later.Place, Place);
    EXPECT_GE(later.PiggyGold, PiggyGold);
    // A season without points may vanish; one with points must still be found among the current,
    // previous and dropped ones.
    for (const auto& [season, points] : SeasonPoints)
      if (points > 0)
        EXPECT_GE(later.SeasonPoints.contains(season) ? later.SeasonPoints.at(season) : 0, points) << season;
    // Hunts take turns.
    const bool isSameHunt = std::get<0>(later.Hunt) == std::get<0>(Hunt) && later.At - At < std::chrono::days(3);
    // The same id three days later or more may be a new hunt that starts from zero, so it is not
    // compared. With equal ids the tuple compares the step, then the progress.
    if (isSameHunt) EXPECT_GE(later.Hunt, Hunt);
    // A key is an id, a space and a step. A step must be kept as long as the later state still has
    // its season or chain. The space after ChainId keeps a chain "c1" from matching "c12 4".
    for (const auto& [step, gold] : Collected)
      if (later.SeasonPoints.contains(step.substr(0, step.find(' '))) || step.starts_with(later.ChainId + ' '))
        EXPECT_TRUE(later.Collected.contains(step)) << step;
    // The completed tasks are those of the present place, so they are comparable just where it is
    // the same. A higher place has already passed the check above.
    if (later.Place == Place) EXPECT_TRUE(std::ranges::includes(later.Tasks, Tasks));
  }
};

class TwoDevicesTest : public DevicesTest, public testing::WithParamInterface<int> {
 protected:
  int Pick(int count) { return static_cast<int>(_random() % static_cast<unsigned>(count)); }

  void WinLevel() {
    GlobalSaveData::IncrementLevel();
    GlobalSaveData::IncreaseWinStreakCount();
    EarnedStars += 1;
    EarnedGold += 40;
    // 70 earned and 30 spent make the 40 that EarnedGold gets, so a gain and a loss both have to
    // survive.
    Earn(70);
    Spend(30);
    GlobalSaveData::IncreaseStar(1, DiffInfo{DiffReason::level_end, DiffReasonAction::complete_level}, true);
    PiggyBankManager::Instance()->AddLevelEndAmount(30);
    JourneyPassEventManager::Instance()->ProcessGainedPoints(3);
    SaveManager::SaveClassAtFrameEnd<GlobalSaveData>();
  }
  void BuyTask() {
    MetaSceneManager& scenes = *MetaSceneManager::Instance();
    if (scenes.IsSceneCompleted()) return scenes.SwitchToNextMetaScene();
    const auto tasks = scenes.GetAvailableTasks();
    if (tasks.empty()) return;
    const MetaSceneTaskInformation& task = tasks[static_cast<std::size_t>(Pick(static_cast<int>(tasks.size())))];
    const std::string place = MetaSceneSaveData::CurrentMetaSceneId();
    // The key is the same on both devices, so a task that both buy while apart costs its stars
    // once.
    Prices[Format("{}/{}", place, task.taskId)] = task.cost;
    const int gold = GlobalSaveData::PlayerGold();
    scenes.PurchaseMetaSceneTask(task.taskId, {}, {});
    // The task that completes a place can bring gold. The difference is kept per place and not
    // added up, as the place pays once even if both devices complete it.
    if (scenes.IsSceneCompleted()) Rewards[place] = GlobalSaveData::PlayerGold() - gold;
  }
  void CollectSteps() {
    if (Pick(2) && Season::JourneyPassEventData && Season::JourneyPassEventData->GetUnClaimedRewardCount() > 0)
      JourneyPassEventManager::Instance()->ClaimAllRewards();
    if (!Pick(3) && Season::PreviousJourneyPassEventData)
      JourneyPassEventManager::Instance()->CollectPreviousUnClaimRewards();
    const auto& chain = Chain::chainRewardsEventData;
    if (const ChainRewardsEventStepData* step = chain ? chain->GetCurrentStepData() : nullptr; step && step->IsFree())
      Signals::Get<ChainRewardsEventStepDataCollected>().Dispatch(*step);
  }
  void Hunt() {
    const auto& event = PlayerEventProgression::CurrentEvent;
    // The saved progress may belong to an earlier event; then nothing is added.
    if (!event || PlayerEventSaveData::EventID() != event->eventId) return;
    PlayerEventSaveData::SetProgress(PlayerEventSaveData::ProgressAmount() + 1 + Pick(5));
    if (!Pick(4)) {
      PlayerEventSaveData::SetStep(PlayerEventSaveData::CurrentMissionStep() + 1);
      PlayerEventSaveData::SetProgress(0);
    }
    SaveManager::SaveClassAtFrameEnd<PlayerEventSaveData>();
  }

  // Joins a rush race and takes the lead. Its prize is collected later, on either device.
  void Race() {
    RushEventManager& races = *RushEventManager::Instance();
    if (!races.CanShowInBannerJoinEventPanel()) return Pick(2) ? CollectPrize() : void();
    Signals::Get<RushEventJoinRequested>().Dispatch();
    Do("debug rush-score 5000");
    const auto day = std::chrono::floor<std::chrono::days>(RushRace().rushEventJointDateTime);
    // Two devices that join on the same day without a network have one try between them.
    WonRaces.insert({day, RushEventSaveData::joinCount});
  }
  static void CollectPrize() {
    RushEventManager& races = *RushEventManager::Instance();
    if (RushRace().CanPlayerGetRewards())
      Signals::Get<RushEventClaimRewards>().Dispatch();
    else if (races.CanShowAutoPopup())
      races.ShowAutoPopup();
  }
  // The division drops the rest: 3,004 give three prizes, and the few from elsewhere do not
  // matter.
  static int Prizes() { return SuperPowerSaveData::GetSuperPowerCount(SuperPowerType::ColumnBreaker) / OnePrize; }

  // A session on one device, which often ends with a kill. Those of a round may happen at the same time.
  void Play(const std::string& device, bool isOnline, DateTime begin) {
    Time::UseSteppedClock(begin, Zones[device]);
    // With several servers, one session in four runs without any. Pick(3) relies on there being
    // exactly three.
    const bool hasServer = Servers.size() == 1 || Pick(4);
    const std::string server = Servers[Servers.size() == 1 ? 0 : static_cast<std::size_t>(Pick(3))];
    ASSERT_TRUE(StartOn(hasServer ? server : NoServer, device, isOnline));
    if (Season::JourneyPassEventData) JourneyPassEventManager::Join();
    // One to eight actions. Wins, tasks and races are each twice as likely as collecting or
    // hunting.
    for (int actions = Pick(8); actions >= 0; --actions) {
      switch (Pick(8)) {
        case 0:
        case 1: WinLevel(); break;
        case 2:
        case 3: BuyTask(); break;
        case 4: CollectSteps(); break;
        case 5: Hunt(); break;
        case 6:
        case 7: Race(); break;
      }
      World->Run(Pick(3) ? 0.1 : 4);
    }
    // Reaches a frame end, where the classes that were marked for saving are saved, before the
    // state is noted as something to be kept.
    World->Step(0.1f);
    if (!Pick(3)) SaveManager::SaveAll();
    _reached.push_back(Progress::Read());
  }

  // Both devices hear of everything. Whatever either of them has reached is still there, and every star is accounted
  // for.
  void Rest() {
    // Two passes, because what the first device brings in the first pass reaches the second device
    // in the second. The last start is the first device on the last server, and its state is the
    // one read below.
    for (const char* device : {"second", "first", "second", "first"})
      for (const std::string& server : Servers) ASSERT_TRUE(StartOn(server, device));
    const Progress now = Progress::Read();
    // The state after this rest replaces the sessions, so the next rest also checks that nothing
    // of it was lost.
    for (const Progress& reached : std::exchange(_reached, {now})) {
      reached.ExpectKeptBy(now);
      // insert leaves existing keys alone, so a step that both devices collected is paid once in
      // the sum.
      Rewards.insert(reached.Collected.begin(), reached.Collected.end());
    }
    int spent = 0, paid = 0;
    for (const auto& [task, price] : Prices) spent += price;
    for (const auto& [source, gold] : Rewards) paid += gold;
    EXPECT_EQ(GlobalSaveData::PlayerStar(), EarnedStars - spent);
    EXPECT_EQ(GlobalSaveData::PlayerGold(), EarnedGold + paid);
    EXPECT_EQ(Owned(), OnServer());
    // Some prizes may still wait to be collected; the end of PlayForWeeks asks for equality.
    EXPECT_LE(Prizes(), static_cast<int>(WonRaces.size()));
    ASSERT_TRUE(Start("second"));
    EXPECT_EQ(Owned(), OnServer());
    const Progress other = Progress::Read();
    // Checked in both directions, so neither device may be ahead of the other.
    now.ExpectKeptBy(other);
    other.ExpectKeptBy(now);
    const BackendServiceManager::UserData owned = Owned();
    for (const std::string& server : Servers)
      for (const char* device : {"first", "second"}) {
        if (server == Address) continue;
        SCOPED_TRACE(Format("{} device on server '{}'", device, server));
        ASSERT_TRUE(StartOn(server, device));
        EXPECT_EQ(Owned(), owned);
        EXPECT_EQ(Owned(), OnServer());
        now.ExpectKeptBy(Progress::Read());
      }
  }

  void CopyServer(const char* from, const char* to) {
    // The running game is ended before the files of a server are replaced.
    World.reset();
    // Removed first, so that no newer file survives among the copied ones.
    std::filesystem::remove_all(_root / to);
    std::filesystem::copy(_root / from, _root / to, std::filesystem::copy_options::recursive);
  }

  void PlayForWeeks();

  static constexpr int OnePrize = 1000;  // nothing else brings as many

  std::vector<std::string> Servers{Address};  // on which the devices play; if there are others, also without one
  int EarnedStars = 0, EarnedGold = 0;
  std::map<std::string, int> Prices;   // of the tasks that either device has bought
  std::map<std::string, int> Rewards;  // the gold of the places and steps that either device has completed
  std::set<std::pair<DateTime, int>> WonRaces;
  std::map<std::string, std::chrono::hours> Zones;
  std::mt19937 _random{static_cast<std::uint32_t>(GetParam())};

 private:
  std::vector<Progress> _reached;
};

void TwoDevicesTest::PlayForWeeks() {
  SCOPED_TRACE(Format("KNOTWELL_SEEDS={}", GetParam()));
  SetRemote("PiggyBankAvailable", "true");
  SetRemote("WelcomeBackGiftsActive", "false");  // they would bring gold
  SetRemote("RushEventRewardType", "12");
  SetRemote("RushEventRewardAmount", std::to_string(OnePrize));
  Time::UseSteppedClock(std::chrono::sys_days(std::chrono::year(2026) / 3 / 1) + std::chrono::hours(24 * Pick(28)));
  std::string code;
  for (const char* device : {"first", "second"}) {
    // The zone is 0 or lies between -11 and 13 hours.
    Zones[device] = std::chrono::hours(Pick(2) ? 0 : Pick(25) - 11);
    ASSERT_TRUE(Start(device));
    if (device == std::string("second")) {
      LogIn(code);
      Exchange();
      break;
    }
    code = LogInForCode();
    Do("debug level 60");
    Do("debug stars 500");
    EarnedStars = GlobalSaveData::PlayerStar();
    Exchange();
    JourneyPassEventManager::SetTutorialShown();
    JourneyPassEventManager::Join();
    Exchange();
    EarnedGold = GlobalSaveData::PlayerGold();
    // Rest adds the gold of collected steps through Rewards, so what they have paid by now has to
    // come off here. With 1,000 gold of which a step paid 100, EarnedGold is 900.
    for (const auto& [step, gold] : Progress::Read().Collected) EarnedGold -= gold;
  }
  // Each server has a code of its own. Where it was not typed, the devices are two players with one game.
  if (Servers.size() > 1 && Pick(2)) {
    ASSERT_TRUE(StartOn(FriendsAddress, "first"));
    code = DeviceCode();
    ASSERT_TRUE(StartOn(FriendsAddress, "second"));
    LogOut();
    LogIn(code);
    AnswerQuestion({60}, "yes");
    Exchange();
  }
  bool hasBackup = false;
  for (int round = 0; round < 3; ++round) {
    SCOPED_TRACE(round);
    // Seasons, hunts and offers end meanwhile, and each device notices it when it is used again.
    const DateTime begin = Time::Utc() + std::chrono::minutes(10) + std::chrono::days(Pick(2) ? 0 : Pick(20));
    // Starts lie up to 499 seconds after begin and are drawn independently, so a session can begin
    // before the one that was played before it.
    for (int session = Pick(4) + 1; session > 0; --session)
      ASSERT_NO_FATAL_FAILURE(
          Play(Pick(2) ? "first" : "second", !Pick(2), begin + std::chrono::seconds(Pick(2) ? 0 : Pick(500))));
    Time::UseSteppedClock(begin + std::chrono::minutes(10));
    // The restored server knows nothing of what came after the backup; the devices have to bring
    // it back in Rest.
    if (hasBackup && !Pick(3)) CopyServer("backup", "server");
    ASSERT_NO_FATAL_FAILURE(Rest());
    // A failed EXPECT does not leave Rest, and later rounds would build on a state that is already
    // wrong.
    if (HasFailure()) return;
    if (!Pick(2)) CopyServer("server", "backup"), hasBackup = true;
  }
  // By then every race is over, and each of them has brought its prize once.
  Time::UseSteppedClock(Time::Utc() + std::chrono::hours(2));
  for (const char* device : {"first", "second", "first"}) {
    ASSERT_TRUE(Start(device));
    // One attempt more than there are wins, so there is a turn for each prize even if this device
    // has to collect them all.
    for (std::size_t race = 0; race <= WonRaces.size(); ++race) {
      CollectPrize();
      World->Run(1);
    }
    Exchange();
  }
  EXPECT_EQ(Prizes(), static_cast<int>(WonRaces.size()));
  EXPECT_EQ(Owned(), OnServer());
  const Progress end = Progress::Read();
  std::cout << Format(
      "Seed {}: level {}, place {}, {} tasks bought, {} seasons, {} steps collected, {} gold saved, {} races won\n",
      GetParam(), end.Level, end.Place, Prices.size(), end.SeasonPoints.size(), end.Collected.size(), end.PiggyGold,
      WonRaces.size());
}

TEST_P(TwoDevicesTest, NothingShrinksAndEveryStarIsAccountedFor) { PlayForWeeks(); }

TEST_P(TwoDevicesTest, TheGameIsTheSameOnEveryServer) {
  // Play picks from one or from three servers. Address comes last, so the passes in Rest end
  // there, and the loop over the other servers can skip it.
  Servers = {Home, FriendsAddress, Address};
  PlayForWeeks();
}

INSTANTIATE_TEST_SUITE_P(Seeds, TwoDevicesTest, RandomPlayer::Seeds(4), testing::PrintToStringParamName());

// What belongs to the player has the same size on both devices, whatever their clocks say and whichever opens first.
class TwoDevicesLivesTest : public DevicesTest {
 protected:
  void SetUp() override {
    Time::UseSteppedClock(Begin);
    LinkBoth(60);
  }

  static constexpr DateTime Begin = std::chrono::sys_days(std::chrono::year(2026) / 3 / 3) + std::chrono::hours(12);
};

TEST_F(TwoDevicesLivesTest, AnHourOfUnlimitedLivesIsAnHourThoughTheClockWasDaysAhead) {
  Time::UseSteppedClock(Begin + std::chrono::days(5));
  ASSERT_TRUE(Start("second", false));
  Signals::Get<RequestUnlimitedHealthBoost>().Dispatch(
      60, DiffInfo{DiffReason::level_end, DiffReasonAction::complete_level}, true);
  World->Run(1);
  SaveManager::SaveAll();
  // If the end of the boost were kept as a time of the fast clock, 435,000 seconds would remain
  // here: five days and an hour less ten minutes.
  Time::UseSteppedClock(Begin + std::chrono::minutes(10));
  for (const char* device : {"second", "first", "second"}) {
    ASSERT_TRUE(Start(device));
    EXPECT_LE(PlayerHealthManager::UnlimitedRemainingTime(), 3600) << device;
  }
}

TEST_F(TwoDevicesLivesTest, TheLivesOfTheGoldenTicketReachTheOtherDevice) {
  constexpr int most = 8;
  ASSERT_TRUE(Start("first"));
  Do("away 1");
  Engine::SkipSteppedClock(900);
  ASSERT_TRUE(Start("second"));
  ASSERT_TRUE(World->RunUntil([] { return Season::JourneyPassEventData.has_value(); }, 60));
  Signals::Get<RequestedJourneyPassEventPremiumPurchaseStartOperation>().Dispatch({});
  World->Run(1);
  // The purchase has to be pending before the store can answer, hence the second of play before.
  Engine::ProductStore::Current().Answer(true);
  Exchange();
  ASSERT_EQ(PlayerHealthSaveData::PlayerHealth(), most);
  // The ticket was bought on the second device and reported with Exchange; the first has to find
  // the lives when it starts.
  for (const char* device : {"first", "second"}) {
    ASSERT_TRUE(Start(device));
    EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), most) << device;
  }
}

}  // namespace
