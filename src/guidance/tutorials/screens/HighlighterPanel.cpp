/*
 * Keeps chosen board cells bright on a darkened screen by laying hole markers over them. A toggle
 * signal shows the panel with its cells; setting the properties hides the markers of both pools,
 * then takes one for each cell and one more for each diagonal step between consecutive cells. The
 * markers are copies of two templates, made ahead or on demand and reused in the order they were
 * made. On late updates the character frame follows the seat of the text box that is shown.
 */
#include "guidance/tutorials/screens/HighlighterPanel.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/TutorialSignals.h"
#include "foundation/utils/Lists.h"
#include "guidance/tutorials/screens/TutorialBubble.h"
#include "player/GlobalSaveData.h"
#include "ui/framework/ScreenRoute.h"

ENGINE_COMPONENT(SingleHighlight);
ENGINE_COMPONENT(HighlighterPanel);
ENGINE_COMPONENT(TutorialPanel);

namespace {

constexpr float MarkerCellSize = 128;  // the marker templates are drawn for a cell of this size

const ScreenRoute HighlighterRoute = ScreenRoute::Handle<ToggleHighlighterSignal>(
    [](UIFrame& frame, bool isShown, const std::shared_ptr<HighlighterProps>& properties) {
      isShown ? frame.ShowPanel("HighlighterPanel", properties) : frame.HidePanel("HighlighterPanel");
    });

// A corner is straight when the cell beside it in the row or in the column is also in the list.
// With (2,3) and (3,3), cell (2,3) gets the two corners whose step has x = 1. A neighbour that
// touches only diagonally straightens nothing.
std::vector<Direction> StraightCornersOf(Vec2Int cell, const std::vector<Vec2Int>& all) {
  std::vector<Direction> corners;
  for (const Direction corner : {Direction::LeftTop, Direction::RightTop, Direction::LeftDown, Direction::RightDown}) {
    const Vec2Int step = BoardUtils::StepOf(corner);
    if (Game::Common::Contains(all, Vec2Int(cell.x + step.x, cell.y)) ||
        Game::Common::Contains(all, Vec2Int(cell.x, cell.y + step.y)))
      corners.push_back(corner);
  }
  return corners;
}

}  // namespace

void SingleHighlight::OpenBorders(const std::vector<Direction>& straightCorners) {
  using Game::Common::Contains;
  // All four are set either way, because a reused marker still carries the corners of its former
  // cell.
  topLeftGo->SetActive(Contains(straightCorners, Direction::LeftTop));
  topRightGo->SetActive(Contains(straightCorners, Direction::RightTop));
  bottomLeftGo->SetActive(Contains(straightCorners, Direction::LeftDown));
  bottomRightGo->SetActive(Contains(straightCorners, Direction::RightDown));
}

void HighlighterPanel::AddListeners() {
  // This is only the starting size of the pools; ShowMarker adds markers when they run out.
  const int count = GlobalSaveData::Level() > RemoteConfigs::ColumnBreakerUnlockLevel ? 1 : poolCount;
  for (int i = 0; i < count; ++i) {
    AddMarker(HighlighterType::Single);
    AddMarker(HighlighterType::Corner);
  }
  Signals::Get<DisableCharacterHighlighterSignal>().AddListener(
      this, [this] { SetCharacterContainerHighlightActive(false); });
}

void HighlighterPanel::OnPropertiesSet() {
  Outline(Properties().indices);
  SetCharacterContainerHighlightActive(true);
  if (IsEnabled()) StartFadeTween();  // otherwise the images start it when they appear
}

void HighlighterPanel::StartFadeTween() {
  bgImage->FadeIn();
  characterFrameFade->FadeIn();
}

// The character sits behind whichever text box is shown.
void HighlighterPanel::OnLate() {
  const TutorialBubble* bubble = TutorialBubble::Shown();
  const bool isSeated = bubble && bubble->characterSeat->IsActive();
  characterFrameFade->GetObject().SetActive(isSeated);
  if (isSeated) characterContainer->GetRect().FitOnto(bubble->characterSeat->GetRect());
}

Object& HighlighterPanel::AddMarker(HighlighterType type) {
  const Object& original = *(type == HighlighterType::Single ? singleHighlightTemplate : cornerHighlight);
  Object& marker = original.CopyWith(bg.Get(), [](Object& copy) { copy.SetActive(false); });
  PoolOf(type).Markers.emplace_back(marker);
  return marker;
}

Object& HighlighterPanel::ShowMarker(HighlighterType type, Vec3 uiPosition) {
  Pool& pool = PoolOf(type);
  // Used counts the markers handed out since Outline reset it. When it equals the pool's size,
  // AddMarker appends the new one at just that index, so the increment below stays right.
  Object& marker = pool.Used < pool.Markers.size() ? *pool.Markers[pool.Used] : AddMarker(type);
  ++pool.Used;
  marker.GetTransform().SetPosition(uiPosition);
  // A cell that measures 96 in the background's space gives a scale of 96 / 128 = 0.75.
  marker.GetTransform().SetLocalScale(GetCellSizeIn(bg->GetTransform()) / MarkerCellSize);
  marker.SetActive(true);
  return marker;
}

void HighlighterPanel::Outline(const std::vector<Vec2Int>& locations) {
  uiBlockerBorder->SetActive(true);
  // Without this reset, holes of a longer earlier outline would stay open.
  for (Pool* pool : {&_singleHighlightersPool, &_cornerHighlightersPool}) {
    for (const auto& marker : pool->Markers) marker->SetActive(false);
    pool->Used = 0;
  }
  for (std::size_t i = 0; i < locations.size(); ++i) {
    // The last cell is paired with itself, so its difference is 0 and it gets no corner marker.
    const Vec2Int cell = locations[i], next = locations[std::min(i + 1, locations.size() - 1)];
    const Vec3 position = GetUIPositionOfCell(cell);
    ShowMarker(HighlighterType::Single, position)
        .Get<SingleHighlight>()
        ->OpenBorders(StraightCornersOf(cell, locations));
    // Only neighbours in the list are compared, so the order of the cells matters: (1,1) followed
    // by (2,2) gets a marker halfway between them, but not if another cell stands between the two
    // in the list.
    if (std::abs(next.x - cell.x) == 1 && std::abs(next.y - cell.y) == 1)
      ShowMarker(HighlighterType::Corner, (position + GetUIPositionOfCell(next)) * 0.5f);
  }
}
