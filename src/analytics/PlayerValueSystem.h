#pragma once
#include <memory>
#include <vector>

#include "analytics/PlayerValueData.h"
#include "engine/base/Describe.h"
#include "foundation/managers/CoroutineTimer.h"

// What was counted and reported of the player's first weeks.
struct PlayerValueSystemSaveData {
  static inline DateTime FirstOpenDate;                // in UTC; the default means that the game was never opened
  static inline float D0PlayTime = 0;                  // seconds played on the first day
  static inline bool EarlyPlayerD0PT10S2Sent = false;  // of older builds
  static inline bool EarlyPlayerD0PT30Sent = false, RetainedPlayerD1Sent = false, RetainedPlayerD3Sent = false,
                     RetainedPlayerD7Sent = false, RetainedPlayerD30Sent = false;
  static inline bool ShouldCheckSKANPlayerValue = true;  // until the first 24 hours are over
  static inline int SentPlayerScoreEventCount = 0;
  BOOST_DESCRIBE_CLASS(PlayerValueSystemSaveData, (),
                       (FirstOpenDate, D0PlayTime, EarlyPlayerD0PT10S2Sent, EarlyPlayerD0PT30Sent, RetainedPlayerD1Sent,
                        RetainedPlayerD3Sent, RetainedPlayerD7Sent, RetainedPlayerD30Sent, ShouldCheckSKANPlayerValue,
                        SentPlayerScoreEventCount),
                       (), ())
};

// The event that the attribution service receives for each full threshold of the player's score.
struct PlayerValueSKANConfig {
  std::string skanEventName;
  float skanEventScoreThreshold = 0;
  BOOST_DESCRIBE_CLASS(PlayerValueSKANConfig, (), (skanEventName, skanEventScoreThreshold), (), ())
};

// Reports early signs that a new player will stay, each once: half an hour of play on the first day, and a return after
// 1, 3, 7 and 30 days.
class PlayerValueSystem : public Component {
 public:
  using SkanPlayerValueCalculation = float (*)();
  static void SetSkanPlayerValueCalculation(SkanPlayerValueCalculation score) { _skanPlayerValueCalculation = score; }
  // Reports how far the score has risen, in the first 24 hours.
  static void CheckAndSendSkanPlayerValueEvent();

  void OnCreated() override;
  void OnStarted() override { CheckAndSendSkanPlayerValueEvent(); }
  BOOST_DESCRIBE_CLASS(PlayerValueSystem, (Component), (), (), ())

 private:
  static int DaysSinceFirstOpen();
  static bool IsInFirst24Hours();

  void CreatePlayerValueDataList();
  std::vector<PlayerValueDataBase*> Milestones() const;
  void OnApplicationPreFocus(bool isFocused);
  void OnRemoteConfigLoaded();
  void StartDOSessionLenghtTimer();
  void SetMediationTags();

  static inline SkanPlayerValueCalculation _skanPlayerValueCalculation = nullptr;

  std::unique_ptr<D0PlayerValueData> _earlyPlay;
  std::vector<std::unique_ptr<RetainedPlayerValueData>> _returns;
  int _currentDay = 0;  // since the first one
  std::unique_ptr<CoroutineTimer> _playTimer;
};
