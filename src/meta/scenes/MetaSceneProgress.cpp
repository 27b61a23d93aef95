// MetaSceneManager: buying tasks, finishing a scene and moving on to the next one.
#include <algorithm>
#include <limits>

#include "board/level/CurrentDifficulty.h"
#include "board/level/LevelManager.h"
#include "engine/draw/Atlas.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/utils/Lists.h"
#include "guidance/audio/AudioManager.h"
#include "meta/rewards/MenuRewardsData.h"
#include "meta/rewards/RewardGrants.h"
#include "meta/scenes/MetaSceneManager.h"
#include "meta/scenes/screens/MetaSceneTaskPopupProperties.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveManager.h"
#include "social/leaderboards/EndlessLeagueManager.h"

namespace Game::MetaScene {

namespace {

// Stands for a cost that cannot be met. GetMinimumStarToCompleteATask starts from it, so that an
// empty task list does not look like a free task, and ShouldForceMetaUpgradeBeforeEndlessLeague
// tests for it by equality.
constexpr int UnreachableStarCount = std::numeric_limits<int>::max();

bool IsTaskCompleted(int taskId) { return Common::Contains(MetaSceneSaveData::CompletedTaskIds(), taskId); }

// Ahead means neither current nor completed, whatever the position in the order. With the order
// A1, A2, A3, A1 completed and A3 current, A2 still counts as ahead, so a scene that a new remote
// order puts before the current one is not lost.
bool IsSceneAhead(const std::string& id) {
  return id != MetaSceneSaveData::CurrentMetaSceneId() &&
         !Common::Contains(MetaSceneSaveData::CompletedMetaSceneIds(), id);
}

// One transaction with everything else that changed in this frame: a killed game keeps all of a purchase or none.
void SaveProgressNow() {
  SaveManager::SaveClassAtFrameEnd<MetaSceneSaveData>();
  SaveManager::SaveClass<GlobalSaveData>();
}

}  // namespace

bool MetaSceneManager::IsSceneCompleted() const {
  // Compares counts, not ids, so the saved list must hold no duplicates and must be cleared
  // whenever the scene changes. The fallback scene is never completed, because PlayableScene gives
  // null for it.
  return PlayableScene() && std::ssize(MetaSceneSaveData::CompletedTaskIds()) >= GetCurrentMetaSceneTaskCount();
}

bool MetaSceneManager::AreaAllScenesCompleted() const {
  // The level counts from 1. With 22 scenes, level 23 means that all are done, while level 22
  // needs the tasks of the current scene to be completed as well.
  const int level = MetaSceneSaveData::GetMetaSceneLevel();
  // A remote order with duplicates may have no further scene although it is longer.
  return level > SceneCount() || (IsSceneCompleted() && (level == SceneCount() || GetNextMetaSceneId().empty()));
}

int MetaSceneManager::GetCurrentMetaSceneTaskCount() const {
  return PlayableScene() ? static_cast<int>(PlayableScene()->metaSceneTaskInformations.size()) : 0;
}

std::vector<MetaSceneTaskInformation> MetaSceneManager::GetAvailableTasks() const {
  // The tasks are returned as copies in the order of the scene, so a caller may go on using one
  // after progress has changed. A task without prerequisites is available from the start, since
  // all_of holds for an empty list.
  std::vector<MetaSceneTaskInformation> available;
  if (!PlayableScene()) return available;
  for (const MetaSceneTaskInformation& task : PlayableScene()->metaSceneTaskInformations)
    if (!IsTaskCompleted(task.taskId) && std::ranges::all_of(task.prerequisiteIds, IsTaskCompleted))
      available.push_back(task);
  return available;
}

int MetaSceneManager::GetMinimumStarToCompleteATask() const {
  int minimum = UnreachableStarCount;
  for (const MetaSceneTaskInformation& task : GetAvailableTasks()) minimum = std::min(minimum, task.cost);
  return minimum;
}

int MetaSceneManager::GetStarCountToCompleteCurrentMetaScene() const {
  if (!PlayableScene()) return UnreachableStarCount;
  // Summed in 64 bits and then capped, so large costs cannot overflow: two open tasks of
  // 2,000,000,000 give 2,147,483,647 and not a negative number.
  std::int64_t sum = 0;
  for (const MetaSceneTaskInformation& task : PlayableScene()->metaSceneTaskInformations)
    if (!IsTaskCompleted(task.taskId)) sum += task.cost;
  return static_cast<int>(std::min<std::int64_t>(sum, UnreachableStarCount));
}

bool MetaSceneManager::GetIsCompleted(const std::string& sceneId) const {
  // The current scene joins the completed list only in OnNextMetaSceneLoaded. Between its last
  // task and that switch, the second test is what reports it as completed.
  return Common::Contains(MetaSceneSaveData::CompletedMetaSceneIds(), sceneId) ||
         (sceneId == MetaSceneSaveData::CurrentMetaSceneId() && IsSceneCompleted());
}

std::string MetaSceneManager::GetNextMetaSceneId() const {
  const auto next = std::ranges::find_if(_metaSceneIds, IsSceneAhead);
  return next == _metaSceneIds.end() ? "" : *next;
}

std::string MetaSceneManager::GetNextMetaSceneIdAfterGivenMetaSceneId(const std::string& id) const {
  // Unlike GetNextMetaSceneId, the search starts behind the given scene and ignores gaps before
  // it. An id that is not in the order gives an empty result.
  const auto given = std::ranges::find(_metaSceneIds, id);
  if (given == _metaSceneIds.end()) return {};
  const auto next = std::find_if(given + 1, _metaSceneIds.end(), IsSceneAhead);
  return next == _metaSceneIds.end() ? "" : *next;
}

const MetaSceneMinifiedInformation* MetaSceneManager::GetNextMetaSceneMinifiedInformation() const {
  // The result points into the manager's own list, so it must not be kept across a change of that
  // list.
  const auto& scenes = MetaSceneMinifiedInformations();
  const auto next = std::ranges::find(scenes, GetNextMetaSceneId(), &MetaSceneMinifiedInformation::id);
  return next == scenes.end() ? nullptr : &*next;
}

bool MetaSceneManager::ShouldForceMetaUpgradeBeforeEndlessLeague() const {
  const auto& levels = LevelManager::Instance();
  if (!MetaSceneRemoteSettings::CheckAllMetaSceneCompleteBeforeEndlessLeague || !levels ||
      !levels->IsFinishedNormalLevels() || MetaSceneRemoteSettings::GetMetaOption() != MetaOptions::Full ||
      AreaAllScenesCompleted() || !PlayableScene())
    return false;
  // With 3 stars and a cheapest task of 2 the upgrade is forced, with 1 star it is not. If no task
  // is available because the scene is completed, one star is enough, since the player can still
  // move on to the next scene. Without stars nothing is forced.
  const int stars = GlobalSaveData::PlayerStar(), cheapest = GetMinimumStarToCompleteATask();
  return stars > 0 && (stars >= cheapest || cheapest == UnreachableStarCount);
}

bool MetaSceneManager::CanEarnStar() {
  return CurrentDifficulty() != LevelDifficulty::CI && !EndlessLeagueManager::IsInEndlessLeague();
}

Engine::Sprite MetaSceneManager::GetCurrentMetaSceneBackgroundSprite() const {
  if (MetaSceneRemoteSettings::GetMetaOption() == MetaOptions::None || !_metaSceneInformation)
    return _catalog->nonMetaBackgroundSprite;
  return _metaSceneInformation->backgroundSprite;
}

Engine::Sprite MetaSceneManager::GetCurrentMetaSceneInGameBackgroundSprite() const {
  // The order of these checks decides: a CI level keeps its own background even while the league
  // arena is displayed, and the arena wins over the meta option.
  if (CurrentDifficulty() == LevelDifficulty::CI) return _catalog->connectItemsGameModeBackgroundSprite;
  if (HasEndlessLeagueDisplay()) return _catalog->endlessLeagueInGameBackgroundSprite;
  if (MetaSceneRemoteSettings::GetMetaOption() == MetaOptions::None || !_metaSceneInformation)
    return _catalog->nonMetaInGameBackgroundSprite;
  const MetaSceneInformation& scene = *_metaSceneInformation;
  return scene.useCustomInGameBackgroundSprite ? scene.customInGameBackgroundSprite : scene.backgroundSprite;
}

std::vector<std::shared_ptr<MenuRewardsData>> MetaSceneManager::GetMetaSceneMenuRewardDatas() const {
  if (!PlayableScene()) return {};
  return Common::Utils::GetMenuRewardsDatas(PlayableScene()->metaSceneRewardInformation.ToAmounts(), false);
}

// The menu closes first and the purchase runs as the callback of that. The block travels along: a
// refused purchase reopens the menu and then releases it, a successful one hands it to
// OnTaskAnimationComplete.
void MetaSceneManager::OnRequestMetaSceneTaskComplete(int taskId) {
  LeaveEndlessLeagueDisplay();
  const auto block = MenuBlock::Begin(MainMenuScrollBlockReasons::RequestMetaSceneTaskComplete);
  const Action<bool, bool> onResult(this, [this, block](bool isSuccess, bool) {
    if (!isSuccess) Signals::Get<RequestMainMenuOpenAnimation>().Dispatch({this, [block] { block->Set(false); }});
  });
  const Action<> purchase(this, [this, taskId, onResult, block] {
    PurchaseMetaSceneTask(taskId, onResult, {this, [this, taskId, block] { OnTaskAnimationComplete(taskId, block); }});
  });
  Signals::Get<RequestMainMenuCloseAnimation>().Dispatch(purchase);
}

void MetaSceneManager::PurchaseMetaSceneTask(int taskId, const Action<bool, bool>& onComplete,
                                             const Action<>& onAnimComplete) {
  // Every early exit goes through here, so `onComplete` is always answered.
  // OnRequestMetaSceneTaskComplete depends on it to reopen the menu. `onAnimComplete` is not
  // called after a refusal.
  const auto refuse = [&](const std::string& error = {}) {
    if (!error.empty()) Log::Error(error);
    onComplete(false, false);
  };
  if (MetaSceneRemoteSettings::GetMetaOption() != MetaOptions::Full) return refuse();
  if (IsTaskCompleted(taskId))
    return refuse(Format("MetaSceneTaskInformation is already completed with given id : {}", taskId));
  if (!PlayableScene()) return refuse("MetaSceneInformation is null");
  const MetaSceneTaskInformation* task = PlayableScene()->GetMetaSceneTaskInformationByTaskId(taskId);
  if (!task) return refuse();
  if (GlobalSaveData::PlayerStar() < task->cost)
    return refuse(Format("Not enough currency to purchase MetaSceneTaskInformation with given id : {}", taskId));

  PayForTask(*task);
  // The task id must be recorded during this call and not when the animation ends, because
  // IsSceneCompleted reads the saved ids right below.
  MetaSceneUtils::CompleteTaskByTaskId(*PlayableScene(), _homeStage, taskId,
                                       {.shouldSendTaskCompleteSignal = true, .onComplete = onAnimComplete});
  if (IsSceneCompleted()) {
    TryLoadingNextMetaScenes();
    GrantSceneReward(taskId);
  } else {
    FetchNextMetaSceneToMemoryIfNecessary();
  }
  // Comes after the reward, so that the stars, the task and the scene reward are saved together,
  // and before the caller is told of the success.
  SaveProgressNow();
  onComplete(true, IsSceneCompleted());
}

// Needs a loaded record and does not look at the balance, which is up to the caller. The last text
// identifies the purchase by scene and task, such as "task/A3/4", and leaves out the version of
// the scene.
void MetaSceneManager::PayForTask(const MetaSceneTaskInformation& task) {
  const std::string sceneId = _metaSceneInformation->GetVersionIndependentId();
  // Another device may have bought it too.
  GlobalSaveData::DecreaseStar(task.cost,
                               DiffInfo{DiffReason::meta, DiffReasonAction::meta_purchase, sceneId, task.taskId,
                                        Format("task/{}/{}", sceneId, task.taskId)},
                               true);
}

// Must run while the finished scene is still the current one, since the reason is built from its
// id. The text "place/..." leaves out the last task, so it is the same whichever task finished the
// scene. The rewards are granted here, before StartMetaSceneFinishSequence shows them.
void MetaSceneManager::GrantSceneReward(int lastTaskId) {
  const DiffInfo reason{DiffReason::meta, DiffReasonAction::meta_scene_complete,
                        MetaSceneSaveData::CurrentMetaSceneId(), lastTaskId,
                        "place/" + MetaSceneSaveData::CurrentMetaSceneId()};
  Common::Utils::SaveRewards(GetMetaSceneMenuRewardDatas(), true, reason, true);
  MetaSceneSaveData::SetIsDialogueDue(true);
}

void MetaSceneManager::OnTaskAnimationComplete(int taskId, const std::shared_ptr<MenuBlock>& menuBlock) {
  AudioManager::Play(Audio::AudioEnum::MetaTaskAnimationComplete);
  // Runs as the callback of the opening animation, because the progress bar and the popup it
  // drives belong to the main menu.
  const Action<> showProgress(this, [this, taskId, menuBlock] { ShowTaskProgress(taskId, menuBlock); });
  Common::Utils::DelayedCall(
      1, {this, [showProgress] { Signals::Get<RequestMainMenuOpenAnimation>().Dispatch(showProgress); }});
}

// A trail flies from the new item to the progress bar, the bar fills, and the task popup ticks the task off.
void MetaSceneManager::ShowTaskProgress(int taskId, const std::shared_ptr<MenuBlock>& menuBlock) {
  // The steps are defined from last to first, because each captures the one that follows it.
  const Action<> reopenPopup(this, [this, taskId, menuBlock] {
    // A completed scene keeps the menu blocked. The block goes on with the popup properties, and
    // StartMetaSceneFinishSequence releases the one it is given after the rewards.
    if (!IsSceneCompleted()) menuBlock->Set(false);
    Signals::Get<ShowMetaSceneTaskPopupRequested>().Dispatch(
        std::make_shared<MetaSceneTaskPopupProperties>(false, taskId, menuBlock));
  });
  const Action<> fillBar(
      this, [reopenPopup] { Signals::Get<RequestMainMenuPanelMetaSceneProgress>().Dispatch(true, reopenPopup); });
  const auto* task = PlayableScene() ? PlayableScene()->GetMetaSceneTaskInformationByTaskId(taskId) : nullptr;
  // The trail starts at the item of the task's last object, so a task needs at least one object.
  // If the item is not on the home stage, the bar fills at once and the chain still reaches the
  // popup.
  if (AMetaSceneItem* item = task ? _homeStage.Find(task->metaSceneObjects.back().metaSceneItem) : nullptr)
    item->PlayItemCompleteParticle(fillBar);
  else
    fillBar();
}

// Leaves out the scene reward even if this was the last task. CompleteCurrentScene adds it with
// GrantSceneReward.
void MetaSceneManager::CompleteTask(int taskId) {
  if (PlayableScene())
    MetaSceneUtils::CompleteTaskByTaskId(*PlayableScene(), _homeStage, taskId, {.shouldSendTaskCompleteSignal = true});
}

void MetaSceneManager::CompleteCurrentScene() {
  if (!PlayableScene() || IsSceneCompleted()) return;
  LeaveEndlessLeagueDisplay();
  int lastTaskId = 0;
  // The list is built anew after each task, because completing one can unlock others: if task 2
  // requires task 1, the first pass sees only 1 and the second sees 2. `tasks` holds copies, so
  // its front is still the same task when it is paid for after its completion.
  for (auto tasks = GetAvailableTasks(); !tasks.empty(); tasks = GetAvailableTasks()) {
    lastTaskId = tasks.front().taskId;
    CompleteTask(lastTaskId);
    PayForTask(tasks.front());
  }
  GrantSceneReward(lastTaskId);
  SaveProgressNow();
  StartMetaSceneFinishSequence(MenuBlock::Begin(MainMenuScrollBlockReasons::RequestMetaSceneTaskComplete));
}

void MetaSceneManager::StartMetaSceneFinishSequence(const std::shared_ptr<MenuBlock>& menuBlock) {
  if (!PlayableScene()) return;
  Engine::Atlas::Get().LoadAhead("scenes/covers");  // for the popup that unlocks the next scene
  const std::string title =
      PlayableScene()->metaSceneName.Text() + "<br>" + _catalog->metaSceneCompletedLocalizedString.Text();
  // The caller's block is released only after the rewards, just before OnFinishedShowingRewards
  // sets blocks of its own. `menuBlock` may be null.
  const auto finish = [this, menuBlock] {
    if (menuBlock) menuBlock->Set(false);
    OnFinishedShowingRewards();
  };
  ShowBundle(GetMetaSceneMenuRewardDatas(), {MenuRewards::MenuRewardsAcquireType::ChestGold, title, "", true, true},
             {this, finish});
}

void MetaSceneManager::OnFinishedShowingRewards() {
  // Set before the delay, so IsCelebratingScene already holds while the menu is still closing.
  _replayBlock.Set(true);
  const Action<> replay(this, [this] {
    Signals::Get<RequestChangeVisibilityMetaSceneReplaySkipButton>().Dispatch(true);
    PlayMetaSceneFromStartToEnd({this, &MetaSceneManager::OnMetaSceneReplayFinishedForCurrentMetaScene});
  });
  // A second, shorter block that covers the delay and the closing animation. It has to be lifted
  // before the completed popup is requested.
  const auto block = InputBlock::Begin(MainMenuScrollBlockReasons::MetaSceneManagerFinishedShowingRewards);
  const Action<> celebrate(this, [replay, block] {
    block->Set(false);  // the pages stay locked until the replay has ended
    Signals::Get<RequestMetaSceneCompletedPopup>().Dispatch(replay);
    AudioManager::Play(Audio::AudioEnum::MetaSceneComplete);
  });
  Common::Utils::DelayedCall(
      1, {this, [celebrate] { Signals::Get<RequestMainMenuCloseAnimation>().Dispatch(celebrate); }});
}

// Nothing changes until the next record is there, so a failed load leaves the finished scene as it is.
void MetaSceneManager::SwitchToNextMetaScene() {
  const std::string id = GetNextMetaSceneId();
  if (_isSwitchingMetaScene || AreaAllScenesCompleted() || !PlayableScene() || id.empty()) return;
  const AssetReferenceInformation newest = GetHighestVersionNumberAndAssetReferenceForGivenMetaSceneId(id);
  // The version is captured with the request, so the number saved later is the one chosen here,
  // whatever becomes known while the scene loads. A missing record still goes to
  // OnNextMetaSceneLoaded, which clears the switching flag. Otherwise the switch waits for the
  // art.
  const Action<Record> onLoaded(this, [this, id, version = newest.versionNumber](const Record& record) {
    if (!record) return OnNextMetaSceneLoaded(id, version, nullptr);
    Engine::Atlas::Get().LoadAhead(record->ArtFolder(),
                                   {this, [=, this] { OnNextMetaSceneLoaded(id, version, record); }});
  });
  // Set before either path starts, because a built-in scene calls `onLoaded` at once. While it is
  // set, further requests are dropped, so one finished scene cannot raise the level twice.
  _isSwitchingMetaScene = true;
  if (ShouldUseBuiltInMetaSceneForMetaSceneId(id)) return onLoaded(GetBuiltInMetaSceneInformationForMetaSceneId(id));
  LoadByAddress(newest.assetReference, onLoaded);
}

void MetaSceneManager::OnNextMetaSceneLoaded(const std::string& id, int version, const Record& record) {
  _isSwitchingMetaScene = false;
  if (!record) return;
  LeaveEndlessLeagueDisplay();
  Signals::Get<RequestChangeMetaNextChapterParticleDisplayState>().Dispatch(false);
  // The task ids belong to the scene being left. If they stayed, IsSceneCompleted would count them
  // for the new scene.
  MetaSceneSaveData::ResetCompletedTaskIds();
  MetaSceneSaveData::IncrementMetaSceneLevel();
  // Must come before SetCurrentMetaSceneId, since it reads the id of the finished scene.
  MetaSceneSaveData::_completedMetaSceneIds.push_back(MetaSceneSaveData::CurrentMetaSceneId());
  MetaSceneSaveData::SetCurrentMetaSceneId(id);
  MetaSceneSaveData::SetCurrentMetaSceneVersionNumber(version);
  SaveProgressNow();
  SetCurrentMetaScene(record);
  SyncRemoteMeta(record);
  Signals::Get<MetaSceneIndexChanged>().Dispatch();
  PrepareMetaSceneItems(true);
  // Comes last, because it works with the new level and the costs of the new record.
  CheckForMissingStar();
}

void MetaSceneManager::CheckForMissingStar() {
  const auto& levels = LevelManager::Instance();
  // Before the levels are known it would seem that none is left to earn stars from.
  if (!MetaSceneRemoteSettings::CheckForMissingStarControlActive || AreaAllScenesCompleted() ||
      MetaSceneSaveData::GetMetaSceneLevel() != SceneCount() || !PlayableScene() || !levels ||
      levels->GetLevelCount() == 0)
    return;
  // A negative balance counts as zero. If the open tasks cost 10 and the player has 2 stars, 8
  // remain.
  const int remaining = GetStarCountToCompleteCurrentMetaScene() - std::max(GlobalSaveData::PlayerStar(), 0);
  // Counts one star for each level from the current one to the last, both included: at level 98 of
  // 100 that is 3.
  const int claimable = levels->GetLevelCount() - GlobalSaveData::Level() + 1;
  Log::Info("Is At Last Level ! remainingStarCountToCompleteMetaScene : {},claimableStarCount : {}", remaining,
            claimable);
  // Continuing the example, 8 - 3 = 5 stars are granted. A repeated check then finds 3 remaining
  // and 3 claimable and grants nothing. One level past the end, `claimable` is 0 and the whole
  // remainder is granted; further on it is negative and nothing is.
  if (claimable < 0 || remaining <= claimable) return;
  const int missing = remaining - claimable;
  // Another device in the same state grants the same stars.
  const std::string claimId = Format("missing-stars/{}/{}", GlobalSaveData::Level(), missing);
  GlobalSaveData::IncreaseStar(
      missing, DiffInfo{DiffReason::game_update, DiffReasonAction::star_balance, {}, {}, claimId}, true);
  SaveManager::SaveClass<GlobalSaveData>();
  Log::Info("Missing {} star is given to the user !", missing);
}

}  // namespace Game::MetaScene
