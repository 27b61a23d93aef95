/*
 * Lets tests hand out rewards and follow how they are shown. A test builds and saves a list of
 * rewards, may wrap it into a popup entry, asks for it to be displayed and waits until no reward
 * is on screen. Completed requests and noted signals append their names to one shared list in the
 * order they happen, so a test can compare the whole sequence.
 */
#pragma once
#include <string>
#include <vector>

#include "foundation/enums/EconomyWords.h"
#include "foundation/signals/RewardSignals.h"
#include "meta/rewards/MenuRewardsManager.h"
#include "meta/rewards/RewardGrants.h"
#include "support/WholeGameTest.h"

// The whole game on its menu, for a player who has all boosters unlocked.
class RewardsTest : public WholeGameTest {
 protected:
  static inline const DiffInfo Gift{DiffReason::daily_reward, DiffReasonAction::free_claim};

  void SetUp() override {
    ASSERT_TRUE(Begin());
    Do("debug level 60");
    ASSERT_TRUE(WaitFor("MenuPanel"));
  }

  static MenuRewardsDatas Grant(const std::vector<EventTypeAmount>& entries) {
    const MenuRewardsDatas datas = Game::Common::Utils::GetMenuRewardsDatas(entries, false);
    Game::Common::Utils::SaveRewards(datas, true, Gift, true);
    return datas;
  }
  // The given rewards become the content of a single entry, and the result is again a list that
  // Show accepts.
  static MenuRewardsDatas InPopup(MenuRewardsDatas datas, PopupShowProperties properties = {}) {
    return {std::make_shared<PopupRewardEarnData>(MenuRewardsType::PopupRewardEarn, 1, std::move(datas),
                                                  std::move(properties))};
  }

  // Notes `name` in Events when the request completes.
  void Show(const MenuRewardsDatas& datas, const std::string& name = "complete") {
    Signals::Get<RequestShowMenuRewardsDataImmediate>().Dispatch(datas,
                                                                 {this, [this, name] { Events.push_back(name); }});
  }
  template <class Signal>
  void Note(const std::string& name) {
    Signals::Get<Signal>().AddListener(this, [this, name] { Events.push_back(name); });
  }
  // Leaves the list empty, so the next call returns just what was noted in between.
  std::vector<std::string> TakeEvents() { return std::exchange(Events, {}); }

  void Wait(double seconds) { Do(Format("wait {}", seconds)); }
  // False means that rewards were still showing when the limit of 30 ran out.
  bool WaitForRewards() {
    return World->RunUntil([] { return !MenuRewardsManager::IsShowingAnyRewards(); }, 30);
  }

  std::vector<std::string> Events;
};
