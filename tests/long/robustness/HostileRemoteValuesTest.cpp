// KNOTWELL_REMOTE_KEYS=A,B tries only these keys. KNOTWELL_THOROUGH=1 plays much further with each value.
#include <iostream>
#include <regex>
#include <set>

#include "board/play/BoardManager.h"
#include "engine/base/Text.h"
#include "engine/storage/Files.h"
#include "guidance/tutorials/TutorialManager.h"
#include "long/robustness/CrashReporter.h"
#include "long/robustness/RandomPlayer.h"
#include "sdk/core/remote_config/LocalRemoteConfigPlatform.h"
#include "sdk/core/remote_config/RemoteConfigClasses.h"

namespace {

// Shard 3, for example, takes the fields 3, 15, 27 and so on, so the shards together cover each
// field once.
constexpr int RemoteKeyShards = 12;

// A text is returned bare, without JSON quotes, and other values in their JSON form.
// HostileValuesOf builds candidates for Read from this text.
std::string RemoteTextOf(const RemoteField& field) {
  const Engine::JsonValue value = field.Write(field.Value);
  return value.AsText() ? *value.AsText() : ToText(value);
}

// The values that the game accepts for this key and that differ from its default and from each other. Lists and
// structured texts are also tried with their own shape and every number in them replaced.
std::vector<std::string> HostileValuesOf(const RemoteField& field, bool isThorough) {
  const std::string original = RemoteTextOf(field);
  std::vector<std::string> candidates = {"", "0", "-1", "2147483647", "{\"a\":[1,_-:,"};
  // Without a thorough run, only keys whose default is false get "1". In a thorough run it is
  // listed twice for them, and the comparison of results below drops the second.
  if (original == "false") candidates.push_back("1");
  if (isThorough) {
    for (const char* text : {"1", "-2147483648", "100000", "1e30", "[]", "{}", "null", "[{}]", "[null]"})
      candidates.push_back(text);
    // A value cut off in the middle: "[1,2,3]" becomes "[1,".
    candidates.push_back(original.substr(0, original.size() / 2));
  }
  static const std::regex anyNumber("[0-9]+(\\.[0-9]+)?");
  // A decimal number is a single match, so "[10,2.5]" becomes "[0,0]", then "[-1,-1]", then
  // "[2147483647,2147483647]".
  for (const char* number : {"0", "-1", "2147483647"})
    candidates.push_back(std::regex_replace(original, anyNumber, number));

  std::vector<std::string> values;
  // Candidates are compared by what the game made of them, not by their spelling. If "" and "0"
  // both read as 0, only "" is kept, and neither is if 0 is the default.
  std::set<std::string> results = {original};
  for (const std::string& candidate : candidates) {
    try {
      field.Read(candidate, field.Value);
      if (results.insert(RemoteTextOf(field)).second) values.push_back(candidate);
    } catch (const std::exception&) {
      // The key keeps its default; RejectedValuesLeaveTheDefaults covers that.
    }
  }
  // Read has written the accepted candidates into the game's own variables, so without this the
  // last one would leak into the next case.
  RemoteConfigClasses::ResetStaticVariables();
  return values;
}

std::vector<RemoteField> AllRemoteFields() {
  std::vector<RemoteField> fields;
  for (const RemoteConfigClassRecord& record : RemoteConfigClasses::All())
    for (const RemoteField& field : record.Fields()) fields.push_back(field);
  return fields;
}

bool IsChosenKey(std::string_view key) {
  const char* chosen = std::getenv("KNOTWELL_REMOTE_KEYS");
  // The added commas keep a key from matching a part of a longer one: ",AB," is not found in
  // ",ABC,".
  return !chosen || Format(",{},", chosen).find(Format(",{},", key)) != std::string::npos;
}

// The game may log that a value is bad. These lines come from exceptions, which ended a callback halfway.
bool IsUncaughtException(const std::string& line) {
  static const std::regex pattern(
      "Exception before|_M_|basic_string|std::|::at|bad.optional|bad.variant|^sto[a-z]+$|max_size|target is gone|no "
      "such key",
      std::regex::icase);
  // Only the start of the line is searched. A dot in the pattern stands for any character, so
  // "bad.optional" covers both "bad optional" and "bad_optional".
  return std::regex_search(line.substr(0, 300), pattern);
}

// SetUp makes one save and keeps its bytes; Try writes them back for each case, so that cases
// start alike whatever the earlier ones did. All of it runs offline.
class HostileRemoteValuesTest : public RandomPlayer {
 protected:
  HostileRemoteValuesTest() {
    FrameSeconds = 0.1f;
    IsOnline = false;
  }

  // The player has unlocked every feature.
  void SetUp() override {
    SetDate();
    ASSERT_NO_FATAL_FAILURE(CreateSave({.Level = 260, .Gold = 20'000, .Stars = 20, .WinStreak = 3}));
    for (const auto& entry : std::filesystem::recursive_directory_iterator(Engine::DataRoot()))
      if (entry.is_regular_file()) {
        std::ifstream file(entry.path(), std::ios::binary);
        _savedFiles[entry.path()] = {std::istreambuf_iterator<char>(file), {}};
      }
  }

  // Runs one case from clean files to a closed game. Failures are added to the test and do not end
  // it, so the remaining cases still run.
  void Try(const LocalRemoteConfigPlatform::Values& values, bool isNewPlayer, int seed = 1) {
    std::string caseName = isNewPlayer ? "a new player with the remote values" : "the remote values";
    for (const auto& [key, value] : values) caseName += Format(" {}=\"{}\"", key, value.substr(0, 100));
    const CrashReporter reporter(caseName);
    // This also removes what the previous case has saved. A new player starts with the folder left
    // empty.
    std::filesystem::remove_all(Engine::DataRoot());
    if (!isNewPlayer)
      for (const auto& [path, bytes] : _savedFiles) {
        std::filesystem::create_directories(path.parent_path());
        std::ofstream(path, std::ios::binary) << bytes;
      }
    // The previous case has moved the clock on, perhaps by days.
    SetDate();
    Seed(seed);
    // The overrides outlive the test, so they are put back after the game has closed. The new ones
    // must be in place before the launch, which happens inside the play methods.
    const auto usual = LocalRemoteConfigPlatform::Overrides;
    for (const auto& [key, value] : values) SetRemote(key, value);
    try {
      const testing::AssertionResult result = IsThorough ? PlayThoroughly() : StartLevelAndMove();
      // A hostile minimum version may rightly keep the player out of levels, but only if the popup
      // says so. It has to be looked up before Close.
      const bool asksForUpdate = values.contains("MinimumVersion") && IsOpen("NoNewLevelsYetPopup");
      if (!result && !asksForUpdate) ADD_FAILURE() << result.message() << "\nunder " << caseName << LastActions();
    } catch (const std::exception& error) {
      ADD_FAILURE() << error.what() << "\nunder " << caseName << LastActions();
    }
    Close();
    LocalRemoteConfigPlatform::Overrides = usual;
    const std::vector<std::string> errors = TakeErrors();
    // Other logged errors are tolerated here, since a bad value may be reported; only the first
    // line that stems from an exception counts.
    if (const auto thrown = std::find_if(errors.begin(), errors.end(), IsUncaughtException); thrown != errors.end())
      ADD_FAILURE() << *thrown << "\nunder " << caseName;
  }

  // Only the presence of the variable counts, so KNOTWELL_THOROUGH=0 turns it on as well.
  bool IsThorough = std::getenv("KNOTWELL_THOROUGH");

 private:
  // A Thursday; some events run on weekdays only.
  static void SetDate() {
    using namespace std::chrono_literals;
    Time::UseSteppedClock(std::chrono::sys_days(2026y / 3 / 5) + 12h);
  }

  testing::AssertionResult StartLevelAndMove() {
    if (auto result = Launch(); !result) return result;
    if (auto result = GoIntoLevel(); !result) return result;
    // GoIntoLevel also succeeds on a popup that explains why no level can start. Then it is not
    // the player's turn and no move is asked for.
    if (IsPlayersTurn() && !TutorialManager::IsRunning() && !MakeMove())
      return testing::AssertionFailure() << "the level offers no move";
    Run(0.5);
    return NoBalanceIsNegative();
  }

  testing::AssertionResult PlayThoroughly() {
    if (auto result = StartLevelAndMove(); !result) return result;
    // Loses one level and wins another, so that the screens after both endings are passed on the
    // way home.
    for (const char* end : {"debug lose", "debug win"}) {
      Run(5);  // a hint appears
      if (auto result = GoIntoLevel(); !result) return result;
      if (IsPlayersTurn()) Do(end);
      Run(5);
      for (const Target& target : FindTargets())
        if (target.Path.ends_with("/continue")) Tap(target.Point);
      if (auto result = GoHome(); !result) return result;
    }
    Run(6);  // the rewards arrive
    // The first absence is a little over an hour, the second is 50 hours and so crosses at least
    // two midnights.
    for (const char* absence : {"away 4000", "away 180000"}) {
      for (int action = 0; action < 40; ++action) ActOnce();
      if (auto result = GoHome(); !result) return result;
      Do(absence);
    }
    if (auto result = GoIntoLevel(); !result) return result;
    return NoBalanceIsNegative();
  }

  std::map<std::filesystem::path, std::string> _savedFiles;
};

// First checks key by key that a failed Read leaves the variable as it was, then plays with all
// the rejected values at once. Keys that accept "1,x" are left out.
TEST_F(HostileRemoteValuesTest, RejectedValuesLeaveTheDefaults) {
  LocalRemoteConfigPlatform::Values values;
  for (const RemoteField& field : AllRemoteFields()) {
    const std::string original = RemoteTextOf(field);
    try {
      field.Read("1,x", field.Value);
    } catch (const std::exception&) {
      EXPECT_EQ(RemoteTextOf(field), original) << field.Name;
      values[field.Name] = "1,x";
    }
  }
  RemoteConfigClasses::ResetStaticVariables();
  // Guards against passing with next to nothing tested, for example if Read stopped throwing.
  ASSERT_GT(values.size(), 100u);
  for (const bool isNewPlayer : {false, true}) Try(values, isNewPlayer);
}

class HostileRemoteKeyTest : public HostileRemoteValuesTest, public testing::WithParamInterface<int> {};

TEST_P(HostileRemoteKeyTest, ALevelStartsOrTheGameSaysWhyNot) {
  const std::vector<RemoteField> fields = AllRemoteFields();
  int cases = 0;
  for (std::size_t i = GetParam(); i < fields.size(); i += RemoteKeyShards) {
    const RemoteField& field = fields[i];
    if (!IsChosenKey(field.Name)) continue;
    for (const std::string& value : HostileValuesOf(field, IsThorough)) {
      Try({{field.Name, value}}, false);
      if (IsThorough) Try({{field.Name, value}}, true);
      ++cases;
    }
  }
  std::cout << cases << " values tried\n";
}

INSTANTIATE_TEST_SUITE_P(Shards, HostileRemoteKeyTest, testing::Range(0, RemoteKeyShards));

class HostileRemoteMixTest : public HostileRemoteValuesTest, public testing::WithParamInterface<int> {};

// Many keys matter only after a level, in a popup or on another day. Playing that far with each value alone takes too
// long, so here a fifth of the keys are hostile at once. KNOTWELL_REMOTE_KEYS narrows a failure down.
TEST_P(HostileRemoteMixTest, TheGameStaysPlayable) {
  IsThorough = true;
  // A separate source chooses the keys and values, because Try seeds those of the player and the
  // game anew.
  Engine::RandomSource random(GetParam());
  for (int round = 0; round < 4; ++round) {
    LocalRemoteConfigPlatform::Values values;
    for (const RemoteField& field : AllRemoteFields()) {
      if (!random.Chance(0.2f)) continue;
      const std::vector<std::string> hostile = HostileValuesOf(field, random.Chance(0.3f));
      const int chosen = random.Range(0, static_cast<int>(hostile.size()));
      // The key filter comes after the random draws. Narrowing the keys thus leaves the sequence
      // alone, and the remaining keys get the same values as in the failed run.
      if (!hostile.empty() && IsChosenKey(field.Name)) values[field.Name] = hostile[chosen];
    }
    // The last round is the one with a new player. Parameter 1 gives the seeds 4 to 7 and
    // parameter 2 gives 8 to 11, so no two rounds share one.
    Try(values, round == 3, GetParam() * 4 + round);
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, HostileRemoteMixTest, RandomPlayer::Seeds(3), testing::PrintToStringParamName());

}  // namespace
