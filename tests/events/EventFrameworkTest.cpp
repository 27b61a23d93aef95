/*
 * Checks the order and number of automatic menu popups, the settings and dates of events, and the
 * scores that online events send. Scripted managers write a letter when they get a turn, so that a
 * whole pass of popups can be compared as one string. A pass begins at Initialize or after a
 * level's rewards, and moves on when a manager hands its turn back. For online events the test
 * plays the backend itself: it keeps the callback of each push and decides when and how to answer.
 */
#include "board/level/LevelManager.h"
#include "engine/data/EnumWords.h"
#include "events/framework/EventSystemRemoteConfigs.h"
#include "events/framework/EventSystemSaveData.h"
#include "events/framework/OnlineBaseEventManager.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "sdk/core/remote_config/LocalRemoteConfigPlatform.h"
#include "support/FullDisk.h"
#include "support/GameTest.h"
#include "ui/menu/pager/MainMenuPages.h"

namespace {

using namespace std::chrono_literals;
using ManagerName = ManagerIdentifierName;

// Writes its letter to the log when it gets a turn; a conditional turn is marked with "?".
class ScriptedManager : public Component, public IBaseEventManager, public IConditionalAutoPopManagers {
 public:
  // Has to be set before the first turn, because the turn writes through it unchecked; Add points
  // it to the string of the fixture.
  std::string* log = nullptr;
  char letter = 'a';
  float priority = 0;
  bool wants = true, sells = false;
  // Any number other than 0 holds back the conditional flag, see the row with 1 in
  // ConditionStringsFlagAnOffer.
  int levelsToWait = 0;
  ManagerName name = ManagerName::PiggyBank;

  bool CanShowInMainMenu(EventButtonShowType) override { return false; }
  ManagerName GetManagerIdentifierName() const override { return name; }
  float GetEventPriority() override { return priority; }
  bool WillMakeActionAfterMenuRewards() override { return wants; }
  bool SellsInAutoPopup() const override { return sells; }
  int GetConditionalAutoPopRemainingLevelsToShow() override { return levelsToWait; }
  void Answer() {  // the backend has told that there is something to show
    // Comes before the notification, so that a manager which is asked in response already says
    // yes.
    wants = true;
    BackendAnswered();
  }
  // The turn stays open after the letter is written. It ends when the test calls OnAutoUIDismissed
  // or, for a manager with a reward sequence, when the rewards signal comes.
  void EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType type) override {
    *log += letter;
    if (type == AutoPopTriggerType::Conditional) *log += '?';
  }
};

class AutoPopupTest : public GameTest, public Tracked {
 protected:
  AutoPopupTest() {
    // At level 5 Initialize begins a pass by itself. Tests that want a pass only after a level has
    // ended set level 1.
    GlobalSaveData::_level = 5;
    GlobalSaveData::_playerGold = 1000;
    GameStatus::CurrentGameState = GameState::Menu;
    Signals::Get<UIManagerChangeUserInputBlocking>().AddListener(
        this, [this](const std::string&, bool blocks) { isBlocked = blocks; });
  }

  ScriptedManager& Add(float priority) {
    auto& manager = Object::New("manager").Add<ScriptedManager>();
    manager.log = &shown;
    // The letter follows the order of adding, not the priority: the first manager is "a". It is
    // taken before push_back, while the size is still the index of the new manager.
    manager.letter = static_cast<char>('a' + managers.size());
    manager.priority = priority;
    EventSystemController::Register(manager);
    managers.push_back(&manager);
    return manager;
  }

  void DismissAll() {
    // One round more than there are managers, each longer than the delay of about 0.6 seconds
    // before a popup. Three managers get four rounds, so the last popup is dismissed, too, and an
    // unexpected further one would show up in the log.
    for (std::size_t round = 0; round <= managers.size(); ++round) {
      World->Run(0.7f);
      // The test doesn't track whose turn it is, so every manager is told; those without a turn
      // must not disturb the pass.
      for (ScriptedManager* manager : managers) manager->OnAutoUIDismissed();
    }
  }

  // The order matters: the pass waits for the second signal, which says that the rewards of the
  // finished level have played.
  static void EndLevel(bool isWon) {
    Signals::Get<LevelFinished>().Dispatch(isWon);
    Signals::Get<MenuRewardsDataAnimationFinished>().Dispatch();
  }

  std::vector<ScriptedManager*> managers;
  std::string shown;
  bool isBlocked = false;
};

TEST_F(AutoPopupTest, PopupsFollowTheirPrioritiesAndEveryOneCountsTowardsTheCap) {
  // Lower numbers go first. In the first row c (0), e (30) and b (900) use up three turns, so a
  // (1001) and d (1002) get none. The small priorities of the last row are not cut off at three,
  // and all five managers have their turn.
  const std::pair<std::vector<float>, std::string> cases[] = {
      {{1001, 900, 0, 1002, 30}, "ceb"}, {{1003, 1001, 1000, 999}, "dcb"}, {{4, 3, 2, 1, 0}, "edcba"}};
  for (const auto& [priorities, expected] : cases) {
    // Emptying the list first lets the letters start at "a" again, and destroying at once keeps
    // the managers of the last row out of the next pass.
    for (ScriptedManager* manager : std::exchange(managers, {})) manager->GetObject().DestroyNow();
    shown.clear();
    for (const float priority : priorities) Add(priority);
    EventSystemController::Initialize();
    DismissAll();
    EXPECT_EQ(shown, expected);
    EXPECT_FALSE(isBlocked);
  }
}

// In the first pass a sells, so b is passed over and c still comes. When a no longer wants a turn,
// b is the first that sells, and the second pass adds "bc".
TEST_F(AutoPopupTest, OnlyOnePopupOfAPassSells) {
  Add(1).sells = true;
  Add(2).sells = true;
  Add(3);
  EventSystemController::Initialize();
  DismissAll();
  EXPECT_EQ(shown, "ac");
  managers[0]->wants = false;
  EndLevel(true);
  DismissAll();
  EXPECT_EQ(shown, "acbc");
}

TEST_F(AutoPopupTest, InputIsBlockedDuringTheDelayAndAManagerThatStopsWantingIsSkippedAtOnce) {
  Add(1), Add(2), Add(3);
  EventSystemController::Initialize();
  // The first popup opens between 0.55 and 0.65 seconds after the start, and input is blocked
  // exactly until then.
  World->Run(0.55f);
  EXPECT_TRUE(isBlocked && shown.empty());
  World->Run(0.1f);
  EXPECT_TRUE(!isBlocked && shown == "a");

  managers[0]->OnAutoUIDismissed();
  managers[1]->wants = false;
  managers[2]->priority = 0;  // the order was fixed when the pass began
  // The delay between two popups is shorter, between 0.35 and 0.45 seconds. Skipping b must not
  // cost a second delay, or c would still be missing at 0.45.
  World->Run(0.35f);
  EXPECT_EQ(shown, "a");
  World->Run(0.1f);
  EXPECT_EQ(shown, "ac");
}

TEST_F(AutoPopupTest, APassWaitsForRewardsAndStaysParkedUntilTheNextLevelEnd) {
  Add(1).HasAutoUIAnimationMenuRewardSequence = true;
  Add(2), Add(3);
  GlobalSaveData::_level = 1;
  EventSystemController::Initialize();
  // Without a finished level this signal must not begin a pass.
  Signals::Get<MenuRewardsDataAnimationFinished>().Dispatch();
  World->Run(1);
  EXPECT_EQ(shown, "");

  EndLevel(true);
  World->Run(1);
  // The manager a has a reward sequence of its own, so the end of the rewards closes its turn and
  // b follows, without any dismissal.
  Signals::Get<MenuRewardsDataAnimationFinished>().Dispatch();
  World->Run(1);
  EXPECT_EQ(shown, "ab");
  // Parks the pass in the turn of b: c gets no turn, although every manager is dismissed
  // afterwards.
  managers[1]->DisableCurrentAutoUISequence();
  DismissAll();
  EXPECT_EQ(shown, "ab");

  // A win of this difficulty begins no pass. It has to be reset below, since it also stays set for
  // the lost level.
  LevelManager::SetLastWonLevelDifficulty(LevelDifficulty::CI);
  EndLevel(true);
  DismissAll();
  EXPECT_EQ(shown, "ab");
  LevelManager::SetLastWonLevelDifficulty({});
  EndLevel(false);
  DismissAll();
  EXPECT_EQ(shown, "ababc");
}

// The choice to play is made at three moments: before the rewards end, during the delay and in an
// open popup. Each time the rest of the pass is dropped, and the next level end starts again from
// the first manager, hence "a" and then "ab".
TEST_F(AutoPopupTest, OnceThePlayerHasChosenToPlayPopupsWaitForTheNextLevelEnd) {
  const auto play = [] { Signals::Get<ShowLevelStartPopup>().Dispatch(); };
  const auto finishRewards = [] { Signals::Get<MenuRewardsDataAnimationFinished>().Dispatch(); };
  GlobalSaveData::_level = 1;
  Add(1), Add(2);
  EventSystemController::Initialize();

  Signals::Get<LevelFinished>().Dispatch(true);
  play();
  finishRewards();
  DismissAll();
  EXPECT_EQ(shown, "") << "chosen while the rewards of the level played";

  EndLevel(true);
  play();
  DismissAll();
  EXPECT_EQ(shown, "") << "chosen just before a popup";
  // Dropping a pass during its delay must also release the input, or the menu would stay locked.
  EXPECT_FALSE(isBlocked);

  EndLevel(true);
  World->Run(1);
  play();
  DismissAll();
  EXPECT_EQ(shown, "a") << "chosen in a popup that hands its turn back";

  EndLevel(true);
  DismissAll();
  EXPECT_EQ(shown, "aab");
}

TEST_F(AutoPopupTest, AfterTwoPopupsInARowTheOthersWaitForTheNextLevelEnd) {
  EventSystemRemoteConfigs::AutoPopupMaxCountInARow = 2;
  Add(1), Add(2), Add(3);
  GlobalSaveData::_level = 1;
  EventSystemController::Initialize();
  // Popups of the rewards use the same allowance of 2: none leaves room for a and b, one leaves
  // room for a, and two leave no room.
  for (const auto& [popupsOfRewards, expected] : {std::pair{0, "ab"}, {1, "a"}, {2, ""}}) {
    shown.clear();
    Signals::Get<LevelFinished>().Dispatch(true);
    for (int i = 0; i < popupsOfRewards; ++i) Signals::Get<RewardEarnPopupStateChanged>().Dispatch(true);
    Signals::Get<MenuRewardsDataAnimationFinished>().Dispatch();
    DismissAll();
    EXPECT_EQ(shown, expected) << popupsOfRewards;
    EXPECT_FALSE(EventSystemController::TakeRoomForPopup());
  }
  // The end of a level restores the allowance, so exactly two claims succeed.
  Signals::Get<LevelFinished>().Dispatch(true);
  EXPECT_TRUE(EventSystemController::TakeRoomForPopup() && EventSystemController::TakeRoomForPopup());
  EXPECT_FALSE(EventSystemController::HasRoomForPopup());
}

TEST_F(AutoPopupTest, AnEventWhoseFirstAnswerComesLateStillGetsItsTurn) {
  const auto begin = [this](int lateManagers) {
    for (ScriptedManager* manager : std::exchange(managers, {})) manager->GetObject().DestroyNow();
    shown.clear();
    // Priorities fall from 9, so a later letter goes first: with two managers a has 9 and b has 8.
    // None of them wants a turn yet, which lets the first pass end empty.
    for (int i = 0; i < lateManagers; ++i) Add(static_cast<float>(9 - i)).wants = false;
    // Page, popup count and game state are put back because the player's actions at the end of
    // this test change them, and each of them would keep a late popup away.
    Signals::Get<MainMenuSelectedIndexChangedSignal>().Dispatch(MainMenuPages::Home, false);
    Signals::Get<ActivePopupCountChanged>().Dispatch(0);
    GameStatus::CurrentGameState = GameState::Menu;
    EventSystemController::Initialize();
    World->Run(1);
  };
  begin(2);
  managers[0]->Answer();
  World->Run(0.1f);
  managers[1]->Answer();
  DismissAll();
  EXPECT_EQ(shown, "ba") << "in the order of their priorities";
  managers[0]->Answer();
  DismissAll();
  EXPECT_EQ(shown, "ba") << "only the first answer was waited for";

  begin(1);
  Add(20);
  EventSystemController::Initialize();
  // Still within the delay of b, which has priority 20, so the answer of a with 9 can overtake it.
  World->Run(0.2f);
  managers[0]->Answer();
  DismissAll();
  EXPECT_EQ(shown, "ab") << "the better one goes first, though the other was about to open";

  begin(3);
  Add(1);  // has its turn when the others answer
  EventSystemController::Initialize();
  World->Run(1);
  managers[0]->Answer();
  EXPECT_EQ(shown, "d");
  // Now a is the only one that wants a turn, so the next letter shows that its answer was
  // remembered while d was open.
  managers[3]->wants = false;
  DismissAll();
  EXPECT_EQ(shown, "da");
  managers[1]->Answer();
  DismissAll();
  EXPECT_EQ(shown, "da") << "two popups in a row are enough";

  const std::function<void()> playerDoes[] = {
      [] { Signals::Get<MainMenuSelectedIndexChangedSignal>().Dispatch(MainMenuPages::Team, true); },
      [] { Signals::Get<ActivePopupCountChanged>().Dispatch(1); },
      [] { GameStatus::CurrentGameState = GameState::Gameplay; }};
  // A late answer opens nothing once the player has left the home page, has a popup open or is in
  // a level.
  for (const auto& action : playerDoes) {
    begin(1);
    action();
    managers[0]->Answer();
    DismissAll();
    EXPECT_EQ(shown, "");
  }
}

TEST_F(AutoPopupTest, ConditionStringsFlagAnOffer) {
  ScriptedManager& offer = Add(1);
  offer.name = ManagerName::ChainRewardsEventType2;
  // A plain "1" flags the offer after a loss but not after a win. With "1_7" the loss no longer
  // decides: 900 gold is too much and 899 is flagged, blanks included. One fulfilled entry of a
  // list is enough, as "1_6,7" shows after a win with 10 gold. An unknown entry flags nothing.
  const struct {
    const char* text;
    bool isWon;
    int gold, levelsToWait;
    bool isFlagged;
  } cases[] = {{"0", false, 0, 0, false},   {"1", false, 900, 0, true},    {"1", true, 900, 0, false},
               {"1", false, 900, 1, false}, {"1_7", false, 900, 0, false}, {" 1 _ 7", false, 899, 0, true},
               {"9", false, 0, 0, false},   {"1_9", false, 900, 0, true},  {"1_x", false, 0, 0, false},
               {"1_6,7", true, 10, 0, true}};
  GlobalSaveData::_level = 1;
  for (const auto& row : cases) {
    SCOPED_TRACE(row.text);
    EventSystemRemoteConfigs::ChainRewardsAutoPopConditions = row.text;
    GlobalSaveData::_playerGold = row.gold;
    offer.levelsToWait = row.levelsToWait;
    shown.clear();
    EventSystemController::Initialize();
    EndLevel(row.isWon);
    DismissAll();
    // The flag doesn't add a turn; it changes the type of the turn that the manager has anyway.
    EXPECT_EQ(shown, row.isFlagged ? "a?" : "a");
    // Loading a level must clear the flag, or the offer would still count as conditional at the
    // next level end.
    Signals::Get<LevelLoaded>().Dispatch();
    EXPECT_FALSE(EventSystemController::ChainRewardsConditions().CanPlayConditionalPop);
  }
}

class EventSettingsTest : public GameTest {};

// A text that can be read but doesn't name the manager gives 2000, which places it last. A text
// that cannot be parsed at all gives 100 instead.
TEST_F(EventSettingsTest, UnusablePrioritiesFallBack) {
  for (const auto& [text, priority] :
       {std::pair{R"({"PiggyBank":7})", 7}, {"{}", 2000}, {"null", 2000}, {"{oops", 100}}) {
    EventSystemRemoteConfigs::ManagerPriorities = text;
    EventSystemRemoteConfigs::InitializePriorities();
    EXPECT_EQ(EventSystemRemoteConfigs::GetManagerPriority(ManagerName::PiggyBank), priority) << text;
  }
}

// Reads the settings that ship with the game and looks for the fallback of 2000. A new name in the
// enum therefore needs its own priority there, and no entry may use 2000 itself.
TEST_F(EventSettingsTest, EveryManagerHasItsTurnAmongTheAutomaticPopups) {
  const auto shipped = LocalRemoteConfigPlatform::ReadFile(Engine::AssetRoot() / "Constants" / "RemoteConfig.json");
  EventSystemRemoteConfigs::ManagerPriorities = shipped.at("ManagerPriorities");
  EventSystemRemoteConfigs::InitializePriorities();
  const Engine::EnumWordList names = Engine::EnumNames<ManagerName>();
  for (std::size_t i = 0; i < names.Count; ++i)
    EXPECT_NE(EventSystemRemoteConfigs::GetManagerPriority(static_cast<ManagerName>(names.First[i].Value)), 2000)
        << names.First[i].Word << " is missing in ManagerPriorities of RemoteConfig.json, so its popups come last";
}

TEST_F(EventSettingsTest, ARunOfEventDaysEndsOnItsLastDay) {
  const auto march = [](int day) { return DateTime(std::chrono::sys_days(2026y / 3 / day)); };  // the 2nd is a Monday
  // On Friday the 6th "5,6,7" runs to Sunday the 8th, while on Thursday there is no run. Both 0
  // and 7 mean Sunday, so "1, 0,6" joins Saturday the 7th to Monday the 9th. With all seven days
  // the run stops on Sunday instead of going on forever. An unreadable entry is left out.
  const struct {
    const char* days;
    int today, lastDay;
  } cases[] = {{"5,6,7", 6, 8}, {"5,6,7", 8, 8},          {"5,6,7", 5, 0},         {"1, 0,6", 7, 9},
               {"7", 8, 8},     {"1,2,3,4,5,6,7", 2, 8},  {"7,6,5,4,3,2,1", 8, 8}, {"1,x,2", 2, 3},
               {"", 2, 0},      {"1,1,1,1,1,1,1,1", 2, 0}};
  for (const auto& row : cases) {
    const auto finish = EventUtils::GetEventFinishDate(march(row.today) + 13h, EventUtils::ParseDays(row.days));
    // The end is the last millisecond of the day: for the 8th it is midnight of the 9th less 1 ms.
    EXPECT_EQ(finish, row.lastDay ? std::optional(march(row.lastDay + 1) - 1ms) : std::nullopt) << row.days;
  }
}

// 23:59 is the latest time accepted. 24:00 and 7:60 are each one step too far, and the default of
// 08:00 takes over, which is 480 minutes.
TEST(EventTimesTest, ATimeThatNoClockShowsGivesWayToTheDefault) {
  for (const auto& [text, minutes] : {std::pair{"23:59", 23h + 59min},
                                      {"0:05", 5min},
                                      {"25:70", 480min},
                                      {"24:00", 480min},
                                      {"7:60", 480min},
                                      {"-1:00", 480min}})
    EXPECT_EQ(EventUtils::ParseHoursAndMinutes(text, "08:00"), minutes) << text;
}

// Makes the join and score calls public and records what would go to the backend. Fetched scores
// are answered at once from "counted", while pushes stay open until the test calls Answer.
class PolledEvent : public OnlineBaseEventManager<PolledEvent> {
 public:
  using OnlineBaseEventManager::Join;
  using OnlineBaseEventManager::OnJoinStateReceived;
  using OnlineBaseEventManager::RequestSendScoreToBackend;
  std::vector<int> sent;
  Action<bool> answer;
  int fetches = 0;

  KnotwellEventType EventType() const override { return KnotwellEventType::BadgeRaceEvent; }
  int UnlockLevel() const override { return 1; }
  bool CanShowInMainMenu(EventButtonShowType) override { return false; }
  ManagerName GetManagerIdentifierName() const override { return ManagerName::BadgeRaceEvent; }
  bool CanPlayEarnAnimationAfterLevelFinished() override { return false; }
  void OnLoadingCompleted() override {}
  void OnLevelFinished(bool) override {}
  void GameIsClosedOrCrashedOnGameplay() override {}
  float QueryToBackendIntervalSeconds() const override { return 5; }
  void FetchDataFromBackend() override { ++fetches; }
  void SendScoreToBackend(int amount, const Action<bool>& onComplete) override {
    sent.push_back(amount);
    answer = onComplete;
  }
  void FetchScore(const Action<std::optional<int>>& onFetched) override { onFetched(counted); }
  // The callback is taken out before it is called, because the call may send the next push, which
  // stores its own callback here. Clearing it afterwards would lose that one.
  void Answer(bool isSuccess) { std::exchange(answer, {})(isSuccess); }
  int counted = 0;  // by the backend
};

class OnlineEventTest : public GameTest {
 protected:
  static constexpr auto Race = KnotwellEventType::BadgeRaceEvent;
  PolledEvent& event = Object::New("event").Add<PolledEvent>();
};

TEST_F(OnlineEventTest, PollsAfterThreeSecondsAndThenAtItsIntervalWithoutHavingJoined) {
  // The steps add up to 2.9, 3.2, 7.8 and 8.3 seconds, which places the polls at about 3 and 8.
  for (const auto& [seconds, fetches] : {std::pair{2.9f, 0}, {0.3f, 1}, {4.6f, 1}, {0.5f, 2}}) {
    World->Run(seconds);
    EXPECT_EQ(event.fetches, fetches);
  }
  event.RequestSendScoreToBackend(Race, 5);
  EXPECT_TRUE(event.sent.empty());
}

TEST_F(OnlineEventTest, EveryPointIsSentOnceAndOnePushRunsAtATime) {
  event.OnJoinStateReceived(Race, true);
  // The 10 goes out at once. The 2 and the 3 wait for its answer and then leave together as 5.
  for (const int amount : {10, 2, 3}) event.RequestSendScoreToBackend(Race, amount);
  EXPECT_EQ(event.sent, std::vector{10});
  event.Answer(true);
  event.Answer(false);
  EXPECT_EQ(EventSystemSaveData::GetEarnedEventScore(Race), 5);

  // Nothing new is earned, but the request sends the 5 again whose push has failed.
  event.RequestSendScoreToBackend(Race, 0);
  event.OnJoinStateReceived(Race, false);
  event.Answer(true);
  EXPECT_EQ(EventSystemSaveData::GetEarnedEventScore(Race), 0);

  event.OnJoinStateReceived(Race, true);
  event.RequestSendScoreToBackend(Race, 0);
  // With nothing owed a plain request for 0 sends nothing; the last argument sends the 0 all the
  // same.
  event.RequestSendScoreToBackend(Race, 0, {}, true, true);
  EXPECT_EQ(event.sent, (std::vector{10, 5, 5, 0}));
}

TEST_F(OnlineEventTest, AfterALostAnswerTheCountedScoreDecidesWhatIsSentAgain) {
  event.OnJoinStateReceived(Race, true);
  event.RequestSendScoreToBackend(Race, 10);
  event.Answer(false);
  event.RequestSendScoreToBackend(Race, 2);  // the first ones are still missing
  EXPECT_EQ(event.sent, (std::vector{10, 12}));
  event.Answer(false);
  // The backend has counted the 12 although the answer was a failure, so only the new 3 may
  // follow. With 0 counted, as before, the 10 was still owed and went out together with the 2.
  event.counted = 12;
  event.RequestSendScoreToBackend(Race, 3);
  event.Answer(true);
  EXPECT_EQ(event.sent, (std::vector{10, 12, 3}));
  EXPECT_EQ(EventSystemSaveData::GetEarnedEventScore(Race), 0);
}

TEST_F(OnlineEventTest, APushThatOutlivesItsEventTakesNothingFromTheNextOne) {
  event.OnJoinStateReceived(Race, true);
  event.RequestSendScoreToBackend(Race, 10);
  event.RequestSendScoreToBackend(Race, 50, {}, false);  // a whole score that waits
  event.OnJoinStateReceived(Race, false);
  event.OnJoinStateReceived(Race, true);
  event.RequestSendScoreToBackend(Race, 4);
  // This answer belongs to the 10 of the event that was left. The next one belongs to the 4, which
  // stays owed because its push fails; the waiting 50 is dropped with the old event.
  event.Answer(true);
  event.Answer(false);
  EXPECT_EQ(event.sent, (std::vector{10, 4}));
  EXPECT_EQ(EventSystemSaveData::GetEarnedEventScore(Race), 4);
}

// Some joins are rewarded, and a game that has forgotten that it asked would not pay.
TEST_F(OnlineEventTest, AJoinThatCannotBeSavedIsNotSent) {
  SaveManager::Start();
  int sent = 0, refusals = 0;
  const Engine::Tracked owner;
  const auto join = [&] {
    // The first argument would send the join and only counts here; the last one hears whether the
    // player has joined.
    event.Join([&](const Action<bool>&) { ++sent; }, {}, {&owner, [&](bool isJoined) { refusals += !isJoined; }});
    World->Run(1);
  };
  {
    const FullDisk disk(1);
    join();
    EXPECT_EQ(sent, 0);
    EXPECT_EQ(refusals, 1);
    EXPECT_FALSE(EventSystemSaveData::IsJoinRequested(Race));
  }
  // The disk has room again after the block, so the saves can succeed before the second attempt.
  World->Run(1);
  SaveManager::SaveAll();
  join();
  EXPECT_EQ(sent, 1);
  EXPECT_TRUE(EventSystemSaveData::IsJoinRequested(Race));
  TakeErrors();
}

}  // namespace
