/*
 * Shows the number of moves left and gives it a warning look when few remain. UpdateView chooses
 * between the normal and the warning look on each call, and SetPulse drives the optional Pulse
 * found on the label's object. GetMoveCountPos depends on a static label that is set only once the
 * window's top part has finished its animation.
 */
#include "ui/level/hud/MovePanel.h"

#include "board/level/CurrentDifficulty.h"
#include "board/play/BoardManager.h"
#include "board/play/LastMovesWarning.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "ui/widgets/motion/Pulse.h"

ENGINE_COMPONENT(MovePanel);

void MovePanel::OnCreated() {
  // Taken before UpdateView can change the colour, since this is what the normal look goes back
  // to.
  _originalColor = remainingMoveCountText->color;
  _moveCountTweenVisualManager = remainingMoveCountText->GetObject().Get<Pulse>();
  Signals::Get<BoardGamePlayWindowTopPartAnimFinishedSignal>().AddListener(
      this, &MovePanel::OnBoardGamePlayWindowAnimFinished);
}

// Gives a default Vec3 until the animation signal has set the label, so callers before that get no
// real position.
Vec3 MovePanel::GetMoveCountPos() { return _moveCount ? _moveCount->GetTransform().Position() : Vec3(); }

// With a warning limit of 5, a count of 6 gets the normal look, 5 to 1 get the warning colour and
// the pulse, and 0 keeps the warning colour but stands still.
void MovePanel::UpdateView(int remainingMoveCount) {
  remainingMoveCountText->text = Engine::ToText(remainingMoveCount);
  const int warning = LastMovesWarning(CurrentDifficulty());
  const Ref<BoardManager>& board = BoardManager::Instance();
  const bool isConverting = board && board->BoardState == BoardState::MissionCompletedPieceConversion;
  if (!RemoteConfigs::useDynamicMoveUI || remainingMoveCount > warning || isConverting) {
    SetPulse(false);
    remainingMoveCountText->GetTransform().SetLocalScale(1);
    remainingMoveCountText->color = _originalColor;
    return;
  }
  // With a limit of 0, a count of 0 passes the test above, because 0 > 0 is false. Without this
  // return it would take the warning colour.
  if (remainingMoveCount == 0 && warning == 0) return;
  remainingMoveCountText->color = lessThanFiveMoveColor;
  SetPulse(remainingMoveCount > 0);
}

void MovePanel::SetPulse(bool runs) {
  if (_moveCountTweenVisualManager) _moveCountTweenVisualManager->SetOn(runs);
}

void MovePanel::UpdateFonts(const std::shared_ptr<Engine::Material>& material) { moveText->material = material; }
