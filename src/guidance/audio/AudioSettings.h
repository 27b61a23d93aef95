#pragma once
#include <memory>
#include <vector>

#include "foundation/enums/AudioEnum.h"
#include "foundation/records/SerializedDictionary.h"
#include "guidance/audio/AudioData.h"
#include "guidance/audio/Notes.h"

using AudioDictionary = SerializedDictionary<Game::Audio::AudioEnum, AudioData>;

// The dedicated sources of sounds that many objects request at the same time.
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
  float audioBlockDuration = 0;  // seconds during which the source ignores further requests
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

// Settings of the tones that play while a link grows.
struct LinkToneSettings {
  Game::Audio::AudioEnum linkSound = Game::Audio::AudioEnum::LinkMod;
  Note startingNote;
  ScaleType scaleType = ScaleType::MajorPentatonic;
  float pitchShift = 0;
  int highestStep = 15;     // of the scale; a longer link repeats the last octave
  float gainPerOctave = 0;  // decibels; a higher tone is shorter and would sound quieter
  float gainOctaves = 2;    // the gain stays the same above these
  std::shared_ptr<NoteSheet> noteSheet;
  BOOST_DESCRIBE_CLASS(LinkToneSettings, (),
                       (linkSound, startingNote, scaleType, pitchShift, highestStep, gainPerOctave, gainOctaves,
                        noteSheet),
                       (), ())
};

// The table of all sounds, read from assets/sound/sounds.json.
struct AudioSettings {
  AudioDictionary sounds;
  std::vector<AudioData> coinSounds;
  AudioData menuMusic, inGameMusic;
  SerializedDictionary<UniqueAudioSourceType, UniqueAudioSourceSettings> uniqueAudioSources;
  int initialAdditionalSourceCount = 0, maxAdditionalSourceCount = 0;
  LinkToneSettings link;

  BOOST_DESCRIBE_CLASS(AudioSettings, (),
                       (sounds, coinSounds, menuMusic, inGameMusic, uniqueAudioSources, initialAdditionalSourceCount,
                        maxAdditionalSourceCount, link),
                       (), ())
};
