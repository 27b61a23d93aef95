/*
 * Adds up rush points from board signals and runs one pooled counter per firing blaster. The
 * constructor subscribes the handlers; hits raise the score and open or advance a counter, and the
 * blaster's end stops it. Completed missions add an estimate for the blasters still on the board.
 */
#include "events/rush/RushLevelScore.h"

#include <cmath>

#include "board/effects/flights/RushEventInGameAnimController.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"

RushLevelScore::RushLevelScore() {
  Signals::Get<ColorBlasterHitCountIncreased>().AddListener(this, &RushLevelScore::OnHit);
  Signals::Get<ColorBlasterActionFinished>().AddListener(this, &RushLevelScore::OnBlasterFinished);
  Signals::Get<MissionCompleted>().AddListener(this, &RushLevelScore::OnMissionCompleted);
}

int RushLevelScore::EstimateForRemainingBlasters(int blasters, int activeCells) {
  // nearbyint rounds halves to even in the default rounding mode: 1 blaster on 70 cells gives 17.5
  // and so 18, while 3 give 52.5 and so 52.
  return static_cast<int>(std::nearbyint(blasters * activeCells * 0.25));
}

void RushLevelScore::StopCounters() {
  // The map is emptied before any counter is stopped, so the loop runs over a separate copy.
  for (const auto& [id, counter] : std::exchange(_rushEventAnimsDict, {}))
    if (counter) counter->StopAnim();
}

void RushLevelScore::OnHit(int id, int amount, bool isFirstHit, Vec3 position) {
  if (!BoardManager::Instance()->IsActive) return;
  _virtualScoreInSession += amount;
  _hasScored = true;
  if (const auto known = _rushEventAnimsDict.find(id); known != _rushEventAnimsDict.end()) {
    // The entry can outlive its counter, hence the null test; the points above count either way.
    if (known->second) known->second->IncreaseAmountText();
  } else if (isFirstHit) {
    // Only a first hit opens a counter, so late hits of a blaster whose entry was removed still
    // score but show nothing.
    auto& counter = PoolManager::Get<RushEventInGameAnimController>();
    _rushEventAnimsDict[id] = counter;
    counter.InitAnim(position, amount);
  }
}

// The entry goes too: the pool may give the counter to another blaster.
void RushLevelScore::OnBlasterFinished(int id) {
  const auto entry = _rushEventAnimsDict.extract(id);
  if (entry && entry.mapped()) entry.mapped()->StopAnim();
}

void RushLevelScore::OnMissionCompleted() {
  _virtualScoreInSession += EstimateForRemainingBlasters(BoardUtils::GetAllColorBlastersCountInBoard(),
                                                         BoardUtils::GetActiveBoardCellCount());
  _hasScored = true;
}
