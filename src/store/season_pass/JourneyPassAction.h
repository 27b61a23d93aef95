#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "foundation/records/BackendRecords.h"

// The backend's answer about the running season.

// Members of the enumeration arrive by name or by number.
BOOST_DEFINE_ENUM_CLASS(JourneyPassEventUserStatus, joined, closed, premium)

// Amounts are in `count`, in seconds for timed rewards.
using FreeReward = Game::Common::BackendRewardData;
using PremiumReward = Game::Common::BackendRewardData;
using TeamGiftReward = Game::Common::BackendRewardData;

// One step.
struct JourneyPass {
  int step = 0;
  int target = 0;  // the points that fill it
  std::string freeChest, premiumChest;
  std::optional<std::vector<FreeReward>> freeRewards;
  std::optional<std::vector<PremiumReward>> premiumRewards;

  BOOST_DESCRIBE_CLASS(JourneyPass, (), (step, target, freeChest, premiumChest, freeRewards, premiumRewards), (), ())
};

// The bank that premium players fill after the last step.
struct BonusBank {
  int milesPoint = 0;      // points per bank step
  int bonusCoin = 0;       // gold per bank step
  int maxCollectCoin = 0;  // all the gold that it can pay

  BOOST_DESCRIBE_CLASS(BonusBank, (), (milesPoint, bonusCoin, maxCollectCoin), (), ())
};

// What the premium gives as long as the season runs.
struct PremiumRewards {
  std::string logoFrameID, usernameEffectID;  // keys of the cosmetics
  int maxHealthBonus = 0;                     // the maximum of lives

  BOOST_DESCRIBE_CLASS(PremiumRewards, (), (logoFrameID, usernameEffectID, maxHealthBonus), (), ())
};

struct JourneyPassContainer {
  std::string id, metaID;
  std::optional<Game::Common::IapKey> iapKey;
  std::optional<BonusBank> bonusBank;
  std::vector<JourneyPass> journeyPass;
  std::optional<TeamGiftReward> teamGiftReward;
  std::optional<PremiumRewards> premiumRewards;
  std::string start_time, end_time;  // "yyyy-MM-dd HH:mm:ss +0000 UTC"

  BOOST_DESCRIBE_CLASS(JourneyPassContainer, (),
                       (id, metaID, iapKey, bonusBank, journeyPass, teamGiftReward, premiumRewards, start_time,
                        end_time),
                       (), ())
};

struct JourneyPassAction {
  static constexpr int NoSeason = 1082;  // status code

  std::optional<JourneyPassContainer> journeyPass;
  int remainingTime = 0;
  int statusCode = 0;
  std::string statusMsg;
  JourneyPassEventUserStatus userStatus = {};

  BOOST_DESCRIBE_CLASS(JourneyPassAction, (), (journeyPass, remainingTime, statusCode, statusMsg, userStatus), (), ())
};
