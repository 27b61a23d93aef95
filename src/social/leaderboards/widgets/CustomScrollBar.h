#pragma once
#include "engine/canvas/CanvasGroup.h"
#include "engine/tween/Tween.h"
#include "ui/widgets/images/MirroredSlicedImage.h"
#include "ui/widgets/scroll/IndependentScrollBar.h"

// The scroll bar of a long leaderboard. It can be seen only while the list moves or the handle is held, and looks
// different while it is held.
class CustomScrollBar : public IndependentScrollBar {
 public:
  Ref<Engine::CanvasGroup> canvasGroup;
  Ref<MirroredSlicedImage> image;  // of the handle
  Engine::Sprite defaultSprite, holdSprite;

  void ShowScrollBar();
  void FadeOutScrollBar();

  void OnCreated() override;
  void OnLate() override;

 private:
  void OnHeld(bool isHeld);

  float _lastVal = 1;
  bool _isHeld = false;
  Engine::Tween _fadeTween;
  BOOST_DESCRIBE_CLASS(CustomScrollBar, (IndependentScrollBar), (canvasGroup, image, defaultSprite, holdSprite), (), ())
};
