/*
 * Builds a random level, disturbs it round after round and checks that the board settles into a
 * consistent state. Play drives this: it seeds the shared random source, builds the level, then in
 * each round mixes disturbances with frames, waits for rest and inspects every cell. The draws for
 * the level, the disturbances and the frame lengths come from that one source, so adding or
 * reordering a draw changes what an old seed produces. The checks report through gtest, and
 * HasFailure ends the waiting and the rounds.
 */
#include "support/RandomBoard.h"

#include "board/grid/BoardAudit.h"
#include "board/grid/BoardCell.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardSettings.h"
#include "board/grid/LinkRules.h"
#include "board/level/Level.h"
#include "board/obstacles/BoxObstacle.h"
#include "board/specials/SpecialPieceManager.h"
#include "engine/base/Random.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/utils/Lists.h"
#include "support/RandomItems.h"

namespace {

// The upper bound is exclusive, so Draw(0, 4) gives 0 to 3.
int Draw(int from, int to) { return Engine::Random().Range(from, to); }

// The list must not be empty. A value listed twice is drawn twice as often.
template <class T>
T OneOf(const std::vector<T>& list) {
  return list[static_cast<std::size_t>(Draw(0, static_cast<int>(list.size())))];
}

std::string Named(const BoardCell& cell) { return Format("cell ({}, {})", cell.Location().x, cell.Location().y); }

// Checks in every frame that no cell refers to a piece that has left it.
void CheckThatNoPieceIsInTwoPlaces() {
  // Big items are left out because several cells can refer to one of them, while CurrentBoardCell
  // names a single cell. The assertion leaves the function at the first mismatch.
  for (const auto& column : BoardUtils::GetColumns())
    for (const auto& cell : column->BoardCells())
      if (const Piece* piece = cell->Piece(); piece && !piece->IsBigItem()) {
        ASSERT_EQ(piece->CurrentBoardCell, cell.get()) << Named(*cell) << " holds a piece that is elsewhere";
      }
}

// Checks that no piece rests above a free cell.
void CheckThatNothingHangsOver(const BoardCell& cell) {
  const BoardCell* above = nullptr;
  int y = cell.Location().y + 1;
  // Climbs past empty cells to the first filled one, or to null where the column ends. If (3, 2)
  // and (3, 3) are empty and (3, 4) holds a one-cell piece, the loop stops at (3, 4) and the check
  // fails, as that piece should have fallen.
  do above = BoardUtils::TryGetBoardCellFromLocation({cell.Location().x, y++}, true);
  while (above && !above->Cell);
  // An obstacle or a big item may hold back the pieces above it. With nothing above, the gap is
  // accepted only in a column with an out point.
  const bool isBarred = above ? !above->IsPiece() || above->Piece()->IsBigItem()
                              : BoardUtils::IsColumnHasOutPointNavigation(cell.Location().x);
  EXPECT_TRUE(isBarred) << Named(cell) << " stays empty";
}

void CheckThatItRests(const Piece& piece, const BoardCell& cell) {
  EXPECT_TRUE(cell.IsActive()) << Named(cell) << " is a hole, and a piece is stuck in it";
  // The position is compared only at the pivot cell, so the other cells of a big item end here.
  if (!cell.IsPivotCell()) return;
  const Vec2 place = BoardUtils::GetWorldPositionFromLocation(cell.Location());
  EXPECT_LT(Engine::Distance(Vec2(piece.GetTransform().LocalPosition()), place), 0.002f)
      << Named(cell) << " has its piece at the height " << piece.GetTransform().LocalPosition().y;
  // A pair id of -1 means that the cell has no partner. What remains are entrances, whose one-cell
  // piece should have moved on if a suitable exit can be found.
  if (cell.GetNavigationPairId() == -1 || cell.IsNavigationOutPoint() || piece.IsBigItem()) return;
  EXPECT_FALSE(
      BoardManager::Instance()->FindAndGetAnyNavigationBoardCellSuitableOutPointWithId(cell.GetNavigationPairId()))
      << Named(cell) << " keeps its piece although the exit is free";
}

// Filled cells without a piece, such as obstacles, are passed over, and so are empty inactive
// cells.
void CheckBoardAtRest() {
  for (const auto& column : BoardUtils::GetColumns())
    for (int row = 0; row < column->BoardCellCount(); ++row) {
      const BoardCell& cell = column->GetBoardCell(row);
      if (const Piece* piece = cell.Piece())
        CheckThatItRests(*piece, cell);
      else if (!cell.Cell && cell.IsActive())
        CheckThatNothingHangsOver(cell);
    }
}

// Other obstacles have bookkeeping that only a hit keeps in order.
bool CanVanish(const BoardCell& cell) { return cell.IsPiece() || dynamic_cast<BoxObstacle*>(cell.Obstacle()); }

BoardCells SomeFilledCells() {
  BoardCells cells = BoardUtils::AllBoardCells;
  std::erase_if(cells, [](const Ref<BoardCell>& cell) { return !cell->Cell; });
  Engine::Random().Shuffle(cells);
  // Keeps 1 to 11 cells, or fewer if the board has fewer filled ones. The result is empty on an
  // empty board.
  cells.resize(std::min(cells.size(), static_cast<std::size_t>(Draw(1, 12))));
  return cells;
}

}  // namespace

std::shared_ptr<Level> RandomBoardTest::MakeRandomLevel() {
  // Repeating a letter makes it more likely: G is 4 of 25 letters in the first set but 1 of 6 in
  // the last.
  const auto letters = OneOf<std::string>({"GYBRGYBRGYBRGYBRP.bvhXwV#", "GYBRP..XwV###", "GYBRP#"});
  const auto height = static_cast<std::size_t>(Draw(3, 10)), width = static_cast<std::size_t>(Draw(3, 10));
  std::vector<std::string> rows(height, std::string(width, 'G'));
  for (std::string& row : rows)
    for (char& letter : row) letter = letters[static_cast<std::size_t>(Draw(0, static_cast<int>(letters.size())))];
  // Birds can also spawn; large ones need two columns of full height.
  const bool hasBirds = Draw(0, 4) == 0;
  // Stays one short of the last column, because two letters are replaced from here on. With nine
  // columns the nest is 0 to 7.
  const auto nest = static_cast<std::size_t>(Draw(0, static_cast<int>(rows.front().size()) - 1));
  if (hasBirds) rows.front().replace(nest, 2, "GY");
  // With few rows above the board, new pieces have to queue.
  BoardSettings::ExtraPiecePercentage = hasBirds ? 3 : OneOf<float>({2, 2, 0.5f});
  auto level = MakeLevel(rows);
  for (const PieceType color : BoardUtils::GetBasicPieceTypes())
    level->defaultPieceWeights.push_back({static_cast<int>(color), Draw(1, 10)});
  if (hasBirds) {
    level->defaultPieceWeights.push_back({static_cast<int>(PieceType::Bird), 1});
    // Only the nest column gets its own weights, 6 for green pieces to 1 for large birds. The
    // other columns keep the default weights.
    ColumnRule& rule = level->columnRules[nest];
    rule.useDefault = false;
    rule.pieceWeights = {{static_cast<int>(PieceType::Green), 6}, {static_cast<int>(PieceType::LargeBird), 1}};
  }

  // Features come first, since they expect a level with one-cell items only. The random items then
  // take just the cells that still hold a basic or random piece.
  AddRandomFeatures(*level, Engine::Random());
  if (Draw(0, 4) > 0) AddRandomItems(*level, Engine::Random());
  // Ticket boxes and ovens retire early in the play, and the level is never won.
  for (const int id :
       {static_cast<int>(ObstacleType::TicketBox), static_cast<int>(ObstacleType::DestroyableCollectionTarget), 0})
    level->missions.push_back(std::make_shared<LevelMission>(Draw(1, 5), id));
  return level;
}

void RandomBoardTest::RemoveSome() {
  // Cells are emptied directly, without a hit, and the board shifts once for the whole batch.
  for (const auto& cell : SomeFilledCells())
    if (cell->OccupiedCount == 1 && CanVanish(*cell)) Remove(cell->Location().x, cell->Location().y);
  Board().Shift();
}

// Acts like a real effect: reserves all its cells, hits them one by one, and frees them after the last hit.
void RandomBoardTest::HitSome() {
  const BoardCells cells = SomeFilledCells();
  const int id = ++Level::DamageID;
  for (const auto& cell : cells) cell->OccupyBoardCell(id);
  Board().Shift();

  // The copies of this callback share one counter through the pointer. With three cells it goes 2,
  // 1, 0, and the last hit frees all three, whatever order the delays produce. A hit that did not
  // report back would leave every cell reserved.
  const auto onHit = [cells, id, open = std::make_shared<std::size_t>(cells.size())] {
    if (--*open > 0) return;
    for (const auto& cell : cells) cell->FreeBoardCellForTurn(id);
    Board().Shift();
  };
  for (const auto& cell : cells) {
    const auto type = OneOf<DamageType>({DamageType::SpecialPieceBomb, DamageType::SuperPowerTileBreaker,
                                         DamageType::SpecialPieceRocketVertical, DamageType::NearbyRed});
    const auto hit = [=] { cell->Hit(type, id, id, Action<bool>(cell.Get(), onHit)); };
    Game::Common::Utils::DelayedCall(Engine::Random().Range(0.0f, 0.4f), Action<>(cell.Get(), hit));
  }
}

void RandomBoardTest::Explode() {
  const auto type = OneOf<PieceType>({PieceType::Bomb, PieceType::RocketHorizontal, PieceType::RocketVertical});
  const BoardCells cells = SomeFilledCells();
  // Without a filled cell there is no place for the special piece, and front() would be invalid.
  if (cells.empty()) return Board().Shift();
  SpecialPieceManager::Activate(type, cells.front()->Location(), false, ++Level::DamageID, -1);
}

// RemoveSome is listed twice, so it makes up half of the disturbances.
void RandomBoardTest::Disturb() { OneOf<void (*)()>({RemoveSome, RemoveSome, HitSome, Explode})(); }

void RandomBoardTest::Step() {
  // Each frame lasts 50 to 150 percent of the base length: at 1/60 second, about 8 to 25
  // milliseconds.
  World->Step(_frame * Engine::Random().Range(0.5f, 1.5f));
  CheckThatNoPieceIsInTwoPlaces();
}

// Waits for the player's turn and for the last landing animation.
bool RandomBoardTest::ComeToRest() {
  // Gives up after 60 seconds on the game's clock, or as soon as a check in Step has failed.
  for (const double end = Time::Now() + 60; Board().BoardState != BoardState::UserControl; Step())
    if (Time::Now() > end || HasFailure()) return false;
  World->Run(0.3, 0.1f);
  // Asks again, because the extra time may have taken the board out of the player's turn.
  return Board().BoardState == BoardState::UserControl;
}

// The only error allowed is that of a board with too few pieces to shuffle.
void RandomBoardTest::CheckErrors() {
  for (const std::string& error : TakeErrors())
    if (!error.starts_with("Can't shuffle!")) ADD_FAILURE() << error;
}

void RandomBoardTest::Play(std::uint64_t seed, int rounds) {
  SCOPED_TRACE(Format("seed {}", seed));
  Engine::Random().Seed(seed);
  _frame = OneOf<float>({1.0f / 60, 1.0f / 60, 1.0f / 30, 1.0f / 8});
  // MakeRandomLevel changes this static setting for the build. It is put back right after, so that
  // it does not leak into later tests.
  const float usualRoom = BoardSettings::ExtraPiecePercentage;
  Build(MakeRandomLevel());
  BoardSettings::ExtraPiecePercentage = usualRoom;
  for (int round = 0; round < rounds && !HasFailure(); ++round) {
    SCOPED_TRACE(Format("round {}", round));
    const int audits = BoardAudit::Count();
    // The first round only lets the new board settle. Later rounds make 1 to 4 disturbances, each
    // followed by 0 to 24 frames.
    if (round == 0) Board().Shift();
    // Like a player, this acts while pieces fall but not during a shuffle.
    for (int actions = round == 0 ? 0 : Draw(1, 5); actions > 0 && Board().BoardState != BoardState::Shuffle;
         --actions) {
      Disturb();
      for (int frames = Draw(0, 25); frames > 0; --frames) Step();
    }
    EXPECT_TRUE(ComeToRest()) << "the board does not come to rest";
    // At least one audit must have run during the round, or its silence would prove nothing.
    EXPECT_GT(BoardAudit::Count(), audits);
    CheckErrors();
    if (!HasFailure()) CheckBoardAtRest();
    if (HasFailure()) std::cout << testing::PrintToString(Rows()) << std::endl;
  }
}
