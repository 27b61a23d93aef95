#pragma once
#include "board/effects/particles/ParticlePlayback.h"
#include "board/obstacles/Obstacle.h"

// Covers its neighbours with clouds after every hit, and its own cells too when it is destroyed.
class CloudMakerObstacle : public Obstacle {
 public:
  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void ResetItem() override;
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;

  void MakeCloud(bool isBigCellsIncluded);
  void PlayIdleParticles();  // toggles them
  void StopIdleParticles() { _cloudMakerIdleParticle.Stop(); }

 private:
  void PlayIdleLoop();
  void PlaySpeedUp();
  void ApplyTimeScale();

  ParticlePlayback _cloudMakerIdleParticle;
  // Shared with the pending requests, which must also know later hits and outlive the return to the pool.
  std::shared_ptr<std::vector<int>> _cloudDamageIds;
  Engine::Tween _speedUp;
  float _timeScale = 1;

  BOOST_DESCRIBE_CLASS(CloudMakerObstacle, (Obstacle), (), (), ())
};
