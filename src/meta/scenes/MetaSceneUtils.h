#pragma once
#include <map>

#include "engine/objects/Object.h"
#include "meta/scenes/AdditionalBackground.h"
#include "meta/scenes/MetaSceneInformation.h"

namespace Game::MetaScene {

// A container in which a scene is shown, and the one placed copy of each item template. The order of the container's
// children is their drawing order.
class MetaSceneStage {
 public:
  Ref<Object> container;

  AMetaSceneItem* Find(const Ref<AMetaSceneItem>& itemTemplate) const;  // none when it is not placed
  AMetaSceneItem& Place(const AMetaSceneItem& itemTemplate);            // copies it on first use
  void DestroyItems();                                                  // the additional backgrounds stay
  void DestroyAll();
  // Changes whenever the items are destroyed, so that callbacks of an abandoned replay can tell.
  int Generation() const { return _generation; }

 private:
  std::map<int, Ref<AMetaSceneItem>> _items;  // by the object id of the template
  int _generation = 0;
};

// How a task is played.
struct MetaSceneTaskPlay {
  bool shouldSendTaskCompleteSignal = false;  // also records the task as completed
  bool isPlayingForReplay = false;
  bool forceLastFrame = false;
  Action<> onComplete;
};

// Places, sorts and plays the items of a scene on a stage.
class MetaSceneUtils {
 public:
  // The callback goes to the item with the longest animation, the first of equals.
  static void CompleteTaskByTaskId(const MetaSceneInformation& record, MetaSceneStage& stage, int taskId,
                                   const MetaSceneTaskPlay& play);

  // Places the idle items and all that is shown before its task is bought.
  static void PlaceInitialItems(const MetaSceneInformation& record, MetaSceneStage& stage);
  static void PlaceFirstFrameOfItem(const MetaSceneObject& object, MetaSceneStage& stage);
  static void PlaceAdditionalBackgrounds(const MetaSceneInformation& record, Object& container,
                                         const MetaSceneAdditionalBgImage& imageTemplate);

  // Puts all children of the container into drawing order. Equal orders keep their sequence.
  static void UpdateSortingForMetaSceneItem(const MetaSceneInformation& record, const MetaSceneStage& stage);
  static const MetaSceneTaskInformation* GetMetaSceneTaskInformationFromMetaSceneItem(
      const MetaSceneInformation& record, const MetaSceneStage& stage, const AMetaSceneItem& item,
      int& metaSceneObjectIndex);
  static const MetaSceneIdleItemInformation* GetMetaSceneIdleItemInformationFromMetaSceneItem(
      const MetaSceneInformation& record, const MetaSceneStage& stage, const AMetaSceneItem& item);
  static void SortByOrder(std::vector<std::pair<Object*, int>> childrenWithOrders);

  static void DestroyChildren(Object& parent);
};

}  // namespace Game::MetaScene
