/*
 * Shows and hides a panel in a fixed order: first the flag, then the virtual hook, then the event,
 * so listeners find IsShown and the canvas already changed.
 */
#include "ui/popups/UIPanel.h"

#include "engine/assets/RegisterComponent.h"

namespace UI::Panels {

ENGINE_COMPONENT(UIPanel);

void UIPanel::Initialize(const Ref<::GameManager>& gameManager) {
  GameManager = gameManager;
  OnInitialize();
}

void UIPanel::ShowPanel() {
  IsShown = true;
  OnShowPanel();
  OnPanelShown.Raise();
}

void UIPanel::HidePanel() {
  IsShown = false;
  OnHidePanel();
  OnPanelHidden.Raise();
}

Engine::Canvas& UIPanel::Canvas() {
  if (!_canvas) _canvas = GetObject().Get<Engine::Canvas>();
  return *_canvas;
}

}  // namespace UI::Panels
