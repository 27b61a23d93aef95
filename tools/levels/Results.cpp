/*
 * Keeps the win counts of the automatic player in one text file per run and turns them into the
 * report on all levels. SaveMeasurement appends a line under a hash of the level's text, and
 * FindMeasurement takes the newest line with that hash. WriteReport needs the checks of every
 * level to exist already; it passes each level to two plots and a CSV table and gathers the rates
 * in bands for a printed table. The aims that the rates are held against come from PlanOf.
 */
#include "Results.h"

#include <algorithm>
#include <cmath>
#include <iomanip>
#include <iostream>
#include <map>

#include "Files.h"
#include "Help.h"
#include "Plan.h"
#include "engine/base/Format.h"

namespace Levels {

namespace {

using Engine::Format;

// The names stand in the order of Run, so both have to change together.
std::filesystem::path ResultsPath(Run run) {
  constexpr const char* names[] = {"tuning", "check", "casual-check", "full-rate", "help-tuning", "help-check"};
  return SourcePath(Format("build/levels/{}.txt", names[static_cast<int>(run)]));
}

constexpr const char* KindColors[] = {"#2b8a3e", "#e8890c", "#c2255c", "#1971c2"};
constexpr const char* KindNames[] = {"normal", "hard", "very hard", "bonus"};

// For runs without help the text is hashed with its help set to 0. When the tuner later writes a
// help strength into the level, its tuning and plain checks are still found.
std::size_t KeyOf(Run run, const std::string& levelText) {
  return std::hash<std::string>()(HasHelp(run) ? levelText : WithHelp(levelText, 0));
}

// The win rates of the practised and the casual player, and below them the move counts, all over the level number.
class Plot {
 public:
  Plot(int levels, int pixelsPerLevel, int labelEvery);
  void Add(const LevelPlan& plan, const Measurement& practised, const Measurement& casual);
  std::string Svg() const { return _svg + "</svg>\n"; }

 private:
  // SVG counts y downwards, so each bottom is the line of 0. At 3 pixels a percent the practised
  // chart reaches from 350 up to 50 and the casual one from 710 to 410. At 6 pixels a move, 10
  // moves lie at 960 and 40 at 780.
  static constexpr int Left = 50, PractisedBottom = 350, CasualBottom = 710, MovesBottom = 1020;
  static int RateY(int bottom, double rate) { return bottom - 3 * Percent(rate); }
  static int MovesY(int moves) { return MovesBottom - 6 * moves; }
  int X(int number) const { return Left + number * _pixelsPerLevel; }

  void Text(int x, int y, const std::string& text, const char* anchor, const char* color = "#333") {
    _svg += Format("<text x='{}' y='{}' text-anchor='{}' fill='{}'>{}</text>\n", x, y, anchor, color, text);
  }
  void GridLine(int y, const std::string& label) {
    _svg += Format("<path d='M{} {}H{}' stroke='#ddd'/>", Left, y, X(_levels));
    Text(Left - 6, y + 4, label, "end");
  }
  void Dot(int x, int y, Kind kind) {
    _svg += Format("<circle cx='{}' cy='{}' r='{}' fill='{}'/>\n", x, y, _pixelsPerLevel < 5 ? 2.5 : 4,
                   KindColors[static_cast<int>(kind)]);
  }
  void Rates(int bottom, const char* title, Aim LevelPlan::*aim);
  void Range(Kind kind, int bottom, Aim LevelPlan::*aim);

  int _levels, _pixelsPerLevel;
  std::string _svg;
};

// Draws the bands, the grid and the labels before any level is added, because SVG paints in the
// order of the text and the dots have to end up on top. The width for all levels is 50 + 650 * 2 +
// 20 = 1370.
Plot::Plot(int levels, int pixelsPerLevel, int labelEvery) : _levels(levels), _pixelsPerLevel(pixelsPerLevel) {
  _svg = Format(
      "<svg xmlns='http://www.w3.org/2000/svg' width='{}' height='1000' font-family='sans-serif' font-size='13'>\n"
      "<rect width='100%' height='100%' fill='white'/>\n",
      X(levels) + 20);
  Rates(PractisedBottom, "Win rate of the practised player", &LevelPlan::Practised);
  Rates(CasualBottom, "Win rate of the casual player", &LevelPlan::Casual);
  for (int moves = 10; moves <= 40; moves += 10) GridLine(MovesY(moves), Format("{}", moves));
  for (int number = labelEvery; number <= levels; number += labelEvery)
    Text(X(number), 985, Format("{}", number), "middle");
  for (int kind = 0; kind < 4; ++kind)
    Text(X(levels) - 320 + 80 * kind, 30, KindNames[kind], "start", KindColors[kind]);
  Text(Left, MovesY(40) - 20, "Moves", "start");
}

void Plot::Rates(int bottom, const char* title, Aim LevelPlan::*aim) {
  for (const Kind kind : {Kind::Normal, Kind::Hard, Kind::VeryHard}) Range(kind, bottom, aim);
  for (int percent = 0; percent <= 100; percent += 20)
    GridLine(RateY(bottom, percent / 100.0), Format("{} %", percent));
  Text(Left, RateY(bottom, 1) - 20, title, "start");
}

// The band in which the levels of this kind are meant to lie.
void Plot::Range(Kind kind, int bottom, Aim LevelPlan::*aim) {
  // The upper edge is collected from left to right and the lower one from right to left, by
  // putting each point in front. Joined, they go once around the band; in the same direction the
  // outline would cross itself.
  std::string upper, lower;
  for (int number = LastTutorialLevel + 1; number <= _levels; ++number) {
    const LevelPlan& plan = PlanOf(number);
    const Aim& range = plan.*aim;
    // A wanted rate of 0 means that the plan sets no aim for this player, as for the practised one
    // on levels 21 to 60.
    if (plan.Kind != kind || range.Wanted == 0) continue;
    upper += Format("{},{} ", X(number), RateY(bottom, range.Highest));
    lower = Format("{},{} ", X(number), RateY(bottom, range.Lowest)) + lower;
  }
  _svg += Format("<polygon points='{}' fill='{}' opacity='0.1'/>\n", upper + lower, KindColors[static_cast<int>(kind)]);
}

// Levels beyond the range of the plot are dropped, so the caller can pass each level to both
// plots. Bonus levels show only their moves.
void Plot::Add(const LevelPlan& plan, const Measurement& practised, const Measurement& casual) {
  if (plan.Number > _levels) return;
  Dot(X(plan.Number), MovesY(practised.Moves), plan.Kind);
  if (plan.Kind == Kind::Bonus) return;
  Dot(X(plan.Number), RateY(PractisedBottom, practised.Rate()), plan.Kind);
  Dot(X(plan.Number), RateY(CasualBottom, casual.Rate()), plan.Kind);
}

// The levels of one row of the table in docs/levels.md.
struct Band {
  int Levels = 0, Outside = 0;
  struct Rates {
    int Count = 0;
    // Lowest starts at the top and Highest at the bottom, so the first rate replaces both.
    double Sum = 0, Lowest = 1, Highest = 0;
  } Practised, Casual, Helped;

  void Add(Rates& rates, double rate) {
    ++rates.Count;
    rates.Sum += rate;
    rates.Lowest = std::min(rates.Lowest, rate);
    rates.Highest = std::max(rates.Highest, rate);
  }
  std::string Describe(const Rates& rates) const {
    // The lone separator stands for two empty cells and keeps the later columns in place.
    if (rates.Count == 0) return " | ";
    return Format("{} % | {} to {} %", Percent(rates.Sum / rates.Count), Percent(rates.Lowest), Percent(rates.Highest));
  }
};

// The rows of the table, in their order.
int BandOf(const LevelPlan& plan) {
  // Level 63 is hard and gets 4 * 3 + 1 = 13, which NameOfBand splits again into kind 1 and range
  // 3. The first 20 levels share row 0, even the hard level 20.
  if (plan.Number <= LastTutorialLevel) return 0;
  const int range = plan.Number > FirstSteadyLevel ? 3 : plan.Number > LastOpeningLevel ? 2 : 1;
  return 4 * range + static_cast<int>(plan.Kind);
}

std::string NameOfBand(int band) {
  constexpr const char* ranges[] = {"1 to 20", ", 21 to 40", ", 41 to 60", ", from 61"};
  return Format("{}{}", band == 0 ? "" : KindNames[band % 4], ranges[band / 4]);
}

// Compares the two frame rates on the levels that were played at both.
void PrintFrameRateEffect() {
  // The variance of a difference is the sum of both variances. With 100 games at 50 % in each run
  // that is 0.0025 + 0.0025 = 0.005 for a level. Four such levels give an error of sqrt(0.02) / 4,
  // or 3.5 points, for the average, and 7.1 points for one level.
  int levels = 0;
  double difference = 0, variance = 0, squares = 0;
  for (int number = 1; number <= LevelCount; ++number) {
    const std::string text = ReadText(PathOf(number));
    const auto checked = FindMeasurement(Run::Check, text), full = FindMeasurement(Run::FullRate, text);
    if (!checked || !full || PlanOf(number).Kind == Kind::Bonus) continue;
    ++levels;
    difference += full->Rate() - checked->Rate();
    squares += std::pow(full->Rate() - checked->Rate(), 2);
    variance += std::pow(full->StandardError(), 2) + std::pow(checked->StandardError(), 2);
  }
  if (levels == 0) return;
  std::cout << std::fixed << std::setprecision(1) << "At 60 frames a second, " << levels << " levels differ by "
            << 100 * difference / levels << " +- " << 100 * std::sqrt(variance) / levels
            << " points on average; one level by " << 100 * std::sqrt(squares / levels) << ", where chance gives "
            << 100 * std::sqrt(variance / levels) << '\n';
}

}  // namespace

// 50 wins of 100 give 0.05. Without games the error is 1, as wide as the whole range of rates.
double Measurement::StandardError() const { return Games > 0 ? std::sqrt(Rate() * (1 - Rate()) / Games) : 1; }

void SaveMeasurement(Run run, const std::string& levelText, const Measurement& result) {
  WriteText(ResultsPath(run), Format("{} {} {} {}\n", KeyOf(run, levelText), result.Moves, result.Games, result.Wins),
            std::ios::app);
}

// A file that does not exist yet leaves the stream failed, so nothing is read and the result is
// empty. The fields are read in the order in which SaveMeasurement writes them.
std::optional<Measurement> FindMeasurement(Run run, const std::string& levelText) {
  std::ifstream file(ResultsPath(run));
  std::optional<Measurement> newest;
  const std::size_t wanted = KeyOf(run, levelText);
  std::size_t hash = 0;
  for (Measurement line; file >> hash >> line.Moves >> line.Games >> line.Wins;)
    if (hash == wanted) newest = line;
  return newest;
}

// The files in docs are written after the loop, so a level without its checks throws before any of
// them changes.
void WriteReport() {
  std::map<int, Band> bands;
  Plot all(LevelCount, 2, 50), first(100, 10, 10);
  std::string table =
      "level,kind,moves,tuning games,tuning wins,practised games,practised wins,casual games,casual wins,"
      "games after losses,wins after losses\n";
  for (int number = 1; number <= LevelCount; ++number) {
    const LevelPlan& plan = PlanOf(number);
    const std::string text = ReadText(PathOf(number));
    // A missing tuning run only shows as zeros in the table, unlike a missing check.
    const Measurement tuned = FindMeasurement(Run::Tuning, text).value_or(Measurement());
    const std::optional<Measurement> practised = FindMeasurement(Run::Check, text);
    const std::optional<Measurement> casual = FindMeasurement(Run::CasualCheck, text);
    // Levels that are not hard get an empty measurement, so that the test below does not take them
    // as unchecked.
    const std::optional<Measurement> helped =
        plan.IsHard() ? FindMeasurement(Run::HelpCheck, text) : std::optional(Measurement());
    if (!practised || !casual || !helped)
      throw std::runtime_error(IdOf(number) + " has not been checked since it changed");
    table +=
        Format("{},{},{},{},{},{},{},{},{},{},{}\n", number, plan.KindCode(), practised->Moves, tuned.Games, tuned.Wins,
               practised->Games, practised->Wins, casual->Games, casual->Wins, helped->Games, helped->Wins);
    all.Add(plan, *practised, *casual);
    first.Add(plan, *practised, *casual);
    if (plan.Kind == Kind::Bonus) continue;

    Band& band = bands[BandOf(plan)];
    ++band.Levels;
    band.Add(band.Practised, practised->Rate());
    band.Add(band.Casual, casual->Rate());
    if (plan.IsHard()) band.Add(band.Helped, helped->Rate());
    // Limits are sums such as 0.78 + 0.12, so a rate that lies exactly on one may differ in the
    // last digits. The slack keeps it inside.
    const auto misses = [](double rate, const Aim& aim) {
      return rate < aim.Lowest - 1e-9 || rate > aim.Highest + 1e-9;
    };
    if (!misses(practised->Rate(), plan.Practised) && !misses(casual->Rate(), plan.Casual) &&
        !misses(helped->Rate(), plan.Helped))
      continue;
    ++band.Outside;
    std::cout << Format("{} is outside its range: practised {} %, casual {} %, after losses {} %\n", IdOf(number),
                        Percent(practised->Rate()), Percent(casual->Rate()), Percent(helped->Rate()));
  }
  WriteText(SourcePath("docs/levels-difficulty.svg"), all.Svg());
  WriteText(SourcePath("docs/levels-first-100.svg"), first.Svg());
  WriteText(SourcePath("docs/levels-difficulty.csv"), table);
  std::cout << "| levels | count | practised | lowest, highest | casual | lowest, highest "
               "| casual after three losses | lowest, highest | outside the range |\n"
               "|---|---|---|---|---|---|---|---|---|\n";
  for (const auto& [number, band] : bands)
    std::cout << Format("| {} | {} | {} | {} | {} | {} |\n", NameOfBand(number), band.Levels,
                        band.Describe(band.Practised), band.Describe(band.Casual), band.Describe(band.Helped),
                        band.Outside);
  PrintFrameRateEffect();
}

}  // namespace Levels
