#pragma once
#include <cstdint>
#include <string>

#include "foundation/economy/DiffInfo.h"
#include "foundation/enums/AnalyticsWords.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/enums/GameTypes.h"
#include "foundation/enums/ItemTypes.h"
#include "sdk/core/MarketingSDK.h"

class Level;

BOOST_DEFINE_ENUM_CLASS(LevelJoinType, NewGame, NewLevel, Restart)
BOOST_DEFINE_ENUM_CLASS(ResultStatus, Complete, Fail, NotComplete, Skip)
BOOST_DEFINE_ENUM_CLASS(ProgressType, Start, Finish, Fail)

// Tells the maker's analytics what happens in the game.
class TallymetricEventHelper {
 public:
  static void Initialize() {}

  static void SendDiffEvent(DiffItemId itemId, DiffItemType itemType, std::int64_t itemAmount, DiffReason reason,
                            DiffReasonAction reasonAction, std::int64_t lastValue, DiffType diffType,
                            const std::string& reasonId, std::optional<std::int64_t> reasonStep,
                            const std::string& reasonEventUuid = {}, const std::string& transactionId = {});

  static void SendEndlessLeagueLogEvent(const std::string& /*levelId*/, int /*score*/, int /*totalScore*/,
                                        int /*currentRank*/) {}

  // Whether the device lets its player hear anything.
  static void SendNativeSoundStatus(bool /*isNativeSoundOpen*/) {}
  static void SendNotificationConsentEvent(ConsentResult /*result*/, const std::string& /*screen*/) {}

  static void SendClickEvent(const std::string& /*screenName*/, const std::string& /*buttonName*/) {}

  static void AddCompletedTarget(int /*targetId*/) {}

  // What the events say of the player.
  static void UpdateUserDataGold(std::int64_t /*gold*/) {}
  static void UpdateUserDataStar(int /*star*/) {}
  static void UpdateUserDataHealth() {}
  static void UpdateUserDataLevel(int /*level*/) {}
  static void UpdateUserDataEndlessLeagueInfo() {}

  // What the player does in a level.
  static void CreateKnotwellData(LevelJoinType /*levelJoinType*/, const Level& /*level*/) {}
  static void SendKnotwellData(const Level& /*level*/, ResultStatus /*result*/) {}
  static void SendLevelEvent(ProgressType /*progress*/) {}
  static void AddLink(int /*count*/) {}
  static void BuyExtraMove(int /*moveCount*/) {}
  static void CreatePlane() {}
  static void UsePlane() {}
  static void AddSpecialLink(Game::SpecialPiece::SpecialComboPieceType /*type*/, int /*count*/, bool /*isDiagonal*/) {}
  static void UsedSpecialPiece(Game::Enum::PieceType /*type*/) {}

  static void SetBoosterUsed(Game::Enum::BoosterType /*type*/) {}
  static void CreatedSpecialPiece(Game::Enum::PieceType /*type*/) {}
};
