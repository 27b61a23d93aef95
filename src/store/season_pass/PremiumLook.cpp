/*
 * Fills a profile frame and a name label with the player's own data, without checking whether the
 * premium is owned.
 */
#include "store/season_pass/PremiumLook.h"

#include "player/PlayerUtils.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/services/AuthenticationsManager.h"
#include "social/teams/TeamManager.h"
#include "store/season_pass/JourneyPassEventData.h"
#include "store/season_pass/PremiumName.h"

namespace PremiumLook {

void ShowPlayerFrame(ProfileFrame& frame) {
  frame.UpdateFrame(Game::Common::Utils::ShownUsername(), true, TeamManager::GetMyTeamLogo(), -1,
                    MarketingSDK::Authentication().GetUserId(AuthPlatform::Facebook));
}

void ShowPlayerName(Engine::Label& text) {
  const auto& season = JourneyPassEventSaveData::JourneyPassEventData;
  text.text = Game::Common::Utils::ShownUsername();
  // The name is written first because this call changes only the look, and it leaves the label
  // untouched when it finds no style.
  Game::Common::Utils::MakeTextForPremiumUser(text, season ? season->usernameEffectID : "");
}

}  // namespace PremiumLook
