#pragma once
#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "events/framework/AutoPopTypes.h"
#include "events/framework/EventTypes.h"

class BasicWindowProperties;

using EventPopup = std::pair<std::string, std::shared_ptr<BasicWindowProperties>>;  // screen id, properties

// What the main menu and the event registry know of an event, offer or gift. Most derive from BaseEventManager; any
// other component calls EventSystemController::Register when it is created.
class IBaseEventManager {
 public:
  virtual ~IBaseEventManager() = default;

  virtual bool CanShowInMainMenu(EventButtonShowType eventButtonShowType) = 0;
  virtual ManagerIdentifierName GetManagerIdentifierName() const = 0;

  // The automatic popups. A manager that wants a turn gets one, opens one popup and calls OnAutoUIDismissed when that
  // closes, or DisableCurrentAutoUISequence when it leads out of the menu.
  virtual bool WillMakeActionAfterMenuRewards() { return false; }
  virtual void EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType) {}
  virtual bool SellsInAutoPopup() const { return false; }              // only one such popup opens in a pass
  virtual float GetEventPriority() { return GetBaseEventPriority(); }  // lower goes first
  virtual void OnAutoUIDismissed();                                    // ignored unless the manager has the turn
  void DisableCurrentAutoUISequence() { IsAutoUIActive = false; }

  // Whether input is blocked while the rewards of a level play, because something follows for certain; and what the
  // manager does before they start.
  virtual bool ShouldBlockMenuRewardsUI() { return WillMakeActionAfterMenuRewards(); }
  virtual void OperateBeforeMenuRewardsShowing() {}

  virtual std::optional<EventPopup> GetPopupNameIfWillShowUIAfterLevelCompleteAndBeforeMenuRewards() { return {}; }
  virtual std::optional<EventPopup> WillShowUIAfterGameFailAndBeforeMenuShown() { return {}; }

  bool IsAutoUIActive = false;                        // The manager has the turn.
  bool HasAutoUIAnimationMenuRewardSequence = false;  // The turn ends when the reward animations do.
  bool IsAutoUICheckedForAction = false;              // The current pass has asked this manager.
  Event<> OnDataUpdated;                              // The button on the home page checks itself again.

 protected:
  float GetBaseEventPriority() const;
  void DataUpdated() { OnDataUpdated.Raise(); }
  // A manager that learns its state from the backend calls this with each answer. At the session's start it was asked
  // for a popup too early, so it gets another turn with the first one.
  void BackendAnswered();
};
