#pragma once
#include <memory>
#include <vector>

#include "foundation/enums/AudioEnum.h"
#include "foundation/records/SerializedDictionary.h"
#include "guidance/audio/AudioData.h"
#include "guidance/audio/Notes.h"

using AudioDictionary = SerializedDictionary<Game::Audio::AudioEnum, AudioData>;

// Sounds that many things make at once share a source of their own.
enum class UniqueAudioSourceType {
  None,
  Rocket,
  Bomb,
  PropellerBlueRocketHit,
  SpecialPieceCreate,
  PropellerComboRocket,
  PropellerSimpleRocket
};
BOOST_DESCRIBE_ENUM(UniqueAudioSourceType, None, Rocket, Bomb, PropellerBlueRocketHit, SpecialPieceCreate,
                    PropellerComboRocket, PropellerSimpleRocket)

struct UniqueAudioSourceSettings {
  int priority = 128;
  float audioBlockDuration = 0;  // seconds in which it makes no other sound
  BOOST_DESCRIBE_CLASS(UniqueAudioSourceSettings, (), (priority, audioBlockDuration), (), ())
};

enum class ScaleType {
  Major,
  Minor,
  MajorPentatonic,
  MinorPentatonic,
  MajorHarmonic,
  MinorHarmonic,
  Chromatic,
  TwoOctaves
};
BOOST_DESCRIBE_ENUM(ScaleType, Major, Minor, MajorPentatonic, MinorPentatonic, MajorHarmonic, MinorHarmonic, Chromatic,
                    TwoOctaves)

// The tones of a growing link.
struct LinkToneSettings {
  Game::Audio::AudioEnum linkSound = Game::Audio::AudioEnum::LinkMod;
  Note startingNote;
  ScaleType scaleType = ScaleType::MajorPentatonic;
  float pitchShift = 0;
  std::shared_ptr<NoteSheet> noteSheet;
  BOOST_DESCRIBE_CLASS(LinkToneSettings, (), (linkSound, startingNote, scaleType, pitchShift, noteSheet), (), ())
};

// Which sounds the game has: assets/sound/sounds.json.
struct AudioSettings {
  AudioDictionary sounds;
  std::vector<AudioData> coinSounds;
  AudioData menuMusic, inGameMusic;
  SerializedDictionary<UniqueAudioSourceType, UniqueAudioSourceSettings> uniqueAudioSources;
  int initialAdditionalSourceCount = 0, maxAdditionalSourceCount = 0;
  LinkToneSettings link;

  // For whoever edits the table: a silent entry for each sound that has none, and none for a sound that is no more.
  void AddAllAudioKeys();
  void RemoveMissingAudioKeys();

  BOOST_DESCRIBE_CLASS(AudioSettings, (),
                       (sounds, coinSounds, menuMusic, inGameMusic, uniqueAudioSources, initialAdditionalSourceCount,
                        maxAdditionalSourceCount, link),
                       (), ())
};
