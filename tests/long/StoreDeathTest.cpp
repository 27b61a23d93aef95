/*
 * Forks processes that use a RecordStore, kills them with SIGKILL after a random delay and then
 * opens the files again in the test process to see what is left. The child reports through a pipe,
 * and the parent reads that pipe to its end after the death, so it knows which changes were
 * acknowledged. One test demands these changes and unbroken records; the other damages the start
 * of the file before each death and demands the records back.
 */
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>

#include "engine/base/Random.h"
#include "engine/storage/Files.h"
#include "engine/storage/RecordStore.h"
#include "support/EngineTest.h"

using namespace Engine;

// Kills store processes at random moments, including right at their start, and checks the files that they leave.
class StoreDeathTest : public EngineTest, public Tracked {
 protected:
  std::unique_ptr<RecordStore> Open() { return std::make_unique<RecordStore>(File, DataRoot() / "saves.key"); }

  // Returns the numbers that the process acknowledged before it was killed. The kill timer starts after `atLeast`
  // acknowledgements, because on a slow disk there would otherwise hardly be any.
  template <class F>
  std::vector<int> RunAndKill(F childProcess, std::size_t atLeast = 0) {
    int ends[2];
    if (pipe(ends) != 0) throw std::runtime_error("no pipe");
    const pid_t child = fork();
    if (child == 0) {
      alarm(60);  // neither a store that never answers nor a test that has crashed keeps CTest waiting
      close(ends[0]);
      // The child must not return into the test: it ends through _exit or a signal, and waits in
      // pause when its work is done.
      childProcess([end = ends[1]](int value) {
        if (write(end, &value, sizeof(value)) < 0) _exit(1);
      });
      while (true) pause();
    }
    // While the parent held this end open, read would not report the end of the pipe after the
    // child's death, and the last loop would hang.
    close(ends[1]);
    std::vector<int> acknowledgements;
    const auto listen = [&] {
      int value = 0;
      const bool heard = read(ends[0], &value, sizeof(value)) == sizeof(value);
      if (heard) acknowledgements.push_back(value);
      return heard;
    };
    while (acknowledgements.size() < atLeast && listen()) continue;
    usleep(static_cast<useconds_t>(Random().Range(0, 20'000)));
    kill(child, SIGKILL);
    // Until the child is gone it could still write to the files. What it had put into the pipe
    // stays readable.
    waitpid(child, nullptr, 0);
    while (listen()) continue;
    close(ends[0]);
    return acknowledgements;
  }

  std::filesystem::path File = DataRoot() / "saves.db";
};

TEST_F(StoreDeathTest, NoAcknowledgedChangeIsLost) {
  constexpr int Deaths = 300, Records = 3;
  int newest[Records] = {}, last = 0, deathsWhileSaving = 0;
  for (int death = 0; death < Deaths; ++death) {
    if (death % 25 == 0) {
      std::filesystem::remove_all(DataRoot());
      std::fill(std::begin(newest), std::end(newest), 0);
    }
    const auto saveForever = [&](auto tell) {
      const auto store = Open();
      int answers = 0;
      for (int value = last + 1;; ++value) {
        StoredRecord members;
        for (int i = 0; i < 10; ++i) members[std::to_string(i)] = std::to_string(value);
        store->Save(std::to_string(value % Records), members, {this, [&answers, tell, value] {
                                                                 ++answers;
                                                                 tell(value);
                                                               }});
        if (value % 10 != 0) continue;
        while (answers < value - last) World->Step(0.01f);  // reports each acknowledgement at once
        store->Flush();
      }
    };
    // Two deaths in three wait for an acknowledgement, which makes the 200 that the end of the
    // test demands. The others may hit the opening of the store.
    const std::vector<int> acknowledged = RunAndKill(saveForever, death % 3 == 0 ? 0 : 1);
    for (const int value : acknowledged) newest[value % Records] = value;
    deathsWhileSaving += !acknowledged.empty();

    const auto store = Open();
    for (int record = 0; record < Records; ++record) {
      const StoredRecord members = store->Load(std::to_string(record));
      if (members.empty() && newest[record] == 0) continue;
      ASSERT_EQ(members.size(), 10u) << "after death " << death;
      for (const auto& [name, text] : members) ASSERT_EQ(text, members.at("0")) << "after death " << death;
      const int found = std::stoi(members.at("0"));
      // A change may be on disk although its acknowledgement was not heard, so a newer value is
      // fine. It becomes the new minimum, and last follows so that later values are higher.
      ASSERT_GE(found, newest[record]) << "after death " << death;
      newest[record] = found;
      last = std::max(last, found);
    }
    ASSERT_THAT(Errors, testing::IsEmpty());
  }
  EXPECT_GE(deathsWhileSaving, Deaths * 2 / 3);
}

TEST_F(StoreDeathTest, ADamagedFileIsRebuiltInTheEnd) {
  constexpr int Deaths = 60, Records = 50;
  {
    const auto store = Open();
    for (int i = 0; i < Records; ++i) store->Save(std::to_string(i), {{"text", std::string(1000, 'x')}});
  }
  for (int death = 0; death < Deaths; ++death) {
    // Opening for reading and writing keeps the rest of the file; just the first 100 bytes are
    // overwritten.
    std::fstream(File, std::ios::in | std::ios::out | std::ios::binary) << std::string(100, '?');
    // The child opens the store and does nothing else, so an early kill can hit the rebuilding.
    RunAndKill([this](auto) { Open(); });
    const auto store = Open();
    for (int i = 0; i < Records; ++i)
      ASSERT_EQ(store->Load(std::to_string(i))["text"].size(), 1000u) << "after death " << death;
  }
  TakeErrors();
}
