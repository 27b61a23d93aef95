/*
 * Sends the player to the store popup when gold is wanted, either simply to open it or with an
 * action to run after a purchase.
 */
#include "store/purchases/StoreForGold.h"

#include "foundation/signals/StoreSignals.h"
#include "player/BoosterUtils.h"
#include "player/GlobalSaveData.h"
#include "store/purchases/StorePopupProps.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"

namespace {

void OpenStorePopup(const std::string& callerScreen, const Action<>& reasonAction) {
  Signals::Get<RequestShowStorePopup>().Dispatch(
      std::make_shared<StorePopupProps>(true, false, reasonAction, callerScreen));
}

}  // namespace

void OpenStoreForGold(const std::string& callerScreen) { OpenStorePopup(callerScreen, {}); }

bool HasGoldOrOpenStore(int cost, const std::string& callerScreen, const Action<>& retry) {
  // Having exactly the cost is enough.
  if (GlobalSaveData::PlayerGold() >= cost) return true;
  // The cost is checked again after the purchase, since a small pack may still not cover it.
  OpenStorePopup(callerScreen, Action<>(UIFrameHelper::UIFrame.Get(),
                                        [cost, retry] { Game::Common::Utils::CostCheckAndContinue(cost, retry); }));
  return false;
}
