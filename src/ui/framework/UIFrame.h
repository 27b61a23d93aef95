#pragma once
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>

#include "engine/canvas/Canvas.h"
#include "ui/framework/APanelController.h"
#include "ui/framework/ScreenCatalog.h"
#include "ui/framework/ScreenShade.h"
#include "ui/framework/WindowStack.h"

class InfoDialog;

// Owns all screens. Its layers are, from the bottom: the main menu's pager, panels, windows, the shade, popups, and
// flying items. A screen's id is the name of its template.
class UIFrame : public Component {
 public:
  static constexpr int RenderLayer = 5;  // the layer that the UI camera draws

  Ref<Engine::Camera> camera;
  Ref<Engine::Canvas> mainCanvas;
  Ref<Object> mainMenuScrollLayer, pages, panelLayer, windowLayer, popupLayer, animContainer;
  Ref<ScreenShade> shade;
  Ref<InfoDialog> infoDialog;

  Event<int> PopupLayerActiveScreenCountChanged;

  Engine::Canvas& MainCanvas() const { return *mainCanvas; }

  // These create the screen on first use, and log an id that has no template.
  void OpenWindow(const std::string& screenId, const std::shared_ptr<WindowProperties>& properties = nullptr);
  void ShowPanel(const std::string& screenId, const std::shared_ptr<PanelProperties>& properties = nullptr);
  void ShowScreen(const std::string& screenId, const std::shared_ptr<ScreenProperties>& properties = nullptr);

  // These do nothing for a screen that was never created.
  void CloseWindow(const std::string& screenId, bool ignoreAlreadyHiddenError = false);
  void HidePanel(const std::string& screenId);
  void HideScreen(const std::string& screenId);
  void HideAll(bool animate = true);

  void ShowMainMenuScrollLayer() { mainMenuScrollLayer->SetActive(true); }
  void HideMainMenuScrollLayer() { mainMenuScrollLayer->SetActive(false); }
  void ShowPriorityParaLayerDarkenBg() { _windows.ShowShades(true); }
  void HidePriorityParaLayerDarkenBg() { _windows.ShowShades(false); }

  // While the frame is blocked, only canvases that override sorting take touches.
  void OnRequestScreenBlock() { SetBlocked(true); }
  void OnRequestScreenUnblock() { SetBlocked(false); }
  bool IsBlocked() const { return _isBlocked; }

  UIScreen* FindScreen(const std::string& screenId) const;
  UIScreen* RegisterScreen(const std::string& screenId);  // null without a template, which is logged once

  const ScreenCatalog& Catalog();  // read on first use

  void OnCreated() override;

 private:
  template <class T>
  T* Registered(const std::string& screenId);
  void OnTemplatesReloaded();
  void Place(UIPanel& panel);
  void Show(UIPanel& panel, const std::shared_ptr<PanelProperties>& properties);
  void Close(UIWindow& window, bool ignoreAlreadyHiddenError);
  void SetBlocked(bool blocked);

  std::map<std::string, Ref<UIScreen>> _screens;
  std::set<std::string> _missing, _outdated;
  std::optional<ScreenCatalog> _catalog;
  WindowStack _windows{*this};
  bool _isBlocked = false;
  BOOST_DESCRIBE_CLASS(UIFrame, (Component),
                       (camera, mainCanvas, mainMenuScrollLayer, pages, panelLayer, windowLayer, popupLayer,
                        animContainer, shade, infoDialog),
                       (), ())
};
