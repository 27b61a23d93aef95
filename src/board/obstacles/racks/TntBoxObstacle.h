#pragma once
#include "board/obstacles/Obstacle.h"
#include "board/obstacles/racks/TntBoxDynamite.h"

// A box of up to eight coloured dynamites. Each hit lights one, and the last one blasts the whole board.
class TntBoxObstacle : public Obstacle {
 public:
  // Set by the template. There is one pair of lights per spot.
  Ref<Object> spotsParent, dynamiteParent;
  Ref<Object> rotateTransform;
  std::vector<Ref<Object>> _nonDamagedLights, _damagedLights;

  const std::vector<Ref<TntBoxDynamite>>& Dynamites() const { return _dynamites; }

  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void OnSentBackToPool() override;
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;
  void TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) override;
  void PlayNotLinkableAnimation(bool shouldResetToOneVisualSpriteRendererScale) override;
  bool GetCustomTargetCount(int& count) const override;
  std::vector<Engine::Renderer*> GetRenderersForTutorial() const override;
  void PreMoveToUILayerForTutorial() override;
  void AfterMoveToUILayerForTutorial() override;

 private:
  static constexpr int SpotCount = 8;

  int CountRecordedDynamites() const;
  const std::vector<int>& GetCorrespondingSpotsFromMeta(int count) const;
  void ArrangeSpots(int spotCount);
  void AddDynamite(DynamiteColor color, int spot);
  DynamiteColor GetRandomColor() const;
  void SendDynamitesToPool();
  void SetLights(int spot, bool isDamaged);

  void OnHitAction(TntBoxDynamite& dynamite, const ItemDamageParams& itemDamageParams);
  void LightFuse(const ItemDamageParams& itemDamageParams);
  void PreExplosionAnim();
  void PlayOnDestroyShakeAnimation();

  std::vector<Ref<TntBoxDynamite>> _dynamites;
  TntBoxObstacleExtra _extra;
  std::vector<PieceType> _randomPiecesList;
  Engine::Tween _blink, _destroyShake;

  BOOST_DESCRIBE_CLASS(TntBoxObstacle, (Obstacle),
                       (spotsParent, dynamiteParent, rotateTransform, _nonDamagedLights, _damagedLights), (), ())
};
