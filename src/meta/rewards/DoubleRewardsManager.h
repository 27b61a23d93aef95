#pragma once
#include <optional>

#include "foundation/economy/DiffInfo.h"
#include "foundation/enums/GameState.h"
#include "foundation/enums/LevelDifficulty.h"
#include "foundation/managers/Singleton.h"

namespace Game::DoubleRewards {

// Runs the timed boost during which live events count a level's progress twice.
class DoubleRewardsManager : public Singleton<DoubleRewardsManager> {
 public:
  static bool IsDoubleRewardsActive();  // a boost that the running level has won counts from the next level on
  static int Doubled(int gain) { return IsDoubleRewardsActive() ? 2 * gain : gain; }
  static int DoubleRewardsRemainingTime();  // seconds
  // The boost started or ended during the last level.
  static bool IsDoubleRewardsJustActivatedFromLevel() { return Instance() && Instance()->_isJustActivatedFromLevel; }
  static bool WasLastLevelDoubled() { return IsDoubleRewardsActive() && !IsDoubleRewardsJustActivatedFromLevel(); }
  // A grant turned the boost on, and its item has not landed on the indicator yet.
  static bool WillShowAnimation() { return Instance() && Instance()->_willShowAnimation; }
  static void SetDoubleBoostAnimationComplete();

  void OnCreated() override;

 private:
  void OnGameStateChanged(GameState oldState, GameState newState);
  // -1 minutes end the boost.
  void OnDoubleRewardsBoostRequested(int timeInMinutes, const std::optional<DiffInfo>& diffInfo, bool shouldSendSync);
  void OnDoubleRewardsBoostRequestedDebug(int timeInMinutes, const std::optional<DiffInfo>& diffInfo,
                                          bool shouldSendSync);
  void StartRefreshIfNeeded();
  Engine::Task<> Refresh();

  bool _isJustActivatedFromLevel = false, _willShowAnimation = false;
  bool _doubleRewardsPreviousActiveState = false, _isInLevel = false, _startsAfterLevel = false;
  Engine::Routine _doubleBoosterTimer;

  BOOST_DESCRIBE_CLASS(DoubleRewardsManager, (Component), (), (), ())
};

}  // namespace Game::DoubleRewards

using Game::DoubleRewards::DoubleRewardsManager;

// What a won level counts in the league, the badge race and the season pass, before it is doubled.
constexpr int PointsForLevel(LevelDifficulty difficulty) {
  return difficulty == LevelDifficulty::VH ? 3 : difficulty == LevelDifficulty::H ? 2 : 1;
}
