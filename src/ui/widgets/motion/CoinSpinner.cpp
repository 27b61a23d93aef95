/*
 * Steps through the sprites on a timer and wraps at the end of the list.
 */
#include "ui/widgets/motion/CoinSpinner.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(CoinSpinner);

void CoinSpinner::OnEnabled() {
  _passedTime = 0;
  _currentIndex = 0;
}

void CoinSpinner::OnFrame() {
  _passedTime += isUnscaledTime ? Time::UnscaledDelta() : Time::Delta();
  if (_passedTime < iconChangeDuration) return;
  // The remainder is dropped, so a long frame still advances by just one sprite.
  _passedTime = 0;
  // Checked before use, so that a list shortened meanwhile starts over.
  if (_currentIndex >= sprites.size()) _currentIndex = 0;
  Show(_currentIndex++);
}

void CoinSpinner::Show(std::size_t index) {
  if (index >= sprites.size()) return;
  coinImage->sprite = sprites[index];
  if (shadowImage) shadowImage->sprite = sprites[index];
}
