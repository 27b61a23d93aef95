/*
 * Shows a popup that invites the player into the endless league scene. The route at the end ties
 * RequestShowEndlessLeagueUnlockPopup to the popup's screen, so that signal opens it. Each opening
 * puts the two spine items back in their starting pose and picks the text, and from there the
 * player either just closes the popup or closes it and asks for the scene.
 */
#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "meta/scenes/items/EndlessLeagueMetaSceneSpineItem.h"
#include "social/leaderboards/EndlessLeagueSaveData.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/popups/BasePopupController.h"

namespace {

// Introduces the endless league in front of the closed gates of its arena, and leads inside.
class EndlessLeagueUnlockPopup : public AWindowController<> {
 public:
  Ref<BasePopupController> basePopupController;
  Ref<GenericButton> continueButton;
  Ref<EndlessLeagueMetaSceneSpineItem> endlessLeagueBgMetaSceneSpineItem, endlessLeagueArenaMetaSceneSpineItem;
  Ref<Engine::Label> infoText;
  Engine::LocalisedText infoLocalizedString;
  Engine::LocalisedText infoLongLocalizedString;  // for players who know the arena and want to read the rules

 protected:
  void AddListeners() override {
    continueButton->Clicked.Add(this, [this] {
      // The popup closes before the request goes out, so the scene is not asked for while this
      // screen is still meant to stay. Declining does only the closing.
      UI_Close();
      Signals::Get<RequestEndlessLeagueEnterMetaScene>().Dispatch();
    });
    basePopupController->DeclineButtonClicked.Add(this, &EndlessLeagueUnlockPopup::UI_Close);
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    basePopupController->Show(true, "", true);
    constexpr int GatesStep = 0, ArenaStep = 1;
    // Both items hold a still frame: the background the first of step 1, the arena the first of
    // step 0.
    endlessLeagueBgMetaSceneSpineItem->PlayFirstFrameOnly(ArenaStep);
    endlessLeagueArenaMetaSceneSpineItem->PlayFirstFrameOnly(GatesStep);
    infoText->text =
        EndlessLeagueSaveData::IsEndlessLeagueMetaSceneEntered ? infoLongLocalizedString : infoLocalizedString;
  }

 private:
  BOOST_DESCRIBE_CLASS(EndlessLeagueUnlockPopup, (AWindowController<>),
                       (basePopupController, continueButton, endlessLeagueBgMetaSceneSpineItem,
                        endlessLeagueArenaMetaSceneSpineItem, infoText, infoLocalizedString, infoLongLocalizedString),
                       (), ())
};
ENGINE_COMPONENT(EndlessLeagueUnlockPopup);

const ScreenRoute EndlessLeagueUnlockRoute =
    ScreenRoute::Open<RequestShowEndlessLeagueUnlockPopup>("EndlessLeague_EnterPopUp");

}  // namespace
