#pragma once
#include <optional>
#include <string>

#include "app/debug/autoplay/AutoPlayer.h"
#include "board/grid/BoardAudit.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "support/GameTest.h"

// A fixture that plays the shipped levels on the board, without screens or a window.
class PlayTest : public GameTest {
 protected:
  PlayTest();
  ~PlayTest() override;

  static BoardManager& Board() { return *BoardManager::Instance(); }
  Level& Start(const std::string& levelId, std::uint64_t seed = 1);
  Level& Start(const LevelJson& level);

  // Runs frames until it is the player's turn.
  bool Wait(double atMost = 20) { return WaitFor(BoardState::UserControl, atMost); }
  bool WaitFor(BoardState state, double atMost = 20);

  std::optional<AutoPlayer> Player;
};
