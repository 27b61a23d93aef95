/*
 * Registers three scenery items and keeps the lake of the stone path transparent from creation
 * until a play fades it in after a delay, or shows it at once when the last frame is forced.
 */
#include "meta/scenes/items/SceneryItems.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"

ENGINE_COMPONENT(ZenGardenStonePathSpineItem);
ENGINE_COMPONENT(BarcelonaScreenPlayable);
ENGINE_COMPONENT(CaravanMetaSceneIdleItem);

void ZenGardenStonePathSpineItem::OnCreated() {
  SpineMetaSceneItem::OnCreated();
  lakeImage->color = {1, 1, 1, 0};
}

void ZenGardenStonePathSpineItem::Play(const MetaSceneItemPlayParams& params) {
  constexpr float LakeDelay = 1.32f, LakeFadeDuration = 1;
  // A fade still running from an earlier play would go on changing the colour set below.
  _doFadeTween.Kill();
  if (BeginPlay(params).forceLastFrame)
    lakeImage->color = Color::White;
  else
    _doFadeTween = Engine::Tweens::Fade(*lakeImage, 1, LakeFadeDuration).SetDelay(LakeDelay);
  SpineMetaSceneItem::Play(params);
}
