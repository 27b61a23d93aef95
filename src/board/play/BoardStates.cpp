/*
 * Keeps the board's state and decides which changes are legal. ChangeBoardState checks the request
 * against the transition table, stores the new state at once and then announces it, directly or
 * after a delay. The announcement first signals the listeners and then runs the board's own
 * reactions: the background tint and, in UserControl, the postponed work of BoardSettling. During
 * a delay the stored state is therefore already new while listeners still know the old one.
 */
#include "board/play/BoardStates.h"

#include "board/grid/BoardSettings.h"
#include "board/level/LevelErrorPrefix.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/canvas/CanvasTweens.h"
#include "foundation/constants/Constants.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/enums/EnumExtensions.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "foundation/utils/Lists.h"

BoardStateTransitionDictionary BoardStates::AllTransitions() {
  using enum BoardState;
  BoardStateTransitionDictionary all{
      {None, {}},
      {NotInBoardPlay, {{BoosterDistribution, UserControl}}},
      {BoosterDistribution, {{UserControl}}},
      {UserControl, {{Shuffle, SuperPowerSelected, Options, InGamePurchase, Shifting}}},
      {Shuffle, {{UserControl}}},
      {Shifting, {{BoosterDistribution, UserControl, PropellerGeneration, OutOfMove, MissionCompleted}}},
      {PropellerGeneration, {{UserControl, Shifting}}},
      {SuperPowerSelected, {{UserControl}}},
      {Options, {{UserControl, MissionCompleted}}},
      {InGamePurchase, {{UserControl, SuperPowerSelected}}},
      {OutOfMove, {{UserControl, BoosterDistribution}}},
      {MissionCompleted, {{MissionCompletedPieceConversion, GameSuccess}}},
      {MissionCompletedPieceConversion, {{GameSuccess}}},
      {GameSuccess, {}},
  };
  // Each state may also follow itself, so a repeated request is no error. GameSuccess, listed with
  // no successor, ends up with GameSuccess and NotInBoardPlay.
  for (auto& [state, allowed] : all)  // a new level may start in any state
    for (const BoardState always : {state, NotInBoardPlay}) Game::Common::AddIfNotExists(allowed.boardStates, always);
  return all;
}

bool BoardStates::CanBecome(BoardState newBoardState) const {
  const Ref<Level> level = LevelManager::Instance()->CurrentLevel();
  // Levels with connect items bypass the table, so any change is accepted there.
  if (level && level->IsConnectItems()) return true;
  const auto allowed = _board.allowedStateTransitions.find(_board.BoardState);
  // A state without an entry in the table allows nothing.
  return allowed != _board.allowedStateTransitions.end() &&
         Game::Common::Contains(allowed->second.boardStates, newBoardState);
}

void BoardStates::ChangeBoardState(BoardState newBoardState, float actionInvokeDelay) {
  const BoardState old = _board.BoardState;
  if (!CanBecome(newBoardState)) {
    const Ref<Level> level = LevelManager::Instance()->CurrentLevel();
    Log::Error(
        "{0} Invalid ChangeBoardState request! OldBoardState : {1} - NewBoardState : {2}, RemainingMoveCount : {3}",
        Game::Common::Utils::GetLevelInfoForErrorLogging(), Game::Enum::ToStringFast(old),
        Game::Enum::ToStringFast(newBoardState), level ? level->RemainingMoveCount() : 0);
    return;
  }
  // Sent while the board is still in its old state, and also when OutOfMove is requested again.
  if (newBoardState == BoardState::OutOfMove) Signals::Get<RequestSendIAPInfoUpdateForOffers>().Dispatch();
  _board.BoardState = newBoardState;
  // Returns before the counter is raised, so a repeated request leaves a delayed announcement of
  // the same state valid.
  if (newBoardState == old) return;
  const bool wasUnderPopup =
      old == BoardState::Options || old == BoardState::InGamePurchase || old == BoardState::OutOfMove;
  if (wasUnderPopup && newBoardState != BoardState::NotInBoardPlay) _board.Input.IgnoreDoubleTap();

  // A counter invalidates the call, because a delayed call cannot be killed in the frame in which it is due.
  const int change = ++_changeCount;
  if (actionInvokeDelay == 0) return Announce(old);
  // If change 5 waits here and change 6 happens meanwhile, 5 no longer equals the counter and the
  // call does nothing.
  const auto announce = [this, old, change] {
    if (change == _changeCount) Announce(old);
  };
  Game::Common::Utils::DelayedCall(actionInvokeDelay, Action<>(this, announce));
}

void BoardStates::Announce(BoardState oldBoardState) {
  Signals::Get<BoardStateChanged>().Dispatch(oldBoardState, _board.BoardState);
  // The reactions read the board's state again, so they follow a change that a listener has just
  // made.
  OnStateAnnounced(oldBoardState);
}

void BoardStates::OnStateAnnounced(BoardState oldBoardState) {
  const Ref<Engine::Graphic>& background = _board.boardBgImage;
  if (_board.BoardState == BoardState::SuperPowerSelected) {
    _boardBgColorTween.Kill();
    if (background)
      _boardBgColorTween =
          Engine::Tweens::Tint(*background, Game::Common::Constants::SuperPowerSelectionBackgroundColor,
                               Game::Common::Constants::SuperPowerSelectionBackgroundFadeInSeconds);
  } else if (oldBoardState == BoardState::SuperPowerSelected) {
    // A tint still running would overwrite the white set next.
    _boardBgColorTween.Kill();
    if (background) background->color = Color::White;
  }
  // This can change the state again at once, for example to Shuffle, so it has to stay the last
  // step.
  if (_board.BoardState == BoardState::UserControl) _board.Settling.RunPostponedWork();
}

// The settled flag is tested as well, because an effect can clear it while the state is still
// UserControl. Needs a current level.
bool BoardStates::CanSwitchBoardState() const {
  if (_board.BoardState != BoardState::UserControl || !_board.AreAllColumnsStabilized) return false;
  const Ref<Level> level = LevelManager::Instance()->CurrentLevel();
  return !level->IsAllMissionsCompleted() &&
         (level->RemainingMoveCount() > 0 || BoardSettings::GetTesterMoveActiveStatus());
}
