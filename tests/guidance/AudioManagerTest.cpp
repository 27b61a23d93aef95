/*
 * Checks the audio manager by the clips that are audible after a call, a signal or some game time.
 * The fixture copies the manager from its template, and the tests then address its controllers for
 * effects, music and link tones, or send the signals that they listen to. Clip locks and fades
 * depend on time, so the tests run the world between calls. The exact lengths of these runs decide
 * whether a lock still holds or a fade is over.
 */
#include "engine/assets/Templates.h"
#include "engine/objects/Objects.h"
#include "engine/sound/Sounds.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/audio/SimultaneousAudioSource.h"
#include "player/GlobalSaveData.h"
#include "support/GameTest.h"
#include "ui/widgets/controls/GenericButton.h"

using Game::Audio::AudioEnum;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class AudioManagerTest : public GameTest {
 protected:
  AudioManagerTest() {
    Engine::Sounds::Current().isSilent = true;
    // The game state is static and may be left over from another test. It is set before the
    // manager is created, so that the manager starts without a state that asks for music.
    GameStatus::CurrentGameState = GameState::None;
    Audio = Engine::Templates::Find("guidance/AudioManager")->Copy().Get<AudioManager>();
  }
  static std::vector<std::string> PlayingSounds() {
    std::vector<std::string> names;
    for (const Engine::SoundClip& clip : Engine::Sounds::Current().Audible()) names.push_back(clip.Name());
    return names;
  }
  // Returns the sounds that the call started.
  template <class F>
  static std::vector<std::string> SoundsStartedBy(F call) {
    // Counts the sounds before the call and drops as many from the front afterwards. This relies
    // on new sounds being listed last and on none ending during the call.
    const std::size_t before = PlayingSounds().size();
    call();
    std::vector<std::string> heard = PlayingSounds();
    heard.erase(heard.begin(), heard.begin() + static_cast<std::ptrdiff_t>(std::min(before, heard.size())));
    return heard;
  }
  void Play(AudioEnum id) { Audio->SoundController->PlaySound(id); }

  Ref<AudioManager> Audio;
};

TEST_F(AudioManagerTest, AClipDoesNotRestartWhileItIsLocked) {
  // The second bomb comes while the clip is locked and is dropped. The lock belongs to the clip,
  // so woosh still plays.
  EXPECT_THAT(SoundsStartedBy([&] { Play(AudioEnum::Bomb), Play(AudioEnum::Bomb), Play(AudioEnum::Woosh); }),
              ElementsAre("bomb", "woosh"));
  World->Run(0.06, 0.02f);
  EXPECT_THAT(SoundsStartedBy([&] { Play(AudioEnum::Bomb); }), ElementsAre("bomb"));
  EXPECT_THAT(SoundsStartedBy([&] { Play(AudioEnum::Test10); }), IsEmpty());  // has no clip
}

TEST_F(AudioManagerTest, AButtonPlaysTheSoundOfItsId) {
  // The ids 1 to 3 each have a sound of their own, and a button with an empty id is silent.
  const std::pair<const char*, std::vector<std::string>> cases[] = {
      {"1", {"button-click"}}, {"2", {"button-un-click"}}, {"3", {"button-locked"}}, {"", {}}};
  auto& button = Object::New("button").Add<GenericButton>();
  for (const auto& [id, sounds] : cases) {
    button.buttonId = id;
    EXPECT_EQ(SoundsStartedBy([&] { button.Click(); }), sounds) << id;
  }
}

TEST_F(AudioManagerTest, AClipUnlocksAfterDelayedCallsWereKilled) {
  Audio->SoundController->PlaySoundOnUniqueSource(AudioEnum::Bomb, UniqueAudioSourceType::Bomb);
  // This removes the pending delayed calls. If unlocking a clip relied on one of them, the bomb
  // would stay silent for good.
  MicroDelayedCall::KillAll(false);
  World->Run(0.2);
  EXPECT_THAT(SoundsStartedBy([&] { Play(AudioEnum::Bomb); }), ElementsAre("bomb"));
}

TEST_F(AudioManagerTest, ASpecialPieceSoundPlaysForItsMinimumDuration) {
  const Engine::SoundClip clip = Engine::SoundClip::Find("bomb");
  struct Case {
    AudioEnum Stopped;
    // Both times are in seconds from the start of the sound. With a minimum of 0.3, a stop at 0.1
    // takes effect at 0.3 and a stop at 0.5 at once. A stop for another id is ignored, so the clip
    // plays to its end.
    double StopAt, EndsAt;
  } const cases[] = {{AudioEnum::Bomb, 0.1, 0.3}, {AudioEnum::Bomb, 0.5, 0.5}, {AudioEnum::Woosh, 0.1, clip.Length()}};
  Object& object = Object::New("piece");
  auto& piece = object.Add<SimultaneousAudioSource>();
  piece.source = object.Add<Engine::SoundSource>();
  for (const Case& c : cases) {
    const double start = Time::Now();
    piece.Play(clip, AudioEnum::Bomb, 0.3f, 1);
    World->Run(c.StopAt);
    piece.Stop(c.Stopped);
    ASSERT_TRUE(World->RunUntil([&] { return !piece.IsInUse(); }, 5));
    // The tolerance leaves room for the end being noticed only at a frame.
    EXPECT_NEAR(Time::Now() - start, c.EndsAt, 0.04);
    EXPECT_THAT(PlayingSounds(), IsEmpty());
  }
}

TEST_F(AudioManagerTest, AStoppableSoundIsStoppedByItsId) {
  SoundController& sounds = *Audio->SoundController;
  // With true the call returns a key for stopping the sound later. Keys count up from 0 here.
  const int key = sounds.PlaySound(AudioEnum::ColorBlasterBg, true);
  EXPECT_EQ(key, 0);
  EXPECT_EQ(sounds.PlaySound(AudioEnum::Bomb, true), 1);
  sounds.Stop(key);
  EXPECT_THAT(PlayingSounds(), ElementsAre("bomb"));
  // When all sources are busy the first one is reused.
  for (int i = 0; i < 40; ++i) {
    // Each pause is long enough for the clip locks to end, so the 40 calls do request sounds. The
    // keys stay below 16 because busy sources are taken over instead of new ones being added.
    World->Run(0.06, 0.03f);
    EXPECT_LT(sounds.PlaySound(i % 2 ? AudioEnum::LevelComplete : AudioEnum::WellDoneSuccess, true), 16);
  }
}

TEST_F(AudioManagerTest, AUniqueSourceIgnoresRequestsWhileBlocked) {
  SoundController& sounds = *Audio->SoundController;
  const auto fire = [&](AudioEnum id) { sounds.PlaySoundOnUniqueSource(id, UniqueAudioSourceType::Rocket, 0, 2); };
  // One call of fire starts three sounds, the first and two repeats. So the three bombs all come
  // from the first call: the woosh is refused by the blocked source and the last bomb by the clip
  // lock.
  EXPECT_THAT(SoundsStartedBy([&] { fire(AudioEnum::Bomb), fire(AudioEnum::Woosh), Play(AudioEnum::Bomb); }),
              ElementsAre("bomb", "bomb", "bomb"));
  World->Run(0.16, 0.02f);
  EXPECT_THAT(SoundsStartedBy([&] { fire(AudioEnum::Woosh); }), ElementsAre("woosh", "woosh", "woosh"));
}

TEST_F(AudioManagerTest, MusicFollowsTheGameState) {
  const auto enter = [&](GameState state) {
    // The state is changed before the signal goes out, so listeners that read the static value see
    // the new one.
    const GameState before = std::exchange(GameStatus::CurrentGameState, state);
    Signals::Get<GameStateChanged>().Dispatch(before, state);
  };
  Signals::Get<LoadingFinished>().Dispatch();
  World->Run(1.3);
  EXPECT_THAT(PlayingSounds(), ElementsAre("music-menu"));
  EXPECT_EQ(Audio->MusicController->Volume(), 1);
  enter(GameState::Gameplay);
  // After 0.4 s the menu music is still fading out, and the level music has taken over only after
  // 0.7 s.
  World->Run(0.4);
  EXPECT_THAT(PlayingSounds(), ElementsAre("music-menu"));
  World->Run(0.3);
  EXPECT_THAT(PlayingSounds(), ElementsAre("music-level"));
  AudioManager::FadeOutMusic(0.3f);
  // Going from OutOfMove back to UserControl means that the level continues. This must cancel the
  // running fade, or the music would be gone after 0.3 s.
  Signals::Get<BoardStateChanged>().Dispatch(BoardState::OutOfMove, BoardState::UserControl);
  World->Run(0.4);
  EXPECT_THAT(PlayingSounds(), ElementsAre("music-level")) << "the level was continued during the fade-out";
  AudioManager::FadeOutMusic(0.3f);
  World->Run(0.4);
  EXPECT_THAT(PlayingSounds(), IsEmpty());
  // The same signal must also bring back music whose fade has already ended.
  Signals::Get<BoardStateChanged>().Dispatch(BoardState::OutOfMove, BoardState::UserControl);
  World->Run(0.1);
  EXPECT_THAT(PlayingSounds(), ElementsAre("music-level"));
  Audio->MusicController->ToggleMute(true);
  // The state changes while the music is muted. Nothing is heard, but after unmuting the music
  // fits the new state and not the old one.
  enter(GameState::Menu);
  EXPECT_THAT(PlayingSounds(), IsEmpty());
  Audio->MusicController->ToggleMute(false);
  World->Run(0.1);
  EXPECT_THAT(PlayingSounds(), ElementsAre("music-menu"));
}

TEST_F(AudioManagerTest, MutedControllersPlayNothing) {
  GlobalSaveData::_isSoundEnabled = false;
  // The manager is replaced after the setting has changed, so that its controllers start with
  // sound turned off.
  Audio->GetObject().DestroyNow();
  Audio = Engine::Templates::Find("guidance/AudioManager")->Copy().Get<AudioManager>();
  Audio->LinkSoundController->PlayPitchingSound(3);
  // While muted there is no source to stop later, so the key is -1.
  EXPECT_EQ(Audio->SoundController->PlaySound(AudioEnum::Bomb, true), -1);
  Audio->SoundController->PlaySoundOnUniqueSourceForced(AudioEnum::Bomb, UniqueAudioSourceType::Bomb);
  EXPECT_THAT(PlayingSounds(), IsEmpty());
}

TEST_F(AudioManagerTest, TheMixerValueIsClamped) {
  // Values are limited to the range from -80 to 20.
  for (const auto& [asked, kept] : {std::pair(-100.0f, -80.0f), {30.0f, 20.0f}, {0.0f, 0.0f}}) {
    Audio->SoundController->UpdateAudioMixerValue(asked);
    EXPECT_EQ(Engine::Sounds::Current().GetParameter("VolumeOfSound"), kept);
  }
}

TEST_F(AudioManagerTest, LinkTonesRiseAlongTheScale) {
  const auto climb = [](ScaleType scale, std::initializer_list<int> steps) {
    std::vector<float> pitches;
    for (const int step : steps)
      pitches.push_back(std::round(TuneManager::GetPitchOnScale(scale, step) * 10000) / 10000);
    return pitches;
  };
  // Step 2 is two semitones up and step 8 a full octave. The octave is 1.9999 and not 2 because
  // the semitone factor is slightly below the twelfth root of two.
  EXPECT_THAT(climb(ScaleType::Major, {1, 2, 3, 4, 5, 6, 7, 8, 9}),
              ElementsAre(1, 1.1225f, 1.2599f, 1.3348f, 1.4983f, 1.6817f, 1.8877f, 1.9999f, 2.2448f));
  // This scale has fewer steps per octave: step 5 is one octave up and step 11 two.
  EXPECT_THAT(climb(ScaleType::TwoOctaves, {2, 3, 4, 5, 11}), ElementsAre(1.1225f, 1.4983f, 1.6817f, 1.9999f, 3.9997f));
  EXPECT_FLOAT_EQ(AudioUtils::NoteToPitch({NoteEnum::A, ModifierEnum::None, OctaveEnum::One}),
                  std::pow(AudioUtils::Semitone, 9.0f));
  EXPECT_EQ(AudioUtils::NoteCharToEnum('g'), NoteEnum::G);

  // Reports a link of the given length and returns the pitch of the source that plays, or 0 if
  // none does. The pieces are empty references, as only their number matters.
  const auto pitchOf = [&](int length) {
    Signals::Get<LinkStackChanged>().Dispatch(std::vector<Ref<Piece>>(static_cast<std::size_t>(length)), false);
    float pitch = 0;
    for (const auto* source : Audio->LinkSoundController->GetObject().GetAllInChildren<Engine::SoundSource>())
      if (source->IsPlaying()) pitch = source->pitch;
    World->Run(0.4);  // the tone ends
    return pitch;
  };
  EXPECT_FLOAT_EQ(pitchOf(1), 1);
  EXPECT_FLOAT_EQ(pitchOf(4), TuneManager::GetPitchOnScale(ScaleType::MajorPentatonic, 4));
  // Five steps make an octave, so lengths above 15 wrap around within steps 11 to 15: 16 gives 11,
  // 20 gives 15 and 41 gives 11 again.
  for (const auto& [length, step] : {std::pair(15, 15), {16, 11}, {20, 15}, {41, 11}})  // the last octave repeats
    EXPECT_FLOAT_EQ(pitchOf(length), TuneManager::GetPitchOnScale(ScaleType::MajorPentatonic, step)) << length;
  TuneManager::Instance()->isScaleMode = false;
  // Without the scale mode there are no notes, so no source plays and an error is logged.
  EXPECT_EQ(pitchOf(2), 0);
  EXPECT_THAT(TakeErrors(), ElementsAre("There are no notes for links to play"));
}

}  // namespace
