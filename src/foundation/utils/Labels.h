#pragma once
#include <string>

#include "engine/tween/Tween.h"

namespace Engine {
class TextBody;
}  // namespace Engine

namespace Game::Common::Utils {

// Counts up or down in a text. It shows nothing new until the delay is over.
Engine::Tween IncrementTextValue(Engine::TextBody& text, int startValue, int endValue, const std::string& textPadding,
                                 float duration, float delay);

}  // namespace Game::Common::Utils
