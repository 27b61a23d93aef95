#include "meta/rewards/MenuRewardControllerBase.h"

#include "engine/base/Guard.h"
#include "engine/objects/Object.h"

void MenuRewardControllerBase::Show(std::shared_ptr<MenuRewardsData> data) {
  cachedData = std::move(data);
  if (_isInterrupted) return FinishController();
  _isShown = true;
  try {
    OnShow();
  } catch (const std::exception& error) {
    // The flow waits for the completion, possibly with input blocked.
    Log::Error("{} cannot show its reward: {}", Type().Name, error.what());
    Hide();
  }
}

void MenuRewardControllerBase::Hide() {
  Engine::Guarded([this] { OnHide(); });
  FinishController();
}

void MenuRewardControllerBase::FinishController() {
  _isShown = false;
  ++_finishCount;
  ToggleInterrupted(false);
  const std::shared_ptr<MenuRewardsData> finished = cachedData;  // A listener may show the next record.
  OnCompleted.Raise(*this, finished);
}

// Levels use positive group ids, and -1 means no group.
int MenuRewardControllerBase::GroupIdOf(const Object& object) { return -2 - object.Id(); }
