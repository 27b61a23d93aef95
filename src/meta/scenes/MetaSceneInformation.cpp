/*
 * Answers questions about a scene from its task lists without changing them: which task has an id,
 * whether tasks hide or share items, and in what order to replay them. The questions about items
 * first look up the task, give false for an unknown id, and then compare item templates.
 */
#include "meta/scenes/MetaSceneInformation.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/utils/Lists.h"

void MetaSceneTaskInformation::OnPropertyChanged() const { Signals::Get<MetaSceneTaskInformationChanged>().Dispatch(); }

void AdditionalBackgroundEditor::OnPropertyChanged() const {
  Signals::Get<MetaSceneTaskInformationChanged>().Dispatch();
}

bool MetaSceneTaskInformation::Uses(const Ref<AMetaSceneItem>& itemTemplate) const {
  return std::ranges::any_of(metaSceneObjects,
                             [&](const MetaSceneObject& object) { return object.metaSceneItem == itemTemplate; });
}

std::vector<Game::MenuRewards::EventTypeAmount> MetaSceneRewardInformation::ToAmounts() const {
  std::vector<Game::MenuRewards::EventTypeAmount> amounts;
  for (const auto& reward : rewardInformations) amounts.push_back({reward.eventRewardType, reward.amount});
  return amounts;
}

std::string MetaSceneInformation::ArtFolder() const {
  if (!backgroundSprite) return {};
  const std::string& name = backgroundSprite.Name();
  // Cuts the name at its last slash, so "scenes/a/back" gives "scenes/a". Without a slash, rfind
  // returns npos and the whole name is kept.
  return name.substr(0, name.rfind('/'));
}

// The result points into the task list, so it must not be kept across changes to that list. If an
// id occurs twice, the first task wins.
const MetaSceneTaskInformation* MetaSceneInformation::GetMetaSceneTaskInformationByTaskId(int taskId) const {
  const auto found = std::ranges::find(metaSceneTaskInformations, taskId, &MetaSceneTaskInformation::taskId);
  return found == metaSceneTaskInformations.end() ? nullptr : &*found;
}

bool MetaSceneInformation::IsGivenTaskIdWillBeHiddenByAnotherTask(int taskId) const {
  const MetaSceneTaskInformation* given = GetMetaSceneTaskInformationByTaskId(taskId);
  if (!given) return false;
  for (const MetaSceneTaskInformation& task : metaSceneTaskInformations) {
    // Entries in the hide list count only while this flag is set.
    if (!task.mustHideAnotherMetaSceneItem) continue;
    for (const Ref<AMetaSceneItem>& hidden : task.metaSceneItemsToHide)
      if (given->Uses(hidden)) return true;
  }
  return false;
}

bool MetaSceneInformation::IsAnyOtherTaskWillUseSameMetaSceneItem(int taskId,
                                                                  const std::vector<int>& remainingTaskIds) const {
  const MetaSceneTaskInformation* given = GetMetaSceneTaskInformationByTaskId(taskId);
  if (!given) return false;
  for (const MetaSceneTaskInformation& task : metaSceneTaskInformations) {
    // Skips the given task, which would always match its own items, and tasks that are not among
    // the remaining ones.
    if (task.taskId == taskId || !Game::Common::Contains(remainingTaskIds, task.taskId)) continue;
    for (const MetaSceneObject& object : task.metaSceneObjects)
      if (given->Uses(object.metaSceneItem)) return true;
  }
  return false;
}

std::vector<int> MetaSceneInformation::GetReplayTaskIds() const {
  const std::vector<std::string_view> parts = Engine::Split(replayTaskIdOrder, ',');
  // The order has to name as many tasks as the scene has. With three tasks, "3, 1, 2" gives 3, 1,
  // 2, while "3, 1" gives an empty list.
  if (parts.size() != metaSceneTaskInformations.size()) return {};
  std::vector<int> ids;
  // A part that is not a number becomes 0 instead of being dropped, so the list keeps its length
  // and the other ids their places.
  for (const std::string_view part : parts) ids.push_back(Engine::ParseNumber(Engine::Trim(part)).value_or(0));
  return ids;
}
