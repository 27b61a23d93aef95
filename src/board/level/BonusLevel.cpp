/*
 * Lets a confirmed quit end a bonus level early: the flag is set before the board checks its
 * columns.
 */
#include "board/level/BonusLevel.h"

#include "board/play/BoardManager.h"
#include "foundation/signals/GameFlowSignals.h"

void BonusLevel::AddListeners() { Signals::Get<QuittingBonusLevel>().AddListener(this, &BonusLevel::OnQuitConfirmed); }

void BonusLevel::OnQuitConfirmed() {
  _isPrematureQuitting = true;
  if (BoardManager::Instance()) BoardManager::Instance()->CheckAllColumnsStabilizationForBonusLevelEarlyQuit();
}
