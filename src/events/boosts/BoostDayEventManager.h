/*
 * Connects a boost day to the level flow and the home page. Once loading is complete it refreshes
 * the day and starts a check that runs every second; a finished level then either counts as a win
 * or resets the streak. Questions about what to show are answered from T::Day(), which holds the
 * event's progress, while this class keeps two flags and the routine.
 */
#pragma once
#include "board/level/LevelManager.h"
#include "engine/objects/EverySecond.h"
#include "events/boosts/BoostDay.h"
#include "events/framework/BaseEventManager.h"
#include "foundation/managers/GameStatus.h"

// Base of the two boost-day managers. T supplies its rules as the static function Day().
template <class T>
class BoostDayEventManager : public OfflineBaseEventManager<T> {
 public:
  bool HasLevelStartedWithActiveEvent = false;  // The board reads this, so a level keeps its boost to the end.

  bool GetIsActive() const { return T::Day().IsBoostOn(); }
  void SetHasLevelStartedWithActiveEvent(bool status) { HasLevelStartedWithActiveEvent = status; }
  // The result is dropped because the call is made for its effect on the day's state; the popup
  // does the same when it opens.
  void Initialize() { T::Day().CanBeActive(); }

  bool CanShowInMainMenu(EventButtonShowType) override { return T::Day().CanBeActive(); }
  // The flag is rewritten at each finished level, so this speaks for the latest one.
  bool CanPlayEarnAnimationAfterLevelFinished() override {
    return T::Day().CanBeActive() && _hasIncreasedEarnPointOnLevelFinish;
  }
  // The popup clears isEventJustActivated when its activation panel closes, so the announcement is
  // not repeated after later wins.
  bool WillMakeActionAfterMenuRewards() override {
    return EventSystemController::EventSystemState() == EventSystemState::LevelEndWin && T::Day().isEventJustActivated;
  }
  void EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType) override { T::Day().showPopup().Dispatch(); }

 protected:
  void OnLoadingCompleted() override {
    Initialize();
    // If loading completes again, the earlier routine ends first, so two checks do not run side by
    // side.
    _daysRoutine.Stop();
    // Midnight may pass while the player is on the home page.
    _daysRoutine = this->StartRoutine(Engine::EverySecond([this, wasActive = T::Day().CanBeActive()]() mutable {
      // Leaves wasActive untouched during a level, so a change made meanwhile is noticed at the
      // first check back in the menu.
      if (GameStatus::CurrentGameState != GameState::Menu) return;
      const bool isActive = T::Day().CanBeActive();
      // Stores the new state and compares the old one: going from true to false updates once, and
      // the next false after false stays quiet.
      if (std::exchange(wasActive, isActive) != isActive) this->DataUpdated();
    }));
  }

  void OnLevelFinished(bool isSuccess) override {
    BoostDay& day = T::Day();
    // CountWin changes the streak, so it stands last: a loss or a won CI level stops the chain
    // before it.
    _hasIncreasedEarnPointOnLevelFinish =
        isSuccess && LevelManager::LastWonLevelDifficulty() != LevelDifficulty::CI && day.CountWin();
    if (isSuccess) return;
    // Passes the flag kept for this level, not the current state, which may have changed while the
    // level was played.
    day.ResetCurrentStreak(HasLevelStartedWithActiveEvent);
    if (day.CanBeActive()) day.updateButton().Dispatch(false);
  }

  // The level flag is a plain member that starts as false in a new manager, so the day itself is
  // asked here.
  void GameIsClosedOrCrashedOnGameplay() override { T::Day().ResetCurrentStreak(GetIsActive()); }

 private:
  bool _hasIncreasedEarnPointOnLevelFinish = false;
  Engine::Routine _daysRoutine;
};
