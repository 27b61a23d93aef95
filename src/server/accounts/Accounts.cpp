// Sign-up and sign-in.
#include "server/accounts/Passwords.h"
#include "server/core/Operation.h"
#include "server/core/Token.h"
#include "server/players/Player.h"

namespace Server {

namespace {

using Members = Engine::JsonValue::Members;

const Endpoint SignUp("POST", "/sign-up", [](Call& call, const Engine::HttpRequest&) {
  const std::string id = call.NewId();
  call.Records.Put(id, Player{.Country = call.Argument<std::string>("country", "")});
  return JsonAnswer(201, Members{{"user_id", id},
                                 {"password", AddPassword(call, id)},
                                 {"token", MakeToken(call.Records, id, call.Now)},
                                 {"expires_in", TokenLifetime.count()}});
});

const Endpoint SignIn("POST", "/sign-in", [](Call& call, const Engine::HttpRequest&) {
  const auto id = call.Argument<std::string>("user_id");
  if (!IsPasswordOf(call, id, call.Argument<std::string>("password"))) return Engine::HttpAnswer{.Status = 401};
  return JsonAnswer(200,
                    Members{{"token", MakeToken(call.Records, id, call.Now)}, {"expires_in", TokenLifetime.count()}});
});

}  // namespace

}  // namespace Server
