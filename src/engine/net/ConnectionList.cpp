/*
 * Keeps account of open connections and closes some when their number or their bytes exceed a
 * limit. Each Entry sits in the list of its client, ordered from quietest to latest used, and
 * removes itself when destroyed. Add enforces the number, Hold the bytes. All changes of bytes go
 * through Count, which keeps the entry, its client and the total in step.
 */
#include "engine/net/ConnectionList.h"

#include <algorithm>

namespace Engine {

namespace {
constexpr std::size_t SmallTransfer = 16 << 10;
}

std::unique_ptr<ConnectionList::Entry> ConnectionList::Add(const std::string& address, std::function<void()> close) {
  if (_count >= _most) CloseOne();
  auto entry = std::make_unique<Entry>();
  entry->Close = std::move(close);
  // This needs the list to be owned by a shared_ptr. An entry may outlive the list; its methods
  // then do nothing.
  entry->_all = weak_from_this();
  // Pointers to elements of an unordered_map survive rehashing, so this one holds until the client
  // is erased.
  entry->_client = &_clients.try_emplace(address, Client{address}).first->second;
  std::list<Entry*>& others = entry->_client->Entries;
  entry->_place = others.insert(others.end(), entry.get());
  ++_count;
  return entry;
}

ConnectionList::Entry::~Entry() {
  const auto all = _all.lock();
  if (!all) return;
  all->Count(*this, 0);
  _client->Entries.erase(_place);
  // The key is copied because the original string is destroyed together with the erased client.
  if (_client->Entries.empty()) all->_clients.erase(std::string(_client->Address));
  --all->_count;
}

void ConnectionList::Entry::Use() {
  if (_all.expired()) return;
  std::list<Entry*>& others = _client->Entries;
  others.splice(others.end(), others, _place);
}

void ConnectionList::Entry::Belong(const std::string& address) {
  const auto all = _all.lock();
  if (!all || _client->Address == address) return;
  // Count sets `_bytes` to 0, so the value is saved to be charged to the new client.
  const std::size_t bytes = _bytes;
  all->Count(*this, 0);
  Client& before = *std::exchange(_client, &all->_clients.try_emplace(address, Client{address}).first->second);
  // Splicing moves the node itself, so `_place` stays valid in the other list.
  _client->Entries.splice(_client->Entries.end(), before.Entries, _place);
  all->Count(*this, bytes);
  if (before.Entries.empty()) all->_clients.erase(std::string(before.Address));
}

void ConnectionList::Entry::Hold(std::size_t bytes) {
  const auto all = _all.lock();
  if (!all) return;
  // Exactly 16384 bytes still count as 0.
  all->Count(*this, bytes > SmallTransfer ? bytes : 0);
  // Closing may destroy this very entry, so the loop uses nothing but `all`, which also keeps the
  // list alive.
  while (all->_bytes > all->_mostBytes && all->CloseOneWithBytes()) {
  }
}

void ConnectionList::Count(Entry& entry, std::size_t bytes) {
  std::size_t& ofClient = entry._client->Bytes;
  ofClient = ofClient - entry._bytes + bytes;
  _bytes = _bytes - entry._bytes + bytes;
  entry._bytes = bytes;
}

void ConnectionList::CloseOne() {
  const auto largest =
      std::ranges::max_element(_clients, {}, [](const auto& client) { return client.second.Entries.size(); });
  const std::list<Entry*>& entries = largest->second.Entries;
  const auto found = std::ranges::find(entries, false, &Entry::IsAwaited);
  // Closing may end the entry at once or later, so it is moved away from the front.
  Entry& quietest = found == entries.end() ? *entries.front() : **found;
  quietest.Use();
  // A copy, because the call may destroy the entry that holds the function.
  const std::function<void()> close = quietest.Close;
  close();
}

// Returns false if there is none.
bool ConnectionList::CloseOneWithBytes() {
  const auto largest = std::ranges::max_element(_clients, {}, [](const auto& client) { return client.second.Bytes; });
  const std::list<Entry*>& entries = largest->second.Entries;
  const auto slowest =
      std::ranges::find_if(entries, [](const Entry* entry) { return entry->_bytes > 0 && !entry->IsAwaited; });
  // If the client with most bytes has only awaited entries among those that hold any, closing
  // stops although the limit is still exceeded.
  if (slowest == entries.end()) return false;
  const std::function<void()> close = (*slowest)->Close;
  // It also lets the loop in Hold advance when the connection ends later, since an entry with 0
  // bytes is not chosen again.
  Count(**slowest, 0);  // the connection frees them before anything else arrives
  close();
  return true;
}

}  // namespace Engine
