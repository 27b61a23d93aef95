/*
 * Describes a note by letter, modifier and octave, and declares its conversion to a pitch factor.
 * The enum values take part in the arithmetic, so their order and start at zero matter.
 */
#pragma once
#include <string>
#include <vector>

#include "engine/base/Describe.h"

// NoteToPitch uses the value as a table index and NoteCharToEnum computes it as the distance from
// 'A'.
enum class NoteEnum { A, B, C, D, E, F, G };
BOOST_DESCRIBE_ENUM(NoteEnum, A, B, C, D, E, F, G)
enum class ModifierEnum { None, Flat, Sharp };
BOOST_DESCRIBE_ENUM(ModifierEnum, None, Flat, Sharp)
enum class OctaveEnum { Zero, One, Two };
BOOST_DESCRIBE_ENUM(OctaveEnum, Zero, One, Two)

struct Note {
  NoteEnum note = NoteEnum::C;
  ModifierEnum modifier = ModifierEnum::None;
  OctaveEnum octave = OctaveEnum::One;

  std::string ToText() const;  // "CSharpOne"

  BOOST_DESCRIBE_CLASS(Note, (), (note, modifier, octave), (), ())
};

// A melody that links play note by note.
struct NoteSheet {
  std::string noteString;
  std::vector<Note> noteList;
  bool enableDeveloperOptions = false;

  BOOST_DESCRIBE_CLASS(NoteSheet, (), (noteString, noteList, enableDeveloperOptions), (), ())
};

class AudioUtils {
 public:
  // The twelfth root of 2, rounded; twelve semitones multiply to about 1.9999.
  static constexpr float Semitone = 1.05946f;

  // Returns the pitch factor of a note; C of octave One is 1.
  static float NoteToPitch(const Note& note);
  static NoteEnum NoteCharToEnum(char ch);
  static ModifierEnum ModiferCharToEnum(char ch);
  static char ModifierEnumToChar(ModifierEnum modifier);
};
