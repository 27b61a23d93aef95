// Sign-up and sign-in.
#include <algorithm>
#include <map>

#include "server/accounts/Passwords.h"
#include "server/core/Account.h"
#include "server/core/Operation.h"
#include "server/core/Token.h"
#include "server/players/Player.h"

namespace Server {

namespace {

using Members = Engine::JsonValue::Members;

constexpr double SecondsAfterAWrongPassword = 1;  // so that guessing takes long, but only for the guesser

// An address can sign up a school at once, and then one player in ten minutes. Otherwise one person could fill the
// disk, because each player may store something.
constexpr int MostSignUps = 100;
constexpr std::chrono::seconds SignUpPause = std::chrono::minutes(10);
struct SignUpLimits {
  std::map<std::string, Engine::DateTime> UsedUntil;  // by address
};

// Returns an empty text for what is no ISO code.
std::string CountryOf(Call& call) {
  const auto country = call.Argument<std::string>("country", "");
  const bool isCode = country.size() == 2 && std::ranges::all_of(country, [](char c) { return c >= 'A' && c <= 'Z'; });
  return isCode ? country : "";
}

// With the secret of an earlier sign-up the player keeps his id, whether this server knows him or not.
const Endpoint SignUp("POST", "/sign-up", [](Call& call, const Engine::HttpRequest& request) {
  std::string secret = call.Argument<std::string>("secret", "");
  const auto isKnown = [&] { return call.Records.Find<Account>(IdOf(secret)).has_value(); };
  if (secret.empty()) {
    do secret = call.NewSecret();
    while (isKnown());  // a scripted run may repeat that of a player who has come back
  }
  const std::string id = IdOf(secret);
  const auto answer = [&](const std::string& password) {
    return JsonAnswer(201, Members{{"user_id", id},
                                   {"password", password},
                                   {"secret", secret},
                                   {"token", MakeToken(call.Records, id, call.Now)},
                                   {"expires_in", TokenLifetime.count()}});
  };
  if (isKnown()) return answer(AddPassword(call, id));

  auto& limits = call.Records.Memory<SignUpLimits>().UsedUntil;
  const Engine::DateTime latest = call.Now + (MostSignUps + 1) * SignUpPause;  // unless the clock was ahead
  std::erase_if(limits, [&](const auto& limit) { return limit.second <= call.Now || limit.second > latest; });
  Engine::DateTime& usedUntil = limits.try_emplace(request.ClientAddress, call.Now).first->second;
  if (usedUntil >= call.Now + MostSignUps * SignUpPause) return Engine::HttpAnswer{.Status = 429};
  const std::string password = AddPassword(call, id);
  usedUntil += SignUpPause;
  call.Records.Put(id, Player{.Country = CountryOf(call)});
  return answer(password);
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
