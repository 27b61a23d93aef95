#pragma once
#include <array>
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "foundation/managers/Singleton.h"

class Piece;

// The automatic level player of the debug panel. It plays the current level several times without a move limit and logs
// how many moves each run took. Unlike AutoPlayer it runs inside the game's frames and hands the board whole links.
class ApsManager : public Singleton<ApsManager> {
 public:
  static constexpr int MostMoves = 200;  // a run is given up after this many

  static inline bool isActive = false;
  static inline float timeScale = 4;
  static inline bool followsHints = true;  // otherwise it plays for the missions
  static inline std::vector<Ref<Piece>> CurrentMoveLinkStack;
  static inline bool overrideWinStreakData = false;
  static inline int winStreakCount = 0;
  static inline bool overrideBoosters = false;
  static inline std::array<bool, 3> boosters{};  // by BoosterType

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
