/*
 * Lets components ask for screens, popups, loading windows and input blocks without knowing who
 * provides them. A sender dispatches a request with a name or a properties object, and whoever
 * listens to that type acts on it during the call. Other signals report back, such as the popup
 * count or a timeout. No state is kept here.
 */
#pragma once
#include <memory>
#include <string>

#include "foundation/signals/Signals.h"

class ConfirmationPopupProperties;
class ExplanationMiniPopupProperties;
class HintLoadingWindowProperties;
class IIndependentUIProperties;
class InternetNeededPopupProperties;
class WindowProperties;
namespace Brivanta::UI::Widgets {
// The declaration has to stand in the class's own namespace; at global scope it would declare a
// different class.
class GenericButton;
}

// Opening screens and popups. Input blocks are counted per requester: true adds one, false removes one.
namespace UI::Framework {
// The namespace becomes part of the name in Hash(), which is "UI.Framework.NewWindowIsOpened".
struct NewWindowIsOpened : ASignal<> {};
}  // namespace UI::Framework
struct UIFrameCreated : ASignal<> {};
struct UIFrameInputBlocked : ASignal<bool> {};                                         // isBlocked
// Each true needs a false with the same requester text. Two trues and one false from one requester
// leave one block.
struct UIManagerChangeUserInputBlocking : ASignal<std::string, bool> {};               // requester, request
struct UIManagerRequestOpenScreen : ASignal<std::string> {};                           // screenName
struct RequestShowPopup : ASignal<std::string, std::shared_ptr<WindowProperties>> {};  // popupName, windowProperties
// uiName, properties
struct RequestIndependentUIShow : ASignal<std::string, std::shared_ptr<IIndependentUIProperties>> {};
struct RequestIndependentUIHide : ASignal<std::string> {};  // uiName
struct RequestLoadingPopup : ASignal<std::string> {};       // requester
struct RequestCloseLoadingPopup : ASignal<std::string> {};  // requester
struct LoadingPopupTimedOut : ASignal<> {};
struct ActivePopupCountChanged : ASignal<int> {};  // activePopupCount
struct RequestInTransitionDelay : ASignal<> {};
struct RequestDialogPanel : ASignal<std::string> {};  // text
struct RequestShowConfirmationPopup : ASignal<std::shared_ptr<ConfirmationPopupProperties>> {};
struct RequestShowInternetNeededPopup : ASignal<std::shared_ptr<InternetNeededPopupProperties>> {};
struct RequestShowExplanationMiniPopup : ASignal<std::shared_ptr<ExplanationMiniPopupProperties>> {};
struct RequestHideExplanationMiniPopup : ASignal<> {};
struct TooltipPopupRequestingButtonClickedDown : ASignal<Ref<Brivanta::UI::Widgets::GenericButton>> {};
struct RequestShowHintLoadingWindow : ASignal<std::shared_ptr<HintLoadingWindowProperties>> {};
struct RequestHideHintLoadingWindow : ASignal<> {};
struct RequestShowForceUpdateNeeded : ASignal<> {};
struct RequestTestHapticPopup : ASignal<> {};
struct ShowDarkenBgSignal : ASignal<> {};
struct HideDarkenBgSignal : ASignal<> {};

// Shows a short text over the screen for a moment.
inline void ShowInfoDialog(const std::string& text) { Signals::Get<RequestDialogPanel>().Dispatch(text); }
