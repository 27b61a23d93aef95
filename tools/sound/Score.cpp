/*
 * Turns score text into notes with a start, a length and a frequency. ReadNotes reads a single
 * line without chords. ReadTrack walks the sections in the tune's order, repeats the track's
 * pattern until each section is full, and converts beats to seconds at the end. Both rely on
 * ReadWords, which asks a callback for the chord at a given beat, so the same pattern follows the
 * harmony wherever it is repeated.
 */
#include "Score.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <sstream>
#include <stdexcept>

namespace Sound {
namespace {

struct Chord {
  // In beats from the start of its section.
  double Start = 0;
  int Root = 0, Bass = 0;  // 0 to 11
  std::vector<int> Steps;  // above the root
};

int ReadLetter(const std::string& text, std::size_t& at) {
  // The index of a letter is its semitone above C: D is 2, F is 5, B is 11. A blank is refused
  // below because it would be found here too.
  static const std::string letters = "C D EF G A B";
  std::size_t tone = at < text.size() && text[at] != ' ' ? letters.find(text[at]) : std::string::npos;
  if (tone == std::string::npos) throw std::runtime_error("'" + text + "' is no note");
  ++at;
  int pitch = int(tone);
  for (; at < text.size() && (text[at] == '#' || text[at] == 'b'); ++at) pitch += text[at] == '#' ? 1 : -1;
  // Adding 12 first keeps the remainder from going negative: Cb is -1 and becomes 11.
  return (pitch + 12) % 12;
}

Chord ReadChord(const std::string& name) {
  static const std::map<std::string, std::vector<int>> kinds{
      {"", {0, 4, 7}},         {"m", {0, 3, 7}},         {"7", {0, 4, 7, 10}},    {"m7", {0, 3, 7, 10}},
      {"maj7", {0, 4, 7, 11}}, {"6", {0, 4, 7, 9}},      {"m6", {0, 3, 7, 9}},    {"sus4", {0, 5, 7}},
      {"sus2", {0, 2, 7}},     {"add9", {0, 2, 4, 7}},   {"dim", {0, 3, 6}},      {"m7b5", {0, 3, 6, 10}},
      {"aug", {0, 4, 8}},      {"7sus4", {0, 5, 7, 10}}, {"madd9", {0, 2, 3, 7}}, {"dim7", {0, 3, 6, 9}}};
  std::size_t at = 0, slash = name.find('/');
  Chord chord;
  chord.Root = chord.Bass = ReadLetter(name, at);
  // In "Am7/G" this cuts out "m7", between the root and the slash. Without a slash the length is
  // npos, which takes the rest of the name.
  auto kind = kinds.find(name.substr(at, slash == std::string::npos ? slash : slash - at));
  if (kind == kinds.end()) throw std::runtime_error("'" + name + "' is no known chord");
  chord.Steps = kind->second;
  if (slash != std::string::npos) chord.Bass = ReadLetter(name, ++slash);
  return chord;
}

// Gives the lowest pitch of this tone that is not below `lowest`: tone 7 from 60 up is 67. The
// second remainder is needed because tone - lowest is usually negative, and so is its first
// remainder.
int AtLeast(int tone, int lowest) { return lowest + ((tone - lowest) % 12 + 12) % 12; }

// Returns the chord's notes for one symbol of a pattern, counting upwards from `lowest`.
std::vector<int> ChordNotes(const Chord& chord, char sign, int lowest) {
  int bass = AtLeast(chord.Bass, lowest);
  int fifth = chord.Steps.back() % 12 == 6 ? 6 : 7;
  if (sign == 'r') return {bass};
  if (sign == 'o') return {bass + 12};
  if (sign == 'f') return {AtLeast(chord.Root + fifth, bass)};
  std::vector<int> notes;
  for (int step : chord.Steps) notes.push_back(AtLeast(chord.Root + step, lowest));
  // Folding each step into the octave above `lowest` can invert the chord, so the notes are sorted
  // before they are counted. Am from 60 gives 69, 60, 64 and becomes 60, 64, 69.
  std::sort(notes.begin(), notes.end());
  if (sign == '*') return notes;
  int index = sign - '1', size = int(notes.size());
  // Counting past the last note goes on an octave higher: 4 in a chord of three notes is the first
  // note plus 12.
  return {notes[index % size] + 12 * (index / size)};
}

std::vector<std::string> Words(const std::string& text) {
  std::istringstream stream(text);
  std::vector<std::string> words;
  for (std::string word; stream >> word;) {
    // A run of drum steps such as "x..x" becomes four words, so each step takes its own time.
    // "x:2" holds other characters and stays whole.
    if (word.find_first_not_of("xX.") == std::string::npos)
      for (char sign : word) words.emplace_back(1, sign);
    else if (word != "|")
      words.push_back(word);
  }
  return words;
}

// Cuts the sign and its number out of the word and leaves the rest, so "C5@.5:2" and "C5:2@.5"
// both end up as "C5". Throws if no number follows the sign.
double TakeNumber(std::string& word, char sign, double otherwise) {
  std::size_t at = word.find(sign);
  if (at == std::string::npos) return otherwise;
  std::size_t used = 0;
  double number = std::stod(word.substr(at + 1), &used);
  word.erase(at, used + 1);
  return number;
}

using Chords = std::function<const Chord&(double)>;

// Returns the beats that were read.
double ReadWords(const std::string& text, double beats, int lowest, const Chords& chords, std::vector<Note>& notes) {
  double time = 0, loudness = 1;
  for (std::string word : Words(text)) try {
      double velocity = TakeNumber(word, '@', 1);
      // A bare "@.5" leaves nothing behind: it takes no time and scales all later words, on top of
      // their own "@".
      if (word.empty()) {
        loudness = velocity;
        continue;
      }
      double length = TakeNumber(word, ':', beats);
      velocity *= loudness;
      if (word == "x" || word == "X") {
        notes.push_back({time, length, 1, velocity * (word == "X" ? 1 : 0.7)});
      } else if (word.size() == 1 && (std::isdigit(word[0]) || std::string("rfo*").find(word[0]) < 4)) {
        // ReadNotes passes no callback, so chord symbols are an error there.
        if (!chords) throw std::runtime_error("there is no chord here");
        for (int pitch : ChordNotes(chords(time), word[0], lowest))
          notes.push_back({time, length, Frequency(pitch), velocity});
      } else if (word != ".") {
        std::istringstream together(word);
        for (std::string name; std::getline(together, name, '+');)
          notes.push_back({time, length, Frequency(ReadPitch(name)), velocity});
      }
      // Rests reach this line too; they only move the time on.
      time += length;
    } catch (const std::exception& error) {
      throw std::runtime_error("'" + word + "' at beat " + std::to_string(time) + ": " + error.what());
    }
  return time;
}

struct Part {
  std::vector<Chord> Chords;
  double Beats = 0;
  std::map<std::string, std::string> Tracks;
};

Part ReadSection(const Tune& tune, const std::string& name) {
  auto found = tune.Sections.find(name);
  if (found == tune.Sections.end()) throw std::runtime_error("there is no section '" + name + "'");
  const Section& section = found->second;
  Part part;
  // The inherited section is read first. Tracks of the same name are then replaced one by one,
  // while chords are replaced as a whole, and the length with them. A section without any chords
  // has 0 beats, so its tracks stay silent.
  if (!section.Like.empty()) part = ReadSection(tune, section.Like);
  for (const auto& [track, notes] : section.Tracks) part.Tracks[track] = notes;
  if (section.Chords.empty()) return part;
  part.Chords.clear();
  part.Beats = 0;
  for (std::string word : Words(section.Chords)) {
    double length = TakeNumber(word, ':', tune.Beats);
    part.Chords.push_back(ReadChord(word));
    // With 4 beats in a bar, "C Am:2 G:2" starts its chords at 0, 4 and 6 and lasts 8 beats.
    part.Chords.back().Start = part.Beats;
    part.Beats += length;
  }
  return part;
}

}  // namespace

int ReadPitch(const std::string& name) {
  std::size_t at = 0;
  int tone = ReadLetter(name, at);
  if (at + 1 != name.size() || !std::isdigit(name[at])) throw std::runtime_error("'" + name + "' is no note");
  // C4 is 0 + 12 * 5 = 60. The octave is a single digit.
  return tone + 12 * (name[at] - '0' + 1);
}

double Frequency(double pitch) { return 440 * std::exp2((pitch - 69) / 12); }

std::vector<Note> ReadNotes(const std::string& text) {
  std::vector<Note> notes;
  ReadWords(text, 1, 0, nullptr, notes);
  return notes;
}

double LengthOf(const Tune& tune) {
  double beats = 0;
  // A section counts as often as the order names it.
  for (const std::string& name : Words(tune.Order)) beats += ReadSection(tune, name).Beats;
  return beats * 60 / tune.Tempo;
}

std::vector<Note> ReadTrack(const Tune& tune, const std::string& name) {
  const Track& track = tune.Tracks.at(name);
  std::vector<Note> all;
  double start = 0;
  for (const std::string& section : Words(tune.Order)) {
    Part part = ReadSection(tune, section);
    auto text = part.Tracks.find(name);
    if (text != part.Tracks.end()) {
      // The small tolerance here and below absorbs rounding when lengths such as thirds are added
      // up.
      for (double time = 0; time < part.Beats - 1e-6;) {
        auto chord = [&](double at) -> const Chord& {
          // Finds the first chord that starts later and steps back one. The first chord starts at
          // 0, so there is one to step back to. `at` counts from the start of this repetition,
          // hence the added time.
          auto next = std::find_if(part.Chords.begin(), part.Chords.end(),
                                   [&](const Chord& one) { return one.Start > time + at + 1e-6; });
          return *(next - 1);
        };
        std::vector<Note> notes;
        double beats = ReadWords(text->second, track.Beats, ReadPitch(track.From), chord, notes);
        // A pattern without beats would never end the loop, and one that overshoots does not fit:
        // 3 beats in a section of 8 fail on the third repetition.
        if (beats <= 0 || time + beats > part.Beats + 1e-6)
          throw std::runtime_error("track '" + name + "' has " + std::to_string(beats) +
                                   " beats and does not fill the " + std::to_string(part.Beats) + " of section '" +
                                   section + "'");
        for (Note note : notes) {
          note.Start += start + time;
          all.push_back(note);
        }
        time += beats;
      }
    }
    // Advances even if the track has no notes in this section, which keeps all tracks aligned.
    start += part.Beats;
  }
  double strummed = -1, delay = 0;
  for (Note& note : all) {
    // Notes struck together share exactly the same start, so each one after the first waits one
    // more Strum. The start is compared and remembered before swing and tempo change it.
    delay = note.Start == strummed ? delay + track.Strum : 0;
    strummed = note.Start;
    double half = note.Start - std::floor(note.Start);
    // Swing is in beats, so it must come before the conversion: beat 2.5 with a swing of 0.1 at
    // tempo 120 starts at 1.3 seconds. The strum delay is already in seconds.
    if (std::abs(half - 0.5) < 0.01) note.Start += tune.Swing;
    note.Start = note.Start * 60 / tune.Tempo + delay;
    note.Length *= 60 / tune.Tempo;
  }
  return all;
}

}  // namespace Sound
