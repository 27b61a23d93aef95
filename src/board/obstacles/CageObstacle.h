#pragma once
#include "board/level/CellExtras.h"
#include "board/obstacles/Obstacle.h"

// Holds a piece or an obstacle, which takes the cage's place when the cage is destroyed.
class CageObstacle : public Obstacle {
 public:
  // Set by the template.
  Ref<Engine::SpriteRenderer> cellSpriteRenderer;  // the caged item, when it has no skeleton
  Ref<Engine::SpriteRenderer> cellSpriteRendererBg;

  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void ResetItem() override;
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override { LoseHealth(itemDamageParams); }
  void TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) override;
  void HideVisual() override;
  std::vector<Engine::Renderer*> GetRenderersForTutorial() const override;

 private:
  void TakeCagedItem();
  bool ShowCagedSkeleton(const ::CellMeta& meta);
  void ShowCagedSprite(const ::CellMeta& meta);
  void ReturnCagedSkeleton();
  void ReleaseCagedItem(const ItemDamageParams& itemDamageParams);

  std::shared_ptr<CageObstacleExtra> _cageExtra;
  Ref<::SpineController> _cellSpineController;

  BOOST_DESCRIBE_CLASS(CageObstacle, (Obstacle), (cellSpriteRenderer, cellSpriteRendererBg), (), ())
};
