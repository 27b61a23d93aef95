/*
 * Loads small JSON assets by path and by address and checks who shares them, what is logged when
 * they are bad and when callbacks arrive. Each test writes its own files into a folder for assets
 * and loads them as Meta, whose fields are read through its description. Assets stay shared while
 * something holds them; results that come later arrive only as the world steps, and only for
 * owners that still exist.
 */
#include "engine/assets/AddressedAssets.h"
#include "engine/assets/Resources.h"
#include "engine/data/Record.h"
#include "support/AssetFolder.h"
#include "support/EngineTest.h"

using namespace Engine;
using testing::ElementsAre;

namespace {

struct Meta {
  virtual ~Meta() = default;
  int id = 0;
  std::shared_ptr<Meta> other;
  BOOST_DESCRIBE_CLASS(Meta, (), (id, other), (), ())
};
struct BoxMeta : Meta {
  int lid = 1;
  BOOST_DESCRIBE_CLASS(BoxMeta, (Meta), (lid), (), ())
};
// Without this the "$type" in a file could not lead from Meta to BoxMeta.
const RegisterKind<Meta, BoxMeta> box("BoxMeta");

class ResourceTest : public EngineTest {
 protected:
  AssetFolder Assets;
};

TEST_F(ResourceTest, TheSamePathGivesTheSameObjectWhileItIsHeld) {
  Assets.Write("items/b.json", R"({"id": 2, "other": "items/a"})");
  Assets.Write("items/a.json", R"({"$type": "BoxMeta", "id": 1})");
  Assets.Write("items/more/c.json", R"({"id": 3, "other": {"id": 4}})");
  auto all = Resources::LoadAll<Meta>("items");
  // The result is ordered by path and includes folders within the folder: items/a, items/b,
  // items/more/c.
  ASSERT_EQ(all.size(), 3u);
  EXPECT_EQ(all[0]->id, 1);
  EXPECT_EQ(dynamic_cast<BoxMeta&>(*all[0]).lid, 1);
  EXPECT_EQ(all[1]->other, all[0]);
  // A loaded asset is written as its path, not as its contents.
  EXPECT_EQ(WriteJson(all[1]), R"("items/b")");

  // A deep copy goes on sharing what is an asset of its own, as items/a is, but copies an object
  // written inside its owner, like the one with id 4.
  const Meta copy = DeepCopy(*all[1]), other = DeepCopy(*all[2]);
  EXPECT_EQ(copy.other, all[0]);
  EXPECT_NE(other.other, all[2]->other);
  EXPECT_EQ(other.other->id, 4);

  // The changed id shows which object a later Load gives: 20 is the one in memory, 2 is a fresh
  // one from the file.
  all[1]->id = 20;
  all = {all[1]};
  Resources::ReleaseUnused();
  EXPECT_EQ(Resources::Load<Meta>("items/b")->id, 20);
  all[0]->other = nullptr;
  all.clear();
  Resources::ReleaseUnused();
  EXPECT_EQ(Resources::Load<Meta>("items/b")->id, 2);
}

TEST_F(ResourceTest, MissingOrInvalidAssetsAreLoggedOnce) {
  Assets.Write("half.json", R"({"id": 5, "other": "none"})");
  Assets.Write("wrong.json", R"({"id": "x"})");
  Assets.Write("circle.json", R"({"id": 6, "other": "circle"})");
  // A bad reference costs only that field, so the id is still read. A wrong value in a field, as
  // in the next file, makes the whole load fail.
  EXPECT_EQ(Resources::Load<Meta>("half")->id, 5);
  EXPECT_THAT(TakeErrors(), ElementsAre("half.json: other: there is no asset none"));
  EXPECT_FALSE(Resources::Load<Meta>("wrong"));
  EXPECT_THAT(TakeErrors(), ElementsAre("wrong.json: id: expected a whole number, found \"x\""));
  EXPECT_EQ(Resources::Load<Meta>("circle")->id, 6);
  EXPECT_THAT(TakeErrors(), ElementsAre("circle.json: other: the asset circle is part of itself"));
  EXPECT_FALSE(Resources::LoadText("names"));
  EXPECT_THAT(TakeErrors(), ElementsAre("there is no text names"));
}

TEST_F(ResourceTest, LoadLaterSkipsDestroyedOwners) {
  Assets.Write("a.json", R"({"id": 1})");
  struct Owner : Tracked {
    int* Id;
    void Take(const std::shared_ptr<Meta>& meta) { *Id += meta->id; }
  };
  int id = 0;
  Owner stays;
  auto goes = std::make_unique<Owner>();
  // Both owners add to the same number outside themselves, so it can be read after one is gone. It
  // would be 2 if both were called.
  stays.Id = goes->Id = &id;
  Resources::LoadLater<Meta>("a", {&stays, &Owner::Take});
  Resources::LoadLater<Meta>("a", {goes.get(), &Owner::Take});
  goes.reset();
  EXPECT_EQ(id, 0);
  World->Step(0.1f);
  EXPECT_EQ(id, 1);
}

TEST_F(ResourceTest, AnAddressedAssetIsDownloadedOnce) {
  Assets.Write("addressed/scene.json", R"({"id": 7})");
  const AssetReference scene{"scene"};
  AddressedAssets& assets = AddressedAssets::Current();
  struct Owner : Tracked {
    std::vector<int> Ids;
    // On failure -1 is noted and the asset is not touched.
    void Take(bool success, const std::shared_ptr<Meta>& meta) { Ids.push_back(success ? meta->id : -1); }
  } owner;
  const auto loadFor = [&](double seconds) {
    AddressedAssets::Load<Meta>(scene, {&owner, &Owner::Take});
    World->Run(seconds, 0.5f);
    return std::exchange(owner.Ids, {});
  };
  assets.Outside = {.Delay = 2, .IsReachable = false, .Sizes = {{"scene", 100}}};
  // The answer takes 2 s, so after 1.5 s there is neither success nor failure. One more second
  // brings the failure.
  EXPECT_THAT(loadFor(1.5), ElementsAre());
  World->Run(1, 0.5f);
  EXPECT_THAT(std::exchange(owner.Ids, {}), ElementsAre(-1));
  EXPECT_EQ(AddressedAssets::DownloadSize(scene), std::nullopt);

  assets.Outside.IsReachable = true;
  // The size is not known at once. This call asks for it, and the one after the wait gets the
  // answer.
  AddressedAssets::DownloadSize(scene);
  World->Run(2.5, 0.5f);
  EXPECT_EQ(AddressedAssets::DownloadSize(scene), 100);
  EXPECT_THAT(loadFor(2.5), ElementsAre(7));
  AddressedAssets::Release(scene);
  // Releasing the asset keeps the download, so nothing is left to fetch and the next load needs no
  // 2 s.
  EXPECT_EQ(AddressedAssets::DownloadSize(scene), 0);
  EXPECT_THAT(loadFor(0.5), ElementsAre(7));
}

}  // namespace
