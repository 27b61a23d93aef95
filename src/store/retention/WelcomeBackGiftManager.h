#pragma once
#include <vector>

#include "engine/text/LocalisedText.h"
#include "sdk/core/save/MergeRule.h"
#include "store/retention/AGiftManager.h"

// Who gets a welcome-back gift.
struct WelcomeBackGiftRemoteSettings {
  static inline bool WelcomeBackGiftsActive = true;
  static inline int WelcomeBackGiftsActiveLevel = 11;
  static inline int MinAwayDaysForWelcomeBackGifts = 7;

  BOOST_DESCRIBE_CLASS(WelcomeBackGiftRemoteSettings, (),
                       (WelcomeBackGiftsActive, WelcomeBackGiftsActiveLevel, MinAwayDaysForWelcomeBackGifts), (), ())
};

// When the last welcome-back gift was given, and whether the game has been online at a start or return since.
struct WelcomeBackGiftSaveData {
  static inline DateTime LastWelcomeBackGiftGivenDateTime{};
  static inline bool IsEverConnectedToInternetAfterWelcomeGift = true;
  static inline DateTime AwaySince{};  // UTC; set from the player's return until his gift is paid or he gets none

  static constexpr MergeRule Merging[] = {{Merge::NamesRun, "LastWelcomeBackGiftGivenDateTime"},
                                          {Merge::InRun, "IsEverConnectedToInternetAfterWelcomeGift"},
                                          {Merge::OfDevice, "AwaySince"}};
  BOOST_DESCRIBE_CLASS(WelcomeBackGiftSaveData, (),
                       (LastWelcomeBackGiftGivenDateTime, IsEverConnectedToInternetAfterWelcomeGift, AwaySince), (), ())
};

// Gives a gift to a player who returns after a long absence, at session start or to the running game.
class WelcomeBackGiftManager : public AGiftManager<WelcomeBackGiftManager> {
 public:
  Engine::LocalisedText welcomeBackGiftTitleLocalizedString, welcomeBackGiftDescriptionLocalizedString;
  int tempAwayDayOverrideValue = -1;  // any other value replaces the days away

  static bool CanArrangeNotification();
  static std::vector<DateTime> GetNextWelcomeBackGiftsDateTimes();

  int GetAwayDayCount() const;
  bool CanShowWelcomeBackGift() const;
  MenuRewardsDatas GetWelcomeBackGifts() const;
  void ShowWelcomeBackGifts();

  void OnCreated() override;
  ManagerIdentifierName GetManagerIdentifierName() const override { return ManagerIdentifierName::WelcomeBackGift; }
  bool WillMakeActionAfterMenuRewards() override { return CanShowWelcomeBackRewards(); }
  void EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType) override { ShowWelcomeBackGifts(); }

 private:
  static void NoteAbsence();
  bool CanShowWelcomeBackRewards();

  bool _hasReturned = false;  // to the running game

  BOOST_DESCRIBE_CLASS(WelcomeBackGiftManager, (Component),
                       (welcomeBackGiftTitleLocalizedString, welcomeBackGiftDescriptionLocalizedString,
                        tempAwayDayOverrideValue),
                       (), ())
};
