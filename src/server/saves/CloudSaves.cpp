// The copies of a player's synced save records: getSave and putSave.
#include "engine/data/Record.h"
#include "server/core/Operation.h"

namespace Server {

namespace {

using Members = std::map<std::string, std::string>;

// One save record, under "PLAYER/RECORD".
struct SavedRecord {
  static constexpr auto Table = "saved_records";
  std::int64_t Revision = 0;
  Members Values;
  BOOST_DESCRIBE_CLASS(SavedRecord, (), (Revision, Values), (), ())
};

// The revision of the newest change, by player.
struct SaveRevision {
  static constexpr auto Table = "save_revisions";
  std::int64_t Newest = 0;
  std::int64_t Bytes = -1;  // of all records; -1: not counted yet
  BOOST_DESCRIBE_CLASS(SaveRevision, (), (Newest, Bytes), (), ())
};

// How far a backup can be behind. A device stores something every three seconds at most, so this is many years.
constexpr std::int64_t MostLostRevisions = 100'000'000;
// A game that has been played for years stores less than a tenth of it.
constexpr std::int64_t MostBytes = 512 << 10;
constexpr std::size_t MostRecords = 200;  // in a request; the game has a few dozen

// Each record and text counts for more than its letters, because many small ones take long to read.
std::int64_t SizeOf(const std::string& name, const Members& members) {
  std::size_t size = members.empty() ? 0 : name.size() + 500;
  for (const auto& [member, text] : members) size += member.size() + text.size() + 50;
  return static_cast<std::int64_t>(size);
}

constexpr int OutdatedStatus = 1409;  // another device has changed something since the sender's last getSave

struct SaveAnswer {
  std::int64_t revision = 0;
  std::map<std::string, Members> records;
  BOOST_DESCRIBE_CLASS(SaveAnswer, (), (revision, records), (), ())
};

struct PutAnswer {
  int statusCode = 0;
  std::int64_t revision = 0;
  BOOST_DESCRIBE_CLASS(PutAnswer, (), (statusCode, revision), (), ())
};

const Operation GetSave("getSave", [](Call& call) {
  const auto since = call.Argument<std::int64_t>("since");
  const std::string folder = call.PlayerId + '/';
  SaveAnswer answer{call.Records.Get<SaveRevision>(call.PlayerId).Newest, {}};
  for (auto& [key, record] : call.Records.List<SavedRecord>(folder))
    if (record.Revision > since) answer.records[key.substr(folder.size())] = std::move(record.Values);
  return answer;
});

const Operation PutSave("putSave", 2 * MostBytes, [](Call& call) {
  auto changes = call.JsonArgument<std::map<std::string, Members>>("records");
  if (changes.size() > MostRecords) throw Refusal("There are too many records", "TooLarge");
  auto revision = call.Records.Get<SaveRevision>(call.PlayerId);
  // The sender has merged its records with those of this revision. It knows a higher one than the server if that was
  // restored from a backup.
  const auto after = call.Argument<std::int64_t>("after", revision.Newest);
  if (after < revision.Newest) return PutAnswer{OutdatedStatus, revision.Newest};
  if (after - revision.Newest > MostLostRevisions) throw Refusal("There is no such revision");
  revision.Newest = after + 1;
  if (revision.Bytes < 0) {
    revision.Bytes = 0;
    for (const auto& [key, record] : call.Records.List<SavedRecord>(call.PlayerId + '/'))
      revision.Bytes += SizeOf(key.substr(call.PlayerId.size() + 1), record.Values);
  }
  for (auto& [name, members] : changes) {
    const std::string key = call.PlayerId + '/' + name;
    auto record = call.Records.Get<SavedRecord>(key);
    const Members before = record.Values;
    for (auto& [member, text] : members) record.Values[member] = std::move(text);
    if (record.Values == before) continue;
    revision.Bytes += SizeOf(name, record.Values) - SizeOf(name, before);
    if (revision.Bytes > MostBytes) throw Refusal("The saves are too large", "TooLarge");
    record.Revision = revision.Newest;
    call.Records.Put(key, record);
  }
  call.Records.Put(call.PlayerId, revision);
  return PutAnswer{0, revision.Newest};
});

}  // namespace

}  // namespace Server
