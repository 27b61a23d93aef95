#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"
#include "engine/text/LocalisedText.h"
#include "foundation/economy/EventTypeAmount.h"
#include "foundation/records/ViewRecords.h"
#include "meta/scenes/items/AMetaSceneItem.h"

BOOST_DEFINE_ENUM_CLASS(MetaSceneItemType, Spine, Dialog)

// The placement of one scene item by a task.
struct MetaSceneObject {
  int metaSceneItemsSortingOrder = 0;  // a higher one is drawn over a lower one
  Ref<AMetaSceneItem> metaSceneItem;   // a template; all tasks that name it share one placed copy
  int customStepIndex = 0;
  bool useCustomPosition = false;
  Vec3 position;
  bool shouldBePlaceInSceneBeforeTask = false;  // shows its first frame until the task is bought
};
BOOST_DESCRIBE_STRUCT(MetaSceneObject, (),
                      (metaSceneItemsSortingOrder, metaSceneItem, customStepIndex, useCustomPosition, position,
                       shouldBePlaceInSceneBeforeTask))

// A step of another item that a task triggers.
struct MetaSceneItemStepIndexContainer {
  Ref<AMetaSceneItem> aMetaSceneItem;
  int stepIndex = 0;
};
BOOST_DESCRIBE_STRUCT(MetaSceneItemStepIndexContainer, (), (aMetaSceneItem, stepIndex))

// One thing that the player can buy with stars.
struct MetaSceneTaskInformation {
  int taskId = 0;
  int cost = 0;
  std::string taskDescription;  // a term
  Engine::Sprite sprite;
  std::vector<MetaSceneObject> metaSceneObjects;  // never empty
  bool mustHideAnotherMetaSceneItem = false;
  std::vector<Ref<AMetaSceneItem>> metaSceneItemsToHide;
  bool mustTriggerAnotherMetaScenesAnimations = false;
  std::vector<MetaSceneItemStepIndexContainer> mustTriggerMetaSceneItemStepIndexContainers;
  std::vector<int> prerequisiteIds;

  MetaSceneTaskInformation Clone() const { return *this; }
  void OnPropertyChanged() const;  // for editors
  bool Uses(const Ref<AMetaSceneItem>& itemTemplate) const;
};
BOOST_DESCRIBE_STRUCT(MetaSceneTaskInformation, (),
                      (taskId, cost, taskDescription, sprite, metaSceneObjects, mustHideAnotherMetaSceneItem,
                       metaSceneItemsToHide, mustTriggerAnotherMetaScenesAnimations,
                       mustTriggerMetaSceneItemStepIndexContainers, prerequisiteIds))

// An item that is in the scene from the start and only idles.
struct MetaSceneIdleItemInformation {
  Ref<AMetaSceneItem> metaSceneItem;
  bool shouldShowSortingOrderValue = false;
  int sortingOrderValue = 0;

  int SortingOrder() const { return shouldShowSortingOrderValue ? sortingOrderValue : -99; }
};
BOOST_DESCRIBE_STRUCT(MetaSceneIdleItemInformation, (), (metaSceneItem, shouldShowSortingOrderValue, sortingOrderValue))

// What the player gets for a finished scene. Timed amounts are minutes.
struct MetaSceneRewardInformation {
  std::vector<Game::Common::RewardContainer> rewardInformations;

  MetaSceneRewardInformation Clone() const { return *this; }
  std::vector<Game::MenuRewards::EventTypeAmount> ToAmounts() const;
};
BOOST_DESCRIBE_STRUCT(MetaSceneRewardInformation, (), (rewardInformations))

// A still picture that is sorted among the items of a scene.
struct AdditionalBackgroundEditor {
  Engine::Sprite sprite;
  Vec2 position;
  int sortingOrder = 0;
  Vec2 size{100, 100};
  std::shared_ptr<Engine::Material> customMaterial;

  void OnPropertyChanged() const;  // for editors
};
BOOST_DESCRIBE_STRUCT(AdditionalBackgroundEditor, (), (sprite, position, sortingOrder, size, customMaterial))

// One version of one scene, as the designer wrote it in its asset.
class MetaSceneInformation {
 public:
  std::string id;  // "A3", or with a version "A3_v2"
  Engine::LocalisedText metaSceneName;
  Engine::Sprite backgroundSprite;
  Vec2Int parentPositionOffset;
  bool useCustomInGameBackgroundSprite = false;
  Engine::Sprite customInGameBackgroundSprite;
  bool useCustomBackgroundFxOverlay = false;
  Ref<Object> customBackgroundFxOverlay;
  std::vector<MetaSceneIdleItemInformation> idleMetaSceneItemInformations;
  std::vector<MetaSceneTaskInformation> metaSceneTaskInformations;
  Ref<AMetaSceneItem> dialog;
  MetaSceneRewardInformation metaSceneRewardInformation;
  std::vector<AdditionalBackgroundEditor> additionalBackgrounds;
  std::string replayTaskIdOrder;  // "3,1,2"; may be empty

  std::string GetVersionIndependentId() const { return id.substr(0, id.find("_v")); }
  // The folder of its art, which has atlas pages of its own: "scenes/harbour".
  std::string ArtFolder() const;

  const MetaSceneTaskInformation* GetMetaSceneTaskInformationByTaskId(int taskId) const;
  bool IsGivenTaskIdWillBeHiddenByAnotherTask(int taskId) const;
  bool IsAnyOtherTaskWillUseSameMetaSceneItem(int taskId, const std::vector<int>& remainingTaskIds) const;
  // Empty unless the order names as many tasks as the scene has.
  std::vector<int> GetReplayTaskIds() const;

  BOOST_DESCRIBE_CLASS(MetaSceneInformation, (),
                       (id, metaSceneName, backgroundSprite, parentPositionOffset, useCustomInGameBackgroundSprite,
                        customInGameBackgroundSprite, useCustomBackgroundFxOverlay, customBackgroundFxOverlay,
                        idleMetaSceneItemInformations, metaSceneTaskInformations, dialog, metaSceneRewardInformation,
                        additionalBackgrounds, replayTaskIdOrder),
                       (), ())
};
