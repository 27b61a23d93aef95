#pragma once

#include <string>
#include <vector>

#include "Recipe.h"

namespace Sound {

// One note of a score.
struct Note {
  double Start = 0;  // in beats while it is read, in seconds when it is played
  double Length = 0;
  double Pitch = 1;  // hertz; 1 for voices without one
  double Velocity = 1;
};

// Notes are separated by spaces, and bar lines "|" are ignored:
//   C5 F#4 Bb3   pitches          .   a rest            C4+E4+G4   together
//   C5:2         2 beats long     C5@.5   half as loud  @.5        all that follow half as loud
//   x..x         drums, one step each; X is louder
// In music, where there are chords:
//   1 2 3 ..     notes of the chord upwards from the track's lowest    *   all of them
//   r f o        its root, fifth and octave
std::vector<Note> ReadNotes(const std::string& text);

// All notes of one track of a tune, in seconds.
std::vector<Note> ReadTrack(const Tune& tune, const std::string& track);
double LengthOf(const Tune& tune);

int ReadPitch(const std::string& name);  // "C4" is 60
double Frequency(double pitch);

}  // namespace Sound
