#include "store/season_pass/PremiumName.h"

#include "store/season_pass/JourneyPassEventManager.h"

namespace Game::Common::Utils {

void MakeTextForPremiumUser(Engine::Label& text, const std::string& cosmeticKey) {
  if (!JourneyPassEventManager::Instance()) return;
  const auto* info = JourneyPassEventManager::Instance()->MetaInformation().GetCosmeticInfo(cosmeticKey);
  if (!info) return;
  const Color &above = info->premiumTextFirstColor, &below = info->premiumTextSecondColor;
  text.characterSpacing = info->characterSpacing;
  text.hasGradient = true;
  text.gradient = {above, above, below, below};
  text.material = info->premiumTextFontMaterial;
  text.color = Color::White;
}

}  // namespace Game::Common::Utils
