/*
 * Swaps the sprite of a coin and its shadow on a timer. Enabling restarts the count, and disabling
 * goes back to the first sprite.
 */
#pragma once
#include <vector>

#include "engine/canvas/Image.h"
#include "foundation/Names.h"

// Spins a coin image on a screen.
class CoinSpinner : public Component {
 public:
  // The least time between two sprites; a longer frame stretches it.
  float iconChangeDuration = 0.01667f;
  Ref<Engine::Image> coinImage, shadowImage;  // the shadow is optional
  std::vector<Engine::Sprite> sprites;
  bool isUnscaledTime = false;

  void OnCreated() override { Show(_currentIndex); }
  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override { Show(0); }

 private:
  void Show(std::size_t index);

  float _passedTime = 0;
  // The sprite to show next, not the one on view. It may equal the list's size until the next step
  // wraps it.
  std::size_t _currentIndex = 0;

  BOOST_DESCRIBE_CLASS(CoinSpinner, (Component), (iconChangeDuration, coinImage, shadowImage, sprites, isUnscaledTime),
                       (), ())
};
