/*
 * Holds the tunable numbers, switches and lists of the game as mutable static members, so the
 * whole program shares one copy and needs no instance to read it. An initializer gives the value
 * that applies until something overrides it, and code that copied a value earlier does not see a
 * later override. The description at the end makes the fields findable by name. RemoteConfigs.cpp
 * declares ranges for some of them, so a change to a default there has to stay inside its range.
 */
#pragma once
#include <string>
#include <vector>

#include "engine/base/Describe.h"

// The game's general settings that remote config can override. The field names are the keys.
struct RemoteConfigs {
  // Levels
  static inline std::string LevelOrder = [] {
    // Builds one comma-separated string, "DL1,DL2" and so on up to "DL650", which makes 650
    // entries. The first is written before the loop so that the string does not begin with a
    // comma.
    std::string order = "DL1";
    for (int i = 2; i <= 650; ++i) order += ",DL" + std::to_string(i);
    return order;
  }();
  // An empty JSON array, so by default there is nothing to override.
  static inline std::string LevelOverrideConfig = "[]";
  // The three difficulty rewards share a declared range of 0 to 1,000,000.
  static inline int NormalDifficultyCoinReward = 10;
  static inline int HardDifficultyCoinReward = 50;
  static inline int VeryHardDifficultyCoinReward = 100;

  // Links
  static inline int MinAcceptedBasicPieceLinkCount = 3;
  // The default thresholds rise from 5 over 8 to 11. They are independent fields, and nothing here
  // keeps them in that order when one is overridden.
  static inline int RocketMinRequirement = 5;
  static inline int BombMinRequirement = 8;
  // The declared range is -1 to 16, so readers must cope with a negative or zero value as well as
  // a real length.
  static inline int BlasterMinRequirement = 11;
  static inline bool AreSpecialPiecesLinkable = false;
  static inline bool LinkInstantDestroy = false;
  static inline bool LongLinkVfx = false;
  static inline bool LinkAoeActive = false;
  static inline bool IsUnlinkRadiusAmplified = false;
  static inline bool IsLinkCancelOnReturnToFirstActive = false;
  static inline bool IsLinkCancelOnlyForOuterCells = false;
  static inline bool IsRecursiveLinkActive = true;
  static inline bool RainbowBlasterIsActive = true;
  static inline float LinkRadiusAmplifier = 0;
  static inline float UnLinkPieceCoverageRadius = 0.15f;
  // Separate from the radius for the other pieces and larger by default, 0.25 against 0.15;
  // changing one leaves the other as it is.
  static inline float UnLinkPieceCoverageRadiusForFirstPiece = 0.25f;
  static inline float LinkCancelRadiusForOuterBorders = 2.5f;
  static inline int SmartLinkNonDiagonalAngleWeight = 15;

  // Special pieces
  static inline bool PlayOnRocketSmartSpawn = true;
  static inline bool PropellerSmartSpawn = true;
  static inline bool SingleHitBlasterBombCombo = true;
  static inline bool ColorBlasterBasicSideDamage = true;
  static inline bool MultipleGoldGainPerHitActive = true;
  // A whole-number percentage, so 80 means 80 of 100 and not a fraction. No range is declared for
  // it.
  static inline int PlayOnRocketSmartSpawnPercent = 80;
  // The lower-case first letter is part of the key. Renaming the field to match its neighbors
  // would stop existing overrides from reaching it.
  static inline bool rocketUseSmartSpawn = false;
  static inline bool ComboConsumesAllSpecials = false;
  static inline bool BombExplosionNerfActive = false;
  static inline bool AboveObstacleHasHigherPriority = false;
  // The four gold gains have a declared range of 0 to 100, since the value is also the number of
  // coins that are animated.
  static inline int RocketGoldGainPerHit = 1;
  static inline int BombGoldGainPerHit = 3;
  static inline int PropellerGoldGainPerHit = 5;
  static inline int ColorBlasterGoldGainPerHit = 3;

  // Propeller
  static inline int PropellerUnlockLevel = 10;
  static inline int PropellerSpawnLinkCount = 0;
  static inline int PropellerSpawnScore = 5;
  // The tutorial has its own score, by default 2 against the ordinary 5, so tuning the ordinary
  // one does not change the tutorial.
  static inline int PropellerTutorialSpawnScore = 2;
  static inline int BarFillConstant = 5;
  static inline int PropellerSpawnPoint = 1;
  static inline int RocketSpawnPoint = 1;
  static inline int BombSpawnPoint = 1;
  static inline int ColorBlasterSpawnPoint = 1;
  static inline int PropellerBlasterComboType = 1;
  static inline bool PropellerSpawnBasicFill = false;
  static inline bool WeakPropellerIsActive = false;
  static inline bool WeakPropellerBigDoubleCombo = false;
  static inline bool TriplePropellerIsActive = false;
  static inline bool TripleWeakPropellerIsActive = false;
  static inline int InGamePlaneTooltipMaxLevel = 100;
  static inline int RocketSpawnerPriorityNerfThreshold = 3;

  // Boosters and super powers: unlock levels, amounts and gold prices
  static inline int BoosterRocketUnlockLevel = 11;
  static inline int BoosterBombUnlockLevel = 11;
  static inline int BoosterColorBlasterUnlockLevel = 11;
  static inline int TileBreakerUnlockLevel = 12;
  static inline int RowBreakerUnlockLevel = 15;
  static inline int ColumnBreakerUnlockLevel = 17;
  static inline int TileBreakerUnlockCount = 4;
  static inline int RowBreakerUnlockCount = 4;
  static inline int ColumnBreakerUnlockCount = 4;
  static inline bool FreeBoostersAtUnlock = false;
  // Amounts and costs are separate fields in the same order: rocket, bomb, color blaster. Changing
  // an amount does not adjust its cost, so change both together to keep the price per piece.
  static inline int RocketBoosterPurchaseAmount = 3;
  static inline int BombBoosterPurchaseAmount = 3;
  static inline int ColorBlasterBoosterPurchaseAmount = 3;
  static inline int RocketBoosterPurchaseCost = 900;
  static inline int BombBoosterPurchaseCost = 1500;
  static inline int ColorBlasterBoosterPurchaseCost = 1900;
  // The breakers follow the same pattern, with amounts first and costs after them in the order
  // tile, row, column.
  static inline int TileBreakerPurchaseAmount = 3;
  static inline int RowBreakerPurchaseAmount = 3;
  static inline int ColumnBreakerPurchaseAmount = 3;
  static inline int TileBreakerPurchaseCost = 1900;
  static inline int RowBreakerPurchaseCost = 3900;
  static inline int ColumnBreakerPurchaseCost = 3900;

  // Win streak
  static inline int WinStreakUnlockLevel = 25;
  // The default matches the three pairs of reward lists below.
  static inline int MaxWinStreakCount = 3;
  // Types and counts pair up by position, so the lists of one step need equal lengths. By default
  // the second step gives one of type 2 and one of type 3, and each step repeats the types of the
  // step before and adds one.
  static inline std::vector<int> WinStreak1RewardTypes{2};
  static inline std::vector<int> WinStreak2RewardTypes{2, 3};
  static inline std::vector<int> WinStreak3RewardTypes{2, 3, 4};
  // The declared range of 0 to 100 covers these three count lists; the type lists have none.
  static inline std::vector<int> WinStreak1RewardCounts{1};
  static inline std::vector<int> WinStreak2RewardCounts{1, 1};
  static inline std::vector<int> WinStreak3RewardCounts{1, 1, 1};

  // Continuing after running out of moves
  static inline std::vector<int> MoveGoldPurchaseCosts{900, 1900, 2900, 3900, 4900};
  static inline std::vector<int> MoveGoldPurchaseAmounts{5, 5, 5, 5, 5};
  static inline std::string MoveGoldPurchaseSpecials = "0,1,1_2,2_3,3_3";  // the special pieces of each purchase
  static inline int MaximumPlayOnInsistCount = 2;
  static inline bool ConsecutiveFailBonusMoveActive = true;
  static inline int ConsecutiveFailBonusMoveLevel = 1;
  static inline int ConsecutiveFailBonusMoveActiveFail = 5;
  static inline int ConsecutiveFailBonusMoveCount = 5;
  static inline int ConsecutiveFailBonusMoveMax = 30;
  static inline bool FreeFirstPlayOnActive = false;
  static inline bool FreeFirstPlayOnForceTutorial = false;
  static inline int FreeFirstPlayOnMaxLevel = 50;
  static inline int RewardedMoveADLimit = 0;
  static inline int RewardedMoveADInterval = 0;  // minutes
  // The declared range is 0 to 100.
  static inline int RewardedMoveADMoveCount = 3;

  // End of a level
  static inline int LastMovesWarningCount = 0;
  static inline int EndLevelCoinState = 0;
  static inline int TapToSkipTapCount = 1;
  static inline int TapToSkipActivationLevel = 2;
  static inline int TapToSkipOffLevel = 15;

  // Tutorials and visuals in a level
  static inline bool useDynamicMoveUI = true;
  static inline bool OnBoardNewLevelElementTutorialActive = true;
  static inline bool TargetMoveReminderTutorialsActive = true;
  static inline bool ElementLandingTutorial = false;
  static inline bool FewBasicParticlesActive = false;
  static inline bool VariableBasicPieceDestroyAnimsActive = false;
  // The defaults span levels 11 to 20. Nothing here checks that the minimum stays below the
  // maximum, so override the two together.
  static inline int TargetMoveReminderTutorialsMinLevel = 11;
  static inline int TargetMoveReminderTutorialsMaxLevel = 20;
  static inline int TargetMoveReminderTutorialsMaxMove = 10;

  // Screens between the levels
  static inline int HintLoadingScreenActiveLevel = 5;
  static inline int HintLoadingScreenImpressionRate = 5;
  static inline int HintLoadingScreenLevelLimit = 40;
  static inline bool FbLoginBannerForceShow = false;
  static inline bool FbFriendsBannerForceShow = false;
  static inline int FbLoginBannerMinLevel = 11;

  // Points of the progressive event for what is left at the end of a level
  static inline int MoveBasicPieceProgressionReward = 5;
  static inline int MoveSpecialPieceProgressionReward = 1;
  static inline int MoveBreakWithSpecialReward = 10;

  // General
  static inline int UsernameChangeCount = 1;
  static inline int PerformanceMinFPS = 40;
  static inline bool IsReportingActive = false;
  static inline int TargetFrameRate = 60;
  // Shares the range of 0 to 1,000,000 with the coin rewards above.
  static inline int InitialGoldAmount = 1000;
  static inline std::string MinimumVersion;       // older versions ask for an update; empty turns this off
  static inline std::string AdminUserIds;         // comma-separated
  static inline std::string AdminAdvertisingIds;  // comma-separated

  // A new field must be added to this list too, or it cannot be found by its name and stays at its
  // default. The names are turned into text here, so renaming a field changes its key. Keeping the
  // order of the declarations makes a missing entry easy to spot.
  BOOST_DESCRIBE_CLASS(
      RemoteConfigs, (),
      (LevelOrder, LevelOverrideConfig, NormalDifficultyCoinReward, HardDifficultyCoinReward,
       VeryHardDifficultyCoinReward, MinAcceptedBasicPieceLinkCount, RocketMinRequirement, BombMinRequirement,
       BlasterMinRequirement, AreSpecialPiecesLinkable, LinkInstantDestroy, LongLinkVfx, LinkAoeActive,
       IsUnlinkRadiusAmplified, IsLinkCancelOnReturnToFirstActive, IsLinkCancelOnlyForOuterCells, IsRecursiveLinkActive,
       RainbowBlasterIsActive, LinkRadiusAmplifier, UnLinkPieceCoverageRadius, UnLinkPieceCoverageRadiusForFirstPiece,
       LinkCancelRadiusForOuterBorders, SmartLinkNonDiagonalAngleWeight, PlayOnRocketSmartSpawn, PropellerSmartSpawn,
       SingleHitBlasterBombCombo, ColorBlasterBasicSideDamage, MultipleGoldGainPerHitActive,
       PlayOnRocketSmartSpawnPercent, rocketUseSmartSpawn, ComboConsumesAllSpecials, BombExplosionNerfActive,
       AboveObstacleHasHigherPriority, RocketGoldGainPerHit, BombGoldGainPerHit, PropellerGoldGainPerHit,
       ColorBlasterGoldGainPerHit, PropellerUnlockLevel, PropellerSpawnLinkCount, PropellerSpawnScore,
       PropellerTutorialSpawnScore, BarFillConstant, PropellerSpawnPoint, RocketSpawnPoint, BombSpawnPoint,
       ColorBlasterSpawnPoint, PropellerBlasterComboType, PropellerSpawnBasicFill, WeakPropellerIsActive,
       WeakPropellerBigDoubleCombo, TriplePropellerIsActive, TripleWeakPropellerIsActive, InGamePlaneTooltipMaxLevel,
       RocketSpawnerPriorityNerfThreshold, BoosterRocketUnlockLevel, BoosterBombUnlockLevel,
       BoosterColorBlasterUnlockLevel, TileBreakerUnlockLevel, RowBreakerUnlockLevel, ColumnBreakerUnlockLevel,
       TileBreakerUnlockCount, RowBreakerUnlockCount, ColumnBreakerUnlockCount, FreeBoostersAtUnlock,
       RocketBoosterPurchaseAmount, BombBoosterPurchaseAmount, ColorBlasterBoosterPurchaseAmount,
       RocketBoosterPurchaseCost, BombBoosterPurchaseCost, ColorBlasterBoosterPurchaseCost, TileBreakerPurchaseAmount,
       RowBreakerPurchaseAmount, ColumnBreakerPurchaseAmount, TileBreakerPurchaseCost, RowBreakerPurchaseCost,
       ColumnBreakerPurchaseCost, WinStreakUnlockLevel, MaxWinStreakCount, WinStreak1RewardTypes, WinStreak2RewardTypes,
       WinStreak3RewardTypes, WinStreak1RewardCounts, WinStreak2RewardCounts, WinStreak3RewardCounts,
       MoveGoldPurchaseCosts, MoveGoldPurchaseAmounts, MoveGoldPurchaseSpecials, MaximumPlayOnInsistCount,
       ConsecutiveFailBonusMoveActive, ConsecutiveFailBonusMoveLevel, ConsecutiveFailBonusMoveActiveFail,
       ConsecutiveFailBonusMoveCount, ConsecutiveFailBonusMoveMax, FreeFirstPlayOnActive, FreeFirstPlayOnForceTutorial,
       FreeFirstPlayOnMaxLevel, RewardedMoveADLimit, RewardedMoveADInterval, RewardedMoveADMoveCount,
       LastMovesWarningCount, EndLevelCoinState, TapToSkipTapCount, TapToSkipActivationLevel, TapToSkipOffLevel,
       useDynamicMoveUI, OnBoardNewLevelElementTutorialActive, TargetMoveReminderTutorialsActive,
       ElementLandingTutorial, FewBasicParticlesActive, VariableBasicPieceDestroyAnimsActive,
       TargetMoveReminderTutorialsMinLevel, TargetMoveReminderTutorialsMaxLevel, TargetMoveReminderTutorialsMaxMove,
       HintLoadingScreenActiveLevel, HintLoadingScreenImpressionRate, HintLoadingScreenLevelLimit,
       FbLoginBannerForceShow, FbFriendsBannerForceShow, FbLoginBannerMinLevel, MoveBasicPieceProgressionReward,
       MoveSpecialPieceProgressionReward, MoveBreakWithSpecialReward, UsernameChangeCount, PerformanceMinFPS,
       IsReportingActive, TargetFrameRate, InitialGoldAmount, MinimumVersion, AdminUserIds, AdminAdvertisingIds),
      (), ())
};
