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
#include "sdk/core/save/SaveStores.h"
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
constexpr const char* SyncEventsQuery = "mutation SyncEvents($events: AWSJSON!) { syncEvents(events: $events) }";
constexpr const char* GetUserDataQuery = "query GetUserData { getUserData }";

struct SyncResult {
  int statusCode = -1;
  std::int64_t last = 0;
  BOOST_DESCRIBE_CLASS(SyncResult, (), (statusCode, last), (), ())
};

// Tells whether the saves were copied from another device, which then goes on with the same numbers.
std::string PlaceOfSaves() {
  std::ifstream file("/etc/machine-id");
  std::string machine;
  std::getline(file, machine);
  return Engine::ToHex(Engine::Sha256(machine + absolute(Engine::DataRoot()).string())).substr(0, 12);
}

}  // namespace

EconomySync::EconomySync(BackendServiceManager& backend, BackendSession& session)
    : _backend(backend), _session(session), _place(PlaceOfSaves()) {
  _session.OnSignedUp.Add(this, &EconomySync::OnSignedUp);
  SaveManager::OnRestoring.Add(this, &EconomySync::OnRestoring);
  Engine::Loop::Current().In(Engine::Phase::Application).Add(this, &EconomySync::Continue);
}

// The backend knows nothing of the new player, so all that the game owns is sent after the first answer.
void EconomySync::OnSignedUp() {
  *Ledger() = {.balances = EconomyLedger::Balances()};
  Save();
}

void EconomySync::OnRestoring() {
  EconomyLedger* ledger = Ledger();
  if (!ledger) return;
  ledger->hasRestored = true;
  SaveManager::SaveField<EconomySave>({"Ledgers"});
}

std::string EconomySync::Player() const {
  const auto account = BackendAccounts::ByServer.find(_session.Server().address);
  return account == BackendAccounts::ByServer.end() ? "" : account->first + " " + account->second.userId;
}

// Null before the sign-up.
EconomyLedger* EconomySync::Ledger() {
  const std::string player = Player();
  if (player.empty()) return nullptr;
  EconomyLedger& ledger = EconomySave::Ledgers[player];
  if (ledger.unsent.empty() && !ledger.device.ends_with(_place))
    ledger.device = Engine::ToHex(Engine::RandomBytes(16)) + '-' + _place;  // a script makes UUIDs that repeat
  return &ledger;
}

void EconomySync::Record(EconomyEvent event, bool isUrgent) {
  EconomyLedger* ledger = Ledger();
  if (!ledger) return;
  event.time = TimeManager::GetUtcNowUnixSeconds();
  ledger->Append(std::move(event));
  _hasUrgentChange |= isUrgent;
  Save();
}

// A change must be on the disk before it is sent. If it were lost after that, a later one would get its number, which
// the backend skips.
void EconomySync::Save() {
  _isSaved = false;
  _saveFrame = Engine::Time::Frame();
  SaveManager::SaveClassAtFrameEnd<EconomySave>({this, [this, save = ++_saves] { _isSaved |= save == _saves; }});
}

bool EconomySync::IsSaved() {
  // A script must send its requests in the same frames every time, so it waits for the disk.
  if (!_isSaved && Engine::Time::IsStepped() && Engine::Time::Frame() > _saveFrame) {
    Engine::Loop::Of<SaveStores>().WaitForSaves();
    _isSaved = true;
  }
  return _isSaved;
}

void EconomySync::Fetch(const Engine::Action<bool>& done) {
  _isFetchWanted = true;
  if (!_session.IsAuthorized()) return Engine::PostToMain([done] { done(false); });
  _waitingForFetch.Add(done);
}

// Takes the next step each frame: the changes are sent first, so that the answer to a fetch includes them.
void EconomySync::Continue() {
  if (_isBusy || !_session.IsAuthorized() || Engine::Time::Real() < _nextAttempt) return;
  if ((!_hasUrgentChange && !_isFetchWanted) || !IsSaved()) return;
  const std::vector<EconomyEvent> events = Ledger()->NextRequest();
  _hasUrgentChange = !events.empty();
  if (events.empty()) _mayBeCounted = false;
  // The game scene must be loaded, and the saves of other devices come first: new balances would count as changes.
  const bool canFetch = _isFetchWanted && !_backend.OnUserDataUpdated.IsEmpty() && !SaveManager::IsCheckingElsewhere();
  // Changes that the backend refuses must not keep the player's data away for ever. But if it may have counted them
  // before, the data may include them already.
  if (!events.empty() && !(canFetch && !_mayBeCounted && std::exchange(_isRefused, false)))
    Send(events);
  else if (canFetch)
    SendFetch();
}

void EconomySync::Send(const std::vector<EconomyEvent>& events) {
  _isBusy = true;
  const auto onSynced = [this, player = Player()](bool isRead, const SyncResult& result) {
    const bool isAccepted = isRead && result.statusCode == 0;
    _isRefused = isRead && !isAccepted;
    if (isAccepted || !isRead) _mayBeCounted = !isRead;
    if (_isRefused) SDKLog::Warning(Engine::Format("The backend refuses economy changes: {0}", result.statusCode));
    if (isAccepted) {
      EconomyLedger& ledger = EconomySave::Ledgers[player];
      ledger.Accept(result.last);
      _isFetchWanted |= !ledger.balances;
      Save();
    }
    EndAttempt(isAccepted);
  };
  _backend.SendQueryForJson<SyncResult>("syncEvents", SyncEventsQuery, {this, onSynced},
                                        {{"events", Engine::WriteJson(events)}}, false, SyncTimeout, false);
}

void EconomySync::SendFetch() {
  _isBusy = true;
  const auto onFetched = [this, player = Player()](bool isRead, const std::map<std::string, JsonValue>& values) {
    const bool isError = values.contains("statusCode");  // the data of a player has no such key
    const bool isUsed = isRead && !isError && player == Player() && !_backend.OnUserDataUpdated.IsEmpty();
    if (isUsed) {
      BackendServiceManager::UserData userData;
      for (const auto& [key, value] : values) userData[key] = value.IsText() ? *value.AsText() : ToText(value);
      _isFetchWanted = false;
      OnFetched(userData);
    }
    std::exchange(_waitingForFetch, {}).Raise(isUsed);
    EndAttempt(isUsed);
  };
  _backend.SendQueryForJson<std::map<std::string, JsonValue>>("getUserData", GetUserDataQuery, {this, onFetched}, {},
                                                              false, SyncTimeout, false);
}

void EconomySync::OnFetched(const BackendServiceManager::UserData& userData) {
  BackendServiceManager::UserData owned;
  _backend.OnBalancesNeeded.Raise(owned);
  std::vector<std::string> changed = Ledger()->Merge(userData, owned, TimeManager::GetUtcNowUnixSeconds());
  _fetchedPlayer = Player();
  _hasUrgentChange = true;
  Save();
  const auto has = [&changed](const char* key) {
    return std::find(changed.begin(), changed.end(), key) != changed.end();
  };
  if (has("levelv2") && !has("level")) changed.push_back("level");  // the name that its listeners know
  _backend.OnUserDataUpdated.Raise(changed);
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

const BackendServiceManager::UserData* EconomySync::UserData() const {
  if (_fetchedPlayer.empty() || _fetchedPlayer != Player()) return nullptr;
  const auto ledger = EconomySave::Ledgers.find(_fetchedPlayer);
  return ledger == EconomySave::Ledgers.end() || !ledger->second.balances ? nullptr : &*ledger->second.balances;
}
