#pragma once
#include <array>
#include <map>

#include "events/framework/EventSystemController.h"

// Collects the player's conditions at a level end and flags the offers whose remote condition string they match.
class AutoPopConditions {
 public:
  ConditionalAutoPop LimitedOffers, MultiOffers, ChainRewards;

  // Reads the remote strings and finds the offers in the registry.
  void Initialize();
  // Evaluates when every condition has been reported.
  void UpdateStatus(ConditionTriggeredAutoPopType condition, bool status);
  void ClearFlags();
  AutoPopTriggerType TriggerTypeOf(IBaseEventManager& manager);

 private:
  std::array<ConditionalAutoPop*, 3> Offers() { return {&LimitedOffers, &MultiOffers, &ChainRewards}; }
  bool IsAutoConditionMet(int condition, const std::vector<std::vector<int>>& groups) const;

  std::map<int, bool> _conditionsStatusDict;
  std::size_t _conditionCount = 0;
};
