/*
 * Shows how far the win streak has come, dressed in the skin of the current level. The count comes
 * from LevelStartPopup::ShownWinStreak, so the ticks follow the same limits as the bar in the
 * start popup. Everything is set anew at each opening, and the three ways to close it that are
 * handled here share one method that also reports which button was used.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UILevelFontConstants.h"
#include "ui/framework/AWindowController.h"
#include "ui/level/hud/LevelSkin.h"
#include "ui/level/start/LevelStartPopup.h"
#include "ui/popups/BasePopupController.h"

namespace {

// Explains which boosters each step of the win streak gives, and ticks the steps that the player has reached.
class WinStreakInfoPopup : public AWindowController<> {
 public:
  Ref<BasePopupController> basePopupController;
  Ref<Engine::Label> descriptionText;
  // Stand for streaks of at least 1, 2 and 3.
  Ref<Object> firstCheckMarkGo, secondCheckMarkGo, thirdCheckMarkGo;
  Ref<Engine::Image> infoCellBgImage;
  Engine::Sprite normalLevelInfoCellBgSprite, hardLevelInfoCellBgSprite, veryHardLevelInfoCellBgSprite;
  Ref<Object> normalLevelInfoTextBgGo, hardLevelInfoTextBgGo, veryHardLevelInfoTextBgGo;

  // Replaces the inherited handling, so that a tap beside the window is reported under its own
  // button name.
  void On_BackgroundClickClose() override { Close(ClickButtonNames::ExitButtonBackground); }

 protected:
  void AddListeners() override {
    // Despite the button's name in the report, confirming just closes this window. It does not
    // start the level.
    basePopupController->ConfirmButtonClicked.Add(this, [this] { Close(ClickButtonNames::Play); });
    basePopupController->DeclineButtonClicked.Add(this, [this] { Close(ClickButtonNames::ExitButton); });
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    // A locked win streak counts as 0 and leaves all steps without a tick.
    ArrangeWinStreak(LevelStartPopup::ShownWinStreak());
    basePopupController->Show(false, "", false);
  }

 private:
  void Close(const char* buttonName) {
    UI_Close();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::WinstreakInfoPopup, buttonName);
  }

  void ArrangeWinStreak(int count) {
    const LevelSkin skin = CurrentSkin();
    const Game::Common::UILevelFontConstants& fonts = ConstantsManager::UILevelFontConstants();
    // At most one of the three text backgrounds is on. All three are set each time, so one left
    // over from an earlier skin goes off.
    normalLevelInfoTextBgGo->SetActive(skin == LevelSkin::Normal);
    hardLevelInfoTextBgGo->SetActive(skin == LevelSkin::Hard);
    veryHardLevelInfoTextBgGo->SetActive(skin == LevelSkin::VeryHard);
    infoCellBgImage->sprite =
        ForSkin(skin, normalLevelInfoCellBgSprite, hardLevelInfoCellBgSprite, veryHardLevelInfoCellBgSprite);
    // Only the material of the font changes with the skin; the text itself stays.
    descriptionText->material =
        ForSkin(skin, fonts.normalLevelFontMaterial, fonts.hardLevelFontMaterial, fonts.veryHardLevelFontMaterial);
    // The ticks add up: a streak of 2 ticks the first and second step, and one of 5 ticks all
    // three.
    firstCheckMarkGo->SetActive(count >= 1);
    secondCheckMarkGo->SetActive(count >= 2);
    thirdCheckMarkGo->SetActive(count >= 3);
  }

  BOOST_DESCRIBE_CLASS(WinStreakInfoPopup, (AWindowController<>),
                       (basePopupController, descriptionText, firstCheckMarkGo, secondCheckMarkGo, thirdCheckMarkGo,
                        infoCellBgImage, normalLevelInfoCellBgSprite, hardLevelInfoCellBgSprite,
                        veryHardLevelInfoCellBgSprite, normalLevelInfoTextBgGo, hardLevelInfoTextBgGo,
                        veryHardLevelInfoTextBgGo),
                       (), ())
};
ENGINE_COMPONENT(WinStreakInfoPopup);

}  // namespace
