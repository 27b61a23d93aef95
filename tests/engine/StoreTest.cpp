#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <sstream>

#include "engine/data/Files.h"
#include "engine/data/RecordStore.h"
#include "engine/data/RecordStorePlayer.h"
#include "support/EngineTest.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::Pair;

namespace {
// What stands elsewhere, and whether it can be reached.
struct Elsewhere {
  StoredRecords Records;
  bool IsReachable = true;
};

class TestTransport : public RecordTransport {
 public:
  explicit TestTransport(Elsewhere& elsewhere) : _elsewhere(elsewhere) {}
  void Load(Action<bool, StoredRecords> done) override {
    PostToMain([this, done] { done(_elsewhere.IsReachable, _elsewhere.Records); });
  }
  void Store(std::string record, StoredRecord members, Action<bool> done) override {
    if (_elsewhere.IsReachable)
      for (const auto& [member, text] : members) _elsewhere.Records[record][member] = text;
    PostToMain([done, isThere = _elsewhere.IsReachable] { done(isThere); });
  }

 private:
  Elsewhere& _elsewhere;
};
}  // namespace

class StoreTest : public EngineTest, public Tracked {
 protected:
  std::unique_ptr<RecordStore> Open() { return std::make_unique<RecordStore>(File, Key); }

  void ChangeRows(const char* sql) { SqlDatabase(File).Run(sql); }
  StoredRecord Reload(const std::string& record) { return Open()->Load(record); }

  std::filesystem::path File = DataRoot() / "saves.db", Key = DataRoot() / "saves.key";
};

TEST_F(StoreTest, KeepsRecordsOverARestart) {
  bool isSafe = false;
  auto store = Open();
  EXPECT_THAT(store->Load("Global"), IsEmpty());
  store->Save("Global", {{"Gold", "100"}, {"Name", "\"Größe\""}});
  store->Save("Global", {{"Gold", "90"}}, {this, [&isSafe](bool ok) { isSafe = ok; }});
  store->Save("Other", {{"Gold", "1"}});
  EXPECT_THAT(store->Load("Global"), ElementsAre(Pair("Gold", "90"), Pair("Name", "\"Größe\"")));
  EXPECT_FALSE(isSafe);
  World->Step(0.1f);
  EXPECT_TRUE(isSafe);
  store.reset();
  EXPECT_THAT(Reload("Global"), ElementsAre(Pair("Gold", "90"), Pair("Name", "\"Größe\"")));
  EXPECT_THAT(Open()->Names(), ElementsAre("Global", "Other"));
}

TEST_F(StoreTest, NothingIsReadableWithoutTheKeyOfTheOwner) {
  Open()->Save("Account", {{"Password", "\"open sesame\""}});
  for (const std::string& name : Files::List("")) {
    EXPECT_THAT(Files::Read(name).value(), Not(HasSubstr("sesame"))) << name;
  }
  EXPECT_EQ(std::filesystem::status(Key).permissions(),
            std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
}

TEST_F(StoreTest, ALostKeyFileIsRestoredFromItsCopy) {
  Open()->Save("Global", {{"Gold", "100"}});
  const std::string key = Files::Read(Key).value(), copy = Key.string() + ".copy";
  const std::string otherKey = (key[0] == 'A' ? "B" : "A") + key.substr(1);
  for (const std::string& harmed : {Key.string(), copy})
    for (const std::string& text : {std::string(), std::string("no key"), otherKey}) {
      SCOPED_TRACE(harmed + ": " + text);
      text.empty() ? void(Files::Delete(harmed)) : Files::Write(harmed, text);
      EXPECT_THAT(Reload("Global"), ElementsAre(Pair("Gold", "100")));
      EXPECT_EQ(Files::Read(harmed), key);
    }
}

TEST_F(StoreTest, RecordsThatNoKeyOpensAreSetAsideUntouched) {
  Open()->Save("Global", {{"Gold", "100"}});
  const std::string key = Files::Read(Key).value();
  Files::Delete(Key);
  Files::Delete(Key.string() + ".copy");
  EXPECT_THAT(Reload("Global"), IsEmpty());
  const std::filesystem::path aside = DataRoot() / "unreadable-1";
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("set aside in " + aside.string())));
  Open()->Save("Global", {{"Gold", "1"}});

  Files::Write(Key, key);
  std::filesystem::rename(aside / File.filename(), File);
  EXPECT_THAT(Reload("Global"), ElementsAre(Pair("Gold", "100")));
}

TEST_F(StoreTest, ADamagedStateGivesWayToTheOneBefore) {
  const char* harms[] = {
      "UPDATE members SET value = zeroblob(40) WHERE generation = 2 AND member = 'a'",
      ("UPDATE members SET value = (SELECT value FROM members WHERE generation = 2 AND member = 'b')"
       " WHERE generation = 2 AND member = 'a'"),
      "DELETE FROM members WHERE generation = 2 AND member = 'a'",
      "DELETE FROM members WHERE generation = 2",
  };
  for (const char* harm : harms) {
    Files::Delete(File);
    Files::Delete(File.string() + ".copy");
    {
      const auto store = Open();
      store->Save("Global", {{"a", "1"}, {"b", "1"}});
      store->Flush();  // or both would be one state
      store->Save("Global", {{"a", "2"}, {"b", "2"}});
    }
    ChangeRows(harm);
    EXPECT_THAT(Reload("Global"), ElementsAre(Pair("a", "1"), Pair("b", "1"))) << harm;
    Open()->Save("Global", {{"a", "3"}});
    TakeErrors();
    EXPECT_THAT(Reload("Global"), ElementsAre(Pair("a", "3"), Pair("b", "1"))) << harm;
  }
}

TEST_F(StoreTest, ADamagedFileIsSetAsideAndRebuilt) {
  const auto write = [this](std::streamoff at, std::size_t count) {
    std::fstream(File, std::ios::in | std::ios::out | std::ios::binary).seekp(at) << std::string(count, '?');
  };
  const std::pair<const char*, std::function<void()>> harms[] = {
      {"its head", [&] { write(0, 100); }},
      {"all of it", [&] { write(0, file_size(File)); }},
      {"a page in the middle", [&] { write(static_cast<std::streamoff>(file_size(File) / 2 / 4096 * 4096), 4096); }},
      {"the description of its table", [&] { write(4096 - 100, 20); }},
      {"cut off", [&] { resize_file(File, file_size(File) / 3); }},
      {"empty", [&] { resize_file(File, 0); }},
      {"gone", [&] { remove(File); }},
  };
  for (const auto& [name, harm] : harms) {
    {
      const auto store = Open();
      for (int i = 0; i < 100; ++i)
        store->Save(Format("Record{}", i), {{"text", std::string(300, 'x')}, {"name", name}});
    }
    harm();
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
  store->Flush();
  while (!exists(std::filesystem::path(File.string() + ".copy"))) std::this_thread::yield();
  std::filesystem::remove(File);
  store->Save("Record1", {{"text", "new"}});
  EXPECT_EQ(store->Load("Record1")["text"], "new");
  EXPECT_EQ(store->Load("Record2")["text"], std::string(300, 'x'));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("is missing")));
}

TEST_F(StoreTest, AFullDiskIsReportedAndKeepsTheOldState) {
  const auto store = Open();
  store->Save("Global", {{"a", "1"}});
  store->Flush();

  std::vector<bool> answers;
  const auto save = [&](const std::string& text) {
    store->Save("Global", {{"a", text}}, {this, [&](bool isSafe) { answers.push_back(isSafe); }});
    store->Flush();
    World->Step(0.1f);
  };
  std::signal(SIGXFSZ, SIG_IGN);
  rlimit limit;
  getrlimit(RLIMIT_FSIZE, &limit);
  const rlimit small = {100'000, limit.rlim_max};
  setrlimit(RLIMIT_FSIZE, &small);
  save(std::string(500'000, 'x'));
  setrlimit(RLIMIT_FSIZE, &limit);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Cannot save Global")));
  EXPECT_THAT(store->Load("Global"), ElementsAre(Pair("a", "1")));
  save("2");
  EXPECT_THAT(answers, ElementsAre(false, true));
  EXPECT_THAT(store->Load("Global"), ElementsAre(Pair("a", "2")));
}

TEST_F(StoreTest, TwoProcessesWriteAtOnce) {
  constexpr int Count = 100;
  const auto write = [this](const std::string& name) {
    const auto store = Open();
    for (int i = 1; i <= Count; ++i) {
      store->Save("Shared", {{name, std::to_string(i)}});
      store->Save(name, {{"a", std::to_string(i)}, {"b", std::to_string(i)}});
      if (i % 10 == 0) store->Flush();
    }
  };
  std::vector<pid_t> children;
  for (const char* name : {"first", "second"}) {
    children.push_back(fork());
    if (children.back() == 0) {
      write(name);
      _exit(Errors.empty() ? 0 : 1);
    }
  }
  for (const pid_t child : children) {
    int status = 1;
    waitpid(child, &status, 0);
    EXPECT_EQ(status, 0);
  }
  EXPECT_THAT(Reload("Shared"), ElementsAre(Pair("first", "100"), Pair("second", "100")));
  EXPECT_THAT(Reload("first"), ElementsAre(Pair("a", "100"), Pair("b", "100")));
}

TEST_F(StoreTest, APlayersRecordsFollowToOtherDevices) {
  const auto open = [this](const char* device) {
    return std::make_unique<PlayerRecordStore>(
        DataRoot() / device, Key, "player/1",
        std::make_unique<LocalRecordTransport>(DataRoot() / "cloud.db", DataRoot() / "cloud.key"));
  };
  const auto phone = open("phone"), tablet = open("tablet");
  int changes = 0;
  std::vector<bool> answers;
  tablet->ChangedElsewhere.Add(this, [&changes] { ++changes; });
  const auto restore = [&] {
    tablet->Restore({this, [&answers](bool isDifferent) { answers.push_back(isDifferent); }});
    World->Run(0.1);
  };

  phone->Save("Global", {{"Level", "7"}, {"Gold", "100"}});
  World->RunUntil([&] { return changes > 0; }, 1e6, 0.01f);
  EXPECT_THAT(tablet->Load("Global"), IsEmpty());
  restore();
  EXPECT_THAT(tablet->Load("Global"), ElementsAre(Pair("Gold", "100"), Pair("Level", "7")));
  restore();
  EXPECT_THAT(answers, ElementsAre(true, false));
  EXPECT_EQ(changes, 1);
}

TEST_F(StoreTest, ChangesMadeOfflineAreSentLaterAndNotOverwritten) {
  Elsewhere elsewhere = {.Records = {{"Global", {{"Level", "7"}}}, {"Other", {{"a", "1"}}}}};
  const auto open = [&] {
    return std::make_unique<PlayerRecordStore>(DataRoot(), Key, "player", std::make_unique<TestTransport>(elsewhere));
  };
  const auto restore = [this](PlayerRecordStore& store) {
    store.Restore({this, [](bool) {}});
    World->Run(0.1);
  };
  auto store = open();
  restore(*store);
  EXPECT_EQ(store->Load("Global")["Level"], "7");

  elsewhere.IsReachable = false;
  store->Save("Global", {{"Level", "8"}});
  World->Run(0.1);
  restore(*store);
  store.reset();
  store = open();
  elsewhere.IsReachable = true;
  elsewhere.Records["Other"]["a"] = "2";
  restore(*store);
  EXPECT_EQ(store->Load("Global")["Level"], "8");
  EXPECT_EQ(store->Load("Other")["a"], "2");
  EXPECT_EQ(elsewhere.Records["Global"]["Level"], "8");

  // What is saved again without a change is nothing to send.
  elsewhere.Records["Global"]["Level"] = "9";
  store->Save("Global", {{"Level", "8"}});
  World->Run(0.1);
  EXPECT_EQ(elsewhere.Records["Global"]["Level"], "9");
}

TEST_F(StoreTest, ANewDeviceNeverReplacesWhatThePlayerHasElsewhere) {
  Elsewhere elsewhere = {.Records = {{"Global", {{"Level", "70"}}}}, .IsReachable = false};
  const auto open = [&] {
    return std::make_unique<PlayerRecordStore>(DataRoot(), Key, "player", std::make_unique<TestTransport>(elsewhere));
  };
  auto store = open();
  int changes = 0;
  const auto takeOver = [&] {
    ++changes;
    store->Restore({});
  };
  store->ChangedElsewhere.Add(this, takeOver);
  store->Save("Global", {{"Level", "1"}});
  World->Run(0.1);
  elsewhere.IsReachable = true;
  store->SaveTogether({{"Global", {{"Level", "2"}}}, {"Other", {{"a", "1"}}}});
  World->Run(0.1);
  EXPECT_EQ(store->Load("Global")["Level"], "70");
  EXPECT_EQ(elsewhere.Records, (StoredRecords{{"Global", {{"Level", "70"}}}, {"Other", {{"a", "1"}}}}));

  store.reset();
  elsewhere.Records["Global"]["Level"] = "71";  // while this device is off
  store = open();
  store->ChangedElsewhere.Add(this, takeOver);
  World->Run(0.1);
  EXPECT_EQ(store->Load("Global")["Level"], "71");
  EXPECT_EQ(changes, 2);
}
