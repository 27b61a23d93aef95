#pragma once
#include <map>

#include "foundation/Names.h"

class RushEventInGameAnimController;

// Counts the rush points of the level that is being played, and shows a counter above each firing colour blaster.
class RushLevelScore : public Tracked {
 public:
  RushLevelScore();

  int Points() const { return _virtualScoreInSession; }
  bool HasScored() const { return _hasScored; }  // also for 0 points, once the missions are complete
  void StopCounters();

  // What the colour blasters that are left at the end would have hit. Halves go to the even neighbour.
  static int EstimateForRemainingBlasters(int blasters, int activeCells);

 private:
  void OnHit(int id, int amount, bool isFirstHit, Vec3 position);
  void OnBlasterFinished(int id);
  void OnMissionCompleted();

  int _virtualScoreInSession = 0;
  bool _hasScored = false;
  std::map<int, Ref<RushEventInGameAnimController>> _rushEventAnimsDict;  // by blaster id
};
