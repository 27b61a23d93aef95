/*
 * Lays out the background of a board from a matrix of active cells: a tile for each active cell,
 * and small corner pieces in inactive cells where the outline turns inwards. Tiles are kept by
 * location and put to sleep between levels, so a later board can wake them again. _backgroundCells
 * lists the tiles now in use, while the dictionary also holds sleeping ones. Darkening and
 * recolouring go through the first list.
 */
#include "board/effects/background/BackgroundManager.h"

#include "board/grid/BoardGeometry.h"
#include "board/items/ThemeManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/Constants.h"
#include "foundation/utils/Lists.h"

ENGINE_COMPONENT(BackgroundManager);

using Game::Common::Constants::BoardCellSize;

namespace {

constexpr const char* ParentName = "BackgroundParent";

}  // namespace

void BackgroundManager::CreateBackground(const Matrix& isActiveMatrix, Object* parent) {
  Engine::Tweens::Kill(backgroundParentTransform);
  // Puts the tiles of the last board to sleep but keeps them in the dictionary, where TakeCell
  // finds them by location.
  DestroyBackgroundParent(false);
  Object* container = backgroundParentTransform.Get();
  if (parent) {
    if (Object* last = parent->Find(ParentName)) last->DestroyNow();
    // The known tiles belong to another container, or to the one just destroyed. Forgetting them
    // makes TakeCell build new ones under the new container.
    _backgroundCells.clear();
    _backgroundCellsDictionary.clear();
    container = &Object::New(ParentName, parent);
  }
  // Sleeping corners count as free, so this hands the whole pool back before the loop asks for
  // any.
  for (const auto& corner : _cornerBackgroundCells) corner->GetObject().SetActive(false);
  for (const auto& mask : {outerMask, innerMask}) mask->GetObject().SetActive(false);
  // Must come before the loop, which reads the top index of each column.
  FindTopCells(isActiveMatrix);

  const Engine::Sprite sprite = ThemeManager::Instance()->GetCurrentThemeGameplayCellBackgroundSprite();
  const Color cornerColor = ThemeManager::Instance()->GetCurrentThemeGameplayCellBackgroundCornerColor();
  std::vector<Vec2Int> extraOuterLocations;
  // The matrix is indexed by x first and then y, and the height is taken from each column by
  // itself.
  const int width = static_cast<int>(isActiveMatrix.size());
  for (int x = 0; x < width; ++x) {
    const std::vector<bool>& column = isActiveMatrix[static_cast<std::size_t>(x)];
    const int height = static_cast<int>(column.size()), top = TopBoardCellIndexes[static_cast<std::size_t>(x)];
    for (int y = height - 1; y >= 0; --y) {
      if (column[static_cast<std::size_t>(y)]) {
        BackgroundCell& cell = TakeCell({x, y}, *container);
        cell.Initialize(Vec2(BoardUtils::GetWorldPositionFromLocation({x, y})), sprite,
                        GetBorderSpriteBoolArray({x, y}, isActiveMatrix), y == top);
        continue;
      }
      CheckAndPlaceIfCornerBackgroundNeeded({x, y}, isActiveMatrix, cornerColor);
      // Collects inactive cells on the top or bottom row or above the column's highest tile, moved
      // by one on both axes. In a column of five whose highest tile is at 3, the cell (0, 4) is
      // passed on as (1, 5), but a hole at y = 2 is not.
      if (y == height - 1 || y == 0 || y > top) extraOuterLocations.emplace_back(x + 1, y + 1);
    }
  }
  ConfigureMasks(isActiveMatrix, extraOuterLocations);
}

void BackgroundManager::FindTopCells(const Matrix& isActiveMatrix) {
  TopBoardCellIndexes.clear();
  for (const std::vector<bool>& column : isActiveMatrix) {
    // Searches from the top down. For {true, true, false} the distance to rend is 2, which gives
    // index 1. A column without an active cell gives -1, so no tile counts as its top and its
    // cells all lie above it.
    const auto top = std::find(column.rbegin(), column.rend(), true);
    TopBoardCellIndexes.push_back(static_cast<int>(column.rend() - top) - 1);
  }
}

BackgroundCell& BackgroundManager::TakeCell(Vec2Int location, Object& container) {
  const auto found = _backgroundCellsDictionary.find(location);
  BackgroundCell& cell = found != _backgroundCellsDictionary.end() ? *found->second : MakeCell(location, container);
  cell.GetObject().SetActive(true);
  // Lists the tile as in use once, however often it is taken.
  Game::Common::AddIfNotExists(_backgroundCells, Ref<BackgroundCell>(cell));
  return cell;
}

BackgroundCell& BackgroundManager::MakeCell(Vec2Int location, Object& container) {
  // The copy is asleep from the start, so a tile made in advance stays hidden until TakeCell wakes
  // it.
  Object& made = backgroundCellTemplate->GetObject().CopyWith(&container, [](Object& copy) { copy.SetActive(false); });
  BackgroundCell& cell = *made.Get<BackgroundCell>();
  // Odd sums get the checker: (1, 0) does and (1, 1) does not. Setting it once is enough, because
  // a tile keeps its location for good.
  cell.checkerSpriteRenderer->GetObject().SetActive((location.x + location.y) % 2 != 0);
  _backgroundCellsDictionary[location] = cell;
  return cell;
}

// Makes tiles ahead of time, so that CreateBackground finds them ready. Locations that already
// have one are skipped, since a second would replace the first in the dictionary.
void BackgroundManager::CreateInitialBoardCells() {
  for (int x = 0; x < _initialCreationBoardWidth; ++x)
    for (int y = 0; y < _initialCreationBoardHeight; ++y)
      if (!_backgroundCellsDictionary.contains({x, y})) MakeCell({x, y}, *backgroundParentTransform);
}

void BackgroundManager::DestroyBackgroundParent(bool shouldDestroy) {
  for (const auto& cell : _backgroundCells) {
    if (!cell) continue;
    if (shouldDestroy)
      cell->GetObject().Destroy();
    else
      cell->GetObject().SetActive(false);
  }
  _backgroundCells.clear();
  // After destruction the dictionary must be emptied too, or TakeCell could hand out a tile that
  // is gone.
  if (shouldDestroy) _backgroundCellsDictionary.clear();
}

void BackgroundManager::ChangeDarkeningState(bool isDark) {
  // Reaches the tiles in use; corner pieces have no overlay and stay as they are.
  for (const auto& cell : _backgroundCells) isDark ? cell->EnableDarkBg() : cell->DisableDarkBg();
}

void BackgroundManager::ChangeAllCellsBackgroundColor(Color color) {
  for (const auto& cell : _backgroundCells) cell->UpdateBackgroundColor(color);
}

// Gives the first sleeping corner, or adds one to the pool. The caller must initialize it before
// asking for another, because until it is awake the same one would be given again.
CornerBackgroundCell& BackgroundManager::GetSmallCornerBackgroundCell() {
  for (const auto& corner : _cornerBackgroundCells)
    if (!corner->GetObject().IsSetActive()) return *corner;
  const auto sleep = [](Object& copy) { copy.SetActive(false); };
  Object& made = cornerBackgroundCellTemplate->GetObject().CopyWith(backgroundParentTransform.Get(), sleep);
  return *_cornerBackgroundCells.emplace_back(made.Get<CornerBackgroundCell>());
}

// Expects an inactive location. A corner needs three active neighbours: the one above or below,
// the one beside, and the diagonal between them. With active cells above, to the right and at the
// upper right, the piece goes into the upper right corner.
void BackgroundManager::CheckAndPlaceIfCornerBackgroundNeeded(Vec2Int location, const Matrix& isActiveMatrix,
                                                              Color color) {
  const auto isActive = [&](Direction direction) {
    return CheckIfDirectionHasActiveBoardCell(location, isActiveMatrix, direction);
  };
  const auto place = [&](float right, float up) {
    // Half a cell in both directions, so place(1, -1) points from the centre to the lower right
    // corner.
    const Vec2 offset = BoardCellSize * Vec2(right, up) * 0.5f;
    const Vec2 center = BoardUtils::GetWorldPositionFromLocation(location);
    GetSmallCornerBackgroundCell().Initialize(center, offset, color);
  };
  // A tile has at most one corner above and one below; the right one takes precedence.
  const auto placeOne = [&](float up, Direction middle, Direction right, Direction left) {
    if (!isActive(middle)) return;
    if (isActive(Direction::Right) && isActive(right))
      place(1, up);
    else if (isActive(Direction::Left) && isActive(left))
      place(-1, up);
  };
  placeOne(1, Direction::Top, Direction::RightTop, Direction::LeftTop);
  placeOne(-1, Direction::Down, Direction::RightDown, Direction::LeftDown);
}
