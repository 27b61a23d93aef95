/*
 * Declares the messages between the board, its panels and the popups at a level's end as empty
 * types, with their values given as ASignal arguments. Button clicks, requests and finished
 * animations each have a type of their own, even where the arguments are equal. The signals of
 * single panels and popups sit in nested namespaces, which keeps their short names apart from the
 * global ones.
 */
#pragma once
#include "foundation/signals/Signals.h"

enum class CharacterInGameSpineType : int;
namespace Game::Enum {
// The signals below use this name without its namespace, so an included header has to make
// Game::Enum visible at global scope.
enum class SuperPowerType : int;
}

// Screens over the board and at the end of a level.
struct BoardGamePlayWindowTopPartAnimFinishedSignal : ASignal<> {};
struct BoardGamePlayWindowBottomPartAnimFinishedSignal : ASignal<> {};
struct RequestBoardGamePlayWindowOverrideSorting : ASignal<bool> {};          // isEnabled
struct RequestBoardGamePlayWindowPortraitOverrideSorting : ASignal<bool> {};  // overrideSorting
struct BoardManagerRequestTapToSkipPanel : ASignal<> {};
struct ShowLast5MoveFlagRequestSignal : ASignal<> {};
struct RequestInGameCharacterPanicAnimation : ASignal<> {};
struct RequestCharacterInGameAnimation : ASignal<CharacterInGameSpineType> {};
struct SetOutOfMovePanelDelay : ASignal<float> {};  // delay
struct RequestRewardPanelSignal : ASignal<> {};
struct RequestSuperPowerPanelClose : ASignal<> {};
struct SuperPowerExitSignal : ASignal<> {};
struct SuperPowerPanelButtonClickSignal : ASignal<SuperPowerType> {};
// Passes the object itself and not a position, so a receiver can read where it is when it handles
// the signal.
struct SuperPowerPanelSettingClickSignal : ASignal<Ref<Object>> {};     // settingsTransform
struct SuperPowerCountUpdatedSignal : ASignal<SuperPowerType, int> {};  // updatedSuperPowerType, amount
// Carries the same type as the click signal of the panel; a receiver of one does not thereby get
// the other.
struct SuperPowerBuySignal : ASignal<SuperPowerType> {};
struct RequestPropellerContainerSetActive : ASignal<bool> {};  // state
// Shares its flag with the signal below, but the two are separate types and have to be sent
// separately.
struct NoMoreLivesRefillSignal : ASignal<bool> {};             // isRefillToStartGameplay
struct SetNoMoreLivesPopupRefillAction : ASignal<bool> {};     // isRefillToStartGameplay
struct RequestShowNoMoreLivesPopup : ASignal<> {};
struct RequestMenuRewardsInterrupt : ASignal<> {};
namespace UI::Panels::Board {
struct BoardOptionsStateChangeSignal : ASignal<bool> {};  // state
struct BoardOptionsExitSignal : ASignal<> {};
struct FailPanelQuitSignal : ASignal<> {};
struct FailPanelRetrySignal : ASignal<> {};
struct LoseProgressQuitSignal : ASignal<> {};
}  // namespace UI::Panels::Board
namespace UI::Panels::Board::LoseContents {
struct LoseWinStreakPopupClosed : ASignal<> {};
}  // namespace UI::Panels::Board::LoseContents
namespace UI::Popups {
struct QuitConfirmSignal : ASignal<> {};
struct QuitDeclineSignal : ASignal<> {};
}  // namespace UI::Popups
