/*
 * Picks the cosmetic key for a player's name and applies the look stored under it to a label. An
 * empty key means no premium look.
 */
#include "store/season_pass/PremiumName.h"

#include "sdk/core/util/UserUtils.h"
#include "store/season_pass/JourneyPassEventManager.h"

namespace Game::Common::Utils {

void MakeTextForPremiumUser(Engine::Label& text, const std::string& cosmeticKey) {
  if (!JourneyPassEventManager::Instance()) return;
  const auto* info =
      JourneyPassEventManager::Instance()->GetJourneyPassEventMetaContainer().GetCosmeticInfo(cosmeticKey);
  if (!info) return;
  const Color &above = info->premiumTextFirstColor, &below = info->premiumTextSecondColor;
  text.characterSpacing = info->characterSpacing;
  text.hasGradient = true;
  text.gradient = {above, above, below, below};
  text.material = info->premiumTextFontMaterial;
  text.color = Color::White;
}

}  // namespace Game::Common::Utils

std::string GetPremiumCosmeticKey(const std::string& userId, const std::string& frameId) {
  if (JourneyPassEventManager::IsFrameIdPremium(frameId)) return frameId;
  // The check for an empty id keeps a row without an id from passing as the player's.
  const bool isPlayer = !userId.empty() && userId == UserUtils::UserId();
  return isPlayer && JourneyPassEventManager::HasPremium() ? JourneyPassEventManager::GetDefaultCosmeticKey() : "";
}

void PlayerNameStyle::Apply(Engine::Label& text, const std::string& cosmeticKey) {
  // Taken on the first call only, before a premium look has touched the label. Taken later, it
  // would keep the previous name's style as the label's own.
  if (!_own) _own = {text.color, text.material, text.characterSpacing};
  text.hasGradient = false;
  text.color = _own->color;
  text.material = _own->material;
  text.characterSpacing = _own->characterSpacing;
  if (!cosmeticKey.empty()) Game::Common::Utils::MakeTextForPremiumUser(text, cosmeticKey);
}
