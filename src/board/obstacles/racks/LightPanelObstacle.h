#pragma once
#include "board/level/CellExtras.h"
#include "board/obstacles/Obstacle.h"
#include "board/obstacles/racks/LightPanelLightPiece.h"

// A 2 x 2 panel with one bulb per cell. A hit damages only the bulb of its cell, so one explosion can hit all four.
class LightPanelObstacle : public Obstacle {
 public:
  Ref<Object> spotsParent;  // set by the template; its children are in the order of LightPanelLightPieceLocation

  LightPanelLightPiece* BulbAt(Vec2Int location) const;

  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void ResetItem() override;
  bool IsSpentAt(Vec2Int location) const override;
  bool CanTakeDamage(DamageType damageType, int damageId, bool includeNonDamageAnimationCase) const override;
  bool CanTakeDamageOtherCellAtSameTime(const Cell*) const override { return true; }
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;
  int GetPropellerPriorityPoint(int locationX, int locationY) const override;
  std::vector<Engine::Renderer*> GetRenderersForTutorial() const override;

 private:
  void ArrangeSpots(const LightPanelObstacleExtra& extra);
  void SendLightPiecesToPool();

  std::vector<Ref<LightPanelLightPiece>> _bulbs;

  BOOST_DESCRIBE_CLASS(LightPanelObstacle, (Obstacle), (spotsParent), (), ())
};
