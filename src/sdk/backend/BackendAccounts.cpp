#include "sdk/backend/BackendAccounts.h"

#include "sdk/backend/EconomySync.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/UserUtils.h"

namespace {

const SaveDefinitionClass<BackendAccounts> accountsSaved;

int LevelOf(const EconomyLedger& ledger) {
  std::int64_t level = 0;
  for (const auto& [device, totals] : ledger.counted.totals)
    if (const auto found = totals.find("levelv2"); found != totals.end()) level = std::max(level, found->second);
  for (const EconomyEvent& event : ledger.unsent)
    if (event.key == "levelv2") level = std::max<std::int64_t>(level, event.value);
  return static_cast<int>(level);
}

}  // namespace

BackendAccount* BackendAccounts::Present() {
  const auto game = Games.find(SaveManager::Player());
  if (game == Games.end()) return nullptr;
  const auto accounts = game->second.accounts.find(SaveManager::Server());
  return accounts == game->second.accounts.end() || accounts->second.empty() ? nullptr : &accounts->second.front();
}

void BackendAccounts::SkipMissingGame(const std::string& server) {
  const EconomyLedger& ledger = EconomySave::Present();
  const auto present = Games.find(SaveManager::Player());
  if (ledger.isOpen || ledger.reported || present == Games.end()) return;
  const auto& accounts = present->second.accounts;
  const auto isKnown = [](const auto& each) { return !each.second.empty(); };
  if (std::ranges::none_of(accounts, isKnown)) return;  // a new game
  if (const auto here = accounts.find(server); here != accounts.end() && isKnown(*here)) return;
  const auto levelOf = [&](const auto& game) { return game.first == present->first ? -1 : game.second.level; };
  const auto last = std::ranges::max_element(Games, {}, levelOf);
  if (last != present) SaveManager::SwitchPlayer(std::string(last->first));
}

// Older builds had an account, a copy of the saves and a ledger for each server. One copy and its ledger go on as the
// game's.
void BackendAccounts::ImportOlder() {
  if (ByServer.empty()) return;
  const std::string last = UserUtils::ConstantUserId();  // the account that was used last
  int lastLevel = 0;
  for (const auto& [server, account] : ByServer)
    if (account.userId == last) lastLevel = LevelOf(EconomySave::Ledgers[server + ' ' + last]);
  // The player may have taken up another game on one server. If it was played last, his own one waits, and the accounts
  // on the other servers belong to it. Otherwise the other game must not be mixed with his own.
  std::string own;
  std::vector<std::string> copies;  // of the game that was played last
  for (auto& [server, account] : ByServer) {
    const auto left = std::ranges::max_element(Replaced[server], {}, &OlderAccount::level);
    const bool hasLeft = left != Replaced[server].end() && left->level > 0;
    if (hasLeft && account.userId == last) {
      own = left->userId;
    } else if (hasLeft && LevelOf(EconomySave::Ledgers[server + ' ' + account.userId]) != lastLevel) {
      std::swap(account, *left);
      left->level = 0;
    } else {
      copies.push_back(account.userId);
    }
  }
  if (own.empty()) SaveManager::ContinueCopy(copies);
  const std::string player = SaveManager::Player();

  std::map<std::string, EconomyLedger>& ledgers = EconomySave::Ledgers;
  const auto moveLedger = [](const std::string& server, const std::string& userId) {
    if (auto moved = ledgers.extract(server + ' ' + userId)) ledgers[userId] = std::move(moved.mapped());
  };
  for (const auto& [server, account] : ByServer) {
    const bool isLast = account.userId == last;
    const std::string& game = isLast || own.empty() ? player : own;
    Games[game].accounts[server].emplace_back(account).isLinked &= isLast;  // each server has a device code of its own
    if (account.userId == player) moveLedger(server, player);
    if (isLast)
      SaveManager::EnterServer(server);
    else
      SaveManager::ImportServer(game, server, account.userId);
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
  std::vector<std::string> others;
  std::erase_if(ledgers, [&others](const auto& each) {
    const bool isOther = each.first.find(' ') != std::string::npos;
    if (isOther && !each.second.device.empty()) others.push_back(each.second.device);
    return isOther;
  });
  for (auto& [id, ledger] : ledgers) ledger.copies = others;
  ByServer.clear();
  Replaced.clear();
  SaveManager::SaveAll();
}
