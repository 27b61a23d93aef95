// Sign-up and sign-in.
#include "engine/data/Bytes.h"
#include "engine/data/Hash.h"
#include "engine/data/Record.h"
#include "server/core/Operation.h"
#include "server/core/Token.h"
#include "server/players/Player.h"

namespace Server {

namespace {

struct Account {
  static constexpr auto Table = "accounts";
  std::string Salt, PasswordHash;  // in Base64
  BOOST_DESCRIBE_CLASS(Account, (), (Salt, PasswordHash), (), ())
};

Engine::JsonValue::Members TokenMembers(Call& call, const std::string& playerId) {
  return {{"token", MakeToken(call.Records, playerId, call.Now)}, {"expires_in", TokenLifetime.count()}};
}

const Endpoint SignUp("POST", "/sign-up", [](Call& call, const Engine::HttpRequest&) {
  const std::string id = call.NewId(), password = Engine::ToBase64(Engine::RandomBytes(24));
  const std::string salt = Engine::RandomBytes(16);
  call.Records.Put(id, Account{Engine::ToBase64(salt), Engine::ToBase64(Engine::PasswordHash(password, salt))});
  call.Records.Put(id, Player{.Country = call.Argument<std::string>("country", "")});
  Engine::JsonValue::Members answer{{"user_id", id}, {"password", password}};
  for (Engine::JsonMember& member : TokenMembers(call, id)) answer.push_back(std::move(member));
  return JsonAnswer(201, answer);
});

const Endpoint SignIn("POST", "/sign-in", [](Call& call, const Engine::HttpRequest&) {
  const auto id = call.Argument<std::string>("user_id"), password = call.Argument<std::string>("password");
  const std::optional<Account> account = call.Records.Find<Account>(id);
  const bool isRight = account && Engine::ToBase64(Engine::PasswordHash(
                                      password, Engine::FromBase64(account->Salt).value())) == account->PasswordHash;
  return isRight ? JsonAnswer(200, TokenMembers(call, id)) : Engine::HttpAnswer{.Status = 401};
});

}  // namespace

}  // namespace Server
