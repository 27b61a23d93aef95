/*
 * Connects the season pass logic with its popups, button and tutorial through signal types.
 * Requests go one way, and separate signals report updated data, claims and purchases. Where a
 * sender needs an answer to its own request, the payload carries a callback, because Dispatch
 * returns nothing.
 */
#pragma once
#include <memory>

#include "foundation/signals/Signals.h"

class JourneyPassEventPopupWindowProperties;
class JourneyPassEventPremiumActivatePopupProperties;
class JourneyPassEventPremiumRewardsPopupProperties;
struct JourneyPassEventStepData;

// The season pass.
struct RequestJourneyPassEventSendQuery : ASignal<> {};
struct JourneyPassEventDataResetRequested : ASignal<> {};
struct RequestShowJourneyPassEventPopup : ASignal<std::shared_ptr<JourneyPassEventPopupWindowProperties>> {};
struct RequestShowJourneyPassEventStartPopup : ASignal<> {};
struct RequestStartJourneyPassEventTutorial : ASignal<> {};  // points at the season's button
struct RequestShowJourneyPassEventActivatePremiumPopup
    : ASignal<std::shared_ptr<JourneyPassEventPremiumActivatePopupProperties>> {};
struct RequestShowJourneyPassEventCollectPreviousRewardsPopup : ASignal<> {};
struct JourneyPassEventDataUpdated : ASignal<> {};
struct JourneyPassEventClaimAllCompleted : ASignal<> {};
// The reference lets an incomplete type serve as payload. A listener that needs the step after the
// dispatch must copy it, as the reference does not extend its lifetime.
struct JourneyPassEventPremiumRewardsAreCollected : ASignal<const JourneyPassEventStepData&> {};
struct JourneyPassEventFreeRewardsAreCollected : ASignal<const JourneyPassEventStepData&> {};
struct JourneyPassEventPremiumPurchasedCompleted : ASignal<> {};
struct RequestJourneyPassEventBonusBankClaim : ASignal<> {};
struct JourneyPassEventBonusBankClaimed : ASignal<> {};
struct JourneyPassEventButtonEarnAnimationRequested : ASignal<Action<>> {};                // completedCallBack
// The result comes back through onResult, which a listener has to call, whether during the
// dispatch or later.
struct RequestedJourneyPassEventPremiumPurchaseStartOperation : ASignal<Action<bool>> {};  // onResult
struct RequestShowJourneyPassEventPremiumRewardsPopup
    : ASignal<std::shared_ptr<JourneyPassEventPremiumRewardsPopupProperties>> {};
struct JourneyPassEventDataResetted : ASignal<> {};
struct RequestJourneyPassButtonUpdateView : ASignal<> {};
