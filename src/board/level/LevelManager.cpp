/*
 * Sets up the level manager and answers questions about the level in play. The level infos load
 * asynchronously, and the manager counts as initialized once they have arrived; until then
 * LoadLevels refuses to run. The signals connected on creation and on start lead to the handlers
 * that update the endless order and the missions. Queries that read _currentLevel do so without a
 * check, so they need a level to exist, while CurrentDifficulty also answers without one.
 */
#include "board/level/LevelManager.h"

#include "board/grid/BoardCell.h"
#include "board/level/CurrentDifficulty.h"
#include "board/pieces/Piece.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/assets/Resources.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/ObstacleSignals.h"
#include "foundation/utils/Lists.h"
#include "guidance/tutorials/TutorialMetas.h"
#include "player/GlobalSaveData.h"

ENGINE_COMPONENT(LevelManager);

void LevelManager::OnCreated() {
  ManagerBase::OnCreated();
  // Asked after the base call; an object that is not the instance must not rebuild the endless
  // order as well.
  if (IsInstance())
    Signals::Get<EndlessLeagueDataFetched>().AddListener(this, &LevelManager::OnEndlessLeagueDataFetched);
}

void LevelManager::OnStarted() {
  Signals::Get<ItemExploded>().AddListener(this, &LevelManager::OnItemExploded);
  Signals::Get<ConnectItemsGameModeItemExplosionRecovered>().AddListener(this, &LevelManager::OnItemExplosionRecovered);
  Signals::Get<LevelMissionUpdateCountRequest>().AddListener(this, &LevelManager::OnMissionCountRequested);
}

void LevelManager::Initialize() {
  Engine::Resources::LoadLater<LevelInfos>(LevelInfosAssetPath,
                                           {this, [this](const std::shared_ptr<LevelInfos>& levelInfos) {
                                              // Stored before completion is reported, since
                                              // LoadLevels reads it as soon as IsInitialized
                                              // holds.
                                              _levelInfos = levelInfos;
                                              SetInitializationCompleted();
                                            }});
}

// Statics outlive the manager object, so each one is put back by hand. A new static needs its line
// here too.
void LevelManager::ResetStaticVariables() {
  LevelUniqueId = 0;
  IsActiveLoseStreakManipulation = true;
  _lastWonLevelGoldGain = _lastWonLevelStarGain = 0;
  _lastWonLevelDifficulty = LevelDifficulty::N;
}

template <class Meta>
static bool HasTutorial(const Level& level) {
  // The cast also accepts classes derived from Meta.
  return std::any_of(level.tutorialMetas.begin(), level.tutorialMetas.end(),
                     [](const auto& meta) { return dynamic_cast<const Meta*>(meta.get()) != nullptr; });
}

LevelDifficulty CurrentDifficulty() {
  const Ref<LevelManager>& levels = LevelManager::Instance();
  return levels && levels->CurrentLevel() ? levels->CurrentLevel()->difficulty : LevelDifficulty::N;
}

bool LevelManager::IsCurrentLevelPropellerTutorial() const { return HasTutorial<PropellerTM>(*_currentLevel); }

int LevelManager::GetDefaultGoldGainOnLevel() const {
  switch (_currentLevel->difficulty) {
    case LevelDifficulty::N:
    case LevelDifficulty::M: return RemoteConfigs::NormalDifficultyCoinReward;
    case LevelDifficulty::H: return RemoteConfigs::HardDifficultyCoinReward;
    case LevelDifficulty::VH: return RemoteConfigs::VeryHardDifficultyCoinReward;
    case LevelDifficulty::CI: return 0;
    case LevelDifficulty::B: break;
  }
  // A bonus level pays one coin for each collected item, as its missions count upwards: counts of
  // 12 and 5 give 17.
  int coins = 0;
  for (const auto& mission : _currentLevel->missions) coins += mission->count;
  return coins;
}

bool LevelManager::IsCurrentLevelSuperPowerUnlockLevel() const {
  // Goes by the player's saved progress, not by _currentLevel, so a test level does not change the
  // answer.
  const int level = GlobalSaveData::_level;
  return level == RemoteConfigs::TileBreakerUnlockLevel || level == RemoteConfigs::RowBreakerUnlockLevel ||
         level == RemoteConfigs::ColumnBreakerUnlockLevel;
}

bool LevelManager::CanPlaceBooster(const BoardCell& boardCell) const {
  // An inactive cell is not asked for its piece. The null it yields here ends the condition below
  // before anything is dereferenced.
  const Piece* piece = boardCell.IsActive() ? boardCell.Piece() : nullptr;
  return piece && piece->IsBasicOrCoin() && !boardCell.HasAnyHidingShield() &&
         !Game::Common::Contains(_currentLevel->nonBoosterAndWinStreakPlaceableCellLocations, piece->Location);
}
