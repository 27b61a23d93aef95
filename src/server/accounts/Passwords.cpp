#include "server/accounts/Passwords.h"

#include "engine/data/Bytes.h"
#include "engine/data/Hash.h"
#include "engine/data/Record.h"

namespace Server {

namespace {

constexpr std::size_t MostPasswords = 5;  // those that were not used for the longest time are dropped

struct Password {
  std::string Salt, Hash;  // in Base64
  BOOST_DESCRIBE_CLASS(Password, (), (Salt, Hash), (), ())
};

struct Account {
  static constexpr auto Table = "accounts";
  std::vector<Password> Passwords;  // the last used first
  BOOST_DESCRIBE_CLASS(Account, (), (Passwords), (), ())
};

std::string HashOf(const std::string& password, const std::string& salt) {
  return Engine::ToBase64(Engine::PasswordHash(password, Engine::FromBase64(salt).value()));
}

}  // namespace

std::string AddPassword(Call& call, const std::string& playerId) {
  const std::string password = Engine::ToBase64(Engine::RandomBytes(24));
  const std::string salt = Engine::ToBase64(Engine::RandomBytes(16));
  auto account = call.Records.Get<Account>(playerId);
  account.Passwords.insert(account.Passwords.begin(), {salt, HashOf(password, salt)});
  if (account.Passwords.size() > MostPasswords) account.Passwords.pop_back();
  call.Records.Put(playerId, account);
  return password;
}

bool IsPasswordOf(Call& call, const std::string& playerId, const std::string& password) {
  auto account = call.Records.Get<Account>(playerId);
  std::vector<Password>& known = account.Passwords;
  const auto found = std::find_if(known.begin(), known.end(),
                                  [&](const Password& each) { return HashOf(password, each.Salt) == each.Hash; });
  if (found == known.end()) return false;
  if (found != known.begin()) {
    std::rotate(known.begin(), found, found + 1);
    call.Records.Put(playerId, account);
  }
  return true;
}

}  // namespace Server
