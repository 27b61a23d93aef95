/*
 * Declares the messages about the daily reward, the piggy bank and the offers as empty types, with
 * their values given as ASignal arguments. The offers follow a common pattern of signals for
 * updated data, a popup, a reset and a purchase. Purchase requests carry a callback that takes a
 * bool, through which the outcome can be returned.
 */
#pragma once
#include <memory>
#include <string>

#include "foundation/signals/Signals.h"

class ChainRewardsEventPopupProperties;
class LimitedTimeOffersEventPopupProperties;
class MultiBundleOfferEventPopupProperties;
// A declaration is enough for passing the data by reference; code that reads its fields needs the
// full definition.
struct ChainRewardsEventStepData;
struct MultiBundleOfferEventSingleOfferData;

// Daily reward, piggy bank and offers.
struct DailyRewardCountdownFinishedSignal : ASignal<> {};
struct DailyRewardIsTakenSignal : ASignal<> {};
struct PiggyBankClaimableChanged : ASignal<bool> {};  // claimable
struct PiggyBankMenuAnimationEnded : ASignal<> {};
// The flag tells how to update and not whether the bank can be claimed, unlike that of
// PiggyBankClaimableChanged.
struct PiggyBankDataUpdated : ASignal<bool> {};  // useHistory
struct PiggyBankPopupRequested : ASignal<> {};
struct ChainRewardsEventDataUpdated : ASignal<> {};
struct RequestShowChainRewardsEventPopup : ASignal<std::shared_ptr<ChainRewardsEventPopupProperties>> {};
struct RequestResetChainRewardEventData : ASignal<> {};
// Passes a reference and not a copy, so a receiver that needs the step later has to copy it.
struct ChainRewardsEventStepDataCollected : ASignal<const ChainRewardsEventStepData&> {};
struct RequestStartChainRewardsEventTutorial : ASignal<> {};
// screenName, chainRewardsEventStepData, onResult
struct RequestChainRewardsEventIAPBuyOperation : ASignal<std::string, const ChainRewardsEventStepData&, Action<bool>> {
};
struct LimitedTimeOffersEventDataUpdated : ASignal<> {};
struct RequestShowLimitedTimeOffersEventPopup : ASignal<std::shared_ptr<LimitedTimeOffersEventPopupProperties>> {};
struct RequestResetLimitedTimeOffersEventData : ASignal<> {};
// Unlike the purchase requests of the other two offers, it names no step or single offer, so a
// receiver has to know what is being bought.
struct RequestLimitedTimeOffersEventIAPBuyOperation : ASignal<std::string, Action<bool>> {};  // screenName, onComplete
struct OfferBannerIsPressed : ASignal<> {};
struct RequestShowMultiBundleOfferEventPopup : ASignal<std::shared_ptr<MultiBundleOfferEventPopupProperties>> {};
// multiBundleOfferEventSingleOfferData, screenName, onResult
struct RequestMultiBundleOfferEventIAPBuyOperation
    : ASignal<const MultiBundleOfferEventSingleOfferData&, std::string, Action<bool>> {};
struct MultiBundleOfferEventDataUpdated : ASignal<> {};
struct RequestMultiBundleOfferEventDataReset : ASignal<> {};
