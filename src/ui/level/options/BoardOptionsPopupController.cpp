/*
 * Runs the in-level settings menu: four buttons that move out of the settings button and back into
 * it. AddListeners records the layout positions once, On_UIOPen animates from the folded point to
 * them and pauses the board, and OnClosePanel reverses the movement and resumes the board when it
 * ends. Both directions share _sequence, so starting one stops the other. The three option buttons
 * change the saved settings and apply them at once, while exit closes without folding and leaves
 * the board paused for the question that follows.
 */
#include <algorithm>
#include <vector>

#include "analytics/TallymetricEventHelper.h"
#include "board/play/BoardManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/Image.h"
#include "engine/data/CurveOf.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Tween.h"
#include "engine/tween/Tweens.h"
#include "foundation/enums/LevelDifficulty.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ObstacleSignals.h"
#include "guidance/audio/AudioOptions.h"
#include "guidance/haptics/HapticManager.h"
#include "player/GlobalSaveData.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/WindowProperties.h"
#include "ui/level/hud/LevelSkin.h"
#include "ui/widgets/controls/GenericButton.h"

namespace {

// Names the settings button that the options fan out from.
class BoardOptionsPopupControllerProperties : public WindowProperties {
 public:
  // Without a button the group keeps the place it already has.
  explicit BoardOptionsPopupControllerProperties(Ref<Object> settingsTransform = {})
      : settingsTransform(settingsTransform) {}

  Ref<Object> settingsTransform;
};

// The options in a level: four buttons that fan out from the settings button. The board is paused from the opening
// until they have folded in again, which after a tap on quit happens only when the player declines.
class BoardOptionsPopupController : public AWindowController<BoardOptionsPopupControllerProperties> {
 public:
  Ref<Object> groupContrainerTransform, settingsButtonContainer;
  Ref<Object> musicButtonContainer, soundButtonContainer, vibrationButtonContainer, exitButtonContainer;
  Ref<GenericButton> settingsButton, musicButton, soundButton, vibrationButton, exitButton;
  Engine::Ease buttonMoveAnimationCurve;
  Ref<Object> musicOff, soundOff, vibrationOff;
  Ref<Engine::Image> settingsIconBgImage, settingsIconImage;
  Engine::Sprite settingsBgIconNormalDiff, settingsBgIconHardDiff, settingsBgIconVeryHardDiff;
  Engine::Sprite normalLevelSettingsIconSprite, hardLevelSettingsIconSprite, veryHardLevelSettingsIconSprite;

  void On_BackgroundClickClose() override {
    OnClosePanel();
    SendClick(ClickButtonNames::ExitButtonBackground);
  }

  void OnLate() override { FollowSettingsButton(); }  // the window may be resized

 protected:
  void AddListeners() override {
    using This = BoardOptionsPopupController;
    settingsButton->Clicked.Add(this, &This::HandleEvent_SettingsButtonClicked);
    musicButton->Clicked.Add(this, &This::HandleEvent_MusicButtonClicked);
    soundButton->Clicked.Add(this, &This::HandleEvent_SoundButtonClicked);
    vibrationButton->Clicked.Add(this, &This::HandleEvent_VibrationButtonClicked);
    exitButton->Clicked.Add(this, &This::HandleEvent_ExitButtonClicked);
    // Exit has closed the window with the buttons still out and the board paused. When the player
    // declines to quit, this fold puts the buttons back and ends in the signal that resumes the
    // board.
    Signals::Get<UI::Popups::QuitDeclineSignal>().AddListener(this, &This::OnClosePanel);
    // The positions must be read here, before the first opening moves the buttons. A second run
    // would list the buttons twice and could take a folded position for an open one.
    _foldedPosition = settingsButtonContainer->GetTransform().LocalPosition();
    for (const Ref<Object>& container :
         {musicButtonContainer, soundButtonContainer, vibrationButtonContainer, exitButtonContainer}) {
      _fan.push_back({container, container->GetTransform().LocalPosition()});
      container->SetActive(false);
    }
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    FollowSettingsButton();
    // Difficulty B has no sprites of its own here, so the icon keeps the ones it has.
    if (CurrentDifficulty() != LevelDifficulty::B) {
      settingsIconBgImage->sprite =
          ForSkin(CurrentSkin(), settingsBgIconNormalDiff, settingsBgIconHardDiff, settingsBgIconVeryHardDiff);
      settingsIconImage->sprite = ForSkin(CurrentSkin(), normalLevelSettingsIconSprite, hardLevelSettingsIconSprite,
                                          veryHardLevelSettingsIconSprite);
    }
    UpdateOffMarks();
    // A fold may still be running. Its completion would hide the buttons and resume the board just
    // after this opening.
    _sequence.Kill();
    _sequence = Engine::Tweens::NewSequence();
    float seconds = 0;
    for (const auto& [container, position] : _fan) {
      container->SetActive(true);
      container->GetTransform().SetLocalPosition(_foldedPosition);
      // The tweens start together, but each takes 0.1 s longer than the one before: 0.1, 0.2, 0.3
      // and 0.4 s. This spreads the buttons although none has a delay.
      _sequence.Join(Engine::Tweens::MoveLocal(container, position, seconds += 0.1f).SetEase(buttonMoveAnimationCurve));
    }
    Signals::Get<UI::Panels::Board::BoardOptionsStateChangeSignal>().Dispatch(true);
  }

  // A fold that is cut short must not resume the board behind the quit popup.
  void On_UIClose() override { _sequence.Kill(); }

 private:
  // The open position is kept beside the button because the animation overwrites the one in the
  // transform.
  struct FanButton {
    Ref<Object> Container;
    Vec3 OpenPosition;
  };

  static void SendClick(const char* buttonName) {
    TallymetricEventHelper::SendClickEvent(GameScreenNames::BoardSettings, buttonName);
  }

  void FollowSettingsButton() {
    // World positions are used, since the two objects need not share a parent.
    if (const Ref<Object>& button = Properties().settingsTransform)
      groupContrainerTransform->GetTransform().SetPosition(button->GetTransform().Position());
  }

  void UpdateOffMarks() {
    musicOff->SetActive(!GlobalSaveData::_isMusicEnabled);
    soundOff->SetActive(!GlobalSaveData::_isSoundEnabled);
    vibrationOff->SetActive(!GlobalSaveData::_isVibrationEnabled);
  }

  // Folds the buttons from wherever they are now, then closes the window and resumes the board. It
  // serves taps on the settings button and the background as well as the declined quit question.
  void OnClosePanel() {
    const float way = _fan.front().OpenPosition.y - _foldedPosition.y;
    // The music button is measured because it is the first entry of _fan, whose open position
    // gives the full way. Changing the order in AddListeners means changing this line too.
    const float travelled = musicButtonContainer->GetTransform().LocalPosition().y - _foldedPosition.y;
    // A fold from halfway takes half the time: with the folded y at 0, the open y at -200 and the
    // button at -100, the result is 0.25 * -100 / -200 = 0.125 s. The signs cancel, so the fan may
    // open up or down. A curve that first swings back would give a negative time, which becomes 0,
    // and a way of 0 must not be divided by.
    const float seconds = way == 0 ? 0 : std::max(0.25f * travelled / way, 0.0f);
    _sequence.Kill();
    _sequence = Engine::Tweens::NewSequence();
    for (const FanButton& button : _fan)
      _sequence.Join(Engine::Tweens::MoveLocal(button.Container, _foldedPosition, seconds));
    // The board resumes last, when the buttons are hidden and the window has been told to close.
    // Killing the sequence drops this whole step.
    _sequence.OnComplete(this, [this] {
      for (const FanButton& button : _fan) button.Container->SetActive(false);
      UI_Close();
      Signals::Get<UI::Panels::Board::BoardOptionsStateChangeSignal>().Dispatch(false);
    });
  }

  void HandleEvent_SettingsButtonClicked() {
    OnClosePanel();
    SendClick(ClickButtonNames::ExitButton);
  }

  void HandleEvent_MusicButtonClicked() {
    // The toggle comes first, because the marks, the audio and the reported name all read the new
    // value. Turning music on therefore reports MusicOn.
    GlobalSaveData::ToggleMusic();
    UpdateOffMarks();
    ApplyMusicOption();
    SendClick(GlobalSaveData::_isMusicEnabled ? ClickButtonNames::MusicOn : ClickButtonNames::MusicOff);
  }

  void HandleEvent_SoundButtonClicked() {
    GlobalSaveData::ToggleSound();
    UpdateOffMarks();
    ApplySoundOption();
    SendClick(GlobalSaveData::_isSoundEnabled ? ClickButtonNames::SoundOn : ClickButtonNames::SoundOff);
  }

  void HandleEvent_VibrationButtonClicked() {
    GlobalSaveData::ToggleVibration();
    UpdateOffMarks();
    HapticManager::SetEnabled(GlobalSaveData::_isVibrationEnabled);
    SendClick(GlobalSaveData::_isVibrationEnabled ? ClickButtonNames::HapticOn : ClickButtonNames::HapticOff);
  }

  // Leaves out OnClosePanel on purpose, as its completion would resume the board. The CI
  // difficulty sends a skip signal in place of the one that opens the quit question.
  void HandleEvent_ExitButtonClicked() {
    UI_Close();
    if (CurrentDifficulty() == LevelDifficulty::CI)
      Signals::Get<ConnectItemGameModeSkipClicked>().Dispatch();
    else
      Signals::Get<UI::Panels::Board::BoardOptionsExitSignal>().Dispatch();
    SendClick(ClickButtonNames::QuitLevelButton);
  }

  // Filled once in AddListeners and not changed later; OnClosePanel needs at least one entry.
  std::vector<FanButton> _fan;
  Vec3 _foldedPosition;
  // The fan or the fold, whichever was started last.
  Engine::Sequence _sequence;

  using Base = AWindowController<BoardOptionsPopupControllerProperties>;
  BOOST_DESCRIBE_CLASS(BoardOptionsPopupController, (Base),
                       (groupContrainerTransform, settingsButtonContainer, musicButtonContainer, soundButtonContainer,
                        vibrationButtonContainer, exitButtonContainer, settingsButton, musicButton, soundButton,
                        vibrationButton, exitButton, buttonMoveAnimationCurve, musicOff, soundOff, vibrationOff,
                        settingsIconBgImage, settingsIconImage, settingsBgIconNormalDiff, settingsBgIconHardDiff,
                        settingsBgIconVeryHardDiff, normalLevelSettingsIconSprite, hardLevelSettingsIconSprite,
                        veryHardLevelSettingsIconSprite),
                       (), ())
};
ENGINE_COMPONENT(BoardOptionsPopupController);

const ScreenRoute BoardOptionsRoute =
    ScreenRoute::Handle<SuperPowerPanelSettingClickSignal>([](UIFrame& frame, const Ref<Object>& settingsButton) {
      if (BoardManager::Instance() && BoardManager::Instance()->CanSwitchBoardState())
        frame.OpenWindow("BoardOptionsPopup", std::make_shared<BoardOptionsPopupControllerProperties>(settingsButton));
    });

}  // namespace
