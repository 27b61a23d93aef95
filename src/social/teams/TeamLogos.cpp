/*
 * Finds the pictures of team logos by their keys in the dictionary of the TeamManager instance,
 * for images, profile frames and the choice of a logo. An unknown key falls back to a standard
 * logo, and without an instance the result is empty.
 */
#include "engine/base/Random.h"
#include "social/teams/TeamManager.h"
#include "ui/widgets/controls/ProfileFrame.h"
#include "ui/widgets/images/ImageExtensions.h"

namespace {

constexpr const char* UnknownLogo = "TR";

// Exists for its initializer, which hands the lookup to the profile frames at program start,
// before any team code has to run.
[[maybe_unused]] const bool profileFramesShowTeamLogos = [] {
  ProfileFrame::FindTeamBadge = &TeamManager::GetTeamSprite;
  return true;
}();

}  // namespace

TeamSpriteData TeamManager::GetTeamSprite(const std::string& logoId) {
  if (!Instance()) return {};
  const TeamSpriteDictionary& logos = Instance()->teamLogoSpriteDictionary;
  auto found = logos.find(logoId);
  if (found == logos.end()) found = logos.find(UnknownLogo);
  return found == logos.end() ? TeamSpriteData() : found->second;
}

void TeamManager::ShowTeamLogo(AdvancedImage& image, const std::string& logoId) {
  Game::Common::UpdateAdvancedImageWithTeamSpriteData(image, GetTeamSprite(logoId));
}

std::vector<std::string> TeamManager::GetTeamLogoKeys() {
  std::vector<std::string> keys;
  if (Instance())
    for (const auto& [key, logo] : Instance()->teamLogoSpriteDictionary) keys.push_back(key);
  return keys;
}

std::string TeamManager::GetRandomTeamSprite() {
  const std::vector<std::string> keys = GetTeamLogoKeys();
  // Without logos the fallback key is returned, which GetTeamSprite also accepts.
  return keys.empty() ? UnknownLogo : keys[Engine::VisualRandom().Range(0, static_cast<int>(keys.size()))];
}
