// Sign-up and sign-in.
#include <algorithm>

#include "server/accounts/Passwords.h"
#include "server/core/Operation.h"
#include "server/core/Token.h"
#include "server/players/Player.h"

namespace Server {

namespace {

using Members = Engine::JsonValue::Members;

constexpr double SecondsAfterAWrongPassword = 1;  // so that guessing takes long, but only for the guesser

// Returns an empty text for what is no ISO code.
std::string CountryOf(Call& call) {
  const auto country = call.Argument<std::string>("country", "");
  const bool isCode = country.size() == 2 && std::ranges::all_of(country, [](char c) { return c >= 'A' && c <= 'Z'; });
  return isCode ? country : "";
}

const Endpoint SignUp("POST", "/sign-up", [](Call& call, const Engine::HttpRequest&) {
  const std::string id = call.NewId();
  const std::string password = AddPassword(call, id);
  call.Records.Put(id, Player{.Country = CountryOf(call)});
  return JsonAnswer(201, Members{{"user_id", id},
                                 {"password", password},
                                 {"token", MakeToken(call.Records, id, call.Now)},
                                 {"expires_in", TokenLifetime.count()}});
});

const Endpoint SignIn("POST", "/sign-in", [](Call& call, const Engine::HttpRequest&) {
  const auto id = call.Argument<std::string>("user_id");
  if (!IsPasswordOf(call, id, call.Argument<std::string>("password"))) {
    call.Delay = SecondsAfterAWrongPassword;
    return Engine::HttpAnswer{.Status = 401};
  }
  return JsonAnswer(200,
                    Members{{"token", MakeToken(call.Records, id, call.Now)}, {"expires_in", TokenLifetime.count()}});
});

}  // namespace

}  // namespace Server
