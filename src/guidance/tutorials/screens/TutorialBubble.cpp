/*
 * Places a tutorial's text box on the screen and works out the rectangles that it should keep
 * clear. Cells and objects become areas in the space of the box's parent, which may be widened for
 * a pointing hand. PlaceNear then slides the box along a vertical line and takes the position with
 * the best rating. The box enabled last is the one that others find as shown.
 */
#include "guidance/tutorials/screens/TutorialBubble.h"

#include <limits>

#include "board/grid/BoardGeometry.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/text/Terms.h"
#include "engine/tween/Tweens.h"
#include "ui/framework/UIFrameHelper.h"

ENGINE_COMPONENT(TutorialBubble);

namespace {

constexpr float BubbleMargin = 8, SearchStep = 8;
constexpr float HandReach = 190;  // from the fingertip, down and to the right
constexpr float BubblePopScale = 0.85f, BubblePopDuration = 0.25f;

// Negative extents are cut to zero before the product. Otherwise two rectangles apart by 3 and 4
// would seem to overlap by 12.
float OverlapOf(const Rect& a, const Rect& b) {
  const float width = std::min(a.Max().x, b.Max().x) - std::max(a.x, b.x);
  const float height = std::min(a.Max().y, b.Max().y) - std::max(a.y, b.y);
  return std::max(width, 0.0f) * std::max(height, 0.0f);
}

}  // namespace

Vec3 GetUIPositionOfCell(Vec2Int location) {
  return UIFrameHelper::GetWorldToUIPosition(BoardUtils::GetWorldPositionFromLocation(location));
}

float GetCellSizeIn(const Transform& space) {
  return space.PointToLocal(GetUIPositionOfCell({1, 0})).x - space.PointToLocal(GetUIPositionOfCell({0, 0})).x;
}

void TutorialBubble::OnEnabled() {
  _shown = this;
  Engine::Tweens::Scale(GetObject(), 1, BubblePopDuration)
      .From(Vec3(BubblePopScale, BubblePopScale, BubblePopScale))
      .SetEase(Engine::Ease::OutBack);
}

void TutorialBubble::OnDisabled() {
  Engine::Tweens::Kill(&GetObject(), true);
  // Another box may have been enabled before this one goes, and its entry must then stay.
  if (_shown == this) _shown = nullptr;
}

void TutorialBubble::SetText(const std::string& translationKey, const std::string& fallback) {
  const Engine::Terms& terms = Engine::Terms::Current();
  label->text = terms.Has(translationKey) ? terms.Text(translationKey) : fallback;
}

void TutorialBubble::PlaceAt(Vec2 position) {
  characterSeat->SetActive(hasCharacter);
  GetRect().SetAnchoredPosition(position);
}

void TutorialBubble::PlaceNear(Vec2 position, const std::vector<Rect>& areas) {
  const Vec2 half = GetRect().Size() / 2 + Vec2(BubbleMargin, BubbleMargin);
  const Vec2 screen(UIFrameHelper::GetUIFrameCanvasWidth() / 2, UIFrameHelper::GetUIFrameCanvasHeight() / 2);
  // The x is settled here and the search varies only y. With half a screen of 540 and half a box
  // of 300, margin included, x stays within -240 and 240.
  const float x = std::max(std::min(position.x, screen.x - half.x), half.x - screen.x);
  const Engine::RectTransform& seat = characterSeat->GetRect();
  const float characterHeight = seat.AnchoredY() + seat.Height();

  // Covering as little as possible comes first, then room for the character, then the shortest way.
  std::tuple<float, bool, float> best{std::numeric_limits<float>::max(), true, 0};
  // If no height fits the screen, the box ends at y = 0 with its seat inactive.
  float bestY = 0;
  // Ratings compare from left to right: covering nothing without the character beats covering a
  // little with it, but at equal cover the character wins even if the box has to move further.
  for (const bool hidesCharacter : {!hasCharacter, true}) {
    const float top = half.y + (hidesCharacter ? 0 : characterHeight);
    const auto consider = [&](float y) {
      if (y - half.y < -screen.y || y + top > screen.y) return;
      float covered = 0;
      for (const Rect& area : areas) covered += OverlapOf({x - half.x, y - half.y, 2 * half.x, half.y + top}, area);
      const std::tuple rating{covered, hidesCharacter, std::abs(y - position.y)};
      if (rating < best) best = rating, bestY = y;
    };
    // The exact wish is tried first, because the grid of steps below may miss it.
    consider(position.y);
    for (float y = half.y - screen.y; y < screen.y; y += SearchStep) consider(y);
  }
  characterSeat->SetActive(!std::get<bool>(best));
  GetRect().SetAnchoredPosition({x, bestY});
}

Rect TutorialBubble::AreaOf(const Object& object) const {
  const Transform& space = *GetTransform().Parent();
  const Rect bounds = object.GetRect().WorldBounds();
  const Vec2 min = space.PointToLocal(Vec3(bounds.Min())), max = space.PointToLocal(Vec3(bounds.Max()));
  return {min.x, min.y, max.x - min.x, max.y - min.y};
}

std::vector<Rect> TutorialBubble::AreasOfCells(const std::vector<Vec2Int>& locations) const {
  const Transform& space = *GetTransform().Parent();
  const float size = GetCellSizeIn(space);
  std::vector<Rect> areas;
  for (const Vec2Int location : locations) {
    const Vec3 middle = space.PointToLocal(GetUIPositionOfCell(location));
    areas.push_back({middle.x - size / 2, middle.y - size / 2, size, size});
  }
  return areas;
}

Rect TutorialBubble::WithHand(Rect area) {
  // An area of 100 by 100 at (0, 0) has its middle at (50, 50), so the bottom goes to -140 and the
  // right to 240, which gives 240 by 240.
  const float bottom = std::min(area.y, area.Center().y - HandReach);
  const float right = std::max(area.Max().x, area.Center().x + HandReach);
  return {area.x, bottom, right - area.x, area.Max().y - bottom};
}
