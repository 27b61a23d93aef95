#pragma once
#include <string>

#include "events/framework/EventSystemController.h"
#include "foundation/managers/Singleton.h"
#include "meta/rewards/RewardGrants.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/save/SaveTransaction.h"
#include "store/purchases/StoreRewards.h"

// The contents of a welcome-back or milestone gift. A part with amount 0 is left out.
struct GiftContents {
  int Gold = 0, LivesMinutes = 0, BoosterMinutes = 0, SuperPowers = 0;

  MenuRewardsDatas ToRecords() const;
};

// Base of a gift that has no button and is given in its turn of the automatic popups.
template <class T>
class AGiftManager : public Singleton<T>, public IBaseEventManager {
 public:
  bool CanShowInMainMenu(EventButtonShowType) override { return false; }
  void OnAutoUIDismissed() override {}

  void OnCreated() override {
    Singleton<T>::OnCreated();
    if (!this->IsInstance()) return;
    HasAutoUIAnimationMenuRewardSequence = true;
    EventSystemController::Register(*this);
  }

 protected:
  // Saves the records together with `SaveData`, which has marked the gift as given, and shows them.
  template <class SaveData>
  void GrantAndShow(const MenuRewardsDatas& records, const DiffInfo& diffInfo, std::string title,
                    std::string description) {
    {
      const SaveTransaction transaction;
      Game::Common::Utils::SaveRewards(records, true, diffInfo, true);
      SaveManager::SaveClass<SaveData>();
    }
    ShowBundle(records, {MenuRewardsAcquireType::Default, std::move(title), std::move(description), true},
               StoreRewards::ResumeAutoPopups(*this));
  }
};
