#pragma once
#include <memory>
#include <string>

#include "engine/base/OrderedMap.h"
#include "foundation/enums/BoardState.h"
#include "foundation/enums/GameState.h"
#include "foundation/managers/ManagerBase.h"
#include "foundation/signals/Signals.h"
#include "ui/framework/UISettings.h"

class IIndependentUI;
class IIndependentUIProperties;

// Creates the UI frame, subscribes the screen routes (ScreenRoute) and switches screens with the game and board state.
class UIManager : public ManagerBase<UIManager> {
 public:
  UISettings defaultUISettings;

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

  void OnGameStateChanged(GameState newState);
  void OnBoardStateChanged(BoardState newState);
  void OnOutOfMoves();
  void OpenOutOfMoveFlag();
  void ShowIndependentUI(const std::string& name, const std::shared_ptr<IIndependentUIProperties>& properties);
  void HideIndependentUI(const std::string& name);

  Ref<UIFrame> _uiFrame;
  float _outOfMovePopupDelay = 0;
  bool _isLoadingVisible = false;
  Engine::OrderedMap<std::string, Ref<IIndependentUI>> _independentUIs;

  BOOST_DESCRIBE_CLASS(UIManager, (Component), (defaultUISettings), (), ())
};
