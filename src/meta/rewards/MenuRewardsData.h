#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Names.h"
#include "foundation/economy/EventTypeAmount.h"
#include "foundation/enums/RewardTypes.h"

using Game::EventSystem::ProgressiveEvent::EventMissionType;
using Game::EventSystem::ProgressiveEvent::EventRewardType;
using Game::MenuRewards::EventTypeAmount;
using Game::MenuRewards::MenuRewardsAcquireType;
using Game::MenuRewards::MenuRewardsType;

// A reward that was granted already and waits to be shown on the menu. Its type selects the controller that shows it.
class MenuRewardsData {
 public:
  virtual ~MenuRewardsData() = default;

  ::MenuRewardsType MenuRewardsType;
  int Amount;

 protected:
  MenuRewardsData(::MenuRewardsType menuRewardsType, int amount) : MenuRewardsType(menuRewardsType), Amount(amount) {}
};

using MenuRewardsDatas = std::vector<std::shared_ptr<MenuRewardsData>>;

// Gold, stars or lives that fly to their counter.
class HudRewardData : public MenuRewardsData {
 public:
  HudRewardData(::MenuRewardsType menuRewardsType, int amount, Ref<Object> tempPoolParent = nullptr)
      : MenuRewardsData(menuRewardsType, amount), TempPoolParent(tempPoolParent) {}

  Ref<Object> TempPoolParent;  // Coins fly as children of this object, for example above a popup.
};

// The progress that a level made in the current mission of the progressive event.
class ProgressiveEventData : public MenuRewardsData {
 public:
  ProgressiveEventData(::MenuRewardsType menuRewardsType, int amount, ::EventMissionType eventMissionType,
                       bool shouldPlayInitialAnimation)
      : MenuRewardsData(menuRewardsType, amount),
        EventMissionType(eventMissionType),
        ShouldPlayInitialAnimation(shouldPlayInitialAnimation) {}

  ::EventMissionType EventMissionType;
  bool ShouldPlayInitialAnimation;
};

// A finished mission of the progressive event and the mission after it, each given by its reward.
class ProgressiveEventEarnData : public MenuRewardsData {
 public:
  ProgressiveEventEarnData(::MenuRewardsType menuRewardsType, int amount, EventTypeAmount finishedMission,
                           std::optional<EventTypeAmount> nextMission)
      : MenuRewardsData(menuRewardsType, amount), FinishedMission(finishedMission), NextMission(nextMission) {}

  EventTypeAmount FinishedMission;
  std::optional<EventTypeAmount> NextMission;
};

// Boosters, timed boosters and super powers that fly to the play button.
class BoardElementEarnData : public MenuRewardsData {
 public:
  BoardElementEarnData(::MenuRewardsType menuRewardsType, int amount, std::vector<EventTypeAmount> eventRewardTypes)
      : MenuRewardsData(menuRewardsType, amount), EventRewardTypes(std::move(eventRewardTypes)) {}

  void UpdateSplitSameTypeItems(bool value) { SplitSameTypeItems = value; }
  void UpdateGetPlaedItemsFromPool(bool value) { GetPlacedItemsFromPool = value; }

  std::vector<EventTypeAmount> EventRewardTypes;
  bool SplitSameTypeItems = false;      // Every unit flies as an item of its own.
  bool GetPlacedItemsFromPool = false;  // The items that the reward popup left on the screen fly on.
};

// Event progress that jumps into the event buttons.
class FloatingRewardsData : public MenuRewardsData {
 public:
  FloatingRewardsData(::MenuRewardsType menuRewardsType, int amount, bool isSuccess)
      : MenuRewardsData(menuRewardsType, amount), LastLevelSuccess(isSuccess) {}

  bool LastLevelSuccess;
};

// Minutes of the double-rewards boost.
class DoubleBoosterRewardData : public MenuRewardsData {
 public:
  DoubleBoosterRewardData(::MenuRewardsType menuRewardsType, int amount) : MenuRewardsData(menuRewardsType, amount) {}

  void UpdateGetPlacedItemFromPool(bool value) { GetPlacedItemFromPool = value; }

  bool GetPlacedItemFromPool = false;  // The item that the reward popup left on the screen flies on.
};

namespace UI::MenuRewards::RewardControllers {

// How the reward popup presents a bundle.
struct PopupShowProperties {
  MenuRewardsAcquireType AcquireType = MenuRewardsAcquireType::Default;
  std::string Title = {};        // already translated
  std::string Description = {};  // may be empty
  bool AnimateTitle = false;
  bool ShouldSkewText = false;
  float PopupDelay = 0;  // seconds
};

}  // namespace UI::MenuRewards::RewardControllers

using UI::MenuRewards::RewardControllers::PopupShowProperties;

// A bundle that is shown in the reward popup first; its contents fly to their places when the player collects it.
class PopupRewardEarnData : public MenuRewardsData {
 public:
  PopupRewardEarnData(::MenuRewardsType menuRewardsType, int amount, MenuRewardsDatas rewardDatas,
                      PopupShowProperties showProperties)
      : MenuRewardsData(menuRewardsType, amount),
        RewardDatas(std::move(rewardDatas)),
        ShowProperties(std::move(showProperties)) {}

  MenuRewardsDatas RewardDatas;
  PopupShowProperties ShowProperties;
};

// A gift that flies from a world position to the team tab.
class TeamGiftRewardData : public MenuRewardsData {
 public:
  TeamGiftRewardData(::MenuRewardsType menuRewardsType, int amount, Vec3 worldPos)
      : MenuRewardsData(menuRewardsType, amount), WorldPos(worldPos) {}

  Vec3 WorldPos;
};

// The golden profile frame, which flies from a world position to the leaderboard tab.
class GoldenProfileRewardData : public MenuRewardsData {
 public:
  GoldenProfileRewardData(::MenuRewardsType menuRewardsType, int amount, Vec3 worldPos)
      : MenuRewardsData(menuRewardsType, amount), WorldPos(worldPos) {}

  Vec3 WorldPos;
};
