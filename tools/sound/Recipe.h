#pragma once

#include <boost/describe.hpp>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "Curve.h"

namespace Sound {

// One sound source in a recipe. In JSON the member names start with a lower-case letter.
struct Layer {
  std::string Wave;              // sine, triangle, square, saw, noise, pluck (a string), strike (a solid body)
  std::string Voice;             // instead of a wave: an instrument of voices.json
  std::string Notes;             // what the voice plays, see Score.h; "x" when empty
  double Beat = 0.12;            // seconds
  double At = 0;                 // seconds
  double Length = 0;             // 0: as long as it rings or its note lasts
  Curve Gain = 1;                // loudness over time
  std::vector<double> Envelope;  // attack, decay, sustain level, release
  Curve Pitch = 1;               // hertz or a note; in a voice a factor of the note played
  double Vibrato = 0;            // semitones
  double VibratoRate = 5.5;
  double Tremolo = 0;  // depth from 0 to 1
  Curve TremoloRate = 6;
  Curve Fm;  // depth of frequency modulation
  double FmRatio = 1;
  Curve LowPass, HighPass, BandPass;  // hertz
  double Resonance = 0.7;
  double Drive = 0;  // saturation

  std::string Material;   // of a struck body, see voices.json
  double Decay = 0.5;     // seconds until a string or body is silent
  double Hardness = 0.5;  // of what plucks or strikes, 0 to 1

  int Times = 1;  // repeats scattered over `Over` seconds, for debris, coins, applause
  double Over = 0;
  double Thinning = 1;     // above 1 most come early, below 1 late
  double PitchSpread = 0;  // semitones either way
  double GainSpread = 0;   // 0 to 1

  BOOST_DESCRIBE_CLASS(Layer, (),
                       (Wave, Voice, Notes, Beat, At, Length, Gain, Envelope, Pitch, Vibrato, VibratoRate, Tremolo,
                        TremoloRate, Fm, FmRatio, LowPass, HighPass, BandPass, Resonance, Drive, Material, Decay,
                        Hardness, Times, Over, Thinning, PitchSpread, GainSpread),
                       (), ())
};

// A vibration mode of a struck object: frequency ratio, relative loudness and relative decay time.
using Mode = std::vector<double>;

// The materials and voices of voices.json.
struct Instruments {
  std::map<std::string, std::vector<Mode>> Materials;
  std::map<std::string, std::vector<Layer>> Voices;
  BOOST_DESCRIBE_CLASS(Instruments, (), (Materials, Voices), (), ())
};

// The voice and mix settings of one track of a tune.
struct Track {
  std::string Voice;
  double Gain = 1;
  double Pan = 0;  // -1 left, 1 right
  double Reverb = 0.2;
  double Beats = 1;         // of a note without a length
  std::string From = "C4";  // the lowest note of its chords
  double Strum = 0;         // seconds between the notes of a chord
  BOOST_DESCRIBE_CLASS(Track, (), (Voice, Gain, Pan, Reverb, Beats, From, Strum), (), ())
};

// A section of a tune: its chords and the notes of each track.
struct Section {
  std::string Like;  // a section to inherit from
  std::string Chords;
  std::map<std::string, std::string> Tracks;
  BOOST_DESCRIBE_CLASS(Section, (), (Like, Chords, Tracks), (), ())
};

// A piece of music: its tracks, its sections and their order.
struct Tune {
  double Tempo = 100;
  int Beats = 4;     // in a bar
  double Swing = 0;  // how much later the second half of a beat comes, in beats
  std::string Order;
  std::map<std::string, Track> Tracks;
  std::map<std::string, Section> Sections;
  BOOST_DESCRIBE_CLASS(Tune, (), (Tempo, Beats, Swing, Order, Tracks, Sections), (), ())
};

// The recipe of one clip: either the layers of an effect, or music.
struct Sound {
  std::vector<Layer> Layers;
  Tune Music;         // instead of layers: a loop
  double Length = 0;  // seconds; 0: until it is silent
  double Reverb = 0;  // 0 to 1
  double Room = 0.5;  // reverb time in seconds
  double Level = 0;   // decibels relative to the common loudness
  int Variants = 1;   // how many slightly different clips to make
  BOOST_DESCRIBE_CLASS(Sound, (), (Layers, Music, Length, Reverb, Room, Level, Variants), (), ())
};

Instruments ReadInstruments(const boost::json::value& value);
Sound ReadSound(const boost::json::value& value);

}  // namespace Sound
