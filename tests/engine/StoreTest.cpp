/*
 * Exercises the encrypted record store and, on top of it, the store that syncs a player's records
 * with a remote copy. The first tests save through a RecordStore and load again, mostly through a
 * new one on the same database and key, often after damaging rows, files or the key in between.
 * The sync tests put PlayerRecordStore between a device's store and a transport: local changes are
 * merged with the remote records before they are sent, and remote ones reach the game only through
 * Restore. Answers arrive on the main loop, so World has to advance before they are checked.
 */
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <sstream>

#include "engine/storage/Files.h"
#include "engine/storage/RecordStore.h"
#include "engine/storage/RecordStorePlayer.h"
#include "support/EngineTest.h"
#include "support/FullDisk.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::Pair;

namespace {
// The records in the remote storage, and whether it can be reached.
struct RemoteStorage {
  StoredRecords Records;
  bool IsReachable = true;
  // Serves as the version of the records. A transport that has seen a lower count has to load
  // again before it may store.
  int Changes = 0;
};

// Plays the remote side with optimistic locking: Load notes the count of changes it has seen, and
// Store writes only while that count is still the current one.
class TestTransport : public RecordTransport {
 public:
  explicit TestTransport(RemoteStorage& remote) : _remote(remote) {}
  void Load(Action<bool, StoredRecords> done) override {
    if (_remote.IsReachable) _loaded = _remote.Changes;
    // The call runs later on the main loop and reads the remote then, while _loaded keeps the
    // count from the time of Load. A change in between therefore makes the next Store refuse, and
    // the records are merged once more. The transport must still exist when the call runs.
    PostToMain([this, done] { done(_remote.IsReachable, _remote.Records); });
  }
  void Store(Collect collect, Action<bool> done) override {
    if (!_remote.IsReachable) return;  // it would try again later
    const bool isNewest = _loaded == _remote.Changes;
    // Asks the caller for its records only if nothing has changed since the load, so a refused
    // store takes nothing from it.
    const StoredRecords records = isNewest ? collect() : StoredRecords();
    for (const auto& [record, members] : records)
      for (const auto& [member, text] : members) _remote.Records[record][member] = text;
    // Raising both counts together keeps the device's own store from looking like a change made
    // elsewhere. An empty collection leaves the count alone.
    if (!records.empty()) _loaded = ++_remote.Changes;
    PostToMain([done, isNewest] { done(isNewest); });
  }

 private:
  RemoteStorage& _remote;
  int _loaded = 0;
};

// The higher number counts, and "Volume" belongs to the device.
RecordMerger HighestNumbers() {
  const auto merge = [](const std::string&, StoredRecord mine, const StoredRecord& theirs) {
    // A member that mine lacks is created as an empty text, which atoi reads as 0, so any positive
    // number replaces it. With Level 8 here and 9 there the result is 9; with equal numbers mine
    // stays.
    for (const auto& [member, text] : theirs)
      if (std::atoi(mine[member].c_str()) < std::atoi(text.c_str())) mine[member] = text;
    mine.erase("Volume");
    return mine;
  };
  return {merge, [](const std::string&, const StoredRecord&, StoredRecord&) {}};
}
}  // namespace

class StoreTest : public EngineTest, public Tracked {
 protected:
  // Often used as a temporary, as in Open()->Save(...). The store is then destroyed at the end of
  // the statement, and the tests rely on its saves being on disk by that time.
  std::unique_ptr<RecordStore> Open() { return std::make_unique<RecordStore>(File, Key); }

  // Changes the main database behind the store's back and leaves its copy as it was. Close the
  // store first.
  void ChangeRows(const char* sql) { SqlDatabase(File).Run(sql); }
  StoredRecord Reload(const std::string& record) { return Open()->Load(record); }

  std::filesystem::path File = DataRoot() / "saves.db", Key = DataRoot() / "saves.key";
};

TEST_F(StoreTest, KeepsRecordsAcrossARestart) {
  bool isSafe = false;
  auto store = Open();
  EXPECT_THAT(store->Load("Global"), IsEmpty());
  store->Save("Global", {{"Gold", "100"}, {"Name", "\"Größe\""}});
  store->Save("Global", {{"Gold", "90"}}, {this, [&isSafe] { isSafe = true; }});
  store->Save("Other", {{"Gold", "1"}});
  // The second save replaced Gold and kept Name, so a save adds to the record instead of replacing
  // it. Load shows this at once, whether or not the disk has it yet.
  EXPECT_THAT(store->Load("Global"), ElementsAre(Pair("Gold", "90"), Pair("Name", "\"Größe\"")));
  // The answer waits for the main loop, however fast the disk was.
  EXPECT_FALSE(isSafe);
  World->Step(0.1f);
  EXPECT_TRUE(isSafe);
  store.reset();
  EXPECT_THAT(Reload("Global"), ElementsAre(Pair("Gold", "90"), Pair("Name", "\"Größe\"")));
  EXPECT_THAT(Open()->Names(), ElementsAre("Global", "Other"));
}

// A lock that is held meanwhile would stop the test for ever.
TEST_F(StoreTest, WhatACallbackCapturesMaySaveWhileItIsDestroyed) {
  const auto store = Open();
  // A shared_ptr runs its deleter even for a null pointer, so this save happens at the moment when
  // the last copy of the callback below is destroyed.
  std::shared_ptr<void> captured(nullptr, [&store](void*) { store->Save("Other", {{"Gold", "1"}}); });
  World.reset();  // callbacks are dropped from now on
  store->Save("Global", {{"Gold", "100"}}, {this, [captured = std::move(captured)] {}});
  store->WaitForSaves();
  EXPECT_THAT(store->Load("Other"), ElementsAre(Pair("Gold", "1")));
}

TEST_F(StoreTest, FilesAreEncryptedAndOnlyTheOwnerCanReadTheKey) {
  Open()->Save("Account", {{"Password", "\"open sesame\""}});
  // Goes through the whole data folder, so that copies and side files of the database are checked
  // as well as the database itself.
  for (const std::string& name : Files::List("")) {
    EXPECT_THAT(Files::Read(name).value(), Not(HasSubstr("sesame"))) << name;
  }
  EXPECT_EQ(std::filesystem::status(Key).permissions(),
            std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
}

TEST_F(StoreTest, ALostKeyFileIsRestoredFromItsCopy) {
  Open()->Save("Global", {{"Gold", "100"}});
  const std::string key = Files::Read(Key).value(), copy = Key.string() + ".copy";
  // Differs from the right key in its first character only, so it has the form and length of a key
  // but cannot open the records.
  const std::string otherKey = (key[0] == 'A' ? "B" : "A") + key.substr(1);
  // Six cases: the key file and then its copy is deleted, filled with nonsense, or given a wrong
  // key. Each reload must repair the damaged file, because the next case counts on the other one
  // being intact.
  for (const std::string& damaged : {Key.string(), copy})
    for (const std::string& text : {std::string(), std::string("no key"), otherKey}) {
      SCOPED_TRACE(damaged + ": " + text);
      text.empty() ? void(Files::Delete(damaged)) : Files::Write(damaged, text);
      EXPECT_THAT(Reload("Global"), ElementsAre(Pair("Gold", "100")));
      EXPECT_EQ(Files::Read(damaged), key);
    }
}

TEST_F(StoreTest, WithoutTheirKeyTheRecordsCannotBeOpenedAndStayUntouched) {
  Open()->Save("Global", {{"Gold", "100"}});
  const std::string key = Files::Read(Key).value();
  Files::Delete(Key);
  Files::Delete(Key.string() + ".copy");
  // Tries twice because the first attempt must not leave a new key behind, with which the second
  // would open and the old records would be lost.
  for (int start = 0; start < 2; ++start) EXPECT_THROW(Open(), LostKeyError);
  Files::Write(Key, key);
  EXPECT_THAT(Reload("Global"), ElementsAre(Pair("Gold", "100")));
}

TEST_F(StoreTest, ADamagedRecordIsRestoredFromTheCopyOrElseFromItsPreviousState) {
  // Generation 2 is the second save below. In turn a value is overwritten, another member's valid
  // value is put in its place, one member disappears, the whole generation disappears, and its
  // number becomes the largest signed 64-bit integer, to which 1 cannot be added. The second case
  // is found only if a value is bound to its member.
  const char* damages[] = {
      "UPDATE members SET value = zeroblob(40) WHERE generation = 2 AND member = 'a'",
      ("UPDATE members SET value = (SELECT value FROM members WHERE generation = 2 AND member = 'b')"
       " WHERE generation = 2 AND member = 'a'"),
      "DELETE FROM members WHERE generation = 2 AND member = 'a'",
      "DELETE FROM members WHERE generation = 2",
      "UPDATE members SET generation = 9223372036854775807 WHERE generation = 2",
  };
  for (const char* damage : damages)
    for (const bool hasCopy : {true, false}) {
      SCOPED_TRACE(damage);
      Files::Delete(File);
      Files::Delete(File.string() + ".copy");
      {
        const auto store = Open();
        store->Save("Global", {{"a", "1"}, {"b", "1"}});
        store->Flush();  // otherwise both saves could be merged into one generation
        store->Save("Global", {{"a", "2"}, {"b", "2"}});
      }
      ChangeRows(damage);
      if (!hasCopy) Files::Delete(File.string() + ".copy");
      // The copy still has generation 2. Without it the store goes back to generation 1 for both
      // members, since a record with one value from each save never existed.
      const std::string expected = hasCopy ? "2" : "1";
      EXPECT_THAT(Reload("Global"), ElementsAre(Pair("a", expected), Pair("b", expected)));
      TakeErrors();
      // Saving must go on from the restored state: b keeps its value, and the new generation has
      // to count as the latest even after the damage to the numbers.
      Open()->Save("Global", {{"a", "3"}});
      EXPECT_THAT(Reload("Global"), ElementsAre(Pair("a", "3"), Pair("b", expected)));
    }
}

TEST_F(StoreTest, ADamagedFileIsSetAsideAndRebuilt) {
  const auto write = [this](std::streamoff at, std::size_t count) {
    // Opening with in and out together keeps the contents, so only count bytes from the given
    // offset are overwritten.
    std::fstream(File, std::ios::in | std::ios::out | std::ios::binary).seekp(at) << std::string(count, '?');
  };
  // The middle page is found by rounding down to a multiple of 4096: for 102400 bytes, 51200 /
  // 4096 gives 12 and the page starts at 49152. SQLite fills a page from its end, which is why the
  // description of the first table is hit shortly before byte 4096.
  const std::pair<const char*, std::function<void()>> damages[] = {
      {"its head", [&] { write(0, 100); }},
      {"all of it", [&] { write(0, file_size(File)); }},
      {"a page in the middle", [&] { write(static_cast<std::streamoff>(file_size(File) / 2 / 4096 * 4096), 4096); }},
      {"the description of its table", [&] { write(4096 - 100, 20); }},
      {"cut off", [&] { resize_file(File, file_size(File) / 3); }},
      {"empty", [&] { resize_file(File, 0); }},
      {"gone", [&] { remove(File); }},
  };
  // The label of the damage is saved as the name in the records, so a record left over from an
  // earlier round would not match.
  for (const auto& [name, damage] : damages) {
    {
      const auto store = Open();
      for (int i = 0; i < 100; ++i)
        store->Save(Format("Record{}", i), {{"text", std::string(300, 'x')}, {"name", name}});
    }
    damage();
    {
      const auto store = Open();
      for (int i = 0; i < 100; ++i) EXPECT_EQ(store->Load(Format("Record{}", i))["name"], name) << i;
      store->Save("Record5", {{"name", "new"}});
    }
    TakeErrors();
    EXPECT_EQ(Reload("Record5")["name"], "new") << name;
  }
  EXPECT_TRUE(exists(std::filesystem::path(File.string() + ".damaged")));
}

TEST_F(StoreTest, DamageDuringTheGameLosesNothingSaved) {
  const auto store = Open();
  for (int i = 0; i < 50; ++i) store->Save(Format("Record{}", i), {{"text", std::string(300, 'x')}});
  // The copy may not exist yet when Flush returns. Once the file is removed the older records can
  // only come from there, so the loop below waits for it.
  store->Flush();
  while (!exists(std::filesystem::path(File.string() + ".copy"))) std::this_thread::yield();
  // On Linux a removed file can still be written through an open handle without any error, so the
  // store has to notice by itself that the path is gone.
  std::filesystem::remove(File);
  store->Save("Record1", {{"text", "new"}});
  EXPECT_EQ(store->Load("Record1")["text"], "new");
  EXPECT_EQ(store->Load("Record2")["text"], std::string(300, 'x'));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("is missing")));
}

TEST_F(StoreTest, ASaveThatTheDiskRefusesIsRepeated) {
  auto store = Open();
  store->Save("Global", {{"a", "1"}});
  store->Flush();

  int answers = 0;
  const auto save = [&](StoredRecord members) {
    store->Save("Global", std::move(members), {this, [&] { ++answers; }});
    // Flushing tries the disk now, and the step delivers the answer if there is one.
    store->Flush();
    World->Step(0.1f);
  };
  const std::string large(500'000, 'x');
  {
    const FullDisk disk(100'000);
    save({{"a", large}, {"b", large}});
    EXPECT_TRUE(store->HasFailed());
    // The refused members, 1000000 bytes against a limit of 100000, are not shown as saved: Load
    // gives the last state that reached the disk, and no answer comes.
    EXPECT_THAT(store->Load("Global"), ElementsAre(Pair("a", "1")));
    EXPECT_EQ(answers, 0);
  }
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Cannot save Global")));

  save({{"a", "2"}});
  EXPECT_FALSE(store->HasFailed());
  // The refused save is written along with this one, so both callbacks answer. Its b is kept,
  // while its a gives way to the newer 2.
  EXPECT_EQ(answers, 2);
  EXPECT_THAT(store->Load("Global"), ElementsAre(Pair("a", "2"), Pair("b", large)));
}

TEST_F(StoreTest, TwoProcessesWriteAtOnce) {
  constexpr int Count = 100;
  const auto write = [this](const std::string& name) {
    const auto store = Open();
    for (int i = 1; i <= Count; ++i) {
      store->Save("Shared", {{name, std::to_string(i)}});
      store->Save(name, {{"a", std::to_string(i)}, {"b", std::to_string(i)}});
      // Flushing only at every tenth round lets saves pile up and be written together, while the
      // other process does the same.
      if (i % 10 == 0) store->Flush();
    }
  };
  std::vector<pid_t> children;
  for (const char* name : {"first", "second"}) {
    // No store is open at this point, because a SQLite connection must not be carried over a fork.
    children.push_back(fork());
    if (children.back() == 0) {
      write(name);
      // Leaves without running destructors or the rest of the test program, which belong to the
      // parent. The exit code tells it whether errors were logged.
      _exit(Errors.empty() ? 0 : 1);
    }
  }
  for (const pid_t child : children) {
    // Starts as a failure, so a waitpid that sets nothing does not pass.
    int status = 1;
    waitpid(child, &status, 0);
    EXPECT_EQ(status, 0);
  }
  // Each process wrote only its own member of the shared record. Both must be there, or one
  // process has overwritten the other's state.
  EXPECT_THAT(Reload("Shared"), ElementsAre(Pair("first", "100"), Pair("second", "100")));
  EXPECT_THAT(Reload("first"), ElementsAre(Pair("a", "100"), Pair("b", "100")));
}

TEST_F(StoreTest, APlayersRecordsSyncToOtherDevices) {
  // Two databases act as two devices, and cloud.db, which both transports open, connects them.
  RecordStore phoneStore(DataRoot() / "phone.db", Key), tabletStore(DataRoot() / "tablet.db", Key);
  const auto open = [](RecordStore& device) {
    return std::make_unique<PlayerRecordStore>(
        device, "player/1", HighestNumbers(),
        std::make_unique<LocalRecordTransport>(DataRoot() / "cloud.db", DataRoot() / "cloud.key"));
  };
  const auto phone = open(phoneStore), tablet = open(tabletStore);
  int changes = 0;
  std::vector<bool> answers;
  tablet->ChangedElsewhere.Add(this, [&changes] { ++changes; });
  const auto restore = [&] {
    tablet->Restore({this, [&answers](bool isDifferent) { answers.push_back(isDifferent); }});
    World->Run(0.1);
  };

  phone->Save("Global", {{"Level", "7"}, {"Gold", "100"}, {"Volume", "3"}});
  World->RunUntil([&] { return changes > 0; }, 1e6, 0.01f);
  // The tablet has been told of the change, but its game still sees the old state until it asks
  // for it.
  EXPECT_THAT(tablet->Load("Global"), IsEmpty());
  restore();
  EXPECT_THAT(tablet->Load("Global"), ElementsAre(Pair("Gold", "100"), Pair("Level", "7")));
  restore();
  // The second Restore finds nothing new, so it answers false.
  EXPECT_THAT(answers, ElementsAre(true, false));
  EXPECT_EQ(changes, 1);
}

// Whatever order the devices come back in, and even if another one stores between a load and a change.
TEST_F(StoreTest, NothingIsSentBeforeItWasMerged) {
  RemoteStorage remote = {.Records = {{"Global", {{"Level", "7"}}}, {"Other", {{"a", "1"}}}}};
  const auto device = Open();
  const auto open = [&] {
    return std::make_unique<PlayerRecordStore>(*device, "player", HighestNumbers(),
                                               std::make_unique<TestTransport>(remote));
  };
  const auto change = [&remote](const char* record, const char* member, const char* text) {
    remote.Records[record][member] = text;
    ++remote.Changes;
  };
  auto store = open();
  World->Run(0.1);
  store->Restore({});
  World->Run(0.1);
  EXPECT_EQ(store->Load("Global")["Level"], "7");

  remote.IsReachable = false;
  // A new store on the same device acts as a restart, this time without a connection.
  store = open();
  store->SaveTogether({{"Global", {{"Level", "8"}, {"Volume", "1"}}}, {"Other", {{"a", "5"}}}});
  World->Run(0.1);
  remote.IsReachable = true;
  // Both changes raise the count, as if another device had stored while this one was away.
  change("Global", "Level", "9");
  change("Other", "a", "2");
  store->Save("Global", {{"Level", "8"}, {"Gold", "1"}});
  World->Run(0.1);
  // Level takes the remote 9 over 8, a keeps the local 5 over 2, Gold is new, and Volume is left
  // out by the merge.
  const StoredRecords joined{{"Global", {{"Level", "9"}, {"Gold", "1"}}}, {"Other", {{"a", "5"}}}};
  EXPECT_EQ(remote.Records, joined);
  EXPECT_EQ(store->Load("Global")["Level"], "8") << "the game has not taken it over yet";

  change("Global", "Gold", "30");
  // The store has not seen the last change, so sending 20 is refused at first. It has to load and
  // merge, and 30 wins.
  store->Save("Global", {{"Gold", "20"}});
  World->Run(0.1);
  EXPECT_EQ(remote.Records["Global"]["Gold"], "30");
  store->Restore({});
  World->Run(0.1);
  // Restore brings in the merged numbers and leaves the device's own Volume as it was.
  EXPECT_THAT(store->Load("Global"), ElementsAre(Pair("Gold", "30"), Pair("Level", "9"), Pair("Volume", "1")));
}

TEST_F(StoreTest, ANewDeviceNeverOverwritesThePlayersRemoteRecords) {
  RemoteStorage remote = {.Records = {{"Global", {{"Level", "70"}}}}, .IsReachable = false};
  const auto device = Open();
  const auto open = [&] {
    return std::make_unique<PlayerRecordStore>(*device, "player", HighestNumbers(),
                                               std::make_unique<TestTransport>(remote));
  };
  auto store = open();
  int changes = 0;
  // Takes the remote records over as soon as they are announced, as a game would do.
  const auto takeOver = [&] {
    ++changes;
    store->Restore({});
  };
  store->ChangedElsewhere.Add(this, takeOver);
  store->Save("Global", {{"Level", "1"}});
  World->Run(0.1);
  remote.IsReachable = true;
  // While the remote was out of reach the device saved Level 1, and now it saves 2. Neither may
  // replace the 70, but the record Other, which the remote lacks, is sent.
  store->SaveTogether({{"Global", {{"Level", "2"}}}, {"Other", {{"a", "1"}}}});
  World->Run(0.1);
  EXPECT_EQ(store->Load("Global")["Level"], "70");
  EXPECT_EQ(remote.Records, (StoredRecords{{"Global", {{"Level", "70"}}}, {"Other", {{"a", "1"}}}}));

  store.reset();
  // The count of changes is not raised here, so the new value is found only because a new store
  // loads at its start.
  remote.Records["Global"]["Level"] = "71";  // while this device is off
  store = open();
  store->ChangedElsewhere.Add(this, takeOver);
  World->Run(0.1);
  EXPECT_EQ(store->Load("Global")["Level"], "71");
  EXPECT_EQ(changes, 2);
}
