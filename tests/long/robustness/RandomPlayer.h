#pragma once
#include <map>

#include "engine/base/Random.h"
#include "long/robustness/BadConnection.h"
#include "long/robustness/ExploringTest.h"
#include "long/robustness/OtherPlayer.h"

// The whole game with a player who does anything at any time.
class RandomPlayer : public ExploringTest {
 public:
  // From 1 to `count`, or the range in KNOTWELL_SEEDS=FIRST-LAST.
  static testing::internal::ParamGenerator<int> Seeds(int count);

 protected:
  void Seed(std::uint64_t seed);
  void ActOnce();  // one random action and a short wait

  int Pick(int count) { return _random.Range(0, count); }
  int Launches = 0;

  std::vector<std::string> TakeOwnErrors();  // without the game's reports of bad answers, clocks and disks

  void Connect() override;
  bool IsOnline = true;
  bool IsWeatherSteady = false;  // then only the test changes it
  bool HasOtherDevice = false;   // then the server keeps the saves, too
  const std::shared_ptr<NetworkWeather> Weather = std::make_shared<NetworkWeather>();

 private:
  void TapControl();
  void TapControlRepeatedly();
  void TapTwoControls();
  void HoldControlDuringAnotherAction();
  void TapEarlierPoint();
  void TapAnywhere();
  void Drag();
  void TurnWheel();
  void PressBackKey();
  void Type();
  void PlayMoves();
  void ShortenLevel();
  void Idle();
  void Stutter();
  void Resize();
  void LoseFocusBriefly();
  void GoAway();
  void Restart();
  void SetClock();
  void FillDisk();
  void ChangeWeather();
  void LetOtherPlayerAct();
  void UseOtherDevice();

  Target ChooseTarget();
  Vec2 RandomPoint();
  double RandomAbsence();

  Engine::RandomSource _random{1};
  std::map<std::string, int> _tapCounts;
  std::vector<Vec2> _earlierPoints;
  bool _isHolding = false, _isDiskFull = false;
  int _changesByOtherDevice = 0;
  std::optional<BadConnection> _connection;
  OtherPlayer _otherPlayer;
};
