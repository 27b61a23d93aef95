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
#include "sdk/core/util/UserUtils.h"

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

std::int64_t EconomySave::LastPlayedElsewhere() {
  std::int64_t last = 0;
  for (const auto& [player, ledger] : Ledgers)
    if (player.ends_with(' ' + UserUtils::UserId())) last = std::max(last, ledger.LastChangeElsewhere());
  return last;
}

struct EconomySync::Answer {
  int statusCode = -1;
  CountedChanges counted;
  std::map<std::string, JsonValue> userData;  // texts or numbers
  std::optional<std::int64_t> now;            // by the backend's clock; older servers do not tell
  BOOST_DESCRIBE_CLASS(Answer, (), (statusCode, counted, userData, now), (), ())
};

EconomySync::EconomySync(BackendServiceManager& backend, BackendSession& session)
    : _backend(backend), _session(session), _place(PlaceOfSaves()) {
  _session.OnSignedUp.Add(this, &EconomySync::OnSignedUp);
  _session.OnAuthorized.Add(this, [this] { _isFetchWanted |= !UserData() || !_backend.IsUsernameKnown(); });
  Engine::Loop::Current().In(Engine::Phase::Application).Add(this, &EconomySync::Continue);
}

// The backend knows nothing of the new player, so all that the game owns is reported.
void EconomySync::OnSignedUp() {
  EconomySave::Ledgers[Player()] = {.reported = EconomyLedger::Balances()};
  _isFetchWanted = true;
  Save();
}

std::string EconomySync::Player() const {
  const auto account = BackendAccounts::ByServer.find(_session.Server().address);
  return account == BackendAccounts::ByServer.end() ? "" : account->first + " " + account->second.userId;
}

EconomyLedger& EconomySync::Ledger(const std::string& player) {
  EconomyLedger& ledger = EconomySave::Ledgers[player];
  if (!ledger.device.ends_with(_place) || ledger.device.empty())
    ledger.device = Engine::ToHex(Engine::RandomBytes(16)) + '-' + _place;  // a script makes UUIDs that repeat
  return ledger;
}

// The progress moves along when the player changes the server, so each server hears of every change in the end. So does
// one that has lost the player's account and gets it back.
void EconomySync::Record(EconomyEvent event) {
  event.time = Now();
  for (const auto& [address, account] : BackendAccounts::ByServer) {
    Ledger(address + " " + account.userId).Append(event);
    for (const BackendAccount& lost : BackendAccounts::Replaced[address])
      if (lost.successor == account.userId) Ledger(address + " " + lost.userId).Append(event);
  }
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
  EconomyLedger& ledger = Ledger(Player());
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
    const bool isAccepted = isRead && answer.statusCode == 0;
    _isRefused = isRead && !isAccepted;
    if (_isRefused) SDKLog::Warning(Engine::Format("The backend refuses economy changes: {0}", answer.statusCode));
    const bool isTaken = isAccepted && player == Player() && Take(answer, isFetch);
    _isFetchWanted |= isFetch && !isTaken;
    waiting.Raise(isTaken);
    EndAttempt(isAccepted && (events.empty() || !Ledger(player).Contains(events.back())));
  };
  _backend.SendQueryForJson<Answer>(
      "syncEvents", SyncEventsQuery, {this, onAnswer},
      {{"events", Engine::WriteJson(events)}, {"counted", Engine::WriteJson(Ledger(Player()).counted)}},
      {.Timeout = SyncTimeout});
}

// What the player has is what the backend has counted and the changes that it has not counted yet. Returns false if
// there is no game that could take it over.
bool EconomySync::Take(const Answer& answer, bool isFetch) {
  EconomyLedger& ledger = Ledger(Player());
  ledger.Accept(answer.counted);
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

// Changes that the backend refuses do not count, because they may stay for a long time.
bool EconomySync::HasUnsentChanges() const {
  const auto ledger = EconomySave::Ledgers.find(Player());
  return !_isRefused && ledger != EconomySave::Ledgers.end() && !ledger->second.unsent.empty();
}

bool EconomySync::IsClaimGranted(const std::string& claim) const {
  const auto ledger = EconomySave::Ledgers.find(Player());
  if (ledger == EconomySave::Ledgers.end()) return false;
  const auto isSame = [&claim](const auto& change) { return change.claim == claim; };
  return std::ranges::any_of(ledger->second.counted.claims, isSame) ||
         std::ranges::any_of(ledger->second.unsent, isSame);
}

const BackendServiceManager::UserData* EconomySync::UserData() const {
  return _fetchedPlayer.empty() || _fetchedPlayer != Player() ? nullptr : &_userData;
}
