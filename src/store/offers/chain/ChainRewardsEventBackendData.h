#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/records/BackendRecords.h"

// The backend's answer about the running chain of rewards.

struct ChainRewardsInfo {
  std::vector<Game::Common::BackendRewardData> rewards;
  int step = 0;
  std::string iapKey;  // empty for a free step
  std::optional<Game::Common::IapKey> iapKeyData;

  BOOST_DESCRIBE_CLASS(ChainRewardsInfo, (), (rewards, step, iapKey, iapKeyData), (), ())
};

struct ChainReward {
  std::string id;
  std::vector<ChainRewardsInfo> chainRewards;
  std::string eventType;             // "type1" is the linked layout
  std::string start_time, end_time;  // "yyyy-MM-dd HH:mm:ss +0000 UTC"

  BOOST_DESCRIBE_CLASS(ChainReward, (), (id, chainRewards, eventType, start_time, end_time), (), ())
};

struct ChainRewardsEventBackendData : Game::Common::BackendStatusMessage {
  std::int64_t remainingTime = 0;
  int eventMinLevel = 0;  // the level from which there is a chain
  std::optional<ChainReward> chainReward;

  BOOST_DESCRIBE_CLASS(ChainRewardsEventBackendData, (Game::Common::BackendStatusMessage),
                       (remainingTime, eventMinLevel, chainReward), (), ())
};
