#pragma once
#include <deque>
#include <span>
#include <string>
#include <vector>

#include "app/game/GameDump.h"
#include "support/TutorialTest.h"

// The whole game for tests that do not know its screens: they find the controls in the running game and try them.
class ExploringTest : public TutorialTest {
 protected:
  // Something that takes a tap, and a point at which a tap reaches it.
  struct Target {
    std::string Path;
    Vec2 Point;
  };

  // The save data that a run begins with. Level 1 stands for the very first start.
  struct SavedPlayer {
    int Level = 1, Gold = 0, Stars = 0, Lives = 5, WinStreak = 0;
  };
  static constexpr int LastLevel = -1;

  ExploringTest();
  ~ExploringTest() override;

  // Each of these leaves the game closed.
  void Close();  // without saving
  void CreateSave(const SavedPlayer& player);

  testing::AssertionResult Launch();  // runs until loading has ended
  virtual void Connect() {}           // before each launch; without a server the game is offline

  void Step(int frames = 1);
  void Run(double seconds);
  void Tap(Vec2 point);
  void PressBack();
  bool MakeMove();  // false when the board offers none

  static std::vector<Target> FindTargets();
  static std::vector<Target> FindTargets(const Object& root);
  // "Screen/button" matches a button at any depth below the screen, and "button" matches it on any screen.
  static bool MatchesControlName(const std::string& path, std::string_view name);
  static bool IsInLevel();
  static bool IsPlayersTurn();
  static bool IsHome();

  // These try the controls until the goal is reached. They fail when nothing new has appeared for 15 seconds.
  testing::AssertionResult GoHome();
  testing::AssertionResult GoIntoLevel();  // also succeeds when a popup says why no level can start

  static testing::AssertionResult NoBalanceIsNegative();
  // Lets the game send what it has not sent yet, and compares all balances with those of the server.
  testing::AssertionResult ServerHasTheSameBalances();

  // Records an action for the failure message. With KNOTWELL_TRACE set, it is also printed at once.
  void Note(const std::string& action);
  std::string LastActions() const;

  float FrameSeconds = 1.0f / 60;
  double PlayedSeconds = 0;

 private:
  testing::AssertionResult Reach(bool (*isReached)(), std::span<const std::string_view> preferred);

  std::deque<std::string> _actions;
};
