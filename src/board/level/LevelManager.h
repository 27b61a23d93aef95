#pragma once
#include <memory>
#include <string>
#include <vector>

#include "board/items/Shared.h"
#include "board/level/Level.h"
#include "board/level/LevelInfos.h"
#include "foundation/managers/ManagerBase.h"

class BoardCell;
enum class DamageType : int;
struct PieceMeta;

// Holds the order of the levels and owns the one that is being played.
class LevelManager : public ManagerBase<LevelManager> {
 public:
  static constexpr const char* LevelInfosAssetPath = "LevelInfos";

  // Set by the template of the game's scene.
  bool isDebugMode = false;  // plays the test level
  bool isPlayNewLevelElementTutorial = false;
  int newLevelElementTutorialUsageIndex = 0;
  std::string newLevelElementTutorialLevels;
  std::string testLevel;  // a record as text
  bool generateSamePiece = false;
  PieceType pieceTypeToGenerate = {};
  int PoolDataCalculationLevelCoverage = 3;

  // The id of the current level's tweens and the group of its delayed calls. They end with the level.
  static inline int LevelUniqueId = 0;
  static inline bool IsActiveLoseStreakManipulation = true;

  static int LastWonLevelGoldGain() { return _lastWonLevelGoldGain; }
  static void SetLastWonLevelGoldGain(int goldGain) { _lastWonLevelGoldGain = goldGain; }
  static LevelDifficulty LastWonLevelDifficulty() { return _lastWonLevelDifficulty; }
  static void SetLastWonLevelDifficulty(LevelDifficulty difficulty) { _lastWonLevelDifficulty = difficulty; }
  static int LastWonLevelStarGain() { return _lastWonLevelStarGain; }
  static void SetLastWonLevelStarGain(int starGain) { _lastWonLevelStarGain = starGain; }

  Ref<Level> CurrentLevel() const { return _currentLevel.get(); }

  // Choice of the level.
  void LoadLevels();
  void CreateLevel(const std::string& levelId = {});  // empty: the player's next one
  int GetLevelCount() const { return static_cast<int>(_levelIdOrder.size()); }
  int GetNumberOf(const std::string& id) const;  // its place in the order, from 1; 0: it is in none
  bool HasLevel(const std::string& id) const { return _levelInfos->Contains(id); }
  bool IsFinishedNormalLevels() const;
  void PrepareEndlessLeagueLevels();
  std::string GetLevelIdForEndless() const;
  std::vector<std::shared_ptr<Level>> GetNextPoolDataCoverageLevels();
  std::shared_ptr<Level> GetCachedLevelForPoolDataCoverage(const std::string& levelId);

  // Queries and updates during play.
  Shared<PieceMeta> GetNextPieceMeta(int columnIndex, int& health);  // empty: nothing falls into this column
  void IncreaseMissionCompleteBlockRequestCount() { ++_missionCompleteBlockRequestCount; }
  void DecreaseMissionCompleteBlockRequestCount();
  bool IsMissionCompleteBlocked() const { return _missionCompleteBlockRequestCount > 0; }
  bool HasOpenMission() const;
  Ref<LevelMission> TryGetLevelMission(int targetId, int& index) const;  // -1 and empty: no mission wants it
  bool IsAnyActiveMissionWithItem(int itemId) const;
  bool CanFinishTargetMission(int metaId) const;
  bool CanPlaceBooster(const BoardCell& boardCell) const;
  bool IsCurrentLevelPropellerTutorial() const;
  int GetDefaultGoldGainOnLevel() const;
  bool IsCurrentLevelSuperPowerUnlockLevel() const;

  void CompleteLevel_TestMethod();
  // Makes a given level the current one, under the id "-1".
  Ref<Level> GetLevelWithTestTxt(std::shared_ptr<Level> level);

  void OnCreated() override;
  void OnStarted() override;

 protected:
  void Initialize() override;
  void ResetStaticVariables() override;

 private:
  const std::string& GetLevelIdInOrder(int number) const;  // from 0; wraps around after the last level
  const std::string& GetLevelIdForPlayer() const;
  std::string ChooseNextLevelId();
  std::shared_ptr<Level> ReadLevel(const std::string& levelId) const;
  std::shared_ptr<Level> ReadTestLevel() const;
  void AdaptMoves();
  void UpdateRandomGroupDictionary();
  void CheckAndAddAutoMissions(Level& level);
  int ChooseNextPiece(int columnIndex, int& health, bool& isFixed);
  void OnItemExploded(int itemId, int damageId, DamageType damageType, Vec3 position);
  void OnItemExplosionRecovered(int itemId, int damageId, DamageType damageType, Vec3 position);
  void OnMissionCountRequested(const CellMeta& target, int amount);
  void OnEndlessLeagueDataFetched();

  static inline int _lastWonLevelGoldGain = 0;
  static inline LevelDifficulty _lastWonLevelDifficulty = {};
  static inline int _lastWonLevelStarGain = 0;

  std::shared_ptr<Level> _currentLevel;
  std::shared_ptr<LevelInfos> _levelInfos;
  std::vector<std::string> _levelIdOrder, _endlessFirstLevelIds, _endlessCycleLevelIds;
  bool _isEndlessLeagueLevelIdOrderFetchedFromBackend = false;
  std::vector<int> _extraPieceIndexes;     // by column
  std::vector<int> _missingMissionPieces;  // reused, so that spawning allocates nothing
  int _tutorialMetaIndex = 0;
  int _missionCompleteBlockRequestCount = 0;
  Engine::OrderedMap<int, int> _randomGroupsDict;  // the colour of each random group
  std::vector<std::pair<std::string, std::shared_ptr<Level>>> _cachedLevelListForPoolDataCoverage;

  BOOST_DESCRIBE_CLASS(LevelManager, (Component),
                       (isDebugMode, isPlayNewLevelElementTutorial, newLevelElementTutorialUsageIndex,
                        newLevelElementTutorialLevels, testLevel, generateSamePiece, pieceTypeToGenerate,
                        PoolDataCalculationLevelCoverage),
                       (), ())
};
