#pragma once
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/frame/Time.h"
#include "sdk/core/save/MergeRule.h"
#include "social/teams/TeamBackendPlatform.h"
#include "social/teams/TeamData.h"

// The saved state of the player's team. Its managers save each change at the end of the frame.
struct TeamSaveData {
  static inline bool _isTeamUnlocked = false;
  static inline bool _isTeamPlayerRoleEverSaved = false;  // in the team that the player was last seen in
  static inline bool _isTutorialShown = false;  // as older builds have saved it; it is in TutorialSaveData now
  static inline TeamPlayerRole _latestSavedTeamPlayerRole = TeamPlayerRole::Basic;
  static inline std::string _latestJointTeamId;  // the team that the player was last seen in
  static inline std::vector<std::string> _requestedClosedTeamIds;
  static inline bool IsNewTeamUnpaid = false;  // from the request to found a team until its price is paid

  static inline TeamHealthStoreResponseMessage LastReceivedTeamHealthStoreResponseMessage;
  // Lives that the player has been given, but that the backend still lists.
  static inline std::vector<std::string> CollectedTeamHealthMessageIds;

  static inline Engine::DateTime lastTeamJoinDateTime;      // UTC
  static inline std::vector<std::string> lastJointTeamIds;  // the last two open teams, oldest first

  static bool IsTeamUnlocked() { return _isTeamUnlocked; }
  static void SetTeamUnlocked() { _isTeamUnlocked = true; }
  static bool IsTeamPlayerRoleEverSaved() { return _isTeamPlayerRoleEverSaved; }
  static void SetTeamPlayerRoleEverSaved(bool isSaved) { _isTeamPlayerRoleEverSaved = isSaved; }
  static TeamPlayerRole LatestSavedTeamPlayerRole() { return _latestSavedTeamPlayerRole; }
  static void SetLatestSavedTeamPlayerRole(TeamPlayerRole role) { _latestSavedTeamPlayerRole = role; }
  static const std::string& LatestJointTeamId() { return _latestJointTeamId; }
  static void SetLatestJointTeamId(const std::string& id) { _latestJointTeamId = id; }
  static const std::vector<std::string>& RequestedClosedTeamIds() { return _requestedClosedTeamIds; }
  static void ClearRequestedTeamIds() { _requestedClosedTeamIds.clear(); }
  static void AddTeamIdToRequestedClosedTeamIds(const std::string& id) { _requestedClosedTeamIds.push_back(id); }

  static std::vector<TeamHealthStore> GetNotCollectedTeamHealthStores();

  static constexpr MergeRule Merging[] = {
      {Merge::Grows, "_isTeamUnlocked _isTutorialShown CollectedTeamHealthMessageIds _requestedClosedTeamIds"},
      {Merge::Fetched,
       "_isTeamPlayerRoleEverSaved _latestSavedTeamPlayerRole _latestJointTeamId "
       "LastReceivedTeamHealthStoreResponseMessage lastTeamJoinDateTime lastJointTeamIds"},
      {Merge::OfDevice, "IsNewTeamUnpaid"}};
  BOOST_DESCRIBE_CLASS(TeamSaveData, (),
                       (_isTeamUnlocked, _isTeamPlayerRoleEverSaved, _isTutorialShown, _latestSavedTeamPlayerRole,
                        _latestJointTeamId, _requestedClosedTeamIds, IsNewTeamUnpaid,
                        LastReceivedTeamHealthStoreResponseMessage, CollectedTeamHealthMessageIds, lastTeamJoinDateTime,
                        lastJointTeamIds),
                       (), ())
};
