/*
 * Loads item metas from resource folders, indexes them by id and answers look-ups. Reload fills
 * the public dictionaries, letting a theme replace some of the defaults, and ListAll then derives
 * the sprite and meta lists from them. ChooseMissionSprites adjusts the mission sprites for one
 * level on top of that. The state is static and shared, and after a direct change to a dictionary
 * the derived lists are stale until ListAll runs again.
 */
#include "board/items/MetaManager.h"

#include <map>

#include "board/grid/LinkRules.h"
#include "board/items/ItemUtils.h"
#include "board/items/ThemeManager.h"
#include "board/level/Level.h"
#include "engine/assets/Resources.h"
#include "foundation/config/RemoteConfigs.h"

namespace Utils = Game::Common::Utils;

namespace {

template <class Meta>
using Metas = MetaManager::ById<Shared<Meta>>;

// A theme replaces metas and never adds any.
template <class Meta>
void Load(Metas<Meta>& metas, const char* defaultFolder, const std::string& themeFolder) {
  metas.clear();
  // When two defaults share an id, the one read later wins.
  for (const auto& meta : Engine::Resources::LoadAll<Meta>(defaultFolder)) metas.insert_or_assign(meta->ItemId(), meta);
  if (themeFolder.empty()) return;
  for (const auto& meta : Engine::Resources::LoadAll<Meta>(themeFolder))
    if (const auto known = metas.find(meta->ItemId()); known != metas.end()) known->second = meta;
}

template <class Meta>
Shared<Meta> Find(const Metas<Meta>& metas, int id) {
  const auto found = metas.find(id);
  return found == metas.end() ? nullptr : found->second;
}

}  // namespace

void MetaManager::Reload() {
  const Shared<ThemeInformation> theme = ThemeManager::Instance()->GetCurrentThemeInformation();
  // The same theme object means that there is nothing to do; without a theme the metas are read
  // afresh on every call.
  if (theme && theme == _lastLoadedTheme) return;
  const ThemeInformation& folders = theme ? *theme : ThemeInformation();

  Load(PieceMetasDict, ThemeManager::DefaultPieceMetaFolderPathName, folders.CustomPieceMetaFolderPathName());
  Load(ObstacleMetasDict, ThemeManager::DefaultObstacleMetaFolderPathName, folders.CustomObstacleMetaFolderPathName());
  Load(ShieldMetasDict, ThemeManager::DefaultShieldMetaFolderPathName, folders.CustomShieldMetaFolderPathName());
  Load(NavigationMetasDict, ThemeManager::DefaultNavigationMetaFolderPathName,
       folders.CustomNavigationMetaFolderPathName());
  // Missions come from the default folder only, so a theme cannot replace them.
  MissionMetasDict.clear();
  ItemIdsToMissionMetasIdsDict.clear();
  for (const auto& meta : Engine::Resources::LoadAll<MissionMeta>(ThemeManager::DefaultMissionMetaFolderPathName)) {
    const int id = static_cast<int>(meta->missionType);
    MissionMetasDict.insert_or_assign(id, meta);
    // An item belongs to one mission at most: a later mission with the same target takes it over.
    for (const int target : meta->missionTargetIds) ItemIdsToMissionMetasIdsDict.insert_or_assign(target, id);
  }
  ListAll();
  _lastLoadedTheme = theme;
}

void MetaManager::ListAll() {
  _sprites.clear();
  _missionSprites.clear();
  _cellMetas.clear();
  _shieldMetas.clear();
  const auto show = [](const auto& metas) {
    for (const auto& [id, meta] : metas) {
      // Sprites run from health 1 upward, so the last is the look at full health. An item without
      // any gets no entry in _sprites.
      if (meta->sprites.empty())
        Log::Error("The item {} has no sprite", id);
      else
        _sprites.emplace(id, meta->sprites.back());
      _missionSprites.emplace(id, meta->missionSprite);
    }
  };
  show(PieceMetasDict);
  show(ObstacleMetasDict);
  show(ShieldMetasDict);
  for (const auto& [id, meta] : NavigationMetasDict) {
    _sprites.emplace(id, meta->visualSprite);
    _missionSprites.emplace(id, meta->visualSprite);
  }
  for (const auto& [id, meta] : MissionMetasDict) _missionSprites.emplace(id, meta->missionSprite);

  for (const auto& [id, meta] : PieceMetasDict) _cellMetas.push_back(meta);
  for (const auto& [id, meta] : ObstacleMetasDict) _cellMetas.push_back(meta);
  for (const auto& [id, meta] : ShieldMetasDict) _shieldMetas.push_back(meta);
}

void MetaManager::ChooseMissionSprites(const Level& level) {
  ListAll();                                 // forgets the choice for the last level
  std::map<int, std::map<int, int>> counts;  // by item and health
  std::map<int, int> highestCounts;
  const auto add = [&](int id, std::optional<int> health) {
    const Shared<ItemMeta> meta = TryGetItemMeta(id);
    // Items with a mission picture of their own are left out. So is id 0, which stands for an
    // absent piece or obstacle, as it has no meta.
    if (!meta || meta->sprites.empty() || !(meta->missionSprite == meta->sprites.back())) return;
    // No stated health means full health; with 3 sprites, health 5 counts as 3.
    const int shown = std::clamp(health.value_or(meta->maxHealth), 1, static_cast<int>(meta->sprites.size()));
    // Take healths 3, 1, 1: the 3 reaches a count of 1 and sets the third sprite, the first 1 only
    // ties, and the second 1 reaches 2 and sets the first sprite. On a tie the earlier leader
    // stays. Counts rise by one, so raising the highest by one keeps it exact.
    if (++counts[id][shown] <= highestCounts[id]) return;
    ++highestCounts[id];
    _missionSprites.insert_or_assign(id, meta->sprites[static_cast<std::size_t>(shown - 1)]);
  };
  for (const auto& cell : level.boardCellMetas) {
    add(cell->pieceId.value_or(0), cell->health);
    add(cell->obstacleId.value_or(0), cell->health);
    for (const ShieldInfo& shield : cell->shieldInfos) add(static_cast<int>(shield.shieldType), shield.health);
  }
}

void MetaManager::ResetStaticVariables() {
  PieceMetasDict.clear();
  ObstacleMetasDict.clear();
  ShieldMetasDict.clear();
  NavigationMetasDict.clear();
  MissionMetasDict.clear();
  ItemIdsToMissionMetasIdsDict.clear();
  // With the dictionaries empty this clears the derived lists. Forgetting the theme then makes the
  // next Reload read the metas even if the theme is the same.
  ListAll();
  _lastLoadedTheme = nullptr;
}

Shared<PieceMeta> MetaManager::TryGetPieceMeta(int id) {
  const bool isRainbow = RemoteConfigs::RainbowBlasterIsActive && BoardUtils::IsItemIdColorBlaster(id);
  return Find(PieceMetasDict, isRainbow ? static_cast<int>(PieceType::RainbowBlaster) : id);
}
Shared<ObstacleMeta> MetaManager::TryGetObstacleMeta(int id) { return Find(ObstacleMetasDict, id); }
Shared<ShieldMeta> MetaManager::TryGetShieldMeta(int id) { return Find(ShieldMetasDict, id); }
Shared<NavigationMeta> MetaManager::TryGetNavigationMeta(int id) { return Find(NavigationMetasDict, id); }
Shared<MissionMeta> MetaManager::TryGetMissionMeta(int id) { return Find(MissionMetasDict, id); }

Shared<CellMeta> MetaManager::TryGetCellMeta(int id) {
  if (Utils::IsItemIdPiece(id)) return TryGetPieceMeta(id);
  if (Utils::IsItemIdObstacle(id)) return TryGetObstacleMeta(id);
  return nullptr;
}

Shared<ItemMeta> MetaManager::TryGetItemMeta(int id) {
  if (Utils::IsItemIdShield(id)) return TryGetShieldMeta(id);
  // Ids outside the known ranges, such as a mission's 5001, fall through to TryGetCellMeta and end
  // as null.
  if (id >= 4000 && id <= 4999) return TryGetNavigationMeta(id);
  return TryGetCellMeta(id);
}

int MetaManager::GetCustomMissionIdWithItemId(int itemId) {
  const auto found = ItemIdsToMissionMetasIdsDict.find(itemId);
  return found == ItemIdsToMissionMetasIdsDict.end() ? -1 : found->second;
}
