#pragma once
#include <string>

#include "engine/tween/Tween.h"

namespace Engine {
class Label;
class TextBody;
}  // namespace Engine

namespace Game::Common::Utils {

// A name as players with the premium pass have it.
void MakeTextForPremiumUser(Engine::Label& text, const std::string& cosmeticKey);

// Counts up or down in a text. It shows nothing new until the delay is over.
Engine::Tween IncrementTextValue(Engine::TextBody& text, int startValue, int endValue, const std::string& textPadding,
                                 float duration, float delay);

}  // namespace Game::Common::Utils
