#pragma once
#include <optional>

#include "foundation/economy/DiffInfo.h"
#include "foundation/managers/Singleton.h"

namespace Game::PlayerHealth {

// Regenerates one life per cooldown, also for the time when the game was closed, and handles the lives requests.
class PlayerHealthManager : public Singleton<PlayerHealthManager> {
 public:
  static int RemainingTime() { return _healthGainRemainingTime; }  // seconds to the next life; 0 at the maximum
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
  bool UpdateHealth();  // Returns whether lives were below the maximum.
  bool MustWaitForOtherDevices();
  void UpdateAndNotify();

  static inline int _healthGainRemainingTime = 0;
  float _updateIntervalTimer = 0;
  int _updatesWaited = 0;  // for the changes of other devices

  BOOST_DESCRIBE_CLASS(PlayerHealthManager, (Component), (), (), ())
};

// A snapshot of the lives, which the lives counter queues until a reward arrives.
struct PlayerHealthDataContainer {
  int health = 0;
  int remainingTime = 0;
  int UnlimitedRemainingTime = 0;
};

}  // namespace Game::PlayerHealth

using Game::PlayerHealth::PlayerHealthManager;
