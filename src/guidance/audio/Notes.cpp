/*
 * Converts notes to pitch factors and text, and single characters to note letters and modifiers
 * and back. Unknown characters do not fail: they become A or no modifier.
 */
#include "guidance/audio/Notes.h"

#include <cmath>

#include "engine/data/EnumWords.h"

std::string Note::ToText() const {
  return Engine::EnumName(note) + Engine::EnumName(modifier) + Engine::EnumName(octave);
}

float AudioUtils::NoteToPitch(const Note& note) {
  // Indexed in enum order from A to G, while an octave starts at C, so A is 9 semitones above C.
  constexpr int AboveC[] = {9, 11, 0, 2, 4, 5, 7};
  int semitones = note.note >= NoteEnum::A && note.note <= NoteEnum::G ? AboveC[static_cast<int>(note.note)] : 0;
  if (note.modifier == ModifierEnum::Flat) --semitones;
  if (note.modifier == ModifierEnum::Sharp) ++semitones;
  // A sharp in octave Two is 9 + 1 + 12 = 22 semitones, a factor of about 3.56.
  semitones += 12 * (static_cast<int>(note.octave) - 1);
  return static_cast<float>(std::pow(static_cast<double>(Semitone), semitones));
}

NoteEnum AudioUtils::NoteCharToEnum(char ch) {
  const char upper = static_cast<char>(ch >= 'a' && ch <= 'g' ? ch - 'a' + 'A' : ch);
  return upper >= 'B' && upper <= 'G' ? static_cast<NoteEnum>(upper - 'A') : NoteEnum::A;
}

ModifierEnum AudioUtils::ModiferCharToEnum(char ch) {
  if (ch == 'f' || ch == 'F') return ModifierEnum::Flat;
  return ch == 's' || ch == 'S' ? ModifierEnum::Sharp : ModifierEnum::None;
}

char AudioUtils::ModifierEnumToChar(ModifierEnum modifier) {
  if (modifier == ModifierEnum::Flat) return 'f';
  // The dash reads back as no modifier.
  return modifier == ModifierEnum::Sharp ? 's' : '-';
}
