/*
 * Declares the messages of the main menu, its scrolling and its popups as empty types, with their
 * values given as ASignal arguments. Scrolling is reported through several types that carry just
 * one float, so the type alone tells a velocity from a scroll value. Signals that start a longer
 * action can carry a callback for its end.
 */
#pragma once
#include <memory>
#include <string>

#include "foundation/signals/Signals.h"

class NewsData;

// The main menu. Scroll blocks are counted per requester: false adds one, true removes one.
struct OnMenuShown : ASignal<> {};
struct OnMenuHidden : ASignal<> {};
// The string identifies who blocks, so a requester must use the same text for both calls. After
// sending false twice it has to send true twice.
struct MainMenuChangeScrollableStateRequest : ASignal<std::string, bool> {};  // requester, request
struct MainMenuScrollRectDragBegin : ASignal<> {};
struct MainMenuScrollRectDragEnded : ASignal<float> {};             // velocity
struct MainMenuScrollRectScrollValueChanged : ASignal<float> {};    // value
struct MainMenuScrollValueChangedSignal : ASignal<float> {};        // value
struct MainMenuSelectedIndexChangedSignal : ASignal<int, bool> {};  // value, withNavigationButton
struct MainMenuDragEnded : ASignal<> {};
struct NavigationMenuItemClickedSignal : ASignal<int, bool> {};                       // index, isInstant
struct RequestChangeNavigationMenuItemExclamationVisibility : ASignal<int, bool> {};  // index, isVisible
struct RequestMainMenuOpenAnimation : ASignal<Action<>> {};                           // onComplete
// Has no callback, unlike the animated variant below, so a sender cannot pass on a follow-up step
// with it.
struct RequestInstantMainMenuCloseAnimation : ASignal<> {};
struct RequestMainMenuCloseAnimation : ASignal<Action<>> {};  // onComplete
struct RequestArrangeMainMenuPlayButtons : ASignal<> {};
struct RequestArrangeDoubleBoostIndicator : ASignal<> {};
struct AEventButtonExclamationStateChanged : ASignal<> {};
struct RequestMenuOptionsPopup : ASignal<> {};
struct UpdateOptionsPopup : ASignal<> {};
// nextAction, forceOpen, waitBackendResult, isActiveCloseButton
struct RequestUsernamePopup : ASignal<Action<>, bool, bool, bool> {};
struct UserNameSet : ASignal<std::string> {};  // username
struct RequestShowRateUsPopup : ASignal<> {};
struct RequestShowFeedbackPopup : ASignal<> {};
struct NewsDataFetched : ASignal<> {};
struct RequestShowNewsPopup : ASignal<> {};
struct NewsDataReadCountChanged : ASignal<> {};
// A shared pointer may point to a class that is only declared; code that reads the item needs the
// full definition.
struct NewsUIItemClicked : ASignal<std::shared_ptr<NewsData>> {};
struct ArrangeUITheme : ASignal<bool> {};  // shouldDisplayEndlessUI
