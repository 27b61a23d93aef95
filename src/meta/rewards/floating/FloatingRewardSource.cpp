#include "meta/rewards/floating/FloatingRewardSource.h"

#include <vector>

namespace {

std::vector<const FloatingRewardSource*>& RegisteredSources() {
  static std::vector<const FloatingRewardSource*> sources;
  return sources;
}

}  // namespace

int FloatingRewardSource::DifficultyGains::Of(LevelDifficulty difficulty) const {
  using enum LevelDifficulty;
  switch (difficulty) {
    case N:
    case M: return Normal;
    case H: return Hard;
    case VH: return VeryHard;
    default: return 0;
  }
}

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
