/*
 * Finds the account in use for the game and server that SaveManager names, and picks the game to
 * go on with when the present one has no account on a server. Lookups go through find, so asking
 * about an unknown game or server adds no entry to Games. SkipMissingGame only reads the accounts
 * and leaves the change to SaveManager::SwitchPlayer.
 */
#include "sdk/backend/BackendAccounts.h"

#include "sdk/backend/EconomySync.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

namespace {

const SaveDefinitionClass<BackendAccounts> accountsSaved;

}  // namespace

BackendAccount* BackendAccounts::Present() {
  const auto game = Games.find(SaveManager::Player());
  if (game == Games.end()) return nullptr;
  const auto accounts = game->second.accounts.find(SaveManager::Server());
  return accounts == game->second.accounts.end() || accounts->second.empty() ? nullptr : &accounts->second.front();
}

bool BackendAccounts::IsOfPresentGame(const std::string& userId) {
  const auto game = Games.find(SaveManager::Player());
  return game != Games.end() && std::ranges::any_of(game->second.accounts, [&userId](const auto& server) {
           return !server.second.empty() && server.second.front().userId == userId;
         });
}

void BackendAccounts::SkipMissingGame(const std::string& server) {
  const EconomyLedger& ledger = EconomySave::Present();
  const auto present = Games.find(SaveManager::Player());
  if (ledger.isOpen || ledger.reported || present == Games.end()) return;
  const auto& accounts = present->second.accounts;
  const auto isKnown = [](const auto& each) { return !each.second.empty(); };
  if (std::ranges::none_of(accounts, isKnown)) return;  // a new game
  if (const auto here = accounts.find(server); here != accounts.end() && isKnown(*here)) return;
  // The present game counts as -1, so another one wins even at level 0; of others at 0 and 12, the
  // 12 is taken. Alone, it is its own maximum and nothing is switched.
  const auto levelOf = [&](const auto& game) { return game.first == present->first ? -1 : game.second.level; };
  const auto last = std::ranges::max_element(Games, {}, levelOf);
  if (last != present) SaveManager::SwitchPlayer(std::string(last->first));
}
