#include "sdk/backend/BackendAccounts.h"

#include "sdk/backend/EconomySync.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/UserUtils.h"

namespace {

const SaveDefinitionClass<BackendAccounts> accountsSaved;

}  // namespace

BackendAccount* BackendAccounts::Present() {
  const auto game = Games.find(SaveManager::Player());
  if (game == Games.end()) return nullptr;
  const auto accounts = game->second.accounts.find(SaveManager::Server());
  return accounts == game->second.accounts.end() || accounts->second.empty() ? nullptr : &accounts->second.front();
}

// Older builds had an account, a copy of the saves and a ledger for each server. One copy and its ledger go on as the
// game's.
void BackendAccounts::ImportOlder() {
  if (ByServer.empty()) return;
  std::vector<std::string> copies;
  for (const auto& [server, account] : ByServer) copies.push_back(account.userId);
  SaveManager::ContinueCopy(copies);
  const std::string player = SaveManager::Player();

  std::map<std::string, EconomyLedger>& ledgers = EconomySave::Ledgers;
  const auto moveLedger = [](const std::string& server, const std::string& userId) {
    if (auto moved = ledgers.extract(server + ' ' + userId)) ledgers[userId] = std::move(moved.mapped());
  };
  for (const auto& [server, account] : ByServer) {
    BackendAccount& present = Games[player].accounts[server].emplace_back(account);
    if (account.userId == player) moveLedger(server, player);
    if (account.userId == UserUtils::ConstantUserId()) {
      SaveManager::EnterServer(server);
    } else {
      SaveManager::ImportServer(player, server, account.userId);
      present.isLinked = false;  // each server has a device code of its own from now on
    }
  }
  for (const auto& [server, accounts] : Replaced)
    for (const OlderAccount& account : accounts) {
      const bool isLost = !account.successor.empty();
      BackendGame& game = Games[isLost ? player : account.userId];
      game.accounts[server].push_back(account);
      if (isLost) continue;
      game.level = account.level;
      moveLedger(server, account.userId);
      SaveManager::ImportServer(account.userId, server, account.userId);
    }
  EconomyLedger& ledger = ledgers[player];
  std::erase_if(ledgers, [&ledger](const auto& each) {
    if (each.first.find(' ') == std::string::npos) return false;
    ledger.copies.push_back(each.second.device);
    return true;
  });
  ByServer.clear();
  Replaced.clear();
  SaveManager::SaveAll();
}
