/*
 * Divides the saved offer's rewards between a gold text, an optional text for unlimited health and
 * a row of items. ArrangeRewards chooses one of two layouts by the number of rewards and passes
 * its widgets to FillRewards, which works on its own list and so leaves the save unchanged. An
 * offer must be saved before the layout is chosen or filled, because value() throws on an empty
 * optional.
 */
#include "store/offers/limited/LimitedOfferUIHelper.h"

#include <algorithm>

#include "foundation/utils/DisplayTexts.h"
#include "store/offers/limited/LimitedTimeOffersEventData.h"
#include "store/purchases/StoreRewards.h"

namespace {

std::vector<EventTypeAmount> SavedOfferRewards() {
  return LimitedTimeOffersEventSaveData::limitedTimeOffersEventData.value().GetRewards();
}

// The first match wins, so a second reward of the same type stays in the list and is dealt to the
// items like the others.
EventTypeAmount FindReward(const std::vector<EventTypeAmount>& rewards, EventRewardType type,
                           EventTypeAmount fallback) {
  const auto found = std::ranges::find(rewards, type, &EventTypeAmount::EventRewardType);
  return found == rewards.end() ? fallback : *found;
}

// Erases at most one equal entry. The amount is returned even when nothing matches, so a fallback
// from FindReward still gives the text a number.
int TakeReward(std::vector<EventTypeAmount>& rewards, EventTypeAmount reward) {
  if (const auto found = std::ranges::find(rewards, reward); found != rewards.end()) rewards.erase(found);
  return reward.Amount;
}

}  // namespace

EventTypeAmount LimitedOfferUIHelper::GetGoldEventTypeAmount(const std::vector<EventTypeAmount>& rewards) {
  return FindReward(rewards, EventRewardType::Gold, {EventRewardType::None, 99});
}

EventTypeAmount LimitedOfferUIHelper::GetUnlimitedHealthEventTypeAmount(const std::vector<EventTypeAmount>& rewards) {
  return FindReward(rewards, EventRewardType::UnlimitedHealthBooster, {EventRewardType::UnlimitedHealthBooster, 1});
}

// When gold and unlimited health are both among the eight, each takes one, and six are left for
// the items.
bool LimitedOfferUIHelper::ShowsUnlimitedHealthApart() { return SavedOfferRewards().size() == 8; }

void LimitedOfferUIHelper::ArrangeRewards(const LimitedOfferLayouts& layouts) {
  const bool isType2 = ShowsUnlimitedHealthApart();
  layouts.type1RewardsContainer->SetActive(!isType2);
  layouts.type2RewardsContainer->SetActive(isType2);
  if (isType2)
    FillRewards(*layouts.type2GoldAmountText, &*layouts.type2UnlimitedHealthAmountText,
                layouts.type2BaseRewardAnimationUIItems);
  else
    FillRewards(*layouts.type1GoldAmountText, nullptr, layouts.type1BaseRewardAnimationUIItems);
}

void LimitedOfferUIHelper::FillRewards(Engine::Label& goldText, Engine::Label* unlimitedHealthText,
                                       const RewardAnimationItems& items, int dayTextParts) {
  std::vector<EventTypeAmount> rewards = SavedOfferRewards();
  goldText.text = Game::Common::ToStoreAmountDisplayString(TakeReward(rewards, GetGoldEventTypeAmount(rewards)));
  if (unlimitedHealthText) {
    // The amount counts seconds. 7200 is below a day and takes the hour form, while 86400 is
    // exactly one day and takes the day form.
    const std::chrono::seconds time(TakeReward(rewards, GetUnlimitedHealthEventTypeAmount(rewards)));
    unlimitedHealthText->text = time < std::chrono::days(1) ? Game::Common::ToDisplayTimeWithMaximumHour(time)
                                                            : Game::Common::ToDisplayTimeWithDay(time, dayTextParts);
  }
  // Rewards beyond the items are granted, but not shown.
  for (std::size_t i = 0; i < items.size(); ++i) {
    // The index is tested first, so a short list is not read past its end. With four rewards left
    // and six items, the last two items are switched off, which also removes what an earlier offer
    // showed there.
    if (i < rewards.size() && rewards[i].EventRewardType != EventRewardType::None)
      StoreRewards::ShowOfferReward(*items[i], rewards[i].EventRewardType, rewards[i].Amount);
    else
      items[i]->GetObject().SetActive(false);
  }
}
