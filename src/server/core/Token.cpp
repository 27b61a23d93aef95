/*
 * Makes and checks tokens that carry their own content. MakeToken writes the player's id and the
 * time of expiry as JSON, seals it with the server's key and encodes it as Base64. PlayerOfToken
 * undoes these steps in reverse order and returns nullopt when one of them fails.
 */
#include "server/core/Token.h"

#include "engine/base/Format.h"
#include "engine/data/Bytes.h"
#include "engine/data/Cipher.h"
#include "engine/data/Record.h"
#include "server/core/Account.h"
#include "server/core/Identity.h"

namespace Server {

namespace {

constexpr const char* Context = "token";

struct TokenContent {
  std::string PlayerId;
  Engine::DateTime Expires;
  BOOST_DESCRIBE_CLASS(TokenContent, (), (PlayerId, Expires), (), ())
};

std::string KeyOf(Store& records) { return Engine::FromBase64(IdentityOf(records).TokenKey).value(); }

}  // namespace

std::string MakeToken(Store& records, const std::string& playerId, Engine::DateTime now) {
  const std::string content = Engine::WriteJson(TokenContent{playerId, now + TokenLifetime});
  return Engine::ToBase64(Engine::Seal(KeyOf(records), content, Context));
}

std::optional<std::string> PlayerOfToken(Store& records, std::string_view token, Engine::DateTime now) {
  const std::optional<std::string> sealed = Engine::FromBase64(token);
  const std::optional<std::string> text = sealed ? Engine::Unseal(KeyOf(records), *sealed, Context) : std::nullopt;
  TokenContent content;
  std::string error;
  // The content counts only after unsealing and parsing have worked. The last moment is excluded:
  // a token made at 12:00:00 is refused from 13:00:00 on.
  if (!text || !Engine::ReadJson(*text, content, error) || content.Expires <= now) return std::nullopt;
  // One who has joined after the backup that this server was restored from has to prove who he is.
  if (!records.Find<Account>(content.PlayerId)) return std::nullopt;
  return content.PlayerId;
}

}  // namespace Server
