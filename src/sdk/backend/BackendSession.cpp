/*
 * Signs the player in to one backend server and sends GraphQL queries with the token it gets. Ping
 * lets the first server that answers be chosen, and Choose starts the sign-in, which tries the
 * known accounts and then a sign-up. Both end in EndSignIn, which stores the token and releases
 * the waiting queries. A query refused with 401 goes through Renew and is repeated once. Callbacks
 * compare _accountChanges with its value at the sending, so a sign-in or repetition for an account
 * that has been left is dropped. A change of game needs PlayGame first and SignInAnew afterwards.
 */
#include "sdk/backend/BackendSession.h"

#include "engine/data/Bytes.h"
#include "engine/data/Record.h"
#include "engine/device/DeviceFacts.h"
#include "engine/frame/Time.h"
#include "sdk/backend/PlayerNotice.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/DeviceUtils.h"
#include "sdk/core/util/SDKLog.h"
#include "sdk/core/util/UserUtils.h"

using Engine::Format;
using Engine::HttpAnswer;
using Engine::JsonValue;

namespace {

constexpr int Refused = 401;
constexpr int SignInTimeout = 8;  // seconds

// The response to a sign-up, which has all members, or to a sign-in, which has only the token.
struct SignInResult {
  std::string user_id, password, secret, token;
  BOOST_DESCRIBE_CLASS(SignInResult, (), (user_id, password, secret, token), (), ())
};

JsonValue CredentialsOf(const BackendAccount& account) {
  return JsonValue::Members{{"user_id", account.userId}, {"password", account.password}};
}

// What the backend answered, without its texts, which may hold credentials.
std::string Describe(const HttpAnswer& answer) {
  if (answer.Status != 0) return Format("status {0}", answer.Status);
  return answer.Failure == Engine::HttpFailure::Certificate ? "its certificate is invalid" : "there is no answer";
}

BackendResponse ReadResponse(const HttpAnswer& answer) {
  if (answer.Status == 0)
    return BackendResponse::Failure(answer.Failure == Engine::HttpFailure::TimedOut ? BackendResponse::TimedOut
                                    : answer.Failure == Engine::HttpFailure::Cancelled
                                        ? BackendResponse::Cancelled
                                        : BackendResponse::ConnectionError);
  if (answer.Status == Refused) return BackendResponse::Failure(BackendResponse::Unauthorized);
  JsonValue body;
  std::string error;
  // From here on the body decides, not the status: a 500 with JSON errors gives their types, and
  // one with an HTML page gives Unreadable.
  if (!Engine::ParseJson(answer.Body, body, error) || !body.IsObject()) {
    SDKLog::Warning(Format("The backend's answer is unreadable: {0}", Describe(answer)));
    return BackendResponse::Failure(BackendResponse::Unreadable);
  }
  BackendResponse response;
  if (JsonValue* data = body.Find("data")) response.Data = std::move(*data);
  for (const JsonValue& each : body["errors"].Items()) {
    // An error without a type still adds an entry, because IsSuccess takes an empty list for a
    // success.
    const std::string* type = each["errorType"].AsText();
    response.ErrorTypes.push_back(type ? *type : "");
  }
  // A body such as {} has neither data nor errors. It gets a type here, so that callers can tell
  // why the query failed.
  if (!response.Data.IsObject() && response.ErrorTypes.empty()) response.ErrorTypes = {BackendResponse::Unreadable};
  return response;
}

}  // namespace

BackendSession::BackendSession(std::vector<BackendServer> servers) : _servers(std::move(servers)) {
  // A single server is taken at once, and of several the one saved at an earlier start. If the
  // saved address is not in the list, the choice is left to Ping.
  for (const BackendServer& server : _servers)
    if (_servers.size() == 1 || server.address == BackendAccounts::ServerAddress) _server = server;
  // This may switch the player, so it comes before EnterServer looks up the account.
  BackendAccounts::SkipMissingGame(_server.address);
  EnterServer();
}

// An unknown game or server gets an empty list here, so front() needs an account to have been
// stored first.
std::vector<BackendAccount>& BackendSession::Accounts() {
  return BackendAccounts::Games[SaveManager::Player()].accounts[_server.address];
}

void BackendSession::Ping(double timeout, const Engine::Action<bool>& onComplete) {
  struct Pings {
    std::size_t Left;
    bool HasEnded = false;
  };
  // Once a server is chosen, only that one is asked.
  const std::vector<BackendServer> asked = _server.address.empty() ? _servers : std::vector{_server};
  const auto pings = std::make_shared<Pings>(asked.size());
  for (const BackendServer& server : asked)
    Engine::Http::Current().Get(server.address + "/ping", timeout,
                                {this, [=, this](const HttpAnswer& answer) {
                                   const bool isReached = answer.Status != 0;
                                   if (answer.Failure == Engine::HttpFailure::Certificate)
                                     TellPlayer("Backend/NotTrusted");
                                   if (answer.Failure == Engine::HttpFailure::NeedsHttps)
                                     TellPlayer("Backend/NeedsHttps");
                                   // A failure counts only when it is the last. With three
                                   // servers, two failures leave 2 and then 1 and return here, and
                                   // an answer from the third reports true. If the first one
                                   // answers, true is reported at once, and HasEnded stops
                                   // whatever the others bring.
                                   if (--pings->Left > 0 && !isReached) return;
                                   if (std::exchange(pings->HasEnded, true)) return;
                                   if (isReached) Choose(server);
                                   onComplete(isReached);
                                 }});
}

void BackendSession::Choose(const BackendServer& server) {
  if (_server.address.empty()) {
    _server = server;
    BackendAccounts::ServerAddress = server.address;
    SaveManager::SaveClassAtFrameEnd<BackendAccounts>();
    EnterServer();
  }
  // Also runs when the server was chosen long ago, so each successful ping without a token tries
  // the sign-in again. SignIn itself keeps to the pause after a failure.
  if (!IsAuthorized()) SignIn();
}

void BackendSession::EnterServer() {
  // Present looks under SaveManager::Server(), so the server is entered before the lookup.
  if (!_server.address.empty()) SaveManager::EnterServer(_server.address);
  if (const BackendAccount* account = BackendAccounts::Present()) UserUtils::SetConstantUserId(account->userId);
}

// Does nothing without a server, during another attempt or before _nextSignIn, so callers need not
// check these. Renew tells from _isSigningIn whether an attempt is under way.
void BackendSession::SignIn() {
  if (_server.address.empty() || _isSigningIn || Engine::Time::Real() < _nextSignIn) return;
  _isSigningIn = true;
  Accounts().empty() ? SignUp() : SignInAsFirstKnown(Accounts());
}

// Works on its own copy of the list, which gets shorter with each attempt, while the stored
// accounts stay as they are.
void BackendSession::SignInAsFirstKnown(std::vector<BackendAccount> accounts) {
  const BackendAccount account = accounts.front();
  accounts.erase(accounts.begin());
  SendSignIn("/sign-in", CredentialsOf(account), [=, this](const HttpAnswer& answer) {
    // Only a 401 leads on to the next account; a time-out or a 500 says nothing about this one and
    // ends the attempt. With accounts A and B, a 401 for A tries B, and a 401 for B as well leads
    // to the sign-up.
    if (answer.Status != Refused) return ReadSignIn(answer, account);
    accounts.empty() ? SignUp() : SignInAsFirstKnown(accounts);
  });
}

// With the secret of an earlier sign-up, a server that has lost the player takes him back under the same id.
void BackendSession::SignUp() {
  const std::string& country = UserUtilsSave::CountryCode;
  JsonValue body = JsonValue::Members{{"platform", DeviceUtils::GetDevicePlatform()},
                                      {"appVersion", Engine::DeviceFacts::Version},
                                      {"country", country.empty() ? UserUtils::GetLocaleCountry() : country},
                                      {"language", UserUtils::GetLocaleLanguage()}};
  if (!Accounts().empty() && !Accounts().front().secret.empty()) body.Set("secret", Accounts().front().secret);
  SendSignIn("/sign-up", body, [this](const HttpAnswer& answer) { ReadSignUp(answer); });
}

void BackendSession::Send(const std::string& path, const JsonValue& body, const Engine::Action<HttpAnswer>& onAnswer) {
  Engine::Http::Current().Send({.Method = "POST",
                                .Address = _server.address + path,
                                .Headers = {{"Content-Type", "application/json"}},
                                .Body = ToText(body),
                                .Timeout = SignInTimeout},
                               onAnswer);
}

// Drops the answer if the account has changed since the sending. A dropped answer does not reach
// EndSignIn, so after PlayGame it is SignInAnew that clears _isSigningIn.
void BackendSession::SendSignIn(const std::string& path, const JsonValue& body,
                                const std::function<void(const HttpAnswer&)>& onAnswer) {
  Send(path, body, {this, [=, this, accountChanges = _accountChanges](const HttpAnswer& answer) {
                      if (accountChanges == _accountChanges) onAnswer(answer);
                    }});
}

// Tries an account without touching the session: the token stays local, and _token and the stored
// accounts do not change. The second request goes straight to Http and not through PostOnce, so a
// 401 does not start a renewal of the session's own token. `done` gets false after a failure at
// either step.
void BackendSession::Check(const BackendAccount& account, const Engine::Action<bool, std::set<std::string>>& done) {
  if (!account.CanSignIn()) return done(false, {});
  const auto onBalances = [done](const HttpAnswer& answer) {
    const JsonValue response = ReadResponse(answer).Data["syncEvents"];
    JsonValue balances;
    std::string error;
    std::set<std::string> devices;
    // The order matters: AsText is dereferenced only after IsText has confirmed a text.
    const bool isRead = response.IsText() && Engine::ParseJson(*response.AsText(), balances, error);
    for (const Engine::JsonMember& device : balances["counted"]["last"].Object()) devices.insert(device.Name);
    done(isRead && balances["statusCode"] == 0, devices);
  };
  const auto onSignedIn = [=, this](const HttpAnswer& answer) {
    SignInResult result;
    std::string error;
    if (!answer.IsSuccess() || !Engine::ReadJson(answer.Body, result, error)) return done(false, {});
    BackendQuery query;
    // The list of events is empty, so this reports no change and only fetches the balances.
    query.Text = "mutation { syncEvents(events: \"[]\") }";
    Engine::Http::Current().Send(MakeRequest(result.token, query), {this, onBalances});
  };
  Send("/sign-in", CredentialsOf(account), {this, onSignedIn});
}

void BackendSession::ReadSignUp(const HttpAnswer& answer) {
  SignInResult result;
  std::string error;
  if (!answer.IsSuccess() || !Engine::ReadJson(answer.Body, result, error) ||
      !BackendAccount{result.user_id, result.password, result.secret}.CanSignIn()) {
    SDKLog::Warning(Format("The backend refuses the sign-up: {0}", Describe(answer)));
    return EndSignIn({});
  }
  // Has to be worked out before SetAccount, which puts the new account in front. If the front
  // account is "a", an answer with "a" only renews its password and secret, while "b" makes a new
  // player and shows the notice.
  const bool isNew = Accounts().empty() || Accounts().front().userId != result.user_id;
  if (isNew && !Accounts().empty()) {
    SDKLog::Warning("The backend does not know this player any more. A new account replaces the old one.");
    TellPlayer("Backend/NewAccount");
  }
  SetAccount({result.user_id, result.password, result.secret});
  // Listeners run before EndSignIn stores the new token and releases the waiting queries.
  if (isNew) OnSignedUp.Raise();
  // With an empty token this counts as a failure, but the account is already stored, so the next
  // attempt signs in with it instead of signing up again.
  EndSignIn(result.token);
  SaveManager::CheckElsewhere();  // the backend may have lost the saves as well
}

// An account from further back in the list that is let in moves to the front. That counts as a
// change of account, so queries refused under the former one are not repeated under this one.
void BackendSession::ReadSignIn(const HttpAnswer& answer, const BackendAccount& account) {
  SignInResult result;
  std::string error;
  if (!answer.IsSuccess() || !Engine::ReadJson(answer.Body, result, error))
    SDKLog::Warning(Format("The backend refuses the sign-in: {0}", Describe(answer)));
  else if (account.userId != Accounts().front().userId)
    SetAccount(account);
  // After an unsuccessful status the result is still as it was made, so the token is empty and
  // EndSignIn takes it for a failure.
  EndSignIn(result.token);
}

void BackendSession::EndSignIn(const std::string& token) {
  _isSigningIn = false;
  if (token.empty()) {
    // Until then SignIn returns without an attempt, and Renew reports false at once.
    _nextSignIn = Engine::Time::Real() + _pause.Next();
  } else {
    _token = token;
    _pause.Reset();
    UserUtils::SetConstantUserId(Accounts().front().userId);
  }
  // The list is emptied before it is raised, so a callback that calls Renew again waits for the
  // next attempt. Token and flag are set by now, because the released queries are sent from within
  // this call.
  std::exchange(_waitingForSignIn, {}).Raise(!token.empty());
  if (!token.empty()) OnAuthorized.Raise();
}

// A replaced account is kept: its password is known nowhere else, and what the player had there would be lost.
void BackendSession::SetAccount(const BackendAccount& account) {
  // The comparison needs the old front account, so it comes before GiveAccount. A new password for
  // the same id is no change, and queries in flight may still be repeated.
  if (Accounts().empty() || Accounts().front().userId != account.userId) ++_accountChanges;
  GiveAccount(SaveManager::Player(), account);
}

// Puts the account in front and removes an older entry with the same id: [a, b] becomes [b, a]
// when given b, and [c, a, b] when given c. A game that is not in Games yet is added. `account`
// must not refer into this list, as the removal would destroy it before it is inserted.
void BackendSession::GiveAccount(const std::string& game, const BackendAccount& account) {
  std::vector<BackendAccount>& accounts = BackendAccounts::Games[game].accounts[_server.address];
  std::erase_if(accounts, [&](const BackendAccount& each) { return each.userId == account.userId; });
  accounts.insert(accounts.begin(), account);
  SaveManager::SaveClassAtFrameEnd<BackendAccounts>();
}

// Looks through replaced accounts too, not only those in use, so an account that was played here
// before leads back to its game. Otherwise the result is a new id of 32 hex digits, which enters
// Games only when something is stored under it.
std::string BackendSession::GameOf(const BackendAccount& account) const {
  for (const auto& [id, game] : BackendAccounts::Games)
    if (const auto accounts = game.accounts.find(_server.address); accounts != game.accounts.end())
      if (std::ranges::find(accounts->second, account.userId, &BackendAccount::userId) != accounts->second.end())
        return id;
  return Engine::ToHex(Engine::RandomBytes(16));  // a script makes UUIDs that repeat
}

void BackendSession::PlayGame(const std::string& game, int presentLevel) {
  // Written before SwitchPlayer, while Player() still names the game that is left. A level of 12
  // is kept, but 1 becomes 0, which marks a game with nothing to return to.
  BackendAccounts::Games[SaveManager::Player()].level = presentLevel > 1 ? presentLevel : 0;
  ++_accountChanges;
  _token.clear();
  _isSigningIn = true;  // so that nothing else signs in before SignInAnew
  SaveManager::SwitchPlayer(game);
}

// The second half of a change of game. The flag that PlayGame has set and the pause of the former
// account are cleared before SignIn, which would otherwise return without an attempt.
void BackendSession::SignInAnew() {
  EnterServer();
  _isSigningIn = false;
  _nextSignIn = 0;
  SignIn();
}

// One sign-in serves all queries refused with the same token. If two were sent with A, the first
// starts the sign-in and the second joins the waiting list; if B has arrived by then, the second
// gets true at once.
void BackendSession::Renew(const std::string& refusedToken, const Engine::Action<bool>& done) {
  if (_token != refusedToken) return done(true);
  SignIn();
  if (!_isSigningIn) return done(false);  // the last attempt has just failed
  _waitingForSignIn.Add(done);
}

// A query without a token is not held back until the sign-in; it fails at once.
void BackendSession::Post(const BackendQuery& query, const Engine::Action<BackendResponse>& onResponse) {
  if (!IsAuthorized()) return onResponse(BackendResponse::Failure(BackendResponse::Unauthorized));
  PostOnce(query, onResponse, false);
}

// The token is a parameter so that Check can send a request for another account. Each call makes a
// new key, so a repetition does not carry that of the refused request.
Engine::HttpRequest BackendSession::MakeRequest(const std::string& token, const BackendQuery& query) const {
  const std::string key = Engine::ToHex(Engine::RandomBytes(16));  // a script makes UUIDs that repeat
  return {
      .Method = "POST",
      .Address = _server.address + "/graphql",
      .Headers = {{"Content-Type", "application/json"}, {"Authorization", "Bearer " + token}, {"Idempotency-Key", key}},
      .Body = ToText(JsonValue::Members{{"query", query.Text}, {"variables", query.Variables}}),
      .Timeout = static_cast<double>(query.Timeout),
      .Cancellation = query.Cancellation};
}

// `isRepetition` limits this to two requests: a second 401 goes to ReadResponse and ends as
// Unauthorized.
void BackendSession::PostOnce(const BackendQuery& query, const Engine::Action<BackendResponse>& onResponse,
                              bool isRepetition) {
  // The token is kept as it was sent, since Renew compares it with the present one. After PlayGame
  // these differ and Renew reports true, so the account changes are compared as well; otherwise
  // the query would be repeated for another player.
  const auto onAnswer = [=, this, token = _token, accountChanges = _accountChanges](const HttpAnswer& answer) {
    if (answer.Status != Refused || isRepetition) return onResponse(ReadResponse(answer));
    Renew(token, {this, [=, this](bool isRenewed) {
                    if (isRenewed && accountChanges == _accountChanges)
                      PostOnce(query, onResponse, true);
                    else
                      onResponse(BackendResponse::Failure(BackendResponse::Unauthorized));
                  }});
  };
  Engine::Http::Current().Send(MakeRequest(_token, query), {this, onAnswer});
}
