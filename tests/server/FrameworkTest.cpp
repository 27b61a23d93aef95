// Queries, subscriptions, transactions, faults and the calendar, with operations that only this file registers.
#include <sqlite3.h>

#include <atomic>
#include <thread>

#include "engine/data/DateText.h"
#include "engine/data/Record.h"
#include "engine/frame/SteppedClock.h"
#include "server/BuiltInServer.h"
#include "server/core/Host.h"
#include "support/ServerTest.h"

using Engine::JsonValue;
using Members = JsonValue::Members;

namespace {

// The smallest record that can be stored. The description lists Text, which lets the record code
// find the field by its name.
struct TestNote {
  static constexpr auto Table = "test_notes";
  std::string Text;
  BOOST_DESCRIBE_CLASS(TestNote, (), (Text), (), ())
};

// The arguments come back as the result, which shows how a query was parsed. As the form is
// Object, the selected fields apply to it as well.
const Server::Operation Echo(
    "testEcho", "", [](Server::Call& call) { return call.Arguments; }, Server::Operation::Form::Object);
// The note is stored and published before the text is checked. The refusal therefore comes when
// both have to be undone, which a check at the top would not show.
const Server::Operation Write("testNote", "write", [](Server::Call& call) {
  const auto text = call.Argument<std::string>("text");
  call.Records.Put("note", TestNote{text});
  call.Publish("notes", Members{{"text", text}, {"writer", call.PlayerId}});
  if (text == "refused") throw Server::Refusal("No such note", "1061");
  return call.Records.Get<TestNote>("note").Text;
});
// It shares its name with the operation above but has no action, so "{ testNote }" reads while an
// action of "write" writes.
const Server::Operation Read("testNote", [](Server::Call& call) { return call.Records.Get<TestNote>("note").Text; });
const Server::Operation Limited("testLimited", [](Server::Call& call) {
  call.LimitRate("test", 2, std::chrono::seconds(10));
  return true;
});
const Server::Operation Paused("testPause", [](Server::Call& call) {
  // The function starts from the top after each pause, and this counter lives on between the
  // passes. They store "pause 0", "pause 1" and "pause 2", and the third finds all 3 records.
  int& pauses = call.Records.Memory<int>();
  call.Records.Put(Engine::Format("pause {}", pauses), TestNote());
  if (++pauses < 3) call.Pause();
  return call.Records.List<TestNote>("pause").size();
});
// The returned topic has to be the one that the write operation publishes to.
const Server::Subscription Notes("testNotes", [](Server::Call&) { return std::string("notes"); });

// The variable is called do while the argument is action, so the test also covers that values are
// passed on by the name of the argument.
constexpr const char* TestNoteQuery =
    "mutation Note($do: String!, $text: String) {\n  testNote(action : $do, text: $text)\n}";

class FrameworkTest : public ServerTest {
 protected:
  JsonValue Note(const char* text) { return Ann.Send(TestNoteQuery, Members{{"do", "write"}, {"text", text}}); }
  JsonValue Note() { return Ann.Send("{ testNote }"); }

  Player Ann{*this};
};

TEST_F(FrameworkTest, ArgumentsAreReadFromTheQuery) {
  // The second query also lacks a comma between its arguments and uses $no, which has no value:
  // the field that refers to it is left out. In the third, c was never given and comes back as
  // null.
  const JsonValue variables = Members{{"id", 7}, {"list", JsonValue::List{1, 2}}};
  const std::pair<const char*, const char*> cases[] = {
      {"{ testEcho(a: 1, b: \"x\\\"y\", c: [true, null]) }", R"({"a":1,"b":"x\"y","c":[true,null]})"},
      {"query Q($id: Int!, $list: [Int]) { testEcho(a : $id data : {l: $list, missing: $no}) }",
       R"({"a":7,"data":{"l":[1,2]}})"},
      {"query { testEcho(a: 1, b: 2) { b c } }", R"({"b":2,"c":null})"},
      {"query { testEcho # all of them\n }", "{}"},
  };
  for (const auto& [query, result] : cases) EXPECT_EQ(Engine::ToText(Ann.Send(query, variables)), result) << query;
}

TEST_F(FrameworkTest, InvalidQueriesAreRefused) {
  // A thousand open braces must end in a refusal too, and not in a parser that runs out of stack.
  const std::string deep(1000, '{');
  for (const std::string& query : {std::string(), std::string("{"), std::string("{ testEcho(a: ) }"), deep,
                                   std::string("{ testEcho(a: \"x) }"), std::string("{ testEcho testEcho }"),
                                   std::string("query Q($a: Int { testEcho }"), std::string("{ unknown }")}) {
    Ann.Send(query);
    EXPECT_EQ(Ann.ErrorType, "BadRequest") << query;
  }
}

TEST_F(FrameworkTest, ARefusedRequestChangesAndPublishesNothing) {
  Ann.Subscribe("subscription { testNotes { text } }");
  EXPECT_EQ(Note("first"), "first");
  EXPECT_TRUE(Note("refused").IsNull());
  EXPECT_EQ(Ann.ErrorType, "1061");
  EXPECT_EQ(Note(), "first");
  // One message arrives, not two, and it holds only the selected text although the writer was
  // published as well.
  EXPECT_THAT(Ann.Received, testing::ElementsAre(JsonValue(Members{{"text", "first"}})));
}

TEST_F(FrameworkTest, ARequestThatArrivesTwiceIsCarriedOutOnce) {
  // The request is built by hand because the test has to choose the Idempotency-Key itself.
  const auto write = [this](const std::string& key, const char* text) {
    const Members variables{{"do", "write"}, {"text", text}};
    return Backend
        ->Answer({.Method = "POST",
                  .Address = "http://server/graphql",
                  .Headers = {{"Authorization", "Bearer " + Ann.Token}, {"Idempotency-Key", key}},
                  .Body = Engine::ToText(Members{{"query", TestNoteQuery}, {"variables", variables}})})
        .Answer.Body;
  };
  const std::string answer = write("1", "first");
  // These are 298 further requests, each with a key of its own, so the first answer must be
  // remembered for longer than a short list would allow.
  for (int number = 2; number < 300; ++number) write(std::to_string(number), "second");
  EXPECT_EQ(write("1", "first"), answer) << "however many requests came between";
  EXPECT_EQ(Note(), "second");
  // The key was used before but the body differs, so this is not taken for a repetition.
  write("1", "third");
  EXPECT_EQ(Note(), "third") << "another request, though its key is not new";
  Engine::SkipSteppedClock(60);
  // The note becomes "fourth" first. If key 2 were still remembered, its old answer would be
  // repeated without writing, and the note would stay "fourth".
  write("new", "fourth");
  write("2", "second");
  EXPECT_EQ(Note(), "second") << "forgotten after a while";
}

TEST_F(FrameworkTest, ARequestKeepsWhatItHasStoredBeforeAPause) { EXPECT_EQ(Ann.Send("{ testPause }"), 3); }

TEST_F(FrameworkTest, APlayerCanDoSomethingOnlySoOften) {
  Player bob(*this);
  const char* const limited = "{ testLimited }";
  // The limit is two calls in ten seconds, so the third and fourth are refused. Bob still gets
  // through because calls are counted for each player.
  for (const bool isAccepted : {true, true, false, false}) EXPECT_EQ(!Ann.Send(limited).IsNull(), isAccepted);
  EXPECT_EQ(Ann.ErrorType, "TooManyRequests");
  EXPECT_FALSE(bob.Send(limited).IsNull());
  Engine::SkipSteppedClock(10);
  EXPECT_FALSE(Ann.Send(limited).IsNull());
}

TEST_F(FrameworkTest, ADamagedFileIsSetAside) {
  Note("first");
  // The server has to let go of its file before the test writes over it.
  Backend.reset();
  const std::filesystem::path file = Engine::DataRoot() / "server/server.db";
  Engine::Files::Write(file, "no database");
  Backend.emplace(file.parent_path());
  EXPECT_THAT(TakeErrors(),
              testing::ElementsAre(testing::HasSubstr("server.db is damaged"), testing::HasSubstr("set aside")));
  EXPECT_EQ(Engine::Files::Read(file.string() + ".damaged-1"), "no database");
  // A sign-up shows that the server goes on with a new, empty database.
  EXPECT_EQ(Post("/sign-up", JsonValue::EmptyObject()).Status, 201);
}

TEST_F(FrameworkTest, AFileThatCannotBeOpenedForAWhileEndsNoProcess) {
  Note("first");
  const std::filesystem::path folder = Engine::DataRoot() / "server", aside = Engine::DataRoot() / "aside";
  Server::Call call = Backend->NewCall(Ann.Id, {});
  // Moving the folder alone may not disturb a file that is already open. The thrown I/O error
  // makes the server open it again, which fails as long as the folder is away.
  const auto fail = [] { throw Engine::SqlError(nullptr, SQLITE_IOERR); };
  std::filesystem::rename(folder, aside);
  EXPECT_THROW(Backend->Run(call, fail), Engine::SqlError);
  EXPECT_EQ(Post("/sign-up", JsonValue::EmptyObject()).Status, 500);
  EXPECT_THAT(TakeErrors(), testing::Each(testing::HasSubstr("unable to open")));
  std::filesystem::rename(aside, folder);
  EXPECT_EQ(Post("/sign-up", JsonValue::EmptyObject()).Status, 201);
  // Ann signed up before all this, so her data must be there again without a restart.
  EXPECT_EQ(Ann.Send("{ getUserData }").IsNull(), false);
}

TEST_F(FrameworkTest, ABackupIsMadeWhileTheServerRuns) {
  Note("first");
  const std::filesystem::path copy = Engine::DataRoot() / "copy/server.db";
  std::filesystem::create_directory(copy.parent_path());
  // A second connection writes a complete copy while the server keeps its own open. Ann is in it,
  // since she signed up before, so her token is still valid later.
  Engine::SqlDatabase(Engine::DataRoot() / "server/server.db").Run(Format("VACUUM INTO '{}'", copy.string()).c_str());
  Note("second");
  EXPECT_EQ(Note(), "second");
  // This replaces the running server by one on the copy, which does not know the second note.
  Backend.emplace(copy.parent_path());
  EXPECT_EQ(Note(), "first");
}

// As when the server was killed, and somebody puts a backup in place of its file.
TEST_F(FrameworkTest, ALogThatDoesNotFitToTheFileIsSetAside) {
  const std::filesystem::path folder = Engine::DataRoot() / "server", copy = Engine::DataRoot() / "copy";
  // The keys are the numbers from 0, so a second call overwrites the first notes instead of adding
  // others.
  const auto writeNotes = [this](int count, std::size_t size) {
    Server::Call call = Backend->NewCall({}, {});
    Backend->Run(call, [&] {
      for (int i = 0; i < count; ++i) call.Records.Put(std::to_string(i), TestNote{std::string(size, 'a')});
    });
  };
  Note("first");
  // 200 notes of 500 characters spread over many pages. The 20 longer ones written after the copy
  // then put pages into the log that belong to the layout of the old file.
  writeNotes(200, 500);
  Restart();
  Engine::SqlDatabase(folder / "server.db").Run(Format("VACUUM INTO '{}'", copy.string()).c_str());
  writeNotes(20, 1500);
  // The log must be read while the server runs, because SQLite removes it when the last connection
  // closes properly.
  const std::string log = Engine::Files::Read(folder / "server.db-wal").value();
  Backend.reset();
  std::filesystem::rename(copy, folder / "server.db");
  Engine::Files::Write(folder / "server.db-wal", log);
  Restart();
  EXPECT_THAT(TakeErrors(),
              testing::ElementsAre(testing::HasSubstr("is damaged"), testing::HasSubstr("server.db-wal is set aside")));
  EXPECT_EQ(Note(), "first");
}

TEST_F(FrameworkTest, TheCalendarFollowsItsSchedule) {
  const auto at = [](const char* date, Server::Schedule schedule) {
    // The text holds the number of the run, whether it is running and the seconds left, in this
    // order.
    const Server::EventRun run = Server::RunAt(schedule, *Engine::ParseDateTime(date));
    return Engine::Format("{} {} {}", run.Number, run.IsRunning(), run.SecondsLeft());
  };
  // Weeks begin on Monday and count from 0 at 1 January 2018. February 2024 is month 6 * 12 + 1 =
  // 73. The first race starts four days after that Monday, on the 5th, and lasts three days; the
  // next starts on the 19th with 3 * 86400 = 259200 seconds left. Between them the number stays
  // that of the last run.
  const Server::Schedule weekly, monthly{.everyMonths = 1}, race{.everyDays = 14, .firstDay = 4, .days = 3};
  EXPECT_EQ(at("2018-01-07T23:59:50Z", weekly), "0 True 10");
  EXPECT_EQ(at("2018-01-08T00:00:00Z", weekly), "1 True 604800");
  EXPECT_EQ(at("2024-02-29T23:00:00Z", monthly), "73 True 3600");
  EXPECT_EQ(at("2017-12-31T23:59:59Z", monthly), "-1 True 1");
  EXPECT_EQ(at("2018-01-18T12:00:00Z", race), "0 False 0");
  EXPECT_EQ(at("2018-01-19T00:00:00Z", race), "1 True 259200");
}

// While it exists, it knows whether SQLite's write-ahead logs would survive a power loss. It can be full.
class WatchedDisk {
 public:
  WatchedDisk() {
    // The counters are static, as SQLite takes plain function pointers that cannot carry an
    // object. They outlive each disk and so have to be reset here.
    HasUnsyncedLog = IsFull = false;
    Syncs = BytesRead = 0;
    _disk.zName = "watched";
    _disk.xOpen = [](sqlite3_vfs*, const char* name, sqlite3_file* file, int flags, int* result) {
      const int code = Usual->xOpen(Usual, name, file, flags, result);
      if (code != SQLITE_OK) return code;
      if (flags & SQLITE_OPEN_MAIN_DB) {
        UsualFile = file->pMethods;
        // The table of methods is copied, one entry is replaced and the file is pointed at the
        // copy. Everything else still goes straight to the usual methods.
        WatchedFile = *UsualFile;
        WatchedFile.xRead = [](sqlite3_file* read, void* bytes, int size, sqlite3_int64 place) {
          BytesRead += size;
          return UsualFile->xRead(read, bytes, size, place);
        };
        file->pMethods = &WatchedFile;
      }
      if (!(flags & SQLITE_OPEN_WAL)) return code;
      UsualLog = file->pMethods;
      WatchedLog = *UsualLog;
      WatchedLog.xWrite = [](sqlite3_file* log, const void* bytes, int size, sqlite3_int64 place) {
        // A refused write leaves the log as it was, so it does not count as unsynced.
        if (IsFull) return SQLITE_FULL;
        HasUnsyncedLog = true;
        return UsualLog->xWrite(log, bytes, size, place);
      };
      WatchedLog.xSync = [](sqlite3_file* log, int how) {
        HasUnsyncedLog = false;
        ++Syncs;
        return UsualLog->xSync(log, how);
      };
      file->pMethods = &WatchedLog;
      return code;
    };
    // The disk becomes the default, but only for files that are opened from now on. A server that
    // already runs has to be restarted to use it.
    sqlite3_vfs_register(&_disk, true);
  }
  ~WatchedDisk() { sqlite3_vfs_unregister(&_disk); }

  static inline bool HasUnsyncedLog, IsFull;
  static inline int Syncs, BytesRead;

 private:
  // This must be looked up before any watched disk is registered. Later the default would be the
  // watched disk, and its calls would lead back to itself.
  static inline sqlite3_vfs* const Usual = sqlite3_vfs_find(nullptr);
  static inline const sqlite3_io_methods *UsualLog, *UsualFile;
  static inline sqlite3_io_methods WatchedLog, WatchedFile;
  sqlite3_vfs _disk = *Usual;
};

// Reading the whole file after each failed write would stop the server for everybody.
TEST_F(FrameworkTest, AFullDiskFailsOnlyWhatIsWritten) {
  const WatchedDisk disk;
  Restart();
  const std::string text(100'000, 'a');
  Server::Call call = Backend->NewCall(Ann.Id, {});
  Backend->Run(call, [&] { call.Records.Put("large", TestNote{text}); });
  // Closing brings the large text from the log into the main file, and only reads of the main file
  // are counted.
  Restart();
  WatchedDisk::BytesRead = 0;
  WatchedDisk::IsFull = true;
  for (int i = 0; i < 3; ++i) EXPECT_EQ(Post("/sign-up", JsonValue::EmptyObject()).Status, 500);
  EXPECT_THAT(TakeErrors(), testing::Each(testing::HasSubstr("disk is full")));
  // Reading needs no space, so it must still work.
  EXPECT_FALSE(Ann.Send("{ getUserData }").IsNull());
  WatchedDisk::IsFull = false;
  const auto fail = [] { throw Engine::SqlError(nullptr, SQLITE_IOERR); };
  EXPECT_THROW(Backend->Run(call, fail), Engine::SqlError);
  EXPECT_EQ(Post("/sign-up", JsonValue::EmptyObject()).Status, 201);
  // Three sign-ups and one thrown error have failed by now. Reading the file after each would take
  // at least 4 * 100000 bytes, twice the limit of 200000.
  EXPECT_LT(WatchedDisk::BytesRead, 2 * std::ssize(text)) << "a search may compare its key with that of the text";
  Backend.reset();  // before the disk
}

// The server inside the game, reached over the game's HTTP client.
class BuiltInServerTest : public EngineTest, public Engine::Tracked {
 protected:
  void SetUp() override { World->Get<BuiltInServer>(); }

  // Returns how long the response took in seconds, and its status.
  std::pair<double, int> SignUp() {
    // The duration is rounded to whole seconds, so the frames that a request takes do not matter.
    // Twenty seconds are enough even for a lost answer, which ends after eight.
    const double begin = Engine::Time::Real();
    std::optional<Engine::HttpAnswer> response;
    const Engine::Action<Engine::HttpAnswer> done{this, [&](const Engine::HttpAnswer& answer) { response = answer; }};
    Engine::Http::Current().Send({.Method = "POST", .Address = std::string(BuiltInServer::Address) + "/sign-up"}, done);
    // The answer must not arrive while Send is still running.
    EXPECT_FALSE(response);
    EXPECT_TRUE(World->RunUntil([&] { return response.has_value(); }, 20));
    Body = response->Body;
    return {std::round(Engine::Time::Real() - begin), response->Status};
  }
  std::string Body;
};

TEST_F(BuiltInServerTest, EveryRequestIsAnsweredWhenTheServerEnds) {
  constexpr int Clients = 4, RequestsOfEach = 50;
  std::atomic<int> answers = 0;
  {
    // The block ends the host after the clients are done but while late answers are still waiting.
    // Its end has to deliver them, or fewer than 4 * 50 = 200 are counted. The counter is atomic
    // because answers can come on several threads.
    Engine::Time::UseDeviceClock();  // gives the server a thread of its own
    Server::Host host(Engine::DataRoot() / "threaded");
    std::vector<std::thread> clients;
    for (int client = 0; client < Clients; ++client)
      clients.emplace_back([&] {
        for (int request = 0; request < RequestsOfEach; ++request) {
          if (request == 10) host.RunCommand("answer /ping late 100");
          host.Answer({.Address = "http://server/ping"}, [&](const Engine::HttpAnswer&) { ++answers; });
        }
      });
    for (std::thread& client : clients) client.join();
  }
  EXPECT_EQ(answers, Clients * RequestsOfEach);
}

// A client forgets what the server has accepted, so a power loss must not undo it.
TEST_F(BuiltInServerTest, AnAnswerIsSentWhenItsChangesAreOnTheDisk) {
  // Declared before the host, the disk is destroyed after it, when the database is closed.
  const WatchedDisk disk;
  Server::Host host(Engine::DataRoot() / "watched");
  for (const int requests : {1, 3}) {
    int answers = 0;
    WatchedDisk::Syncs = 0;
    for (int request = 0; request < requests; ++request)
      host.Answer({.Method = "POST", .Address = "http://server/sign-up"}, [&](const Engine::HttpAnswer& answer) {
        EXPECT_EQ(answer.Status, 201);
        EXPECT_FALSE(WatchedDisk::HasUnsyncedLog);
        ++answers;
      });
    // A single frame must be enough both to sync and to answer.
    World->Step(0.1f);
    EXPECT_EQ(answers, requests);
  }
  // The count starts anew in each round, so this is about the last one with its three requests.
  EXPECT_EQ(WatchedDisk::Syncs, 1) << "the requests of a frame share one";
}

TEST_F(BuiltInServerTest, FaultsApplyToTheNextRequest) {
  using Result = std::pair<double, int>;
  // Each result is the rounded duration and the status. A lost answer gives status 0 after 8
  // seconds, while a request that arrives twice still gives one normal answer.
  const std::pair<const char*, Result> cases[] = {
      {"503", {0, 503}}, {"late 3", {3, 201}}, {"lost", {8, 0}}, {"twice", {0, 201}}, {"cut", {0, 201}}};
  const auto host = std::dynamic_pointer_cast<Server::Host>(Engine::Http::Current().HostOf(BuiltInServer::Address));
  for (const auto& [fault, result] : cases) {
    host->RunCommand(Engine::Format("answer /sign-up {}", fault));
    EXPECT_EQ(SignUp(), result) << fault;
  }
  // The body is that of the last case, "cut": its status was 201, but its end is missing. The next
  // sign-up is whole again, as a fault is used up by one request.
  EXPECT_FALSE(Body.ends_with("}"));
  EXPECT_EQ(SignUp(), Result(0, 201));
  EXPECT_TRUE(Body.ends_with("}"));
}

}  // namespace
