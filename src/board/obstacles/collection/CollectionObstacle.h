#pragma once
#include "board/obstacles/Obstacle.h"

// Base class of the obstacles that give one mission item per hit and retire when no mission needs it any more.
class CollectionObstacle : public Obstacle {
 public:
  bool IsFreeable() const override { return false; }
  bool CanPlayNotLinkableAnimation() const override { return canPlayNotLinkableAnimation; }
  bool CanChangeSpineSortingOrder() const override { return true; }
  bool IsDisabled() const { return isDisabled; }

  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void OnLevelMissionUpdated(const Ref<LevelMission>& levelMission, bool shouldIgnoreAnimDelay) override;
  virtual void DisableItem() = 0;

 protected:
  bool ShouldRetire() const;
  // Plays the CollectionItem clip on a separate skeleton, which may outlive the obstacle.
  void PlayCollectedItem(SpineAnimationType skeletonType, float startTime) const;
  // Flies the item's mission sprite from the obstacle to the mission panel.
  void FlyToMission(int itemId, int column, Vec2 offset, Vec2 startScale) const;

  bool canPlayNotLinkableAnimation = true;
  bool isDisabled = false;

  BOOST_DESCRIBE_CLASS(CollectionObstacle, (Obstacle), (), (), ())
};
