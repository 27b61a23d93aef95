#pragma once
#include <string>

#include "analytics/ClickButtonNames.h"
#include "engine/canvas/Canvas.h"
#include "ui/framework/APanelController.h"

// Base of the pages of the main menu. A page is drawn only while the player can see it.
// Its template is built on "menu/Page" and sets `canvas` to "@" and its `menuIndex`.
class AMainMenuPanelController : public APanelController<> {
 public:
  Ref<Engine::Canvas> canvas;
  int menuIndex = 0;
  Ref<Object> normalTopGo, endlessTopGo;  // the usual header and the league's; the home page has none
  static constexpr Engine::Note Notes[] = {{"normalTopGo", Engine::MayBeUnbound},
                                           {"endlessTopGo", Engine::MayBeUnbound}};

  int MenuIndex() const { return menuIndex; }
  int PageIndex() const override { return menuIndex; }
  bool IsCanvasEnabled() const { return canvas->IsOn(); }
  bool IsCurrentlySelectedMenuIndex() const { return menuIndex == _activeMainMenuIndex; }
  bool IsDragging() const { return _isDragging; }  // from the start of a drag to the end of its snap

  void OnCreated() override;

 protected:
  // Overrides of these three call the base.
  void AddListeners() override;
  virtual void OnLoadingCompleted();  // of the remote config; also runs for a page that is created after it
  virtual void ChangeCanvasEnabledState(bool newState);

  virtual void OnChangeCanvasStateChanged(bool /*newState*/) {}
  virtual void OnMainMenuSelectedIndexChanged(bool /*withNavigationButton*/) {}

  // Sends the click event of the navigation bar if this page is the selected one. A swipe adds "_scroll" to the name.
  void SendSelectionEvent(const std::string& buttonName, bool withNavigationButton) const;

 private:
  void OnDragBegin();
  void OnDragEnded();
  void OnSelectedIndexChanged(int index, bool withNavigationButton);
  void ArrangeTop(bool isInLeague);

  int _activeMainMenuIndex = -1, _previousActiveMainMenuIndex = -1;
  bool _isDragging = false;

  BOOST_DESCRIBE_CLASS(AMainMenuPanelController, (APanelController<>), (canvas, menuIndex, normalTopGo, endlessTopGo),
                       (), ())
};
