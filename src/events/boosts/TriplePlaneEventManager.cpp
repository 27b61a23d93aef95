/*
 * Supplies the propeller event's half of the boost-day code: its registrations and its BoostDay.
 * Progress, settings and reward source are registered by constants at file level, whose
 * constructors need no call from elsewhere. The shared manager and popup templates reach the event
 * through Day(), which pairs the static data fields with this event's signals and analytics names.
 */
#include "events/boosts/TriplePlaneEventManager.h"

#include "analytics/TallymetricEventHelper.h"
#include "board/grid/BoardSettings.h"
#include "engine/assets/RegisterComponent.h"
#include "events/boosts/BoostDayData.h"
#include "foundation/signals/EventSignals.h"
#include "meta/rewards/floating/FloatingRewardSource.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/save/SaveDefinitionClass.h"

ENGINE_COMPONENT(TriplePlaneEventManager);

// Registers the struct that Day() also names as its saveClass; the two have to stay the same for
// Save() to concern this event's progress.
static const SaveDefinitionClass<TriplePlaneEventSaveData> TriplePlaneSaved(SaveFieldType::Synced);
static const RemoteConfigDefinitionClass<TriplePlaneEventRemoteSettings> TriplePlaneRemote;
// The callback is a static function, so it can be registered before a manager exists.
static const FloatingRewardSource TriplePlaneSource(
    MenuRewardsType::TriplePlaneEvent,
    {.CanPlayEarnAnimationAfterLevelFinished = &TriplePlaneEventManager::HasEarnAnimation});

// The templates call this as T::Day() or Manager::Day(), so its name and return type have to match
// in both managers.
BoostDay& TriplePlaneEventManager::Day() {
  using Remote = TriplePlaneEventRemoteSettings;
  using Save = TriplePlaneEventSaveData;
  // A local static is initialised once, at the first call, and later calls return the same object.
  // The entries have to keep the order of BoostDay's declaration, as C++ requires for designated
  // initialisers.
  static BoostDay day{.isEnabled = Remote::TriplePlaneEventActive,
                      .activeLevel = Remote::TriplePlaneEventActiveLevel,
                      .winRequirement = Remote::TriplePlaneWinRequirement,
                      .mode = Remote::TriplePlaneEventMode,
                      .activeDays = Remote::TriplePlaneEventActiveDays,
                      .isForced = BoardSettings::ForceTriplePlane,
                      .saveClass = typeid(Save),
                      .currentStreak = Save::_currentStreak,
                      .isPopupOpenedBefore = Save::isPopupOpenedBefore,
                      .isEventJustActivated = Save::isEventJustActivated,
                      .eventFinishDate = Save::eventFinishDate,
                      .showPopup = &BoostDay::SignalOf<RequestShowTriplePlaneEventPopup>,
                      .activationPanelClosed = &BoostDay::SignalOf<TriplePlaneActivationPanelClosed>,
                      .updateButton = &BoostDay::SignalOf<RequestUpdateButtonProgressTriplePlaneEvent, bool>,
                      .screenName = GameScreenNames::TriplePlanePopup,
                      .tutorialScreenName = GameScreenNames::TriplePlaneTutorialPopup,
                      .buttonName = ClickButtonNames::TriplePlane};
  return day;
}
