/*
 * Stores and checks the passwords of a player, of which an account holds several, the last used
 * first. AddPassword makes a random one, stores its salt, slow hash and short check, and returns
 * the plain text, which is not stored. IsPasswordOf uses the check to narrow the candidates before
 * it computes slow hashes, then moves the match to the front.
 */
#include "server/accounts/Passwords.h"

#include <algorithm>

#include "engine/data/Bytes.h"
#include "engine/data/Hash.h"
#include "engine/data/Record.h"
#include "server/core/Account.h"

namespace Server {

namespace {

constexpr std::size_t MostPasswords = 5;  // those that were not used for the longest time are dropped

std::string HashOf(const std::string& password, const std::string& salt) {
  return Engine::ToBase64(Engine::PasswordHash(password, Engine::FromBase64(salt).value()));
}

// Four hex digits are 16 bits, so a wrong password matches a given check about once in 65,536
// times and rarely costs a slow hash.
std::string CheckOf(const std::string& password, const std::string& salt) {
  return Engine::ToHex(Engine::Sha256(salt + password)).substr(0, 4);
}

}  // namespace

std::string AddPassword(Call& call, const std::string& playerId) {
  using NewPassword = std::pair<std::string, Password>;
  const auto [password, stored] = call.Beside(call.PlayerId, [] {
    const std::string password = Engine::ToBase64(Engine::RandomBytes(24));
    const std::string salt = Engine::ToBase64(Engine::RandomBytes(16));
    return NewPassword(password, {salt, HashOf(password, salt), CheckOf(password, salt)});
  });
  auto account = call.Records.Get<Account>(playerId);
  account.Passwords.insert(account.Passwords.begin(), stored);
  // The list is ordered by last use, so a sixth password pushes out the one at the back.
  if (account.Passwords.size() > MostPasswords) account.Passwords.pop_back();
  call.Records.Put(playerId, account);
  return password;
}

bool IsPasswordOf(Call& call, const std::string& playerId, const std::string& password) {
  auto account = call.Records.Get<Account>(playerId);
  std::vector<Password>& known = account.Passwords;
  std::vector<Password> possible;
  std::ranges::copy_if(known, std::back_inserter(possible),
                       [&](const Password& each) { return each.Check == CheckOf(password, each.Salt); });
  if (possible.empty()) return false;
  // The work captures copies and returns the salt, which tells below which stored password
  // matched.
  const std::string salt = call.Beside(playerId, [possible, password] {
    const auto right =
        std::ranges::find_if(possible, [&](const Password& each) { return HashOf(password, each.Salt) == each.Hash; });
    return right == possible.end() ? std::string() : right->Salt;
  });
  const auto found = std::ranges::find(known, salt, &Password::Salt);
  if (found == known.end()) return false;
  // Moves the match to the front and keeps the order of the others: a, b, c, d with c found
  // becomes c, a, b, d. If it is already first, nothing needs to be written.
  if (found != known.begin()) {
    std::rotate(known.begin(), found, found + 1);
    call.Records.Put(playerId, account);
  }
  return true;
}

}  // namespace Server
