#pragma once

// Converts the saves of old builds. Those stored each record as one JSON object, either in a preference of the record's
// name or encrypted in the file NAME.save.
class LegacySaves {
 public:
  // Imports them into the save system, once. The old data is not deleted.
  static void Convert();
};
