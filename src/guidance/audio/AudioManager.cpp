/*
 * Prepares the three sound controllers when the audio manager is created and connects them to game
 * events. Button clicks arrive as string ids, which are turned into a click type and then into a
 * sound effect. Changes of the link stack become tones whose step is the number of linked pieces.
 * The controllers are initialized before the player's options are applied, and sound output starts
 * only after that.
 */
#include "guidance/audio/AudioManager.h"

#include "analytics/TallymetricEventHelper.h"
#include "board/play/BoardManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/assets/Resources.h"
#include "engine/device/DeviceState.h"
#include "engine/sound/Sounds.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/utils/Texts.h"
#include "guidance/audio/AudioOptions.h"
#include "ui/widgets/controls/GenericButton.h"

ENGINE_COMPONENT(AudioManager);

namespace {

void PlayButtonSound(const std::string& buttonId) {
  using Game::Audio::AudioEnum;
  using Type = Game::Enum::ButtonClickType;
  switch (Game::Common::Utils::GetButtonClickTypeFromButtonID(buttonId)) {
    case Type::ButtonClick: return AudioManager::Play(AudioEnum::ButtonClick);
    case Type::ButtonUnClick: return AudioManager::Play(AudioEnum::ButtonUnClick);
    case Type::LockedButtonClick: return AudioManager::Play(AudioEnum::ButtonLocked);
    case Type::None: return;
  }
}

}  // namespace

void AudioManager::OnCreated() {
  Singleton::OnCreated();
  // An object that is not the singleton instance stops here, so it adds no second set of
  // listeners.
  if (!IsInstance()) return;
  SoundController = GetObject().GetInChildren<::SoundController>(true);
  MusicController = GetObject().GetInChildren<::MusicController>(true);
  LinkSoundController = GetObject().GetInChildren<::LinkSoundController>(true);
  const auto settings = Engine::Resources::Load<AudioSettings>("sound/sounds");
  // Initialize gives each controller the main source that muting and the mixer update below rely
  // on. If the settings cannot be loaded, defaults take their place, so this step still happens.
  for (BaseSoundController* controller :
       {static_cast<BaseSoundController*>(&*SoundController), static_cast<BaseSoundController*>(&*MusicController),
        static_cast<BaseSoundController*>(&*LinkSoundController)})
    controller->Initialize(settings ? *settings : AudioSettings());
  ApplySoundOption();
  ApplyMusicOption();

  Engine::Sounds::Current().StartOutput();
  RefreshSoundAudioMixerValue();
  ListenToLinks();
  GenericButton::OnGenericButtonClicked.Add(this, [](const std::string& buttonId) { PlayButtonSound(buttonId); });
  Engine::DeviceState& device = Engine::DeviceState::Current();
  // The mute state is reported once now and then on each change. The event expects whether sound
  // is on, hence the negation.
  TallymetricEventHelper::SendNativeSoundStatus(!device.IsMuted());
  device.MuteChanged.Add(this, [](bool muted) { TallymetricEventHelper::SendNativeSoundStatus(!muted); });
}

void AudioManager::RefreshSoundAudioMixerValue() {
  SoundController->UpdateAudioMixerValue(AudioConstants::SoundMixerValue);
}

void AudioManager::ListenToLinks() {
  Signals::Get<LinkStackChanged>().AddListener(this, [this](const std::vector<Ref<Piece>>& pieces, bool) {
    const Ref<BoardManager>& board = BoardManager::Instance();
    // Links of the virtual tutorial, or made while a super power is selected, play no tone.
    // Without a board nothing suppresses it.
    const bool isQuiet =
        board && (board->IsVirtualTutorialLinkPlaying || board->BoardState == BoardState::SuperPowerSelected);
    if (!isQuiet) LinkSoundController->PlayPitchingSound(static_cast<int>(pieces.size()));
  });
}
