/*
 * Declares the pooled bottle whose colour and hit flag the holder searches when damage arrives.
 */
#pragma once
#include "board/level/CellExtras.h"
#include "board/pool/APoolable.h"
#include "engine/draw/Renderer.h"
#include "engine/tween/Tween.h"

class SpineController;

// One coloured bottle in a bottle holder.
class BottleHolderBottle : public APoolable {
 public:
  Ref<SpineController> spineController;  // set by the template
  PieceType pieceType = {};
  bool IsHit = false;

  void Initialize(BottleColor color);
  void SetHit() { IsHit = true; }
  void PlayNotLinkableAnimation();
  void PlayExplosionAnimation();
  Engine::Renderer* GetRenderer() const;
  void OnSentBackToPool() override;

 private:
  void SetColor();
  void Shake();

  // The pending shake, if there is one; it is killed before a new one is scheduled, so at most one
  // waits per bottle.
  Engine::Tween _delayedShakeTween;

  BOOST_DESCRIBE_CLASS(BottleHolderBottle, (APoolable), (spineController), (), ())
};
