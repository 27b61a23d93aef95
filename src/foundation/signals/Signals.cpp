/*
 * Creates signal instances on demand, keeps them in one hub and finds them by class index or by
 * name. Find calls Bind when a slot is empty, while the name lookup walks the creation order and
 * compares Hash(). Names are built from the runtime type on first use and then cached.
 */
#include "foundation/signals/Signals.h"

#include <cxxabi.h>

#include <cstdlib>
#include <typeinfo>

namespace {
std::string FullName(const std::type_info& type, bool insideClass) {
  char* readable = abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr);
  std::string name = readable ? readable : type.name();
  std::free(readable);
  const std::size_t last = name.rfind("::");
  for (std::size_t at; (at = name.find("::")) != std::string::npos;) name.replace(at, 2, ".");
  // Only the last separator changes: "Game::Outer::Name" becomes "Game.Outer+Name".
  if (insideClass && last != std::string::npos) name[name.rfind('.')] = '+';
  return name;
}
}  // namespace

const std::string& ABaseSignal::Hash() {
  if (_hash.empty()) _hash = FullName(typeid(*this), _inside == Inside::AClass);
  return _hash;
}

SignalHub& Signals::Hub() {
  static SignalHub& hub = *new SignalHub;  // never freed, so destructors can use it at exit
  return hub;
}

const std::shared_ptr<ABaseSignal>& SignalHub::Bind(std::size_t index, ABaseSignal* made) {
  std::shared_ptr<ABaseSignal> signal(made);
  // _count exceeds every index handed out so far, so this makes room for all signal types seen.
  if (index >= _signals.size()) _signals.resize(_count);
  _order.push_back(index);
  return _signals[index] = std::move(signal);
}

ASignal<>* SignalHub::GetSignalByHash(std::string_view hash) const {
  for (const std::size_t index : _order)
    if (_signals[index]->Hash() == hash) return dynamic_cast<ASignal<>*>(_signals[index].get());
  return nullptr;
}

void SignalHub::AddListenerToHash(std::string_view hash, const Action<>& handler) {
  if (ASignal<>* signal = GetSignalByHash(hash)) signal->AddListener(handler);
}

void SignalHub::RemoveListenerFromHash(std::string_view hash, const Action<>& handler) {
  if (ASignal<>* signal = GetSignalByHash(hash)) signal->RemoveListener(handler);
}

void SignalHub::ClearSignals() {
  // Class indices survive, so the next Find creates a fresh instance in the same slot.
  _signals.clear();
  _order.clear();
}
