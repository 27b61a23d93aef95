// Damages the files of a player's data folder in every way that a disk does, and expects to find the player unchanged.
// KNOTWELL_FLIPS=1000 flips so many bits in each file.
#include <fstream>
#include <thread>

#include "engine/device/ProductStore.h"
#include "engine/storage/Files.h"
#include "engine/storage/Preferences.h"
#include "sdk/core/iap/IAPManagerSave.h"
#include "sdk/core/save/SaveClasses.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/UserUtils.h"
#include "support/EngineTest.h"

using namespace Engine;
namespace fs = std::filesystem;

namespace {

// SetUp plays a game that leaves saves, preferences and an unconfirmed purchase behind. A test
// copies these files to Intact, and ExpectSamePlayerAfter damages a fresh copy of them for each
// case and starts the game on it.
class SaveDamageTest : public EngineTest, public Tracked {
 protected:
  void SetUp() override {
    StartGame();
    Player = UserUtils::ConstantUserId();
    UserUtilsSave::CountryCode = "TR";
    for (int i = 0; i < 60; ++i) IAPManagerSave::SoldItems["pack" + std::to_string(i)].PurchasedCount = 1;
    SaveManager::SaveAll();
    IAPManagerSave::SoldItems["pack7"].PurchasedCount = 2;  // the newest state is not the only one in the files
    SaveManager::SaveAll();
    Preferences::SetInt("InstalledBuild", 7);
    BuyGold();
  }
  ~SaveDamageTest() override { fs::remove_all(Intact); }

  void StartGame() {
    World.reset();
    World.emplace();
    // The saved fields are static, so without this they would keep their values and hide that
    // nothing was loaded.
    SaveClasses::ResetStaticVariables();
    SaveManager::Start();
    Delivered.clear();
    ProductStore& store = ProductStore::Current();
    // Added before Initialize, which can bring back an unconfirmed purchase. The listener just
    // records it and never confirms, so the gold is delivered again at later starts.
    store.Bought.Add(this, [this](const Purchase& purchase) { Delivered.push_back(purchase); });
    store.Initialize({{.id = "gold", .price = 0.99}});
    World->Run(0.2, 0.1f);
  }
  void BuyGold() {
    ProductStore::Current().Buy("gold");
    World->Run(0.2, 0.1f);
    ASSERT_EQ(Delivered.size(), 1u);
  }

  // Keeps the files as a killed game leaves them, with the saves still in the write-ahead log.
  void KeepFilesOfKilledGame() {
    // The copy of the database is written while the game runs on. This waits until it is at least
    // as new as the log, so that the kept files include a copy of the latest saves.
    const fs::path log = DataRoot() / "saves.db-wal", copy = DataRoot() / "saves.db.copy";
    while (!exists(copy) || last_write_time(copy) < last_write_time(log)) std::this_thread::yield();
    fs::copy(DataRoot(), Intact, fs::copy_options::recursive);
  }
  void KeepFilesOfClosedGame() {
    // Closing comes first, so that the files are complete and no longer change while they are
    // copied.
    World.reset();
    fs::copy(DataRoot(), Intact, fs::copy_options::recursive);
  }

  std::vector<fs::path> IntactFiles() const {
    std::vector<fs::path> files;
    // Empty files are left out because they have no bit to flip.
    for (const auto& entry : fs::recursive_directory_iterator(Intact))
      if (entry.is_regular_file() && file_size(entry) > 0) files.push_back(entry.path().lexically_relative(Intact));
    std::sort(files.begin(), files.end());
    return files;
  }

  // Starts the game with damaged files, and once more after it has saved.
  void ExpectSamePlayerAfter(const std::function<void()>& damage) {
    const fs::path root = DataRoot();
    SetDataRoot(root.string() + Format("-{}", ++_count));  // the preferences are read once for each folder
    fs::copy(Intact, DataRoot(), fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    damage();
    // The second start shows that the repaired state was also stored. pack7 is read as 2, raised
    // to 3 and saved, and must be 3 the next time.
    for (int start = 0; start < 2; ++start) {
      StartGame();
      EXPECT_EQ(UserUtils::UserId(), Player);
      EXPECT_EQ(UserUtilsSave::CountryCode, "TR");
      EXPECT_EQ(IAPManagerSave::SoldItems.size(), 60u);
      EXPECT_EQ(IAPManagerSave::SoldItems["pack7"].PurchasedCount, 2 + start);
      EXPECT_EQ(Preferences::GetInt("InstalledBuild"), 7);
      ASSERT_EQ(Delivered.size(), 1u) << "the paid gold comes again until it is confirmed";
      ++IAPManagerSave::SoldItems["pack7"].PurchasedCount;
      SaveManager::SaveAll();
      EXPECT_TRUE(SaveManager::IsSafe());
    }
    World.reset();
    // Damage may well be logged, so errors are dropped here and not counted against the test.
    TakeErrors();
    fs::remove_all(DataRoot());
    SetDataRoot(root);
  }

  void FlipBits() {
    const char* wanted = std::getenv("KNOTWELL_FLIPS");
    const std::uint64_t count = wanted ? std::stoul(wanted) : 2;
    for (const fs::path& file : IntactFiles()) {
      const std::uint64_t bits = file_size(Intact / file) * 8;
      for (std::uint64_t i = 0; i < count; ++i) {
        // Takes the middle of count equal parts, plus i % 8 to vary the bit within its byte. For
        // 4096 bytes and a count of 2 these are bits 8192 and 24577.
        const std::uint64_t bit = (i * 2 + 1) * bits / (count * 2) + i % 8;  // spread over the file
        SCOPED_TRACE(Format("{}, bit {}", file.string(), bit));
        ExpectSamePlayerAfter([&] {
          std::fstream stream(DataRoot() / file, std::ios::in | std::ios::out | std::ios::binary);
          stream.seekg(static_cast<std::streamoff>(bit / 8));
          // The shift binds before the exclusive or: for bit 24577 the mask is 1 << 1, applied to
          // byte 3072. Reading has moved the position, so it is set back before writing.
          const int byte = stream.get() ^ 1 << bit % 8;
          stream.seekp(static_cast<std::streamoff>(bit / 8));
          stream.put(static_cast<char>(byte));
        });
        if (HasFailure()) return;
      }
    }
  }

  std::string Player;
  std::vector<Purchase> Delivered;
  // Lies beside the data folder and not in it, as a recursive copy would otherwise run into its
  // own target.
  const fs::path Intact = DataRoot().string() + "-intact";

 private:
  int _count = 0;
};

TEST_F(SaveDamageTest, AFlippedBitInAnyFileOfAClosedGameChangesNothing) {
  KeepFilesOfClosedGame();
  FlipBits();
}

TEST_F(SaveDamageTest, AFlippedBitInAnyFileOfAKilledGameChangesNothing) {
  KeepFilesOfKilledGame();
  FlipBits();
}

TEST_F(SaveDamageTest, LostAndBrokenFilesAreReplaced) {
  KeepFilesOfClosedGame();
  const auto write = [](const std::string& file, const std::string& text) {
    std::ofstream(DataRoot() / file, std::ios::binary) << text;
  };
  const auto remove = [](const std::vector<std::string>& files) {
    // Expecting that something was removed keeps a case from passing without damage if a file gets
    // another name.
    for (const std::string& file : files) EXPECT_GT(fs::remove_all(DataRoot() / file), 0u) << file;
  };
  const std::pair<const char*, std::function<void()>> damages[] = {
      {"another player id in the preferences",
       [&] { write("preferences.txt", "MarketingSDK_ConstantUserId:00000000-0000-4000-8000-000000000000\n"); }},
      {"no preferences", [&] { remove({"preferences.txt"}); }},
      {"empty preferences", [&] { write("preferences.txt", ""); }},
      {"unreadable preferences and purchases",
       [&] {
         for (const char* file : {"preferences.txt", "purchases.json"}) {
           remove({file});
           // A folder that is not empty takes the file's name, so it can be neither read as a file
           // nor simply overwritten.
           fs::create_directories(DataRoot() / file / "in the way");
         }
       }},
      {"no purchases", [&] { remove({"purchases.json"}); }},
      {"half of the purchases", [&] { write("purchases.json", R"({"unconfirmed":[{"prod)"); }},
      {"no key", [&] { remove({"saves.key"}); }},
      {"another key", [&] { write("saves.key", std::string(43, 'A') + "="); }},
      {"no device saves", [&] { remove({"saves.db"}); }},
      {"text in place of the device saves", [&] { write("saves.db", std::string(5000, '?')); }},
      {"no copies",
       [&] {
         remove({"saves.db.copy", "saves.key.copy", "preferences.txt.copy", "purchases.json.copy"});
       }},
  };
  for (const auto& [name, damage] : damages) {
    SCOPED_TRACE(name);
    ExpectSamePlayerAfter(damage);
  }
}

TEST_F(SaveDamageTest, ThePlayerIsFoundByTheirSavesAlone) {
  // A running game still has saves in the write-ahead log, which is not copied below, so the game
  // is closed first.
  World.reset();
  const fs::path root = DataRoot();
  SetDataRoot(root / "restored");
  for (const char* kept : {"saves.db", "saves.key"}) fs::copy(root / kept, DataRoot() / kept);
  StartGame();
  EXPECT_EQ(UserUtils::UserId(), Player);
  EXPECT_EQ(IAPManagerSave::SoldItems["pack7"].PurchasedCount, 2);
  BuyGold();  // the lost list of purchases does not swallow the next one
  World.reset();
  // The root is put back after the game has closed, since the rest of the fixture expects the
  // original folder.
  SetDataRoot(root);
}

}  // namespace
