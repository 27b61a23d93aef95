#pragma once
#include <cstddef>
#include <string_view>

// What becomes of a saved member when two devices of the player have changed it apart. What the player has reached must
// never be taken back, whoever plays offline or comes back after months.
enum class Merge {
  Grows,       // the higher number, true before false, all entries of a list
  NamesRun,    // such as a place or an event. The device that is further gives all members that belong to the run.
  EndsRun,     // of a record: the last change in the same run. The run that ends later is further.
  GrowsInRun,  // grows while both devices are in the same run
  InRun,       // the last change in the same run
  Newest,      // the last change
  Fetched,     // likewise, but each device gets it from the backend again, so it is no reason to load the scene anew
  Replaced,    // grows, and keeps the records of other members whose run is over because the other device is further
  OfDevice,    // stays with the device
};

// A save class that is synced has one rule for each of its members:
//
//   static constexpr MergeRule Merging[] = {{Merge::NamesRun, "_eventId _currentMissionStep"},
//                                           {Merge::GrowsInRun, "_progressAmount"}};
//
// A growing member may be a record, or a list of records, with rules of its own; its other members are `InRun`. Records
// of different runs in a list are different entries.
struct MergeRule {
  constexpr MergeRule(Merge how, std::string_view members) : How(how), Members(members) {}
  template <std::size_t N>
  constexpr MergeRule(Merge how, std::string_view members, const MergeRule (&ofRecords)[N])
      : How(how), Members(members), OfRecords(ofRecords), OfRecordsCount(N) {}

  Merge How;
  std::string_view Members;  // separated by spaces; "*" for all
  const MergeRule* OfRecords = nullptr;
  std::size_t OfRecordsCount = 0;

  constexpr bool Names(std::string_view member) const {
    if (Members == "*") return true;
    for (std::string_view rest = Members; !rest.empty();) {
      const std::size_t end = rest.find(' ');
      if (rest.substr(0, end) == member) return true;
      rest = end == std::string_view::npos ? "" : rest.substr(end + 1);
    }
    return false;
  }
};
