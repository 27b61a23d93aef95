#include "Results.h"

#include <cmath>
#include <iomanip>
#include <iostream>
#include <map>

#include "Files.h"
#include "Plan.h"
#include "engine/base/Format.h"

namespace Levels {

namespace {

using Engine::Format;

std::filesystem::path ResultsPath(Run run) {
  constexpr const char* names[] = {"tuning", "check", "full-rate"};
  return SourcePath(Format("build/levels/{}.txt", names[static_cast<int>(run)]));
}

int Percent(double rate) { return static_cast<int>(std::lround(rate * 100)); }

constexpr const char* KindColors[] = {"#2b8a3e", "#e8890c", "#c2255c", "#1971c2"};
constexpr const char* KindNames[] = {"normal", "hard", "very hard", "bonus"};

// Win rates above, move counts below, both over the level number.
class Plot {
 public:
  Plot(int levels, int pixelsPerLevel, int labelEvery);
  void Add(const LevelPlan& plan, const Measurement& result);
  std::string Svg() const { return _svg + "</svg>\n"; }

 private:
  static constexpr int Left = 50;
  static int RateY(double rate) { return 350 - 3 * Percent(rate); }
  static int MovesY(int moves) { return 660 - 6 * moves; }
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
  void Range(Kind kind);

  int _levels, _pixelsPerLevel;
  std::string _svg;
};

Plot::Plot(int levels, int pixelsPerLevel, int labelEvery) : _levels(levels), _pixelsPerLevel(pixelsPerLevel) {
  _svg = Format(
      "<svg xmlns='http://www.w3.org/2000/svg' width='{}' height='640' font-family='sans-serif' font-size='13'>\n"
      "<rect width='100%' height='100%' fill='white'/>\n",
      X(levels) + 20);
  for (const Kind kind : {Kind::Normal, Kind::Hard, Kind::VeryHard}) Range(kind);
  for (int percent = 0; percent <= 100; percent += 20) GridLine(RateY(percent / 100.0), Format("{} %", percent));
  for (int moves = 10; moves <= 40; moves += 10) GridLine(MovesY(moves), Format("{}", moves));
  for (int number = labelEvery; number <= levels; number += labelEvery)
    Text(X(number), 625, Format("{}", number), "middle");
  for (int kind = 0; kind < 4; ++kind)
    Text(X(levels) - 320 + 80 * kind, 30, KindNames[kind], "start", KindColors[kind]);
  Text(Left, 30, "Win rate without boosters, on seeds that the tuning did not use", "start");
  Text(Left, 400, "Moves", "start");
}

// The band in which the levels of this kind are meant to lie.
void Plot::Range(Kind kind) {
  std::string upper, lower;
  for (int number = LastTutorialLevel + 1; number <= _levels; ++number) {
    const LevelPlan& plan = PlanOf(number);
    if (plan.Kind != kind) continue;
    upper += Format("{},{} ", X(number), RateY(plan.HighestRate));
    lower = Format("{},{} ", X(number), RateY(plan.LowestRate)) + lower;
  }
  _svg += Format("<polygon points='{}' fill='{}' opacity='0.1'/>\n", upper + lower, KindColors[static_cast<int>(kind)]);
}

void Plot::Add(const LevelPlan& plan, const Measurement& result) {
  if (plan.Number > _levels) return;
  Dot(X(plan.Number), MovesY(result.Moves), plan.Kind);
  if (plan.Kind != Kind::Bonus) Dot(X(plan.Number), RateY(result.Rate()), plan.Kind);
}

// Compares the two frame rates on the levels that were played at both.
void PrintFrameRateEffect() {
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

double Measurement::StandardError() const { return Games > 0 ? std::sqrt(Rate() * (1 - Rate()) / Games) : 1; }

void SaveMeasurement(Run run, const std::string& levelText, const Measurement& result) {
  const std::string hash = std::to_string(std::hash<std::string>()(levelText));
  WriteText(ResultsPath(run), Format("{} {} {} {}\n", hash, result.Moves, result.Games, result.Wins), std::ios::app);
}

std::optional<Measurement> FindMeasurement(Run run, const std::string& levelText) {
  std::ifstream file(ResultsPath(run));
  std::optional<Measurement> newest;
  const std::size_t wanted = std::hash<std::string>()(levelText);
  std::size_t hash = 0;
  for (Measurement line; file >> hash >> line.Moves >> line.Games >> line.Wins;)
    if (hash == wanted) newest = line;
  return newest;
}

void WriteReport() {
  struct Group {
    int Levels = 0, Outside = 0;
    double Rates = 0;
  };
  std::map<std::string, Group> groups;
  Plot all(LevelCount, 2, 50), first(100, 10, 10);
  std::string table = "level,kind,moves,tuning games,tuning wins,check games,check wins\n";
  for (int number = 1; number <= LevelCount; ++number) {
    const LevelPlan& plan = PlanOf(number);
    const std::string text = ReadText(PathOf(number));
    const Measurement tuned = FindMeasurement(Run::Tuning, text).value_or(Measurement());
    const std::optional<Measurement> checked = FindMeasurement(Run::Check, text);
    if (!checked) throw std::runtime_error(IdOf(number) + " has not been checked since it changed");
    table += Format("{},{},{},{},{},{},{}\n", number, plan.KindCode(), checked->Moves, tuned.Games, tuned.Wins,
                    checked->Games, checked->Wins);
    all.Add(plan, *checked);
    first.Add(plan, *checked);
    if (plan.Kind == Kind::Bonus) continue;
    const double rate = checked->Rate();
    Group& group = groups[number <= LastTutorialLevel ? "first twenty" : KindNames[static_cast<int>(plan.Kind)]];
    const double miss = std::max(plan.LowestRate - rate, rate - plan.HighestRate);
    ++group.Levels;
    if (miss > 1e-9) {
      ++group.Outside;
      std::cout << Format("{} is outside its range: {} of {} won\n", IdOf(number), checked->Wins, checked->Games);
    }
    group.Rates += rate;
  }
  WriteText(SourcePath("docs/levels-difficulty.svg"), all.Svg());
  WriteText(SourcePath("docs/levels-first-100.svg"), first.Svg());
  WriteText(SourcePath("docs/levels-difficulty.csv"), table);
  for (const auto& [name, group] : groups)
    std::cout << Format("{}: {} levels, {} % won on average, {} outside their range\n", name, group.Levels,
                        Percent(group.Rates / group.Levels), group.Outside);
  PrintFrameRateEffect();
}

}  // namespace Levels
