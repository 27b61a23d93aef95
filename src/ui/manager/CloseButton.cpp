#include "board/play/BoardManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/device/Application.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "guidance/tutorials/TutorialManager.h"

namespace {

// Asks the question of the back key when the player closes the window during a level, because that costs a life.
class CloseButton : public Component {
 public:
  void OnCreated() override {
    Engine::Application::Current().Closing.Add(this, &CloseButton::OnClosing);
    const auto stay = [this] { _question = None; };
    Signals::Get<UI::Popups::QuitDeclineSignal>().AddListener(this, stay);
    Signals::Get<QuittingBonusLevel>().AddListener(this, stay);  // its reward comes first
    Signals::Get<UI::Popups::QuitConfirmSignal>().AddListener(this, [this] {
      if (_question == Asked) Engine::Application::Current().Quit();
    });
  }

  void OnFrame() override {
    if (_question != Waiting) return;
    if (!IsLevelRunning()) return Engine::Application::Current().Quit();
    BoardManager& board = *BoardManager::Instance();
    if (board.BoardState != BoardState::UserControl && board.BoardState != BoardState::Options) return;
    _question = Asked;
    board.ChangeBoardState(BoardState::Options);
    Signals::Get<UI::Panels::Board::BoardOptionsExitSignal>().Dispatch();
  }

 private:
  static bool IsLevelRunning() {
    return GameStatus::CurrentGameState == GameState::Gameplay && BoardManager::Instance() &&
           BoardManager::Instance()->BoardState != BoardState::OutOfMove && !TutorialManager::IsRunning();
  }

  // A second click on the close button insists.
  void OnClosing(bool& mayQuit) {
    if (_question != None || !IsLevelRunning()) return;
    mayQuit = false;
    _question = Waiting;  // until the pieces rest, or a level that is being won has been counted
  }

  enum { None, Waiting, Asked } _question = None;
  BOOST_DESCRIBE_CLASS(CloseButton, (Component), (), (), ())
};
ENGINE_COMPONENT(CloseButton);

}  // namespace
