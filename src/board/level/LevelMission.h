#pragma once
#include <vector>

#include "foundation/Names.h"

// A goal of a level: collect a number of items of one kind.
class LevelMission : public Tracked {
 public:
  LevelMission(int count, int metaId);

  int count = 0;   // still to collect
  int metaId = 0;  // an item, or a mission for a family of them
  Action<int> MissionCountChanged;

  int Count() const { return count; }
  virtual void ChangeMissionCount(int delta) { count += delta; }
  void SetMissionCount(int missionCount) { count = missionCount; }
  void ChangeMissionTarget(int id);
  const std::vector<int>& GetTargetIds() const { return _targetIds; }
  bool IsInTargetIds(int id) const;
  bool IsBasicPieceMission() const;

 private:
  std::vector<int> _targetIds;
};

// The mission of a bonus level, which counts the collected items upwards.
class BonusLevelMission : public LevelMission {
 public:
  using LevelMission::LevelMission;
  void ChangeMissionCount(int delta) override;
};
