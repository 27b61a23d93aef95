// Builds the border around the board's tiles, and the masks.
#include "board/effects/background/BackgroundManager.h"
#include "board/grid/BoardGeometry.h"
#include "foundation/constants/Constants.h"
#include "foundation/utils/Lists.h"

namespace {

// The division uses only the cell's width, so the masks line up with the board only while cells
// are square.
constexpr float PixelsPerUnit = 1 / Game::Common::Constants::BoardCellSize.x;  // a pixel for each cell
constexpr int RowsAbove = 3;

Vec2Int SizeOf(const BackgroundManager::Matrix& matrix) {
  // The height is read from the first column, so every column must have the same length. An empty
  // matrix gives 0 by 0.
  return {static_cast<int>(matrix.size()), matrix.empty() ? 0 : static_cast<int>(matrix.front().size())};
}

bool IsActiveAt(const BackgroundManager::Matrix& matrix, Vec2Int at) {
  const Vec2Int size = SizeOf(matrix);
  // The bounds are tested before the lookup, so callers may pass -1 or the size itself. A place
  // off the board counts as inactive.
  return at.x >= 0 && at.y >= 0 && at.x < size.x && at.y < size.y &&
         matrix[static_cast<std::size_t>(at.x)][static_cast<std::size_t>(at.y)];
}

// At this end of the strip the outline turns inwards, continues straight, or turns outwards.
BorderType EndOf(bool hasDiagonal, bool hasNext, BorderType towards, BorderType flat, BorderType away) {
  // The diagonal is tested first because an active one turns the outline inwards whether or not
  // the next cell along the strip is active.
  if (hasDiagonal) return towards;
  return hasNext ? flat : away;
}

// The mask is white where it hides pieces. There is none when it would hide nothing.
template <class F>
Engine::Sprite MakeMask(Vec2Int size, F hides) {
  const auto texture = std::make_shared<Engine::Texture>(size.x, size.y, Engine::Filter::Point);
  bool hidesAny = false;
  for (int x = 0; x < size.x; ++x)
    for (int y = 0; y < size.y; ++y) {
      const bool isHidden = hides(Vec2Int(x, y));
      texture->SetPixel(x, y, isHidden ? Color::White : Color::Clear);
      hidesAny |= isHidden;
    }
  // The empty sprite converts to false, which is how CreateInnerMask learns that the board has no
  // holes.
  if (!hidesAny) return {};
  const Vec2 extent = size;
  return Engine::Sprite::Make(texture, {0, 0, extent.x, extent.y}, {0, 0}, PixelsPerUnit);
}

}  // namespace

bool BackgroundManager::CheckIfDirectionHasActiveBoardCell(Vec2Int location, const Matrix& isActiveMatrix,
                                                           Direction direction) {
  const Vec2Int step = Game::Common::BoardUtils::StepOf(direction);
  // A direction without a step counts as having no neighbour. Without this test the cell would
  // find itself.
  return step != Vec2Int() && IsActiveAt(isActiveMatrix, location + step);
}

// Only sides without an active neighbour get a strip; the others keep their default value. A lone
// cell gets RightDown | LeftDown on top, as both ends turn away. With an active cell to its right
// and nothing above, the top becomes RightFlat | LeftDown.
BorderTypes BackgroundManager::GetBorderSpriteBoolArray(Vec2Int location, const Matrix& isActiveMatrix) {
  const auto isActive = [&](Direction direction) {
    return CheckIfDirectionHasActiveBoardCell(location, isActiveMatrix, direction);
  };
  const bool top = isActive(Direction::Top), down = isActive(Direction::Down), right = isActive(Direction::Right),
             left = isActive(Direction::Left), rightTop = isActive(Direction::RightTop),
             rightDown = isActive(Direction::RightDown), leftTop = isActive(Direction::LeftTop),
             leftDown = isActive(Direction::LeftDown);
  using enum BorderType;
  BorderTypes types;
  if (!top)
    types.Top =
        EndOf(rightTop, right, RightUp, RightFlat, RightDown) | EndOf(leftTop, left, LeftUp, LeftFlat, LeftDown);
  if (!down)
    types.Down =
        EndOf(rightDown, right, RightDown, RightFlat, RightUp) | EndOf(leftDown, left, LeftDown, LeftFlat, LeftUp);
  // The vertical strips are described as a top strip that has been rotated, so Up means away from
  // the cell. On the right side the Right flags stand for the lower end and the Left flags for the
  // upper end; on the left side it is the reverse.
  if (!right)
    types.Right =
        EndOf(rightDown, down, RightUp, RightFlat, RightDown) | EndOf(rightTop, top, LeftUp, LeftFlat, LeftDown);
  if (!left)
    types.Left = EndOf(leftTop, top, RightUp, RightFlat, RightDown) | EndOf(leftDown, down, LeftUp, LeftFlat, LeftDown);
  return types;
}

void BackgroundManager::ConfigureMasks(const Matrix& isActiveMatrix, const std::vector<Vec2Int>& extraOuterLocations) {
  CreateOuterMask(isActiveMatrix, extraOuterLocations);
  CreateInnerMask(isActiveMatrix, extraOuterLocations);
}

// The mask is one cell wider than the board on each side, and also covers the spawn rows above it.
void BackgroundManager::CreateOuterMask(const Matrix& isActiveMatrix, const std::vector<Vec2Int>& extraOuterLocations) {
  const Vec2Int size = SizeOf(isActiveMatrix);
  const auto hides = [&](Vec2Int at) {
    // Mask coordinates are board coordinates plus one. An 8 by 11 board gives a 10 by 15 mask that
    // hides columns 0 and 9 and rows 0 and 12 to 14, and board cell (0, 0) is pixel (1, 1). The
    // extra locations must already be in mask coordinates.
    return at.x == 0 || at.x == size.x + 1 || at.y == 0 || at.y >= size.y + 1 ||
           Game::Common::Contains(extraOuterLocations, at);
  };
  // The border is always hidden, so this sprite is never the empty one and needs no test.
  outerMask->Configure(MakeMask(size + Vec2Int(2, 1 + RowsAbove), hides), false);
}

void BackgroundManager::CreateInnerMask(const Matrix& isActiveMatrix, const std::vector<Vec2Int>& extraOuterLocations) {
  const auto isHole = [&](Vec2Int at) {
    // The extra locations use the outer mask's coordinates, hence the added (1, 1). The outer mask
    // already covers them, so they are not holes here.
    return !IsActiveAt(isActiveMatrix, at) && !Game::Common::Contains(extraOuterLocations, at + Vec2Int(1, 1));
  };
  if (Engine::Sprite mask = MakeMask(SizeOf(isActiveMatrix), isHole))
    innerMask->Configure(std::move(mask), true);
  else
    innerMask->GetObject().SetActive(false);
}
