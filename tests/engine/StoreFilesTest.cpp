/*
 * Checks that files and preferences under the data folder are written whole, read back exactly and
 * fail in a predictable way. The tests call Files and Preferences with names relative to DataRoot,
 * and look at the disk directly where the reading calls would hide something, such as the byte
 * order mark. An absent file gives an empty result, while other failures throw an error that
 * carries the path.
 */
#include <fstream>
#include <sstream>
#include <thread>

#include "engine/storage/Files.h"
#include "engine/storage/Preferences.h"
#include "support/EngineTest.h"

using namespace Engine;
using namespace std::string_literals;
using testing::ElementsAre;
using testing::Optional;

namespace {
// Goes around Files so that the byte order mark stays visible. A missing file gives an empty
// string.
std::string RawBytes(const std::string& name) {
  std::ostringstream text;
  text << std::ifstream(DataRoot() / name).rdbuf();
  return text.str();
}
std::filesystem::perms ModeOf(const std::filesystem::path& path) { return std::filesystem::status(path).permissions(); }
}  // namespace

class StoreFilesTest : public EngineTest {};

TEST_F(StoreFilesTest, AppendedFilesStartWithAByteOrderMarkThatReadersSkip) {
  Files::Append("cache/events.dat", "a\n");
  Files::Append("cache/events.dat", "b\r\n\nc");
  EXPECT_EQ(RawBytes("cache/events.dat"),
            "\xEF\xBB\xBF"
            "a\nb\r\n\nc");
  EXPECT_THAT(Files::Read("cache/events.dat"), Optional("a\nb\r\n\nc"s));
  // Both kinds of line end are taken off, the empty line is kept, and the last line counts
  // although no line end follows it.
  EXPECT_THAT(Files::ReadLines("cache/events.dat"), Optional(ElementsAre("a", "b", "", "c")));

  Files::Write("cache/events.dat", "new\n");
  // Writing replaces the file and adds no mark, hence the size of 4 below.
  EXPECT_EQ(RawBytes("cache/events.dat"), "new\n");
  EXPECT_THAT(Files::Size("cache/events.dat"), Optional(4u));
  Files::Write("cache/a.dat", "");
  EXPECT_THAT(Files::List("cache"), ElementsAre("a.dat", "events.dat"));
  EXPECT_TRUE(Files::Delete("cache/a.dat"));
  EXPECT_FALSE(Files::Delete("cache/a.dat"));
  EXPECT_EQ(ModeOf(DataRoot()), std::filesystem::perms::owner_all);
}

TEST_F(StoreFilesTest, MissingFilesGiveNulloptAndOtherFailuresNameTheFile) {
  EXPECT_EQ(Files::Read("none"), std::nullopt);
  EXPECT_EQ(Files::ReadLines("none/none"), std::nullopt);
  EXPECT_EQ(Files::Size("none"), std::nullopt);
  EXPECT_THAT(Files::List("none"), ElementsAre());
  std::filesystem::create_directory(DataRoot() / "folder");
  // The name exists but belongs to a folder, so none of the three calls may treat it as missing.
  for (const auto& fails : std::initializer_list<std::function<void()>>{
           [] { Files::Read("folder"); }, [] { Files::Write("folder", "x"); }, [] { Files::Append("folder", "x"); }}) {
    try {
      fails();
      ADD_FAILURE();
    } catch (const std::filesystem::filesystem_error& error) {
      EXPECT_EQ(error.path1(), DataRoot() / "folder");
    }
  }
}

TEST_F(StoreFilesTest, ConcurrentWritesAndAppendsAreAtomic) {
  const std::string line = std::string(5000, 'x') + "\n";
  Files::Write("whole", line);
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i)
    threads.emplace_back([&] {
      for (int k = 0; k < 50; ++k) {
        Files::Append("log", line);
        // With 4 threads and k = 0, 10, 20, 30 and 40 the file is replaced 20 times while others
        // read it. A reader must find the full line, not an empty or half-written file.
        if (k % 10 == 0) Files::Write("whole", line);
        EXPECT_THAT(Files::Read("whole"), Optional(line));
      }
    });
  for (std::thread& thread : threads) thread.join();
  EXPECT_THAT(Files::ReadLines("log"),
              Optional(testing::AllOf(testing::SizeIs(200), testing::Each(std::string(5000, 'x')))));
}

TEST_F(StoreFilesTest, AsyncVersionsReadAndWrite) {
  std::vector<std::string> lines;
  RunTask([&lines]() -> Task<> {
    co_await Files::WriteAsync("pictures", "one\ntwo\n");
    lines = (co_await Files::ReadLinesAsync("pictures")).value();
  });
  // The task fills lines by reference, so the test has to wait here before it reads them.
  World->RunUntil([&] { return !lines.empty(); }, 1e6, 0.01f);
  EXPECT_THAT(lines, ElementsAre("one", "two"));
}

TEST_F(StoreFilesTest, PreferencesAreWrittenToDiskImmediately) {
  Preferences::SetInt("IsSubmitted", 0);
  Preferences::SetInt("a=b:c", -5);
  // The text holds a line break and signs that a text file may use for itself. "%41" would come
  // back as "A" if it were decoded without having been escaped first.
  Preferences::SetText("name", "Größe = 1\n%41:");
  EXPECT_TRUE(Preferences::Has("IsSubmitted"));

  // Switching to another data folder with a copy of the file simulates a restart.
  const auto first = DataRoot(), second = first / "second";
  std::filesystem::create_directory(second);
  std::filesystem::copy_file(first / "preferences.txt", second / "preferences.txt");
  SetDataRoot(second);
  EXPECT_TRUE(Preferences::Has("IsSubmitted"));
  EXPECT_EQ(Preferences::GetInt("IsSubmitted", 7), 0);
  EXPECT_EQ(Preferences::GetInt("a=b:c"), -5);
  EXPECT_EQ(Preferences::GetText("name"), "Größe = 1\n%41:");
  // A text that is no number gives the default, just as a missing entry does.
  EXPECT_EQ(Preferences::GetInt("name", 3), 3);
  EXPECT_EQ(Preferences::GetText("none", "other"), "other");
  Preferences::Delete("name");
  // Each folder has its own preferences, so the deletion in the second one must not show in the
  // first.
  SetDataRoot(first);
  EXPECT_TRUE(Preferences::Has("name"));
  SetDataRoot(second);
  EXPECT_FALSE(Preferences::Has("name"));
}
