/*
 * Links team data, the team chat and the team panels through signal types. Chat messages travel as
 * shared pointers: loaded batches as a vector, and single messages one at a time when they are
 * received, changed or deleted. Panels and popups are requested through signals of their own.
 * Nothing is stored here, so a listener added after a dispatch does not get that message.
 */
#pragma once
#include <memory>
#include <vector>

#include "foundation/signals/Signals.h"

class ATeamChatMessage;
class TeamData;
class TeamLogoSelectionPopupProperties;

// Teams and their chat.
struct TeamInfoOpenRequested : ASignal<std::shared_ptr<TeamData>> {};
struct TeamRefreshPanelRequested : ASignal<> {};
struct TeamLockedPanelRequested : ASignal<> {};
struct TeamSuggestedDataUpdated : ASignal<> {};
struct TeamMyTeamPanelOpenRequested : ASignal<> {};
struct RequestShowTeamEditPopup : ASignal<std::shared_ptr<TeamData>> {};
struct TeamChatMessagesLoaded : ASignal<std::vector<std::shared_ptr<ATeamChatMessage>>> {};  // aTeamChatMessages
// aTeamChatMessages
struct TeamPreviousChatMessagesLoaded : ASignal<std::vector<std::shared_ptr<ATeamChatMessage>>> {};
// This and the next two signals share one payload type, so a handler with the same signature can
// serve them all but cannot tell from the message which one was dispatched.
struct TeamChatMessageReceived : ASignal<std::shared_ptr<ATeamChatMessage>> {};
struct TeamChatMessageDeleted : ASignal<std::shared_ptr<ATeamChatMessage>> {};
struct TeamChatMessageUpdated : ASignal<std::shared_ptr<ATeamChatMessage>> {};
struct TeamChatMessagesCleared : ASignal<> {};
struct TeamFreeLiveDataUpdated : ASignal<> {};
struct RequestChangeTeamLoadingPanelVisibleState : ASignal<bool> {};  // isVisible
struct TeamConnectionStatusUpdated : ASignal<> {};
struct TeamLeftOrKicked : ASignal<> {};
struct TeamJoined : ASignal<> {};
struct TeamRequestPlayGoldEarnAnimationFromHelp : ASignal<int, Ref<Object>> {};  // amount, buttonTransform
struct RequestShowTeamLogoSelectionPopup : ASignal<std::shared_ptr<TeamLogoSelectionPopupProperties>> {};
struct RequestShowTeamFreeLivesPopup : ASignal<> {};
struct TeamInfoClosedSignal : ASignal<> {};
struct MyPlayerTeamDataFilled : ASignal<> {};
// isTryUpdateAfterJoinOrCreate, showLoading, onComplete, forceUpdate
struct RequestUpdateTeamInformation : ASignal<bool, bool, Action<>, bool> {};
