/*
 * Reads the difficulty from the current level, and falls back to N without a manager or level.
 */
#include "ui/screens/LevelSkin.h"

#include "board/level/LevelManager.h"

Game::Level::LevelDifficulty CurrentDifficulty() {
  const Ref<LevelManager>& levels = LevelManager::Instance();
  return levels && levels->CurrentLevel() ? levels->CurrentLevel()->difficulty : Game::Level::LevelDifficulty::N;
}
