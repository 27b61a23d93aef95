#pragma once
#include <vector>

#include "foundation/economy/DiffInfo.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/enums/GameTypes.h"

enum class DiffType;

// Lets a feature follow the player's records, which lie below all features and cannot call them. Unlike a signal's
// listener, an observer needs no game scene, and it runs before the signal of the same change. A feature derives from
// this class and defines one static instance beside its code.
class PlayerObserver {
 public:
  PlayerObserver() { All().push_back(this); }
  PlayerObserver(const PlayerObserver&) = delete;

  virtual void OnGoldChanged(int /*gold*/) const {}
  virtual void OnStarsChanged(int /*stars*/) const {}
  // Any counted item changed by the signed `change`.
  virtual void OnOwnedChanged(DiffItemId, DiffItemType, int /*change*/, int /*lastValue*/, DiffType,
                              const DiffInfo&) const {}
  virtual void OnBoosterSpent(Game::Enum::BoosterType) const {}
  virtual void OnUnlimitedBoosterGained() const {}
  // The gold spent so far or the last level shown changed.
  virtual void OnEngagementChanged() const {}

  // While an observer answers true, a win advances the league's level index and not the level number.
  virtual bool IsInEndlessLeague() const { return false; }
  virtual void OnLevelWon(bool /*isInEndlessLeague*/) const {}
  virtual void OnLevelNumberChanged(int /*level*/) const {}  // for any reason, also by the backend
  virtual void OnLevelReached() const {}                     // by a win or by the debug tools: time to unlock things
  virtual void OnLevelSetForDebug() const {}
  virtual void OnEndlessLevelIndexReset() const {}

  // The records were replaced by those of another device.
  virtual void OnRestored() const {}

  template <class... Parameters, class... Arguments>
  static void Notify(void (PlayerObserver::*method)(Parameters...) const, const Arguments&... arguments) {
    for (const PlayerObserver* observer : All()) (observer->*method)(arguments...);
  }
  static bool Any(bool (PlayerObserver::*question)() const) {
    for (const PlayerObserver* observer : All())
      if ((observer->*question)()) return true;
    return false;
  }

 protected:
  ~PlayerObserver() = default;

 private:
  static std::vector<const PlayerObserver*>& All() {
    static std::vector<const PlayerObserver*> all;
    return all;
  }
};
