/*
 * Declares the messages about the meta scenes, their tasks, dialogues and loading panels as empty
 * types, with their values given as ASignal arguments. Requests and reports of the same step are
 * separate types. Popups get their properties through shared pointers, so these classes need only
 * be declared here.
 */
#pragma once
#include <memory>

#include "foundation/signals/Signals.h"

class MetaSceneInformation;
class MetaScenePopupProperties;
class MetaSceneTaskPopupProperties;
namespace Game::MetaScene::DialogueSystem {
// Declared in its own namespace, because a declaration at global scope would introduce a different
// class.
class Dialogue;
}

// The meta scenes, which the player decorates with stars.
struct ShowMetaSceneTaskPopupRequested : ASignal<std::shared_ptr<MetaSceneTaskPopupProperties>> {};
struct MetaSceneResetted : ASignal<> {};
struct MetaSceneTaskInformationChanged : ASignal<> {};
struct DialogueSceneRequested : ASignal<Ref<Game::MetaScene::DialogueSystem::Dialogue>> {};
struct MetaSceneTaskCompleted : ASignal<int> {};  // taskId
struct ShowMetaSceneNotEnoughStarPopupRequested : ASignal<> {};
struct MetaSceneIndexChanged : ASignal<> {};
// Carries the same task id as MetaSceneTaskCompleted, but asks for the completion instead of
// reporting it. Mixing up the two would compile.
struct RequestMetaSceneTaskComplete : ASignal<int> {};  // taskId
// metaSceneInformation, onComplete, container
struct RequestDiaryPanelMetaScene : ASignal<std::shared_ptr<MetaSceneInformation>, Action<>, Ref<Object>> {};
struct RequestMetaScenePopup : ASignal<std::shared_ptr<MetaScenePopupProperties>> {};
struct RequestMetaSceneCompletedPopup : ASignal<Action<>> {};                // onComplete
struct RequestMetaSceneUnlockNextChapterPopup : ASignal<bool> {};            // isNextMetaSceneReady
struct RequestChangeMetaNextChapterParticleDisplayState : ASignal<bool> {};  // state
struct MetaSceneInitialLoadingCompleted : ASignal<> {};
// The flag comes first, then the callback. A sender with nothing to do afterwards still has to
// supply a value for it.
struct RequestMainMenuPanelMetaSceneProgress : ASignal<bool, Action<>> {};  // shouldAnimate, onComplete
struct RequestShowMetaSceneLoadingPanel : ASignal<> {};
struct RequestHideMetaSceneLoadingPanel : ASignal<> {};
struct RequestChangeVisibilityMetaSceneReplaySkipButton : ASignal<bool> {};  // state
struct MetaSceneReplaySkipButtonClicked : ASignal<> {};
struct ShowCutSceneRequested : ASignal<> {};
struct CutSceneClosed : ASignal<> {};
struct RequestEndlessLeagueEnterMetaScene : ASignal<> {};
struct EndlessLeagueEntranceFinished : ASignal<> {};
struct RequestSwitchToNormalMetaScenesFromEndlessMetaScene : ASignal<> {};
namespace UI::FX {
// Gives only the starting point, so a receiver has to know the target of the particle itself.
struct PlayMetaProgressTrailParticle : ASignal<Vec3> {};  // from
struct MetaProgressTrailParticleCompleted : ASignal<> {};
}  // namespace UI::FX
