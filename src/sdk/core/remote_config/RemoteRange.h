#pragma once
#include <vector>

// Limits a remote number, or each number of a list, to what the game can work with. A value outside the range is
// logged and ignored like a malformed one, so the key keeps its default. Beside the RemoteConfigDefinitionClass:
//
//   static const RemoteRange livesRange(PlayerHealthRemoteConfigs::MaxPlayerHealth, 1, 99);
struct RemoteRange {
  RemoteRange(const int& field, int least, int most) { Add(&field, least, most); }
  RemoteRange(const float& field, float least, float most) { Add(&field, least, most); }
  RemoteRange(const std::vector<int>& field, int least, int most) { Add(&field, least, most); }

  // Throws when the field has a range and the number lies outside it.
  static void Check(const void* field, double number);

 private:
  static void Add(const void* field, double least, double most);
};
