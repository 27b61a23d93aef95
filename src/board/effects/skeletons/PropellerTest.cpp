/*
 * Takes a combo skeleton from the pool, places it on the start cell and plays a propeller clip,
 * whose completion returns the skeleton to the pool.
 */
#include "board/effects/skeletons/PropellerTest.h"

#include "board/effects/skeletons/ComboSpineController.h"
#include "board/grid/BoardGeometry.h"
#include "board/pool/PoolManager.h"
#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(PropellerTest);

void PropellerTest::Test() {
  ComboSpineController& combo = PoolManager::GetComboSpineController(SpineAnimationType::ComboPropellerWithPropeller);
  combo.GetTransform().SetPosition(BoardUtils::GetWorldPositionFromLocation(startPosition));
  // Cells (6, 3) and (0, 7) turn counter-clockwise, while (5, 6) meets neither condition and turns
  // clockwise.
  const bool isCounterClockwise = (startPosition.y >= 3 && startPosition.x > 5) || startPosition.y >= 7;
  combo.Play(isCounterClockwise ? SpinePlayAnimationType::PropellerCcw : SpinePlayAnimationType::PropellerCw,
             Action<>(&combo, [&combo] { PoolManager::ReturnSpineControllerToPool(combo); }));
}
