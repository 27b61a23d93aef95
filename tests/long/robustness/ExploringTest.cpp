/*
 * Drives the real game frame by frame and finds its way through screens it knows little about.
 * CreateSave and Launch bring the game into a known state, and every frame then goes through Step,
 * which counts PlayedSeconds and reports progress to CrashReporter. Reach is the search behind
 * GoHome and GoIntoLevel: it lists what can be touched with FindTargets, takes the cheapest action
 * and repeats until its goal holds. The checks at the end compare balances, and Note keeps the
 * recent actions for failure messages.
 */
#include "long/robustness/ExploringTest.h"

#include <iostream>
#include <map>
#include <set>

#include "app/debug/autoplay/AutoPlayer.h"
#include "board/grid/BoardScans.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/base/Text.h"
#include "engine/canvas/Pointer.h"
#include "engine/data/Bytes.h"
#include "engine/device/Application.h"
#include "engine/device/DeviceOverlay.h"
#include "engine/device/Keyboard.h"
#include "engine/draw/Screen.h"
#include "engine/input/Seen.h"
#include "engine/input/Touches.h"
#include "engine/objects/Objects.h"
#include "engine/objects/Routines.h"
#include "engine/objects/Scenes.h"
#include "engine/storage/Files.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/managers/StaticReset.h"
#include "guidance/tutorials/TutorialManager.h"
#include "long/robustness/CrashReporter.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "player/OwnedBalance.h"
#include "player/SuperPowerSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/LocalRemoteConfigPlatform.h"
#include "sdk/core/remote_config/RemoteConfigClasses.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"
#include "support/ScreenAudit.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"

namespace {

// What a player can do besides tapping a control.
constexpr std::string_view BackKeyAction = "(back)", TapAnywhereAction = "(tap anywhere)", MoveAction = "(move)";

bool IsTouchableByName(std::string_view name) {
  // Several active objects may share the name, and one that can be touched is enough.
  const std::vector<Object*> found = Engine::FindActive(name);
  return std::any_of(found.begin(), found.end(), [](const Object* object) { return Engine::TouchablePoint(*object); });
}

// This changes while a long chain of explosions is still running.
std::string BoardSummary() {
  // Outside a level the text is empty, so there only the screens, the level and the targets can
  // count as news in Reach.
  if (GameStatus::CurrentGameState != GameState::Gameplay) return {};
  std::string summary = Engine::ToText(BoardUtils::GetAllSpecialPieceCountInBoard());
  for (const auto& mission : LevelManager::Instance()->CurrentLevel()->missions)
    summary += Format(" {}", mission->count);
  return summary;
}

}  // namespace

ExploringTest::ExploringTest() {
  LocalRemoteConfigPlatform::Overrides.clear();  // the base turns some popups off
  // A fixed seed makes the ids the same in each run. It outlasts this object, so the destructor
  // has to undo it.
  Engine::SeedUuids(1);
  UIScreen::Inspector = nullptr;  // a held button is smaller, and a huge number need not fit its label
}

ExploringTest::~ExploringTest() {
  Engine::SeedUuids(std::nullopt);
  ScreenAudit::Install();
}

// Ends the game so completely that Launch can follow in the same process. The statics are reset
// after Kill, when no running game can fill them again.
void ExploringTest::Close() {
  Kill();
  // A new process would not have these either.
  StaticReset::RunAll();
  RemoteConfigClasses::ResetStaticVariables();
  Level::MoveGoldPurchaseCount = Level::ConsecutiveLevelFailBonusMoveCounter = 0;
}

void ExploringTest::CreateSave(const SavedPlayer& player) {
  // The game must be closed before its folder is removed, or it could still write there.
  Close();
  std::filesystem::remove_all(Engine::DataRoot());
  // A save past level 1 is made without tutorials, which would get in the way of the commands
  // below. Level 1 needs no commands: the empty folder is the save, and its tutorials stay on.
  TutorialManager::AreTutorialsDisabled = player.Level > 1;
  if (player.Level == 1) return;
  ASSERT_TRUE(Launch());
  // LevelOrder lists the levels separated by commas, so the number of entries is also the number
  // of the last level.
  const int levelCount = static_cast<int>(Engine::Split(RemoteConfigs::LevelOrder, ',').size());
  Do(Format("debug level {}", player.Level == LastLevel ? levelCount : player.Level));
  Do(Format("debug gold {}", player.Gold));
  Do(Format("debug stars {}", player.Stars));
  Do(Format("debug lives {}", player.Lives));
  Do(Format("debug win-streak {}", player.WinStreak));
  // Saving comes before Close, because the next launch has only the files to start from.
  SaveManager::SaveAll();
  Close();
  TutorialManager::AreTutorialsDisabled = false;
}

testing::AssertionResult ExploringTest::Launch() {
  Note("launch");
  World->Get<Engine::DeviceOverlay>();  // the dialogs of purchases and ads
  Connect();
  Engine::Scenes::Load(Engine::Scenes::Loading);
  while (GameStatus::CurrentGameState == GameState::None || GameStatus::CurrentGameState == GameState::Loading) {
    // The limit applies to the clock itself and not to a difference, so it relies on a clock that
    // starts near zero with each launch.
    if (Time::UnscaledNow() > 30) return testing::AssertionFailure() << "loading does not end";
    Step();
  }
  return testing::AssertionSuccess();
}

void ExploringTest::Step(int frames) {
  // A game that has quit gets no more frames, so a long Run may end early. Callers that go on
  // afterwards have to look at HasQuit, as Reach does.
  for (int i = 0; i < frames && !Engine::Application::Current().HasQuit(); ++i) {
    Engine::FinishPoolWork();  // so that a seed gives the same run each time
    World->Step(FrameSeconds);
    PlayedSeconds += FrameSeconds;
    CrashReporter::NoteProgress();
  }
}

// Rounds up, so any time above zero runs at least one frame.
void ExploringTest::Run(double seconds) { Step(static_cast<int>(std::ceil(seconds / FrameSeconds))); }

void ExploringTest::Tap(Vec2 point) {
  Engine::Touches::Current().Press(point);
  Engine::Touches::Current().Release(point);
  Step(2);
}

void ExploringTest::PressBack() {
  // An open keyboard takes the back key for itself: it is cancelled and the game does not see the
  // key.
  if (Engine::Keyboard::Current().IsOpen())
    Engine::Keyboard::Current().Finish(Engine::KeyboardState::Canceled);
  else
    Engine::Touches::Current().Press(Engine::Key::Back);
  Step();
}

bool ExploringTest::MakeMove() {
  if (!IsInLevel()) return false;
  AutoPlayer player(*World);
  player.StepFrame = [this] { Step(); };
  // The fraction of the played time picks the sight, which varies the play but repeats with the
  // same run: 12.3 seconds give 5, 12.7 give 12.
  player.Strategy = Strategies::ForTheMissions(PlayedSeconds - std::floor(PlayedSeconds) < 0.5 ? 5 : 12);
  return player.TapTutorialControl() || player.Move();
}

bool ExploringTest::MatchesControlName(const std::string& path, std::string_view name) {
  // A name without a slash must be the whole last part of the path: "close" fits "Popup/close" but
  // not "Popup/disclose". With a slash, other objects may lie between the parts, so "left/more"
  // fits "left/column/more". The part before the slash may also be the end of a longer name.
  const std::size_t slash = name.find('/');
  if (slash == name.npos) return path == name || path.ends_with(Format("/{}", name));
  return path.ends_with(name.substr(slash)) && path.find(name.substr(0, slash + 1)) != path.npos;
}

std::vector<ExploringTest::Target> ExploringTest::FindTargets() {
  return FindTargets(Engine::Objects::Current().Root());
}

std::vector<ExploringTest::Target> ExploringTest::FindTargets(const Object& root) {
  std::vector<Target> targets;
  const Object* previous = nullptr;
  for (Component* component : root.GetAllInChildren<Component>()) {
    const Object& object = component->GetObject();
    // An object with several handlers is listed once, as its components follow each other. Only a
    // component that handles touches sets previous, so a plain one in front of it does not hide
    // the object.
    if (&object == previous || !component->IsEnabled()) continue;
    if (!dynamic_cast<Engine::ClickHandler*>(component) && !dynamic_cast<Engine::PressHandler*>(component)) continue;
    previous = &object;
    // An object without a touchable point is left out, so each target comes with a place where a
    // tap works.
    if (const std::optional<Vec2> point = Engine::TouchablePoint(object)) targets.push_back({object.Path(), *point});
  }
  return targets;
}

bool ExploringTest::IsInLevel() { return GameStatus::CurrentGameState == GameState::Gameplay; }

bool ExploringTest::IsPlayersTurn() {
  return IsInLevel() && UIFrameHelper::CanUserGiveInput() &&
         BoardManager::Instance()->BoardState == BoardState::UserControl;
}

bool ExploringTest::IsHome() {
  // The menu state alone is not enough, since other pages belong to it too. The play button must
  // be within reach.
  return GameStatus::CurrentGameState == GameState::Menu && IsTouchableByName("MenuPanel/play");
}

testing::AssertionResult ExploringTest::GoHome() {
  static constexpr std::string_view preferred[] = {
      "QuitConfirmPopup/confirm", "tab2", "close", BackKeyAction, "continue", TapAnywhereAction, MoveAction};
  return Reach(IsHome, preferred) << " on the way home";
}

testing::AssertionResult ExploringTest::GoIntoLevel() {
  static constexpr std::string_view preferred[] = {
      "MenuPanel/play", "BonusLevel/play", "GameQuitPopup/close", "QuitConfirmPopup/close", "confirm", "tab2", "close",
      "continue",       TapAnywhereAction, BackKeyAction};
  // A refusal also ends the search with success, so a caller that needs a running level has to
  // check for it afterwards.
  const auto isInLevelOrRefused = [] {
    for (const char* refusal :
         {"NoMoreLivesPopup", "NoNewLevelsYetPopup", "InternetNeededPopup", "MetaScenesAreNeededToBeCompletedPopup"})
      if (IsOpen(refusal)) return true;
    return IsPlayersTurn();
  };
  return Reach(isInLevelOrRefused, preferred) << " on the way into a level";
}

// In each situation it takes the action that it has tried least there. The preferred ones get a head start.
testing::AssertionResult ExploringTest::Reach(bool (*isReached)(), std::span<const std::string_view> preferred) {
  // All times are played seconds. The search fails after 15 of them without anything new, or after
  // 600 in total.
  constexpr double Patience = 15, LongestSearch = 600, SecondsPerAction = 0.4;
  std::map<std::string, int> tries;
  std::set<std::string> seen;
  const double start = PlayedSeconds;
  for (double lastNews = start; !isReached(); Run(SecondsPerAction)) {
    const std::string screens = OpenScreens();
    std::vector<Target> actions = FindTargets();
    // Leaving the level through this popup is never among the choices.
    std::erase_if(actions,
                  [](const Target& target) { return MatchesControlName(target.Path, "GameQuitPopup/confirm"); });
    // Back and a tap anywhere are offered in every round, so the list is never empty and
    // min_element below has something to find.
    for (const std::string_view action : {BackKeyAction, TapAnywhereAction, MoveAction})
      if (action != MoveAction || IsPlayersTurn() || TutorialManager::IsRunning())
        actions.push_back({std::string(action), Engine::Screen::Current().Size() * Vec2(0.5f, 0.12f)});

    const int movesLeft = IsInLevel() ? LevelManager::Instance()->CurrentLevel()->RemainingMoveCount() : 0;
    const std::string situation = Format("{} {} {} ", screens, GlobalSaveData::Level(), movesLeft);
    // The board counts as news but is not part of the situation. A long chain of explosions thus
    // keeps the search alive without resetting the tries of each action.
    if (seen.insert(situation + BoardSummary()).second) lastNews = PlayedSeconds;
    for (const Target& action : actions)
      if (seen.insert(situation + action.Path).second) lastNews = PlayedSeconds;
    if (PlayedSeconds - lastNews > Patience || PlayedSeconds - start > LongestSearch)
      return testing::AssertionFailure() << "stuck in " << screens << " " << Sentence();

    const auto cost = [&](const Target& action) {
      const auto rank = std::find_if(preferred.begin(), preferred.end(),
                                     [&](std::string_view name) { return MatchesControlName(action.Path, name); });
      const int count = tries[situation + action.Path];
      // The first preferred name costs 20 per try from -100 up, so after six tries it stands at 20
      // and an untried second name, at 1, comes first. The others cost 100 per try plus their
      // rank, or plus 150 if not preferred: a second name tried once, at 101, still goes before an
      // untried stranger, but at 201 no longer.
      if (rank == preferred.begin()) return 20 * count - 100;  // a confirmation may have several pages
      return 100 * count + static_cast<int>(rank == preferred.end() ? 150 : rank - preferred.begin());
    };
    const Target& action = *std::min_element(actions.begin(), actions.end(),
                                             [&](const Target& a, const Target& b) { return cost(a) < cost(b); });
    ++tries[situation + action.Path];
    Note("try " + action.Path);
    if (action.Path == BackKeyAction)
      PressBack();
    else if (action.Path == MoveAction)
      MakeMove();
    else
      Tap(action.Point);
    // An action may have closed the game. The comma runs Close first, then Launch starts again
    // from the save, and the search goes on with its tries and times.
    if (Engine::Application::Current().HasQuit() && (Close(), !Launch()))
      return testing::AssertionFailure() << "loading does not end";
  }
  return testing::AssertionSuccess();
}

// Reports the first balance below zero and does not look at the rest.
testing::AssertionResult ExploringTest::NoBalanceIsNegative() {
  const std::pair<const char*, int> balances[] = {
      {"gold", GlobalSaveData::PlayerGold()},
      {"stars", GlobalSaveData::PlayerStar()},
      {"lives", PlayerHealthSaveData::PlayerHealth()},
      {"rockets", GlobalSaveData::RocketBooster.boosterCount},
      {"bombs", GlobalSaveData::BombBooster.boosterCount},
      {"color blasters", GlobalSaveData::ColorBlasterBooster.boosterCount},
      {"tile breakers", SuperPowerSaveData::GetSuperPowerCount(SuperPowerType::TileBreaker)},
      {"row breakers", SuperPowerSaveData::GetSuperPowerCount(SuperPowerType::RowBreaker)},
      {"column breakers", SuperPowerSaveData::GetSuperPowerCount(SuperPowerType::ColumnBreaker)}};
  for (const auto& [name, balance] : balances)
    if (balance < 0) return testing::AssertionFailure() << "the player has " << balance << " " << name;
  return testing::AssertionSuccess();
}

testing::AssertionResult ExploringTest::ServerHasTheSameBalances() {
  using UserData = BackendServiceManager::UserData;
  // The server has no entry for what the player never had, or for something timed that has ended.
  const auto balanceOf = [](const std::string& key, const std::string& text) {
    // A missing entry is an empty text and counts as 0. A timer holds the second at which it ends,
    // so one in the past also counts as 0 on either side.
    const std::int64_t amount = std::atoll(text.c_str());
    return key.ends_with("Timer") && amount <= TimeManager::GetUtcNowUnixSeconds() ? 0 : amount;
  };
  BackendServiceManager& backend = MarketingSDK::BackendServiceManager();
  std::string differences;
  // Each round takes about 4 seconds, which leaves room for some 25 of them before the differences
  // count as final.
  const double giveUp = PlayedSeconds + 100;  // after failures the game waits longer and longer
  do {
    backend.GetUserDataRequestWithAllKeys();
    Run(3);
    UserData stored, owned;
    backend.SendQueryForJson<UserData>("getUserData", "query GetUserData { getUserData }",
                                       {this, [&](bool, const UserData& answer) { stored = answer; }}, {});
    Run(1);
    OwnedBalance::AddAll(owned);
    // Only the last round decides, so a difference that disappears in time is not reported.
    differences.clear();
    // Goes through what the game owns. An entry that exists only on the server is not compared.
    for (const auto& [key, amount] : owned)
      if (balanceOf(key, stored[key]) != balanceOf(key, amount))
        differences += Format("\n{}: {} in the game, {} on the server", key, amount, stored[key]);
  } while (!differences.empty() && PlayedSeconds < giveUp);
  return differences.empty() ? testing::AssertionSuccess() : testing::AssertionFailure() << differences;
}

// Call it before the action, since it records the screens that are open at that moment. The
// environment variable is read once per process.
void ExploringTest::Note(const std::string& action) {
  static const bool isTraced = std::getenv("KNOTWELL_TRACE");
  Engine::Log::SetConsole(isTraced);
  _actions.push_back(Format("{} s  {}  [{}]\n", std::round(PlayedSeconds * 100) / 100, action, OpenScreens()));
  if (isTraced) std::cerr << _actions.back();
  // The oldest entry goes first, so a failure message shows at most the last 12 actions.
  if (_actions.size() > 12) _actions.pop_front();
}

std::string ExploringTest::LastActions() const {
  std::string text = "\nThe last actions:\n";
  for (const std::string& action : _actions) text += action;
  return text;
}
