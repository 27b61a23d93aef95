#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "analytics/ClickButtonNames.h"
#include "analytics/GameScreenNames.h"
#include "engine/frame/Time.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/enums/AnalyticsWords.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/enums/GameTypes.h"
#include "foundation/enums/ItemTypes.h"
#include "sdk/core/analytics/tallymetric/TallymetricTypes.h"

class Level;

BOOST_DEFINE_ENUM_CLASS(LevelJoinType, NewGame, NewLevel, Restart)
BOOST_DEFINE_ENUM_CLASS(ResultStatus, Complete, Fail, NotComplete, Skip)
BOOST_DEFINE_ENUM_CLASS(BundleType, undefined, limited_offer, rescue_offer)

// The game's single entry point for analytics events. An optional id that is passed as an empty string is left out of
// the event.
class TallymetricEventHelper {
 public:
  static constexpr const char* TargetSpecPrefix = "target_";

  // The two snapshots of the player's values that are merged into the events. Initialize builds them from the save
  // data, and the updates change them in place.
  static void Initialize();
  static void SetKnotwellUserData();
  static void SetUserData(std::shared_ptr<TallymetricData::UserData> userData,
                          std::shared_ptr<TallymetricData::UserDataLite> userDataLite);
  static void UpdateUserDataGold(std::int64_t gold);
  static void UpdateUserDataStar(int star);
  static void UpdateUserDataHealth();
  static void UpdateUserDataLevel(int level);
  static void UpdateUserDataExperience(int experience);
  static void UpdateUserDataEndlessLeagueInfo();

  // The record of the level being played. The other operations do nothing before the first CreateKnotwellData.
  static void CreateKnotwellData(LevelJoinType joinType, const Level& currentLevel);
  static void AddCompletedTarget(int targetId);
  static void UseSuperPower(Game::Enum::SuperPowerType type);
  static void AddLink(int linkSize);
  static void CreatedSpecialPiece(Game::Enum::PieceType type);
  static void UsedSpecialPiece(Game::Enum::PieceType type);
  static void AddSpecialLink(Game::SpecialPiece::SpecialComboPieceType combo, int linkSize, bool isDiagonalLink);
  static void BuyExtraMove(int moveCount);
  static void CreatePlane();
  static void UsePlane();
  static void SetBoosterUsed(Game::Enum::BoosterType type);
  static void SendKnotwellData(const Level& level, ResultStatus result);

  static void SendLevelEvent(ProgressType progress);
  // Takes one of GameScreenNames and one of ClickButtonNames.
  static void SendClickEvent(const std::string& screenName, const std::string& clickButtonName);
  static void SendNotificationConsentEvent(ConsentResult result, const std::string& screen);
  // `itemAmount` is the signed change and `lastValue` the balance before it.
  static void SendDiffEvent(DiffItemId itemId, DiffItemType itemType, std::int64_t itemAmount, DiffReason reason,
                            DiffReasonAction reasonAction, std::int64_t lastValue, DiffType diffType,
                            const std::string& reasonId, std::optional<std::int64_t> reasonStep,
                            const std::string& reasonEventUuid = {}, const std::string& transactionId = {});
  // `eventStartDate` is in UTC; subtract Engine::Time::LocalOffset() from a local date.
  static void SendGameEventEvent(std::int64_t eventId, GameEventType eventType, std::int64_t joinCount,
                                 GameEventJoinType joinType, std::int64_t missionId, MissionStatus missionStatus,
                                 const std::string& missionType, std::int64_t totalMissions,
                                 std::int64_t claimedMissions, std::optional<Engine::DateTime> eventStartDate = {},
                                 const std::string& eventGroupId = {},
                                 const std::optional<std::vector<std::string>>& winnerUsers = {});
  static void SendEventJoinEvent(std::int64_t eventId, GameEventJoinType joinType, GameEventType eventType);
  static void SendSocialEvent(const std::string& type, const std::string& action, const std::string& reason,
                              const std::string& detail);
  static void SendTutorialEvent(TutorialStep tutorial, int stepIndex, const std::string& stepName);
  static void SendUpgradeEvent(ProgressionType type, std::int64_t progressionId, std::int64_t progressionLevel,
                               UpgradeType upgradeType);
  static void SendErrorEvent(const std::string& logType, const TallymetricData::ErrorMessageData& message);
  // IAPItemData is in sdk/core/analytics/records/EconomyRecords.h. An empty list of items is left out.
  static void SendBundleJoinEvent(const std::string& bundleId, BundleType bundleType, const std::string& bundleName,
                                  const std::string& screen, const std::vector<TallymetricData::IAPItemData>& items,
                                  const std::string& bundleBackendUuid);
  static void SendUserTagEvent(const std::string& tag);
  static void SendEndlessLeagueLogEvent(const std::string& levelId, int score, int totalScore, int currentRank);
  // Takes the team feature's TeamEventData, which derives from SocialData.
  static void SendTeamEventData(const TallymetricData::SocialData& data);
  static void SendNativeSoundStatus(bool isNativeSoundOpen);

  // Engine::ToSnakeCase, except that an empty input gives no value.
  static std::optional<std::string> ToSnakeCase(std::string_view input);
};
