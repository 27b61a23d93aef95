/*
 * Builds the prefix from the current level, with an empty id and 0 moves when there is no manager
 * or no level.
 */
#include "board/level/LevelErrorPrefix.h"

#include "board/level/LevelManager.h"

namespace Game::Common::Utils {

std::string GetLevelInfoForErrorLogging() {
  const Ref<LevelManager>& levels = LevelManager::Instance();
  const Ref<Level> level = levels ? levels->CurrentLevel() : nullptr;
  return Format("[Error at Level {0}, RemainingMoveCount : {1}]", level ? level->id : "",
                level ? level->RemainingMoveCount() : 0);
}

}  // namespace Game::Common::Utils
