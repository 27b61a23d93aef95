#pragma once
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/device/DeviceState.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Tween.h"
#include "foundation/managers/Singleton.h"
#include "foundation/records/SerializedDictionary.h"
#include "foundation/utils/AnswerOrder.h"
#include "meta/rewards/RewardClaim.h"
#include "sdk/backend/RetryPause.h"
#include "sdk/backend/SocialGroupManager.h"
#include "social/teams/TeamChatMessages.h"
#include "social/teams/TeamData.h"
#include "ui/widgets/images/TeamSpriteData.h"

using TeamSpriteDictionary = SerializedDictionary<std::string, TeamSpriteData>;  // by logo id

// Manages the player's team: its members, its chat, and the lives that team mates give each other. Results arrive
// through the signals in TeamSignals.h.
class TeamManager : public Singleton<TeamManager> {
 public:
  using Message = std::shared_ptr<ATeamChatMessage>;
  using Messages = std::vector<Message>;

  TeamSpriteDictionary teamLogoSpriteDictionary;
  Engine::LocalisedText errorLocalizedString, errorBadWordFilteredLocalizedString, teamClosedWarningLocalizedString,
      teamJoinRejectWarningLocalizedString, teamJoinSpamProtectionLocalizedString,
      teamMaxCoLeaderReachedWarningLocalizedString;
  Engine::LocalisedText removedLocalizedString;
  Engine::LocalisedText leftUserDisplayedUsername, teamChatEmptyMessageWarningLocalizedString;
  Engine::LocalisedText maxFreeLivesReachedWarningLocalizedString, teamCollectMaxHealthReachedWarningLocalizedString,
      teamCollectUnlimitedHealthWarningLocalizedString;
  int useTestFreeLivesCount = -1;  // shown in place of the real number of waiting lives, for tests; -1: not used

  // These answer as for a player without a team while there is no manager.
  static std::shared_ptr<TeamData> MyPlayerTeamData();  // null without a team; members by level, highest first
  static std::shared_ptr<TeamPlayerData> GetMyTeamPlayerData();
  static std::shared_ptr<TeamPlayerData> GetTeamPlayerDataFromId(const std::string& userId);
  static std::string GetMyTeamLogo();                         // the key of the logo, or empty
  static std::string GetUsername(const std::string& userId);  // for anybody else "Player " and a number
  static int GetFreeLivesCount();                             // lives from team mates that wait to be collected
  static void CheckForUnlock();
  // Tells the player that somebody, or a team, has removed him.
  static std::string DescribeRemoval(const std::string& remover);

  // The logos that a team can choose. An unknown id gives the logo "TR".
  static TeamSpriteData GetTeamSprite(const std::string& logoId);
  static void ShowTeamLogo(AdvancedImage& image, const std::string& logoId);
  static std::vector<std::string> GetTeamLogoKeys();
  static int TeamSpriteCount() { return static_cast<int>(GetTeamLogoKeys().size()); }
  static std::string GetRandomTeamSprite();  // returns the id

  // Membership.
  bool IsConnectionSuccess() const { return _isConnectionSuccess; }  // of the last refresh
  const std::vector<std::shared_ptr<TeamData>>& SuggestedTeamDatas() const { return _suggestedTeamDatas; }
  const ::TeamConfig& TeamConfig() const { return _teamConfig; }  // the last that arrived
  int GetTeamCreateCost() const;                                  // the largest int while the backend has named none

  // Reads the player's team again. Does not call back while teams are locked, offline, or within `TeamRefreshTime`
  // seconds of the last refresh that was not forced.
  void UpdateTeamInformation(bool isTryUpdateAfterJoinOrCreate, bool showLoading, const Action<>& onComplete,
                             bool forceUpdate);
  // Reads any team again into its record.
  void UpdateTeamData(const std::shared_ptr<TeamData>& team, bool showLoadingPopup, const Action<bool>& onComplete);
  static void ReadTeamIfUnknown();  // after a failed refresh
  void UpdateSuggestedTeamData();
  void GetSearchTeamDatas(const std::string& text, const Action<std::vector<std::shared_ptr<TeamData>>>& onComplete);

  void CreateMyTeam(const std::string& logoId, const std::string& name, const std::string& description, bool isOpen,
                    int minLevel, const Action<>& onComplete);
  void UpdateMyTeamData(const std::string& logoId, const std::string& name, const std::string& description, bool isOpen,
                        int minLevel);
  void JoinTeam(const std::shared_ptr<TeamData>& team);
  void LeaveTeam();
  void ApplyPlayer(const std::shared_ptr<TeamPlayerData>& player);         // accepts a waiting player
  void KickPlayerFromTeam(const std::shared_ptr<TeamPlayerData>& player);  // or rejects a waiting one
  void ChangePlayerRole(const std::shared_ptr<TeamPlayerData>& player, TeamPlayerRole newRole);

  // Chat.
  const Messages& TeamChatMessages() const { return _teamChatMessages; }  // oldest first
  void GetAndLoadTeamMessages();
  void LoadPreviousMessage();
  void HandleNewTeamMessageReceived(const TeamMessage& message);
  bool CheckAndAddChatMessage(const Message& message);  // Returns whether it was added.
  void CheckAndAddChatMessages(const Messages& messages);
  void SendChatMessage(const std::string& text, const Action<bool>& onComplete = {});
  void SendNotificationMessage(TeamChatNotificationMessage notification, const Action<bool>& onComplete = {});
  std::string GetUsernameFromUserId(const std::string& userId) const;

  // Lives.
  bool CanRequestHelp() const;
  std::chrono::microseconds GetRemainingTimeSpanForRequestHelp() const;
  void SendRequestHelpMessage();
  // Gives a life to a team mate. The backend pays gold for it, so use ClaimReward with GivenLifeClaims.
  static void HelpUser(const std::string& requestMessageId, const Action<ClaimAnswer>& onComplete);
  static const ClaimSource GivenLifeClaims;  // each one is named by the id of the request
  void GetAndUpdateTeamHealthStoreList();
  void CollectHealth(const std::string& messageId, bool sendMutationToBackgroundOnly);

  void OnCreated() override;

 private:
  struct Refresh {
    bool IsAfterJoinOrCreate, ShowsLoading;
    Action<> OnComplete;
  };
  void OnLoadingCompleted();
  void Follow();  // the network, and requests for a refresh
  void OnNetworkChanged(Engine::Reachability before, Engine::Reachability now);
  bool IsRefreshDue();
  void OnMyTeamReceived(const Refresh& refresh, bool success, const TeamResponse& response);
  void ShowTeam(const Refresh& refresh, const TeamResponse& response);
  void ShowThatThereIsNoTeam();
  void EnterTeam(bool isCertain, const Action<>& onEntered);
  void FindOutAboutJoin(const std::shared_ptr<TeamData>& team);
  void OnJoined(const std::shared_ptr<TeamData>& team);
  void OnJoinRequested(const std::shared_ptr<TeamData>& team);
  void PayForFoundedTeam();
  void SetNewTeamUnpaid(bool isUnpaid);
  void CheckRoleChange();
  void HandleLeaving();
  void ForgetTeam();
  void ClearChat();
  void Subscribe();
  // Returns false while the same change is under way. A second tap would only bring a refusal.
  bool BeginChange(const std::string& id) { return _pendingChanges.insert(id).second; }
  void ShowRefusal(const TeamCommonResponse& response);
  static bool IsDone(bool success, const TeamCommonResponse& response) { return success && response.IsStatusOk(); }
  static void ReplaceMembers(TeamData& team, const std::vector<TeamUser>& users);
  static TeamChatNotificationMessage Notice(TeamChatMessageType type, const TeamPlayerData* affected = nullptr);

  void NameAuthors();  // of messages that arrived before their authors were known as members
  Messages ReadPage(const SocialGroupManager::Messages& page) const;
  void ShowNewestPage(const SocialGroupManager::Messages& page);
  bool UpdateShownMessage(const TeamMessage& message);
  bool IsFromSuperior(const TeamChatNotificationMessage& notice) const;
  bool ObeyNotice(const TeamChatNotificationMessage& notice);
  Engine::Task<> ResendCollectedHealth();

  std::shared_ptr<TeamData> _myPlayerTeamData;
  std::vector<std::shared_ptr<TeamData>> _suggestedTeamDatas;
  ::TeamConfig _teamConfig;
  bool _hasTeamConfig = true;  // false after a refresh that brought none
  bool _isConnectionSuccess = true, _isFollowing = false;
  DateTime _lastRefreshTime;
  RetryPause _retryPause;  // after a failed refresh
  Engine::Tween _retry;
  bool _isTeamInformationEverRequested = false;
  bool _isJoinNoticeDue = false;
  int _updatesWithPopup = 0;  // running UpdateTeamData calls that show the loading popup
  // Calls back for a new team once it is paid for, which is when the backend first returns it.
  std::optional<Action<>> _foundedTeam;
  bool _isFounding = false;                  // the backend has not answered yet
  std::shared_ptr<TeamData> _uncertainJoin;  // an open team, if the answer to joining it was lost
  std::set<std::string> _pendingChanges;     // ids of teams and players, until a refusal or the next refresh

  AnswerOrder _teamAnswers, _pageAnswers, _livesAnswers;

  Messages _teamChatMessages;
  std::string _chatTeamId;
  std::string _messageNextToken;  // of the next older page
  bool _isLoadingOlderPage = false;
  Messages _liveMessages;  // received since the newest page was requested
  int _subscriptions = 0;

  std::int64_t _nextHealthRequestTime = TeamUserInfo::Never;
  Engine::Routine _resendRoutine;

  BOOST_DESCRIBE_CLASS(TeamManager, (Component),
                       (teamLogoSpriteDictionary, errorLocalizedString, errorBadWordFilteredLocalizedString,
                        teamClosedWarningLocalizedString, teamJoinRejectWarningLocalizedString,
                        teamJoinSpamProtectionLocalizedString, teamMaxCoLeaderReachedWarningLocalizedString,
                        removedLocalizedString, leftUserDisplayedUsername, teamChatEmptyMessageWarningLocalizedString,
                        maxFreeLivesReachedWarningLocalizedString, teamCollectMaxHealthReachedWarningLocalizedString,
                        teamCollectUnlimitedHealthWarningLocalizedString, useTestFreeLivesCount),
                       (), ())
};
