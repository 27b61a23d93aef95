/*
 * Works out, event by event, whether the double boost applies at the moment, and switches the
 * icons of the bubble to match. The icons are set when the tooltip is enabled, right after its
 * text. The bubble comes and goes either with the inherited fade or by scaling, and both scale
 * animations share one tween, which is killed before the next one begins.
 */
#include "events/progressive/popup/DoubleRewardToolTip.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "events/framework/EventSystemController.h"
#include "events/progressive/ProgressiveEventManager.h"

ENGINE_COMPONENT(DoubleRewardToolTip);

namespace {

bool IsDoubledAtTheMoment(RewardTypesAffectedByDoubleBoost reward) {
  using Kind = RewardTypesAffectedByDoubleBoost;
  using Name = ManagerIdentifierName;
  const auto shows = &EventSystemController::CanShowInMainMenu;
  const auto hunts = [](EventMissionType mission) {
    // Without a current event there is no mission to compare, so no hunt counts as doubled.
    return ProgressiveEventManager::CurrentEvent() && ProgressiveEventManager::CurrentEvent()->missionType == mission;
  };
  switch (reward) {
    case Kind::CompassHunt: return hunts(EventMissionType::DestroyRedPiece);
    case Kind::CupHunt: return hunts(EventMissionType::DestroyBluePiece);
    case Kind::RocketHunt: return hunts(EventMissionType::CreateRocket);
    case Kind::BadgeRace: return shows(Name::BadgeRaceEvent);
    case Kind::JourneyPass: return shows(Name::JourneyPassEvent);
    case Kind::RushEvent: return shows(Name::RushEvent);
    case Kind::TeamProgressive: return shows(Name::TeamProgressiveEvent);
    // The team progressive event goes first: while it shows, the team battle is not marked, so the
    // two do not light up together.
    case Kind::TeamBattle: return !shows(Name::TeamProgressiveEvent) && shows(Name::TeamBattleEvent);
    case Kind::EndlessLeague: break;
  }
  return false;
}

}  // namespace

void ShowDoubledRewards(const RewardTypeToUIObjectDictionary& icons) {
  for (const auto& [reward, icon] : icons) icon->SetActive(IsDoubledAtTheMoment(reward));
}

void DoubleRewardToolTip::OnEnabled() {
  SetText(explanationLocalizedString);
  ShowDoubledRewards(rewardsDictionary);
}

void DoubleRewardToolTip::ShowWithScaleAnimation() {
  _tween.Kill();
  GetTransform().SetLocalScale(0);
  GetObject().SetActive(true);
  _tween = Engine::Tweens::Scale(GetObject(), 1, 0.15f).OnComplete(this, [this] { button->interactable = true; });
}

void DoubleRewardToolTip::OnButtonClicked() {
  if (!hasScaleAnimation) return RewardToolTip::OnButtonClicked();
  // Stays off while the bubble shrinks, so that a second tap cannot restart the tween.
  // ShowWithScaleAnimation turns it on again once the bubble has grown.
  button->interactable = false;
  _tween.Kill();
  _tween = Engine::Tweens::Scale(GetObject(), 0, 0.15f).SetEase(Engine::Ease::InQuad).OnComplete(this, [this] {
    GetObject().SetActive(false);
  });
}
