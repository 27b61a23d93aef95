#include <filesystem>

#include "engine/storage/Files.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ResourceSignals.h"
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
};

void PrintTo(const SoldProduct& product, std::ostream* out) { *out << product.Id; }

// Kills the game at every step of a purchase, starts it again, and counts the goods.
class PurchaseKillTest : public StoreFixture, public testing::WithParamInterface<SoldProduct> {
 protected:
  void SetUp() override {
    SetRemote("PiggyBankUnlockLevel", "1");
    Restart(Day(0));  // the day of the first limited-time offer
    GlobalSaveData::_level = 25;
    SaveManager::SaveAll();
    Restart();
    SaveManager::SaveAll();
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
  void ExpectGoods(int times) {
    World->Run(10.5);  // pending purchases are sent again after ten seconds
    EXPECT_EQ(Gold(), _gold + times * GetParam().Gold);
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

  CrashInside<PlayerGoldChanged>();         // in the middle of the grant
  CrashInside<RequestStoreSuccessPopup>();  // at its end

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
  Do("tap StoreSuccessPopup/confirm");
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
  Restart(Day(1));  // Another limited-time offer has its turn by now.
  ExpectGoods(1);
}

INSTANTIATE_TEST_SUITE_P(
    Sellers, PurchaseKillTest,
    testing::Values(
        SoldProduct{"bundle_one_time_offer", {"tap tab0", "wait 1", "tap bundle_one_time_offer/buy"}, 3000, 2},
        SoldProduct{
            "piggy_bank_kw", {"debug piggy-gold 3000", "wait 0.1", "tap PiggyBankButton", "tap plain/buy"}, 3000, 0},
        SoldProduct{"no_lives_offer_1a", {"debug lives 1", "wait 1", "tap MenuPanel/lives", "tap buyRescue"}, 1500, 1},
        SoldProduct{"limited_offer_1", {"tap LimitedOfferButton", "tap LimitedTimeOffersEventPopup/buy"}, 6000, 3}),
    [](const auto& info) { return std::string(info.param.Id); });

}  // namespace
