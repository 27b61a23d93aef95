#pragma once
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/frame/Time.h"

// Remote settings for when the player is asked for a rating.
struct RateUsRemoteConfigs {
  static inline std::string RateUsPopUpLevels = "11_31_46";
  static inline int RateUsPopUpStar = 5;  // the lowest rating that opens the store's review prompt
  static inline int RateUsPopupCycleDay = 14;
  static inline int RateUsPopupWinStreak = 3;
  static inline bool AskUntilRateUsPopUpStar = false;  // keep asking after a lower rating

  BOOST_DESCRIBE_CLASS(RateUsRemoteConfigs, (),
                       (RateUsPopUpLevels, RateUsPopUpStar, RateUsPopupCycleDay, RateUsPopupWinStreak,
                        AskUntilRateUsPopUpStar),
                       (), ())
};

// The player's rating, and when it was last asked for.
struct RateUsSaveData {
  // The latest time that a save file can hold.
  static constexpr Engine::DateTime NotAskedYet =
      std::chrono::sys_days(std::chrono::year(9999) / 12 / 31) + std::chrono::seconds(86399);

  static inline bool IsSubmitted = false;
  static inline bool IsDue = false;  // a listed level was reached, and the question has not been asked since
  static inline int UserGivenStar = 0;
  static inline Engine::DateTime CyclicLastAskedDateTime = NotAskedYet;  // local

  BOOST_DESCRIBE_CLASS(RateUsSaveData, (), (IsSubmitted, IsDue, UserGivenStar, CyclicLastAskedDateTime), (), ())
};

// Decides when the rating popup may open: at a few listed levels, or later if other popups come first, and after those
// every so many days on a winning run.
// The queue of menu tutorials asks CanShow and calls Show.
class RateUsController {
 public:
  static void Initialize();
  static bool CanShow();
  static bool IsListedLevel();  // otherwise the question was put off, or is asked again
  static void Show();
  static void SetRateUsSubmitted(int givenRateUsStar);

  // A preference of older builds. When it is set, the player is never asked.
  static bool IsSubmitted();
  static void SetIsSubmitted(bool isSubmitted);

  static void OnLevelChanged();
  static void OnLevelFinished(bool isSuccess);
  static void ResetStaticVariables() { _levelsToShownList.clear(); }

 private:
  static bool CanShowForCyclicAsk();

  static inline std::vector<int> _levelsToShownList;
  static inline int _sessionBasedWinStreakCounter = 0;  // outlives a reload of the scene
};
