/*
 * Joins the tutorials to the popups, buttons and pieces they involve, using signal types. Requests
 * start or hide a tutorial, and other signals report that a popup closed, a click continued it or
 * its state changed. Each signal has its own listeners, so a tutorial that waits for one step must
 * listen to exactly that type.
 */
#pragma once
#include <memory>

#include "foundation/signals/Signals.h"

class HighlighterProps;
class Piece;
class TutorialPopupProperties;
enum class TutorialType : int;
namespace Game::Enum {
// The signals below use this enum without its namespace, so an included header has to make
// Game::Enum visible.
enum class SuperPowerType : int;
}

// Tutorials.
struct BonusLevelTutorialPopupClosed : ASignal<> {};
struct OnNewElementPopupClosed : ASignal<> {};
struct ForcedTutorialFinishedSignal : ASignal<> {};
struct RequestSpecialForcedMechanicsTutorialSignal : ASignal<Ref<Piece>> {};
struct TutorialStateChanged : ASignal<bool, TutorialType> {};         // status, tutorialType
struct PropellerTutorialContinueClickedSignal : ASignal<Vec2Int> {};  // requestedLocation
struct TargetPanelTutorialContinueClicked : ASignal<> {};
struct MovePanelTutorialContinueClicked : ASignal<> {};
struct WinStreakTutorialRequested : ASignal<> {};
struct RequestShowSuperPowerUnlockedPopup : ASignal<SuperPowerType> {};
struct RequestProgressiveRewardsTutorial : ASignal<> {};
struct RequestShowTutorial : ASignal<std::shared_ptr<TutorialPopupProperties>> {};
struct RequestHideTutorial : ASignal<> {};
struct RequestPlayButtonTutorial : ASignal<> {};
struct RequestBoosterTutorialSignal : ASignal<> {};
struct ChangeSuperPowerButtonTypeForTutorial : ASignal<int, SuperPowerType> {};        // tutorialStep, superPowerType
struct MissionItemToggleOverrideSorting : ASignal<bool> {};                            // state
struct RequestPlayMissionItemTutorialHitParticle : ASignal<int> {};                    // itemId
// One signal covers both switching on and off, so listeners must check the flag before they use
// the props.
struct ToggleHighlighterSignal : ASignal<bool, std::shared_ptr<HighlighterProps>> {};  // toggle, props
struct DisableCharacterHighlighterSignal : ASignal<> {};
struct RequestShowConnectItemGameModeTutorialPopup : ASignal<> {};
struct RequestShowTeamUnlockedPopup : ASignal<> {};
