#pragma once
#include <chrono>
#include <memory>
#include <string>

#include "sdk/backend/SocialGroupRecords.h"
#include "social/teams/TeamChatMessages.h"
#include "social/teams/TeamData.h"

// Conversions from the backend's team records, and texts of the team screens.
class TeamUtils {
 public:
  static void FillTeamDataWithTeam(TeamData& target, const Team& team);  // leaves the members as they are
  static std::shared_ptr<TeamData> ConvertTeamToTeamData(const Team& team);
  static std::shared_ptr<TeamPlayerData> ConvertTeamUserToTeamPlayerData(const TeamUser& user);

  // Returns null for a message that is not shown or cannot be read.
  static std::shared_ptr<ATeamChatMessage> ConvertTeamMessageToTeamChatMessage(const TeamMessage& message);
  // Returns false, and leaves the request as it is, when the content cannot be read.
  static bool UpdateTeamChatMessageFromTeamMessage(TeamChatRequestHelpMessage& request, const TeamMessage& message);

  // The wait until the player can ask for lives again, rounded up to a minute.
  static std::string GetNextHealthTimeDisplayString(std::chrono::microseconds remaining);
};
