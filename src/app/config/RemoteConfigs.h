/*
 * Holds the defaults of the game's tunable numbers, switches and lists as static fields, so code
 * reads them without an object. The description at the end names the fields for code that walks
 * over them. An object defined below the include of this header, such as game in
 * RemoteConfigs.cpp, is initialized after these fields and finds the defaults in place.
 */
#pragma once
#include <string>
#include <vector>

#include "engine/base/Describe.h"

// Values of the whole game that can be changed from afar. The names of the fields are the keys.
struct RemoteConfigs {
  // Levels
  static inline std::string LevelOrder = [] {
    // Starts with DL1 so that each further entry can bring its own comma: DL1,DL2,DL3 and so on up
    // to DL650, with no comma at the end.
    std::string order = "DL1";
    for (int i = 2; i <= 650; ++i) order += ",DL" + std::to_string(i);
    return order;
  }();
  // The text of an empty JSON array, not an empty string, so it can be parsed as it stands.
  static inline std::string LevelOverrideConfig = "[]";
  static inline int NormalDifficultyCoinReward = 10;
  static inline int HardDifficultyCoinReward = 50;
  static inline int VeryHardDifficultyCoinReward = 100;
  static inline bool FewBasicParticlesActive = false;

  // Links and special pieces
  static inline int MinAcceptedBasicPieceLinkCount = 3;
  static inline bool AreSpecialPiecesLinkable = false;
  // The three minimums rise from rocket to bomb to blaster. With these defaults a count of 5 to 7
  // reaches only the rocket's, 8 to 10 also the bomb's, and 11 or more all three.
  static inline int RocketMinRequirement = 5;
  static inline int BombMinRequirement = 8;
  static inline int BlasterMinRequirement = 11;
  static inline int PropellerSpawnLinkCount = 0;
  static inline bool RainbowBlasterIsActive = true;
  static inline bool PlayOnRocketSmartSpawn = true;
  static inline int PlayOnRocketSmartSpawnPercent = 80;
  // The small first letter is part of the key, so renaming the field to match its neighbours would
  // change the key as well.
  static inline bool rocketUseSmartSpawn = false;
  static inline bool PropellerSmartSpawn = true;
  static inline bool ComboConsumesAllSpecials = false;
  static inline bool SingleHitBlasterBombCombo = true;
  static inline bool LinkInstantDestroy = false;
  static inline float LinkRadiusAmplifier = 0;
  static inline int SmartLinkNonDiagonalAngleWeight = 15;
  static inline float UnLinkPieceCoverageRadius = 0.15f;
  static inline float UnLinkPieceCoverageRadiusForFirstPiece = 0.25f;
  static inline float LinkCancelRadiusForOuterBorders = 2.5f;

  // Gold for hits, and what the propeller prefers
  static inline int RocketGoldGainPerHit = 1;
  static inline int BombGoldGainPerHit = 3;
  static inline int PropellerGoldGainPerHit = 5;
  static inline int ColorBlasterGoldGainPerHit = 3;
  static inline bool AboveObstacleHasHigherPriority = false;

  // Unlock levels and the win streak
  static inline int BoosterRocketUnlockLevel = 11;
  static inline int BoosterBombUnlockLevel = 11;
  static inline int BoosterColorBlasterUnlockLevel = 11;
  static inline int TileBreakerUnlockLevel = 12;
  static inline int RowBreakerUnlockLevel = 15;
  static inline int ColumnBreakerUnlockLevel = 17;
  // Each list of types has a list of counts of the same length below: the third has types 2, 3, 4
  // and counts 1, 1, 1. Change the two together.
  static inline std::vector<int> WinStreak1RewardTypes{2};
  static inline std::vector<int> WinStreak2RewardTypes{2, 3};
  static inline std::vector<int> WinStreak3RewardTypes{2, 3, 4};
  static inline std::vector<int> WinStreak1RewardCounts{1};
  static inline std::vector<int> WinStreak2RewardCounts{1, 1};
  static inline std::vector<int> WinStreak3RewardCounts{1, 1, 1};

  static inline bool IsReportingActive = false;

  // A new field has to be added here too, since Boost.Describe knows only the members that are
  // listed. Without it the field compiles and keeps its default, but code that walks the
  // description does not see it.
  BOOST_DESCRIBE_CLASS(RemoteConfigs, (),
                       (LevelOrder, LevelOverrideConfig, NormalDifficultyCoinReward, HardDifficultyCoinReward,
                        VeryHardDifficultyCoinReward, FewBasicParticlesActive, MinAcceptedBasicPieceLinkCount,
                        AreSpecialPiecesLinkable, RocketMinRequirement, BombMinRequirement, BlasterMinRequirement,
                        PropellerSpawnLinkCount, RainbowBlasterIsActive, PlayOnRocketSmartSpawn,
                        PlayOnRocketSmartSpawnPercent, rocketUseSmartSpawn, PropellerSmartSpawn,
                        ComboConsumesAllSpecials, SingleHitBlasterBombCombo, LinkInstantDestroy, LinkRadiusAmplifier,
                        SmartLinkNonDiagonalAngleWeight, UnLinkPieceCoverageRadius,
                        UnLinkPieceCoverageRadiusForFirstPiece, LinkCancelRadiusForOuterBorders, RocketGoldGainPerHit,
                        BombGoldGainPerHit, PropellerGoldGainPerHit, ColorBlasterGoldGainPerHit,
                        AboveObstacleHasHigherPriority, BoosterRocketUnlockLevel, BoosterBombUnlockLevel,
                        BoosterColorBlasterUnlockLevel, TileBreakerUnlockLevel, RowBreakerUnlockLevel,
                        ColumnBreakerUnlockLevel, WinStreak1RewardTypes, WinStreak2RewardTypes, WinStreak3RewardTypes,
                        WinStreak1RewardCounts, WinStreak2RewardCounts, WinStreak3RewardCounts, IsReportingActive),
                       (), ())
};
