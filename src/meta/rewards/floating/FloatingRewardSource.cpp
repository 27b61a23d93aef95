#include "meta/rewards/floating/FloatingRewardSource.h"

#include <vector>

namespace {

std::vector<const FloatingRewardSource*>& RegisteredSources() {
  static std::vector<const FloatingRewardSource*> sources;
  return sources;
}

}  // namespace

FloatingRewardSource::FloatingRewardSource(MenuRewardsType type, const Callbacks& callbacks)
    : _type(type), _callbacks(callbacks) {
  RegisteredSources().insert(RegisteredSources().begin(), this);
}

FloatingRewardSource::~FloatingRewardSource() { std::erase(RegisteredSources(), this); }

FloatingRewardSource::Callbacks FloatingRewardSource::Of(MenuRewardsType type) {
  for (const FloatingRewardSource* source : RegisteredSources())
    if (source->_type == type) return source->_callbacks;
  return {};
}
