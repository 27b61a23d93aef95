#pragma once
#include <string>

#include "engine/tween/Tween.h"

namespace Engine {
class TextBody;
}  // namespace Engine

namespace Game::Common::Utils {

// Tweens a number in a text up or down. The text is unchanged until the delay is over.
Engine::Tween IncrementTextValue(Engine::TextBody& text, int startValue, int endValue, const std::string& textPadding,
                                 float duration, float delay);

}  // namespace Game::Common::Utils
