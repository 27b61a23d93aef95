#pragma once
#include "engine/canvas/Image.h"
#include "meta/scenes/items/MetaSceneItemPlayables.h"
#include "meta/scenes/items/SpineMetaSceneItem.h"

// A stone path whose lake fills after the stones are laid.
class ZenGardenStonePathSpineItem : public SpineMetaSceneItem {
 public:
  Ref<Engine::Image> lakeImage;

  void Play(const MetaSceneItemPlayParams& params) override;
  void OnCreated() override;

 private:
  Engine::Tween _doFadeTween;

  BOOST_DESCRIBE_CLASS(ZenGardenStonePathSpineItem, (SpineMetaSceneItem), (lakeImage), (), ())
};

// A piece that is a screen whose picture fades in.
class BarcelonaScreenPlayable : public GraphicFadeMetaSceneItemPlayable {
 public:
  Ref<Engine::Image> screenImage;

  void OnCreated() override { maskableGraphic = {screenImage}; }

  BOOST_DESCRIBE_CLASS(BarcelonaScreenPlayable, (GraphicFadeMetaSceneItemPlayable), (screenImage), (), ())
};

// A passer-by that moves by what its template says. It reports no completion, so only idle lists may name it.
class CaravanMetaSceneIdleItem : public AMetaSceneItem {
 public:
  void Play(const MetaSceneItemPlayParams&) override {}

  BOOST_DESCRIBE_CLASS(CaravanMetaSceneIdleItem, (AMetaSceneItem), (), (), ())
};
