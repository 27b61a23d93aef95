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

  // Only the requester that opened the loading popup can close it; requests in the meantime are ignored.
  void OnRequestLoadingPopup(const std::string& requester);
  void OnRequestCloseLoadingPopup(const std::string& requester);
  void OnLoadingPopupTimedOut();

  // Delays the out-of-moves banner for a board animation. The longest delay applies; 0 resets it.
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
