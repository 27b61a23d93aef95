/*
 * Checks the metas of the items, which are records that MetaManager looks up by id, and the themes
 * that replace them. The first tests use the shipped records: their completeness, pictures,
 * sounds, skins and damage masks. The theme tests write small records into an AssetFolder,
 * register a ThemeInformation under an index and switch to it through ThemeManager, after which
 * the look-ups give the new metas. The switches in RemoteConfigs and ThemeRemoteSettings are
 * static, so they are set before the look-up or event that reads them.
 */
#include <set>

#include "board/LevelTest.h"
#include "board/effects/skeletons/SpineTypes.h"
#include "board/grid/BoardLooks.h"
#include "board/items/ItemTypeMapped.h"
#include "board/items/ItemUtils.h"
#include "board/items/ThemeManager.h"
#include "board/pool/PoolDataContainer.h"
#include "engine/data/EnumWords.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/config/ThemeRemoteSettings.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "support/AssetFolder.h"
#include "support/LevelRows.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class MetaTest : public LevelTest {
 protected:
  // An item without sounds passes; a sound that is listed must have its clip.
  static void ExpectSounds(const std::vector<AudioMeta>& sounds) {
    for (const AudioMeta& sound : sounds) {
      EXPECT_TRUE(sound.audioData.clip);
    }
  }
};

TEST_F(MetaTest, EveryItemHasAMeta) {
  const auto& codes = Engine::EnumNames<ItemTypeMapped>();
  for (std::size_t i = 0; i < codes.Count; ++i) {
    const int id = static_cast<int>(codes.First[i].Value);
    // Ids up to 6 are no items. Those between 6 and 5000 need an item meta, those above 5000 a
    // mission meta.
    if (id > 6 && id < 5000) {
      EXPECT_TRUE(MetaManager::TryGetItemMeta(id)) << codes.First[i].Word;
    }
    if (id > 5000) {
      EXPECT_TRUE(MetaManager::TryGetMissionMeta(id)) << codes.First[i].Word;
    }
  }
  const std::size_t randomPieces = 6;  // these and None are no items
  // The sizes are compared for equality, so a surplus meta fails as well as a missing one. The
  // piece types lose seven names, None and the random ones; the obstacle types lose only None.
  EXPECT_EQ(MetaManager::PieceMetasDict.size(), Engine::EnumNames<PieceType>().Count - randomPieces - 1);
  EXPECT_EQ(MetaManager::ObstacleMetasDict.size(), Engine::EnumNames<ObstacleType>().Count - 1);

  // While this is on, 1012 resolves to the meta of 1037, as LookUps shows.
  RemoteConfigs::RainbowBlasterIsActive = false;
  const auto check = [&](const ItemMeta& meta) {
    SCOPED_TRACE(meta.ItemId());
    // An id without an entry makes at() throw, so a missing picture fails the test just as an
    // empty one does.
    EXPECT_TRUE(MetaManager::ItemIdsToSpritesDict().at(meta.ItemId()));
    EXPECT_TRUE(MetaManager::ItemIdsToMissionSpritesDict().at(meta.ItemId()));
    ExpectSounds(meta.DamageAudioMetas);
    ExpectSounds(meta.DestroyAudioMetas);
  };
  for (const auto& meta : MetaManager::GetAllCellMetas()) check(*meta);
  for (const auto& meta : MetaManager::GetAllShieldMetas()) check(*meta);
}

// The three missions are the same in each case, so only the cells can change the picture.
TEST_F(MetaTest, AGoalLooksLikeMostOfItsItemsInTheLevel) {
  const auto pictureOf = [](const std::string& cells, int itemId) {
    const auto level = LevelJson::DeserializeLevelFromLevelJson(LevelFromRows({cells}, "3_OB,3_SG,3_LBu"));
    MetaManager::ChooseMissionSprites(*level);
    return MetaManager::ItemIdsToMissionSpritesDict().at(itemId).Name();
  };
  const int box = static_cast<int>(ObstacleType::Box), grass = static_cast<int>(ShieldType::Grass);
  EXPECT_EQ(pictureOf("OB%3 OB%1 OB%1", box), "items/box-1");
  // A box without a health has the full one, 3. Here two boxes of 3 outnumber one of 1, while in
  // the case before two of 1 outnumber one of 3. With no box on the board the picture is that of
  // full health.
  EXPECT_EQ(pictureOf("OB%3 OB OB%1", box), "items/box-3");
  EXPECT_EQ(pictureOf("G G G", box), "items/box-3");
  EXPECT_EQ(pictureOf("G_SG%1 G_SG%1 G_SG", grass), "items/grass-1");
  EXPECT_EQ(pictureOf("LBu LBu LBu", static_cast<int>(PieceType::LightBulb)), "items/light-bulb-1") << "a lit one";
}

// These items share one skeleton, so only their skins tell them apart.
TEST_F(MetaTest, ItemsThatShareASkeletonHaveDifferentSkins) {
  // An item without a skin enters as an empty name, so at most one such item may use a given
  // skeleton. Items without a skeleton are skipped.
  std::set<std::pair<SpineAnimationType, std::string>> looks;
  for (const auto& meta : MetaManager::GetAllCellMetas())
    if (const auto figure = BoardUtils::GetSpineAnimationForCellType(meta->ItemId());
        figure != SpineAnimationType::None) {
      EXPECT_TRUE(looks.emplace(figure, meta->hasSpineSkin ? meta->spineSkinName : "").second) << meta->ItemId();
    }
}

TEST_F(MetaTest, ItemsAcceptTheirDamageTypes) {
  // Each mask is a set of bits, compared exactly, so a type too many fails like one too few. 1015
  // accepts nothing; 1009 has 135166, which is 135162 of 1004 plus the bit 4.
  const std::map<int, int> masks{{1004, 135162}, {1009, 135166}, {1015, 0},      {1018, 262136}, {1019, 151544},
                                 {3009, 143352}, {1021, 139256}, {1041, 167928}, {3012, 200696}, {2001, 135166}};
  for (const auto& [id, mask] : masks)
    EXPECT_EQ(static_cast<int>(MetaManager::TryGetItemMeta(id)->acceptableDamageType), mask) << id;
}

TEST_F(MetaTest, LookUps) {
  EXPECT_EQ(MetaManager::TryGetPieceMeta(1012)->ItemId(), 1037);  // uses the rainbow blaster's meta
  RemoteConfigs::RainbowBlasterIsActive = false;
  EXPECT_EQ(MetaManager::TryGetPieceMeta(1012)->ItemId(), 1012);
  // 2001 has an item meta, as the masks above show, but it is a shield and so no cell meta.
  EXPECT_FALSE(MetaManager::TryGetCellMeta(2001));
  EXPECT_FALSE(MetaManager::TryGetCellMeta(4001));
  EXPECT_FALSE(MetaManager::TryGetItemMeta(1029));
  // An item with a custom mission gives that mission's id, and one without gives -1.
  EXPECT_EQ(MetaManager::GetCustomMissionIdWithItemId(1022), 5002);
  EXPECT_EQ(MetaManager::GetCustomMissionIdWithItemId(1022 + 5), -1);
}

TEST_F(MetaTest, AThemeReplacesMetasAndAddsNone) {
  const AssetFolder assets;
  // The names in the default folder decide what a theme may replace. Green is there, so its record
  // in the other folder is taken. Red is only in the other folder and is left out, which makes the
  // size 1 at the end.
  assets.Write("Themes/DefaultPieceMetas/Green.json", "{}");  // a meta that was read earlier is unchanged
  const auto piece = [](const char* type) {
    return Format(R"({"$type": "GenericPieceMeta", "pieceType": "{}", "maxHealth": 7, "sprites": ["pieces/red"]})",
                  type);
  };
  assets.Write("Themes/Other/Green.json", piece("Green"));
  assets.Write("Themes/Other/Red.json", piece("Red"));

  ThemeManager& themes = *ThemeManager::Instance();
  const auto theme = std::make_shared<ThemeInformation>();
  theme->customPieceMetaFolderPathName = "Other";
  themes.themeDictionary[1] = theme;
  // No theme is registered under 2, so the current one stays.
  themes.UpdateThemeIndexFromDebugOptions(2);
  EXPECT_EQ(themes.ThemeId(), 0);
  themes.UpdateThemeIndexFromDebugOptions(1);
  EXPECT_EQ(themes.ThemeId(), 1);
  EXPECT_EQ(MetaManager::TryGetPieceMeta(1001)->maxHealth, 7);
  EXPECT_EQ(MetaManager::PieceMetasDict.size(), 1u);
}

// A record decides what its item is: no list in the code knows the item.
TEST_F(MetaTest, ARecordNamesAllThatItsItemNeeds) {
  const AssetFolder assets;
  // The empty default record makes the vault an item that the theme can replace.
  assets.Write("Themes/DefaultObstacleMetas/Vault.json", "{}");
  assets.Write("Themes/Other/Vault.json",
               R"({"$type": "ObstacleMeta", "obstacleType": "Vault", "component": "CageObstacle", "skeleton": "Bomb",
                   "levelData": "SoilObstacleExtraBase", "parts": {"BoxObstacle": 7}, "sprites": ["items/vault-1"]})");
  ThemeManager& themes = *ThemeManager::Instance();
  const auto theme = std::make_shared<ThemeInformation>();
  theme->customObstacleMetaFolderPathName = "Other";
  themes.themeDictionary[1] = theme;
  themes.UpdateThemeIndexFromDebugOptions(1);

  const int id = static_cast<int>(ObstacleType::Vault);
  const Shared<ObstacleMeta> meta = MetaManager::TryGetObstacleMeta(id);
  EXPECT_EQ(Game::Common::Utils::GetTypeForItemMeta(meta.get()), "CageObstacle");
  EXPECT_EQ(BoardUtils::GetSpineAnimationForCellType(id), SpineAnimationType::Bomb);

  LevelJson json = Small(R"(OV@{"soilGroupId":4},3/X)");
  const std::string text = *json.boardCellMetas;
  const Level& level = *Play(json);
  // The record's "levelData" names the class that reads the data of the cell, so the text after
  // "OV@" must arrive as a SoilObstacleExtraBase.
  const auto* soil = dynamic_cast<const SoilObstacleExtraBase*>(level.boardCellMetas.front()->extra.get());
  ASSERT_TRUE(soil);
  EXPECT_EQ(soil->soilGroupId, 4);
  EXPECT_THAT(*LevelJson::SerializeLevelToLevelJson(level, {}).boardCellMetas, HasSubstr(text));

  PoolDataContainer sizes;
  // One vault needs one object of its component, and seven of the box component, because "parts"
  // asks for 7 with each vault: 1 x 7.
  sizes.UpdatePoolData({{meta, 1}}, {});
  EXPECT_EQ(sizes.GetTypePoolInformations().at("CageObstacle").initialGenerationCount, 1);
  EXPECT_EQ(sizes.GetTypePoolInformations().at("BoxObstacle").initialGenerationCount, 7);
}

TEST_F(MetaTest, TheRemoteThemeIsTakenOnceItHasArrived) {
  ThemeManager& themes = *ThemeManager::Instance();
  const Shared<PieceMeta> before = MetaManager::TryGetPieceMeta(1001);
  // The id has to be set before loading completes, since that event makes the manager read it. As
  // there is no theme 9, an error is logged and both theme and metas stay.
  ThemeRemoteSettings::ThemeId = 9;
  Engine::Loop::Of<RemoteConfigManager>().SetLoadingCompleted();
  EXPECT_EQ(themes.ThemeId(), 0);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("no theme 9")));
  EXPECT_EQ(MetaManager::TryGetPieceMeta(1001), before);
}

TEST_F(MetaTest, Backgrounds) {
  ThemeManager& themes = *ThemeManager::Instance();
  const Engine::Sprite first = themes.GetCurrentThemeGameplayCellBackgroundSprite();
  themes.backgroundInformationList.push_back({Engine::Sprite::Find("board/cell-dark"), Color()});
  // An index past the end wraps round. With the added background there are two, so 5 leads to 1,
  // the new one, and 4 leads to 0, the first.
  themes.UpdateBackgroundSpriteIndexFromDebugOptions(5);
  EXPECT_EQ(themes.GetCurrentThemeGameplayCellBackgroundSprite(), Engine::Sprite::Find("board/cell-dark"));
  themes.UpdateBackgroundSpriteIndexFromDebugOptions(4);
  EXPECT_EQ(themes.GetCurrentThemeGameplayCellBackgroundSprite(), first);
}

}  // namespace
