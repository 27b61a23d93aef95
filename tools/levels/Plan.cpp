/*
 * Decides for each level from 1 to 650 its kind, its accepted win rates and the elements that it
 * combines. MakePlan goes through the levels in ascending order, because the choice for one
 * depends on what the earlier ones used, paired and introduced. SetRates fills in the aims, while
 * GoTogether and IsBulky limit which elements may join a level. The plans are built once, on the
 * first call of PlanOf, and point into AllElements, whose order also settles ties between elements
 * that have waited equally long.
 */
#include "Plan.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "engine/base/Random.h"

namespace Levels {

namespace {

using enum Placement;

// In the order of their introduction. Coins come with the first bonus level, 40.
// clang-format off
constexpr Element AllElements[] = {
    {"boxes",              7,   Fixed,      "OB",   "OB",   "solid dots", 26, 1, 3},
    {"bubbles",            11,  Bubble,     "SBu",  "SBu",  "area solid"},
    {"grass",              14,  Grass,      "SG",   "SG",   "area",       99, 1, 2},
    {"coloured boxes",     18,  Fixed,      "OCB*", "CBo",  "solid dots", 16, 1, 2},
    {"clouds",             19,  Cloud,      "SC",   "SC",   "solid area", 26, 1, 3},
    {"balloons",           28,  Loose,      "Ba",   "Ba",   "solid area", 28, 0, 0, true},
    {"birds",              49,  Bird,       "Bi",   "Bi",   "perch"},
    {"vases",              58,  Loose,      "SB",   "SB",   "solid dots", 20, 0, 0, true},
    {"large boxes",        67,  Block,      "OLB",  "OLB",  "blocks",     99, 3, 4},
    {"ticket boxes",       76,  Post,       "OH",   "OH",   "posts"},
    {"cages",              85,  Fixed,      "OCa",  "OCa",  "solid dots", 16, 1, 2},
    {"coloured balloons",  94,  Loose,      "B*",   "CBa",  "solid dots", 20},
    {"teleports",          103, Teleport,   "",     "",     ""},
    {"powder kegs",        112, Loose,      "EP",   "EP",   "dots",       8},
    {"cupcakes",           121, Loose,      "C",    "C",    "solid area", 28, 0, 0, true},
    {"soil",               130, Fixed,      "OSo",  "OSo",  "solid",      28, 2, 3},
    {"propeller spawners", 139, Post,       "OPS",  "",     "posts",      4},
    {"large clouds",       148, LargeCloud, "SLC",  "SLC",  "blocks",     99, 2, 3},
    {"bottle holders",     157, Block,      "OBH",  "OBH",  "blocks",     16, 3, 6},
    {"light bulbs",        166, Loose,      "LBu",  "LBu",  "dots solid", 12},
    {"road blocks",        175, Arm,        "ORB",  "ORB",  "arms"},
    {"bubble spawners",    184, Loose,      "BSP",  "BSP",  "dots",       6},
    {"large birds",        193, LargeBird,  "LB",   "LB",   "nest"},
    {"statues",            202, Fixed,      "OS",   "OS",   "solid dots", 16, 2, 3},
    {"invaders",           214, Fixed,      "OI",   "OI",   "solid",      20},
    {"paint buckets",      226, Loose,      "PB*",  "CPB",  "dots",       10},
    {"vaults",             238, Block,      "OV",   "OV",   "blocks",     20, 4, 4},
    {"rocket spawners",    250, Post,       "ORS",  "",     "posts",      2},
    {"curtains",           262, Curtain,    "Scu",  "",     "curtain"},
    {"hives",              274, Loose,      "OSP",  "3003", "dots solid", 14},
    {"ovens",              286, Post,       "ODCT", "ODCT", "posts"},
    {"stone frogs",        298, Loose,      "SP",   "SP",   "dots solid", 14},
    {"TNT boxes",          310, Block,      "OT",   "OT",   "blocks",     8,  4, 8},
    {"coloured bulbs",     322, Loose,      "LB*",  "CLB",  "dots",       8},
    {"cloud makers",       334, Fixed,      "OCM",  "OCM",  "dots",       4,  2, 3},
    {"light panels",       346, Block,      "OLP",  "OLP",  "blocks",     16, 1, 2},
};
// clang-format on

constexpr int PracticeLevels = 3;  // after an introduction
// Each earlier meeting with a chosen element puts a candidate back as if it had been used 12
// levels later.
constexpr int WaitPerMeeting = 12, Never = 100'000;

// The order of the tests matters because the divisors overlap: 60 is divisible by 6 and 3 too but
// becomes a bonus level, 24 is very hard rather than hard, and 27 is hard.
Kind KindOf(int number) {
  if (number <= LastTutorialLevel) return number == LastTutorialLevel ? Kind::Hard : Kind::Normal;
  return number % 20 == 0  ? Kind::Bonus
         : number % 6 == 0 ? Kind::VeryHard
         : number % 3 == 0 ? Kind::Hard
                           : Kind::Normal;
}

bool IsAnyOf(const Element& element, std::initializer_list<Placement> placements) {
  return std::ranges::find(placements, element.Placement) != placements.end();
}

// Most rules see a in one role and b in the other, so one call does not settle a pair. Birds
// hinder teleports, but the call with teleports first returns false. GoTogether therefore asks
// both ways.
bool Hinders(const Element& a, const Element& b) {
  if (IsAnyOf(a, {Bird, LargeBird}) && IsAnyOf(b, {Post, Teleport, Bird, LargeBird, Curtain})) return true;
  if (a.Placement == Teleport && IsAnyOf(b, {Post, Block, Arm, Curtain})) return true;
  if (a.Placement == Curtain && !IsAnyOf(b, {Fixed, Loose})) return true;
  if (IsAnyOf(a, {Cloud, LargeCloud}) && (IsAnyOf(b, {Cloud, LargeCloud}) || b.Code == "OCM")) return true;
  if (a.Code == "BSP" && (b.Placement == Bubble || b.Code == "OCM")) return true;  // their missions would overlap
  // Two elements without a mission would leave the pair without a goal.
  return a.Mission.empty() && b.Mission.empty();
}

// Whether it can cover enough cells to make a picture.
bool IsBulky(const Element& element) {
  // Birds and teleports keep the default of 99 cells and would pass on the number alone. Light
  // bulbs pass with 12, and paint buckets fail with exactly 10.
  return element.MostCells > 10 && !IsAnyOf(element, {Teleport, Post, Bird, LargeBird, Curtain});
}

// Two of one placement would compete for the same cells and look alike.
bool GoTogether(const Element& a, const Element& b) {
  return a.Placement != b.Placement && !Hinders(a, b) && !Hinders(b, a);
}

// For normal, hard and very hard levels.
constexpr double PractisedRates[] = {0.78, 0.5, 0.3};
// The casual player's rates from level 21 on fall to those that he has after level 60.
constexpr double FirstCasualRates[] = {0.95, 0.9, 0.85}, LastCasualRates[] = {0.68, 0.4, 0.25};
// Later levels that the two players find unequally hard depend on tricks or on luck.
constexpr Aim LaterCasualAims[] = {{0.62, 0.42, 0.85}, {0.31, 0.12, 0.52}, {0.17, 0.04, 0.36}};

constexpr Aim HelpedAim = {0.4, 0.25, 1};

// The arrays of rates are indexed by the kind, which works because bonus levels, the fourth kind,
// return before the first lookup. An aim left at its default wants 0 and accepts everything from 0
// to 1, as Helped does on levels that are not hard.
void SetRates(LevelPlan& plan) {
  if (plan.IsHard()) plan.Helped = HelpedAim;
  if (plan.Kind == Kind::Bonus) {
    plan.Practised = plan.Casual = {1, 1, 1};
    return;
  }
  if (plan.Number <= LastTutorialLevel) {
    plan.Practised = plan.Casual = {plan.Kind == Kind::Hard ? 0.95 : 0.99, 0.9, 1};
    return;
  }
  const int kind = static_cast<int>(plan.Kind);
  if (!plan.IsForCasual()) {
    const bool isIntroduction = std::ranges::count(AllElements, plan.Number, &Element::FirstLevel) > 0;
    const double rate = PractisedRates[kind];
    // A normal level gets 0.65 to 0.9 around 0.78, and a hard one 0.4 to 0.6 around 0.5. An
    // introduction aims at 0.81 within the same limits.
    plan.Practised = plan.Kind == Kind::Normal ? Aim{isIntroduction ? rate + 0.03 : rate, rate - 0.13, rate + 0.12}
                                               : Aim{rate, rate - 0.1, rate + 0.1};
    plan.Casual = LaterCasualAims[kind];
    return;
  }
  // Runs from 0 at level 21 to 1 at level 60, in 39 steps. On level 21 the wanted rate is 0.85 to
  // 0.95 by kind, and the upper limit of a normal level is cut from 1.05 to 1.
  const double way = double(plan.Number - LastTutorialLevel - 1) / (FirstSteadyLevel - LastTutorialLevel - 1);
  const double rate = std::lerp(FirstCasualRates[kind], LastCasualRates[kind], way);
  plan.Casual = {rate, rate - 0.1, std::min(rate + 0.1, 1.0)};
}

// Entry 0 stays unused, so that the level number is the index. lastUse and meetings carry the
// history from level to level. The generator has a fixed seed and serves all choices, so one draw
// more or less can change the plans of all later levels.
std::vector<LevelPlan> MakePlan() {
  std::vector<LevelPlan> plans(LevelCount + 1);
  std::map<const Element*, int> lastUse;
  std::map<std::set<const Element*>, int> meetings;
  Engine::RandomSource random(1);
  const Element* newest = nullptr;
  int practised = 0;
  for (int number = 1; number <= LevelCount; ++number) {
    LevelPlan& plan =
        plans[number] = {number, KindOf(number), number <= LastOpeningLevel || number % FestivalEvery == 0};
    SetRates(plan);
    const Element* introduced = std::ranges::find(AllElements, number, &Element::FirstLevel);
    if (introduced != std::end(AllElements)) {
      plan.IsHandDrawn = true;
      plan.Elements = {newest = introduced};
      practised = number <= LastOpeningLevel ? PracticeLevels : 0;
    }
    // These levels record no use and spend no practice. Birds come in at 49 and level 50 is
    // hand-drawn, so they are practised on 51 to 53.
    if (plan.IsHandDrawn || plan.Kind == Kind::Bonus) continue;

    std::size_t count = number < 100 ? random.Range(1, 3) : random.Chance(number < 250 ? 0.25f : 0.5f) ? 3 : 2;
    if (practised < PracticeLevels) {
      plan.Elements = {newest};
      plan.IsPractice = true;
      count = 2;
      ++practised;
    }
    // A new element is practised beside one that the opening levels have made familiar.
    const int knownBefore = plan.IsPractice ? LastOpeningLevel : number;
    // The elements that have waited longest come first, with some chance so that the pairs vary. Those that have
    // already met the chosen ones wait longer.
    std::map<const Element*, int> order;
    // A lower place is better. An element last used on level 80 starts from 80 plus the chance,
    // one not yet used from 0, and those introduced before level 20 gain 5. Elements of the
    // previous level are no candidates.
    for (const Element& element : AllElements)
      if (element.FirstLevel < knownBefore && std::ranges::count(plans[number - 1].Elements, &element) == 0)
        order[&element] = lastUse[&element] + random.Range(0, 12) - (element.FirstLevel < 20 ? 5 : 0);
    // Takes one element a turn until the count is reached and one of them is bulky. The last free
    // place is kept for a bulky one if there is none yet, so the list does not grow beyond the
    // count.
    for (;;) {
      const bool hasBulk = std::ranges::any_of(plan.Elements, [](const Element* other) { return IsBulky(*other); });
      if (plan.Elements.size() >= count && hasBulk) break;
      const Element* next = nullptr;
      int least = 0;
      for (const Element& element : AllElements) {
        const auto waiting = order.find(&element);
        if (waiting == order.end() || (plan.Elements.size() + 1 >= count && !hasBulk && !IsBulky(element))) continue;
        int place = waiting->second;
        for (const Element* other : plan.Elements)
          place += GoTogether(element, *other) ? WaitPerMeeting * meetings[{&element, other}] : Never;
        if (place < Never && (!next || place < least)) next = &element, least = place;
      }
      // Without a candidate the level keeps fewer elements than planned.
      if (!next) break;
      // Counted before next joins the list, or it would meet itself. With a set as the key, the
      // order of the two does not matter.
      for (const Element* other : plan.Elements) ++meetings[{next, other}];
      plan.Elements.push_back(next);
      order.erase(next);
    }
    for (const Element* element : plan.Elements) lastUse[element] = number;
  }
  // Elements that cannot be a mission are introduced with boxes, so the next level has something else beside them.
  const Element* boxes = &AllElements[0];
  // Only the lists change places; number, kind and aims stay. For teleports, introduced at 103,
  // these are levels 104 and 105.
  for (const Element& element : AllElements)
    if (element.Mission.empty() && std::ranges::count(plans[element.FirstLevel + 1].Elements, boxes) > 0)
      std::swap(plans[element.FirstLevel + 1].Elements, plans[element.FirstLevel + 2].Elements);
  return plans;
}

}  // namespace

// The codes stand in the order of Kind, so a new kind needs its entry at the same position.
std::string_view LevelPlan::KindCode() const {
  constexpr std::string_view codes[] = {"N", "H", "VH", "B"};
  return codes[static_cast<int>(Kind)];
}

// Numbers below 0 or above LevelCount throw std::out_of_range, and 0 gives an empty plan. The
// references stay valid until the program ends.
const LevelPlan& PlanOf(int number) {
  static const std::vector<LevelPlan> plans = MakePlan();
  return plans.at(number);
}

}  // namespace Levels
