#pragma once
#include <initializer_list>

#include "long/robustness/ExploringTest.h"
#include "ui/framework/UIScreen.h"

class UIWindow;

// The whole game with a player who uses it as it is meant: follows the tutorials, joins and claims what is offered,
// plays levels by links and pays when gold runs out. The player only touches the screen. An action throws when the
// player is stuck.
class RegularPlayer : public ExploringTest {
 protected:
  static constexpr int CarelessSight = 3, PracticedSight = 9, ExpertSight = 13;

  // How the next try of a level is played.
  struct Attempt {
    int Sight = PracticedSight;  // the longest link that the player sees
    bool UsesBoosters = false;
    int SuperPowers = 0, Continues = 0;  // at most
    bool BuysRescue = false;             // in place of the first continue
    bool RefillsLives = false;
    int QuitsAfterMoves = -1;
    bool WinsAtOnce = false;  // without playing
  };

  // The worst case of something, and where it happened.
  struct Worst {
    double Amount = 0;
    std::string Where;
  };

  RegularPlayer();

  // Answers whatever is on the screen, and plays a running level, until the goal is reached.
  void PlayUntil(const std::function<bool()>& isReached);
  void ReturnHome();  // until nothing more opens on the home page; fails after more than two popups in a row

  // These begin on the home page. All but BeginLevel end there.
  void BeginLevel(const Attempt& attempt);
  void PlayLevel(const Attempt& attempt);
  void BuyTasks();
  bool Visit(std::initializer_list<std::string_view> controls);  // taps each in turn; false when one is not there

  // Taps the first of these controls that can be touched. Names are matched as by MatchesControlName.
  bool TapAny(std::initializer_list<std::string_view> names);
  bool WaitAndTap(std::string_view name);  // waits while input is blocked, and then for a second
  static bool CanBuyTask();

  int MovesMade = 0;  // in the running or the last level
  Worst LongestWait, LongestWaitInLevel;

 private:
  static const UIWindow* TopWindow();
  bool TapAnyBelow(const Object& root, std::initializer_list<std::string_view> names);
  bool React();
  bool Answer(const UIWindow& window);
  bool AnswerStartPopup(const Object& popup);
  bool AnswerOutOfMoves(const Object& panel);
  bool PlayTurn();
  bool CanDoAnything() const;
  void OnScreenOpened(UIScreen& screen);
  bool IsAnswer(const std::string& popup);

  Attempt _attempt;
  bool _hasGivenUp = false;  // for want of lives
  int _superPowersUsed = 0;
  std::vector<std::string> _popups;  // not asked for, since the last level or the start of the game
  std::string _answer;               // the last button that was tapped, except those of rewards
  bool _countsPopups = false;
  double _readingTime = 0;
};
