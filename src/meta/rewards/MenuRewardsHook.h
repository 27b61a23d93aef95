#pragma once
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "meta/rewards/MenuRewardsData.h"

class BasicWindowProperties;

// Lets a feature take part in the rewards after a level. It registers beside its own code and fills in what it needs:
//
//   const MenuRewardsHook RewardsHook({.WillShowUIAfterRewards = &TutorialManager::WillShowAnyUI});
class MenuRewardsHook {
 public:
  using Popup = std::pair<std::string, std::shared_ptr<BasicWindowProperties>>;  // screen id, properties

  struct Callbacks {
    // Popups to open one after the other before the rewards. Each must call its CloseAction when it closes.
    std::vector<Popup> (*PopupsBeforeRewards)() = nullptr;
    // Whether the stars of a won level fly to their counter.
    bool (*CanPlayStarAnimation)() = nullptr;
    // The records of the progressive event for a won level.
    MenuRewardsDatas (*ProgressiveRecords)() = nullptr;
    // Whether a screen of this feature follows the rewards of a won level. Input is then blocked while they play.
    bool (*WillShowUIAfterRewards)() = nullptr;
    // Whether a live event wants input blocked while rewards play.
    bool (*ShouldBlockMenuRewardsUI)() = nullptr;
    // Runs before the first record when no other screen follows.
    void (*OperateBeforeMenuRewardsShowing)() = nullptr;
  };

  explicit MenuRewardsHook(const Callbacks& callbacks);
  ~MenuRewardsHook();
  MenuRewardsHook(const MenuRewardsHook&) = delete;
  MenuRewardsHook& operator=(const MenuRewardsHook&) = delete;

  static const std::vector<const Callbacks*>& All();
  static bool Any(bool (*Callbacks::*question)());  // whether some hook answers true

 private:
  Callbacks _callbacks;
};
