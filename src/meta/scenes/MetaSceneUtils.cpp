/*
 * Builds a scene inside a container from the templates in its record, and plays tasks on it. Item
 * lookups go through the stage, which maps a template's object id to its one copy, so callers pass
 * templates and get copies back. CompleteTaskByTaskId is the way into playing: it finds the task,
 * places and sorts its items, plays their steps, then applies the task's effects on other items.
 * The container must be set before items are placed or sorted.
 */
#include "meta/scenes/MetaSceneUtils.h"

#include <algorithm>

#include "engine/canvas/RectTransform.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "meta/scenes/MetaSceneSaveData.h"

namespace Game::MetaScene {

namespace {

// Durations depend on the step, so each object is measured at its own. For durations 1, 3 and 3
// the result is 1, the index of the first 3.
std::size_t LongestObjectIndex(const MetaSceneTaskInformation& task) {
  const auto longest = std::ranges::max_element(task.metaSceneObjects, {}, [](const MetaSceneObject& object) {
    return object.metaSceneItem->GetAnimationDurationForGivenStep(object.customStepIndex);
  });
  return static_cast<std::size_t>(longest - task.metaSceneObjects.begin());
}

void PlayTaskObjects(const MetaSceneInformation& record, MetaSceneStage& stage, const MetaSceneTaskInformation& task,
                     const MetaSceneTaskPlay& play) {
  const float speed =
      play.isPlayingForReplay ? ConstantsManager::UIAnimationConstants().metaSceneReplaySpeedMultiplier : 1;
  // All items are placed before any plays, so one sort covers every new copy and none starts at a
  // wrong depth.
  for (const MetaSceneObject& object : task.metaSceneObjects) stage.Place(*object.metaSceneItem);
  MetaSceneUtils::UpdateSortingForMetaSceneItem(record, stage);
  const std::size_t longest = LongestObjectIndex(task);
  for (std::size_t i = 0; i < task.metaSceneObjects.size(); ++i) {
    const MetaSceneObject& object = task.metaSceneObjects[i];
    AMetaSceneItem& item = stage.Place(*object.metaSceneItem);
    if (object.useCustomPosition) item.GetTransform().SetLocalPosition(object.position);
    item.GetObject().SetActive(true);
    item.Play({.stepIndex = object.customStepIndex,
               .isPlayingForReplay = play.isPlayingForReplay,
               .playSpeedMultiplier = speed,
               .forceLastFrame = play.forceLastFrame,
               .OnComplete = i == longest ? play.onComplete : nullptr});
  }
}

void PlayTask(const MetaSceneInformation& record, MetaSceneStage& stage, const MetaSceneTaskInformation& task,
              const MetaSceneTaskPlay& play) {
  PlayTaskObjects(record, stage, task, play);
  if (task.mustTriggerAnotherMetaScenesAnimations) {
    for (const MetaSceneItemStepIndexContainer& trigger : task.mustTriggerMetaSceneItemStepIndexContainers) {
      // Found, not placed: an item that is not on the stage yet is skipped instead of appearing
      // early.
      AMetaSceneItem* item = stage.Find(trigger.aMetaSceneItem);
      if (!item) continue;
      item->StopIdles();
      item->Play({.stepIndex = trigger.stepIndex, .ignorePlayingCompleteParticleWhenComplete = true});
    }
  }
  if (task.mustHideAnotherMetaSceneItem) {
    // Hidden copies stay registered on the stage, so a later task that uses one gets the same copy
    // and PlayTaskObjects activates it again.
    for (const Ref<AMetaSceneItem>& hidden : task.metaSceneItemsToHide)
      if (AMetaSceneItem* item = stage.Find(hidden)) item->GetObject().SetActive(false);
  }
}

void RecordTaskCompleted(int taskId) {
  MetaSceneSaveData::SetTaskIdCompleted(taskId);
  Signals::Get<MetaSceneTaskCompleted>().Dispatch(taskId);
}

}  // namespace

AMetaSceneItem* MetaSceneStage::Find(const Ref<AMetaSceneItem>& itemTemplate) const {
  const auto found = itemTemplate ? _items.find(itemTemplate->GetObject().Id()) : _items.end();
  return found == _items.end() ? nullptr : found->second.Get();
}

AMetaSceneItem& MetaSceneStage::Place(const AMetaSceneItem& itemTemplate) {
  Ref<AMetaSceneItem>& placed = _items[itemTemplate.GetObject().Id()];
  if (!placed) placed = itemTemplate.GetObject().Copy(&*container).Get<AMetaSceneItem>();
  return *placed;
}

void MetaSceneStage::DestroyItems() {
  ++_generation;
  // The map is emptied before the first item is destroyed, so a lookup made meanwhile cannot
  // return a dying item.
  for (const auto& [id, item] : std::exchange(_items, {}))
    if (item) item->GetObject().DestroyNow();
}

void MetaSceneStage::DestroyAll() {
  DestroyItems();
  if (container) MetaSceneUtils::DestroyChildren(*container);
}

void MetaSceneUtils::DestroyChildren(Object& parent) {
  // Counts down because each destroyed child leaves the list: going up from three children,
  // removing 0 would move 1 into its place and skip it.
  for (int i = parent.ChildCount() - 1; i >= 0; --i) parent.Child(i).DestroyNow();
}

void MetaSceneUtils::CompleteTaskByTaskId(const MetaSceneInformation& record, MetaSceneStage& stage, int taskId,
                                          const MetaSceneTaskPlay& play) {
  const MetaSceneTaskInformation* task = record.GetMetaSceneTaskInformationByTaskId(taskId);
  if (!task) {
    Log::Warning("No TaskId found : {} for metaScene : {}", taskId, record.metaSceneName.Text());
    // The callback still runs, so a replay goes on past an unknown id. The id is not recorded as
    // completed.
    return play.onComplete();
  }
  if (stage.container)
    PlayTask(record, stage, *task, play);
  else
    play.onComplete();
  // Recorded as soon as the play has been started, not when it ends, so progress does not depend
  // on the animation reaching its end. This also holds without a container.
  if (play.shouldSendTaskCompleteSignal) RecordTaskCompleted(taskId);
}

void MetaSceneUtils::PlaceInitialItems(const MetaSceneInformation& record, MetaSceneStage& stage) {
  for (const MetaSceneIdleItemInformation& idle : record.idleMetaSceneItemInformations) {
    AMetaSceneItem& item = stage.Place(*idle.metaSceneItem);
    // The mark decides how UpdateSortingForMetaSceneItem looks up the item's order: among the idle
    // items or among the tasks.
    item.SetIdleMetaSceneItem();
    item.PlayIdle();
  }
  for (const MetaSceneTaskInformation& task : record.metaSceneTaskInformations)
    for (const MetaSceneObject& object : task.metaSceneObjects)
      if (object.shouldBePlaceInSceneBeforeTask) PlaceFirstFrameOfItem(object, stage);
  UpdateSortingForMetaSceneItem(record, stage);
}

void MetaSceneUtils::PlaceFirstFrameOfItem(const MetaSceneObject& object, MetaSceneStage& stage) {
  AMetaSceneItem& item = stage.Place(*object.metaSceneItem);
  item.GetObject().SetActive(true);
  item.PlayFirstFrameOnly();
}

void MetaSceneUtils::PlaceAdditionalBackgrounds(const MetaSceneInformation& record, Object& container,
                                                const MetaSceneAdditionalBgImage& imageTemplate) {
  std::vector<std::pair<Object*, int>> placed;
  for (const AdditionalBackgroundEditor& source : record.additionalBackgrounds) {
    const auto& copy = *imageTemplate.GetObject().Copy(&container).Get<MetaSceneAdditionalBgImage>();
    AdditionalBackground& background = copy.AdditionalBackground();
    // Kept on the copy because later sorts read the order from this component, not from the
    // record.
    background.sortingOrder = source.sortingOrder;
    background.position = source.position;
    background.sprite = source.sprite;
    background.size = source.size;
    Engine::Image& image = copy.Image();
    image.GetRect().SetSize(source.size);
    image.GetRect().SetAnchoredPosition(source.position);
    image.sprite = source.sprite;
    if (source.customMaterial) image.material = source.customMaterial;
    placed.emplace_back(&copy.GetObject(), source.sortingOrder);
  }
  SortByOrder(std::move(placed));
}

void MetaSceneUtils::UpdateSortingForMetaSceneItem(const MetaSceneInformation& record, const MetaSceneStage& stage) {
  std::vector<std::pair<Object*, int>> children;
  for (int i = 0; i < stage.container->ChildCount(); ++i) {
    Object& child = stage.container->Child(i);
    const AMetaSceneItem* item = child.Get<AMetaSceneItem>();
    int index = 0;
    if (!item) {
      if (const auto* background = child.Get<AdditionalBackground>())
        children.emplace_back(&child, background->sortingOrder);
    } else if (item->IsIdleMetaSceneItem()) {
      if (const auto* idle = GetMetaSceneIdleItemInformationFromMetaSceneItem(record, stage, *item))
        children.emplace_back(&child, idle->SortingOrder());
    } else if (const auto* task = GetMetaSceneTaskInformationFromMetaSceneItem(record, stage, *item, index)) {
      // The index comes from the lookup in the condition. An item used by several tasks takes the
      // order from its first use in the record.
      children.emplace_back(&child, task->metaSceneObjects[index].metaSceneItemsSortingOrder);
    }
  }
  SortByOrder(std::move(children));
}

// The record holds templates while the item is a placed copy, so each template is resolved through
// the stage before comparing. The index has a meaning only with a non-null result; on failure it
// is 0.
const MetaSceneTaskInformation* MetaSceneUtils::GetMetaSceneTaskInformationFromMetaSceneItem(
    const MetaSceneInformation& record, const MetaSceneStage& stage, const AMetaSceneItem& item,
    int& metaSceneObjectIndex) {
  for (const MetaSceneTaskInformation& task : record.metaSceneTaskInformations) {
    for (metaSceneObjectIndex = 0; metaSceneObjectIndex < std::ssize(task.metaSceneObjects); ++metaSceneObjectIndex)
      if (stage.Find(task.metaSceneObjects[metaSceneObjectIndex].metaSceneItem) == &item) return &task;
  }
  metaSceneObjectIndex = 0;
  return nullptr;
}

const MetaSceneIdleItemInformation* MetaSceneUtils::GetMetaSceneIdleItemInformationFromMetaSceneItem(
    const MetaSceneInformation& record, const MetaSceneStage& stage, const AMetaSceneItem& item) {
  for (const MetaSceneIdleItemInformation& idle : record.idleMetaSceneItemInformations)
    if (stage.Find(idle.metaSceneItem) == &item) return &idle;
  return nullptr;
}

void MetaSceneUtils::SortByOrder(std::vector<std::pair<Object*, int>> childrenWithOrders) {
  // Orders 5, 2 and 5 put the second child at index 0, the first at 1 and the third at 2. Indices
  // are given from the front, so setting one does not move those already set.
  std::ranges::stable_sort(childrenWithOrders, {}, &std::pair<Object*, int>::second);
  int index = 0;
  for (const auto& [child, order] : childrenWithOrders) child->SetSiblingIndex(index++);
}

}  // namespace Game::MetaScene
