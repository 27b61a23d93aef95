/*
 * Sets up a board without a window and translates between text and board. The constructor builds
 * the managers; MakeLevel turns rows of letters into level data, Build starts that level and hands
 * control to the user, and Rows writes the board back as letters. Both directions share the table
 * Pieces, so a settled board can be compared with the same notation it was built from. The
 * destructor resets static state for the next test.
 */
#include "support/BoardTest.h"

#include "board/grid/BoardGeometry.h"
#include "board/grid/LinkRules.h"
#include "board/items/ThemeManager.h"
#include "board/level/LevelManager.h"
#include "board/pool/PoolManager.h"
#include "board/specials/propeller/PropellerConfiguration.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/managers/StaticReset.h"

namespace {

// These managers load nothing: a test supplies its levels, and pools are created on demand.
class TestLevelManager : public LevelManager {
  void Initialize() override { SetInitializationCompleted(); }
};
class TestPoolManager : public PoolManager {
  void Initialize() override { SetInitializationCompleted(); }
};

// Read from letter to type by MakeLevel and from type to letter by LetterOf, so each letter and
// each type may appear only once.
constexpr std::pair<char, PieceType> Pieces[] = {{'G', PieceType::Green},          {'Y', PieceType::Yellow},
                                                 {'B', PieceType::Blue},           {'R', PieceType::Red},
                                                 {'P', PieceType::Purple},         {'c', PieceType::CoinPiece},
                                                 {'v', PieceType::RocketVertical}, {'h', PieceType::RocketHorizontal},
                                                 {'b', PieceType::Bomb},           {'p', PieceType::Propeller},
                                                 {'*', PieceType::RainbowBlaster}, {'W', PieceType::LargeBird},
                                                 {'w', PieceType::Bird},           {'V', PieceType::Vase}};

// The order of the tests matters: a hole is recognized before an empty cell, and the piece is read
// only after the item is known to be one. 'X' stands for whatever item is not a piece, not just
// for the box that MakeLevel places. '?' marks a piece whose type has no letter.
char LetterOf(const BoardCell& cell) {
  if (!cell.IsActive()) return '#';
  if (!cell.Cell) return '.';
  if (!cell.IsPiece()) return 'X';
  for (const auto& [letter, type] : Pieces)
    if (cell.Piece()->GetPieceType() == type) return letter;
  return '?';
}

}  // namespace

BoardTest::BoardTest() {
  GameStatus::CurrentGameState = GameState::Gameplay;
  Object& game = Object::New("game");
  const auto themes = Object::NewPrototype("themes");
  ThemeManager& theme = themes->Add<ThemeManager>();
  // Set on the prototype before it is copied, so that the copy in the game starts with these
  // values.
  theme.useGivenThemeInformationOnly = true;  // the default metas
  theme.backgroundInformationList.emplace_back();
  themes->Copy(&game);
  game.Add<TestLevelManager>();
  game.Add<TestPoolManager>();
  Object& items = Object::New("items", &game);
  game.Add<BoardManager>().boardElementContainer = items;
  BoardUtils::Initialize();
  PropellerConfiguration::InitWithConfiguration();
}

BoardTest::~BoardTest() { StaticReset::RunAll(); }

std::shared_ptr<Level> BoardTest::MakeLevel(const std::vector<std::string>& rows,
                                            const std::vector<PieceType>& falling) {
  auto level = std::make_shared<Level>();
  level->difficulty = LevelDifficulty::N;
  level->boardSize = {static_cast<int>(rows.front().size()), static_cast<int>(rows.size())};
  level->maxMoveCount = 20;
  level->columnRules.resize(rows.front().size());
  // Each named type gets the weight 1, so Green and Blue are equally likely. A type named twice
  // counts double.
  for (const PieceType type : falling) level->defaultPieceWeights.push_back({static_cast<int>(type), 1});
  for (int x = 0; x < level->boardSize.x; ++x)
    for (int y = 0; y < level->boardSize.y; ++y) {
      // Text starts with the top row while y counts from the bottom. With three rows, y = 0 reads
      // rows[2] and y = 2 reads rows[0]. The width comes from the first row, so the others must be
      // at least as long.
      const char letter = rows[rows.size() - 1 - static_cast<std::size_t>(y)][static_cast<std::size_t>(x)];
      auto cell = std::make_shared<BoardCellMeta>();
      cell->location = {x, y};
      cell->isActive = letter != '#';
      // Letters outside the table, such as '.', '#' and 'X', leave the piece id at its default.
      for (const auto& [known, type] : Pieces)
        if (known == letter) cell->pieceId = static_cast<int>(type);
      if (letter == 'X') cell->obstacleId = static_cast<int>(ObstacleType::Box);
      level->boardCellMetas.push_back(cell);
    }
  return level;
}

Level& BoardTest::Build(const std::vector<std::string>& rows, const std::vector<PieceType>& falling) {
  return Build(MakeLevel(rows, falling));
}

Level& BoardTest::Build(std::shared_ptr<Level> level) {
  // A level without missions would be won at once; no item has the id 0.
  if (level->missions.empty()) level->missions.push_back(std::make_shared<LevelMission>(1, 0));
  // The columns of the previous board are reset before the new level is created, so a test may
  // build several boards in turn.
  Board().ResetColumnManagers();
  LevelManager::Instance()->GetLevelWithTestTxt(std::move(level));
  Level& current = *LevelManager::Instance()->CurrentLevel();
  Board().CreateLevel(current, false);
  Board().PreCreateLevel();  // cancels the entry, so that the board stays as written
  Board().ChangeBoardState(BoardState::UserControl);
  BoardUtils::ResetRocketGenerations();
  return current;
}

BoardCell& BoardTest::At(int x, int y) { return *BoardUtils::TryGetBoardCellFromLocation({x, y}, true); }

void BoardTest::Remove(int x, int y) {
  BoardCell& cell = At(x, y);
  if (!cell.Cell || cell.Cell->CurrentHealth == 0) return;  // the item is removed when the cell's reservation ends
  // Zero health also marks the item as removed: a second call, even through another cell that
  // holds the same item, returns early above.
  cell.Cell->CurrentHealth = 0;
  cell.FreeBoardCell();
}

std::vector<std::string> BoardTest::Rows() const {
  std::vector<std::string> rows;
  // Goes from the highest y down, which gives the top row first, as in the text for Build.
  for (int y = BoardUtils::GetRowCount() - 1; y >= 0; --y) {
    std::string row;
    for (int x = 0; x < BoardUtils::GetColumnCount(); ++x) {
      const BoardCell* cell = BoardUtils::TryGetBoardCellFromLocation({x, y});
      row += cell ? LetterOf(*cell) : '#';
    }
    rows.push_back(row);
  }
  return rows;
}

bool BoardTest::Settle(double atMost) {
  Board().Shift();
  // A won level does not count as rest, so while the board stays in GameSuccess the wait lasts
  // until the timeout and Settle returns false.
  const auto isAtRest = [] {
    return Board().BoardState == BoardState::UserControl || Board().BoardState == BoardState::OutOfMove;
  };
  return World->RunUntil(isAtRest, atMost);
}
