#pragma once
#include <string>
#include <vector>

#include "board/play/ApsStatus.h"
#include "engine/base/Describe.h"
#include "foundation/managers/Singleton.h"

// The automatic level player of the debug panel. It plays the current level several times without a move limit and logs
// how many moves each run took. Unlike AutoPlayer it runs inside the game's frames and hands the board whole links.
class ApsManager : public Singleton<ApsManager>, public ApsStatus {
 public:
  static constexpr int MostMoves = 200;  // a run is given up after this many

  static inline bool followsHints = true;  // otherwise it plays for the missions

  void Start(int runCount);
  void Stop();  // logs the results and restarts the level for the player
  const std::vector<int>& MovesOfRuns() const { return _movesOfRuns; }

  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void StartRun();
  void FinishRun();
  void MakeMove();
  void Deactivate();

  std::string _levelId;
  int _runCount = 0, _moves = 0;
  std::vector<int> _movesOfRuns;
  bool _wasTesterModeActive = false, _wasReplayingSameLevel = false;

  BOOST_DESCRIBE_CLASS(ApsManager, (Component), (), (), ())
};
