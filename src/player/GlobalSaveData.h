/*
 * Holds the main save record as static members, so the whole program shares one state and no
 * instance is needed. The methods change fields and notify others, but the fields are public and
 * can also be written directly, which then saves and reports nothing. The tables at the end refer
 * to the fields by name and have to be kept in step with them.
 */
#pragma once
#include <string>
#include <vector>

#include "engine/data/RecordDescription.h"
#include "player/BoosterData.h"
#include "sdk/core/save/MergeRule.h"

// The player's main save data: progress, inventory and options.
struct GlobalSaveData {
  static inline int _level = 1;  // the next one to play
  // The level won last outside the endless league; 0 until the first such win.
  static inline int _previousLevel = 0;
  static inline int LastShownLevel = 0;
  // Rises in place of _level while an observer reports that the player is in the endless league,
  // and returns to 1 on a reset.
  static inline int _endlessLeagueLevelIndex = 1;
  static inline int EndlessLeagueSeasons = 0;  // in which the index has begun anew

  // ChangeOwned treats -1 as 0 when it adds or takes, and the balances for the backend leave it
  // out.
  static inline int _playerGold = -1;  // -1 until the initial gold is granted
  static inline int _playerStar = -1;
  static inline int GoldSinkAmount = 0;  // all gold ever spent

  static inline int _winStreakCount = 0;
  // Not capped here; GetBoosterWinStreakCount limits it to the range 0 to 3.
  static inline int _boosterWinStreakCount = 0;
  static inline int PreviousBoosterWinStreakCount = 0;  // the streak that the last loss ended
  static inline int _loseStreakCount = 0;

  // Set again by each win outside the endless league, because _level then names a new level.
  static inline bool _isPlayingCurrentLevelFirstTime = true;
  static inline bool _isGameplayFinished = true;  // false while a level runs on this device
  static inline int LastStartedLevel = 0;         // on this device
  static inline bool _wasLastLevelBonus = false;
  static inline bool _freeFirstPlayUsed = false;

  static inline BoosterData RocketBooster{Game::Enum::BoosterType::Rocket};
  static inline BoosterData BombBooster{Game::Enum::BoosterType::Bomb};
  static inline BoosterData ColorBlasterBooster{Game::Enum::BoosterType::ColorBlaster};
  // Unlimited minutes that were granted before the booster was unlocked.
  static inline int _prematureBoughtRocketBoosterMinutes = 0;
  // Like the two beside it, this only gathers minutes until Unlock moves them into the booster and
  // sets it to 0.
  static inline int _prematureBoughtBombBoosterMinutes = 0;
  static inline int _prematureBoughtColorBlasterBoosterMinutes = 0;

  // Music, sound and vibration are noted as Local below and therefore stand in no merge rule,
  // unlike the other options.
  static inline bool _isMusicEnabled = true;
  static inline bool _isSoundEnabled = true;
  static inline bool _isVibrationEnabled = true;
  static inline bool _isNotificationEnabled = true;
  static inline bool _isChatMessagesEnabled = true;
  static inline bool _isHintDisplayActive = true;

  static inline std::string _username;
  static inline bool _usernameSet = false;
  // Counts changes after the first name, which is free.
  static inline int _usernameChangeCount = 0;

  static inline bool OldIAPPaymentsChecked = false;
  static inline bool OldMilestoneRewardsChecked = false;

  static int Level() { return _level; }
  static int PlayerGold() { return _playerGold; }
  static int PlayerStar() { return _playerStar; }
  static const std::string& Username() { return _username; }
  // The list is built anew on each call, but its pointers lead to the static boosters, so changes
  // through them reach the save data.
  static std::vector<BoosterData*> Boosters() { return {&RocketBooster, &BombBooster, &ColorBlasterBooster}; }
  static bool IsChatMessagesEnabled() { return _isChatMessagesEnabled; }
  static bool IsHintDisplayActive() { return _isHintDisplayActive; }

  using Diff = std::optional<DiffInfo>;
  // In all four methods a negative amount is refused and logged; to take something away, use the
  // Decrease method. Without diffInfo the change still happens and goes to the backend, but an
  // error is logged in place of the analytics report.
  static void IncreaseGold(int amount, const Diff& diffInfo, bool shouldSendSync);
  // Takes at most what is there and does not fail when the gold is short, so callers check the
  // price beforehand, for example with CostCheckAndContinue.
  static void DecreaseGold(int amount, const Diff& diffInfo, bool shouldSendSync);
  static void IncreaseStar(int amount, const Diff& diffInfo, bool shouldSendSync);
  static void DecreaseStar(int amount, const Diff& diffInfo, bool shouldSendSync);
  // Replaces the total instead of adding to it, and does not request a save itself.
  static void SetGoldSinkAmount(int amount);

  static void IncrementLevel();  // after a won level, in the endless league too
  static void SetLevelForDebug(int level);
  static void SetLastShownLevel(int level);
  // Also counts a new season.
  static void ResetEndlessLevelIndex();
  // Neither streak method requests a save or notifies observers.
  static void IncreaseWinStreakCount();
  static void ResetWinStreakCount();

  static void IncrementPrematureBoughtRocketBoosterMinutes(int minutes);
  static void IncrementPrematureBoughtBombBoosterMinutes(int minutes);
  static void IncrementPrematureBoughtColorBlasterBoosterMinutes(int minutes);
  // Unlocks the boosters whose level the player has reached, and applies their pending unlimited minutes.
  static void CheckForBoosterUnlocking();

  static void ToggleMusic();
  static void ToggleSound();
  static void ToggleVibration();
  static void ToggleHintDisplay();
  static void ToggleNotification();
  static void ToggleChatMessages();

  static void SetUsername(std::string username);
  static bool CanChangeUsername();

  // A key that is missing or unusable leaves its gold, stars or level unchanged.
  static void UpdateUserDataByBackend(const BackendServiceManager::UserData& userData);
  // Applies the backend's user data, if there is any, over the restored values.
  static void OnRestored();

  static constexpr Engine::Note Notes[] = {
      {"_isMusicEnabled", Engine::Local}, {"_isSoundEnabled", Engine::Local}, {"_isVibrationEnabled", Engine::Local}};
  // Each described field stands in exactly one rule, apart from the three Local ones. Gold and
  // stars can fall as well as rise, so they are under Newest and not under Grows. The names are
  // plain text, so renaming a field means renaming it here too.
  static constexpr MergeRule Merging[] = {
      {Merge::NamesRun, "_previousLevel EndlessLeagueSeasons"},
      {Merge::GrowsInRun, "_endlessLeagueLevelIndex"},
      {Merge::InRun,
       "_winStreakCount _boosterWinStreakCount PreviousBoosterWinStreakCount _loseStreakCount "
       "_isPlayingCurrentLevelFirstTime _wasLastLevelBonus LastShownLevel"},
      {Merge::Grows,
       "_level GoldSinkAmount _freeFirstPlayUsed _usernameSet _usernameChangeCount "
       "_prematureBoughtRocketBoosterMinutes _prematureBoughtBombBoosterMinutes "
       "_prematureBoughtColorBlasterBoosterMinutes OldIAPPaymentsChecked OldMilestoneRewardsChecked"},
      {Merge::Newest,
       "_playerGold _playerStar RocketBooster BombBooster ColorBlasterBooster _isNotificationEnabled "
       "_isChatMessagesEnabled _isHintDisplayActive _username"},
      {Merge::OfDevice, "_isGameplayFinished LastStartedLevel"}};
  // Boost.Describe knows just the members listed here; a field left out is invisible to code that
  // walks the description.
  BOOST_DESCRIBE_CLASS(GlobalSaveData, (),
                       (_level, _previousLevel, LastShownLevel, _endlessLeagueLevelIndex, EndlessLeagueSeasons,
                        _playerGold, _playerStar, GoldSinkAmount, _winStreakCount, _boosterWinStreakCount,
                        PreviousBoosterWinStreakCount, _loseStreakCount, _isPlayingCurrentLevelFirstTime,
                        _isGameplayFinished, LastStartedLevel, _wasLastLevelBonus, _freeFirstPlayUsed, RocketBooster,
                        BombBooster, ColorBlasterBooster, _prematureBoughtRocketBoosterMinutes,
                        _prematureBoughtBombBoosterMinutes, _prematureBoughtColorBlasterBoosterMinutes, _isMusicEnabled,
                        _isSoundEnabled, _isVibrationEnabled, _isNotificationEnabled, _isChatMessagesEnabled,
                        _isHintDisplayActive, _username, _usernameSet, _usernameChangeCount, OldIAPPaymentsChecked,
                        OldMilestoneRewardsChecked),
                       (), ())
};
