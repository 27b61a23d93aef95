/*
 * Collects balance readers from constants across the program and, on request, writes their current
 * amounts into the backend's format.
 */
#include "player/OwnedBalance.h"

#include <vector>

namespace {

struct Balance {
  std::string Key;
  std::function<std::int64_t()> Read;
};

std::vector<Balance>& AllBalances() {
  // Created on first use, so constants in other source files can register during static
  // initialization in any order.
  static std::vector<Balance> all;
  return all;
}

}  // namespace

OwnedBalance::OwnedBalance(std::string key, std::function<std::int64_t()> read) {
  AllBalances().push_back({std::move(key), std::move(read)});
}

OwnedBalance::OwnedBalance(std::string key, std::function<Engine::DateTime()> read)
    : OwnedBalance(std::move(key), [read = std::move(read)]() -> std::int64_t {
        return std::chrono::floor<std::chrono::seconds>(read()).time_since_epoch().count();
      }) {}

void OwnedBalance::AddAll(BackendServiceManager::UserData& balances) {
  // An amount of 0 is included, while -1 is left out.
  for (const Balance& balance : AllBalances())
    if (const std::int64_t amount = balance.Read(); amount >= 0) balances[balance.Key] = std::to_string(amount);
}
