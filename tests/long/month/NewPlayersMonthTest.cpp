// A new player's first thirty days with the shipped configuration. docs/debugging.md lists the variables that vary it.
#include <iostream>

#include "board/level/LevelManager.h"
#include "engine/base/Random.h"
#include "engine/data/Bytes.h"
#include "engine/data/DateText.h"
#include "engine/data/Json.h"
#include "engine/device/Application.h"
#include "engine/draw/Window.h"
#include "engine/frame/FrameMeter.h"
#include "engine/frame/SteppedClock.h"
#include "engine/input/Seen.h"
#include "engine/objects/Routines.h"
#include "events/races/WinstreakEventManager.h"
#include "events/rush/RushEventManager.h"
#include "events/rush/RushEventSaveData.h"
#include "long/month/DrawnFrames.h"
#include "long/month/RegularPlayer.h"
#include "meta/rewards/PlayerHealthManager.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "meta/scenes/MetaSceneManager.h"
#include "meta/scenes/MetaSceneSaveData.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/save/SaveStores.h"
#include "server/core/Calendar.h"
#include "server/core/Data.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "social/leaderboards/LeaderboardSaveData.h"
#include "social/teams/TeamManager.h"
#include "store/piggy_bank/PiggyBankManager.h"
#include "store/retention/DailyRewardManager.h"
#include "support/LiveServer.h"
#include "support/RecordedAnalytics.h"
#include "support/ScreenAudit.h"
#include "support/ShowsScreen.h"
#include "ui/framework/ScreenCatalog.h"

namespace {

using namespace std::chrono_literals;

// A variable that is set to nothing still counts as set; the usual value stands in only for an
// absent one.
std::string MonthSetting(const char* name, const char* usual = "") {
  const char* value = std::getenv(name);
  return value ? value : usual;
}

// The value of every saved field in memory, by "Class.field".
std::map<std::string, std::string> SavedFields() {
  // The values are kept as text, so that fields of different types can be compared in one way and
  // read in a failure message.
  std::map<std::string, std::string> fields;
  for (const SaveClassRecord& record : SaveClasses::All())
    for (const Engine::RecordMember& field : record.Fields().Members)
      fields[Format("{}.{}", record.Name, field.Name)] = ToText(Engine::WriteValue(*field.Type, field.In()));
  return fields;
}

// The boards and races as last fetched are long, and the next start fetches them again. The play time grows in each
// frame.
bool MayBeLostInCrash(const std::string& field) {
  // An entry without a dot also matches longer field names, as LastWorldRank does
  // _playerLastWorldRank. The dot in .D0PlayTime demands the whole field name.
  static constexpr const char* Endings[] = {"LeaderboardPlayers", "LeaderboardTeams",       "LastWorldRank",
                                            "LastLocalRank",      "SaveData.LastEventInfo", ".D0PlayTime"};
  return std::ranges::any_of(Endings, [&](const char* ending) { return field.ends_with(ending); });
}

// CanFinish reads an event's data into this type, which holds nothing but the schedule.
struct ScheduledEvent {
  Server::Schedule schedule;
  BOOST_DESCRIBE_CLASS(ScheduledEvent, (), (schedule), (), ())
};

// Plays day by day: the player comes back in the morning and in the evening, plays levels, runs
// the errands that are due and ends the day with checks. CountEvent tallies analytics by name in
// _eventCounts, and both the player's decisions and the final expectations read that tally. The
// tally and the errands belong to the test rather than to the world, so they outlast each restart
// of the game.
class NewPlayersMonthTest : public RegularPlayer {
 protected:
  // LastLevel hides the constant of the same name in RegularPlayer, which PlayInTheLeague
  // therefore names in full.
  static constexpr int Days = 30, HolidayDays = 7, LastLevel = 150;

  void SetUp() override {
    const auto seed = std::stoull(MonthSetting("KNOTWELL_MONTH_SEED", "1"));
    // One seed feeds all three generators, so the same number repeats the same random choices.
    Engine::Random().Seed(seed);
    Engine::VisualRandom().Seed(seed);
    Engine::SeedUuids(seed);
    _firstMorning = Engine::ParseDateTime(MonthSetting("KNOTWELL_MONTH_START", "2026-03-02T10:00:00")).value();
    // Needs _firstMorning, from which CanFinish counts the days of an event's runs.
    PlanHoliday();
    Time::UseSteppedClock(_firstMorning, std::chrono::hours(std::stoi(MonthSetting("KNOTWELL_MONTH_ZONE", "0"))));
    // A window is made only if both numbers can be read, as in 540x960. Otherwise _window stays
    // empty, and DrawnFrames collects the drawing without showing it.
    if (Vec2Int size; std::sscanf(MonthSetting("KNOTWELL_MONTH_WINDOW").c_str(), "%dx%d", &size.x, &size.y) == 2)
      _window.emplace("Knotwell", size);
    Close();
    // Static variables live as long as the process, so a test could otherwise begin with what an
    // earlier one left in them.
    SaveClasses::ResetStaticVariables();
    _analytics.emplace();
    // The test keeps its own tally, because EndDay clears _analytics.
    _analytics->OnEvent.Add(this, &NewPlayersMonthTest::CountEvent);
  }

  void Connect() override {
    _server.reset();
    _server.emplace(*World);
  }

  void PlayMonth() {
    PlayDaysFrom(1);
    std::cout << _meter.Report();
    for (const Worst* wait : {&LongestWait, &LongestWaitInLevel})
      std::cout << Format("The longest wait {} a level: {} s at {}\n", wait == &LongestWait ? "outside" : "in",
                          std::round(wait->Amount * 10) / 10, wait->Where);
    // Level() is the next level to play, so it must have passed 150 for that level to be won.
    EXPECT_GT(GlobalSaveData::Level(), LastLevel);
    // PlayDay removes an errand once it has succeeded, so those still here have failed on each
    // evening they were tried.
    for (const Errand& errand : _errands) ADD_FAILURE() << "the player could never " << errand.Name;
  }

  // Begins after the last level, and wins without playing.
  void PlayInTheLeague(int days, int levelsPerDay) {
    CreateSave({.Level = RegularPlayer::LastLevel, .Gold = 2000, .Stars = 900});
    _analytics->Clear();
    for (_day = 1; _day <= days && !HasFatalFailure(); ++_day) {
      SCOPED_TRACE(Format("day {}", _day));
      ComeBack(_firstMorning + std::chrono::days(_day), static_cast<Leaving>(_day % 3));
      if (!TeamManager::MyPlayerTeamData()) JoinTeam();
      while (!MetaSceneManager::Instance()->AreaAllScenesCompleted()) BuyTasks();
      // The first ten of a season get a prize, and rivals play at night too.
      for (int level = 0; level < levelsPerDay || (level < 25 && EndlessLeagueManager::GetMyRank() > 3); ++level)
        PlayLevel({.RefillsLives = true, .WinsAtOnce = true});
      EndDay();
    }
  }

  // Asks for level 95 (150 - 55) and plays days 21 to 30 again. The dates must move on as well,
  // because the clock has already passed the old mornings and ComeBack cannot go back: the new day
  // 21 falls where day 35 would have been. Two whole weeks keep the weekdays the same.
  void RepeatLastTenDays() {
    Do(Format("debug level {}", LastLevel - 55));
    _firstMorning += std::chrono::days(14);
    PlayDaysFrom(Days - 9);
  }

  // How often analytics has reported something, such as "diff sink gold out_of_move".
  int Count(const std::string& event) { return _eventCounts[event]; }
  // Counts the different events rather than the reports: gold received twice gives 1, gold and a
  // booster give 2.
  int CountLeaguePrizes() const {
    return static_cast<int>(std::ranges::count_if(_eventCounts, [](const auto& event) {
      return event.first.starts_with("diff source") && event.first.ends_with("endless_league");
    }));
  }
  // Expects instead of asserting, so that one run names everything that is missing.
  void ExpectAtLeast(std::initializer_list<std::pair<const char*, int>> counts) {
    for (const auto& [event, least] : counts) EXPECT_GE(Count(event), least) << event;
  }

  // When false, ComeBack uses the background instead of closing the game, and the errand to be
  // killed in a level counts as done.
  bool ClosesTheGame = true;
  int Quits = 0, Kills = 0;

 private:
  // The values are also made from _day % 3, so their order decides which day leaves in which way.
  enum class Leaving { Quit, Kill, Background };

  // Something that a player does now and then. From its day on it is tried every evening until it has succeeded.
  struct Errand {
    // The first day on which it is tried. The list is not sorted by it; errands due on the same
    // evening run in the order of the list.
    int Day;
    const char* Name;
    std::function<bool()> Run;
  };

  // The player leaves the game for a week, which is long enough for the welcome-back gift. Some events come only every
  // second week, and the player must not miss the only run that he could finish.
  void PlanHoliday() {
    // Tries day 12, then 11 and 13, 10 and 14, and so on out to 1 and 23, and keeps the first that
    // lets the player finish both events.
    constexpr int usual = 12;
    for (int shift = 0; shift < usual; ++shift)
      for (const int first : {usual - shift, usual + shift}) {
        // CanFinish reads _firstHoliday, so the candidate has to be stored before it is tested.
        _firstHoliday = first;
        if (CanFinish("team_battle") && CanFinish("streak_voyage")) return;
      }
  }
  // With day 12 as the first, the player is away on days 12 to 18 and back on day 19.
  bool IsHoliday(int day) const { return day >= _firstHoliday && day < _firstHoliday + HolidayDays; }

  // Whether the player is there during a whole run of an event, once everything is unlocked.
  bool CanFinish(const char* event) const {
    constexpr int unlockDay = 8;
    const Server::Schedule schedule = Server::ReadData<ScheduledEvent>(event).schedule;
    // Gives the first day whose morning is not before the time. With a first morning at 10:00,
    // 10:00 on that date gives day 1 and 12:00 gives day 2.
    const auto firstDayFrom = [this](Engine::DateTime time) {
      return static_cast<int>(std::chrono::ceil<std::chrono::days>(time - _firstMorning).count()) + 1;
    };
    // The loop has no condition of its own: it goes from run to run until one fits or one ends
    // after day 30.
    for (Server::EventRun run = Server::RunAt(schedule, _firstMorning);; run = Server::RunAt(schedule, run.Next)) {
      // The end is exclusive. A run with end 12 is over when the morning of day 12 comes, so it
      // still fits before a holiday that begins then.
      const int first = firstDayFrom(run.Start), end = firstDayFrom(run.End);
      if (end > Days) return false;
      // The run must lie wholly before or wholly after the holiday, and begin when the events are
      // unlocked.
      if (first >= unlockDay && (end <= _firstHoliday || first >= _firstHoliday + HolidayDays)) return true;
    }
  }

  void PlayDaysFrom(int first) {
    // A failed ASSERT leaves only the function it stands in, so the loop has to ask for it, or the
    // remaining days would be played on a broken game.
    for (_day = first; _day <= Days && !HasFatalFailure(); ++_day) {
      SCOPED_TRACE(Format("day {}", _day));
      // Skipped days have no step of their own; the next ComeBack covers the whole absence at
      // once.
      if (!IsHoliday(_day)) PlayDay();
    }
  }

  void PlayDay() {
    int daysLeft = 0;
    // Counts today and the later days on which the player is there.
    for (int day = _day; day <= Days; ++day) daysLeft += !IsHoliday(day);
    const int first = GlobalSaveData::Level();
    // Shares out the remaining levels anew each day, so that a slow day is made up later: at level
    // 60 with 10 days left, (151 - 60) / 10 gives 9. The minimum of 2 leaves one level for the
    // morning and one for the evening when the player is ahead.
    const int levels = _day == 1 ? 13 : std::max(2, (LastLevel + 1 - first) / daysLeft);
    const Engine::DateTime morning = _firstMorning + std::chrono::days(_day - 1);

    // The ways to leave take turns: day 3 begins after a quit, day 4 after a kill and day 5 from
    // the background.
    ComeBack(morning, static_cast<Leaving>(_day % 3));
    PlayUpTo(first + levels / 2, IsInStreakVoyage());
    if (Count("event rush_event claimed") == 0) RaceForFirstPlace();
    // Seven wins in a row take a long morning, and continues rather than a lost level.
    if (_day >= 19 && Count("event seven_streak_event claimed") == 0) PlayUpTo(GlobalSaveData::Level() + 7, true);

    ComeBack(morning + 8h, _day % 2 ? Leaving::Background : Leaving::Kill);
    // The target is counted from the morning's level, so levels won in the races above count
    // towards it. If it is already reached, nothing is played.
    PlayUpTo(first + levels, IsInStreakVoyage());
    // The predicate does the work: it runs the errands that are due, in order, and those that
    // return true are dropped. The others stay for the next evening.
    std::erase_if(_errands, [this](const Errand& errand) { return _day >= errand.Day && errand.Run(); });

    EndDay();
  }

  void EndDay() {
    EXPECT_TRUE(_analytics->EconomyAddsUp());
    EXPECT_TRUE(ServerHasTheSameBalances());
    // The recorder begins each day afresh, while _eventCounts keeps the sums of the whole run.
    _analytics->Clear();
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
    std::cout << Format("Day {}: level {}, {} gold, {} MB resident", _day, GlobalSaveData::Level(),
                        GlobalSaveData::PlayerGold(), std::lround(Engine::ResidentMegabytes()));
    // Taking the traces saves the game, which would hide what a kill loses.
    if (!ClosesTheGame && (_day == 1 || _day % 10 == 0)) {
      const Traces traces = Traces::Of(*World);
      std::cout << Format(", {} kB allocated, {} objects, {} listeners", traces.Bytes / 1000, traces.Objects,
                          traces.Listeners);
    }
    // Flushes the line, so that progress can be followed during a long run.
    std::cout << std::endl;
  }

  void Start() {
    if (_window) _window->Measure();
    ASSERT_TRUE(Launch());
    // A restart brings a new loop, so the drawing and the handler below are attached again each
    // time.
    _drawing.Attach(*World, _window ? &*_window : nullptr);
    // Other threads must deliver their results in the same frame in every run.
    World->In(Engine::Phase::Destroy).Add(this, [this] {
      Engine::FinishPoolWork();
      World->Get<SaveStores>().WaitForSaves();
    });
    _hasStarted = true;
  }

  // Ends the game, and compares what it had in memory with what is loaded from the disk.
  void End(Leaving leaving) {
    // A quit has to pass through the game's own popup. A kill goes straight on to Close, so
    // progress must have been saved before it.
    if (leaving == Leaving::Quit) {
      PressBack();
      ASSERT_TRUE(WaitAndTap("GameQuitPopup/confirm"));
      ASSERT_TRUE(Engine::Application::Current().HasQuit());
    }
    // ComeBack does not pass Background on to this method, so what is not a quit is a kill.
    ++(leaving == Leaving::Quit ? Quits : Kills);
    const bool wasInLevel = IsInLevel();
    // The snapshot has to be taken before Close and before the files are loaded over the same
    // fields.
    const std::map<std::string, std::string> before = SavedFields();
    Close();
    // Starts the saves alone and not the whole game, which could change the fields before they are
    // compared.
    SaveManager::Start();
    for (const auto& [field, value] : SavedFields()) {
      if (wasInLevel && field.starts_with("TutorialSaveData.")) continue;  // its counts are saved when a level ends
      if (!MayBeLostInCrash(field))
        EXPECT_EQ(value, before.at(field)) << field << " was lost when the game was closed or killed";
    }
    Close();
  }

  void ComeBack(Engine::DateTime time, Leaving leaving) {
    // A function rather than a value, because End takes time of its own and the absence must be
    // reckoned after it. If the wanted time has passed, the player is away for 60 seconds.
    const auto absence = [time] { return std::max(std::chrono::duration<double>(time - Time::Utc()).count(), 60.0); };
    // The first call has no game to leave, so it ignores both arguments.
    if (!_hasStarted) {
      Start();
    } else if (leaving == Leaving::Background || !ClosesTheGame) {
      Do(Format("away {}", std::lround(absence())));
    } else {
      const auto progress = [] {
        return std::tuple(GlobalSaveData::Level(), GlobalSaveData::PlayerStar(), MetaSceneSaveData::CompletedTaskIds());
      };
      const auto progressBefore = progress();
      End(leaving);
      Engine::SkipSteppedClock(absence());
      Start();
      // End has compared the files; this looks again after the full start, which could still have
      // replaced the progress.
      EXPECT_EQ(progress(), progressBefore);
    }
    ReturnHome();
    if (!DailyRewardSaveData::IsDailyRewardClaimed) Visit({"tab0", "claimGift"});
    // The results are ignored, because an event may not be running or unlocked on a given day.
    for (const char* button :
         {"RushButton", "SevenStreakButton", "hunt", "LevelRaceButton", "StreakVoyageButton", "BadgeRaceButton",
          "TeamBattleButton", "TeamProgressiveButton", "JourneyPassEventButton"})
      Visit({button});
  }

  // Plays until this level is the next one. After each lost try the player uses more help.
  void PlayUpTo(int nextLevel, bool isDetermined, int sight = PracticedSight) {
    for (int losses = 0; GlobalSaveData::Level() < nextLevel;) {
      // A determined player begins as if three tries were lost: effort 3 means boosters, two super
      // powers and 3 * 3 = 9 continues. Others begin at 0, with boosters on every seventh level
      // only.
      const int level = GlobalSaveData::Level(), effort = isDetermined ? losses + 3 : losses;
      PlayLevel({.Sight = sight,
                 .UsesBoosters = effort > 0 || level % 7 == 0,
                 .SuperPowers = std::min(effort, 2),
                 .Continues = effort * effort,
                 .RefillsLives = true});
      // If the level has not moved on, the try was lost. A win starts the count again.
      losses = GlobalSaveData::Level() == level ? losses + 1 : 0;
      // Throws, because a mere failure would leave the loop trying the same level without end.
      if (losses == 10) throw std::runtime_error(Format("level {} cannot be won{}", level, LastActions()));
      if (level % 3 == 0) BuyTasks();
    }
  }

  // The first of a group with four wins in a row gets the reward, and the player wants it once.
  bool IsInStreakVoyage() {
    return Count("event winstreak_event claimed") == 0 &&
           WinstreakEventManager::Instance()->UserStatus() == WinstreakEventManager::Status::joined;
  }

  // The rush event counts the pieces that colour blasters clear, and these take long links.
  void RaceForFirstPlace() {
    // Asked again before each level, since the race can end or be led in the meantime. The limit
    // of 25 levels keeps a race that cannot be won from going on for ever.
    const auto isBehind = [] { return RushEventManager::IsRushEventActive() && RushRace().GetMyPlayerRank() > 1; };
    for (int levels = 0; levels < 25 && isBehind(); ++levels) PlayUpTo(GlobalSaveData::Level() + 1, true, ExpertSight);
  }

  bool CanLoseLife() {
    // Waits until a short span of unlimited lives is over. Evenings begin eight hours after the
    // morning, so a wait of up to seven hours still ends well before the next one. With a longer
    // span the caller fails and tries again on another evening.
    if (const double seconds = PlayerHealthManager::UnlimitedRemainingTime(); seconds > 0 && seconds < 7 * 3600) {
      // One second more than the rounded span, so that it is surely over.
      Do(Format("away {}", std::ceil(seconds) + 1));
      ReturnHome();
    }
    return PlayerHealthManager::UnlimitedRemainingTime() == 0 && PlayerHealthSaveData::PlayerHealth() > 0 &&
           !LevelManager::Instance()->CurrentLevel()->IsBonus() &&
           !LevelManager::Instance()->CurrentLevel()->IsConnectItems();
  }

  bool PlayCarelesslyFor(const std::string& event, Attempt attempt) {
    attempt.Sight = CarelessSight;
    attempt.RefillsLives = true;
    // If ordinary play has already brought the event about, no level is played and the errand is
    // done.
    if (Count(event) == 0) PlayLevel(attempt);
    return Count(event) > 0;
  }

  bool LeaveLevel(bool isKilled) {
    if (!CanLoseLife()) return false;
    const int level = GlobalSaveData::Level();
    const char* lostLife = isKilled ? "diff sink health game_close" : "diff sink health level_end";
    // Events of earlier days are in the tally too, so the check below compares with the count from
    // before the level.
    const int lostBefore = Count(lostLife);
    // For a kill the attempt must not quit by itself, because ComeBack has to find the level still
    // open.
    BeginLevel({.Sight = CarelessSight, .QuitsAfterMoves = isKilled ? -1 : 2});
    // Waits for the player's turn, so that the second move has been played out before the level is
    // left.
    PlayUntil([&] { return MovesMade == 2 && IsPlayersTurn(); });
    // The present time as the goal gives the shortest absence, 60 seconds.
    isKilled ? ComeBack(Time::Utc(), Leaving::Kill) : ReturnHome();
    EXPECT_EQ(GlobalSaveData::Level(), level);
    // Demands exactly one more, so a life that is kept and a life that is taken twice both show.
    EXPECT_EQ(Count(lostLife), lostBefore + 1);
    return true;
  }

  // The player is refused once, and then buys new lives.
  bool LoseAllLives() {
    for (int tries = 0; PlayerHealthSaveData::PlayerHealth() > 0; ++tries) {
      // Gives up for this evening after ten tries, or as soon as a level would not cost a life.
      if (tries == 10 || !CanLoseLife()) return false;
      // From the third try on, the player quits after one move, which loses a life faster than
      // playing on.
      PlayLevel({.Sight = CarelessSight, .QuitsAfterMoves = tries < 2 ? -1 : 1});
    }
    // With unlimited lives the player would not be refused, and the check below would mean
    // nothing.
    if (PlayerHealthManager::UnlimitedRemainingTime() > 0) return false;
    const int lives = Count("diff source health offline_action");
    // Lives are not to be refilled in this attempt, so the level must not begin.
    PlayLevel({});
    if (Count("diff source health offline_action") > lives) return false;  // one came back just then
    EXPECT_EQ(MovesMade, 0) << "a level was played without a life";
    PlayLevel({.Continues = 2, .RefillsLives = true});
    return Count("diff source health no_more_life") > 0;
  }

  bool BuyPiggyBank() {
    // As long as the bank cannot be claimed, the player watches an ad and returns false, so the
    // errand comes again the next evening.
    if (PiggyBankManager::Instance()->IsClaimable()) return Visit({"PiggyBankButton", "PiggyBankPopup/buy"});
    Visit({"PiggyBankButton", "watchAd"});
    return false;
  }

  bool WatchAd() {
    const std::int64_t before = PiggyBankManager::Instance()->CurrentPiggyBankAmount();
    // The taps alone prove little; the amount must have grown.
    return Visit({"PiggyBankButton", "watchAd"}) && PiggyBankManager::Instance()->CurrentPiggyBankAmount() > before;
  }

  bool JoinTeam() {
    // The result of Visit is ignored, because a step such as the username popup need not appear
    // each time. The team data decides.
    Visit({"tab3", "join/button", "TeamRow/look", "buttons/join/button", "UsernamePopup/confirm"});
    return TeamManager::MyPlayerTeamData() != nullptr;
  }
  bool LeaveTeam() {
    // The button to leave has two forms, and either will do.
    if (!WaitAndTap("tab3") || !WaitAndTap("header/info") || !TapAny({"leave/button", "closedLeave/button"}))
      return false;
    Visit({"ConfirmationPopup/yes"});
    return TeamManager::MyPlayerTeamData() == nullptr;
  }

  // Joins the event's name and those of the listed members that are texts, with spaces between:
  // diff, sink, gold and out_of_move become "diff sink gold out_of_move". The order of the list is
  // part of the key, so a change to it would break the strings that the tests and errands look
  // for.
  void CountEvent(const Engine::JsonValue& envelope) {
    std::string event = *envelope["event_name"].AsText();
    for (const char* member :
         {"diff_type", "item_id", "reason", "event_type", "mission_status", "product_id", "result_status"})
      if (const Engine::JsonValue& value = envelope["event_data"][member]; value.AsText())
        event += " " + *value.AsText();
    ++_eventCounts[event];
  }

  std::vector<Errand> _errands = {
      {1, "change an option",
       [this] {
         // The second tap sets the music back to what it was.
         return Visit({"MenuPanel/options", "switches/music", "switches/music"});
       }},
      {1, "cancel a purchase",
       [this] {
         // The purchase is broken off, so the offer remains for the errand of day 2.
         return Visit({"tab0", "bundle_one_time_offer/buy", "cancelPurchase"});
       }},
      {2, "buy a bundle",
       [this] {
         return Visit({"tab0", "bundle_one_time_offer/buy"});
       }},
      {2, "replay a scene from the diary",
       [this] {
         return Visit({"tab4", "completed/view"});
       }},
      {3, "see the team and leaderboard pages",
       [this] {
         const bool hasSeen = Visit({"tab3", "tab1"});
         // Kept for the errand of day 28, which compares the later rank with it.
         _firstRank = LeaderboardSaveData::_playerLastWorldRank;
         return hasSeen;
       }},
      {28, "climb the leaderboard",
       [this] {
         Visit({"tab1"});
         // A smaller number is a better place.
         return LeaderboardSaveData::_playerLastWorldRank < _firstRank;
       }},
      {3, "buy gold",
       [this] {
         if (!WaitAndTap("MenuPanel/gold")) return false;
         // Scrolls by 700 units before the offer is tapped.
         Do("drag 540 1500 540 800");
         return Visit({"coin_offer_1/buy"});
       }},
      {4, "continue a level", [this] { return PlayCarelesslyFor("diff sink gold out_of_move", {.Continues = 3}); }},
      {4, "quit a level", [this] { return LeaveLevel(false); }},
      {5, "be killed in a level", [this] { return !ClosesTheGame || LeaveLevel(true); }},
      {6, "lose all lives", [this] { return LoseAllLives(); }},
      {7, "buy a rescue", [this] { return PlayCarelesslyFor("diff source gold rescue_banner", {.BuysRescue = true}); }},
      {8, "buy an offer",
       [this] {
         return Visit({"LimitedOfferButton", "LimitedTimeOffersEventPopup/buy"});
       }},
      {8, "watch an ad", [this] { return WatchAd(); }},
      {10, "buy the piggy bank", [this] { return BuyPiggyBank(); }},
      {4, "join a team", [this] { return JoinTeam(); }},
      {10, "leave the team", [this] { return LeaveTeam(); }},
      {11, "join another team", [this] { return JoinTeam(); }},
      {20, "buy the season pass",
       [this] {
         return Visit({"JourneyPassEventButton", "activation/button", "JourneyPassEventPremiumActivatePopup/buy"});
       }},
      {4, "buy one of three baskets",
       [this] {
         return Visit({"BundleOfferButton", "medium/price/buy"});
       }},
      {4, "take the first gift of a chain",
       [this] {
         return Visit({"ChainRewardsButton", "step0/price/buy"});
       }},
      {4, "buy a link of the chain", [this] {
         // Comes after step0, so this errand stands below the one that takes the gift.
         return Visit({"ChainRewardsButton", "step1/price/buy"});
       }}};

  // Day n begins n - 1 days after it. RepeatLastTenDays moves it.
  Engine::DateTime _firstMorning;
  int _day = 0, _firstHoliday = 0;
  // Stays true through restarts; it tells ComeBack whether there is a game to leave.
  bool _hasStarted = false;
  int _firstRank = 0;  // on the world's leaderboard
  std::map<std::string, int> _eventCounts;
  std::optional<LiveServer> _server;
  std::optional<Engine::Window> _window;
  std::optional<RecordedAnalytics> _analytics;
  DrawnFrames _drawing;
  Engine::FrameMeter _meter{
      [this] { return Format("day {}, level {}: {}", _day, GlobalSaveData::Level(), OpenScreens()); }};
};

TEST_F(NewPlayersMonthTest, ThePlayerReachesLevel150AndMeetsEverythingOnTheWay) {
  PlayMonth();
  // Quits fall on the mornings of days divisible by three. With a holiday from day 12 these are 3,
  // 6, 9, 21, 24, 27 and 30, so there is some room above 5.
  EXPECT_GE(Quits, 5);
  EXPECT_GE(Kills, 5);
  // A level gives its star once, when it is won: with level 151 next, 150 stars must have been
  // reported.
  EXPECT_EQ(Count("diff source star level_end"), GlobalSaveData::Level() - 1);
  ExpectAtLeast({{"tutorial", 25},
                 {"diff sink health level_end", 5},
                 {"diff sink star meta", 25},
                 {"diff source gold meta", 4},  // for a finished scene
                 {"diff sink rocket_booster level_start", 1},
                 {"diff sink bomb_booster level_start", 1},
                 {"diff sink color_blaster_booster level_start", 1},
                 {"diff sink tile_breaker gameplay", 2},  // one is the tutorial's
                 {"diff sink row_breaker gameplay", 2},
                 {"diff sink column_breaker gameplay", 2},
                 {"diff sink gold store_currency", 1},
                 {"iap coin_offer_1", 1},
                 {"iap bundle_one_time_offer", 1},
                 {"diff source gold limited_time_offers_event", 1},
                 {"diff source gold piggy_bank", 1},
                 {"diff source gold daily_reward", 10},
                 {"diff source gold milestone_rewards", 2},
                 {"diff source unlimited_health welcome_back_gift", 1},
                 {"event_join rush_event", 4},
                 {"event rush_event claimed", 1},
                 {"event progressive_event claimed", 10},
                 {"event seven_streak_event fail", 1},
                 {"diff source gold seven_streak_event", 1},
                 {"event levelrace_event finished", 1},
                 {"event winstreak_event claimed", 1},
                 {"diff source unlimited_health badge_event", 1},
                 {"diff source gold team_battle", 1},
                 {"diff source gold team_progressive", 1},
                 {"event journey_pass claimed", 20},
                 {"iap journey_pass", 1},
                 {"diff source gold multi_bundle_offer_event", 1},
                 {"diff source gold chain_rewards_event", 1},
                 {"iap chain_step_1", 1}});

  EXPECT_THAT(ScreenAudit::OpenedScreens(),
              testing::IsSupersetOf({"DialoguePopup", "LevelStartPopup_ConnectItemsMode", "RateUs_PopUp"}));

  std::cout << "The screens that the player never saw:\n";
  const ScreenCatalog catalog;
  const std::map<std::string, std::string> others = ScreensShownByTests();
  const std::vector<std::string> parts = catalog.Ids(ScreenCreation::Independent);  // they lie on other screens
  for (const std::string& id : catalog.Ids()) {
    // Parts are skipped because they do not open by themselves.
    if (ScreenAudit::OpenedScreens().contains(id) || std::ranges::count(parts, id)) continue;
    // A screen that another test shows is merely listed. One that no test shows fails, so a new
    // screen cannot go unnoticed.
    if (const auto other = others.find(id); other != others.end())
      std::cout << Format("  {}, which {} opens\n", id, other->second);
    else
      ADD_FAILURE() << id << " never opened: visit it here, or show it in another test that begins with ShowsScreen";
  }
}

using LeagueWeeksTest = NewPlayersMonthTest;

// The alias gives this test a suite name of its own, by which it can be filtered, with the same
// fixture.
TEST_F(LeagueWeeksTest, ThePlayerTakesPartInWhateverTheServerOffers) {
  // Six levels a day are the least; up to 25 are played while the rank is worse than third.
  PlayInTheLeague(16, 6);
  EXPECT_GE(CountLeaguePrizes(), 1);
  ExpectAtLeast({{"event levelrace_event finished", 1},
                 {"event winstreak_event claimed", 1},
                 {"diff source unlimited_health badge_event", 1},
                 {"diff source gold team_battle", 1},
                 {"diff source gold team_progressive", 1},
                 {"event journey_pass claimed", 10}});
}

TEST_F(NewPlayersMonthTest, MemoryStopsGrowingWhenTheGameIsNeverClosed) {
  // Must be set before the month begins, since ComeBack and EndDay read it on the way.
  ClosesTheGame = false;
  PlayMonth();
  // Screens and pools grow with what the player has met, so only levels that are played again must add nothing.
  const Traces before = Traces::Of(*World);
  // The month has already met these levels, so what is still added here is growth by repetition.
  RepeatLastTenDays();
  const Traces after = Traces::Of(*World);
  // Allows five per cent: 100000 objects may become 105000. Multiplying first keeps the integer
  // division from losing the margin.
  EXPECT_LE(after.Objects, before.Objects * 21 / 20);
  if (!Engine::Device::Get()) EXPECT_LE(after.Bytes, before.Bytes * 21 / 20);  // a driver's buffers come and go
}

}  // namespace
