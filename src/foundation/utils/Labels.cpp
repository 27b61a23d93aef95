/*
 * Builds a delayed tween that counts from startValue to endValue and writes the number and its
 * padding into the text.
 */
#include "foundation/utils/Labels.h"

#include "engine/tween/Tweens.h"
#include "foundation/Names.h"

namespace Game::Common::Utils {

Engine::Tween IncrementTextValue(Engine::TextBody& text, int startValue, int endValue, const std::string& textPadding,
                                 float duration, float delay) {
  // The text must also be a Tracked, or the cast throws std::bad_cast. The padding is captured by
  // copy because the setter runs after this call.
  return Engine::Tweens::To(
             &dynamic_cast<Tracked&>(text), [startValue] { return startValue; },
             [&text, textPadding](int value) { text.text = std::to_string(value) + textPadding; }, endValue, duration)
      .SetDelay(delay);
}

}  // namespace Game::Common::Utils
