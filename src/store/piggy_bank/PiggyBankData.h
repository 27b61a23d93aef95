#pragma once
#include <map>
#include <optional>
#include <string>

#include "engine/base/Describe.h"
#include "engine/data/RecordDescription.h"
#include "foundation/Names.h"
#include "sdk/core/save/MergeRule.h"

// The capacities and the product of the piggy bank.
struct PiggyBankRemoteData {
  int breakableMax = 3000, breakableMin = 3000;
  int rvRewardAmount = 500;  // the gold that a rewarded ad adds
  int multiplier = 1;        // acts on level gold that goes in, and again on the gold that is paid out
  std::string iapId = "piggy_bank_kw";

  BOOST_DESCRIBE_CLASS(PiggyBankRemoteData, (), (breakableMax, breakableMin, rvRewardAmount, multiplier, iapId), (), ())
};

// The remote settings of the piggy bank.
struct PiggyBankRemoteConfig {
  static inline bool PiggyBankAvailable = false;
  static inline int PiggyBankUnlockLevel = 51;
  static inline bool PiggyBankRewardedAdActive = false;
  static inline int PiggyBankCycleCount = 3;
  static inline std::string PiggyBankDataJson =
      R"({"breakableMax":3000,"breakableMin":3000,"rvRewardAmount":500,"multiplier":1,"iapId":"piggy_bank_kw"})";
  static inline int PiggyBankAutoPopType = 0;  // 0: never; 2: only up to PiggyBankAutoPopMaxGold; else at any content
  static inline int PiggyBankAutoPopMaxGold = 3000;
  static inline int PiggyBankAutoPopLevelInterval = 5;
  static inline int PiggyBankAlmostFullThreshold = 1000;

  static std::optional<::PiggyBankRemoteData> PiggyBankRemoteData();  // none when the text is empty or unreadable

  BOOST_DESCRIBE_CLASS(PiggyBankRemoteConfig, (),
                       (PiggyBankAvailable, PiggyBankUnlockLevel, PiggyBankRewardedAdActive, PiggyBankCycleCount,
                        PiggyBankDataJson, PiggyBankAutoPopType, PiggyBankAutoPopMaxGold, PiggyBankAutoPopLevelInterval,
                        PiggyBankAlmostFullThreshold),
                       (), ())
};

// The jar: its gold, and copies of the remote values that it was last refreshed with.
struct PiggyBankSaveItem {
  int amount = 0;
  std::map<std::string, int> amountsByDevice;  // so that what two devices save up apart adds up
  int breakableAmountMin = 0, breakableAmountMax = 0, multiplier = 0, rvRewardAmount = 0;
  Event<std::string> PropertyChanged;

  void Add(int gold, int& added);  // never beyond the capacity
  void AddUpDevices();
  void UpdateRemoteValues(const std::optional<PiggyBankRemoteData>& remoteData);

  static constexpr MergeRule Merging[] = {{Merge::Grows, "amount amountsByDevice"}};

 private:
  void SetAmount(int gold);

  BOOST_DESCRIBE_CLASS(PiggyBankSaveItem, (),
                       (amount, amountsByDevice, breakableAmountMin, breakableAmountMax, multiplier, rvRewardAmount),
                       (), ())
};

// The saved state of the piggy bank.
struct PiggyBankSaveData {
  static inline std::optional<PiggyBankSaveItem> piggyBankSaveItem;
  static inline int timesPiggyBankOpened = 0;
  static inline bool unlocked = false;
  static inline int unlockedSessionId = 0;
  static inline bool isAutoPopupShownForUnlock = false;
  static inline int autoPopupRemainingLevelToShow = 0;
  static inline std::string DeviceName;  // of this device in the jar
  // What this device has saved up in all jars, and what each device had in those that were bought.
  static inline int SavedByDevice = 0;
  static inline std::map<std::string, int> PaidByDevice;

  static int CountedOf(const std::string& device);  // in the bought jars and the present one
  static void RemoveJar();
  static void OnRestored();

  static constexpr Engine::Note Notes[] = {{"DeviceName", Engine::Local}};
  static constexpr MergeRule Merging[] = {
      {Merge::NamesRun, "timesPiggyBankOpened"},
      {Merge::GrowsInRun, "piggyBankSaveItem", PiggyBankSaveItem::Merging},
      {Merge::Grows, "unlocked isAutoPopupShownForUnlock PaidByDevice"},
      {Merge::OfDevice, "unlockedSessionId autoPopupRemainingLevelToShow SavedByDevice"}};
  BOOST_DESCRIBE_CLASS(PiggyBankSaveData, (),
                       (piggyBankSaveItem, timesPiggyBankOpened, unlocked, unlockedSessionId, isAutoPopupShownForUnlock,
                        autoPopupRemainingLevelToShow, DeviceName, SavedByDevice, PaidByDevice),
                       (), ())
};
