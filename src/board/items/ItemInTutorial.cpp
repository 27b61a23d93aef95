#include "board/effects/camera/CameraManager.h"
#include "board/effects/skeletons/SpineController.h"
#include "board/items/Item.h"
#include "engine/draw/SpriteRenderer.h"
#include "ui/framework/UIFrameHelper.h"

namespace {

constexpr int OverlayLayer = 5;

// The scale at which an object looks the same size in the UI as on the board.
float OverlayScale() {
  const Ref<Engine::Camera> screens = UIFrameHelper::UICamera, board = CameraManager::BoardCamera;
  return screens && board ? screens->size / board->size : 1;
}

Game::Common::RendererInformationForTutorial Lift(Engine::Renderer& renderer) {
  Object& object = renderer.GetObject();
  Transform& place = object.GetTransform();
  const Game::Common::RendererInformationForTutorial before{renderer, place.LocalScale(), renderer.sortingLayer,
                                                            place.Position(), object.Layer()};
  object.SetLayer(OverlayLayer);
  renderer.sortingLayer = Engine::SortingLayer::UI;
  place.SetLocalScale(place.LocalScale() * OverlayScale());
  const Vec3 lifted = UIFrameHelper::GetWorldToUIPosition(before.ItemRendererOriginalWorldPositionBeforeTutorial);
  place.SetPosition({lifted.x, lifted.y, place.Position().z});
  return before;
}

void PutBack(const Game::Common::RendererInformationForTutorial& before) {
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
  for (Engine::Renderer* renderer : GetRenderersForTutorial())
    if (renderer) _renderersInTutorial.push_back(Lift(*renderer));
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
