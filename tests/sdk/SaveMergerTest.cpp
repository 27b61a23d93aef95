/*
 * Checks how two copies of a saved record are joined when devices have changed them separately.
 * Records are maps from member names to JSON texts, so the static members of the save classes only
 * supply names, types and merge rules. Play derives a new copy from an older one, moving the clock
 * and letting the merger annotate the change; Join then merges two such copies, and Plain removes
 * the annotations where only the values matter. Besides the expected values, the tests demand that
 * neither the order of the copies nor a repeated merge makes a difference.
 */
#include <random>

#include "engine/data/Record.h"
#include "engine/frame/SteppedClock.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveMerger.h"
#include "support/EngineTest.h"

using namespace Engine;

namespace {

// Id decides which run the stop belongs to and Stamps may only grow within it. Weather has no rule
// and follows the later change when both copies hold the same Id.
struct Stop {
  std::string Id;
  int Stamps = 0, Weather = 0;
  static constexpr MergeRule Merging[] = {{Merge::NamesRun, "Id"}, {Merge::GrowsInRun, "Stamps"}};
  BOOST_DESCRIBE_CLASS(Stop, (), (Id, Stamps, Weather), (), ())
};

struct VoyageSave {
  static inline int Voyage = 0, Harbour = 0, Miles = 0, Cargo = 0, Launches = 0, Gold = 0, Volume = 0;
  static inline std::vector<int> Flags;
  static inline std::map<int, int> Visits;
  static inline std::vector<bool> Lamps;
  static inline std::string Name;
  static inline std::optional<Stop> Last;
  static inline std::vector<Stop> Stops;

  // The order within NamesRun matters: Voyage is compared before Harbour, so 4 and 0 is a later
  // run than 3 and 7. Miles and Cargo come from the copy with the later run; within one run the
  // higher Miles and the newer Cargo win. Launches ignores the run and keeps its highest value.
  static constexpr MergeRule Merging[] = {{Merge::NamesRun, "Voyage Harbour"},
                                          {Merge::GrowsInRun, "Miles"},
                                          {Merge::InRun, "Cargo"},
                                          {Merge::Grows, "Launches Flags Visits Lamps"},
                                          {Merge::Grows, "Last Stops", Stop::Merging},
                                          {Merge::Newest, "Gold Name"},
                                          {Merge::OfDevice, "Volume"}};
  BOOST_DESCRIBE_CLASS(VoyageSave, (),
                       (Voyage, Harbour, Miles, Cargo, Launches, Gold, Volume, Flags, Visits, Lamps, Name, Last, Stops),
                       (), ())
};
const SaveDefinitionClass<VoyageSave> voyageSaved(SaveFieldType::Synced);

// A pass whose stamps wait in another member when it is over, and then in a list.
struct PassSave {
  // One stop moves from Now to Over or into Older, so a merge has to find it by its Id in
  // whichever member the other copy has put it.
  static inline std::optional<Stop> Now, Over;
  static inline std::vector<Stop> Older;

  static constexpr MergeRule Merging[] = {{Merge::Grows, "Now Over", Stop::Merging},
                                          {Merge::Replaced, "Older", Stop::Merging}};
  BOOST_DESCRIBE_CLASS(PassSave, (), (Now, Over, Older), (), ())
};
const SaveDefinitionClass<PassSave> passSaved(SaveFieldType::Synced);

// The copies of one record on several devices, which change it apart.
class SaveMergerTest : public EngineTest {
 protected:
  // What the player does on a device, some seconds after the last change anywhere.
  StoredRecord Play(const StoredRecord& before, StoredRecord change, double seconds = 1,
                    const char* record = "VoyageSave") {
    // The clock moves before the change is annotated. With 0 seconds the change gets the same time
    // as the previous one, which the last test relies on.
    SkipSteppedClock(seconds);
    // A member whose text is the same as before is no change and must not get a new time, or it
    // would win over real changes made elsewhere.
    std::erase_if(change, [&](const auto& member) {
      const auto old = before.find(member.first);
      return old != before.end() && old->second == member.second;
    });
    if (change.empty()) return before;
    // Annotate has to see the changed members alone, so the old ones are added afterwards. That
    // insert leaves existing keys untouched, so new values and new annotations win over those in
    // before.
    _merger.Annotate(record, before, change);
    change.insert(before.begin(), before.end());
    return change;
  }
  StoredRecord Join(const StoredRecord& mine, const StoredRecord& theirs) {
    return _merger.Merge("VoyageSave", mine, theirs);
  }
  // Annotations are stored beside the values under names in parentheses, such as "(changed)".
  static StoredRecord Plain(StoredRecord record) {
    std::erase_if(record, [](const auto& member) { return member.first.starts_with('('); });
    return record;
  }

  const RecordMerger _merger = MakeSaveMerger();
};

TEST_F(SaveMergerTest, NothingThatWasReachedIsTakenBack) {
  const StoredRecord start = Play({}, {{"Voyage", "3"}, {"Harbour", "1"}, {"Miles", "10"}, {"Cargo", "5"}});
  struct Case {
    const char* Name;
    // Merged lists only what differs from start; the loop fills in the rest.
    StoredRecord First, Second, Merged;  // Second is the later change
  };
  // In the first row Harbour 2 is a later run than 1, so its Miles 0 beats the newer 90. For lists
  // the later order stays and missing entries follow: [3,1] and [2,1,4] give [2,1,4,3]. Maps keep
  // the higher value per key and sort keys as numbers, 10 after 7. The number in an Id counts as
  // well: stop-10 follows stop-9, though as text it would come before.
  const Case cases[] = {
      {"another run",
       {{"Harbour", "2"}, {"Miles", "0"}, {"Cargo", "9"}},
       {{"Miles", "90"}, {"Cargo", "1"}},
       {{"Harbour", "2"}, {"Miles", "0"}, {"Cargo", "9"}}},
      {"the first name of a run counts more",
       {{"Voyage", "4"}, {"Harbour", "0"}},
       {{"Harbour", "7"}},
       {{"Voyage", "4"}, {"Harbour", "0"}}},
      {"the same run",
       {{"Miles", "40"}, {"Cargo", "9"}},
       {{"Miles", "30"}, {"Cargo", "2"}},
       {{"Miles", "40"}, {"Cargo", "2"}}},
      {"growth outside of the run",
       {{"Voyage", "9"}, {"Launches", "1"}},
       {{"Launches", "5"}},
       {{"Voyage", "9"}, {"Launches", "5"}}},
      {"lists", {{"Flags", "[3,1]"}}, {{"Flags", "[2,1,4]"}}, {{"Flags", "[2,1,4,3]"}}},
      {"flags", {{"Lamps", "[true,false]"}}, {{"Lamps", "[false,false]"}}, {{"Lamps", "[true,false]"}}},
      {"maps are sorted as the game writes them",
       {{"Visits", R"({"2":1,"10":4})"}},
       {{"Visits", R"({"2":3,"7":1})"}},
       {{"Visits", R"({"2":3,"7":1,"10":4})"}}},
      {"a setting", {{"Name", R"("Eve")"}}, {{"Name", R"("Ann")"}}, {{"Name", R"("Ann")"}}},
      {"a record of the same run",
       {{"Last", R"({"Id":"stop-9","Stamps":4,"Weather":1})"}},
       {{"Last", R"({"Id":"stop-9","Stamps":2,"Weather":2})"}},
       {{"Last", R"({"Id":"stop-9","Stamps":4,"Weather":2})"}}},
      {"a record of a later run",
       {{"Last", R"({"Id":"stop-10","Stamps":0,"Weather":1})"}},
       {{"Last", R"({"Id":"stop-9","Stamps":2,"Weather":2})"}},
       {{"Last", R"({"Id":"stop-10","Stamps":0,"Weather":1})"}}},
      {"a list of records",
       {{"Stops", R"([{"Id":"a","Stamps":4,"Weather":0}])"}},
       {{"Stops", R"([{"Id":"b","Stamps":1,"Weather":0},{"Id":"a","Stamps":2,"Weather":0}])"}},
       {{"Stops", R"([{"Id":"b","Stamps":1,"Weather":0},{"Id":"a","Stamps":4,"Weather":0}])"}}},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.Name);
    // The declarations run from left to right, so second is always changed one second after first.
    const StoredRecord first = Play(start, each.First), second = Play(start, each.Second), merged = Join(first, second);
    StoredRecord expected = each.Merged;
    expected.insert(start.begin(), start.end());
    EXPECT_EQ(Plain(merged), Plain(expected));
    EXPECT_EQ(merged, Join(second, first));
    // Merging an old copy once more must change nothing, not even the annotations; otherwise
    // devices would go on exchanging records forever.
    EXPECT_EQ(merged, Join(merged, first));
    EXPECT_EQ(merged, Join(merged, second));
  }
}

TEST_F(SaveMergerTest, WhoGoesBackOnPurposeStaysThere) {
  const StoredRecord start = Play({}, {{"Voyage", "3"}, {"Miles", "10"}, {"Launches", "8"}, {"Last", R"({"Id":"a"})"}});
  // Each value falls below what its rule would keep, so only the annotations can show that start
  // is older and must not bring 3, 10 and 8 back.
  const StoredRecord back = Play(start, {{"Voyage", "1"}, {"Miles", "0"}, {"Launches", "0"}, {"Last", "null"}});
  EXPECT_EQ(Join(back, start), back);
  EXPECT_EQ(Join(start, back), back);
  // Growth counts from the point the player went back to: Voyage 2 and Launches 1 win over the 3
  // and 8 of start.
  const StoredRecord further = Play(back, {{"Voyage", "2"}, {"Launches", "1"}});
  EXPECT_EQ(Join(further, start), further);
  EXPECT_EQ(Join(further, back), further);
  // What was done elsewhere since then still counts.
  const StoredRecord elsewhere = Plain(Join(Play(start, {{"Voyage", "4"}, {"Launches", "9"}}), back));
  EXPECT_EQ(elsewhere.at("Voyage"), "4");
  EXPECT_EQ(elsewhere.at("Launches"), "9");
}

// Each device notices by itself that an event has ended, also long after the other one has begun the next.
TEST_F(SaveMergerTest, TheEndOfARunTakesNothingFromTheNext) {
  const StoredRecord start = Play({}, {{"Last", R"({"Id":"stop-1","Stamps":5,"Weather":0})"}});
  const StoredRecord ended = Play(start, {{"Last", "null"}});
  const StoredRecord next = Play(ended, {{"Last", R"({"Id":"stop-2","Stamps":3,"Weather":0})"}});
  // This device notices the end of stop-1 only after next was made. By time alone its null would
  // erase stop-2 with its 3 stamps.
  const StoredRecord late = Play(start, {{"Last", "null"}});
  const StoredRecord begun = Play(late, {{"Last", R"({"Id":"stop-2","Stamps":0,"Weather":0})"}});
  // In begun the same stop-2 has a later time but 0 stamps, so the higher count of next has to
  // stay.
  for (const StoredRecord& other : {start, late, begun}) {
    EXPECT_EQ(Join(next, other).at("Last"), next.at("Last"));
    EXPECT_EQ(Join(other, next).at("Last"), next.at("Last"));
  }
  EXPECT_EQ(Join(start, ended).at("Last"), "null");
}

// One device has played on without a network, and the other one has seen that the run is over.
TEST_F(SaveMergerTest, WhatWasReachedInARunThatIsOverElsewhereStaysWithIt) {
  const auto stop = [](const char* id, int stamps) {
    return Format(R"({"Id":"{}","Stamps":{},"Weather":0})", id, stamps);
  };
  const StoredRecord start = Play({}, {{"Now", stop("may", 5)}, {"Over", "null"}, {"Older", "[]"}}, 1, "PassSave");
  const StoredRecord further = Play(start, {{"Now", stop("may", 65)}}, 1, "PassSave");
  // Merged is complete here and is not filled up from start. In the first row one device has moved
  // "may" with 5 stamps to Over while the other has reached 65 in Now; the result has 65 in Over
  // and leaves Now empty. In the last row the stop is in no member of the later copy, so its 65
  // stamps are dropped with it.
  const struct {
    const char* Name;
    StoredRecord Change, Merged;
  } cases[] = {
      {"its rewards wait",
       {{"Now", "null"}, {"Over", stop("may", 5)}},
       {{"Now", "null"}, {"Over", stop("may", 65)}, {"Older", "[]"}}},
      {"nothing waits",
       {{"Now", "null"}, {"Older", '[' + stop("may", 5) + ']'}},
       {{"Now", "null"}, {"Over", "null"}, {"Older", '[' + stop("may", 65) + ']'}}},
      {"the next one runs",
       {{"Now", stop("nay", 1)}, {"Older", '[' + stop("may", 5) + ']'}},
       {{"Now", stop("nay", 1)}, {"Over", "null"}, {"Older", '[' + stop("may", 65) + ']'}}},
      {"the player has gone back on purpose", {{"Now", "null"}}, {{"Now", "null"}, {"Over", "null"}, {"Older", "[]"}}},
  };
  for (const auto& row : cases) {
    SCOPED_TRACE(row.Name);
    const StoredRecord over = Play(start, row.Change, 1, "PassSave");
    const StoredRecord merged = _merger.Merge("PassSave", over, further);
    EXPECT_EQ(Plain(merged), row.Merged);
    EXPECT_EQ(merged, _merger.Merge("PassSave", further, over));
    for (const StoredRecord& copy : {over, further}) EXPECT_EQ(merged, _merger.Merge("PassSave", merged, copy));
  }
}

TEST_F(SaveMergerTest, AChangeCountsThoughAnotherOneHasTheLatestTimeThereIs) {
  // The time of Name is the largest signed 64-bit number, so no later change can get a higher one.
  // The new name must win all the same.
  const StoredRecord broken{{"Name", R"("Zoe")"}, {"(changed)", R"({"Name":9223372036854775807})"}};
  const StoredRecord renamed = Play(broken, {{"Name", R"("Ann")"}});
  EXPECT_EQ(Join(broken, renamed), renamed);
  EXPECT_EQ(Join(renamed, broken), renamed);
}

TEST_F(SaveMergerTest, MembersOfTheDeviceAndOfOtherBuilds) {
  // The remote copy has no times at all. Gold 5 wins because it has one, Volume is left out since
  // it belongs to the device, and New is kept although no rule names it.
  const StoredRecord mine = Play({}, {{"Volume", "1"}, {"Gold", "5"}}),
                     theirs{{"Volume", "7"}, {"Gold", "6"}, {"New", "1"}};
  const StoredRecord merged = Join(mine, theirs);
  EXPECT_EQ(Plain(merged), (StoredRecord{{"Gold", "5"}, {"New", "1"}}));
  EXPECT_EQ(Join({{"Gold", "5"}}, theirs).at("Gold"), "6") << "neither has a time: both have seen the remote one";
  // A text that cannot be read as a number gives way to the readable one.
  EXPECT_EQ(Join({{"Launches", "damaged"}}, {{"Launches", "2"}}).at("Launches"), "2");
}

// Three devices that meet in any order, some of them in the same millisecond.
TEST_F(SaveMergerTest, TheOrderInWhichDevicesMeetDoesNotMatter) {
  // The fixed seed lets a failing round be repeated.
  std::mt19937 random(1);
  const auto draw = [&random](int below) { return std::to_string(random() % static_cast<unsigned>(below)); };
  for (int round = 0; round < 2000; ++round) {
    const StoredRecord start =
        Play({}, {{"Voyage", "0"}, {"Harbour", "0"}, {"Miles", "0"}, {"Cargo", "0"}, {"Name", "0"}});
    std::vector<StoredRecord> devices(3, start);
    for (int change = 0; change < 6; ++change) {
      StoredRecord& device = devices[random() % 3];
      const auto further = [&](const char* member) { return std::to_string(std::stoi(device[member]) + 1); };
      // As in a game, a new Voyage or Harbour sets the members below it back to 0. All four
      // changes are built each time, though only one is used.
      const StoredRecord changes[] = {{{"Voyage", further("Voyage")}, {"Harbour", "0"}, {"Miles", "0"}},
                                      {{"Harbour", further("Harbour")}, {"Miles", "0"}},
                                      {{"Miles", further("Miles")}, {"Cargo", draw(9)}},
                                      {{"Name", draw(9)}}};
      // Half of the changes leave the clock where it is, so different devices get equal times and
      // the merger needs a rule for ties that does not depend on the order.
      device = Play(device, changes[random() % 4], static_cast<double>(random() % 2));
    }
    const StoredRecord merged = Join(Join(devices[0], devices[1]), devices[2]);
    EXPECT_EQ(merged, Join(devices[0], Join(devices[1], devices[2])));
    EXPECT_EQ(merged, Join(Join(devices[2], devices[0]), devices[1]));
    // One failing round is enough; the others would only repeat the message.
    if (HasFailure()) break;
  }
}

}  // namespace
