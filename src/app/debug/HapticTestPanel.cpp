/*
 * Gives developers a popup that fires single haptic effects, and debug options for the sound
 * volume and the haptic settings. The haptic-test button only dispatches a request signal, which
 * the route ties to the panel. The popup's buttons call the tests of HapticManager directly, while
 * the other options read and write static settings that the audio and haptic code shares.
 */
#include "engine/assets/RegisterComponent.h"
#include "engine/device/DebugOption.h"
#include "foundation/signals/ScreenSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/popups/BasePopupController.h"

// A developer's popup with one button for each haptic effect.
class HapticTestPanel : public AWindowController<WindowProperties> {
 public:
  // These fields are named again in BOOST_DESCRIBE_CLASS below, so a renamed one must be changed
  // there too.
  Ref<BasePopupController> basePopupController;
  Ref<GenericButton> softButton, lightButton, mediumButton, heavyButton;

 protected:
  void AddListeners() override {
    basePopupController->ConfirmButtonClicked.Add(this, [] { HapticManager::TransientHapticTest(); });
    basePopupController->DeclineButtonClicked.Add(this, &HapticTestPanel::UI_Close);
    softButton->Clicked.Add(this, [] { HapticManager::SoftImpactTest(); });
    lightButton->Clicked.Add(this, [] { HapticManager::LightImpactTest(); });
    mediumButton->Clicked.Add(this, [] { HapticManager::MediumImpactTest(); });
    heavyButton->Clicked.Add(this, [] { HapticManager::HeavyImpactTest(); });
  }
  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    basePopupController->Show(true, "", false);
  }

 private:
  using Base = AWindowController<WindowProperties>;
  BOOST_DESCRIBE_CLASS(HapticTestPanel, (Base),
                       (basePopupController, softButton, lightButton, mediumButton, heavyButton), (), ())
};
ENGINE_COMPONENT(HapticTestPanel);

using Engine::DebugOption;

namespace {

const ScreenRoute HapticTestRoute = ScreenRoute::Open<RequestTestHapticPopup>("HapticTestPanel");

void SetSoundVolume(float decibels) {
  // Stored first, so the option reads the new value back even when there is no audio manager or
  // sound controller to pass it on to.
  AudioConstants::SoundMixerValue = decibels;
  const Ref<AudioManager>& audio = AudioManager::Instance();
  if (audio && audio->SoundController) audio->SoundController->UpdateAudioMixerValue(decibels);
}

// Both lambdas keep a reference to the variable, so it must outlive the option. The callers pass
// static members of HapticManager, which do.
DebugOption HapticNumber(const char* name, int& variable) {
  return DebugOption::Number(
      "Sound and haptics", name, 0, 50, [&variable] { return variable; }, [&variable](int value) { variable = value; });
}

const DebugOption feedbackOptions[] = {
    DebugOption::Real(
        "Sound and haptics", "sound-decibels", -80, 20, 1, [] { return AudioConstants::SoundMixerValue; },
        SetSoundVolume),
    DebugOption::Button("Sound and haptics", "haptic-test", [] { Signals::Get<RequestTestHapticPopup>().Dispatch(); }),
    HapticNumber("haptic-count", HapticManager::VibrateCount),
    HapticNumber("haptic-delay", HapticManager::VibrateDelay),
    DebugOption::Real("Sound and haptics", "haptic-amplitude", 0, 1, 0.1f, HapticManager::Amplitude),
    DebugOption::Real("Sound and haptics", "haptic-frequency", 0, 1, 0.1f, HapticManager::Frequency),
};

}  // namespace
