// MetaSceneManager: showing the current scene on the home page, and replaying scenes there and in the diary.
#include <algorithm>
#include <optional>

#include "engine/canvas/RectTransform.h"
#include "engine/draw/Atlas.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "guidance/audio/AudioManager.h"
#include "meta/scenes/MetaSceneManager.h"
#include "ui/menu/home/MainMenuPanel.h"

namespace Game::MetaScene {

namespace {

// Tells when the container of a diary replay is hidden.
class DiaryReplayWatcher : public Component {
 public:
  // Set anew by each diary replay, since the watcher stays on its container while the callback
  // holds the picture folder of one scene.
  Action<> onHidden;

  // Objects cannot be destroyed while their parent is being deactivated.
  void OnDisabled() override { Common::Utils::DelayedCall(0, onHidden); }
};

// Takes the record's own order only if it lists as many ids as were passed in; the ids themselves
// are not compared. With five ids listed and three tasks given, the mismatch is logged and the
// three play in the order given.
std::vector<int> InReplayOrder(const MetaSceneInformation& record, std::vector<int> taskIds) {
  if (record.replayTaskIdOrder.empty()) return taskIds;
  std::vector<int> order = record.GetReplayTaskIds();
  if (order.size() == taskIds.size()) return order;
  Log::Error("Mismatch at meta scene replay task order : {}", record.metaSceneName.Text());
  return taskIds;
}

// The seconds after which the next task of a replay may start while this one still plays. None when it must wait:
// for the last task, for one whose items later tasks touch, and for one that does not know its duration.
std::optional<float> EarlyStartDelay(const MetaSceneInformation& record, const std::vector<int>& taskIds,
                                     std::size_t index) {
  const MetaSceneTaskInformation* task = record.GetMetaSceneTaskInformationByTaskId(taskIds[index]);
  const std::vector<int> remaining(taskIds.begin() + static_cast<std::ptrdiff_t>(index) + 1, taskIds.end());
  if (!task || remaining.empty() || record.IsGivenTaskIdWillBeHiddenByAnotherTask(task->taskId) ||
      record.IsAnyOtherTaskWillUseSameMetaSceneItem(task->taskId, remaining))
    return std::nullopt;
  // A later task can also set off a step on an item it does not own. If this task uses that item,
  // an overlap would let two steps play on it at once.
  for (const int laterId : remaining) {
    const MetaSceneTaskInformation* later = record.GetMetaSceneTaskInformationByTaskId(laterId);
    if (!later || !later->mustTriggerAnotherMetaScenesAnimations) continue;
    for (const MetaSceneItemStepIndexContainer& trigger : later->mustTriggerMetaSceneItemStepIndexContainers)
      if (task->Uses(trigger.aMetaSceneItem)) return std::nullopt;
  }
  float longest = 0;
  for (const MetaSceneObject& object : task->metaSceneObjects)
    longest = std::max(longest, object.metaSceneItem->GetAnimationDurationForGivenStep(object.customStepIndex));
  if (longest <= 0) return std::nullopt;
  // Half of the real playing time, as the replay shortens the animation by the multiplier. A
  // longest step of 4 seconds at a multiplier of 2 lasts 2 seconds, and the next task starts after
  // 4 / 2 / 2 = 1.
  return longest / 2 / ConstantsManager::UIAnimationConstants().metaSceneReplaySpeedMultiplier;
}

}  // namespace

// Rebuilds the home stage from nothing, which also abandons a running replay by changing the
// stage's generation. With the flag set, the scene stays as it was before the first purchase,
// whatever has been bought.
void MetaSceneManager::PrepareMetaSceneItems(bool ignoreOptionAndDontCompleteTasks) {
  _homeStage.DestroyAll();
  UpdateBackgroundImages();
  UpdateBackgroundFxOverlay();
  if (!_metaSceneInformation || !_homeStage.container) return;
  const MetaSceneInformation& scene = *_metaSceneInformation;
  const Vec2Int offset = scene.parentPositionOffset;
  _homeStage.container->GetRect().SetAnchoredPosition(Vec2(offset.x, offset.y));
  MetaSceneUtils::PlaceAdditionalBackgrounds(scene, *_homeStage.container,
                                             *_catalog->metaSceneAdditionalBgImageTemplate);
  MetaSceneUtils::PlaceInitialItems(scene, _homeStage);
  if (ignoreOptionAndDontCompleteTasks || MetaSceneRemoteSettings::GetMetaOption() != MetaOptions::Full ||
      !PlayableScene())
    return;
  // Each bought task jumps to its last frame. Going in order of purchase lets the steps and
  // hidings that a later task imposes on other items land on top of the earlier ones.
  for (const int taskId : MetaSceneSaveData::CompletedTaskIds())
    MetaSceneUtils::CompleteTaskByTaskId(scene, _homeStage, taskId, {.forceLastFrame = true});
}

void MetaSceneManager::UpdateBackgroundImages() {
  if (Engine::Image* image = MainMenuPanel::MetaSceneBgImage()) image->sprite = GetCurrentMetaSceneBackgroundSprite();
}

void MetaSceneManager::UpdateBackgroundFxOverlay() {
  Object* overlay = MainMenuPanel::MetaSceneBgFxOverlayTransform();
  if (!overlay) return;
  MetaSceneUtils::DestroyChildren(*overlay);
  const bool isUsed = _metaSceneInformation && _metaSceneInformation->useCustomBackgroundFxOverlay;
  if (isUsed) _metaSceneInformation->customBackgroundFxOverlay->Copy(overlay).SetActive(true);
  overlay->SetActive(isUsed);
}

void MetaSceneManager::PlayMetaSceneFromStartToEnd(const Action<>& onComplete) {
  if (!PlayableScene() || !_homeStage.container) return onComplete();
  _isReplayingCurrentMetaScene = true;
  // Only the items go: Replay puts back items but not the additional backgrounds, so those must
  // survive here.
  _homeStage.DestroyItems();
  Replay(_metaSceneInformation, _homeStage, MetaSceneSaveData::CompletedTaskIds(), onComplete);
}

void MetaSceneManager::DiaryPanelPlayMetaSceneFromStartToEnd(const Record& record, const Action<>& onComplete,
                                                             Ref<Object> container) {
  _diaryStage.container = container;
  _diaryStage.DestroyAll();
  DiaryReplayWatcher* watcher = container->Get<DiaryReplayWatcher>();
  if (!watcher) watcher = &container->Add<DiaryReplayWatcher>();
  // Only the current scene keeps its pictures in memory.
  watcher->onHidden = {this, [this, folder = record->ArtFolder()] {
                         // This runs deferred, so the container may be active again by now, with a
                         // replay on it that must not be torn down.
                         if (!_diaryStage.container || !_diaryStage.container->IsActive()) _diaryStage.DestroyAll();
                         if (!_metaSceneInformation || _metaSceneInformation->ArtFolder() != folder)
                           Engine::Atlas::Get().Unload(folder);
                       }};
  MetaSceneUtils::PlaceAdditionalBackgrounds(*record, *container, *_catalog->metaSceneAdditionalBgImageTemplate);
  std::vector<int> taskIds;
  for (const MetaSceneTaskInformation& task : record->metaSceneTaskInformations) taskIds.push_back(task.taskId);
  Replay(record, _diaryStage, std::move(taskIds), onComplete);
}

// Staging the scene again abandons the replay: its remaining callbacks see another generation and do nothing.
void MetaSceneManager::Replay(const Record& record, MetaSceneStage& stage, std::vector<int> taskIds,
                              const Action<>& onComplete) {
  taskIds = InReplayOrder(*record, std::move(taskIds));
  MetaSceneUtils::PlaceInitialItems(*record, stage);
  // The generation is read after the stage was cleared and filled, so any later clearing makes the
  // comparison fail and onComplete is dropped.
  const Action<> finish(this, [&stage, generation = stage.Generation(), onComplete] {
    if (stage.Generation() == generation) onComplete();
  });
  const Action<> finale(this, [this, record, &stage, taskIds, finish] {
    for (const int taskId : taskIds) {
      const MetaSceneTaskInformation* task = record->GetMetaSceneTaskInformationByTaskId(taskId);
      if (!task) continue;
      for (const MetaSceneObject& object : task->metaSceneObjects)
        if (AMetaSceneItem* item = stage.Find(object.metaSceneItem)) item->PlayAllMetaSceneCompletedParticle();
    }
    if (&stage == &_homeStage) AudioManager::Play(Audio::AudioEnum::MetaTaskAnimationComplete);
    Common::Utils::DelayedCall(1, finish);
  });
  CompleteMetaScenesConsecutively(record, stage, taskIds, 0, finale);
}

// Plays the task at the index and goes on to the next one by calling itself, so the calls form a
// chain that ends when the index passes the last task. An empty list goes straight to onComplete.
void MetaSceneManager::CompleteMetaScenesConsecutively(const Record& record, MetaSceneStage& stage,
                                                       const std::vector<int>& taskIds, std::size_t currentTaskIndex,
                                                       const Action<>& onComplete) {
  if (currentTaskIndex >= taskIds.size()) return onComplete();
  const std::optional<float> earlyStart = EarlyStartDelay(*record, taskIds, currentTaskIndex);
  // After an early start this task may outlast all later ones, so the end waits for both.
  const Action<> onPartComplete(
      this, [onComplete, &stage, generation = stage.Generation(), parts = std::make_shared<int>(earlyStart ? 2 : 1)] {
        // Take tasks A and B, where A allows an early start. A counts 2 parts: its own animation
        // and the chain from B on. B is last, so it counts 1, and its end takes A from 2 to 1. The
        // end of A's animation makes it 0 and calls onComplete; the reverse order gives the same
        // result.
        if (stage.Generation() == generation && --*parts == 0) onComplete();
      });
  const Action<> next(this, [=, this, &stage, generation = stage.Generation()] {
    if (stage.Generation() == generation)
      CompleteMetaScenesConsecutively(record, stage, taskIds, currentTaskIndex + 1, onPartComplete);
  });
  if (earlyStart) Common::Utils::DelayedCall(*earlyStart, next);
  // With an early start the timer above moves the chain on, and the end of the animation only
  // counts as a part. Otherwise the end of the animation moves it on.
  MetaSceneUtils::CompleteTaskByTaskId(*record, stage, taskIds[currentTaskIndex],
                                       {.isPlayingForReplay = true, .onComplete = earlyStart ? onPartComplete : next});
}

void MetaSceneManager::OnMetaSceneReplaySkipButtonClicked() {
  if (!_isReplayingCurrentMetaScene) return;
  // Restaging changes the generation, so the replay's own callback will not come. That is why the
  // finish is called by hand next. It clears the flag, so a second click does nothing.
  PrepareMetaSceneItems(false);
  OnMetaSceneReplayFinishedForCurrentMetaScene();
}

void MetaSceneManager::OnMetaSceneReplayFinishedForCurrentMetaScene() {
  _isReplayingCurrentMetaScene = false;
  Signals::Get<RequestChangeVisibilityMetaSceneReplaySkipButton>().Dispatch(false);
  const Action<> markNextChapter(this, [this] {
    if (!AreaAllScenesCompleted()) Signals::Get<RequestChangeMetaNextChapterParticleDisplayState>().Dispatch(true);
  });
  const Action<> restoreHomePage(this, [this, markNextChapter] {
    // Cleared only here, after any dialogue has ended, so the dialogue counts as due for as long
    // as it is playing.
    MetaSceneSaveData::SetIsDialogueDue(false);
    Signals::Get<RequestMainMenuPanelMetaSceneProgress>().Dispatch(false, nullptr);
    Signals::Get<RequestMainMenuOpenAnimation>().Dispatch(markNextChapter);
    _replayBlock.Set(false);
  });
  // The home page returns after the dialogue if the scene has one and dialogues are enabled, and
  // otherwise at once. Both ways must run restoreHomePage, which also lifts the replay block.
  if (MetaSceneRemoteSettings::MetaHasDialog() && PlayableScene() && PlayableScene()->dialog)
    PlayableScene()->dialog->Play({.OnComplete = restoreHomePage});
  else
    restoreHomePage();
}

}  // namespace Game::MetaScene
