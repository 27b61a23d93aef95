// STAND-IN: the screens of the meta scenes. Whoever builds one deletes its line here, and the file with the last line.
#include "foundation/signals/MetaSceneSignals.h"
#include "ui/framework/ScreenRoute.h"

const ScreenRoute MetaSceneStandInRoutes[] = {
    ScreenRoute::StandIn<DialogueSceneRequested>("DialoguePopup"),
    ScreenRoute::StandIn<ShowMetaSceneTaskPopupRequested>("MetaSceneTaskPopup"),
    ScreenRoute::StandIn<ShowMetaSceneNotEnoughStarPopupRequested>("MetaSceneNotEnoughStarPopup"),
    ScreenRoute::StandIn<RequestMetaSceneUnlockNextChapterPopup>("MetaSceneUnlockNextChapterPopup"),
    ScreenRoute::StandIn("MetaScenesAreNeededToBeCompletedPopup"),
    ScreenRoute::StandIn("MetaSceneLoadingPanel"),
    // The callers of these two wait for the screen to close, so they are answered at once.
    ScreenRoute::Handle<ShowCutSceneRequested>([](UIFrame&) { Signals::Get<CutSceneClosed>().Dispatch(); }),
    ScreenRoute::Handle<RequestMetaSceneCompletedPopup>([](UIFrame&, const Action<>& onComplete) { onComplete(); }),
};
