#pragma once
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "foundation/enums/BoardState.h"
#include "foundation/enums/GameState.h"
#include "foundation/managers/ManagerBase.h"
#include "foundation/signals/Signals.h"
#include "ui/framework/UISettings.h"

class IIndependentUI;
class IIndependentUIProperties;
class PanelProperties;
class WindowProperties;

// Turns signals into screens. Whoever wants one to open asks by its signal, and nobody else holds the frame for that.
class UIManager : public ManagerBase<UIManager> {
 public:
  UISettings defaultUISettings;
  std::vector<Ref<Object>> independentUITemplates;

  // Whoever opened the loading popup keeps it open; what others ask for meanwhile is forgotten.
  void OnRequestLoadingPopup(const std::string& requester);
  void OnRequestCloseLoadingPopup(const std::string& requester);
  void OnLoadingPopupTimedOut();

  // Time that the board still needs before it may say that no moves are left: the longest wish counts, 0 takes it back.
  void SetOutOfMovePanelDelay(float delay);

  void OnCreated() override;
  void OnFrame() override;

 protected:
  void Initialize() override;
  void ResetStaticVariables() override {}

 private:
  void OnFrameCreated();
  void ListenToGame();
  void ListenToLevelStart();
  void ListenToScreenRequests();
  void ListenToEventRequests();

  // A screen that is not there yet is stood in for by one plain popup, so that every button answers.
  bool HasScreen(const std::string& screenId) const { return _screens.contains(screenId); }
  void OpenWindow(const std::string& screenId, const std::shared_ptr<WindowProperties>& properties = nullptr);
  void ShowScreen(const std::string& screenId);
  // Panels belong to something else that is on the screen, so a missing one is left out.
  void ShowPanel(const std::string& screenId, const std::shared_ptr<PanelProperties>& properties = nullptr);

  template <class Signal>
  void Opens(const char* screenId) {
    OpenOn(Signals::Get<Signal>(), screenId);
  }
  template <class Signal>
  void Shows(const char* screenId) {
    Signals::Get<Signal>().AddListener(this, [this, screenId] { ShowScreen(screenId); });
  }
  template <class... Payload>
  void OpenOn(ASignal<Payload...>& signal, const char* screenId);
  template <class Properties>
  void OpenOn(ASignal<std::shared_ptr<Properties>>& signal, const char* screenId);

  void OnGameStateChanged(GameState newState);
  void OnBoardStateChanged(BoardState newState);
  void OnOutOfMoves();
  void OpenOutOfMoveFlag();
  void Play(bool isRetry);
  void ShowLevelStart();
  void ShowNoMoreLives(bool isRefillToStartGameplay);
  void ShowIndependentUI(const std::string& name, const std::shared_ptr<IIndependentUIProperties>& properties);
  void HideIndependentUI(const std::string& name);

  Ref<UIFrame> _uiFrame;
  std::set<std::string> _screens;  // that have a template
  float _outOfMovePopupDelay = 0;
  bool _isLoadingVisible = false;
  Engine::OrderedMap<std::string, Ref<IIndependentUI>> _independentUIs;

  BOOST_DESCRIBE_CLASS(UIManager, (Component), (defaultUISettings, independentUITemplates), (), ())
};
