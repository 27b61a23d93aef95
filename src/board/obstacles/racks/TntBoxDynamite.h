#pragma once
#include "board/effects/particles/ParticlePlayback.h"
#include "board/level/CellExtras.h"
#include "board/pool/APoolable.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/tween/Tween.h"

// One coloured stick of dynamite in a TNT box.
class TntBoxDynamite : public APoolable {
 public:
  // Set by the template. The sprites are in the order blue, green, purple, red, yellow.
  Ref<Engine::SpriteRenderer> spriteRenderer;
  std::vector<Engine::Sprite> dynamiteSprites, damagedDynamiteSprites;

  PieceType pieceType = {};
  bool IsHit = false;  // its fuse burns
  int Spot = 0;        // counted from 0; also the index of its pair of lights

  void Initialize(DynamiteColor color, int spot, Object& parent, Vec3 position);
  void SetHit();
  void PlayHitTween();
  void PlayIdleParticles();
  void StopIdleParticles() { _tntDynamiteIdleParticle.Stop(); }
  void PlaySingleDamageParticles();
  void StopSingleDamageParticles() { _singleDamageParticle.Stop(); }
  Engine::Renderer* GetRenderer() const { return spriteRenderer.Get(); }
  void OnSentBackToPool() override;

 private:
  static constexpr Vec3 _onHitPunchVector{0, 0, -10};

  void SetSprite(const std::vector<Engine::Sprite>& sprites);

  Engine::Tween _hitTween;
  ParticlePlayback _tntDynamiteIdleParticle, _singleDamageParticle;

  BOOST_DESCRIBE_CLASS(TntBoxDynamite, (APoolable), (spriteRenderer, dynamiteSprites, damagedDynamiteSprites), (), ())
};
