/*
 * Checks that save data held in static members reaches the disk and comes back, through restarts,
 * changes of player, damaged files and a second device. A test sets members of TripSave, lets
 * SaveManager write them and calls Restart, which builds a new world, resets the members to their
 * defaults and loads again. Whatever differs from a default afterwards must therefore have come
 * from storage. Some tests write the files themselves between two worlds to create states that the
 * manager would not produce.
 */
#include <memory>

#include "engine/objects/Objects.h"
#include "engine/storage/Files.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/RecordStorePlayer.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/save/SavedApart.h"
#include "sdk/core/util/TimeManager.h"
#include "sdk/core/util/UserUtils.h"
#include "support/EngineTest.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct Prize {
  std::string Name;
  int Count = 1;
  // Lets a test compare the loaded object by its content, as loading creates a new one behind the
  // pointer.
  bool operator==(const Prize&) const = default;
  BOOST_DESCRIBE_CLASS(Prize, (), (Name, Count), (), ())
};

// Covers the kinds of members that have to survive: numbers, lists, an optional date, an object
// behind a pointer and a private member.
class TripSave {
 public:
  static inline int Miles = 5;
  static inline std::vector<std::string> Places{"home"};
  static inline std::optional<DateTime> Start;
  static inline std::shared_ptr<Prize> Won;
  static inline int Forecast = 0;  // fetched by each device
  static inline int Screen = 0;    // stored per device
  static inline std::vector<std::string> Log;
  // Not part of the description below, so it is not saved. The test that reads it sets it to 0
  // first.
  static inline int restored = 0;

  static int Secret() { return _secret; }
  static void SetSecret(int secret) { _secret = secret; }
  static void OnRestored() { ++restored; }

  // Screen and Log stay on the device and so have no merge rule. SavedApart also takes Log out of
  // the general save; only SaveApart writes it.
  static constexpr Note Notes[] = {{"Screen", Local}, {"Log", Local | SavedApart}};
  static constexpr MergeRule Merging[] = {{Merge::Newest, "Miles Places Start Won _secret"},
                                          {Merge::Fetched, "Forecast"}};

 private:
  static inline int _secret = 1;
  // The last list describes the private member, which is what lets the save code reach _secret.
  BOOST_DESCRIBE_CLASS(TripSave, (), (Miles, Places, Start, Won, Forecast, Screen, Log), (), (_secret))
};
// The second argument is the key of the stored record. Tests that write raw records use it, while
// error messages name the class, as in TripSave.Places.
const SaveDefinitionClass<TripSave> trip(SaveFieldType::Synced, "Old.TripRecord");

struct DeviceSave {
  static inline bool WasSeen = false;
  BOOST_DESCRIBE_CLASS(DeviceSave, (), (WasSeen), (), ())
};
const SaveDefinitionClass<DeviceSave> device;

// Save classes with the same key, as two features might have.
template <int>
struct Twin {
  // Each number makes a class with a Count of its own, so only equal keys in storage could mix
  // them up.
  static inline int Count = 0;
  BOOST_DESCRIBE_CLASS(Twin, (), (Count), (), ())
};

class SaveTest : public EngineTest, public Tracked {
 protected:
  // Static members outlive a test, so they are reset before Start loads the files of this one.
  SaveTest() {
    SaveClasses::ResetStaticVariables();
    SaveManager::Start();
  }
  // Transport is static as well and would otherwise stay in place for the following tests.
  ~SaveTest() override { SaveManager::Transport = nullptr; }

  // Restarts like a new process.
  void Restart() {
    World.reset();
    World.emplace();
    // Has to come before Start, or values from before the restart could pass for loaded ones.
    SaveClasses::ResetStaticVariables();
    SaveManager::Start();
  }
};

TEST_F(SaveTest, EveryMemberSurvivesARestart) {
  TripSave::Miles = -7;
  TripSave::Places = {"lake", "hill"};
  // A set optional that holds the unset date must not come back as an empty optional.
  TripSave::Start = TimeManager::UnsetDateTime;
  TripSave::Won = std::make_shared<Prize>(Prize{"cup", 2});
  TripSave::Screen = 3;
  TripSave::SetSecret(9);
  DeviceSave::WasSeen = true;
  SaveManager::SaveClass<TripSave>();
  Restart();
  EXPECT_EQ(TripSave::Miles, -7);
  EXPECT_THAT(TripSave::Places, ElementsAre("lake", "hill"));
  EXPECT_EQ(TripSave::Start, TimeManager::UnsetDateTime);
  EXPECT_EQ(*TripSave::Won, (Prize{"cup", 2}));
  EXPECT_EQ(TripSave::Screen, 3);
  EXPECT_EQ(TripSave::Secret(), 9);
  EXPECT_FALSE(DeviceSave::WasSeen) << "only one class was saved";

  SaveClasses::ResetStaticVariables();
  // Reset means the initial value from the declaration, here 5, and not zero.
  EXPECT_EQ(TripSave::Miles, 5);
  EXPECT_THAT(TripSave::Places, ElementsAre("home"));
  EXPECT_EQ(TripSave::Won, nullptr);
}

TEST_F(SaveTest, SaveFieldWritesOnlyThatField) {
  TripSave::Miles = 6;
  TripSave::Screen = 4;
  // Miles has changed too but is not named, so the restart brings back 5.
  SaveManager::SaveField<TripSave>({"Screen"});
  Restart();
  EXPECT_EQ(TripSave::Miles, 5);
  EXPECT_EQ(TripSave::Screen, 4);
}

TEST_F(SaveTest, TheFilesOfAllPlayersThatAnOlderBuildHasLeftAreImported) {
  const std::filesystem::path folder = DataRoot() / "players";
  const auto write = [&](const std::string& name, const std::string& player, const std::string& miles) {
    const std::filesystem::path path = folder / (name + ".db");
    StoredRecords records{{SaveClasses::Of(typeid(TripSave)).Place(), {{"Miles", miles}}}};
    // The player is read from this record and not from the name of the file. Without it the file
    // belongs to nobody known, as with "c", whose 56 miles must not reach the current player.
    if (!player.empty()) records["(device)"]["player"] = player;
    RecordStoreFile(path, DataRoot() / "saves.key").Write(records);
    // All files get the same time, so the import cannot tell by their dates which one belongs to
    // the current player.
    last_write_time(path, std::filesystem::file_time_type());  // as after a copy
  };
  write("a", UserUtils::ConstantUserId(), "12");
  write("b", "friend", "34");
  write("c", "", "56");
  Restart();
  EXPECT_EQ(TripSave::Miles, 12);
  EXPECT_FALSE(exists(folder));
  SaveManager::SwitchPlayer("friend");
  EXPECT_EQ(TripSave::Miles, 34);
}

TEST_F(SaveTest, LeavingTheGameDoesNotSerializeALongMemberAgain) {
  TripSave::Log = {"rain"};
  SaveApart<TripSave>("Log", TripSave::Log);
  // Changed after SaveApart and never passed to it again, so SaveAll leaves "rain" on the disk.
  TripSave::Log = {"sun"};
  SaveManager::SaveAll();
  Restart();
  EXPECT_THAT(TripSave::Log, ElementsAre("rain"));
}

TEST_F(SaveTest, LeavingTheGameSavesEverythingInsideTheHandler) {
  // A component that changes save data in its own pause, focus and quit handlers.
  struct LateWriter : Component {
    // Each way of leaving adds one mile in the handler itself. A save made before the handlers of
    // the components would miss it.
    void OnPaused(bool) override { ++TripSave::Miles; }
    void OnFocusChanged(bool) override { ++TripSave::Miles; }
    void OnQuit() override { ++TripSave::Miles; }
  };
  int miles = 5;
  // The plus signs turn the lambdas into function pointers, since a braced list needs one common
  // type. The saved miles carry over from round to round: 6, 7, 8.
  for (void (*leave)() : {+[] { Objects::Current().Pause(true); }, +[] { Objects::Current().ChangeFocus(false); },
                          +[] { Objects::Current().Quit(); }}) {
    Object::New("traveller").Add<LateWriter>();
    // Compared exactly with the stored leave time, so nothing may move the clock between here and
    // the handler.
    const DateTime now = Time::Local();
    leave();
    Restart();  // the process died right after
    EXPECT_EQ(TripSave::Miles, ++miles);
    EXPECT_EQ(TimeManager::GetGameLastLeaveTime(), now);
  }
}

TEST_F(SaveTest, UnreadableFieldsResetAndTheOthersLoad) {
  TripSave::Miles = 6;
  SaveManager::SaveAll();
  World.reset();
  {
    World.emplace();
    RecordStore store(DataRoot() / "saves.db", DataRoot() / "saves.key");
    // Both texts are wrong in different ways: an object where a list belongs, and JSON that cannot
    // be parsed. The stored Miles is not touched and has to load as 6.
    PlayerRecordStore(store, UserUtils::ConstantUserId())
        .Save("Old.TripRecord", {{"Places", "{\"a\":1}"}, {"_secret", "[oops"}});
  }
  Restart();
  EXPECT_EQ(TripSave::Miles, 6);
  EXPECT_THAT(TripSave::Places, ElementsAre("home"));
  EXPECT_EQ(TripSave::Secret(), 1);
  EXPECT_THAT(TakeErrors(), testing::UnorderedElementsAre(HasSubstr("TripSave.Places"), HasSubstr("TripSave._secret")));
}

TEST_F(SaveTest, SavesThatCannotBeOpenedAreNotOverwritten) {
  TripSave::Miles = 6;
  SaveManager::SaveAll();
  World.reset();
  const auto file = DataRoot() / "saves.key", aside = DataRoot() / "aside";
  std::filesystem::rename(file, aside);
  // A folder in place of the key file makes opening fail while saves.db stays intact.
  std::filesystem::create_directory(file);
  Restart();
  // Writing now would replace the real saves with defaults, and the last line of the test would
  // find 5 miles instead of 6.
  SaveManager::SaveAll();
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("The saves cannot be opened")));
  EXPECT_FALSE(SaveManager::IsSafe()) << "nothing may be sold now";
  std::filesystem::remove(file);
  std::filesystem::rename(aside, file);
  Restart();
  EXPECT_EQ(TripSave::Miles, 6);
}

TEST_F(SaveTest, EachPlayerHasARecordOfTheirOwn) {
  const std::string first = SaveManager::Player();
  TripSave::Miles = 6;
  TripSave::Screen = 4;
  // Nothing is saved explicitly here, so SwitchPlayer itself has to store the 6 miles of the first
  // player before it loads the defaults of the other.
  for (const auto& [player, miles] : std::vector<std::pair<std::string, int>>{{"someone else", 5}, {first, 6}}) {
    SaveManager::SwitchPlayer(player);
    EXPECT_EQ(TripSave::Miles, miles);
    EXPECT_EQ(TripSave::Screen, 4) << "belongs to the device";
  }
}

TEST_F(SaveTest, ProgressSurvivesTheLossOfThePreferences) {
  const std::string player = UserUtils::ConstantUserId();
  TripSave::Miles = 6;
  SaveManager::SaveAll();
  // The preferences hold the id of the player. After their loss it has to come from the saves, as
  // a new id would start with an empty record.
  Preferences::Delete("MarketingSDK_ConstantUserId");
  Restart();
  EXPECT_EQ(UserUtils::UserId(), player);
  EXPECT_EQ(TripSave::Miles, 6);
}

TEST_F(SaveTest, EqualKeysNeedSeparateStoresAndMayRegisterInAnyOrder) {
  // Takes all registered classes out and keeps them for the last line. Without putting them back,
  // later tests would have no TripSave.
  const auto others = SaveClasses::Exchange({});
  // The definition is a temporary object; the registration made by its constructor stays.
  SaveDefinitionClass<Twin<1>>(SaveFieldType::Local, "Twin");
  SaveDefinitionClass<Twin<2>>(SaveFieldType::Local, "Twin", "events");
  Restart();
  Twin<1>::Count = 1;
  Twin<2>::Count = 2;
  SaveManager::SaveAll();

  SaveClasses::Exchange({});
  // The reverse order must not swap the two counts: the store tells the classes apart, not their
  // position.
  SaveDefinitionClass<Twin<2>>(SaveFieldType::Local, "Twin", "events");
  SaveDefinitionClass<Twin<1>>(SaveFieldType::Local, "Twin");
  Restart();
  EXPECT_EQ(Twin<1>::Count, 1);
  EXPECT_EQ(Twin<2>::Count, 2);
  EXPECT_THAT(Errors, testing::IsEmpty());

  // Has both the key and the store of Twin<1>, which is the one combination that is reported.
  SaveDefinitionClass<Twin<3>>(SaveFieldType::Local, "Twin");
  Restart();
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Two classes are saved as Twin")));
  SaveClasses::Exchange(others);
}

TEST_F(SaveTest, RestoreLoadsChangesFromAnotherDevice) {
  // Static, so that the lambda below can set it without a capture.
  static Ref<RecordTransport> own;
  SaveManager::Transport = []() -> std::unique_ptr<RecordTransport> {
    auto transport = std::make_unique<LocalRecordTransport>(DataRoot() / "cloud.db", DataRoot() / "cloud.key");
    own = *transport;
    return transport;
  };
  Restart();
  TripSave::restored = 0;
  TripSave::Screen = 4;
  SaveManager::SaveAll();
  // Exchanges what this device has. Load waits for the disk, so this does not depend on its speed.
  for (int exchange = 0; exchange < 4; ++exchange) {
    own->Load({});
    World->Run(0.1);
  }
  std::int64_t time = 4'000'000'000'000;  // after every change on this device
  const auto restore = [&](StoredRecord changes) {
    std::map<std::string, std::int64_t> times;
    // Gives each member a later time than any before it. The loop runs before "(changed)" is
    // added, so that entry gets no time itself.
    for (const auto& [member, text] : changes) times[member] = ++time;
    changes["(changed)"] = WriteJson(times);
    std::optional<bool> isNews;
    bool isStored = false;
    // A second transport on the same files plays the other device.
    LocalRecordTransport(DataRoot() / "cloud.db", DataRoot() / "cloud.key")
        .Store(
            [&] {
              return StoredRecords{{"Old.TripRecord", changes}};
            },
            {this, [&](bool) { isStored = true; }});
    EXPECT_TRUE(World->RunUntil([&] { return isStored; }, 10));
    SaveManager::Restore({this, [&](bool answer) { isNews = answer; }});
    // A change made while the answer is still on its way must survive it.
    TripSave::Screen = 5;  // while the restore is in progress
    EXPECT_TRUE(World->RunUntil([&] { return isNews.has_value(); }, 10));
    return isNews;
  };
  // Forecast is loaded but is no news to the player, as each device fetches it anyway. If no
  // answer came, the empty optional would differ from false and fail here too.
  EXPECT_EQ(restore({{"Forecast", "3"}}), false);
  EXPECT_EQ(TripSave::Forecast, 3);
  EXPECT_EQ(TripSave::restored, 0);
  EXPECT_EQ(restore({{"Forecast", "4"}, {"Miles", "77"}}), true);
  EXPECT_EQ(TripSave::Miles, 77);
  EXPECT_EQ(TripSave::Screen, 5);
  EXPECT_EQ(TripSave::restored, 1);
}

}  // namespace
