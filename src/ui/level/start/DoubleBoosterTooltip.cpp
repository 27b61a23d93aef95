#include "ui/level/start/DoubleBoosterTooltip.h"

#include <algorithm>

#include "board/effects/camera/BoardCameraSettings.h"
#include "engine/base/OrderedMap.h"
#include "engine/canvas/RectTransform.h"
#include "engine/data/CurveOf.h"
#include "engine/data/RegisterComponent.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Tweens.h"
#include "events/framework/EventSystemController.h"
#include "events/framework/EventTypes.h"
#include "events/progressive/PlayerEventProgression.h"
#include "foundation/enums/RewardTypes.h"
#include "foundation/signals/LevelStartSignals.h"
#include "guidance/audio/TuneManager.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/popups/BaseTooltipPopup.h"

namespace {

BOOST_DEFINE_ENUM_CLASS(RewardTypesAffectedByDoubleBoost, BadgeRace, JourneyPass, TeamProgressive, TeamBattle,
                        RushEvent, EndlessLeague, CupHunt, CompassHunt, RocketHunt)

// Lists the event rewards that the double-rewards boost multiplies.
class DoubleBoosterTooltip : public BaseTooltipPopup<DoubleBoosterTooltipProperties> {
 public:
  Engine::Ease ease;
  Engine::OrderedMap<RewardTypesAffectedByDoubleBoost, Ref<Object>> rewardsDictionary;
  Ref<Engine::Label> explanationText;
  Engine::LocalisedText explanationLocalizedString;
  Ref<Object> rewardContainerContainerTransform;

 protected:
  void UpdateDisplay() override {
    explanationText->text = explanationLocalizedString;
    for (const auto& [reward, icon] : rewardsDictionary) icon->SetActive(IsDoubled(reward));
    GetTransform().SetPosition(Vec3(Properties().pointerPosition));
    KeepOnScreen();
    rewardContainerContainerTransform->SetActive(true);
    Engine::Tweens::Kill(rewardContainerContainerTransform.Get());
    rewardContainerContainerTransform->GetTransform().SetLocalScale(0.97f);
    Engine::Tweens::Scale(rewardContainerContainerTransform, 1, 0.5f).SetEase(ease);
  }

 private:
  static bool IsDoubled(RewardTypesAffectedByDoubleBoost reward) {
    using Game::EventSystem::ProgressiveEvent::EventMissionType;
    using Kind = RewardTypesAffectedByDoubleBoost;
    using Name = ManagerIdentifierName;
    const auto shows = &EventSystemController::CanShowInMainMenu;
    const auto hunts = [](EventMissionType mission) {
      return PlayerEventProgression::CurrentEvent && PlayerEventProgression::CurrentEvent->missionType == mission;
    };
    switch (reward) {
      case Kind::CompassHunt: return hunts(EventMissionType::DestroyRedPiece);
      case Kind::CupHunt: return hunts(EventMissionType::DestroyBluePiece);
      case Kind::RocketHunt: return hunts(EventMissionType::CreateRocket);
      case Kind::BadgeRace: return shows(Name::BadgeRaceEvent);
      case Kind::JourneyPass: return shows(Name::JourneyPassEvent);
      case Kind::RushEvent: return shows(Name::RushEvent);
      case Kind::TeamProgressive: return shows(Name::TeamProgressiveEvent);
      case Kind::TeamBattle: return !shows(Name::TeamProgressiveEvent) && shows(Name::TeamBattleEvent);
      case Kind::EndlessLeague: break;
    }
    return false;
  }

  // Shifts the bubble, but not its pointer, away from the edge of the screen.
  void KeepOnScreen() {
    Engine::RectTransform& bubble = rewardContainerContainerTransform->GetRect();
    const float x = GetTransform().LocalPosition().x;
    const float room = std::max(0.0f, (UIFrameHelper::GetUIFrameCanvasWidth() - bubble.Width()) / 2);
    bubble.SetAnchoredX(std::clamp(x, -room, room) - x);
  }

  using Base = BaseTooltipPopup<DoubleBoosterTooltipProperties>;
  BOOST_DESCRIBE_CLASS(DoubleBoosterTooltip, (Base),
                       (ease, rewardsDictionary, explanationText, explanationLocalizedString,
                        rewardContainerContainerTransform),
                       (), ())
};
ENGINE_COMPONENT(DoubleBoosterTooltip);

const ScreenRoute DoubleBoosterRoute = ScreenRoute::Open<RequestShowDoubleBoosterTooltip>("DoubleBoosterTooltip");

}  // namespace
