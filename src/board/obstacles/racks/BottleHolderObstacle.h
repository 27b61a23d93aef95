#pragma once
#include "board/obstacles/Obstacle.h"
#include "board/obstacles/racks/BottleHolderBottle.h"

// A rack of up to six coloured bottles. Each hit breaks one bottle, and each bottle counts for the missions.
class BottleHolderObstacle : public Obstacle {
 public:
  // Set by the template.
  Ref<Object> spotsParent, bottlesParent;

  const std::vector<Ref<BottleHolderBottle>>& Bottles() const { return _bottles; }  // in the order of the record

  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void OnSentBackToPool() override;
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;
  void PlayNotLinkableAnimation(bool shouldResetToOneVisualSpriteRendererScale) override;
  bool GetCustomTargetCount(int& count) const override;
  std::vector<Engine::Renderer*> GetRenderersForTutorial() const override;

 private:
  const std::vector<int>& GetCorrespondingSpotsFromMeta(int spotCount) const;
  void ArrangeSpots(int spotCount);
  void SendBottlesToPool();
  void ShakeBottles();
  void OnHitAction(BottleHolderBottle& bottle, const ItemDamageParams& itemDamageParams);

  std::vector<Ref<BottleHolderBottle>> _bottles;
  BottleHolderObstacleExtra _extra;

  BOOST_DESCRIBE_CLASS(BottleHolderObstacle, (Obstacle), (spotsParent, bottlesParent), (), ())
};
