/*
 * Declares the panel that follows a lost level, with its texts, boosters, hardness badge and the
 * place for offers. The window framework drives it through the protected overrides: listeners are
 * attached in AddListeners, content is filled at each opening, and animation and banners are
 * cleared at closing. The lost streak and the offers take turns, and the private methods keep to
 * that rule.
 */
#pragma once
#include "engine/skeleton/SkeletonGraphic.h"
#include "ui/framework/AWindowController.h"
#include "ui/level/end/WinStreakLostContent.h"
#include "ui/level/start/BoosterUIItem.h"
#include "ui/popups/BasePopupController.h"

// The panel after a lost level. The player retries, optionally with boosters, or returns to the menu.
class GameFailPanelController : public AWindowController<> {
 public:
  Ref<BasePopupController> basePopupController;  // confirm retries, close returns to the menu
  Ref<BoosterUIItem> rocketBoosterUIItem, bombBoosterUIItem, colorBlasterBoosterUIItem;
  Engine::LocalisedText levelString;
  Ref<Engine::SkeletonGraphic> heartBreakSpineGraphic;
  std::string heartBreakSpineAnimation;
  Engine::LocalisedText hardLevelHardnessLocalizedString, veryHardLevelHardnessLocalizedString;
  Ref<Engine::Image> levelHardnessBG;
  Ref<Engine::Label> levelHardnessLabelSkewText;
  // Its parent is the card that is hidden while another popup is open, so moving the header
  // elsewhere in the hierarchy changes what gets hidden.
  Ref<Object> basePopupHeaderRT;
  // The header is placed by difficulty, at one of these heights.
  float normalLevelHeaderPosY = 0, hardLevelHeaderPosY = 0, veryHardLevelHeaderPosY = 0;
  Ref<Engine::Image> levelFailedTextBG;
  Engine::Sprite levelFailedBGNormal, levelFailedBGHard, levelFailedBGVeryHard;
  // Handed with the position below to the banners, which are not children built by this panel.
  Ref<Object> offerBannersParentTransform;
  Vec2 offerBannersAnchoredPosition;
  Ref<Object> livesIcon;
  Ref<Engine::Label> livesText, boostersTitle;
  Ref<WinStreakLostContent> winStreakLostContent;
  // -1 switches this off; 0 is a real value and pretends that no streak was lost.
  int tempPreviousWinStreakCount = -1;  // for development: pretends that this streak was lost

  void On_BackgroundClickClose() override;
  // Replays the loss with tempPreviousWinStreakCount; a count of 0 or less is stored but plays
  // nothing.
  void PlayLostWinStreakAnimation();

 protected:
  void AddListeners() override;
  void On_UIOPen() override;
  void On_UIClose() override;

 private:
  void ArrangeHardness();
  // A null label means a level without a hardness badge.
  void ShowHardness(const Engine::Sprite& background, float headerPosY, const Engine::LocalisedText* label);
  void ShowLives();
  void ShowLossOrOffers();
  void ShowOffers();
  void OnInTransitionFinished();
  // `count` is the number of active popups that the signal reports; the card is visible only at 0.
  void OnPopupCountChanged(int count);
  void RetryButtonClicked();
  void Quit(const char* how);
  void OnOfferPurchaseCompleted();

  // PlayLostWinStreakAnimation is listed with the fields, so it can be found through reflection as
  // well.
  BOOST_DESCRIBE_CLASS(GameFailPanelController, (AWindowController<>),
                       (basePopupController, rocketBoosterUIItem, bombBoosterUIItem, colorBlasterBoosterUIItem,
                        levelString, heartBreakSpineGraphic, heartBreakSpineAnimation, hardLevelHardnessLocalizedString,
                        veryHardLevelHardnessLocalizedString, levelHardnessBG, levelHardnessLabelSkewText,
                        basePopupHeaderRT, normalLevelHeaderPosY, hardLevelHeaderPosY, veryHardLevelHeaderPosY,
                        levelFailedTextBG, levelFailedBGNormal, levelFailedBGHard, levelFailedBGVeryHard,
                        offerBannersParentTransform, offerBannersAnchoredPosition, livesIcon, livesText, boostersTitle,
                        winStreakLostContent, tempPreviousWinStreakCount, PlayLostWinStreakAnimation),
                       (), ())
};
