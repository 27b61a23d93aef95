#pragma once
#include <vector>

#include "events/framework/IBaseEventManager.h"

// When an offer pops up because of the player's situation.
struct ConditionalAutoPop {
  std::vector<std::vector<int>> ConditionsList;  // It may when all the conditions of one group hold.
  bool CanPlayConditionalPop = false;
  Ref<IConditionalAutoPopManagers> ConditionalManager;
};

// The registry of the events, offers and gifts. At session start and after each level it gives those that have
// something to show a turn, one popup at a time, in the order of their remote priorities.
class EventSystemController {
 public:
  // The manager must be a component; its entry ends with it. BaseEventManager calls this.
  static void Register(IBaseEventManager& manager);
  static void Initialize();
  static void OnBackendAnswered(IBaseEventManager& manager);
  // Gives the manager a turn outside the passes, because the player has come back to the running game.
  static void OnPlayerReturned(IBaseEventManager& manager);

  static std::vector<Ref<IBaseEventManager>> AllEventManagers();
  static IBaseEventManager* Find(ManagerIdentifierName name);  // null when there is no such manager
  static bool CanShowInMainMenu(ManagerIdentifierName name);   // whether that event's normal button may show

  static ::EventSystemState EventSystemState();
  static const ConditionalAutoPop& LimitedOffersConditions();
  static const ConditionalAutoPop& MultiOffersConditions();
  static const ConditionalAutoPop& ChainRewardsConditions();

  // For screens outside the events that close while a manager has the turn. Null is ignored.
  static void DismissAndRequestNewAutoPop(const Ref<IBaseEventManager>& baseEventManager);

  // Whether a popup would cover neither another one nor a page or a building that the player is looking at.
  static bool IsHomeAtRest();
  // Whether one more popup may open that the player has not asked for. Those that do not come in a turn ask for
  // themselves; TakeRoomForPopup counts the popup too.
  static bool HasRoomForPopup();
  static bool TakeRoomForPopup();

  static std::vector<EventPopup> IsAnyEventWillShowUIAfterLevelCompleteAndBeforeMenuRewards();
  static std::vector<EventPopup> IsAnyEventWillShowUIAfterGameFailPanelAndBeforeMenuShown();
};
