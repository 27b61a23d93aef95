/*
 * Keeps static references to the current frame and its cameras and answers questions through them.
 * UIFrame registers itself with Use when it is created, and until then the functions fall back to
 * the screen size, the unchanged position or null. Conversions between board and UI go through
 * screen coordinates, which both cameras share.
 */
#include "ui/framework/UIFrameHelper.h"

#include "engine/draw/Screen.h"
#include "ui/framework/InfoDialog.h"
#include "ui/framework/UIFrame.h"

namespace {

// The frame is not active yet while a reloaded scene creates its screens, so a search of the scene would miss these.
Object* Tagged(Ref<Object>& kept, std::string_view tag) {
  // The object found is kept, so the children are searched only while the reference is empty. A
  // failed search is repeated at the next call.
  if (kept || !UIFrameHelper::UIFrame) return kept.Get();
  const Object& canvas = UIFrameHelper::UIFrame->MainCanvas().GetObject();
  for (int i = 0; i < canvas.ChildCount(); ++i)
    if (canvas.Child(i).Tag() == tag) kept = canvas.Child(i);
  return kept.Get();
}

}  // namespace

void UIFrameHelper::Use(::UIFrame& frame) {
  UIFrame = frame;
  UICamera = frame.camera;
}

bool UIFrameHelper::CanUserGiveInput() { return !UIFrame || !UIFrame->IsBlocked(); }

void UIFrameHelper::ShowInfoDialog(const std::string& text) {
  // Without a frame the text is dropped.
  if (UIFrame) UIFrame->infoDialog->ShowInfoMessage(text);
}

float UIFrameHelper::GetUIFrameCanvasWidth() {
  return UIFrame ? UIFrame->MainCanvas().Width() : Engine::Screen::Current().Size().x;
}
float UIFrameHelper::GetUIFrameCanvasHeight() {
  return UIFrame ? UIFrame->MainCanvas().Height() : Engine::Screen::Current().Size().y;
}

Vec3 UIFrameHelper::GetWorldToUIPosition(Vec3 worldPosition) {
  const Ref<Engine::Camera> board = BoardCamera;
  // Both are needed: the board's camera to find the screen point, the frame for the distance of
  // its canvas.
  if (!board || !UIFrame) return worldPosition;
  // The point goes from the board to the screen and from there onto the plane of the main canvas,
  // as the UI camera sees it.
  return UICamera->ScreenToWorld(board->WorldToScreen(worldPosition), UIFrame->MainCanvas().distance);
}
Vec3 UIFrameHelper::GetUIToWorldPosition(Vec2 screenPosition) {
  const Ref<Engine::Camera> board = BoardCamera;
  return board ? board->ScreenToWorld(screenPosition) : Vec3(screenPosition);
}
Vec3 UIFrameHelper::GetUICameraToWorldPosition(Vec2 screenPosition) {
  // Uses a fixed distance of 10, where GetWorldToUIPosition takes the canvas distance. The two
  // agree only if the canvas is that far away.
  return UICamera ? UICamera->ScreenToWorld(screenPosition, 10) : Vec3(screenPosition);
}
Vec2 UIFrameHelper::GetWorldToScreenPointUICamera(Vec3 position) {
  return UICamera ? UICamera->WorldToScreen(position) : Vec2(position);
}

Object* UIFrameHelper::GetUIFrameAnimContainer() { return UIFrame ? UIFrame->animContainer.Get() : nullptr; }
Object* UIFrameHelper::GetUIFrameGoldAnimContainer() { return Tagged(_goldAnimContainer, "GoldAnimContainer"); }
Object* UIFrameHelper::GetUIFrameTeamInfoPanelContainer() {
  return Tagged(_teamInfoPanelContainer, "TeamInfoPanelContainer");
}
Object* UIFrameHelper::GetMainMenuScrollLayerObject() { return UIFrame ? UIFrame->mainMenuScrollLayer.Get() : nullptr; }
