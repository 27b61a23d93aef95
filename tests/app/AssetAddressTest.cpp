/*
 * Checks that a loaded asset is cached and that one unload drops it.
 */
#include "engine/data/Record.h"
#include "foundation/assets/AssetAddressManager.h"
#include "support/AssetFolder.h"
#include "support/EngineTest.h"

using testing::ElementsAre;

namespace {

struct Place {
  int id = 0;
  BOOST_DESCRIBE_CLASS(Place, (), (id), (), ())
};

class AssetAddressTest : public EngineTest, public Tracked {
 protected:
  void Ask(const char* address) {
    // A failed load arrives as a null pointer and is noted as -1. Only ids are kept, so the test
    // itself holds no asset alive.
    AssetAddressManager::LoadAssetWaitForCompletion<Place>(
        {address}, {this, [this](const std::shared_ptr<Place>& place) { Got.push_back(place ? place->id : -1); }});
  }

  AssetFolder Assets;
  std::vector<int> Got;
};

TEST_F(AssetAddressTest, AnAssetIsCachedUntilItIsUnloaded) {
  Assets.Write("addressed/well.json", R"({"id": 7})");
  Ask("well");
  Ask("well");
  Ask("nowhere");
  EXPECT_THAT(Got, ElementsAre());
  World->Run(0.1);
  EXPECT_EQ(TakeErrors().size(), 1u);
  // No frame runs before the check, so this answer comes straight from the cache, unlike the first
  // three.
  Ask("well");
  EXPECT_THAT(std::exchange(Got, {}), ElementsAre(7, 7, -1, 7));

  AssetAddressManager::UnLoadAsset({"well"});
  Assets.Write("addressed/well.json", R"({"id": 8})");
  Engine::Resources::ReleaseUnused();
  Ask("well");
  World->Run(0.1);
  EXPECT_THAT(Got, ElementsAre(8)) << "the old asset was released although it had been requested twice";
}

}  // namespace
