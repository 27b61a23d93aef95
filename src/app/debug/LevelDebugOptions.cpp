// Debug options that start, end and change the running level.
#include "app/debug/DebugOptions.h"
#include "board/connect_items/ConnectItemsGameModeSaveData.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/device/DebugOption.h"
#include "foundation/signals/BoardSignals.h"
#include "guidance/tutorials/TutorialManager.h"

using Engine::DebugOption;

namespace {

// An empty id goes through unchecked, while any other must be known to the level manager, so a
// mistyped id ends here with a message.
void StartLevel(const std::string& levelId) {
  DebugOptions::RequireMenuOrLevel();
  if (!levelId.empty() && !LevelManager::Instance()->HasLevel(levelId))
    throw std::runtime_error("takes nothing, or the id of a level, such as DL1");
  DebugOptions::StartLevel(levelId);
}

// Gives 0 when there is no level manager or no current level, so the option can also be read
// outside a level.
int MovesLeft() {
  const Ref<Level> level = LevelManager::Instance() ? LevelManager::Instance()->CurrentLevel() : nullptr;
  return level ? level->RemainingMoveCount() : 0;
}

void SetMoves(int moves) {
  DebugOptions::RequirePlayersTurn();
  // Worked out before the new count is set, because MovesLeft reads the level itself. Going from
  // 12 moves to 30 dispatches 18, and from 12 to 0 dispatches -12.
  const int delta = moves - MovesLeft();
  LevelManager::Instance()->CurrentLevel()->SetRemainingMoveCount(moves);
  Signals::Get<MoveCountUpdated>().Dispatch(delta);
}

void WinLevel() {
  DebugOptions::RequirePlayersTurn();
  LevelManager& levels = *LevelManager::Instance();
  // A connect-items level takes its own way: its missions are marked as completed, it is added to
  // the played levels, and the board switches to success without CompleteLevel_TestMethod.
  if (levels.CurrentLevel()->IsConnectItems()) {
    levels.CurrentLevel()->SetIsAllMissionsCompleted(true);
    ConnectItemsGameModeSaveData::AddCurrentLevelToPlayedConnectItemsGameModeLevels();
    return BoardManager::Instance()->SwitchToSuccess();
  }
  if (levels.CurrentLevel()->IsBonus()) SetMoves(0);  // it ends with its last move
  levels.CompleteLevel_TestMethod();
}

// Uses up the moves, so that the level ends as it does for a player.
void LoseLevel() {
  // This also checks that it is the player's turn, so a refusal comes before anything else is
  // changed.
  SetMoves(0);
  if (TutorialManager::IsRunning()) TutorialManager::Instance()->ForceQuitTutorial();
  BoardManager& board = *BoardManager::Instance();
  board.CancelLink(false);
  // No link was drawn that would set the board moving, so the state change and the column check
  // are asked for by hand.
  board.ChangeBoardState(BoardState::Shifting);
  board.CheckForAllColumnsStabilization();
}

// The moves option starts at 1; only the win and lose buttons reach 0, by calling SetMoves
// directly.
const DebugOption levelOptions[] = {
    DebugOption::Command("Level", "start", "[LEVEL-ID]", StartLevel),
    DebugOption::Button("Level", "win", WinLevel),
    DebugOption::Button("Level", "lose", LoseLevel),
    DebugOption::Number("Level", "moves", 1, 999, MovesLeft, SetMoves),
    DebugOption::Switch("Level", "no-boosters", DebugOptions::areBoostersDisabled),
    DebugOption::Switch("Level", "same-level", DebugOptions::replaySameLevel),
    DebugOption::Switch("Level", "lose-streak-help", LevelManager::IsActiveLoseStreakManipulation),
};

}  // namespace
