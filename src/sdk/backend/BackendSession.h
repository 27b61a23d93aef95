#pragma once
#include <set>

#include "engine/net/Http.h"
#include "sdk/backend/BackendAccounts.h"
#include "sdk/backend/BackendQuery.h"
#include "sdk/backend/BackendServers.h"
#include "sdk/backend/RetryPause.h"

// The connection to one server of the backend, with the account that the present game has there. It finds the fastest
// server, signs up at the first visit, signs in at later ones and when the token has expired.
class BackendSession : public Engine::Tracked {
 public:
  explicit BackendSession(std::vector<BackendServer> servers);

  bool HasServers() const { return !_servers.empty(); }
  // Reports whether the server answers in time. The first answer ever also chooses the server and begins the sign-in.
  void Ping(double timeout, const Engine::Action<bool>& onComplete);
  const BackendServer& Server() const { return _server; }  // empty until a server is known

  bool IsAuthorized() const { return !_token.empty(); }
  const std::string& Token() const { return _token; }
  Engine::Event<> OnSignedUp;  // there is an account with a new id, which is still empty
  Engine::Event<> OnAuthorized;
  // Replaces a token that the server has refused. `done` receives whether there is a new one.
  void Renew(const std::string& refusedToken, const Engine::Action<bool>& done);

  // Finds out whether the player can sign in with another account, and which devices have changed its balances.
  void Check(const BackendAccount& account, const Engine::Action<bool, std::set<std::string>>& done);
  // Gives the account to a game of this device, from which it replaces the one that the game has on this server.
  void GiveAccount(const std::string& game, const BackendAccount& account);
  // The game on this device to which an account on this server belongs; a new one if there is none.
  std::string GameOf(const BackendAccount& account) const;
  // Continues with another game of this device. With a level above 1, the player can return to the present one. Call
  // SignInAnew as soon as the saves are open.
  void PlayGame(const std::string& game, int presentLevel);
  void SignInAnew();

  // Sends an authorized GraphQL request. A refused token is renewed and the request is repeated once.
  void Post(const BackendQuery& query, const Engine::Action<BackendResponse>& onResponse);

 private:
  std::vector<BackendAccount>& Accounts();  // of the present game on this server; see BackendGame
  void Choose(const BackendServer& server);
  void EnterServer();
  void SignIn();
  void SignInAsFirstKnown(std::vector<BackendAccount> accounts);
  void SignUp();
  void Send(const std::string& path, const Engine::JsonValue& body, const Engine::Action<Engine::HttpAnswer>& onAnswer);
  // The answer is ignored if the account has changed meanwhile.
  void SendSignIn(const std::string& path, const Engine::JsonValue& body,
                  const std::function<void(const Engine::HttpAnswer&)>& onAnswer);
  void ReadSignUp(const Engine::HttpAnswer& answer);
  void ReadSignIn(const Engine::HttpAnswer& answer, const BackendAccount& account);
  void SetAccount(const BackendAccount& account);
  void EndSignIn(const std::string& token);
  Engine::HttpRequest MakeRequest(const std::string& token, const BackendQuery& query) const;
  void PostOnce(const BackendQuery& query, const Engine::Action<BackendResponse>& onResponse, bool isRepetition);

  std::vector<BackendServer> _servers;
  BackendServer _server;
  std::string _token;
  bool _isSigningIn = false;
  int _accountChanges = 0;  // nothing that was meant for one account is continued with another
  double _nextSignIn = 0;
  RetryPause _pause;
  Engine::Event<bool> _waitingForSignIn;
};
