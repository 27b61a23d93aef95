/*
 * Decides which of three offers may pop up because of the player's situation at a level end.
 * Initialize parses the remote strings and looks the offers up, UpdateStatus gathers a round of
 * reports and evaluates it with the last one, and TriggerTypeOf reads the flags this leaves. A
 * flag stays set until ClearFlags or the next Initialize, so a further round can add flags but not
 * withdraw them.
 */
#include "events/framework/AutoPopConditions.h"

#include <algorithm>
#include <cctype>

#include "engine/base/Text.h"
#include "events/framework/EventSystemRemoteConfigs.h"
#include "events/framework/EventUtils.h"

namespace {

// "1_7,5" means (1 and 7) or 5. What is no number reads as 0, which disables its group.
std::vector<std::vector<int>> FillConditionList(std::string text) {
  // The parameter is an unsigned char because std::isspace is undefined for negative values, which
  // a plain char can hold.
  std::erase_if(text, [](unsigned char letter) { return std::isspace(letter); });
  std::vector<std::vector<int>> groups;
  for (const std::string_view group : Engine::Split(text, ',')) {
    groups.emplace_back();
    for (const std::string_view term : Engine::Split(group, '_'))
      groups.back().push_back(EventUtils::ParseWholeNumber(term).value_or(0));
  }
  return groups;
}

// Null both when no such manager is registered and when it lacks the interface; UpdateStatus skips
// an offer without a manager.
IConditionalAutoPopManagers* FindConditionalOffer(ManagerIdentifierName name) {
  return dynamic_cast<IConditionalAutoPopManagers*>(EventSystemController::Find(name));
}

}  // namespace

void AutoPopConditions::Initialize() {
  using Name = ManagerIdentifierName;
  using Remote = EventSystemRemoteConfigs;
  _conditionCount = 0;
  // These seven keys also set the length of a round, since UpdateStatus compares its count with
  // the size of the map.
  for (int key = 1; key <= static_cast<int>(ConditionTriggeredAutoPopType::OnReachedLowGold); ++key)
    _conditionsStatusDict[key] = false;
  IConditionalAutoPopManagers* chain = FindConditionalOffer(Name::ChainRewardsEventType1);
  if (!chain) chain = FindConditionalOffer(Name::ChainRewardsEventType2);
  LimitedOffers = {FillConditionList(Remote::LimitedOffersAutoPopConditions), false,
                   FindConditionalOffer(Name::LimitedTimeOffersBundle)};
  MultiOffers = {FillConditionList(Remote::MultiOffersAutoPopConditions), false,
                 FindConditionalOffer(Name::MultiBundleOfferEvent)};
  ChainRewards = {FillConditionList(Remote::ChainRewardsAutoPopConditions), false, chain};
}

void AutoPopConditions::UpdateStatus(ConditionTriggeredAutoPopType condition, bool status) {
  _conditionsStatusDict[static_cast<int>(condition)] = status;
  // Calls are counted, not distinct conditions, so each must be reported exactly once per round:
  // the sixth call returns here, the seventh evaluates.
  if (++_conditionCount < _conditionsStatusDict.size()) return;
  _conditionCount = 0;
  for (const auto& [key, holds] : _conditionsStatusDict)
    for (ConditionalAutoPop* offer : Offers())
      if (holds && !offer->CanPlayConditionalPop && offer->ConditionalManager)
        offer->CanPlayConditionalPop = offer->ConditionalManager->GetConditionalAutoPopRemainingLevelsToShow() < 1 &&
                                       IsAutoConditionMet(key, offer->ConditionsList);
}

void AutoPopConditions::ClearFlags() {
  for (ConditionalAutoPop* offer : Offers()) offer->CanPlayConditionalPop = false;
}

AutoPopTriggerType AutoPopConditions::TriggerTypeOf(IBaseEventManager& manager) {
  const auto* conditional = dynamic_cast<IConditionalAutoPopManagers*>(&manager);
  for (const ConditionalAutoPop* offer : Offers())
    if (conditional && offer->CanPlayConditionalPop && offer->ConditionalManager == conditional)
      return AutoPopTriggerType::Conditional;
  return AutoPopTriggerType::AutoPop;
}

bool AutoPopConditions::IsAutoConditionMet(int condition, const std::vector<std::vector<int>>& groups) const {
  const auto passes = [this](int term) {
    const auto status = _conditionsStatusDict.find(term);
    // A 0 fails its group, while an unknown term such as 9 passes, so "1_9" behaves like "1".
    if (status == _conditionsStatusDict.end()) return term != 0;  // conditions of newer versions are ignored
    return status->second && (term != static_cast<int>(ConditionTriggeredAutoPopType::OnLevelFailed) ||
                              EventSystemController::EventSystemState() == EventSystemState::LevelEndLose);
  };
  // The group must name the condition itself. With "1_7,5" and only 1 and 5 holding, condition 1
  // fails because of 7, and condition 5 passes through the second group.
  return std::any_of(groups.begin(), groups.end(), [&](const std::vector<int>& group) {
    return std::find(group.begin(), group.end(), condition) != group.end() &&
           std::all_of(group.begin(), group.end(), passes);
  });
}
