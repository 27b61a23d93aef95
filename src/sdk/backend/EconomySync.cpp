#include "sdk/backend/EconomySync.h"

#include <fstream>

#include "engine/data/Bytes.h"
#include "engine/data/Hash.h"
#include "engine/data/Record.h"
#include "engine/frame/Time.h"
#include "engine/input/Dump.h"
#include "engine/storage/Files.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/SDKLog.h"
#include "sdk/core/util/TimeManager.h"

using Engine::JsonValue;

namespace {

const SaveDefinitionClass<EconomySave> economySaved;

const Engine::DumpPart backendDump("backend", []() -> JsonValue {
  std::size_t unsent = 0;
  for (const auto& [player, ledger] : EconomySave::Ledgers) unsent += ledger.unsent.size();
  return JsonValue::Members{{"region", MarketingSDK::BackendServiceManager().Region()},
                            {"isReached", MarketingSDK::IsConnectedToInternet()},
                            {"unsentChanges", static_cast<std::int64_t>(unsent)}};
});

constexpr int SyncTimeout = 8;  // seconds
constexpr const char* SyncEventsQuery =
    "mutation SyncEvents($events: AWSJSON!, $counted: AWSJSON) { syncEvents(events: $events, counted: $counted) }";

std::int64_t Now() { return TimeManager::GetUtcNowUnixSeconds(); }

// Tells whether the saves were copied from another device, which then goes on with the same numbers.
std::string PlaceOfSaves() {
  std::ifstream file("/etc/machine-id");
  std::string machine;
  std::getline(file, machine);
  return Engine::ToHex(Engine::Sha256(machine + absolute(Engine::DataRoot()).string())).substr(0, 12);
}

}  // namespace

struct EconomySync::Answer {
  int statusCode = -1;
  CountedChanges counted;
  std::map<std::string, JsonValue> userData;  // texts or numbers
  std::optional<std::int64_t> now;            // by the backend's clock; not every backend tells it
  BOOST_DESCRIBE_CLASS(Answer, (), (statusCode, counted, userData, now), (), ())
};

EconomySync::EconomySync(BackendServiceManager& backend, BackendSession& session)
    : _backend(backend), _session(session), _place(PlaceOfSaves()) {
  // The ledgers of games that are no longer on this device would keep their unsent changes for good.
  std::erase_if(EconomySave::Ledgers, [](const auto& ledger) {
    return ledger.first != SaveManager::Player() && !BackendAccounts::Games.contains(ledger.first);
  });
  _session.OnSignedUp.Add(this, &EconomySync::OnSignedUp);
  _session.OnAuthorized.Add(this,
                            [this] { _isFetchWanted |= !UserData() || BackendAccounts::Present()->username.empty(); });
  Engine::Loop::Current().In(Engine::Phase::Application).Add(this, &EconomySync::Continue);
}

// Nobody knows a new game yet, so all that it owns is reported.
void EconomySync::OnSignedUp() {
  if (!Ledger().isOpen) Ledger().reported = EconomyLedger::Balances();
  _isFetchWanted = true;
  Save();
}

std::string EconomySync::Player() {
  const BackendAccount* account = BackendAccounts::Present();
  return account ? account->userId : "";
}

// Saves that were moved get a new name, because a copy of them may go on under the old one. After many moves they take
// the one that they have had in this place, because servers accept only so many.
EconomyLedger& EconomySync::Ledger() {
  constexpr std::size_t manyNames = 20;
  EconomyLedger& ledger = EconomySave::Present();
  if (ledger.device.ends_with(_place)) return ledger;
  const auto& names = ledger.counted.last;
  const auto known = std::ranges::find_if(names, [this](const auto& name) { return name.first.ends_with(_place); });
  const bool isNew = ledger.device.empty() || names.size() < manyNames || known == names.end();
  // A script makes UUIDs that repeat.
  ledger.device = isNew ? Engine::ToHex(Engine::RandomBytes(16)) + '-' + _place : known->first;
  return ledger;
}

void EconomySync::Record(EconomyEvent event) {
  event.time = Now();
  Ledger().Append(event);
  if (_userData.contains(event.key)) EconomyLedger::Apply(event, _userData);
  _hasChanges = true;
  Save();
}

// A change must be on the disk before it is sent. If it were lost after that, a later one would get its number, which
// the backend skips.
void EconomySync::Save() { _save = PendingSave(typeid(EconomySave)); }

void EconomySync::Fetch(const Engine::Action<bool>& done) {
  _isFetchWanted = true;
  if (!_session.IsAuthorized()) return Engine::PostToMain([done] { done(false); });
  _waitingForFetch.Add(done);
}

// Takes the next step each frame.
void EconomySync::Continue() {
  if (_isBusy || (!_hasChanges && !_isFetchWanted)) return;
  if (!_session.IsAuthorized() || Engine::Time::Real() < _nextAttempt || !_save.IsOnDisk()) return;
  EconomyLedger& ledger = Ledger();
  const bool hasGame = !_backend.OnUserDataUpdated.IsEmpty();  // its scene is loaded and follows the balances
  if (hasGame && ledger.reported) {
    ledger.Open(Owned(), Now());
    return Save();
  }
  const bool isFetch = hasGame && _isFetchWanted;
  // Changes that the backend refuses must not keep the player's data away for ever.
  const bool isWithout = isFetch && std::exchange(_isRefused, false);
  const std::vector<EconomyEvent> events = isWithout ? std::vector<EconomyEvent>() : ledger.NextRequest(Now());
  _hasChanges = !ledger.unsent.empty();
  if (!events.empty() || isFetch) Send(events, isFetch);
}

void EconomySync::Send(const std::vector<EconomyEvent>& events, bool isFetch) {
  _isBusy = true;
  if (isFetch) _isFetchWanted = false;  // a fetch that is asked for from now on needs another request
  auto waiting = isFetch ? std::exchange(_waitingForFetch, {}) : Engine::Event<bool>();
  const auto onAnswer = [=, this, player = Player()](bool isRead, const Answer& answer) mutable {
    const bool isAccepted = isRead && answer.statusCode == 0 && EconomyLedger::IsUsable(answer.counted);
    _isRefused = isRead && !isAccepted;
    if (_isRefused) SDKLog::Warning(Engine::Format("The backend refuses economy changes: {0}", answer.statusCode));
    const bool isTaken = isAccepted && player == Player() && Take(answer, isFetch);
    _isFetchWanted |= isFetch && !isTaken;
    waiting.Raise(isTaken);
    EndAttempt(isAccepted && (events.empty() || !Ledger().Contains(events.back())));
  };
  _backend.SendQueryForJson<Answer>(
      "syncEvents", SyncEventsQuery, {this, onAnswer},
      {{"events", Engine::WriteJson(events)}, {"counted", Engine::WriteJson(Ledger().counted)}},
      {.Timeout = SyncTimeout});
}

// What the player has is what the backend has counted and the changes that it has not counted yet. Returns false if
// there is no game that could take it over.
bool EconomySync::Take(const Answer& answer, bool isFetch) {
  EconomyLedger& ledger = Ledger();
  ledger.Accept(answer.counted);
  _informedPlayer = Player();
  Save();
  if (_backend.OnUserDataUpdated.IsEmpty()) return false;
  ledger.isOpen = true;
  const BackendServiceManager::UserData owned = Owned(), before = std::exchange(_userData, {});
  for (const auto& [key, value] : answer.userData) _userData[key] = value.IsText() ? *value.AsText() : ToText(value);
  EconomyLedger::FollowClock(_userData, answer.now.value_or(Now()), Now());
  for (const EconomyEvent& event : ledger.unsent)
    if (_userData.contains(event.key)) EconomyLedger::Apply(event, _userData);
  _fetchedPlayer = Player();
  std::vector<std::string> changed;
  for (const auto& [key, value] : _userData) {
    const auto own = owned.find(key), last = before.find(key);
    if (own != owned.end() ? EconomyLedger::IsSame(key, own->second, value, Now())
                           : last != before.end() && last->second == value)
      continue;
    changed.push_back(key);
    if (key == "levelv2") changed.push_back("level");  // the name that its listeners know
  }
  if (isFetch || !changed.empty()) _backend.OnUserDataUpdated.Raise(changed);
  return true;
}

int EconomySync::Level() { return std::atoi(Owned()["levelv2"].c_str()); }

BackendServiceManager::UserData EconomySync::Owned() {
  BackendServiceManager::UserData owned;
  _backend.OnBalancesNeeded.Raise(owned);
  return owned;
}

void EconomySync::EndAttempt(bool isSuccess) {
  _isBusy = false;
  if (isSuccess) return _pause.Reset();
  _nextAttempt = Engine::Time::Real() + _pause.Next();
  std::exchange(_waitingForFetch, {}).Raise(false);
}

// Changes that the backend refuses do not count, because they may stay for a long time. Those that another server has
// counted leave with the first request.
bool EconomySync::HasUnsentChanges() const {
  const EconomyLedger& ledger = EconomySave::Present();
  return !_isRefused && (!ledger.unsent.empty() || (ledger.isOpen && _informedPlayer != Player()));
}

bool EconomySync::IsClaimGranted(const std::string& claim) const {
  const EconomyLedger& ledger = EconomySave::Present();
  const auto isSame = [&claim](const auto& change) { return change.claim == claim; };
  return std::ranges::any_of(ledger.counted.claims, isSame) || std::ranges::any_of(ledger.unsent, isSame);
}

const BackendServiceManager::UserData* EconomySync::UserData() const {
  return _fetchedPlayer.empty() || _fetchedPlayer != Player() ? nullptr : &_userData;
}
