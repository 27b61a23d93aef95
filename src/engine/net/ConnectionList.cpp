#include "engine/net/ConnectionList.h"

#include <algorithm>

namespace Engine {

std::unique_ptr<ConnectionList::Entry> ConnectionList::Add(const std::string& address, std::function<void()> close) {
  if (_count >= _most) CloseOne();
  auto entry = std::make_unique<Entry>();
  entry->Close = std::move(close);
  entry->_all = weak_from_this();
  entry->_address = address;
  std::list<Entry*>& others = _byAddress[address];
  entry->_place = others.insert(others.end(), entry.get());
  ++_count;
  return entry;
}

ConnectionList::Entry::~Entry() {
  const auto all = _all.lock();
  if (!all) return;
  const auto others = all->_byAddress.find(_address);
  others->second.erase(_place);
  if (others->second.empty()) all->_byAddress.erase(others);
  --all->_count;
}

void ConnectionList::Entry::Use() {
  const auto all = _all.lock();
  if (!all) return;
  std::list<Entry*>& others = all->_byAddress[_address];
  others.splice(others.end(), others, _place);
}

void ConnectionList::CloseOne() {
  const auto largest = std::ranges::max_element(_byAddress, {}, [](const auto& entry) { return entry.second.size(); });
  // Closing may end the entry at once or later, so it is moved away from the front.
  Entry& quietest = *largest->second.front();
  quietest.Use();
  const std::function<void()> close = quietest.Close;
  close();
}

}  // namespace Engine
