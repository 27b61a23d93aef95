/*
 * Gives panels a base that keeps the shown state, the game manager and the events around
 * overridable hooks. Canvas() is private, so a subclass that overrides a show or hide hook must
 * call the base version to switch the canvas.
 */
#pragma once
#include "app/game/GameManager.h"
#include "engine/canvas/Canvas.h"
#include "foundation/Names.h"

namespace UI::Panels {

// A panel that is shown by its canvas and stays active.
class UIPanel : public Component {
 public:
  bool IsShown = false;
  Ref<::GameManager> GameManager;
  Event<> OnPanelShown, OnPanelHidden;

  void Initialize(const Ref<::GameManager>& gameManager);
  void ShowPanel();
  void HidePanel();

 protected:
  virtual void OnInitialize() {}
  virtual void OnShowPanel() { Canvas().SetOn(true); }
  virtual void OnHidePanel() { Canvas().SetOn(false); }

 private:
  Engine::Canvas& Canvas();

  Ref<Engine::Canvas> _canvas;
  BOOST_DESCRIBE_CLASS(UIPanel, (Component), (), (), ())
};

}  // namespace UI::Panels
