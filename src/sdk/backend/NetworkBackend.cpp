/*
 * Serves the SDK's backend interface by passing the work on: queries go to _session, economy
 * changes to _economy and live subscriptions to _live. Changing the game is the one longer path.
 * SwitchAccount or ReturnToGame chooses a game, then Switch makes it the present one, waits for
 * its saves to open, signs in and restores them, in that order.
 */
#include "sdk/backend/NetworkBackend.h"

#include "engine/data/DateText.h"
#include "engine/data/Record.h"
#include "engine/device/DebugOption.h"
#include "sdk/backend/CloudRecords.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/iap/IAPManager.h"
#include "sdk/core/save/PlayerSwitch.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/save/SaveStores.h"
#include "sdk/core/services/AuthenticationsManager.h"
#include "sdk/core/util/SDKLog.h"
#include "sdk/core/util/TimeManager.h"
#include "sdk/core/util/UserUtils.h"

namespace Iap = Brivanta::MarketingSDK::Core::IAP;

using Engine::JsonValue;

namespace {

constexpr int Timeout = 8;  // seconds
constexpr const char* GetIapInfoQuery =
    "query GetIapInfo($placements: String!) { getIapInfo(placements: $placements) }";
constexpr const char* SetUsernameQuery =
    "mutation SetUsername($username: String!) { setUsername(username: $username) }";

// Values arrive as texts or as numbers.
std::string TextOf(const JsonValue& value) { return value.IsText() ? *value.AsText() : ToText(value); }

std::unique_ptr<Engine::RecordTransport> MakeCloudRecords() { return std::make_unique<CloudRecords>(); }

const auto GameCommand = Engine::DebugOption::Command(
    "Network", "game", "ID", [](const std::string& id) { Engine::Loop::Of<NetworkBackend>().ReturnToGame(id); });

}  // namespace

// _live and _economy keep references to _session, which is declared before them and is therefore
// built first and destroyed last.
NetworkBackend::NetworkBackend(Engine::Loop& loop)
    : Service(loop), _session(BackendServers::All()), _live(_session), _economy(*this, _session) {
  // With a server, this replaces a backend that is already in use. Without one, it only fills an
  // empty place.
  if (_session.HasServers() || !MarketingSDK::HasBackend()) MarketingSDK::UseBackend(this);
}

// Takes back only what is still its own, because another backend or transport may have been set
// since.
NetworkBackend::~NetworkBackend() {
  if (&MarketingSDK::BackendServiceManager() == this) MarketingSDK::UseBackend(nullptr);
  if (SaveManager::Transport == &MakeCloudRecords) SaveManager::Transport = nullptr;
}

void NetworkBackend::PrepareSaves() {
  for (const BackendServer& server : BackendServers::All())
    if (server.keepsSaves) SaveManager::Transport = &MakeCloudRecords;
}

void NetworkBackend::Ping(int timeoutInMilliseconds, const Engine::Action<bool>& onComplete) {
  // Without a server, the base class answers.
  if (!_session.HasServers()) return BackendServiceManager::Ping(timeoutInMilliseconds, onComplete);
  // Only the step from not reached to reached fetches. As _isReached starts as false, the first
  // successful ping does so too, while a second one in a row does not.
  _session.Ping(timeoutInMilliseconds / 1000.0, {this, [this, onComplete](bool isReached) {
                                                   // After a break, catch up with what has happened on the backend.
                                                   if (isReached && !std::exchange(_isReached, isReached))
                                                     _economy.Fetch({});
                                                   _isReached = isReached;
                                                   onComplete(isReached);
                                                 }});
}

void NetworkBackend::Post(const BackendQuery& query, const Engine::Action<BackendResponse>& onResponse) {
  _session.Post(query, onResponse);
}

void NetworkBackend::SyncData(const std::string& reward, const std::string& consumeType, const std::string& source,
                              int value, int count, bool, const std::string& claimId) {
  // Sent at once in any case, because the player's saves wait for it.
  _economy.Record(
      {.key = reward, .consumeType = consumeType, .source = source, .claim = claimId, .value = value, .count = count});
  BackendLog::Append(Engine::Format("{0} {1} {2} {3} {4} x {5}", Engine::ToText(TimeManager::GetUtcTime()), reward,
                                    consumeType, source.empty() ? "-" : source, value, count));
}

// The heading is made when the log is read, so it names the present user and server, not those at
// the time of the entries. An empty log gets no heading.
std::string NetworkBackend::GetCachedEventsLog() const {
  const std::string log = BackendLog::Read();
  return log.empty() ? "" : "User id : " + UserUtils::UserId() + "\nEnvironment : " + ServerName() + "\n" + log;
}

void NetworkBackend::RequestIAPInfoUpdate(const std::string& placements) {
  // After a failed read or with an unusable catalogue, the SDK keeps the information that it has.
  const auto onComplete = [placements](bool isRead, const Iap::IAPInfo& info) {
    std::string error;
    if (!isRead) return;
    if (info.IsUsable(error)) return MarketingSDK::IAP().UpdateInfo(info, placements);
    SDKLog::Warning(Engine::Format("The backend's catalogue is unusable: {0}", error));
  };
  SendQueryForJson<Iap::IAPInfo>("getIapInfo", GetIapInfoQuery, {this, onComplete}, {{"placements", placements}},
                                 {.Timeout = Timeout});
}

void NetworkBackend::SwitchAccount(const BackendAccount& account, const Engine::Action<bool>& done) {
  const auto onChecked = [=, this](bool isUsable, const std::set<std::string>& devices) {
    if (!isUsable) return done(false);
    // The player's devices may share the present game on another server. Then it gets the account on this one, too.
    const bool isPresent = EconomySave::Present().KnowsAny(devices);
    const std::string game = isPresent ? SaveManager::Player() : _session.GameOf(account);
    // The game has its account before Switch makes it the present one. Level() is also read before
    // that, while it still tells the level of the game being left.
    _session.GiveAccount(game, account);
    Switch(game, isPresent ? 0 : _economy.Level(), {this, [done] { done(true); }});
  };
  _session.Check(account, {this, onChecked});
}

void NetworkBackend::Switch(const std::string& game, int presentLevel, const Engine::Action<>& done) {
  PlayerSwitch::Run([=, this]() -> Engine::Task<> {
    _session.PlayGame(game, presentLevel);
    // If the saves do not open, an alert asks the player to mend that. The last player's game must not go on meanwhile.
    co_await Engine::Until([] { return Engine::Loop::Of<SaveStores>().IsOpen(); });
    _session.SignInAnew();
    // Without a network, the saves of an earlier game are enough until it is back.
    bool hasEnded = presentLevel == 0 && !MarketingSDK::IsConnectedToInternet();
    if (!hasEnded) SaveManager::Restore({this, [&hasEnded] { hasEnded = true; }});
    co_await Engine::Until([&hasEnded] { return hasEnded; });
    done();
  });
}

std::string NetworkBackend::LeftGame() {
  // The present game counts as level 0, so it cannot win against one that was left. With the
  // present game at 40 and others at 12 and 7, the levels compared are 0, 12 and 7, and the game
  // at 12 is returned. If all are 0, there is none.
  const auto levelOf = [](const auto& game) { return game.first == SaveManager::Player() ? 0 : game.second.level; };
  const auto furthest = std::ranges::max_element(BackendAccounts::Games, {}, levelOf);
  return furthest == BackendAccounts::Games.end() || levelOf(*furthest) == 0 ? "" : furthest->first;
}

int NetworkBackend::LevelOfLeftGame() const {
  const std::string game = LeftGame();
  return game.empty() ? 0 : BackendAccounts::Games.at(game).level;
}

// An empty id takes the first other game in the order of Games, whatever its level. If none fits,
// the error lists the ids that could have been given.
void NetworkBackend::ReturnToGame(const std::string& id) {
  std::string known;
  for (const auto& [each, game] : BackendAccounts::Games) {
    if (each == SaveManager::Player()) continue;
    if (id.empty() || each == id) {
      MarketingSDK::Authentication().Logout();  // it belongs to the present game
      return Switch(each, 0, {});
    }
    known += ' ' + each;
  }
  throw std::runtime_error("The other games of this device:" + known);
}

void NetworkBackend::SetUsername(const std::string& username, const UsernameAnswer& onComplete) {
  const auto onResponse = [username, onComplete](const BackendResponse& response) {
    const JsonValue& result = response.Data["setUsername"];
    std::vector<std::string> errorTypes = response.ErrorTypes;
    // A refusal is either a GraphQL error or a result with a status code.
    JsonValue status;
    std::string error;
    // A text such as {"statusCode": 3} adds "3" to the error types and so refuses the name. A code
    // of 0, as number or text, adds nothing, nor does a missing code or a text that is not JSON.
    if (result.IsText() && Engine::ParseJson(*result.AsText(), status, error))
      if (const JsonValue& code = status["statusCode"]; !code.IsNull() && TextOf(code) != "0")
        errorTypes.push_back(TextOf(code));
    const bool isAccepted = errorTypes.empty() && response.IsSuccess();
    if (BackendAccount* account = BackendAccounts::Present()) {
      // The server may have taken a name whose answer was lost. The next update sends it the one that the player has.
      account->username = isAccepted ? username : "";
      SaveManager::SaveClassAtFrameEnd<BackendAccounts>();
    }
    // Called after the account has changed, so IsUsernameKnown already gives the new answer here.
    // After a refusal, that is false for the player's name.
    onComplete(isAccepted, errorTypes, result.IsText() ? *result.AsText() : "");
  };
  SendQuery(SetUsernameQuery, {{"username", username}}, Timeout, {this, onResponse});
}

// Without a present account, every name counts as known.
bool NetworkBackend::IsUsernameKnown(const std::string& username) const {
  const BackendAccount* account = BackendAccounts::Present();
  return !account || account->username == username;
}
