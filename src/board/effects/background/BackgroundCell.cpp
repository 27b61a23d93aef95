/*
 * Dresses one background tile with its sprite, position and four border strips, and switches the
 * overlay that dims it. Initialize may run again on a tile that is reused, because it overwrites
 * whatever it set before. It leaves waking the tile to the caller, whereas a corner piece wakes
 * itself.
 */
#include "board/effects/background/BackgroundCell.h"

#include "board/grid/BoardSettings.h"
#include "board/level/CurrentDifficulty.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/SortingOrders.h"

ENGINE_COMPONENT(BackgroundCell);
ENGINE_COMPONENT(CornerBackgroundCell);

namespace {

constexpr float CornerScale = 0.9f, CornerInset = 0.98f, CornerDepth = 0.1f;

}  // namespace

Color BackgroundCell::DarkeningColor() {
  // Worked out on the first call and then kept, so a later change of MaskTypeOnLinkAlpha does not
  // show.
  static const Color color = Color::Black.WithAlpha(BoardSettings::MaskTypeOnLinkAlpha);
  return color;
}

void BackgroundCell::OnStarted() {
  fadeOutSpriteRenderer->order = ConstantsManager::SortingOrders().backGroundFadeOnLinking;
}

void BackgroundCell::Initialize(Vec3 localPosition, const Engine::Sprite& backgroundSprite,
                                const BorderTypes& borderTypes, bool isTopCell) {
  const SortingOrders& orders = ConstantsManager::SortingOrders();
  background->sprite = backgroundSprite;
  DisableDarkBg();  // the previous level may have ended during a link
  GetTransform().SetLocalPosition(localPosition);
  // The strip above the highest tile of a column gets an order of its own, except on CI. A strip
  // that borders a gap further down uses the common order.
  topEdgeBorderSpriteRenderer->order =
      isTopCell && CurrentDifficulty() != LevelDifficulty::CI ? orders.boardBordersTop : orders.boardBordersExceptTop;
  topEdgeBorderSpriteRenderer->sprite = GetSpriteForBorderType(Direction::Top, borderTypes.Top);
  downEdgeBorderSpriteRenderer->sprite = GetSpriteForBorderType(Direction::Down, borderTypes.Down);
  rightEdgeBorderSpriteRenderer->sprite = GetSpriteForBorderType(Direction::Right, borderTypes.Right);
  leftEdgeBorderSpriteRenderer->sprite = GetSpriteForBorderType(Direction::Left, borderTypes.Left);
}

Engine::Sprite BackgroundCell::GetSpriteForBorderType(Direction direction, BorderType borderType) const {
  // Any direction other than Right, Left and Down ends up with the top strips, diagonals included.
  const auto& sprites = direction == Direction::Right  ? rightPartBorderSpriteTypeDictionary
                        : direction == Direction::Left ? leftPartBorderSpriteTypeDictionary
                        : direction == Direction::Down ? bottomPartBorderSpriteTypeDictionary
                                                       : topPartBorderSpriteTypeDictionary;
  const auto found = sprites.find(borderType);
  // A shape without an entry gives an empty sprite, so that side simply shows no border.
  return found == sprites.end() ? Engine::Sprite() : found->second;
}

void BackgroundCell::EnableDarkBg() {
  fadeOutSpriteRenderer->color = DarkeningColor();
  fadeOutSpriteRenderer->GetObject().SetActive(true);
}

void BackgroundCell::DisableDarkBg() { fadeOutSpriteRenderer->GetObject().SetActive(false); }

// An offset of (0.5, 0.5) places the piece 0.49 from the centre on both axes, with 0.1 added to z.
void CornerBackgroundCell::Initialize(Vec3 center, Vec3 offset, Color color) {
  GetTransform().SetLocalScale(CornerScale);
  GetTransform().SetLocalPosition(center + offset * CornerInset + Vec3(0, 0, CornerDepth));
  spriteRenderer->color = color;
  // Being active also marks the piece as taken when BackgroundManager looks for a free one.
  GetObject().SetActive(true);
}
