/*
 * Turns one player's data into a leaderboard row: rank, shortened name, score, frame and an icon
 * that depends on the leaderboard type. UpdateView also activates the row, which undoes the hiding
 * done by the panel when it had fewer players.
 */
#include "ui/level/banner/BannerLeaderboardUIItem.h"

#include <string>

#include "engine/assets/RegisterComponent.h"
#include "player/PlayerUtils.h"

ENGINE_COMPONENT(BannerLeaderboardUIItem);

namespace {

// Counts characters, not bytes, so that no UTF-8 sequence is cut in two.
std::string ShortenName(const std::string& name) {
  constexpr int MostCharacters = 7;
  int characters = 0;
  // A byte of the form 10xxxxxx continues a character, so it is not counted. The cut falls at the
  // first byte of the eighth character: "Christopher" becomes "Christo...", while a name of
  // exactly seven characters stays whole.
  for (std::size_t i = 0; i < name.size(); ++i)
    if ((name[i] & 0xC0) != 0x80 && ++characters > MostCharacters) return name.substr(0, i) + "...";
  return name;
}

}  // namespace

void BannerLeaderboardUIItem::UpdateView(const BannerLeaderboardPlayerData& data, BannerLeaderboardPanelType type) {
  // A positive league score replaces the ordinary score, whatever the leaderboard type.
  const bool hasLeagueScore = data.playerEndlessLeagueScore > 0;
  const bool isNameless = data.isPlayer && data.playerName.empty();
  const std::string name = isNameless ? Game::Common::Utils::ShownUsername() : data.playerName;
  GetObject().SetActive(true);
  rankText->text = Engine::ToText(data.playerRank);
  playerNameText->text = ShortenName(name);
  scoreText->text = Engine::ToText(hasLeagueScore ? data.playerEndlessLeagueScore : data.playerScore);
  playerBg->SetActive(data.isPlayer);
  playerScoreBg->SetActive(data.isPlayer);
  // The frame gets the full name, not the shortened one.
  profileFrame->UpdateFrame(name, false, data.teamLogo, data.playerRank, data.fbId);
  switch (type) {
    using enum BannerLeaderboardPanelType;
    case RushEvent: return ShowScoreIcon(scoreIconRushEvent);
    case BadgeRaceEvent: return ShowScoreIcon(scoreIconBadgeRaceEvent);
    case WinStreakEvent: return ShowScoreIcon(scoreIconWinStreakEvent);
    case LevelRaceEvent: return ShowScoreIcon(scoreIconLevelRaceEvent);
    // Friends without a league score get no icon beside their ordinary score.
    case FacebookFriends: return ShowScoreIcon(scoreIconFacebookFriends, hasLeagueScore);
    case None: return;
  }
}

void BannerLeaderboardUIItem::ShowScoreIcon(const Engine::Sprite& sprite, bool isShown) {
  scoreIcon->sprite = sprite;
  scoreIcon->GetObject().SetActive(isShown);
}
