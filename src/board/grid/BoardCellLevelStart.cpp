// Creates the items that the level puts into a cell, and returns them to their pools.
#include "board/grid/BoardCell.h"
#include "board/grid/BoardGeometry.h"
#include "board/items/MetaManager.h"
#include "board/items/NavigationItem.h"
#include "board/items/Shield.h"
#include "board/level/LevelErrorPrefix.h"
#include "board/level/LevelManager.h"
#include "board/obstacles/Obstacle.h"
#include "board/pieces/Piece.h"
#include "board/pool/PoolManager.h"
#include "board/specials/propeller/PropellerUtils.h"
#include "foundation/enums/EnumExtensions.h"

namespace {

void ReportUnknown(const BoardCell& cell, int id) {
  Log::Error("{} There is no item {} for the cell ({}, {})", Game::Common::Utils::GetLevelInfoForErrorLogging(), id,
             cell.Location().x, cell.Location().y);
}

}  // namespace

// The item goes in before anything that is derived from it, such as the other cells of a large
// obstacle. An inactive cell gets no contents, but its counters and lists are reset all the same.
void BoardCell::Init() {
  if (IsActive()) {
    PlaceLevelItem();
    for (const ShieldInfo& info : BoardCellMeta->shieldInfos) PlaceShield(info, {-1});
    // A missing id and an id of 0 both mean that the cell has no navigation item.
    if (const int id = BoardCellMeta->navigationId.value_or(0)) {
      if (const Shared<NavigationMeta> meta = MetaManager::TryGetNavigationMeta(id)) {
        _navigationItem = PoolManager::GetNavigationItem();
        _navigationItem->Initialize(meta, *this);
      } else {
        ReportUnknown(*this, id);
      }
    }
  }
  IsBoardCellLinkable = true;
  IsBoardCellHavingBubbleSpawned = false;
  _targetedFromPropellerCount = 0;
  _projectileEffectTypeBoardCellListDictionary.clear();
  // Filled right after the clearing, so that a later lookup without isAdding finds the entry and
  // logs no error.
  OtherCellsOfStrike(ProjectileEffectType::Neighbour, true);
  BigObstacleOtherBoardCells = IsObstacle() ? OtherCellsOfItem() : BoardCells();
  UpdatePositionOnUILayer();
  IsInitiated = true;
  _isCheckedBottomPlacement = false;
}

// A piece id takes precedence: the obstacle id is read only if there is no piece id or it is 0.
void BoardCell::PlaceLevelItem() {
  Level& level = *LevelManager::Instance()->CurrentLevel();
  if (int id = BoardCellMeta->pieceId.value_or(0)) {
    // A random id is replaced before the meta is fetched, so the width check and the pool work
    // with the piece that is really made.
    if (id == static_cast<int>(PieceType::Random) || RandomGroupsContains(id))
      id = level.GetRandomPieceIdWithWeights(Location().x);
    const Shared<PieceMeta> meta = MetaManager::TryGetPieceMeta(id);
    if (!meta) return ReportUnknown(*this, id);
    // With 8 columns, a piece of width 2 at x = 7 gives 9 > 8 and is refused before a piece is
    // taken from the pool.
    if (Location().x + meta->size.x > BoardUtils::GetColumnCount())
      return Log::Error("{} The item {} at ({}, {}) reaches beyond the board",
                        Game::Common::Utils::GetLevelInfoForErrorLogging(), id, Location().x, Location().y);
    ::Piece& piece = PoolManager::GetPiece(*meta);
    piece.Initialize(meta, *this, true, -1);
    if (!piece.CurrentBoardCell) return ReturnItemToPool(piece);  // a large item covers the cell
    piece.SetTargetBoardCell(*this);
    level.RandomPieceGenerated(id);
  } else if (const int id = BoardCellMeta->obstacleId.value_or(0)) {
    const Shared<ObstacleMeta> meta = MetaManager::TryGetObstacleMeta(id);
    if (!meta) return ReportUnknown(*this, id);
    ::Obstacle& obstacle = PoolManager::GetObstacle(*meta);
    obstacle.Initialize(meta, *this, true, -1);
    if (!obstacle.CurrentBoardCell) ReturnItemToPool(obstacle);
  }
}

// A large item lies in several cells but is returned by its pivot cell only, and this must come
// before ClearCell drops the reference.
void BoardCell::ResetBoardCell() {
  if (IsPivotCell()) ReturnItemToPool(*Cell);
  ClearCell();
  // A large shield is listed in several cells; IsInPool keeps the later ones from returning it a
  // second time.
  for (const auto& shield : Shields)
    if (shield && !shield->IsInPool) PoolManager::ReturnToPool(*shield);
  Shields.clear();
  if (_navigationItem) PoolManager::ReturnToPool(*_navigationItem);
  _navigationItem = nullptr;
  OccupiedCount = 0;
  IsInitiated = false;
}
