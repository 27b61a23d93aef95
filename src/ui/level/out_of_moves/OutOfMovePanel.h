/*
 * Declares a window whose public half is a set of references to buttons, labels, images and
 * containers, and whose private half is handlers, view helpers and a little state. The references
 * are described to Boost.Describe, so code that walks the description can reach them by name,
 * while the flags, the offered move count and the tween stay out of it. A continue can come from
 * gold, an ad or an offer purchase, and each has its own handler. Giving up is kept apart from
 * these, with a flag and a signal of its own.
 */
#pragma once
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Tween.h"
#include "foundation/signals/Signals.h"
#include "ui/framework/AWindowController.h"
#include "ui/level/hud/OpenMissions.h"
#include "ui/level/lose/LoseContentChain.h"
#include "ui/popups/BasePopupController.h"
#include "ui/widgets/controls/GenericButton.h"

namespace UI::Panels::Board {

// Offers more moves for gold or for a rewarded ad when the moves have run out. Closing it loses the level.
class OutOfMovePanel : public AWindowController<> {
 public:
  Ref<BasePopupController> basePopupController;
  Engine::LocalisedText titleLocalizedString, continueDescription, continuePuzzleDescription;
  Ref<GenericButton> goldButton, continueWithGoldButton, continueWithAdButton;
  Ref<Engine::Label> goldAmount, continueButtonGoldAmountText, countWithAdMoveCountText, infoText;
  Ref<Engine::Image> continueWithGoldButtonOuterImage, continueWithAdButtonOuterImage;
  Ref<Object> continueWithGoldButtonDefaultInnerContainer, continueWithGoldButtonFreePlayContainer,
      continueWithGoldButtonFreePlayContainerHandTutorial, continueWithAdButtonContainer;
  // 225 is just the starting value. The field is public and described, so code that fills
  // described fields can replace it.
  float doubleContinueButtonBasePopupControllerContainerSizeDeltaYAdditionAmount = 225;

  // What a continue gives: moves alone, or with one or two special pieces.
  Ref<Object> extraMoveContent, extraMoveContentSingle, extraMoveContentDouble, extraMoveContentTriple;
  // Each layout has its own label for the moves, so the text has to go to the label of the layout
  // that is shown. The pictures follow the number of pieces: none for the single layout, one for
  // the double and two for the triple.
  Ref<Engine::Label> extraMoveAmountText, extraMoveAmountTextDouble, extraMoveAmountTextTriple;
  Ref<Engine::Image> extraMoveAdditionalItemImageForDouble, extraMoveAdditionalItemImageForTripleFirst,
      extraMoveAdditionalItemImageForTripleSecond;

  Ref<OpenMissions> openMissions;
  Ref<LoseContentChain> loseContents;
  Ref<Object> offerBannersParentTransform;
  Vec2 offerBannersAnchoredPosition;

  // The player has given up, and the panel is gone.
  struct OutOfMovePanelClosed : ASignal<> {
    // The signal has no arguments, so a listener learns that the panel was given up but gets no
    // level or move count with it.
    OutOfMovePanelClosed() : ASignal(Inside::AClass) {}
  };

  void On_BackgroundClickClose() override;
  bool OnBackKey() override;

 protected:
  void AddListeners() override;
  void On_UIOPen() override;
  void On_UIClose() override;

 private:
  void UpdateOfferedMoveCount();
  void ArrangeExtraMoveContents();
  void CheckShowRewardedAd();
  void ArrangeButtonDifficultyOutlines();
  void ArrangeFreeContinue();
  void ArrangeOfferBanners();
  void SetInteractableContinueButtons(bool interactable);
  bool IsFreeContinueForced() const;

  void HandleEvent_OnContinueWithGoldButtonClicked();
  void HandleEvent_OnContinueWithAdButtonClicked();
  void HandleEvent_OnCloseButtonClicked();
  // The end of an ad and its having been watched are separate facts: the call can arrive with
  // false, and a reward must depend on the flag and not on the call alone.
  void OnAdFinished(bool isWatched);
  void OnOfferPurchaseCompleted();
  void OnGoldButtonClicked();
  void OnPlayerGoldChanged();
  void OnTransitionFinished();
  void CloseAfterContinue();

  bool _isClosed = false;             // by the player, who gives up
  bool _watchAdForExtraMove = false;  // in this level
  bool _isFreePlayOnActive = false;
  int _offeredMoveCount = 0;
  // Held as a member so that the running delay can still be reached after the method that started
  // it has returned.
  Engine::Tween _handDelay;

  // The three lists after the base are the public, protected and private members. A new public
  // reference has to be added to the first list as well, or code that goes by the description will
  // not find it. The last two are empty, which keeps the run-time state out of reach of such code.
  BOOST_DESCRIBE_CLASS(OutOfMovePanel, (AWindowController<>),
                       (basePopupController, titleLocalizedString, continueDescription, continuePuzzleDescription,
                        goldButton, continueWithGoldButton, continueWithAdButton, goldAmount,
                        continueButtonGoldAmountText, countWithAdMoveCountText, infoText,
                        continueWithGoldButtonOuterImage, continueWithAdButtonOuterImage,
                        continueWithGoldButtonDefaultInnerContainer, continueWithGoldButtonFreePlayContainer,
                        continueWithGoldButtonFreePlayContainerHandTutorial, continueWithAdButtonContainer,
                        doubleContinueButtonBasePopupControllerContainerSizeDeltaYAdditionAmount, extraMoveContent,
                        extraMoveContentSingle, extraMoveContentDouble, extraMoveContentTriple, extraMoveAmountText,
                        extraMoveAmountTextDouble, extraMoveAmountTextTriple, extraMoveAdditionalItemImageForDouble,
                        extraMoveAdditionalItemImageForTripleFirst, extraMoveAdditionalItemImageForTripleSecond,
                        openMissions, loseContents, offerBannersParentTransform, offerBannersAnchoredPosition),
                       (), ())
};

}  // namespace UI::Panels::Board
