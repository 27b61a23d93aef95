#include "app/debug/DebugOptions.h"

#include "app/game/GameManager.h"
#include "board/play/BoardManager.h"
#include "engine/device/DebugOption.h"

using Engine::DebugOption;

void DebugOptions::RequireMenu() {
  DebugOption::Require(GameManager::CurrentGameState == GameState::Menu, "this works only in the menu");
}

void DebugOptions::RequirePlayersTurn() {
  DebugOption::Require(GameManager::CurrentGameState == GameState::Gameplay, "no level is running");
  DebugOption::Require(BoardManager::Instance()->BoardState == BoardState::UserControl, "it is not the player's turn");
}
