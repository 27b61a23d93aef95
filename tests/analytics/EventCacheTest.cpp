// The files in which analytics events wait until they were sent.
#include <atomic>
#include <numeric>
#include <thread>

#include "analytics/service/TallymetricLogs.h"
#include "analytics/service/cache/EventCacherManager.h"
#include "analytics/service/cache/FileSystemEventCacher.h"
#include "engine/frame/SteppedClock.h"
#include "engine/storage/Files.h"
#include "sdk/core/util/SecurityUtils.h"
#include "support/EngineTest.h"

using Engine::Files;
using Engine::JsonValue;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Relative to the data root: the Files calls take it as it stands, while direct std::filesystem
// calls must put Engine::DataRoot() in front.
const std::filesystem::path CacheFolder = "TallymetricCache/Events";
constexpr const char* PassPhrase = "seventeen letters";

JsonValue NumberedEvent(int number) { return JsonValue::Members{{"number", number}}; }

std::vector<std::int64_t> NumbersOf(const std::vector<JsonValue>& events) {
  std::vector<std::int64_t> numbers;
  for (const JsonValue& event : events) numbers.push_back(*event["number"].AsWhole());
  return numbers;
}

class EventCacheTest : public EngineTest {
 protected:
  EventCacheTest() {
    // Warnings must pass the logger before the listener can collect them. The destructor goes back
    // to Error, so that later tests do not inherit the lower level.
    TallymetricLogs::SetLogLevel(SDKLog::Level::Warning, true);
    _listener = Engine::Log::AddListener([this](Engine::LogLevel level, const std::string& line) {
      if (level == Engine::LogLevel::Warning) Warnings.push_back(line);
    });
  }
  ~EventCacheTest() override {
    Engine::Log::RemoveListener(_listener);
    TallymetricLogs::SetLogLevel(SDKLog::Level::Error, true);
  }

  void Cache(int from, int to) {
    for (int number = from; number <= to; ++number) Cacher->CacheEvent(NumberedEvent(number));
  }
  // The old cacher is gone before the new one looks at the folder, so files that a test planted
  // beforehand are found as leftovers of an earlier session.
  void Restart() {
    Cacher.reset();
    Cacher.emplace(PassPhrase);
  }
  // Reading leaves the files in place, so repeated calls return the same events until
  // OnTrackResult settles them. It also closes the file being written: the next cached event
  // starts another one.
  std::vector<std::vector<std::int64_t>> Batches() {
    std::vector<std::vector<std::int64_t>> batches;
    for (const auto& batch : Cacher->GetEvents()) batches.push_back(NumbersOf(batch->Events));
    return batches;
  }
  // One event as it stands in a file. Comparing whole files with this text works only while
  // encrypting the same text with the same pass phrase gives the same result.
  static std::string Line(const std::string& json) { return SecurityUtils::Encrypt(json, PassPhrase) + "\n"; }

  std::vector<std::string> Warnings;
  // Constructed before the constructor body adds the listener, so Warnings holds nothing from this
  // first cacher's start, only from one made by Restart.
  std::optional<FileSystemEventCacher> Cacher{PassPhrase};

 private:
  int _listener;
};

TEST_F(EventCacheTest, AFileTakesOneEventMoreThanTheMaximum) {
  Cache(1, 12);
  EXPECT_THAT(Batches(), ElementsAre(testing::SizeIs(11), ElementsAre(12)));
  Cacher->SetMaxEventCountInFile(1);
  // With a maximum of 1 a file takes two events, hence 13 and 14 together and 15 alone. Event 12
  // stays alone because the read above closed its file.
  Cache(13, 15);
  EXPECT_THAT(Batches(), ElementsAre(testing::SizeIs(11), ElementsAre(12), ElementsAre(13, 14), ElementsAre(15)));
}

TEST_F(EventCacheTest, EventsAreEncryptedLines) {
  Cache(1, 2);
  const auto names = Files::List(CacheFolder);
  ASSERT_THAT(names, ElementsAre(testing::MatchesRegex("events_[1-9][0-9]*\\.dat")));
  EXPECT_EQ(Files::Read(CacheFolder / names[0]), Line(R"({"number":1})") + Line(R"({"number":2})"));
}

TEST_F(EventCacheTest, OldFilesComeFirstInTheOrderOfTheirNumbers) {
  Cache(1, 1);
  // Compared as text, events_1000 would come before events_999; the expected order needs the
  // numbers compared as numbers.
  Files::Write(CacheFolder / "events_1000.dat", Line(R"({"number":1000})"));
  // The file begins with a UTF-8 byte order mark, which must be skipped or the first line could
  // not be decrypted.
  Files::Write(CacheFolder / "events_999.dat", "\xEF\xBB\xBF" + Line(R"({"number":999})"));
  Files::Write(CacheFolder / ".hidden", Line(R"({"number":7})"));
  Restart();
  Cache(2, 2);
  EXPECT_THAT(Batches(), ElementsAre(ElementsAre(999), ElementsAre(1000), ElementsAre(1), ElementsAre(2)));
  EXPECT_THAT(Warnings, ElementsAre(HasSubstr("File name can not start with dot(.) -> .hidden | FetchCachedFiles")));
  EXPECT_EQ(Files::Read(CacheFolder / ".hidden"), std::nullopt);
}

TEST_F(EventCacheTest, AFileKeepsExactlyTheEventsThatFailed) {
  Cache(1, 4);
  const auto sent = Cacher->GetEvents();
  ASSERT_EQ(sent.size(), 1u);
  Cache(5, 5);  // within the same second, and yet in another file
  const auto names = Files::List(CacheFolder);
  // Events 2 and 4 of the batch failed. The file is rewritten under its old name with just these
  // two, and the additional line break at its end must not become an event when it is read again.
  Cacher->OnTrackResult(false, sent[0], {{sent[0]->Events[1], sent[0]->Events[3]}});
  EXPECT_EQ(Files::List(CacheFolder), names);
  EXPECT_EQ(Files::Read(CacheFolder / names[0]), Line(R"({"number":2})") + Line(R"({"number":4})") + "\n");
  EXPECT_THAT(Batches(), ElementsAre(ElementsAre(2, 4), ElementsAre(5)));

  const auto rest = Cacher->GetEvents();
  Cacher->OnTrackResult(false, rest[0], rest[0]->Events);  // nothing was accepted
  EXPECT_THAT(Batches(), ElementsAre(ElementsAre(2, 4), ElementsAre(5)));
  Cacher->OnTrackResult(true, rest[0], {});
  // An empty list of failures removes the file even though the flag is false; the call with the
  // full list above left it untouched.
  Cacher->OnTrackResult(false, rest[1], {});
  EXPECT_THAT(Files::List(CacheFolder), testing::IsEmpty());
  EXPECT_THAT(Batches(), testing::IsEmpty());
}

TEST_F(EventCacheTest, AcceptedEventsAreNotSentAgainWhenTheDiskIsFull) {
  Cache(1, 3);
  const auto sent = Cacher->GetEvents();
  // A folder that is not empty occupies the path .refused, through which the shortened file is
  // written, so the rewrite fails. The whole batch is then dropped: losing event 2 is preferred to
  // sending 1 and 3 twice.
  std::filesystem::create_directories(Engine::DataRoot() / CacheFolder / ".refused" / "in the way");
  Cacher->OnTrackResult(false, sent[0], {{sent[0]->Events[1]}});
  EXPECT_THAT(Batches(), testing::IsEmpty());
  EXPECT_THAT(Warnings, ElementsAre(HasSubstr(".refused")));
}

TEST_F(EventCacheTest, DamageCostsOnlyWhatIsDamaged) {
  Files::Write(CacheFolder / "events_1.dat", "\n\n");
  // Three of the five lines are bad: one does not decrypt, one is an array instead of an object
  // and one is broken JSON. With the single line of events_3 that makes the four event warnings
  // below.
  Files::Write(CacheFolder / "events_2.dat",
               Line(R"({"number":1})") + "damaged\n" + Line("[]") + Line("{") + Line(R"({"number":2})"));
  Files::Write(CacheFolder / "events_3.dat", "damaged");
  Files::Write(CacheFolder / "events_4.dat", Line(R"({"number":3})"));
  Restart();
  // The cacher has already listed this file, so reading it fails and yields a warning but no
  // batch. The file events_3 can be read and yields an empty batch.
  Files::Delete(CacheFolder / "events_4.dat");
  EXPECT_THAT(Batches(), ElementsAre(ElementsAre(1, 2), testing::IsEmpty()));
  const auto badEvent = HasSubstr("Error when reading event: ");
  EXPECT_THAT(Warnings, ElementsAre(HasSubstr("File is empty! Removing file... | FileSystemEventCacher"), badEvent,
                                    badEvent, badEvent, badEvent, HasSubstr("Error when reading file: ")));
  EXPECT_THAT(Files::List(CacheFolder), ElementsAre("events_2.dat", "events_3.dat"));
}

TEST_F(EventCacheTest, AFolderThatCannotBeWrittenCostsOnlyEvents) {
  std::filesystem::remove_all(Engine::DataRoot() / CacheFolder);
  // A plain file now has the folder's name, so both creating the folder and appending to a file in
  // it must fail with a logged error, not an exception.
  Files::Write(CacheFolder, "a file in the place of the folder");
  Restart();
  Cache(1, 1);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("| FileSystemEventCacher"), HasSubstr("| AppendStringToFile")));
  EXPECT_THAT(Batches(), testing::IsEmpty());
  TakeErrors();
}

TEST_F(EventCacheTest, TheOldestFilesGiveWayToNewOnes) {
  // A maximum of 0 gives every event its own file. Two events more than LargestFileCount therefore
  // push out the files of events 1 and 2, and 3 becomes the oldest.
  Cacher->SetMaxEventCountInFile(0);
  Cache(1, FileSystemEventCacher::LargestFileCount + 2);
  EXPECT_EQ(Files::List(CacheFolder).size(), FileSystemEventCacher::LargestFileCount);
  EXPECT_THAT(Batches().front(), ElementsAre(3));
}

TEST_F(EventCacheTest, EventsThatArriveDuringACycleAreSentOnce) {
  constexpr int count = 500;
  std::atomic<bool> isDone = false;
  std::vector<std::int64_t> sent;
  std::thread sender([&] {
    for (bool isLast = false; !isLast;) {
      // Read before GetEvents: if the flag is set here, all events were cached before this last
      // cycle begins. Read afterwards, it could end the loop with an event still waiting.
      isLast = isDone;
      for (const auto& batch : Cacher->GetEvents()) {
        // The service refuses the last event of each larger batch.
        std::vector<JsonValue> events = batch->Events, failed;
        // Nothing is refused in the last cycle, since no later one would send it again.
        if (events.size() > 1 && !isLast) {
          failed.push_back(events.back());
          events.pop_back();
        }
        for (const std::int64_t number : NumbersOf(events)) sent.push_back(number);
        Cacher->OnTrackResult(failed.empty(), batch, failed);
      }
    }
  });
  Cache(1, count);
  isDone = true;
  sender.join();
  // Refused events are sent later than their neighbours, so only completeness is checked: a lost
  // or repeated event changes the size or leaves a gap. The join above makes reading the vector
  // from this thread possible.
  std::sort(sent.begin(), sent.end());
  ASSERT_EQ(sent.size(), std::size_t(count));
  for (int i = 0; i < count; ++i) EXPECT_EQ(sent[i], i + 1);
}

TEST_F(EventCacheTest, EventsKeepTheirOrderBesideTheFrames) {
  Engine::Time::UseDeviceClock();
  const auto manager = std::make_shared<EventCacherManager>(std::make_shared<FileSystemEventCacher>(PassPhrase));
  constexpr int count = 300;
  std::vector<std::int64_t> sent;
  for (int number = 1; number <= count; ++number) {
    manager->CacheEvent(NumberedEvent(number));
    if (number % 100 != 0) continue;
    // Reads happen after events 100, 200 and 300. No read follows the last, so it must return
    // everything cached before the call, including what the manager has not yet passed on.
    for (const auto& batch : manager->GetEvents()) {
      for (const std::int64_t one : NumbersOf(batch->Events)) sent.push_back(one);
      manager->OnTrackResult(true, batch, {});
    }
  }
  // Compared without sorting, because here the order itself is under test.
  std::vector<std::int64_t> expected(count);
  std::iota(expected.begin(), expected.end(), 1);
  EXPECT_EQ(sent, expected);
}

}  // namespace
