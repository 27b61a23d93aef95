#pragma once
#include <string_view>
#include <vector>

namespace Levels {

constexpr int LevelCount = 650, LastTutorialLevel = 20, LastOpeningLevel = 40;
constexpr int FirstSteadyLevel = 60;  // from here on the aims of the win rates stay the same
constexpr int FestivalEvery = 50;

// How an element sits on the board, which decides what it can be combined with.
enum class Placement {
  Teleport,   // part of the shape
  Post,       // never leaves, so it stands on the floor
  Block,      // a 2 x 2 obstacle
  LargeBird,  // a 2 x 2 piece that has to come down
  Arm,        // a road block
  Bird,       // has to come down
  Fixed,      // an obstacle that blocks its column until it breaks
  Loose,      // a blocker that falls
  Bubble,     // covers a piece that can still be linked
  Cloud,      // hides a piece
  LargeCloud,
  Grass,    // lies under pieces and small blockers
  Curtain,  // hides another element
};

// A kind of board item that levels are composed from.
struct Element {
  std::string_view Name;
  int FirstLevel;  // the hand-drawn level that introduces it
  Levels::Placement Placement;
  std::string_view Code;      // "*" stands for a colour's letter
  std::string_view Mission;   // empty for an element that only helps or hinders
  std::string_view Patterns;  // the tags of the patterns that suit it
  int MostCells = 99;
  int LeastHealth = 0, MostHealth = 0;  // 0: the level does not set it
  bool CanRain = false;                 // more of it may fall in from above
};

enum class Kind { Normal, Hard, VeryHard, Bonus };

// The accepted win rates of one player without boosters, and the one that the tuning aims at.
struct Aim {
  double Wanted = 0, Lowest = 0, Highest = 1;
};

// What a level is meant to be.
struct LevelPlan {
  int Number = 0;
  Levels::Kind Kind = {};
  bool IsHandDrawn = false;
  bool IsPractice = false;               // its main element is new
  std::vector<const Element*> Elements;  // the main one first

  // Levels up to 60 are tuned for the casual player, and the later ones for the practised one.
  Aim Practised, Casual;
  Aim Helped;  // the casual player after some losses in a row, on hard and very hard levels

  bool IsForCasual() const { return Number > LastTutorialLevel && Number <= FirstSteadyLevel; }
  const Aim& Tuned() const { return IsForCasual() ? Casual : Practised; }
  bool IsHard() const { return Kind == Levels::Kind::Hard || Kind == Levels::Kind::VeryHard; }
  std::string_view KindCode() const;
};

const LevelPlan& PlanOf(int number);

}  // namespace Levels
