#include <filesystem>

#include "engine/storage/Files.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "sdk/core/iap/IAPManagerSave.h"
#include "sdk/core/save/SaveStores.h"
#include "support/DataImage.h"
#include "support/StoreFixture.h"

namespace {

struct SoldProduct {
  const char* Id;
  std::vector<const char*> WayToTheDialog;  // script lines
  int Gold, Rockets;
  int Day = 0;  // from the first day on, the offer comes from the server
  std::vector<const char*> Preparation;
  bool IsThanked = true;    // by the success popup
  int GoldAfterTheEnd = 0;  // of the free steps that it has opened
};

void PrintTo(const SoldProduct& product, std::ostream* out) { *out << product.Id; }

// Kills the game at every step of a purchase, starts it again, and counts the goods.
class PurchaseKillTest : public StoreFixture, public testing::WithParamInterface<SoldProduct> {
 protected:
  void SetUp() override {
    SetRemote("PiggyBankUnlockLevel", "1");
    SetRemote("ChainRewardsForcedPopSession", "0");
    SetRemote("TeamProgressiveAutoPopType", "0");  // its invitation would cover the offers
    UsesServer = GetParam().Day > 0;
    Restart(Day(GetParam().Day));  // the first day is that of the first limited-time offer
    GlobalSaveData::SetLevelForDebug(25);
    SaveManager::SaveAll();
    Restart();
    for (const char* line : GetParam().Preparation) Do(line);
    SaveManager::SaveAll();
    World->Get<SaveStores>().Flush();
    CopyData(Engine::DataRoot(), _before);
    _gold = Gold();
    _rockets = GlobalSaveData::RocketBooster.boosterCount;
  }
  ~PurchaseKillTest() override {
    std::filesystem::remove_all(_before);
    std::filesystem::remove_all(_crashImage);
  }

  void RestartFrom(const std::filesystem::path& data) {
    Kill();
    CopyData(data, Engine::DataRoot());
    Start();
  }
  void OpenDialog() {
    RestartFrom(_before);
    for (const char* line : GetParam().WayToTheDialog) Do(line);
    ASSERT_TRUE(World->RunUntil([] { return Engine::ProductStore::Current().ProductAwaitingAnswer(); }, 2));
  }
  void ExpectGoods(int times, int moreGold = 0) {
    World->Run(10.5);  // pending purchases are sent again after ten seconds
    EXPECT_EQ(Gold(), _gold + times * GetParam().Gold + moreGold);
    EXPECT_EQ(GlobalSaveData::RocketBooster.boosterCount, _rockets + times * GetParam().Rockets);
    EXPECT_EQ(IAPManagerSave::SoldItems[GetParam().Id].PurchasedCount, times);
    EXPECT_THAT(Pending(), testing::IsEmpty());
  }

  // Copies the data folder as a crash inside the first dispatch of the signal would leave it.
  template <class Signal>
  void CrashInside() {
    SCOPED_TRACE(Signals::Get<Signal>().Hash());
    OpenDialog();
    bool isTaken = false;
    Signals::Get<Signal>().AddListener(this, [&] {
      if (std::exchange(isTaken, true)) return;
      Engine::Loop::Of<SaveStores>().Flush();
      CopyData(Engine::DataRoot(), _crashImage);
    });
    Engine::ProductStore::Current().Answer(true);
    ASSERT_TRUE(isTaken);
    RestartFrom(_crashImage);
    ExpectGoods(1);
  }

 private:
  std::filesystem::path _before = Engine::DataRoot().string() + "-before";
  std::filesystem::path _crashImage = Engine::DataRoot().string() + "-crash";
  int _gold = 0, _rockets = 0;
};

TEST_P(PurchaseKillTest, GoodsAreGrantedExactlyOnce) {
  OpenDialog();
  Restart();
  ExpectGoods(0);

  CrashInside<PlayerGoldChanged>();  // in the middle of the grant
  if (GetParam().IsThanked)
    CrashInside<RequestStoreSuccessPopup>();  // at its end
  else
    CrashInside<RequestShowMenuRewardsDataImmediate>();

  for (const int frames : {0, 1}) {  // before the store hears that the goods are saved
    SCOPED_TRACE(frames);
    OpenDialog();
    Engine::ProductStore::Current().Answer(true);
    for (int frame = 0; frame < frames; ++frame) World->Step(1.0f / 60);
    Restart();
    ExpectGoods(1);
  }

  OpenDialog();
  Do("tap confirmPurchase");
  WaitForDisk();
  if (GetParam().IsThanked) Do("tap StoreSuccessPopup/confirm");
  World->Run(1);  // The reward popup is open now.
  Restart();
  ExpectGoods(1);
  Restart();
  ExpectGoods(1);
}

TEST_P(PurchaseKillTest, APurchaseThatOnlyTheStoreKnowsOfIsGrantedAtTheNextStart) {
  OpenDialog();
  Engine::ProductStore::Current().Bought.Clear();  // The game dies before it hears of the sale.
  Engine::ProductStore::Current().Answer(true);
  Restart(Day(GetParam().Day + 2));  // The offer has ended, and the next one may have begun.
  ExpectGoods(1, GetParam().GoldAfterTheEnd);
}

INSTANTIATE_TEST_SUITE_P(
    Sellers, PurchaseKillTest,
    testing::Values(
        SoldProduct{"bundle_one_time_offer", {"tap tab0", "wait 1", "tap bundle_one_time_offer/buy"}, 3000, 2},
        SoldProduct{
            "piggy_bank_kw", {"debug piggy-gold 3000", "wait 0.1", "tap PiggyBankButton", "tap plain/buy"}, 3000, 0},
        SoldProduct{"no_lives_offer_1a", {"debug lives 1", "wait 1", "tap MenuPanel/lives", "tap buyRescue"}, 1500, 1},
        SoldProduct{"limited_offer_1", {"tap LimitedOfferButton", "tap LimitedTimeOffersEventPopup/buy"}, 6000, 3},
        SoldProduct{"bundle_large", {"wait 3", "tap tiles/large/price/buy"}, 16000, 3, 5, {}, false},
        SoldProduct{"bundle_all", {"wait 3", "tap all/buy"}, 26500, 3, 5, {}, false},
        SoldProduct{"chain_step_1",
                    {"tap ChainRewardsButton", "wait 1", "tap cards/step0/price/buy"},
                    1500,
                    0,
                    12,
                    {"wait 2", "tap ChainRewardsButton", "wait 1", "tap cards/step0/price/buy", "wait 5"},
                    true,
                    150}),
    [](const auto& info) { return std::string(info.param.Id); });

}  // namespace
