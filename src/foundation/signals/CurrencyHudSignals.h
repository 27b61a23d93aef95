/*
 * Declares empty types that serve as messages about the currency HUD, with the types of their
 * values listed as arguments of ASignal. A message is told apart by its own type, so two with
 * equal arguments remain distinct.
 */
#pragma once
#include "foundation/signals/Signals.h"

// Updates of the currency HUD.
struct UpdateGoldWidgetWithDuration : ASignal<float> {};  // duration
// Carries no duration; a sender that has one to pass on needs the variant above.
struct UpdateGoldWidget : ASignal<> {};
// Carries no star count, so a receiver has to get the current amount elsewhere.
struct UpdateStarWidget : ASignal<> {};
struct UpdateHealthWidget : ASignal<> {};
struct ResetHealthHistory : ASignal<> {};
struct ResetStarHistory : ASignal<> {};
struct ResetGoldHistory : ASignal<> {};
struct ForceUpdateGoldWidgetGoldAmount : ASignal<> {};
struct RequestPlayGoldHudParticle : ASignal<> {};
struct RequestPlayHealthHudParticle : ASignal<> {};
struct RequestPlayStarHudParticle : ASignal<> {};
struct RequestGoldWidgetUseHistory : ASignal<> {};
struct RequestStarWidgetUseHistory : ASignal<> {};
struct RequestHealthWidgetUseHistory : ASignal<> {};
struct CurrencyHudStarChangeOverridingStateRequested : ASignal<bool> {};  // state
struct CurrencyHudGoldChangeOverridingStateRequested : ASignal<bool> {};  // state
// starCount, onStep, onComplete
struct CurrencyHudStarPlayUseAnimationRequested : ASignal<int, Ref<Object>, Action<>, Action<>> {};
struct LanguageChangedSignal : ASignal<> {};
