#include "foundation/config/RemoteConfigs.h"

#include "foundation/config/ThemeRemoteSettings.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"

static const RemoteConfigDefinitionClass<RemoteConfigs> game;
static const RemoteConfigDefinitionClass<ThemeRemoteSettings> theme;
// The menu is blocked while the bar of the progressive event fills, step by step.
static const RemoteRange progressionRewardRanges[] = {{RemoteConfigs::MoveBasicPieceProgressionReward, 0, 100},
                                                      {RemoteConfigs::MoveSpecialPieceProgressionReward, 0, 100},
                                                      {RemoteConfigs::MoveBreakWithSpecialReward, 0, 100}};
// Each of these coins flies to the counter.
static const RemoteRange goldPerHitRanges[] = {{RemoteConfigs::RocketGoldGainPerHit, 0, 100},
                                               {RemoteConfigs::BombGoldGainPerHit, 0, 100},
                                               {RemoteConfigs::PropellerGoldGainPerHit, 0, 100},
                                               {RemoteConfigs::ColorBlasterGoldGainPerHit, 0, 100}};
static const RemoteRange rewardRanges[] = {{RemoteConfigs::NormalDifficultyCoinReward, 0, 1'000'000},
                                           {RemoteConfigs::HardDifficultyCoinReward, 0, 1'000'000},
                                           {RemoteConfigs::VeryHardDifficultyCoinReward, 0, 1'000'000},
                                           {RemoteConfigs::InitialGoldAmount, 0, 1'000'000},
                                           {RemoteConfigs::WinStreak1RewardCounts, 0, 100},
                                           {RemoteConfigs::WinStreak2RewardCounts, 0, 100},
                                           {RemoteConfigs::WinStreak3RewardCounts, 0, 100},
                                           {RemoteConfigs::RewardedMoveADMoveCount, 0, 100}};
// A shuffle searches for a link of the first length and a hint for one of the second, which takes exponential time.
static const RemoteRange linkLengthRanges[] = {{RemoteConfigs::MinAcceptedBasicPieceLinkCount, 2, 6},
                                               {RemoteConfigs::BlasterMinRequirement, -1, 16}};
