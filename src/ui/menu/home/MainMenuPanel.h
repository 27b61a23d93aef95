/*
 * Declares the home page component, which holds references to the parts of the page and offers
 * some of them to the rest of the game. Other code asks through the static accessors and so needs
 * no reference to the page itself. The page changes through the base class's open and close hooks
 * and through signals, whose handlers are private. The two handles at the end keep the league
 * countdown and the skip button's reveal, so that each can be stopped before it is started again.
 */
#pragma once
#include "engine/canvas/Image.h"
#include "engine/tween/Tween.h"
#include "events/framework/EventTypes.h"
#include "foundation/enums/RewardTypes.h"
#include "ui/menu/pager/AMainMenuPanelController.h"
#include "ui/widgets/controls/GenericButton.h"

// Declared by name only, so that including this header does not pull in theirs. Code that uses
// what an accessor returns has to include the class's own header.
class AEventButton;
class AFloatingRewardControllerBase;
class DoubleBoostMenuItemAnimator;
class MainMenuFloatingButtonController;
class MainMenuLeagueButton;
class MainMenuMetaButton;
class MainMenuPanelInTransition;
class MainMenuPanelOutTransition;
class MainMenuPlayButton;
class ProgressiveEventBar;
namespace UI::Widgets::Menu {
class CurrencyHudWidget;
}

// The home page: the scene, the currency bar, the play buttons and the floating event buttons.
class MainMenuPanel : public AMainMenuPanelController {
 public:
  Ref<MainMenuFloatingButtonController> mainMenuFloatingButtonController;
  Ref<UI::Widgets::Menu::CurrencyHudWidget> currencyHudWidget;
  Ref<GenericButton> menuOptionsButton;
  Ref<Object> metaSceneSpineControllersParent, endlessLeagueMetaSceneSpineControllersParent;
  Ref<Engine::Image> metaSceneBgImage;
  Ref<Object> metaSceneBgFxOverlayContainer;
  // This button and the group below exclude each other: ArrangePlayButtons switches one on and the
  // other off.
  Ref<MainMenuPlayButton> singlePlayButtonContainer;  // used while the meta game is off
  Ref<Object> multipleButtonContainer;                // holds the next three
  Ref<MainMenuPlayButton> playButtonContainer;
  // Within the group, this button and the league button are never switched on together.
  Ref<MainMenuMetaButton> metaButtonContainer;
  Ref<MainMenuLeagueButton> endlessLeagueButtonContainer;
  Ref<MainMenuPanelInTransition> mainMenuPanelInTransition;
  Ref<MainMenuPanelOutTransition> mainMenuPanelOutTransition;
  Ref<GenericButton> metaSceneReplaySkipButton;
  // Hidden when the skip button appears, then scaled up from zero. The button takes taps when that
  // is done.
  Ref<Object> metaSceneReplaySkipButtonTextTransform;

  // All the static accessors give null while there is no home page.
  static MainMenuPanel* Instance() { return _instance.Get(); }

  // Where the meta scenes are shown.
  static Object* MetaSceneSpineControllersParentTransform();
  static Object* EndlessLeagueMetaSceneSpineControllersParentTransform();
  static Object* MetaSceneBgFxOverlayTransform();
  static Engine::Image* MetaSceneBgImage();

  // What tutorials point at.
  static Object* MetaSceneButtonRectTransform();
  static Object* MetaSceneExclamationRectTransform();
  static Object* SinglePlayButtonContainerRectTransform();
  static Object* PlayButtonContainerRectTransform();

  // Where rewards fly to.
  static Object* MetaProgressBarFxTransform();
  // Follows the current layout, so ask again after a rearrangement.
  static Object* GetActivePlayButton();
  static Object* GetDoubleBoosterMenuItem();
  static DoubleBoostMenuItemAnimator* GetDoubleBoostMenuItemAnimator();
  static Object* GetGoldIconTransform();
  static Object* GetStarIconTransform();
  static Object* GetHealthIconTransform();

  // What features have added with a HomePageElement.
  static AEventButton* GetEventButton(KnotwellEventType type);
  // Works from the reward type and not from the page's fields. Null, with an error in the log,
  // when no controller has that type.
  static AFloatingRewardControllerBase* GetFloatingRewardController(Game::MenuRewards::MenuRewardsType type);
  // Null also when the top bar has no such bar at the moment.
  static ProgressiveEventBar* GetProgressiveEventBar();

  void OnCreated() override;
  void OnDisabled() override;

 protected:
  void AddListeners() override;
  void On_UIOPen() override;
  void On_UIClose() override;
  void OnMainMenuSelectedIndexChanged(bool withNavigationButton) override;

 private:
  void Refresh();
  void ArrangePlayButtons();
  // Reads the active flags that ArrangePlayButtons sets, and is null if neither layout is on.
  MainMenuPlayButton* ShownPlayButton() const;
  void RestartLeagueTimer();
  Engine::Task<> RunLeagueTimer();
  void ArrangeDoubleBoostIndicator();
  void UpdateDoubleBoostTimer();
  void ShowReplaySkipButton(bool isShown);

  // Set by the first page to be created. Later ones see it and destroy themselves.
  static inline Ref<MainMenuPanel> _instance;
  // Handle of the one running countdown, needed to stop it on closing and before a restart.
  Engine::Routine _leagueTimer;
  // Kept so that a new call can kill a reveal that is still waiting or growing.
  Engine::Tween _replaySkipReveal;

  // Makes the listed fields known by name to code that works through Boost.Describe. A new field
  // stays unknown to such code until it is added here.
  BOOST_DESCRIBE_CLASS(MainMenuPanel, (AMainMenuPanelController),
                       (mainMenuFloatingButtonController, currencyHudWidget, menuOptionsButton,
                        metaSceneSpineControllersParent, endlessLeagueMetaSceneSpineControllersParent, metaSceneBgImage,
                        metaSceneBgFxOverlayContainer, singlePlayButtonContainer, multipleButtonContainer,
                        playButtonContainer, metaButtonContainer, endlessLeagueButtonContainer,
                        mainMenuPanelInTransition, mainMenuPanelOutTransition, metaSceneReplaySkipButton,
                        metaSceneReplaySkipButtonTextTransform),
                       (), ())
};
