#pragma once

// Builds before the save system kept each record as one JSON object: in the preference of the record's name, or
// encrypted in a file of that name with the ending ".save".
class LegacySaves {
 public:
  // Brings them into the save system, once. What they were read from stays where it is.
  static void Convert();
};
