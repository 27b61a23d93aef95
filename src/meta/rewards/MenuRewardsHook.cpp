/*
 * Holds the callback sets of the living hooks: the constructor adds one, the destructor removes
 * it.
 */
#include "meta/rewards/MenuRewardsHook.h"

#include <algorithm>

namespace {

// Being local to the function, the list exists from the first call on, so global hooks of other
// source files can register in any order.
std::vector<const MenuRewardsHook::Callbacks*>& RegisteredHooks() {
  static std::vector<const MenuRewardsHook::Callbacks*> hooks;
  return hooks;
}

}  // namespace

MenuRewardsHook::MenuRewardsHook(const Callbacks& callbacks) : _callbacks(callbacks) {
  RegisteredHooks().push_back(&_callbacks);
}

MenuRewardsHook::~MenuRewardsHook() { std::erase(RegisteredHooks(), &_callbacks); }

const std::vector<const MenuRewardsHook::Callbacks*>& MenuRewardsHook::All() { return RegisteredHooks(); }

bool MenuRewardsHook::Any(bool (*Callbacks::*question)()) {
  // A callback left null counts as no.
  return std::any_of(All().begin(), All().end(),
                     [question](const Callbacks* hook) { return hook->*question && (hook->*question)(); });
}
