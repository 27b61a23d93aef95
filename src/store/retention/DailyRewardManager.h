#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "foundation/Names.h"
#include "foundation/economy/EventTypeAmount.h"
#include "sdk/core/save/MergeRule.h"
#include "sdk/core/util/TimeManager.h"

// The cycle of daily gifts. The two lists are read pairwise.
struct DailyRewardRemoteConfigs {
  static inline bool IsDailyRewardActive = false;
  static inline std::string DailyRewardCollectTime = "09:00";
  static inline std::vector<int> DailyRewardTypes{6, 1, 1, 1};
  static inline std::vector<int> DailyRewardCounts{1, 250, 500, 1000};

  BOOST_DESCRIBE_CLASS(DailyRewardRemoteConfigs, (),
                       (IsDailyRewardActive, DailyRewardCollectTime, DailyRewardTypes, DailyRewardCounts), (), ())
};

// The player's place in the cycle of daily gifts. The start date is local and the claim time UTC.
struct DailyRewardSaveData {
  static inline bool IsDailyRewardClaimed = false;
  static inline DateTime DailyRewardClaimTime = TimeManager::UnsetDateTime;
  static inline DateTime LastGiftDay = TimeManager::UnsetDateTime;  // the date that names the last claim
  static inline bool IsDailyRewardActivated = false;
  static inline std::string DailyRewardStartDate = "30/05/2022";
  static inline int LastDailyRewardLength = 0;

  static constexpr MergeRule Merging[] = {
      {Merge::NamesRun, "DailyRewardClaimTime"},
      {Merge::Grows, "LastGiftDay"},
      {Merge::InRun, "IsDailyRewardClaimed IsDailyRewardActivated DailyRewardStartDate LastDailyRewardLength"}};
  BOOST_DESCRIBE_CLASS(DailyRewardSaveData, (),
                       (IsDailyRewardClaimed, DailyRewardClaimTime, LastGiftDay, IsDailyRewardActivated,
                        DailyRewardStartDate, LastDailyRewardLength),
                       (), ())
};

// Grants one free gift per calendar day and keeps the time of the next one.
class DailyRewardManager : public Component {
 public:
  static int RemainingTime();  // whole seconds until the next gift, for the countdown; 0 while one can be taken
  static bool IsNextGiftDue();
  static int CalculateCurrentRewardIndex(bool isCalculatingWithCurrentRemoteConfigs);
  static std::optional<Game::MenuRewards::EventTypeAmount> CurrentGift();  // none when the remote lists are unusable
  // Skips the collect times that have passed while no widget was counting down.
  static void CatchUpWithClock();

  void OnCreated() override;

 private:
  static void OnLoadingCompleted();
  static void UpdateNextCollectTime();
  static DateTime GiftDay() { return std::chrono::floor<std::chrono::days>(_nextDailyRewardTime); }
  static void OnGiftTaken();
  static void OnCountdownFinished();

  static inline DateTime _nextDailyRewardTime;

  BOOST_DESCRIBE_CLASS(DailyRewardManager, (Component), (), (), ())
};
