/*
 * Drives the whole game from within a test. The constructor brings the state that tests of one
 * process share back to a known start and sets the remote values, which must happen before Begin
 * loads the first scene. After that a test alternates between script lines, which touch the
 * screen, and waits, which run World until a condition holds or a time limit passes. The waits
 * return whether the condition came true, so a test has to check them. At the end, Traces counts
 * what is alive, to be compared with an earlier count.
 */
#include "support/WholeGameTest.h"

#include "board/level/Level.h"
#include "board/play/BoardManager.h"
#include "engine/draw/Device.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Screen.h"
#include "engine/input/Script.h"
#include "engine/objects/Objects.h"
#include "engine/objects/Scenes.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/managers/StaticReset.h"
#include "foundation/signals/Signals.h"
#include "guidance/tutorials/TutorialManager.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/LocalRemoteConfigPlatform.h"
#include "sdk/core/remote_config/RemoteConfigClasses.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveManager.h"
#include "social/teams/TeamManager.h"
#include "support/ScreenPictures.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"

#ifdef __SANITIZE_ADDRESS__
extern "C" std::size_t __sanitizer_get_current_allocated_bytes();
#else
#include <malloc.h>

#include <latch>
#include <thread>
#endif

namespace {

// The object itself is counted too: a leaf gives 1, a parent of two leaves 3.
int CountBelow(const Object& object) {
  int count = 1;
  for (int i = 0; i < object.ChildCount(); ++i) count += CountBelow(object.Child(i));
  return count;
}

// The window of an earlier test in this process stays open, and drawing every frame into it would be very slow.
void DrawOnlyWhenNeeded() {
  // Without a device there is no window, and nothing has to be set.
  if (Engine::Device::Get()) Engine::Drawing::Current().drawsOnlyWhenNeeded = true;
}

#ifndef __SANITIZE_ADDRESS__
// Blocks in the allocator's per-thread cache count as used. Filling the cache makes that amount constant.
void FillAllocatorCache() {
  // These are 64 sizes, 16 bytes apart. Eight blocks of each are one more than glibc's cache keeps
  // by default. They are all taken before the first is freed, or the same block would be handed
  // out again and again. The volatile pointers keep the compiler from dropping the pairs of malloc
  // and free.
  for (std::size_t size = 24; size <= 1032; size += 16) {
    void* volatile blocks[8];
    for (auto& block : blocks) block = std::malloc(size);
    for (auto& block : blocks) std::free(block);
  }
}

// Each pool thread takes one of these jobs, which also means that its earlier work has finished.
void FillAllocatorCachesOfAllThreads() {
  const unsigned threads = Engine::PoolThreadCount();
  // Shared, because a job may still be leaving the latch when this function has returned.
  const auto filled = std::make_shared<std::latch>(threads);
  for (unsigned i = 0; i < threads; ++i)
    Engine::PostToPool([filled] {
      FillAllocatorCache();
      // Waiting here keeps a thread from taking a second job before the others have theirs. The
      // number of jobs must therefore equal the number of threads: with fewer threads than jobs,
      // this would wait for ever.
      filled->arrive_and_wait();
    });
  filled->wait();
  // The calling thread has a cache of its own, which no pool job reaches.
  FillAllocatorCache();
}
#endif

}  // namespace

WholeGameTest::WholeGameTest() {
  DrawOnlyWhenNeeded();
  Signals::RemoveAllSignals();
  StaticReset::RunAll();
  // Set after the resets, like the remote values below, so that none of them can undo it.
  TutorialManager::AreTutorialsDisabled = true;
  RemoteConfigClasses::ResetStaticVariables();  // an earlier test may have changed remote values
  Level::MoveGoldPurchaseCount = Level::ConsecutiveLevelFailBonusMoveCounter = 0;  // they outlive a scene reload
  // These would turn up in every test that skips to a later level or place. Their own tests turn them on.
  SetRemote("MilestoneRewardsActive", "false");
  SetRemote("LimitedTimeOfferAutoPopupType", "0");
  SetRemote("ConnectLevelActive", "false");
  SetRemote("MetaSystemType", "3");  // no dialogues
  SetRemote("FloatingForeshadowingActive", "false");
}

// The overrides are static and would otherwise reach the next test.
WholeGameTest::~WholeGameTest() { LocalRemoteConfigPlatform::Overrides.clear(); }

bool WholeGameTest::Begin() {
  Engine::Scenes::Load(Engine::Scenes::Loading);
  return WaitFor(GameState::Menu);
}

// The new loop has no scene yet, so a test goes on with Begin or loads a scene itself. The way of
// drawing has to be chosen again for it.
void WholeGameTest::Kill() {
  World.reset();
  World.emplace();
  DrawOnlyWhenNeeded();
  ScreenPictures::Attach();
}

bool WholeGameTest::WaitFor(GameState state) {
  return World->RunUntil([state] { return GameStatus::CurrentGameState == state; }, 200);
}

// Returns false at once, without starting anything, when the game refuses to start a level.
bool WholeGameTest::StartLevel(const std::string& levelId) {
  if (!Game().CanStartGamePlay()) return false;
  Game().StartGameplay(levelId);
  return WaitForTurn();
}

void WholeGameTest::SetRemote(const std::string& key, const std::string& value) {
  LocalRemoteConfigPlatform::Overrides[key] = value;
}

void WholeGameTest::Do(const std::string& line) { Engine::Script(*World).Do(line); }

bool WholeGameTest::IsOpen(const std::string& screenId) {
  if (!UIFrameHelper::UIFrame) return false;  // while the game scene is loaded anew
  const UIScreen* screen = UIFrameHelper::UIFrame->FindScreen(screenId);
  return screen && screen->IsVisible();
}

bool WholeGameTest::WaitFor(const std::string& screenId) {
  // Being visible is not enough, since a tap that follows needs a screen that takes input.
  return World->RunUntil([&] { return IsOpen(screenId) && UIFrameHelper::CanUserGiveInput(); }, 20);
}

bool WholeGameTest::WaitForTurn() {
  return World->RunUntil(
      [] {
        // The state of the game alone would be too early: during Gameplay the board can also be in
        // states such as Shifting, in which it is not the player's turn.
        return GameStatus::CurrentGameState == GameState::Gameplay && UIFrameHelper::CanUserGiveInput() &&
               BoardManager::Instance()->BoardState == BoardState::UserControl;
      },
      20);
}

bool WholeGameTest::TapIntoLevel() {
  Do("tap MenuPanel/play");
  // The popup of a bonus level has a button of its own.
  Do(IsOpen("LevelStartPopup_BonusLevel") ? "tap LevelStartPopup_BonusLevel/play" : "tap confirm");
  return WaitForTurn();
}

bool WholeGameTest::CollectRewardPopup() {
  if (!World->RunUntil([] { return IsOpen("BaseRewardEarnPopup"); }, 20)) return false;
  for (int taps = 0; taps < 40 && IsOpen("BaseRewardEarnPopup"); ++taps) {
    World->Run(0.5);
    // The popup may have closed during the half second above, and the tap would then hit what lies
    // beneath. With a height of 1920 the tap is at 540, 1660. After 40 rounds the loop gives up
    // and the result is false.
    if (IsOpen("BaseRewardEarnPopup")) Do(Format("tap 540 {}", Engine::Screen::Current().Height() / 2 + 700));
  }
  return !IsOpen("BaseRewardEarnPopup");
}

// A player who has a team keeps it, even if it is the one named by otherThan.
bool WholeGameTest::JoinTeam(const std::string& otherThan) {
  if (TeamManager::MyPlayerTeamData()) return true;
  TeamManager& teams = *TeamManager::Instance();
  teams.UpdateSuggestedTeamData();
  World->Run(3);
  // The loop has no break. Once a join succeeds, the last condition skips the remaining teams; if
  // one fails, the next suitable team is tried.
  for (const auto& team : teams.SuggestedTeamDatas())
    if (team->isOpen && team->teamName != otherThan && team->minLevel <= GlobalSaveData::Level() &&
        !TeamManager::MyPlayerTeamData()) {
      teams.JoinTeam(team);
      World->Run(5);
    }
  return TeamManager::MyPlayerTeamData() != nullptr;
}

Traces Traces::Of(Engine::Loop& world) {
  SaveManager::Start();  // restarts the save threads, whose buffers would make the count vary
  Traces traces;
  traces.Objects = CountBelow(Engine::Objects::Current().Root());
  // Listeners of each phase of the loop are added up with those of five signals outside it.
  for (int phase = 0; phase < static_cast<int>(Engine::Phase::Count); ++phase)
    traces.Listeners += world.In(static_cast<Engine::Phase>(phase)).Count();
  traces.Listeners += MarketingSDK::OnApplicationPreFocus.Count() + MarketingSDK::OnApplicationPrePause.Count() +
                      MarketingSDK::RemoteConfig().OnLoadingCompleted.Count() +
                      MarketingSDK::BackendServiceManager().OnUserDataUpdated.Count() +
                      SaveManager::OnChangedElsewhere.Count();
#ifdef __SANITIZE_ADDRESS__
  traces.Bytes = __sanitizer_get_current_allocated_bytes();
#else
  // Must come right before the count, so that the caches hold the same amount each time.
  FillAllocatorCachesOfAllThreads();
  traces.Bytes = mallinfo2().uordblks;
#endif
  return traces;
}
