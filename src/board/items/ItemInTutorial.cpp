/*
 * Lifts an item's renderers from the board into the UI overlay for a tutorial and later puts them
 * back. Moving up records each renderer's layer, sorting layer, position and scale in
 * _renderersInTutorial, and moving down writes those records back. The two moves must alternate: a
 * second lift without a return would record the lifted state as the original.
 */
#include "board/effects/camera/CameraManager.h"
#include "board/effects/skeletons/SpineController.h"
#include "board/items/Item.h"
#include "ui/framework/UIFrameHelper.h"

namespace {

constexpr int OverlayLayer = 5;

// The scale at which an object looks the same size in the UI as on the board.
float OverlayScale() {
  // A UI size of 10 over a board size of 5 gives 2; with either camera absent the scale stays
  // unchanged at 1.
  const Ref<Engine::Camera> screens = UIFrameHelper::UICamera, board = CameraManager::BoardCamera;
  return screens && board ? screens->size / board->size : 1;
}

using RendererState = Game::Common::RendererInformationForTutorial;

RendererState StateOf(Engine::Renderer& renderer) {
  const Transform& place = renderer.GetTransform();
  return {renderer, place.LocalScale(), renderer.sortingLayer, place.Position(), renderer.GetObject().Layer()};
}

// A renderer below another lifted one has already grown with it.
void Lift(const RendererState& before, const std::vector<RendererState>& all) {
  Object& object = before.Renderer->GetObject();
  Transform& place = object.GetTransform();
  object.SetLayer(OverlayLayer);
  before.Renderer->sortingLayer = Engine::SortingLayer::UI;
  const bool isNested = std::any_of(all.begin(), all.end(), [&](const RendererState& other) {
    return &other.Renderer->GetObject() != &object && object.IsBelow(other.Renderer->GetObject());
  });
  if (!isNested) place.SetLocalScale(before.OriginalScale * OverlayScale());
  const Vec3 lifted = UIFrameHelper::GetWorldToUIPosition(before.ItemRendererOriginalWorldPositionBeforeTutorial);
  place.SetPosition({lifted.x, lifted.y, place.Position().z});
}

void PutBack(const RendererState& before) {
  // The record was made from an existing renderer, so an empty reference here means that it has
  // gone since.
  if (!before.Renderer) return;
  Object& object = before.Renderer->GetObject();
  object.SetLayer(before.OriginalLayer);
  before.Renderer->sortingLayer = before.OriginalSortingLayer;
  object.GetTransform().SetPosition(before.ItemRendererOriginalWorldPositionBeforeTutorial);
  object.GetTransform().SetLocalScale(before.OriginalScale);
}

}  // namespace

void Item::MoveToUILayerForTutorial() {
  PreMoveToUILayerForTutorial();
  _isInTutorialArrangement = true;
  _renderersInTutorial.clear();
  // All states are recorded before the first lift, since lifting a parent moves its children and
  // Lift needs the full list to find nesting.
  for (Engine::Renderer* renderer : GetRenderersForTutorial())
    if (renderer) _renderersInTutorial.push_back(StateOf(*renderer));
  for (const auto& before : _renderersInTutorial) Lift(before, _renderersInTutorial);
}

void Item::MoveToDefaultLayerAfterTutorial() {
  _isInTutorialArrangement = false;
  for (const auto& before : _renderersInTutorial) PutBack(before);
  AfterMoveToUILayerForTutorial();
}

std::vector<Engine::Renderer*> Item::GetRenderersForTutorial() const {
  if (SpineController) return {SpineController->GetSkeletonMeshRenderer()};
  return {visualSpriteRenderer.Get()};
}
