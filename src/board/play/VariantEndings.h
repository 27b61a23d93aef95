#pragma once
#include "foundation/Names.h"

class BoardManager;

// The other ways in which a level ends: a bonus level that is left early, and levels on which pairs are joined. There
// are none of these yet.
class VariantEndings : public Tracked {
 public:
  explicit VariantEndings(BoardManager&) {}

  void CheckAllColumnsStabilizationForBonusLevelEarlyQuit() {}
  void OnConnectItemGameModeCrossMarkRequested(Vec3 /*position*/, float /*displayDuration*/) {}
};
