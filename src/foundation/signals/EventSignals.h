/*
 * Declares the messages about live events as empty types whose ASignal arguments give the types of
 * the values they carry. Those without arguments only tell that something happened or is wanted,
 * and a receiver has to fetch the related data itself. The larger objects travel by Ref or shared
 * pointer, which lets this header do with forward declarations.
 */
#pragma once
#include <memory>

#include "foundation/signals/Signals.h"

class IBaseEventManager;
class RushEventPopupProperties;
// The fixed underlying type makes the enum complete here, so it can be passed by value without its
// enumerators. The full definition has to name the same type.
enum class ConditionTriggeredAutoPopType : int;
enum class ProgressiveEventInfoPopupType : int;

// Live events and their automatic popups.
struct RequestAutoUISequence : ASignal<Ref<IBaseEventManager>> {};
struct EventSystemControllerIsInitialized : ASignal<> {};
// conditionTriggeredAutoPopType, status
struct UpdateConditionalAutoPopStatus : ASignal<ConditionTriggeredAutoPopType, bool> {};
struct OnEventPopupRequested : ASignal<ProgressiveEventInfoPopupType> {};
struct NoEventFound : ASignal<> {};

// The progressive event.
struct NewProgressiveEventStarted : ASignal<> {};
struct ProgressiveEventsAreConfigured : ASignal<> {};
struct LevelEventProgressAnimFinished : ASignal<> {};
struct RequestPlayEventProgressTargetReach : ASignal<> {};
// The four values are plain integers, so swapped arguments would still compile. The new values
// come first, then the differences, with progress before step in both pairs.
struct PlayerProgressed : ASignal<int, int, int, int> {};  // newProgress, newStep, deltaProgress, deltaStep
struct FinishedSingleProgressBarReward : ASignal<> {};
struct MissionStartedSignal : ASignal<int> {};  // step
struct FinishedEventSignal : ASignal<> {};
struct OnProgressiveEventTutorialShown : ASignal<> {};
struct ProgressiveRewardsTutorialFinished : ASignal<> {};

// Single-player events.
struct RushEventUnlocked : ASignal<> {};
struct RushEventJoinRequested : ASignal<> {};
// A receiver that keeps a copy of the shared pointer also keeps the popup's properties alive.
struct RequestShowRushEventPopup : ASignal<std::shared_ptr<RushEventPopupProperties>> {};
struct RushEventDataUpdated : ASignal<> {};
struct RushEventClaimRewards : ASignal<> {};
struct RushEventFinishedObserved : ASignal<> {};
struct RushEventJoinPopupClosedAfterJoin : ASignal<> {};
struct RequestRushEventButtonUpdateView : ASignal<> {};
struct RequestStartRushEventTutorial : ASignal<> {};
struct RequestResetSevenStreakEventData : ASignal<> {};
struct RequestShowTriplePlaneEventPopup : ASignal<> {};
struct TriplePlaneActivationPanelClosed : ASignal<> {};
struct RequestUpdateButtonProgressTriplePlaneEvent : ASignal<bool> {};  // isWithAnimation
struct RequestShowDoubleColorBlasterEventPopup : ASignal<> {};
struct DoubleColorBlasterActivationPanelClosed : ASignal<> {};
struct RequestUpdateButtonProgressDoubleColorBlasterEvent : ASignal<bool> {};  // isWithAnimation
