// Each seed taps a thousand times. KNOTWELL_SEEDS=1-100 selects other seeds.
#include <chrono>
#include <iostream>
#include <map>
#include <set>

#include "app/debug/autoplay/AutoPlayer.h"
#include "board/grid/BoardAudit.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/grid/LinkRules.h"
#include "board/items/MetaManager.h"
#include "board/items/ObstacleMeta.h"
#include "board/level/LevelManager.h"
#include "board/obstacles/Obstacle.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolDataCalculator.h"
#include "board/specials/propeller/PropellerConfiguration.h"
#include "engine/input/Touches.h"
#include "events/boosts/DoubleColorBlasterEventManager.h"
#include "events/boosts/TriplePlaneEventManager.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "long/robustness/RandomPlayer.h"
#include "player/SuperPowerSaveData.h"
#include "support/LevelRows.h"
#include "support/RandomItems.h"
#include "support/RestingBoard.h"
#include "support/WholeGameTest.h"

namespace {

int Id(PieceType type) { return static_cast<int>(type); }
int Id(ObstacleType type) { return static_cast<int>(type); }

// Counts the pieces that appear on the board and those that are still there.
class PieceCensus : public Tracked {
 public:
  PieceCensus() {
    // A piece changes state many times, but the set lets it count once, under the id that it has
    // when it is first seen outside the pool. When it goes back to the pool it is forgotten, so
    // the same object counts anew when it is used again.
    Signals::Get<PieceStateChanged>().AddListener(this, [this](const Ref<Piece>& piece) {
      if (piece->PieceState != PieceState::InPool && _present.insert(piece.Get()).second) ++_appeared[piece->ItemId()];
    });
    Signals::Get<PieceSentToPool>().AddListener(this, [this](const Ref<Piece>& piece) { _present.erase(piece.Get()); });
    // Present pieces are taken out of the count under their old ids when a shuffle begins and put
    // back under their new ones when it ends. With five red and three blue pieces seen and none
    // gone, repainting one red leaves counts of 4 and 4, which match the board, so Gone stays 0
    // for both.
    Signals::Get<BoardStateChanged>().AddListener(this, [this](BoardState old, BoardState state) {
      // A shuffle repaints pieces, or makes a bomb of one, without counting them for a mission.
      if (state == BoardState::Shuffle) CountPresent(-1);
      if (old == BoardState::Shuffle) CountPresent(1);
    });
  }

  void Restart() {
    _present.clear();
    _appeared.clear();
  }
  // Forty that appeared and twelve that are present give 28. The ids of present pieces are read
  // now, so a piece that changed its type outside a shuffle counts as gone under its old id, and
  // as minus one under its new id.
  int Gone(int id) { return _appeared[id] - static_cast<int>(std::ranges::count(_present, id, &Piece::ItemId)); }

 private:
  void CountPresent(int weight) {
    for (const Piece* piece : _present) _appeared[piece->ItemId()] += weight;
  }

  std::set<const Piece*> _present;
  std::map<int, int> _appeared;
};

// Taps special pieces, draws links and uses super powers on boards that are full of special pieces, also while pieces
// fall. It plays in the whole game, with the shipped configuration and on a day with both boosts.
class SpecialPiecesTest : public WholeGameTest, public testing::WithParamInterface<int> {
 protected:
  void EnterALevel() {
    // Set before the game begins, so that it starts on the same Saturday noon whenever the test is
    // run.
    Time::UseSteppedClock(std::chrono::sys_days(std::chrono::year(2026) / 3 / 7) + std::chrono::hours(12));
    ASSERT_TRUE(Begin());
    Do("debug level 300");
    ASSERT_TRUE(StartLevel());
    Signals::Get<SpecialPieceConsumed>().AddListener(this, [this] { ++Fired; });
    Signals::Get<SpecialComboPiecesConsumed>().AddListener(this, [this] { ++Combos; });
  }

  void Play(int taps);  // on a new board

  Engine::RandomSource _dice{0};
  int Taps = 0, Fired = 0, Combos = 0, Rests = 0;

 private:
  static constexpr int Many = 100'000;  // no mission is ever completed

  static BoardManager& Board() { return *BoardManager::Instance(); }
  static Level& CurrentLevel() { return *LevelManager::Instance()->CurrentLevel(); }

  std::shared_ptr<Level> MakeLevel();
  void AddMissions(Level& level);
  void Start(std::shared_ptr<Level> level);
  void StrewSpecialPieces();
  void Act();
  void Tap(Vec2Int cell);
  void Draw(const std::vector<Vec2Int>& cells);
  void Run(int frames) {
    for (; frames > 0; --frames) World->Step(_frame);
  }
  bool ComeToRest();
  void CheckMissions();
  static int CountObstacles(int id);

  PieceCensus _census;
  std::map<int, int> _obstacles;  // when the level began
  float _frame = 0;
};

// Up to four missions for items whose number follows from what is on the board.
void SpecialPiecesTest::AddMissions(Level& level) {
  // These count their parts, follow the number on the board, or come out of other items.
  std::set<int> others{Id(ObstacleType::TicketBox),       Id(ObstacleType::Invader),
                       Id(ObstacleType::BottleHolder),    Id(ObstacleType::TntBox),
                       Id(ObstacleType::SpawnedObstacle), Id(ObstacleType::DestroyableCollectionTarget)};
  std::set<int> items;
  for (const auto& cell : level.boardCellMetas) {
    // One of the two ids passes through the sum unchanged, because a missing one adds 0.
    items.insert(cell->pieceId.value_or(0) + cell->obstacleId.value_or(0));
    const auto* cage = dynamic_cast<const CageObstacleExtra*>(cell->extra.get());
    if (!cage) continue;
    items.insert(cage->itemType);
    // CheckMissions subtracts the obstacles on the board from those at the start, so one that can
    // still come out of a cage would spoil the difference. The census counts caged pieces when
    // they appear, so these may stay.
    if (MetaManager::TryGetObstacleMeta(cage->itemType)) others.insert(cage->itemType);
  }
  for (const PieceWeight& weight : level.defaultPieceWeights) items.insert(weight.pieceId);

  // A piece that is repainted outside a shuffle looks gone to the census, so basic pieces are no
  // missions on a board where these items occur.
  const bool changesColors = items.contains(Id(ObstacleType::Invader)) || std::ranges::any_of(items, [](int id) {
                               return id >= Id(PieceType::PaintBucketRed) && id <= Id(PieceType::PaintBucketYellow);
                             });
  if (changesColors) others.insert(Id(PieceType::CoinPiece));
  std::vector<int> kinds;
  // Special pieces are left out because StrewSpecialPieces makes them from pieces that the census
  // has counted under another id, which would push Gone below zero.
  for (const int id : items)
    if (id > Id(PieceType::RandomGroupE) && !others.contains(id) && !BoardUtils::IsSpecialPiece(id) &&
        !(changesColors && BoardUtils::IsBasicPiece(id)))
      kinds.push_back(id);
  level.missions.clear();
  for (int count = 0; count < 4 && !kinds.empty(); ++count) {
    const int kind = kinds[static_cast<std::size_t>(_dice.Range(0, static_cast<int>(kinds.size())))];
    std::erase(kinds, kind);
    level.missions.push_back(std::make_shared<LevelMission>(Many, kind));
  }
  if (level.missions.empty()) level.missions.push_back(std::make_shared<LevelMission>(Many, 0));
}

std::shared_ptr<Level> SpecialPiecesTest::MakeLevel() {
  std::string row;
  // Range leaves out its upper bound, so boards have 5 to 8 columns and 5 to 10 rows.
  for (int width = _dice.Range(5, 9); width > 0; --width) row += "X ";
  const std::vector<std::string> rows(static_cast<std::size_t>(_dice.Range(5, 11)), row);
  const auto level = LevelJson::DeserializeLevelFromLevelJson(LevelFromRows(rows, "1_G", "G:9,Y:9,B:9,R:9,P:9"));
  level->maxMoveCount = Many;
  // Half of the boards have no holes. On the others each cell becomes one with a chance of 0.15,
  // which is about 12 of 80.
  const float holes = _dice.Chance(0.5f) ? 0 : 0.15f;
  for (const auto& cell : level->boardCellMetas) {
    cell->isActive = !_dice.Chance(holes);
    if (!cell->isActive) cell->pieceId.reset();
  }
  if (_dice.Chance(0.3f)) AddRandomFeatures(*level, _dice);
  if (_dice.Chance(0.7f)) AddRandomItems(*level, _dice);
  // Comes last, because it picks from the items that the steps before have put into the level.
  AddMissions(*level);
  return level;
}

// More of them falling in would keep a chain of explosions going for ever.
void SpecialPiecesTest::StrewSpecialPieces() {
  constexpr PieceType kinds[] = {PieceType::RocketVertical, PieceType::RocketHorizontal, PieceType::Bomb,
                                 PieceType::Propeller, PieceType::RainbowBlaster};
  const float density = _dice.Range(0.0f, 0.5f);
  for (const auto& cell : BoardUtils::GetAllBasicPieceBoardCellsWithoutAnyHidingShield())
    if (_dice.Chance(density)) {
      cell->Piece()->PieceTypeIsChangedByBoosters(false);
      // The piece stays in the census under its old colour, so CheckMissions expects a mission for
      // that colour to count the change.
      cell->Piece()->ChangePieceType(kinds[_dice.Range(0, 5)], false, true);
    }
}

// An obstacle that covers several cells counts once, at its pivot cell.
int SpecialPiecesTest::CountObstacles(int id) {
  return static_cast<int>(std::ranges::count_if(BoardUtils::AllBoardCells, [id](const auto& cell) {
    return cell->IsObstacle() && cell->IsPivotCell() && cell->Cell->ItemId() == id;
  }));
}

// The census restarts before the board is created, so that it sees the first pieces appear. The
// obstacles are counted after that, when they are in place.
void SpecialPiecesTest::Start(std::shared_ptr<Level> level) {
  Board().PreCreateLevel();
  Board().ResetColumnManagers();
  _census.Restart();
  LevelManager::Instance()->GetLevelWithTestTxt(std::move(level));
  PoolDataCalculator::UpdatePoolDataContainerForNextLevels();
  Signals::Get<LevelCreated>().Dispatch();
  TriplePlaneEventManager::Instance()->HasLevelStartedWithActiveEvent = true;
  DoubleColorBlasterEventManager::Instance()->HasLevelStartedWithActiveEvent = true;
  PropellerConfiguration::InitWithConfiguration();
  Board().CreateLevel(CurrentLevel(), false);
  Signals::Get<LevelLoaded>().Dispatch();
  _obstacles.clear();
  for (const auto& mission : CurrentLevel().missions) _obstacles[mission->metaId] = CountObstacles(mission->metaId);
}

// Presses on the first cell, moves over the others and releases on the last, with a frame after
// each step in which the game can handle the touch. A single cell makes a tap; the list must not
// be empty.
void SpecialPiecesTest::Draw(const std::vector<Vec2Int>& cells) {
  Engine::Touches& touches = World->Get<Engine::Touches>();
  touches.Press(AutoPlayer::PlaceOf(cells.front()));
  Run(1);
  for (std::size_t i = 1; i < cells.size(); ++i) {
    touches.Move(AutoPlayer::PlaceOf(cells[i]));
    Run(1);
  }
  touches.Release(AutoPlayer::PlaceOf(cells.back()));
  Run(1);
}

void SpecialPiecesTest::Tap(Vec2Int cell) {
  ++Taps;
  Draw({cell});
}

// One action in ten draws the longest link, and one in ten adds a super power and selects it, so
// that the tap below meets the selected power. Where no link of three cells exists, the action
// falls through to a tap as well.
void SpecialPiecesTest::Act() {
  const auto oneOf = [this](const BoardCells& cells) {
    return cells[static_cast<std::size_t>(_dice.Range(0, static_cast<int>(cells.size())))]->Location();
  };
  const float choice = _dice.Range(0.0f, 1.0f);
  if (choice < 0.1f) {
    if (const auto link = AutoPlayer::FindLongestLink(); link.size() >= 3) return Draw(link);
  } else if (choice < 0.2f) {
    const auto power = static_cast<SuperPowerType>(_dice.Range(0, 3));
    SuperPowerSaveData::IncreaseSuperPowerCount(power, 1, DiffInfo(), false);
    Board().SuperPowers.SuperPowerSelected(power);
  }
  const BoardCells specials = BoardUtils::GetAllSpecialPiecesBoardCellsInBoard();
  Tap(oneOf(specials.empty() || _dice.Chance(0.1f) ? BoardUtils::AllBoardCells : specials));
}

bool SpecialPiecesTest::ComeToRest() {
  constexpr double longest = 120, allAnimations = 2.5;
  const auto rests = [] { return Board().BoardState == BoardState::UserControl && Board().AreAllColumnsStabilized; };
  // The limit is in game time, so a slow machine does not make the test fail.
  for (const double end = Time::Now() + longest; Time::Now() < end; Run(1)) {
    // A super power that is still selected would keep the board out of UserControl until the time
    // is up.
    if (Board().BoardState == BoardState::SuperPowerSelected) Board().SuperPowers.SuperPowerDeSelected();
    if (!rests()) continue;
    // Animations may outlast the moment when the columns look stable and set pieces moving again,
    // so the board has to be at rest after another 2.5 seconds, too.
    World->Run(allAnimations, 0.1f);
    if (rests()) return true;
  }
  return false;
}

// A mission counts down from Many, so 99,988 left means 12 collected. For an obstacle that must
// equal the drop since the start, such as 15 then and 3 now; for a piece it must equal what the
// census misses.
void SpecialPiecesTest::CheckMissions() {
  for (const auto& mission : CurrentLevel().missions) {
    const int id = mission->metaId;
    const int gone = MetaManager::TryGetObstacleMeta(id) ? _obstacles[id] - CountObstacles(id) : _census.Gone(id);
    EXPECT_EQ(Many - mission->count, gone) << "of item " << id;
  }
}

void SpecialPiecesTest::Play(int taps) {
  const float frames[] = {1.0f / 60, 1.0f / 30, 1.0f / 30, 1.0f / 12, 1.0f / 12};
  _frame = frames[_dice.Range(0, std::size(frames))];
  Start(MakeLevel());
  // The count is checked between rounds, so a board can get a few taps more than asked.
  for (const int end = Taps + taps; Taps < end && !HasFailure();) {
    StrewSpecialPieces();
    for (int actions = _dice.Range(1, 9); actions > 0; --actions) {
      Act();
      Run(_dice.Range(0, 30));
    }
    ASSERT_TRUE(ComeToRest()) << DescribeHang();
    ++Rests;
    BoardAudit::Run();
    CheckRestingBoard();
    CheckMissions();
    // A board may have no possible shuffle, which is no failure here; any other error is.
    std::erase_if(Errors, [](const std::string& error) { return error.starts_with("Can't shuffle!"); });
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
  }
}

TEST_P(SpecialPiecesTest, BoardsFullOfThemComeToRestInOrder) {
  constexpr int tapsPerSeed = 1000, tapsPerBoard = 40;
  SCOPED_TRACE(Format("KNOTWELL_SEEDS={}", GetParam()));
  ASSERT_NO_FATAL_FAILURE(EnterALevel());
  // Both generators are seeded after the level is entered, so the random numbers drawn while the
  // game starts do not shift the play of a seed.
  _dice.Seed(static_cast<std::uint64_t>(GetParam()));
  Engine::Random().Seed(static_cast<std::uint64_t>(GetParam()));
  while (Taps < tapsPerSeed && !HasFailure()) Play(tapsPerBoard);
  std::cout << Format("{} taps fired {} special pieces and {} combos; the board came to rest {} times\n", Taps, Fired,
                      Combos, Rests);
}

INSTANTIATE_TEST_SUITE_P(Seeds, SpecialPiecesTest, RandomPlayer::Seeds(4), testing::PrintToStringParamName());

}  // namespace
