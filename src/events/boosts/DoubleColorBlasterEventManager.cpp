/*
 * Registers the event's progress, settings and reward source, and builds the BoostDay that its
 * manager and popup share. The registrations are constants at file level, so their constructors
 * run without a call from the manager. Day() joins the static fields of the two data structs with
 * the event's signals, screen names and button name, which lets the shared templates work without
 * knowing which event they serve.
 */
#include "events/boosts/DoubleColorBlasterEventManager.h"

#include "analytics/TallymetricEventHelper.h"
#include "board/grid/BoardSettings.h"
#include "engine/assets/RegisterComponent.h"
#include "events/boosts/BoostDayData.h"
#include "foundation/signals/EventSignals.h"
#include "meta/rewards/floating/FloatingRewardSource.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/save/SaveDefinitionClass.h"

ENGINE_COMPONENT(DoubleColorBlasterEventManager);

// The template argument selects the struct whose fields are saved, here as synced data.
static const SaveDefinitionClass<DoubleColorBlasterEventSaveData> DoubleColorBlasterSaved(SaveFieldType::Synced);
static const RemoteConfigDefinitionClass<DoubleColorBlasterEventRemoteConfig> DoubleColorBlasterRemote;
// Takes the address of a static function, so no manager has to exist when this constant is built.
static const FloatingRewardSource DoubleColorBlasterSource(
    MenuRewardsType::DoubleColorBlasterEvent,
    {.CanPlayEarnAnimationAfterLevelFinished = &DoubleColorBlasterEventManager::HasEarnAnimation});

// Static, because the base class and the popup call it on the type, without an instance.
BoostDay& DoubleColorBlasterEventManager::Day() {
  using Remote = DoubleColorBlasterEventRemoteConfig;
  using Save = DoubleColorBlasterEventSaveData;
  // Built at the first call and kept until the program ends, so callers share one object and see
  // each other's changes. Designated initialisers must follow the order in which BoostDay declares
  // its members, so a new entry has to go in its declared place.
  static BoostDay day{.isEnabled = Remote::DoubleBlasterEventActive,
                      .activeLevel = Remote::DoubleBlasterEventActiveLevel,
                      .winRequirement = Remote::DoubleBlasterWinRequirement,
                      .mode = Remote::DoubleBlasterEventMode,
                      .activeDays = Remote::DoubleBlasterEventActiveDays,
                      .isForced = BoardSettings::ForceDoubleColorBlaster,
                      .saveClass = typeid(Save),
                      .currentStreak = Save::_currentStreak,
                      .isPopupOpenedBefore = Save::isPopupOpenedBefore,
                      .isEventJustActivated = Save::isEventJustActivated,
                      .eventFinishDate = Save::eventFinishDate,
                      .showPopup = &BoostDay::SignalOf<RequestShowDoubleColorBlasterEventPopup>,
                      .activationPanelClosed = &BoostDay::SignalOf<DoubleColorBlasterActivationPanelClosed>,
                      .updateButton = &BoostDay::SignalOf<RequestUpdateButtonProgressDoubleColorBlasterEvent, bool>,
                      .screenName = GameScreenNames::DoubleColorBlasterPopup,
                      .tutorialScreenName = GameScreenNames::DoubleColorBlasterTutorialPopup,
                      .buttonName = ClickButtonNames::DoubleColorBlaster};
  return day;
}
