#pragma once
#include <string>
#include <vector>

#include "foundation/managers/Singleton.h"
#include "foundation/records/SerializedDictionary.h"
#include "ui/widgets/images/TeamSpriteData.h"

using TeamSpriteDictionary = SerializedDictionary<std::string, TeamSpriteData>;  // by logo id

// Manages the player's team.
// STAND-IN: teams do not exist yet; only their logos do.
class TeamManager : public Singleton<TeamManager> {
 public:
  TeamSpriteDictionary teamLogoSpriteDictionary;

  static void CheckForUnlock() {}
  static int GetFreeLivesCount() { return 0; }  // STAND-IN: nobody can send lives

  // Shows a team's logo on an image. An unknown id shows the logo "TR". Logo ids are in TeamData and in the rows of
  // leaderboards.
  static void ShowTeamLogo(AdvancedImage& image, const std::string& logoId);
  static TeamSpriteData GetTeamSprite(const std::string& logoId);
  static std::vector<std::string> GetTeamLogoKeys();

 private:
  BOOST_DESCRIBE_CLASS(TeamManager, (Component), (teamLogoSpriteDictionary), (), ())
};
