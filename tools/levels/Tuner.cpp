#include "Tuner.h"

#include <algorithm>
#include <cmath>
#include <iostream>

#include "Composer.h"
#include "Files.h"
#include "app/debug/autoplay/LevelTrials.h"
#include "app/game/GameManager.h"
#include "board/level/LevelManager.h"
#include "engine/assets/Resources.h"
#include "engine/base/Log.h"
#include "engine/draw/Drawing.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/delayed/MicroDelayedCall.h"
#include "foundation/signals/GameFlowSignals.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "meta/scenes/MetaSceneManager.h"

namespace Levels {

namespace {

constexpr int LeastMoves = 13, MostMoves = 40, Unfinished = 1000;
// Composing aims well inside those limits, because its estimate is rough.
constexpr int LeastEstimate = 18, MostEstimate = 32;
constexpr int MostSeeds = 400;
// The tuning goes on until the rate is this far inside its range, beyond the error of the measurement.
constexpr double LeastMargin = 0.025, StandardErrors = 2.5;
constexpr double HopelessMargin = 0.05;  // another board is cheaper than more games
constexpr int MostGamesFactor = 4;
constexpr std::string_view MovesKey = "\"mo\": ";

// A game that stalled or logged an error, which is a fault of the game rather than of the level.
struct GameFault : std::runtime_error {
  using std::runtime_error::runtime_error;
};

int NumberAfter(const std::string& text, std::string_view key) {
  const std::size_t at = text.find(key);
  return at == text.npos ? -1 : std::atoi(text.c_str() + at + key.size());
}

std::string WithMoves(std::string text, int moves) {
  const std::size_t start = text.find(MovesKey) + MovesKey.size();
  return text.replace(start, text.find_first_not_of("0123456789", start) - start, std::to_string(moves));
}

// The first levels are tuned for players who do not see long links yet.
int SightFor(const LevelPlan& plan, Run run) {
  if (run != Run::Tuning || plan.Number > LastTutorialLevel) return LevelTrials::PractisedSight;
  return plan.Number <= 5 ? 4 : 6;
}

Measurement WithBudget(const std::vector<int>& counts, int moves) {
  const auto wins = std::ranges::count_if(counts, [moves](int count) { return count <= moves; });
  return {moves, static_cast<int>(counts.size()), static_cast<int>(wins)};
}

Measurement ClosestTo(double rate, const std::vector<int>& counts, int mostMoves) {
  Measurement best = WithBudget(counts, LeastMoves);
  for (int moves = LeastMoves + 1; moves <= mostMoves; ++moves)
    if (const Measurement next = WithBudget(counts, moves); std::abs(next.Rate() - rate) < std::abs(best.Rate() - rate))
      best = next;
  return best;
}

// How far the rate lies inside the range. No level can be won more often than always.
double MarginOf(const Measurement& result, const LevelPlan& plan) {
  return std::min(result.Rate() - plan.LowestRate, plan.HighestRate < 1 ? plan.HighestRate - result.Rate() : 1);
}

bool IsWellInside(const Measurement& result, const LevelPlan& plan) {
  return MarginOf(result, plan) >= LeastMargin + StandardErrors * result.StandardError();
}

std::string Describe(const Measurement& result) {
  return Format("{} moves, {} of {} won", result.Moves, result.Wins, result.Games);
}

}  // namespace

Tuner::Tuner(int games) : _games(games) {
  Engine::Log::AddListener([this](Engine::LogLevel level, const std::string& line) {
    if (level == Engine::LogLevel::Error && _error.empty()) _error = line;
  });
  _world.In(Engine::Phase::DelayedCalls).Add(Action<>(&MicroDelayedCall::Run));
  if (!LevelTrials::LoadBoard(_world)) throw std::runtime_error("The board does not load: " + _error);
}

void Tuner::Load(const std::string& text) {
  LevelJson record;
  std::string error;
  if (!LevelInfos::Parse(text, record, error)) throw std::runtime_error(error);
  Engine::Resources::Load<LevelInfos>(LevelManager::LevelInfosAssetPath)->Set(record);
  _textHash = std::hash<std::string>()(text);
}

void Tuner::Play(const LevelPlan& plan, Run run, int games, int moveLimit, MoveCounts& counts) {
  using LevelTrials::End;
  TutorialSaveData::IsPropellerTutorialCompleted = plan.Number >= RemoteConfigs::PropellerUnlockLevel;
  // The seeds depend on the level's text, so a level that was changed after a check is checked on new ones.
  const std::uint64_t firstSeed = (_textHash % 100'000 * 3 + static_cast<std::uint64_t>(run)) * 10'000;
  const float frame = run == Run::FullRate ? 1.0f / 60 : LevelTrials::LongFrame;
  while (std::ssize(counts) < games) {
    const std::uint64_t seed = firstSeed + counts.size();
    const auto result = LevelTrials::Play(_world, IdOf(plan.Number), seed, moveLimit, SightFor(plan, run), frame);
    if (result.End == End::Stalled && _error.empty()) _error = "the board stalled";
    if (!_error.empty()) throw GameFault(Format("seed {}, move {}: {}", seed, result.Moves, std::exchange(_error, {})));
    counts.push_back(result.End == End::Won ? result.Moves : Unfinished);
  }
}

// The move count that a few games suggest. A level that often drags on counts as too hard.
int Tuner::Estimate(const LevelPlan& plan) {
  constexpr int limit = 48;
  MoveCounts counts;
  int estimate = 0;
  for (const int games : {3, 12}) {
    Play(plan, Run::Tuning, games, limit, counts);
    MoveCounts sorted = counts;
    std::ranges::sort(sorted);
    if (std::ranges::count(counts, Unfinished) > games / 6 + (games == 3)) return Unfinished;
    estimate = sorted[static_cast<std::size_t>(plan.WantedRate * games)];
    if (sorted.back() < LeastEstimate - 2 || sorted.front() > MostEstimate) break;
  }
  return estimate;
}

std::string Tuner::ComposeFrom(const LevelPlan& plan, int firstSeed) {
  for (int seed = firstSeed; seed < MostSeeds; ++seed) {
    int weakest = 0, strongest = MostStrength;
    int strength = 2 + static_cast<int>(plan.Kind);
    while (weakest <= strongest) {
      const std::optional<std::string> text = Compose(plan, seed, strength);
      if (!text) break;
      if (plan.Kind == Kind::Bonus) return *text;
      Load(*text);
      int estimate = 0;
      try {
        estimate = Estimate(plan);
      } catch (const GameFault& fault) {
        WriteText(SourcePath(Format("build/levels/faults/{}-{}.json", IdOf(plan.Number), seed)), *text);
        std::cerr << Format("{}: a draft is kept in build/levels/faults, {}\n", IdOf(plan.Number), fault.what());
        break;
      }
      if (estimate >= LeastEstimate && estimate <= MostEstimate) return WithMoves(*text, estimate);
      (estimate < LeastEstimate ? weakest : strongest) = strength + (estimate < LeastEstimate ? 1 : -1);
      strength = (weakest + strongest) / 2;
    }
  }
  std::string elements;
  for (const Element* element : plan.Elements) elements += Format(", {}", element->Name);
  throw std::runtime_error("no seed gives a level in range" + elements);
}

std::string Tuner::WriteComposed(const LevelPlan& plan, int firstSeed) {
  const std::string text = ComposeFrom(plan, firstSeed);
  WriteText(PathOf(plan.Number), text);
  return Format("seed {}, about {} moves", NumberAfter(text, ComposedMark), NumberAfter(text, MovesKey));
}

std::string Tuner::ComposeMissing(const LevelPlan& plan) {
  if (std::filesystem::exists(PathOf(plan.Number))) return {};
  if (plan.IsHandDrawn) throw std::runtime_error("it has to be drawn by hand");
  return WriteComposed(plan, 0);
}

std::string Tuner::Redo(const LevelPlan& plan) {
  const int seed = NumberAfter(ReadText(PathOf(plan.Number)), ComposedMark);
  if (seed == -1) return {};
  return WriteComposed(plan, seed + 1);
}

// Games end a little after the likely count, since what happens later does not move the quantile.
Measurement Tuner::FindMoves(const LevelPlan& plan, int guess) {
  for (int limit = std::min(guess + 5, MostMoves);; limit = MostMoves) {
    MoveCounts counts;
    for (int games = _games / 4;; games += _games / 4) {
      Play(plan, Run::Tuning, games, limit, counts);
      if (limit < MostMoves && WithBudget(counts, limit).Rate() < plan.WantedRate) break;
      if (games < _games) continue;
      // The first levels keep a count that is high enough, because their aim is too close to 100 % to be measured.
      const Measurement kept = WithBudget(counts, guess);
      if (plan.Number <= LastTutorialLevel && IsWellInside(kept, plan)) return kept;
      const Measurement best = ClosestTo(plan.WantedRate, counts, limit);
      const bool isHopeless = !plan.IsHandDrawn && MarginOf(best, plan) < HopelessMargin;
      if (IsWellInside(best, plan) || isHopeless || games >= MostGamesFactor * _games) return best;
    }
  }
}

std::string Tuner::Tune(const LevelPlan& plan) {
  std::string text = ReadText(PathOf(plan.Number));
  const std::optional<Measurement> known = FindMeasurement(Run::Tuning, text);
  if (plan.Kind == Kind::Bonus || (known && known->Games >= _games)) return {};
  for (;;) {
    Load(text);
    const Measurement result = FindMoves(plan, NumberAfter(text, MovesKey));
    const int seed = NumberAfter(text, ComposedMark);
    if (IsWellInside(result, plan)) {
      text = WithMoves(text, result.Moves);
      WriteText(PathOf(plan.Number), text);
      SaveMeasurement(Run::Tuning, text, result);
      return Describe(result);
    }
    if (seed == -1) throw std::runtime_error("change its missions a little; the best is " + Describe(result));
    text = ComposeFrom(plan, seed + 1);
  }
}

std::string Tuner::Check(const LevelPlan& plan) { return Measure(plan, Run::Check); }
std::string Tuner::CheckAtFullRate(const LevelPlan& plan) { return Measure(plan, Run::FullRate); }

std::string Tuner::Measure(const LevelPlan& plan, Run run) {
  const std::string text = ReadText(PathOf(plan.Number));
  const int games = plan.Kind == Kind::Bonus ? 20 : plan.Kind == Kind::Normal ? _games : _games * 3 / 2;
  if (const auto known = FindMeasurement(run, text); known && known->Games >= games) return {};
  Load(text);
  MoveCounts counts;
  const int moves = NumberAfter(text, MovesKey);
  Play(plan, run, games, moves, counts);
  SaveMeasurement(run, text, WithBudget(counts, moves));
  if (plan.Kind != Kind::Bonus) return Describe(WithBudget(counts, moves));
  int coins = 0;
  for (const auto& mission : LevelManager::Instance()->CurrentLevel()->missions) coins += mission->count;
  return Format("{} coins in the last game", coins);
}

std::string Tuner::Photograph(const LevelPlan& plan) {
  Shoot(IdOf(plan.Number));
  const std::string connectId = Format("CI{}", plan.Number);
  if (Engine::Resources::Load<LevelInfos>(LevelManager::LevelInfosAssetPath)->Contains(connectId)) Shoot(connectId);
  return "drawn";
}

void Tuner::Shoot(const std::string& id) {
  Engine::Drawing& drawing = Engine::Drawing::Current();
  drawing.drawsOnlyWhenNeeded = true;
  if (!MetaSceneManager::Instance()) Object::New("scenes").Add<MetaSceneManager>();
  Signals::Get<GameStateChanged>().Dispatch(GameState::Menu, GameState::Gameplay);
  LevelTrials::Play(_world, id, 1, 0);
  _world.Run(1, LevelTrials::LongFrame);

  // Only the band of the screen that a board can cover.
  const Engine::Picture screen = drawing.Shoot();
  Engine::Picture board(screen.width, screen.width * 5 / 4);
  std::copy_n(screen.At(0, (screen.height - board.height) / 2), board.bytes.size(), board.At(0, 0));
  WriteText(SourcePath("build/levels/pictures/" + id + ".png"), board.ToPng(), std::ios::binary);
}

}  // namespace Levels
