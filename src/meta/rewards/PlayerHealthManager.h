#pragma once
#include <optional>

#include "foundation/economy/DiffInfo.h"
#include "foundation/managers/Singleton.h"

namespace Game::PlayerHealth {

// Gives a life back every half hour, also for the time in which the game was closed, and changes lives on request.
class PlayerHealthManager : public Singleton<PlayerHealthManager> {
 public:
  static int RemainingTime() { return _healthGainRemainingTime; }  // seconds to the next life; 0: all are there
  static int UnlimitedRemainingTime();                             // seconds
  static int GetRemainingSecondsToGainAllHealth();
  static void ResetStaticVariables() { _healthGainRemainingTime = 0; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  static constexpr float TimeUpdateInterval = 1;

  void OnApplicationPreFocus(bool hasFocus);
  void OnRequestIncrease(int amount, const std::optional<DiffInfo>& diffInfo, bool shouldSendSync);
  void OnRequestDecrease(int amount, const std::optional<DiffInfo>& diffInfo, bool shouldSendSync);
  void OnRequestUnlimited(int minutes, const std::optional<DiffInfo>& diffInfo, bool shouldSendSync);
  void SetLastGained(DateTime time);
  bool UpdateHealth();  // whether lives were missing
  void UpdateAndTell();

  static inline int _healthGainRemainingTime = 0;
  float _updateIntervalTimer = 0;

  BOOST_DESCRIBE_CLASS(PlayerHealthManager, (Component), (), (), ())
};

// What the counter of the lives remembers of an earlier moment.
struct PlayerHealthDataContainer {
  int health = 0;
  int remainingTime = 0;
  int UnlimitedRemainingTime = 0;
};

}  // namespace Game::PlayerHealth

using Game::PlayerHealth::PlayerHealthManager;
