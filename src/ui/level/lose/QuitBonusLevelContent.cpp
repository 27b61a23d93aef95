/*
 * Fills the bonus level message with the moves still remaining, and offers itself only on
 * difficulty B.
 */
#include "ui/level/lose/QuitBonusLevelContent.h"

#include "board/level/CurrentDifficulty.h"
#include "board/level/LevelManager.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/enums/LevelDifficulty.h"

ENGINE_COMPONENT(QuitBonusLevelContent);

bool QuitBonusLevelContent::CanBeShown() const { return CurrentDifficulty() == LevelDifficulty::B; }

void QuitBonusLevelContent::Configure() {
  message->text = bonusLevelMessage;
  // Both labels are set in one assignment, so that the two layers of the number cannot differ.
  messageCountOuter->text = messageCountInner->text =
      Engine::ToText(LevelManager::Instance()->CurrentLevel()->RemainingMoveCount());
}
