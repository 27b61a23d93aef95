#pragma once
#include <array>
#include <string>

#include "foundation/managers/Singleton.h"
#include "guidance/tutorials/adaptive/SmartTutorialLogics.h"

// The remote key of the smart tutorial.
struct DynamicSmartTutorialRemoteConfigs {
  static inline std::string SmartTutorialConfigs = "{}";  // a SmartTutorialRemoteConfigs

  BOOST_DESCRIBE_CLASS(DynamicSmartTutorialRemoteConfigs, (), (SmartTutorialConfigs), (), ())
};

// The settings of the four rules: the lowest level, the missed chances that show the tutorial, the taken chances that
// end the rule, and the moves of grace before a chance counts as missed.
struct SmartTutorialRemoteConfigs {
  bool BiggerSpecialOverride = true;  // using a bigger special piece also counts for the smaller ones
  int MinMoves = 6;
  bool ComboActive = false;
  int ComboWaitLevel = 5, ComboCheckCount = 2, ComboCountForSkip = 2, ComboMoveGapForSkip = 0;
  bool RocketActive = false;
  int RocketWaitLevel = 1, RocketCheckCount = 2, RocketCountForSkip = 1, RocketMoveGapForSkip = 1;
  bool BombActive = false;
  int BombWaitLevel = 1, BombCheckCount = 2, BombCountForSkip = 1, BombMoveGapForSkip = 1;
  bool BlasterActive = false;
  int BlasterWaitLevel = 1, BlasterCheckCount = 2, BlasterCountForSkip = 1, BlasterMoveGapForSkip = 1;
};
BOOST_DESCRIBE_STRUCT(SmartTutorialRemoteConfigs, (),
                      (BiggerSpecialOverride, MinMoves, ComboActive, ComboWaitLevel, ComboCheckCount, ComboCountForSkip,
                       ComboMoveGapForSkip, RocketActive, RocketWaitLevel, RocketCheckCount, RocketCountForSkip,
                       RocketMoveGapForSkip, BombActive, BombWaitLevel, BombCheckCount, BombCountForSkip,
                       BombMoveGapForSkip, BlasterActive, BlasterWaitLevel, BlasterCheckCount, BlasterCountForSkip,
                       BlasterMoveGapForSkip))

// Repeats the tutorial of a special piece or combo that the player keeps ignoring, at most once per level.
class DynamicSmartTutorialController : public Singleton<DynamicSmartTutorialController> {
 public:
  ::SmartTutorialRemoteConfigs SmartTutorialRemoteConfigs;

  bool CheckTutorial();  // true when one starts

  // These answer false while there is no controller.
  static bool IsPossibleShowTutorial();
  static bool IsSkipCountAboveLimit(PieceType pieceType);
  static bool IsSkipCountAboveLimitForCombo();

  static bool ShouldCheckForCheckCount();  // no other tutorial runs or waits

  void OnCreated() override;

 private:
  void InitializeRules();
  void ResetForNewLevel();
  std::array<DynamicSmartTutorialLogicBase*, 4> Rules() { return {&_combo, &_blaster, &_bomb, &_rocket}; }

  ComboSmartTutorialLogic _combo;
  BlasterSmartTutorialLogic _blaster;
  BombSmartTutorialLogic _bomb;
  RocketSmartTutorialLogic _rocket;
  bool _areRulesInitialized = false;
  bool _shouldCheckForThisLevel = false;

  BOOST_DESCRIBE_CLASS(DynamicSmartTutorialController, (Component), (), (), ())
};
