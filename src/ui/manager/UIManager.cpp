/*
 * Creates the UI frame and turns signals, game states and board states into screens that open,
 * close or hide. OnFrameCreated fills the table of independent UIs, and ListenToGame connects the
 * signals to the handlers, which use the frame and that table. Running out of moves goes through
 * several steps: a wait, then a flag, then the panel that the flag opens when it closes. The
 * loading popup is tracked by a flag here together with the requester list of LoadingPopup, and
 * the two must change together.
 */
#include "ui/manager/UIManager.h"

#include <algorithm>

#include "app/game/GameManager.h"
#include "board/level/LevelManager.h"
#include "board/play/ApsStatus.h"
#include "board/play/BoardManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/assets/Templates.h"
#include "engine/device/ShareSheet.h"
#include "engine/input/Touches.h"
#include "engine/text/Terms.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "foundation/utils/Lists.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/services/HelpDeskManager.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/level/hud/MissionPanel.h"
#include "ui/level/out_of_moves/OutOfMoveFlag.h"
#include "ui/level/out_of_moves/OutOfMovePanel.h"
#include "ui/popups/AIndependentUIPanel.h"
#include "ui/popups/LoadingPopup.h"

ENGINE_COMPONENT(UIManager);

using UI::Panels::Board::OutOfMovePanel;

namespace {
constexpr float ShortestOutOfMovesDelay = 0.15f;
}  // namespace

void UIManager::Initialize() {
  // OnFrameCreated reads `_uiFrame`, so it may run only once this assignment is done.
  _uiFrame = defaultUISettings.CreateUIInstance(true, Action<>(this, &UIManager::OnFrameCreated));
  _uiFrame->PopupLayerActiveScreenCountChanged.Add(
      this, [](int count) { Signals::Get<ActivePopupCountChanged>().Dispatch(count); });
}

void UIManager::OnCreated() {
  ManagerBase::OnCreated();
  // Whatever is not the instance leaves before it subscribes, or each signal would be handled
  // twice.
  if (!IsInstance()) return;
  ListenToGame();
  ScreenRoute::SubscribeAll(*_uiFrame);
}

// Copies the template of each screen that the catalog lists as Independent and keeps its
// IIndependentUI by name. The table has to be filled before initialization is reported and
// UIFrameCreated goes out, since a listener may ask for one of these screens at once.
void UIManager::OnFrameCreated() {
  _uiFrame->GetObject().SetParent(&GetObject());  // it was created in the loading scene and must outlive it
  const ScreenCatalog& catalog = _uiFrame->Catalog();
  for (const std::string& name : catalog.Ids(ScreenCreation::Independent)) {
    // An id that is listed as Independent needs both a path and a template, as both results are
    // dereferenced.
    const Ref<Object> independent = Engine::Templates::Find(*catalog.FindPath(name));
    Object& made = independent->CopyWith(&_uiFrame->MainCanvas().GetObject(), [](Object& copy) {
      copy.SetLayer(UIFrame::RenderLayer, true);
      // Copying is no request to show, so the copies start inactive and wait for
      // ShowIndependentUI.
      copy.SetActive(false);
    });
    _independentUIs[name] = made.Get<IIndependentUI>();
  }
  SetInitializationCompleted();
  Signals::Get<UIFrameCreated>().Dispatch();
}

void UIManager::ListenToGame() {
  Signals::Get<LoadingFinished>().AddListener(this, [] {
    // Loading can finish without a GameManager, and then there is nothing to initialize.
    if (GameManager::Instance()) GameManager::Instance()->InitializeAfterLoading();
  });
  Signals::Get<GameStateChanged>().AddListener(this, [this](GameState, GameState now) { OnGameStateChanged(now); });
  Signals::Get<BoardStateChanged>().AddListener(this, [this](BoardState, BoardState now) { OnBoardStateChanged(now); });
  Signals::Get<::SetOutOfMovePanelDelay>().AddListener(this, &UIManager::SetOutOfMovePanelDelay);
  Signals::Get<OutOfMovePanel::OutOfMovePanelClosed>().AddListener(
      this, [] { Signals::Get<UI::Panels::Board::LoseProgressQuitSignal>().Dispatch(); });
  Signals::Get<RequestLoadingPopup>().AddListener(this, &UIManager::OnRequestLoadingPopup);
  Signals::Get<RequestCloseLoadingPopup>().AddListener(this, &UIManager::OnRequestCloseLoadingPopup);
  Signals::Get<LoadingPopupTimedOut>().AddListener(this, &UIManager::OnLoadingPopupTimedOut);
  Signals::Get<ShowDarkenBgSignal>().AddListener(this, [this] { _uiFrame->ShowPriorityParaLayerDarkenBg(); });
  Signals::Get<HideDarkenBgSignal>().AddListener(this, [this] { _uiFrame->HidePriorityParaLayerDarkenBg(); });
  Signals::Get<UIManagerRequestOpenScreen>().AddListener(this,
                                                         [this](const std::string& id) { _uiFrame->ShowScreen(id); });
  // The frame itself is the listener here, so `_uiFrame` must be set before ListenToGame runs.
  Signals::Get<RequestShowPopup>().AddListener(_uiFrame.Get(), &UIFrame::OpenWindow);
  Signals::Get<RequestHideStoreAndOutOfMovePanels>().AddListener(this, [this] {
    _uiFrame->CloseWindow("OutOfMovePanel");
    _uiFrame->CloseWindow("StorePopup");
  });
  Signals::Get<SuperPowerExitSignal>().AddListener(
      this, [] { BoardManager::Instance()->SuperPowers.SuperPowerDeSelected(); });
  Signals::Get<RequestShowFeedbackPopup>().AddListener(this, [] {
    MarketingSDK::HelpDesk().AddBackendEventsLog();
    MarketingSDK::HelpDesk().ShowFAQs();
  });
  Signals::Get<RequestIndependentUIShow>().AddListener(this, &UIManager::ShowIndependentUI);
  Signals::Get<RequestIndependentUIHide>().AddListener(this, &UIManager::HideIndependentUI);
  Signals::Get<RequestDialogPanel>().AddListener(this, &UIFrameHelper::ShowInfoDialog);
  // This opens nothing on a desktop, so its button would seem dead without a message.
  Engine::ShareSheet::Current().Shown.Add(this, [](const std::string&) {
    UIFrameHelper::ShowInfoDialog(Engine::Terms::Current().Text("Options/InviteCopied"));
  });
}

// The name must be one that OnFrameCreated put into the table. Another name is logged and nothing
// else happens.
void UIManager::ShowIndependentUI(const std::string& name,
                                  const std::shared_ptr<IIndependentUIProperties>& properties) {
  const auto found = _independentUIs.find(name);
  if (found == _independentUIs.end()) return Log::Error("Invalid independent ui show request. UI name: {}", name);
  found->second->Show(properties);
}

void UIManager::HideIndependentUI(const std::string& name) {
  const auto found = _independentUIs.find(name);
  if (found == _independentUIs.end()) return Log::Error("Invalid independent ui hide request. UI name: {}", name);
  found->second->Hide();
}

// Menu and Gameplay first hide everything and then request their own screens, so that nothing of
// the state before stays behind. FinishFail opens its window over what is there. FinishSuccess
// does nothing here because the success window follows BoardState::GameSuccess.
void UIManager::OnGameStateChanged(GameState newState) {
  switch (newState) {
    case GameState::Menu:
      _uiFrame->HideAll(true);
      _uiFrame->ShowMainMenuScrollLayer();
      for (const char* screen :
           {"StorePanel", "LeaderBoardsPanel", "MenuPanel", "TeamPanel", "MainMenuMetaPanel", "NavigationPanel"})
        _uiFrame->ShowPanel(screen);
      // Sent last, so that listeners find the menu panels already requested.
      Signals::Get<OnMenuShown>().Dispatch();
      break;
    case GameState::Gameplay:
      _uiFrame->HideAll(true);
      _uiFrame->HideMainMenuScrollLayer();
      _uiFrame->OpenWindow("BoardGameplayWindow_Meta");
      _uiFrame->ShowPanel("SuperPowerPanel");
      break;
    case GameState::FinishFail: _uiFrame->OpenWindow("GameFailPanel"); break;
    case GameState::None:
    case GameState::Loading:
    case GameState::FinishSuccess: break;
  }
}

void UIManager::OnBoardStateChanged(BoardState newState) {
  const auto hideBreakers = [this] {
    for (const char* panel : {"TileBreakerPanel", "RowBreakerPanel", "ColumnBreakerPanel"}) _uiFrame->HidePanel(panel);
  };
  // Hidden on every change, whatever the new state, and shown again below only for
  // MissionCompleted. No other case has to remember to remove it.
  _uiFrame->HidePanel("MissionCompletedPanel");
  switch (newState) {
    case BoardState::UserControl:
    case BoardState::Shifting: hideBreakers(); break;
    case BoardState::MissionCompleted:
      hideBreakers();
      _uiFrame->CloseWindow("PurchasePopup", true);
      _uiFrame->ShowPanel("MissionCompletedPanel");
      break;
    case BoardState::MissionCompletedPieceConversion: Signals::Get<RequestRewardPanelSignal>().Dispatch(); break;
    case BoardState::GameSuccess:
      _uiFrame->HidePanel("TapToSkipPanel");
      _uiFrame->OpenWindow("GameSuccessPanel");
      break;
    case BoardState::OutOfMove: OnOutOfMoves(); break;
    default: break;
  }
}

// While ApsStatus::isActive is set, the panel opens at once, without the flag or a wait. Otherwise
// the flag opens after the delay, and the panel follows when the flag closes.
void UIManager::OnOutOfMoves() {
  if (ApsStatus::isActive) return _uiFrame->OpenWindow("OutOfMovePanel");
  // The rest of the board delay and the mission animation are added up, and the latter counts as
  // at least 0.15. With 1 left on the board delay, a mission amount of 0 gives 1.15 and one of 0.5
  // gives 1.5.
  const float delay =
      _outOfMovePopupDelay + std::max(MissionPanel::CurrentMissionAnimDelayAmount, ShortestOutOfMovesDelay);
  Game::Common::Utils::DelayedCall(delay, Action<>(this, &UIManager::OpenOutOfMoveFlag), LevelManager::LevelUniqueId,
                                   false);
}

void UIManager::OpenOutOfMoveFlag() {
  const auto properties = std::make_shared<OutOfMoveFlagControllerProperties>();
  // Set before the window opens, because closing the flag is what leads on to the panel. The delay
  // is cleared there so that what is left of it does not lengthen the next wait.
  properties->OnClose = Action<>(this, [this] {
    _outOfMovePopupDelay = 0;
    _uiFrame->OpenWindow("OutOfMovePanel");
  });
  _uiFrame->OpenWindow("OutOfMoveFlag", properties);
}

void UIManager::SetOutOfMovePanelDelay(float delay) {
  constexpr float Reset = 0.001f;
  // Compares with the time that is still left, not with the value first set, because OnFrame
  // counts it down. With 0.8 left, 0.5 is ignored, 1.2 replaces it and 0 clears it.
  if (delay < Reset || delay > _outOfMovePopupDelay) _outOfMovePopupDelay = delay;
}

void UIManager::OnFrame() {
  // The wait therefore runs from the signal that set it, not from the moment when the moves run
  // out: a delay of 2 that was set 1.5 seconds earlier adds only 0.5. The lower limit keeps it
  // from going negative and shortening the sum in OnOutOfMoves.
  _outOfMovePopupDelay = std::max(_outOfMovePopupDelay - Time::Delta(), 0.0f);
  // Back asks to quit only in the menu, and only while the player can give input, so a blocked
  // screen does not get the popup.
  if (Engine::Touches::Current().WasPressed(Engine::Key::Back) && GameStatus::CurrentGameState == GameState::Menu &&
      UIFrameHelper::CanUserGiveInput())
    _uiFrame->ShowScreen("GameQuitPopup");
}

void UIManager::OnRequestLoadingPopup(const std::string& requester) {
  if (_isLoadingVisible) return;
  // The flag is false at this point, so a name that is still listed means that the list and the
  // flag disagree. That is logged, and the popup stays closed.
  if (Game::Common::Contains(LoadingPopup::LoadingRequesters, requester))
    return Log::Error("LoadingPopup already requested by {}", requester);
  LoadingPopup::LoadingRequesters.push_back(requester);
  _uiFrame->OpenWindow("LoadingPopup");
  _isLoadingVisible = true;
}

// A request while no popup is visible is dropped silently, and one from an unlisted requester is
// logged and leaves the popup open. The popup closes only when the list has become empty.
void UIManager::OnRequestCloseLoadingPopup(const std::string& requester) {
  if (!_isLoadingVisible) return;
  if (!Game::Common::Contains(LoadingPopup::LoadingRequesters, requester))
    return Log::Warning("LoadingPopup was not requested by {}", requester);
  std::erase(LoadingPopup::LoadingRequesters, requester);
  if (!LoadingPopup::LoadingRequesters.empty()) return;
  _uiFrame->CloseWindow("LoadingPopup");
  _isLoadingVisible = false;
}

// Clears the flag and the list even when the popup was not visible, so that a leftover name cannot
// refuse the next request. A late close request from the old requester then returns at its first
// check.
void UIManager::OnLoadingPopupTimedOut() {
  if (!std::exchange(_isLoadingVisible, false)) Log::Error("Loading popup was not visible");
  LoadingPopup::LoadingRequesters.clear();
}
