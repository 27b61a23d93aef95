#pragma once
#include "engine/text/LocalisedText.h"
#include "events/progressive/popup/RewardToolTip.h"
#include "foundation/records/SerializedDictionary.h"

BOOST_DEFINE_ENUM_CLASS(RewardTypesAffectedByDoubleBoost, BadgeRace, JourneyPass, TeamProgressive, TeamBattle,
                        RushEvent, EndlessLeague, CupHunt, CompassHunt, RocketHunt)

using RewardTypeToUIObjectDictionary = SerializedDictionary<RewardTypesAffectedByDoubleBoost, Ref<Object>>;

// Shows the icons of the events that the double-rewards boost doubles at the moment, and hides the others.
void ShowDoubledRewards(const RewardTypeToUIObjectDictionary& icons);

// Explains the double-rewards boost and lists the events that it doubles.
class DoubleRewardToolTip : public RewardToolTip {
 public:
  RewardTypeToUIObjectDictionary rewardsDictionary;
  Engine::LocalisedText explanationLocalizedString;
  bool hasScaleAnimation = false;

  void ShowWithScaleAnimation();

  void OnEnabled() override;

 protected:
  void OnButtonClicked() override;

 private:
  Engine::Tween _tween;

  BOOST_DESCRIBE_CLASS(DoubleRewardToolTip, (RewardToolTip),
                       (rewardsDictionary, explanationLocalizedString, hasScaleAnimation), (), ())
};
