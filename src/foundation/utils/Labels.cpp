#include "foundation/utils/Labels.h"

#include "engine/text/Label.h"
#include "engine/tween/Tweens.h"
#include "foundation/Names.h"
#include "store/season_pass/JourneyPassEventManager.h"

namespace Game::Common::Utils {

void MakeTextForPremiumUser(Engine::Label& text, const std::string& cosmeticKey) {
  const auto* info = JourneyPassEventManager::Instance()->MetaInformation().GetCosmeticInfo(cosmeticKey);
  if (!info) return;
  const Color &above = info->premiumTextFirstColor, &below = info->premiumTextSecondColor;
  text.characterSpacing = info->characterSpacing;
  text.hasGradient = true;
  text.gradient = {above, above, below, below};
  text.material = info->premiumTextFontMaterial;
  text.color = Color::White;
}

Engine::Tween IncrementTextValue(Engine::TextBody& text, int startValue, int endValue, const std::string& textPadding,
                                 float duration, float delay) {
  return Engine::Tweens::To(
             &dynamic_cast<Tracked&>(text), [startValue] { return startValue; },
             [&text, textPadding](int value) { text.text = std::to_string(value) + textPadding; }, endValue, duration)
      .SetDelay(delay);
}

}  // namespace Game::Common::Utils
