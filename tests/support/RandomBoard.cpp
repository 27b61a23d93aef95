#include "support/RandomBoard.h"

#include "board/grid/BoardGeometry.h"
#include "board/items/NavigationMeta.h"
#include "board/level/Level.h"
#include "engine/base/Random.h"

namespace {

constexpr DamageType Hits[] = {DamageType::SpecialPieceBomb, DamageType::SpecialPieceRocketVertical,
                               DamageType::SuperPowerTileBreaker, DamageType::NearbyRed};

int Draw(int from, int to) { return Engine::Random().Range(from, to); }

BoardCellMeta& CellOf(Level& level, int x, int y) {
  return *level.boardCellMetas[static_cast<std::size_t>(x * level.boardSize.y + y)];
}

// From the foot of one column to the head of another on its right, so that nothing falls in circles.
void AddTeleport(Level& level, int pairId) {
  const int to = Draw(1, level.boardSize.x), from = Draw(0, to);
  BoardCellMeta& entrance = CellOf(level, from, 0);
  BoardCellMeta& exit = CellOf(level, to, level.boardSize.y - 1);
  if (!entrance.isActive || !exit.isActive || entrance.navigationId != 0 || exit.navigationId != 0) return;
  entrance.navigationId = static_cast<int>(NavigationType::TeleportIn);
  exit.navigationId = static_cast<int>(NavigationType::TeleportOut);
  entrance.navigationPairId = exit.navigationPairId = pairId;
}

void AddLargePiece(Level& level) {
  const int x = Draw(0, level.boardSize.x - 1), y = Draw(1, level.boardSize.y - 1);
  for (int i = 0; i < 4; ++i) {
    const BoardCellMeta& cell = CellOf(level, x + i % 2, y + i / 2);
    if (!cell.isActive || cell.pieceId == static_cast<int>(PieceType::LargeBird)) return;
  }
  for (int i = 0; i < 4; ++i) {
    CellOf(level, x + i % 2, y + i / 2).pieceId = 0;
    CellOf(level, x + i % 2, y + i / 2).obstacleId = 0;
  }
  CellOf(level, x, y).pieceId = static_cast<int>(PieceType::LargeBird);
}

}  // namespace

std::shared_ptr<Level> RandomBoardTest::MakeRandomLevel() {
  const std::string letters = "GYBRGYBRGYBRGYBRP.bvhX#";
  std::vector<std::string> rows(static_cast<std::size_t>(Draw(3, 10)),
                                std::string(static_cast<std::size_t>(Draw(3, 10)), 'G'));
  for (std::string& row : rows)
    for (char& letter : row) letter = letters[static_cast<std::size_t>(Draw(0, static_cast<int>(letters.size())))];
  auto level = MakeLevel(rows, {PieceType::Green, PieceType::Yellow, PieceType::Blue, PieceType::Red});
  if (Draw(0, 3) == 0)
    AddLargePiece(*level);
  else  // not both: a large piece that falls past an exit meets what comes out of it
    for (int pair = Draw(0, 4); pair > 0; --pair) AddTeleport(*level, pair);
  for (const auto& cell : level->boardCellMetas)
    if (cell->isActive && Draw(0, 12) == 0)
      cell->shieldInfos.push_back({Draw(0, 2) ? ShieldType::Bubble : ShieldType::Cloud, 1, nullptr});
  return level;
}

// As explosions do: the cell is busy until the hit is over.
void RandomBoardTest::Hit(BoardCell& cell) {
  const int damageId = ++::Level::DamageID;
  cell.OccupyBoardCell(damageId);
  const auto onComplete = [&cell] {
    cell.FreeBoardCell();
    if (Board().BoardState != BoardState::Shuffle) Board().Shift();
  };
  Board().columnManagers[static_cast<std::size_t>(cell.Location().x)]->TakeDamage(
      Hits[Draw(0, 4)], cell.Location().y, Action<bool>(&cell, onComplete), damageId);
}

void RandomBoardTest::Disturb() {
  const BoardCells& cells = BoardUtils::AllBoardCells;
  for (int i = Draw(1, 12); i > 0 && !cells.empty(); --i) {
    if (Board().BoardState == BoardState::Shuffle) return;  // a hit left no link, and nobody acts while pieces move
    BoardCell& cell = *cells[static_cast<std::size_t>(Draw(0, static_cast<int>(cells.size())))];
    if (Draw(0, 2) == 0 && !cell.IsObstacle() && cell.OccupiedCount == 1)
      Remove(cell.Location().x, cell.Location().y);
    else
      Hit(cell);
  }
}

// Whatever has room below it has fallen.
void RandomBoardTest::CheckThatNothingHangs() {
  for (const auto& cell : BoardUtils::AllBoardCells) {
    if (cell->Cell) continue;
    const BoardCell* above = nullptr;
    int y = cell->Location().y + 1;
    do above = BoardUtils::TryGetBoardCellFromLocation({cell->Location().x, y++}, true);
    while (above && !above->Cell);
    const bool isBarred = above ? !above->IsPiece() || above->Piece()->IsBigItem()
                                : BoardUtils::IsColumnHasOutPointNavigation(cell->Location().x);
    EXPECT_TRUE(isBarred) << "cell (" << cell->Location().x << ", " << cell->Location().y << ") stays empty";
  }
}

void RandomBoardTest::Play(std::uint64_t seed, int rounds) {
  SCOPED_TRACE(Format("seed {}", seed));
  Engine::Random().Seed(seed);
  Build(MakeRandomLevel());
  BoardAudit audit;
  for (int round = 0; round < rounds && !HasFailure(); ++round) {
    SCOPED_TRACE(Format("round {}", round));
    const auto mayAct = [] { return Board().BoardState != BoardState::Shuffle; };
    ASSERT_TRUE(World->RunUntil(mayAct, 20)) << "the shuffle does not end";
    if (round > 0) Disturb();
    ASSERT_TRUE(Settle()) << "the board does not come to rest";
    EXPECT_GT(audit.Count(), round);
    CheckThatNothingHangs();
    const auto errors = TakeErrors();
    const auto isPiece = [](const auto& cell) { return cell->IsPiece(); };
    if (std::none_of(BoardUtils::AllBoardCells.begin(), BoardUtils::AllBoardCells.end(), isPiece)) return;  // played out
    if (!errors.empty()) ADD_FAILURE() << errors.front();
    if (HasFailure()) std::cout << testing::PrintToString(Rows()) << std::endl;
  }
}
