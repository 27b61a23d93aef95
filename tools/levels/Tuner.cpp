/*
 * Composes levels, finds their move counts and help, and measures the finished ones, by letting an
 * automatic player play them on the game's own board. ComposeFrom tries seeds until a draft is
 * about right, FindMoves picks the count whose win rate comes closest to the aim, FindFault
 * refuses tiresome boards, and TuneHelp adds the weakest help that suffices. Load has to come
 * before Play, because the seeds derive from the loaded text and some functions read the missions
 * of the current level. Level files and saved measurements carry results from one call to the
 * next, so finished work is skipped.
 */
#include "Tuner.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <iostream>
#include <set>

#include "Composer.h"
#include "Files.h"
#include "Help.h"
#include "app/debug/autoplay/LevelTrials.h"
#include "board/level/LevelManager.h"
#include "engine/assets/Resources.h"
#include "engine/base/Log.h"
#include "engine/draw/Drawing.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/delayed/MicroDelayedCall.h"
#include "foundation/signals/GameFlowSignals.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "meta/scenes/MetaSceneManager.h"
#include "player/GlobalSaveData.h"

namespace Levels {

namespace {

constexpr int LeastMoves = 13, MostMoves = 40;
// Composing aims well inside those limits, because its estimate is rough.
constexpr int LeastEstimate = 16, MostEstimate = 30, Hopeless = 1000;
constexpr int MostSeeds = 400;
constexpr int LevelsBetweenShapes = 25;  // before the same one may return
// The tuning goes on until the rate is this far inside its range, beyond the error of the measurement.
constexpr double LeastMargin = 0.02, StandardErrors = 1.5;
constexpr double HopelessMargin = 0.05;  // another board is cheaper than more games
constexpr int MostGamesFactor = 4;
// What a player would mind, in averages over the games.
constexpr double MostWaitedMoves = 5, LeastObstacleShare = 0.6, MostShuffles = 0.4;
constexpr int MostPatience = 32;        // moves
constexpr double MostIdleShare = 0.25;  // of the wins, by a player who only draws the longest links
// Searched for literally, so a level file has to write the key with exactly this spacing.
constexpr std::string_view MovesKey = "\"mo\": ";

// A game that stalled or logged an error, which is a fault of the game rather than of the level.
struct GameFault : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Returns -1 when the key is missing. With ComposedMark as the key, that tells a hand-drawn level
// from a composed one, whose seed follows the mark.
int NumberAfter(const std::string& text, std::string_view key) {
  const std::size_t at = text.find(key);
  return at == text.npos ? -1 : std::atoi(text.c_str() + at + key.size());
}

// Replaces only the digits behind the key, which has to occur in the text: 25 moves become 18 and
// the rest stays as it is.
std::string WithMoves(std::string text, int moves) {
  const std::size_t start = text.find(MovesKey) + MovesKey.size();
  return text.replace(start, text.find_first_not_of("0123456789", start) - start, std::to_string(moves));
}

const Strategies::Strategy& PractisedPlayer() {
  static const Strategies::Strategy strategy = Strategies::ForTheMissions(LevelTrials::PractisedSight);
  return strategy;
}

// Only the tuning uses the weaker players: level 3 is tuned with a sight of 4 and level 12 with 6,
// but the practised check of both takes PractisedPlayer.
Strategies::Strategy PlayerFor(const LevelPlan& plan, Run run) {
  if (run == Run::CasualCheck || HasHelp(run) || (run == Run::Tuning && plan.IsForCasual()))
    return Strategies::Casual();
  // The first levels are tuned for players who do not see long links yet.
  if (run != Run::Tuning || plan.Number > LastTutorialLevel) return PractisedPlayer();
  return Strategies::ForTheMissions(plan.Number <= 5 ? 4 : 6);
}

// A game with a long limit also tells whether a shorter budget would have been enough, so one set
// of games serves many move counts. The budget must not exceed the limit that was played with.
bool IsWonWithin(const LevelTrials::Result& game, int moves) {
  return game.End == LevelTrials::End::Won && game.Moves <= moves;
}

// Games won after 14, 18 and 25 moves and one lost game give 2 of 4 for a budget of 20.
Measurement WithBudget(const std::vector<LevelTrials::Result>& games, int moves) {
  const auto wins = std::ranges::count_if(games, [moves](const auto& game) { return IsWonWithin(game, moves); });
  return {moves, static_cast<int>(games.size()), static_cast<int>(wins)};
}

// The move after which all missions but those for colours were done, or no such move.
std::optional<std::size_t> EndOfObstacles(const LevelTrials::Result& game) {
  // Reads the missions of the level that is loaded now, so the game must have been played on it.
  // MissionCounts holds what is still to be collected.
  const auto& missions = LevelManager::Instance()->CurrentLevel()->missions;
  for (std::size_t move = 0; move < game.MissionCounts.size(); ++move) {
    bool isOpen = false;
    for (std::size_t i = 0; i < missions.size(); ++i)
      isOpen |= !missions[i]->IsBasicPieceMission() && game.MissionCounts[move][i] > 0;
    if (!isOpen) return move;
  }
  return {};
}

// The longest run of moves after which no mission asked for less.
int LongestWait(const LevelTrials::Result& game) {
  int longest = 0, wait = 0;
  for (std::size_t move = 1; move < game.MissionCounts.size(); ++move) {
    const auto& before = game.MissionCounts[move - 1];
    const auto& after = game.MissionCounts[move];
    // Progress means that at least one count fell; a count that grows does not end the wait. For
    // one mission, the counts 9, 7, 7, 7, 6 give a longest wait of 2.
    const bool advances = !std::ranges::equal(before, after, std::less_equal());
    wait = advances ? 0 : wait + 1;
    longest = std::max(longest, wait);
  }
  return longest;
}

template <class Value>
double Average(const std::vector<LevelTrials::Result>& games, Value value) {
  double sum = 0;
  for (const LevelTrials::Result& game : games) sum += value(game);
  return games.empty() ? 0 : sum / static_cast<double>(games.size());
}

// Only a strictly closer rate replaces the best, so of two equally close counts the smaller one
// stays.
Measurement ClosestTo(double rate, const std::vector<LevelTrials::Result>& games, int mostMoves) {
  Measurement best = WithBudget(games, LeastMoves);
  for (int moves = LeastMoves + 1; moves <= mostMoves; ++moves)
    if (const Measurement next = WithBudget(games, moves); std::abs(next.Rate() - rate) < std::abs(best.Rate() - rate))
      best = next;
  return best;
}

// The name of the drawing that a composed level was made from.
std::string ShapeOf(const std::string& text) {
  // The name stands between the first colon after the mark and the next comma. Hand-drawn levels
  // have no mark and give an empty name.
  const std::size_t mark = text.find(ComposedMark);
  if (mark == text.npos) return {};
  const std::size_t start = text.find(": ", mark) + 2;
  return text.substr(start, text.find(',', start) - start);
}

// The level itself is left out, so its present file does not forbid its own shape when it is
// composed again.
std::set<std::string> ShapesAround(int number) {
  std::set<std::string> shapes;
  for (int other = std::max(number - LevelsBetweenShapes, 1); other <= number + LevelsBetweenShapes; ++other)
    if (other != number && std::filesystem::exists(PathOf(other))) shapes.insert(ShapeOf(ReadText(PathOf(other))));
  return shapes;
}

// How far the rate lies inside the range. No level can be won more often than always.
double MarginOf(const Measurement& result, const Aim& aim) {
  // Negative outside the range. A rate of 0.78 within 0.65 to 0.9 gives min(0.13, 0.12) = 0.12. An
  // upper limit of 1 is ignored, or a level that is won in every game would have no margin.
  return std::min(result.Rate() - aim.Lowest, aim.Highest < 1 ? aim.Highest - result.Rate() : 1);
}

bool IsWellInside(const Measurement& result, const LevelPlan& plan) {
  // In a range of 0.4 to 0.6, 50 wins of 100 have a margin of 0.1 and need 0.02 + 1.5 * 0.05 =
  // 0.095. 30 wins of 60 need 0.117 and fail, so more games can settle a doubtful result.
  return MarginOf(result, plan.Tuned()) >= LeastMargin + StandardErrors * result.StandardError();
}

std::string Describe(const Measurement& result) {
  return Format("{} moves, {} of {} won", result.Moves, result.Wins, result.Games);
}

}  // namespace

Tuner::Tuner(int games, bool draws) : _games(games) {
  // Only the first error is kept until Play reports and clears it. The listener holds the address
  // of this tuner, which therefore has to stay in place.
  Engine::Log::AddListener([this](Engine::LogLevel level, const std::string& line) {
    if (level == Engine::LogLevel::Error && _error.empty()) _error = line;
  });
  _world.In(Engine::Phase::DelayedCalls).Add(Action<>(&MicroDelayedCall::Run));
  if (!LevelTrials::LoadBoard(_world)) throw std::runtime_error("The board does not load: " + _error);
  // The rules do not depend on particles and layout, which take a sixth of the time.
  using enum Engine::Phase;
  if (!draws)
    for (const Engine::Phase phase : {Followers, Layout, Sound}) _world.In(phase).Clear();
}

// Text that does not parse throws before the loaded levels change. The hash leaves the help out,
// so every strength is played with the same seeds and the results can be compared.
void Tuner::Load(const std::string& text) {
  LevelJson record;
  std::string error;
  if (!LevelInfos::Parse(text, record, error)) throw std::runtime_error(error);
  Engine::Resources::Load<LevelInfos>(LevelManager::LevelInfosAssetPath)->Set(record);
  _textHash = std::hash<std::string>()(WithHelp(text, 0));
}

// Adds games until there are count of them. The size of the list is the offset of the next seed,
// so a second call with a higher count continues the series, and an emptied list starts it again.
void Tuner::Play(const LevelPlan& plan, Run run, int count, int moveLimit, Games& games,
                 const Strategies::Strategy& strategy) {
  using LevelTrials::End;
  TutorialSaveData::IsPropellerTutorialCompleted = plan.Number >= RemoteConfigs::PropellerUnlockLevel;
  // The seeds depend on the level's text, so a level that was changed after a check is checked on new ones.
  const Run seeds = run == Run::HelpTuning ? Run::Tuning : run == Run::HelpCheck ? Run::CasualCheck : run;
  // Each run has a block of 10,000 seeds. With a remainder of 7, the tuning starts at (7 * 4 + 0)
  // * 10,000 = 280,000 and the check at 290,000.
  const std::uint64_t firstSeed = (_textHash % 100'000 * SeedRuns + static_cast<std::uint64_t>(seeds)) * 10'000;
  GlobalSaveData::_loseStreakCount = HasHelp(run) ? LossesForHelp : 0;
  const float frame = run == Run::FullRate ? 1.0f / 60 : LevelTrials::LongFrame;
  while (std::ssize(games) < count) {
    const std::uint64_t seed = firstSeed + games.size();
    auto result = LevelTrials::Play(_world, IdOf(plan.Number), seed, moveLimit, strategy, frame);
    if (result.End == End::Stalled && _error.empty()) _error = "the board stalled";
    // The faulty game is not added. The exchange empties _error, so a caller that catches the
    // fault can go on with another board.
    if (!_error.empty()) throw GameFault(Format("seed {}, move {}: {}", seed, result.Moves, std::exchange(_error, {})));
    games.push_back(std::move(result));
  }
}

// Replaces the open goal of a colour mission by what is collected while the other missions last.
// Eight games are played with the open goal, and the fifth smallest amount becomes the goal, but
// at least 15. A text without an open goal comes back unchanged.
std::string Tuner::WithColorGoal(const LevelPlan& plan, const std::string& text) {
  constexpr int games = 8, moveLimit = MostEstimate + 4, leastGoal = 15, longGoal = 60;
  const std::string open = std::to_string(OpenColorGoal);
  const std::size_t at = text.find(open + '_');
  if (at == text.npos) return text;
  Load(text);
  Games played;
  Play(plan, Run::Tuning, games, moveLimit, played, PlayerFor(plan, Run::Tuning));
  const auto& missions = LevelManager::Instance()->CurrentLevel()->missions;
  const auto color = std::ranges::find_if(missions, &LevelMission::IsBasicPieceMission);
  std::vector<int> collected;
  for (const LevelTrials::Result& game : played) {
    const std::size_t end = EndOfObstacles(game).value_or(game.MissionCounts.size() - 1);
    collected.push_back(OpenColorGoal - game.MissionCounts[end][static_cast<std::size_t>(color - missions.begin())]);
  }
  std::ranges::sort(collected);
  // Beside obstacles that take long, the colour may end before them.
  int goal = std::max(collected[games / 2], leastGoal);
  // Beyond 60 only a third counts: 90 becomes 60 + 30 / 3 = 70.
  if (goal > longGoal) goal = longGoal + (goal - longGoal) / 3;
  return std::string(text).replace(at, open.size(), std::to_string(goal));
}

// The move count that a few games suggest. A level that often drags on counts as too hard.
int Tuner::Estimate(const LevelPlan& plan) {
  constexpr int limit = 48;
  Games games;
  int estimate = 0;
  // Three games sort out the clear cases, and Play then adds nine more. Two of three or three of
  // twelve games without a win make the level hopeless.
  for (const int count : {3, 12}) {
    Play(plan, Run::Tuning, count, limit, games, PlayerFor(plan, Run::Tuning));
    std::vector<int> moves;
    for (const LevelTrials::Result& game : games) moves.push_back(IsWonWithin(game, limit) ? game.Moves : Hopeless);
    std::ranges::sort(moves);
    if (std::ranges::count(moves, Hopeless) > count / 6 + (count == 3)) return Hopeless;
    // For a wanted rate of 0.78 and 12 games this is index 9, the tenth shortest game. The rate
    // must be below 1, or the index would pass the end; bonus levels, which want 1, do not get
    // here.
    estimate = moves[static_cast<std::size_t>(plan.Tuned().Wanted * count)];
    if (moves.back() < LeastEstimate - 2 || moves.front() > MostEstimate) break;
  }
  return estimate;
}

// Tries one seed after another and halves the range of strengths for each, until the estimate lies
// within 16 to 30 moves or the range is empty. The strength starts at 2 for normal, 3 for hard and
// 4 for very hard levels.
std::string Tuner::ComposeFrom(const LevelPlan& plan, int firstSeed) {
  const std::set<std::string> taken = ShapesAround(plan.Number);
  for (int seed = firstSeed; seed < MostSeeds; ++seed) {
    int weakest = 0, strongest = MostStrength;
    int strength = 2 + static_cast<int>(plan.Kind);
    while (weakest <= strongest) {
      std::optional<std::string> text = Compose(plan, seed, strength);
      if (!text || taken.contains(ShapeOf(*text))) break;
      if (plan.Kind == Kind::Bonus) return *text;
      int estimate = 0;
      try {
        text = WithColorGoal(plan, *text);
        // Loaded again, because WithColorGoal played the draft with its open goal.
        Load(*text);
        estimate = Estimate(plan);
      } catch (const GameFault& fault) {
        // The draft is kept with its seed in the name, and the search goes on with the next seed.
        // Errors other than GameFault end it.
        WriteText(SourcePath(Format("build/levels/faults/{}-{}.json", IdOf(plan.Number), seed)), *text);
        std::cerr << Format("{}: a draft is kept in build/levels/faults, {}\n", IdOf(plan.Number), fault.what());
        break;
      }
      // A shorter estimate means that the level is too easy and calls for more strength; a longer
      // one, Hopeless included, calls for less.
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

// An existing file is left alone, so no edited level is overwritten here.
std::string Tuner::ComposeMissing(const LevelPlan& plan) {
  if (std::filesystem::exists(PathOf(plan.Number))) return {};
  if (plan.IsHandDrawn) throw std::runtime_error("it has to be drawn by hand");
  return WriteComposed(plan, 0);
}

// Starts one past the seed of the present file, so the same draft does not come back. Hand-drawn
// levels have no seed and are skipped.
std::string Tuner::Redo(const LevelPlan& plan) {
  const int seed = NumberAfter(ReadText(PathOf(plan.Number)), ComposedMark);
  if (seed == -1) return {};
  return WriteComposed(plan, seed + 1);
}

// Games end a little after the likely count, since what happens later does not move the quantile.
Measurement Tuner::FindMoves(const LevelPlan& plan, int guess, Games& games) {
  const Strategies::Strategy player = PlayerFor(plan, Run::Tuning);
  const double wanted = plan.Tuned().Wanted;
  // The second limit is needed when too few games are won at the first: the wanted count then lies
  // beyond it, and the series is played again from its first seed.
  for (int limit = std::min(guess + 5, MostMoves);; limit = MostMoves) {
    games.clear();
    // With 100 games asked for, the batches are 25. The first three only test the limit; from 100
    // games on a result can be returned, at the latest at 400.
    for (int count = _games / 4;; count += _games / 4) {
      Play(plan, Run::Tuning, count, limit, games, player);
      if (limit < MostMoves && WithBudget(games, limit).Rate() < wanted) break;
      if (count < _games) continue;
      // The first levels keep a count that is high enough, because their aim is too close to 100 % to be measured.
      const Measurement kept = WithBudget(games, guess);
      if (plan.Number <= LastTutorialLevel && IsWellInside(kept, plan)) return kept;
      const Measurement best = ClosestTo(wanted, games, limit);
      // Only composed boards are given up early, since a hand-drawn one cannot be exchanged for
      // another seed.
      const bool isHopeless = !plan.IsHandDrawn && MarginOf(best, plan.Tuned()) < HopelessMargin;
      if (IsWellInside(best, plan) || isHopeless || count >= MostGamesFactor * _games) return best;
    }
  }
}

// Returns the first objection, or an empty text. The tests that use the finished games come first,
// because the last two play 30 and 60 more. The same level must still be loaded.
std::string Tuner::FindFault(const LevelPlan& plan, int moves, const Games& games) {
  if (plan.Number <= LastTutorialLevel) return {};
  if (moves > MostPatience) return Format("it takes {} moves", moves);
  if (const double wait = Average(games, LongestWait); wait > MostWaitedMoves)
    return Format("{} moves in a row without progress", std::round(10 * wait) / 10);

  // A game whose obstacles lasted to the end counts as a full share.
  const double share = Average(games, [](const LevelTrials::Result& game) {
    return double(EndOfObstacles(game).value_or(game.Moves)) / std::max(game.Moves, 1);
  });
  if (share < LeastObstacleShare) return Format("the obstacles are gone after {} % of the moves", Percent(share));

  const double shuffles = Average(games, [](const LevelTrials::Result& game) { return game.Shuffles; });
  if (shuffles > MostShuffles) return Format("{} shuffles in ten games", std::lround(10 * shuffles));

  constexpr int idleGames = 30, casualGames = 60;
  Games idle, casual;
  // Plays the seeds of the tuning with a player who ignores the goals. At a tuned rate of 50 % the
  // limit is 12.5 %, so 3 wins of 30 pass and 4 do not.
  Play(plan, Run::Tuning, idleGames, moves, idle, Strategies::LongestLink);
  const double rate = WithBudget(games, moves).Rate(), idleRate = WithBudget(idle, moves).Rate();
  if (idleRate > MostIdleShare * rate) return Format("{} % win without looking at the goals", Percent(idleRate));
  if (plan.IsForCasual()) return {};

  Play(plan, Run::Tuning, casualGames, moves, casual, Strategies::Casual());
  const Measurement result = WithBudget(casual, moves);
  if (MarginOf(result, plan.Casual) < 0) return Format("a casual player wins {} %", Percent(result.Rate()));
  return {};
}

// The order is needed, as TuneHelp reads the move count that TuneMoves has written into the file.
std::string Tuner::Tune(const LevelPlan& plan) {
  const std::string moves = TuneMoves(plan), help = TuneHelp(plan);
  return moves.empty() || help.empty() ? moves + help : moves + "; " + help;
}

std::string Tuner::TuneMoves(const LevelPlan& plan) {
  std::string text = ReadText(PathOf(plan.Number)), refused;
  const std::optional<Measurement> known = FindMeasurement(Run::Tuning, text);
  if (plan.Kind == Kind::Bonus || (known && known->Games >= _games)) return {};
  for (;;) {
    Load(text);
    Games games;
    const Measurement result = FindMoves(plan, NumberAfter(text, MovesKey), games);
    const int seed = NumberAfter(text, ComposedMark);
    const bool isInside = IsWellInside(result, plan);
    const std::string fault = isInside ? FindFault(plan, result.Moves, games) : "no good move count";
    // On a hand-drawn level a fault becomes a note, while a composed one is replaced until a board
    // passes or ComposeFrom runs out of seeds and throws.
    if (isInside && (seed == -1 || fault.empty())) {
      // The count has to be in the text before the measurement is saved, because the key is the
      // hash of the final text. Until here the file keeps its old content.
      text = WithMoves(text, result.Moves);
      WriteText(PathOf(plan.Number), text);
      SaveMeasurement(Run::Tuning, text, result);
      return Describe(result) + refused + (fault.empty() ? "" : "; NOTE: " + fault);
    }
    if (seed == -1) throw std::runtime_error("change its missions a little; the best is " + Describe(result));
    refused += Format("; not seed {}: {}", seed, fault);
    text = ComposeFrom(plan, seed + 1);
  }
}

// The weakest help with which the casual player wins often enough.
std::string Tuner::TuneHelp(const LevelPlan& plan) {
  const std::string text = ReadText(PathOf(plan.Number));
  if (!plan.IsHard() || FindMeasurement(Run::HelpTuning, text)) return {};
  const int moves = NumberAfter(text, MovesKey);
  // Each strength has to be loaded to take effect. The first one that reaches the wanted rate is
  // written, and saved under the text that contains it.
  for (int strength = 1; strength <= MostHelp; ++strength) {
    const std::string helped = WithHelp(text, strength);
    Load(helped);
    Games games;
    Play(plan, Run::HelpTuning, 2 * _games, moves, games, PlayerFor(plan, Run::HelpTuning));
    const Measurement result = WithBudget(games, moves);
    if (result.Rate() < plan.Helped.Wanted) continue;
    WriteText(PathOf(plan.Number), helped);
    SaveMeasurement(Run::HelpTuning, helped, result);
    return Format("with help {}: {}", strength, Describe(result));
  }
  throw std::runtime_error("no help is strong enough");
}

std::string Tuner::Check(const LevelPlan& plan) {
  std::string results;
  const auto add = [&](const char* player, Run run) {
    const std::string result = Measure(plan, run);
    if (!result.empty()) results += Format("{}{}: {}", results.empty() ? "" : "; ", player, result);
  };
  add("practised", Run::Check);
  add("casual", Run::CasualCheck);
  if (plan.IsHard()) add("after losses", Run::HelpCheck);
  return results;
}

std::string Tuner::CheckAtFullRate(const LevelPlan& plan) { return Measure(plan, Run::FullRate); }

// An empty result means that this text already has enough games. For 100 games asked for, hard and
// very hard levels play 150 and bonus levels 20.
std::string Tuner::Measure(const LevelPlan& plan, Run run) {
  const std::string text = ReadText(PathOf(plan.Number));
  const int count = plan.Kind == Kind::Bonus ? 20 : plan.Kind == Kind::Normal ? _games : _games * 3 / 2;
  if (const auto known = FindMeasurement(run, text); known && known->Games >= count) return {};
  Load(text);
  Games games;
  const int moves = NumberAfter(text, MovesKey);
  Play(plan, run, count, moves, games, PlayerFor(plan, run));
  const Measurement result = WithBudget(games, moves);
  SaveMeasurement(run, text, result);
  if (plan.Kind != Kind::Bonus) return Describe(result);
  // Sums the counts as the last game left them, so nothing may be loaded or played in between.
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

// With a move limit of 0 the board is shown before the first move. One more frame runs before the
// picture is taken.
void Tuner::Shoot(const std::string& id) {
  Engine::Drawing& drawing = Engine::Drawing::Current();
  drawing.drawsOnlyWhenNeeded = true;
  if (!MetaSceneManager::Instance()) Object::New("scenes").Add<MetaSceneManager>();
  Signals::Get<GameStateChanged>().Dispatch(GameState::Menu, GameState::Gameplay);
  LevelTrials::Play(_world, id, 1, 0);
  _world.Run(1, LevelTrials::LongFrame);

  // Only the band of the screen that a board can cover.
  const Engine::Picture screen = drawing.Shoot();
  // A screen of 1080 x 1920 gives a picture of 1080 x 1350 that starts at row 285. Both have the
  // same width, so the rows can be copied in one piece; the screen must be at least as high as the
  // picture.
  Engine::Picture board(screen.width, screen.width * 5 / 4);
  std::copy_n(screen.At(0, (screen.height - board.height) / 2), board.bytes.size(), board.At(0, 0));
  WriteText(SourcePath("build/levels/pictures/" + id + ".png"), board.ToPng(), std::ios::binary);
}

}  // namespace Levels
