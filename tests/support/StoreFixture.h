#pragma once
#include <optional>
#include <string>

#include "engine/device/DeviceOverlay.h"
#include "engine/device/ProductStore.h"
#include "engine/text/Label.h"
#include "foundation/signals/Signals.h"
#include "meta/rewards/MenuRewardsManager.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/save/SaveStores.h"
#include "store/purchases/IAPManagerSaveData.h"
#include "support/LiveEventTest.h"
#include "support/LiveServer.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"

// The whole game with the device's store and ad dialogs.
class StoreFixture : public LiveEventTest {
 protected:
  bool UsesServer = false;  // otherwise the game is offline

  void Start() {
    if (UsesServer) _server.emplace(*World);
    World->Get<Engine::DeviceOverlay>();
    ASSERT_TRUE(Begin());
    World->Run(0.2);
  }
  // Kills the game and starts it again, at once or at a later time.
  void Restart(DateTime utc = Time::Utc()) {
    Kill();
    Time::UseSteppedClock(utc);
    Start();
  }
  // Starts the game for a player who is at this level already.
  void StartAtLevel(int level) {
    Start();
    GlobalSaveData::SetLevelForDebug(level);
    SaveManager::SaveAll();
    Restart();
  }

  void Tap(const std::string& what) {
    ASSERT_NO_THROW(Do("tap " + what)) << what;
    World->Run(0.6);
  }
  // The store sells a product again only when it has heard that the last purchase of it is saved.
  void WaitForDisk() {
    World->Run(0.05);
    World->Get<SaveStores>().Flush();
    World->Run(0.05);
  }
  // Taps a buy button, and confirms in the device's dialog and in the success popup.
  void Buy(const std::string& button) {
    Do("tap " + button);
    Do("tap confirmPurchase");
    WaitForDisk();
    Tap("StoreSuccessPopup/confirm");
  }
  void CollectRewards() {
    ASSERT_TRUE(CollectRewardPopup());
    EXPECT_TRUE(World->RunUntil([] { return !MenuRewardsManager::IsShowingAnyRewards(); }, 20));
  }

  static Object& Part(const std::string& screenId, const std::string& path) {
    return *Ref<Object>(Ref<UIScreen>(UIFrameHelper::UIFrame->FindScreen(screenId))->GetObject().Find(path));
  }
  static std::string TextOf(const std::string& screenId, const std::string& path) {
    return Part(screenId, path).Get<Engine::Label>()->text;
  }
  static int Gold() { return GlobalSaveData::PlayerGold(); }
  static const std::vector<std::string>& Pending() { return IAPManagerSaveData::PurchasedProductIds; }
  template <class Signal, class... Payload>
  static void Send(Payload... payload) {
    Signals::Get<Signal>().Dispatch(payload...);
  }

 private:
  std::optional<LiveServer> _server;
};
