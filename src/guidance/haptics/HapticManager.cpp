/*
 * Passes haptic requests on to the current Haptics object of the device. Button clicks arrive
 * through the listener added in OnCreated, other callers use the static functions, and OnPaused
 * releases the device object and sets it up again afterwards.
 */
#include "guidance/haptics/HapticManager.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/device/Haptics.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/utils/Texts.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "ui/widgets/controls/GenericButton.h"

ENGINE_COMPONENT(HapticManager);

using Engine::Haptics;

void HapticManager::OnCreated() {
  GenericButton::OnGenericButtonClicked.Add(this, [](const std::string& buttonId) { OnButtonClicked(buttonId); });
  _isAdvanced = Haptics::Current().Initialize();
}

void HapticManager::OnButtonClicked(const std::string& buttonId) {
  FakeButtonClickRequested(Game::Common::Utils::GetButtonClickTypeFromButtonID(buttonId));
}

void HapticManager::FakeButtonClickRequested(Game::Enum::ButtonClickType type) {
  if (type != Game::Enum::ButtonClickType::None) Haptics::Current().LightImpact();
}

void HapticManager::PlayPreset(HapticPreset preset) { Haptics::Current().Outcome(preset == HapticPreset::Success); }

void HapticManager::SetEnabled(bool isEnabled) { Haptics::Current().isEnabled = isEnabled; }

void HapticManager::OnPaused(bool isPaused) {
  // If the first Initialize returned false, pausing and resuming have no effect until the remote
  // config has loaded.
  if (!_isAdvanced && !MarketingSDK::RemoteConfig().IsLoadingCompleted()) return;
  if (isPaused) return Haptics::Current().Release();
  // With vibration switched off, the haptics stay released after a pause.
  if (!GlobalSaveData::_isVibrationEnabled) return;
  Haptics::Current().Initialize();
  SetEnabled(true);
}

void HapticManager::TransientHapticTest() {
  const auto pulse = [] { Haptics::Current().Pulse(Amplitude, Frequency); };
  if (VibrateCount <= 1 || VibrateDelay == 0) return pulse();
  // With the default values the three pulses come after 0, 0.08 and 0.16 s.
  for (int i = 0; i < VibrateCount; ++i)
    Game::Common::Utils::DelayedCall(static_cast<float>(i * VibrateDelay) * 0.02f, Action<>(pulse));
}
