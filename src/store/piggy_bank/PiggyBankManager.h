/*
 * Declares the piggy bank's manager, which works on static saved and remote state and holds few
 * fields of its own. Available speaks for the remote settings and the purchases left, Locked for
 * the player's progress and IAPAvailable for the product; the home page button needs all three to
 * agree. A new jar takes ResetSaveItem followed by UpdateSaveItem, as Unlock and Restart do.
 */
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/text/LocalisedText.h"
#include "events/framework/BaseEventManager.h"
#include "foundation/enums/LevelDifficulty.h"
#include "meta/rewards/MenuRewardsData.h"
#include "store/piggy_bank/PiggyBankData.h"

// A jar that fills with the gold of won levels and pays it out when the player buys its product.
class PiggyBankManager : public OfflineBaseEventManager<PiggyBankManager> {
 public:
  Engine::LocalisedText rewardsLocalizedString;
  Event<> OnIAPItemUpdated;  // the price or the availability of the product

  bool Available() const;
  bool Locked() const { return !PiggyBankSaveData::unlocked; }
  bool IsClaimable() const;
  bool IAPAvailable() const;
  float IAPPrice() const;
  std::string IAPCurrencyCode() const;
  // The optional itself is returned by reference, so that UpdateSaveItem can create the jar
  // through it. A reference to its content must not be kept across ResetSaveItem, which destroys
  // the jar.
  static std::optional<::PiggyBankSaveItem>& PiggyBankSaveItem() { return PiggyBankSaveData::piggyBankSaveItem; }
  std::int64_t CurrentPiggyBankAmount() const { return PiggyBankSaveItem() ? PiggyBankSaveItem()->amount : 0; }
  std::int64_t BreakableAmountMin() const { return PiggyBankSaveItem() ? PiggyBankSaveItem()->breakableAmountMin : 0; }
  std::int64_t BreakableAmountMax() const { return PiggyBankSaveItem() ? PiggyBankSaveItem()->breakableAmountMax : 0; }
  std::int64_t AddibleRvAmount() const;
  int LastLevelGainAmount() const { return _lastLevelGainAmount; }

  void Purchase(const Action<std::string>& resultAction);  // It is called after success and after failure.
  void AddRewardedAmount();
  void AddLevelEndAmount(int amount);
  void Add(int amount, int& added);
  void Initialize();
  void Unlock();
  // This leaves a present jar in place, so Restart calls ResetSaveItem before it.
  void Lock() { PiggyBankSaveData::unlocked = false; }
  void Restart();
  void ResetSaveItem();
  void UpdateSaveItem();
  static bool LastLevelFinishedWasFitForEarningProgress(LevelDifficulty difficulty);
  bool CanShowAutoPopup(int sessionToCheckForUnlock);
  void ShownAutoPiggyBankPopup();

  ManagerIdentifierName GetManagerIdentifierName() const override { return ManagerIdentifierName::PiggyBank; }
  bool CanShowInMainMenu(EventButtonShowType) override { return !Locked() && Available() && IAPAvailable(); }
  bool WillMakeActionAfterMenuRewards() override;
  bool SellsInAutoPopup() const override { return true; }
  // ShownAutoPiggyBankPopup is what requests the popup; it also restarts the level interval.
  void EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType) override { ShownAutoPiggyBankPopup(); }
  bool CanPlayEarnAnimationAfterLevelFinished() override;

  void OnCreated() override;

 protected:
  void OnLoadingCompleted() override;
  void OnLevelFinished(bool isSuccess) override;

 private:
  void OnWonLevelYieldedMoreGold(int gold);
  void SetPayout();
  bool OnPurchased();
  void ShowPayout();

  // False until the remote values have been read, which keeps Available false until then.
  bool _hasRemoteData = false;
  // The gold that really went in, after the multiplier and the capacity; rewarded ads do not
  // change it.
  int _lastLevelGainAmount = 0;
  std::vector<EventTypeAmount> _eventTypeAmounts;

  BOOST_DESCRIBE_CLASS(PiggyBankManager, (Component), (rewardsLocalizedString), (), ())
};
