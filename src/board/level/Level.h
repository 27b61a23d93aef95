#pragma once
#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "board/items/Shared.h"
#include "board/level/BoardCellMeta.h"
#include "board/level/LevelMission.h"
#include "board/level/SpawnRules.h"
#include "foundation/enums/LevelDifficulty.h"
#include "guidance/tutorials/TutorialBase.h"

class Item;
struct CellMeta;
struct DiffInfo;

// The level that is being played: its record and the state that play has changed since.
class Level : public Tracked {
 public:
  static constexpr int MostMoves = 9999;  // the end of a won level handles each move that is left

  std::string id;
  LevelDifficulty difficulty = {};
  Vec2Int boardSize;  // columns, rows
  int maxMoveCount = 0;
  std::vector<std::shared_ptr<LevelMission>> missions;
  std::vector<PieceWeight> defaultPieceWeights;
  std::vector<std::shared_ptr<BoardCellMeta>> boardCellMetas;
  std::vector<std::string> extraPieces;
  std::vector<ColumnRule> columnRules;
  std::vector<std::shared_ptr<TutorialBase::Meta>> tutorialMetas;
  bool canReverseLinkOnTutorial = false;
  bool isActiveLoseStreakManipulation = false;
  int loseStreakActivateCount = 0;
  std::vector<PieceWeight> loseStreakPieceWeights;
  std::vector<Vec2Int> nonBoosterAndWinStreakPlaceableCellLocations;
  ExcludedRandomPiecesJsonDictionary excludedRandomsDict;
  std::vector<PieceTypeLocationMeta> forcedBoosterMetas, forcedWinStreakMetas;

  std::vector<Shared<CellMeta>> ShieldGeneratorCellMetasOnLevel;  // missions that make shields
  std::vector<int> MissionTargetIdsOnInitial;
  std::vector<std::vector<SpawnedPiece>> extraPiecesList;                        // by column
  std::vector<std::vector<SpawnedPiece>> generatedPiecesList;                    // by column; read by error reports
  std::vector<bool> ShouldCheckPieceWeightManipulationForMission;                // by column
  std::vector<std::vector<int>> PieceIdsToUsePieceWeightManipulationForMission;  // by column

  static inline int DamageID = 0;        // raised before each use
  static inline int ColorBlasterID = 0;  // raised before each use
  static inline int MoveGoldPurchaseCount = 0;
  static inline int ConsecutiveLevelFailBonusMoveCounter = 0;
  static void ResetLevelSpecificCounters();

  Level() = default;
  virtual ~Level() = default;
  virtual std::string ToString() const;

  bool IsBonus() const { return difficulty == LevelDifficulty::B; }
  bool IsConnectItems() const { return difficulty == LevelDifficulty::CI; }

  virtual bool IsAllMissionsCompleted() const { return _isAllMissionsCompleted; }
  virtual void SetIsAllMissionsCompleted(bool completed) { _isAllMissionsCompleted = completed; }
  virtual void AddListeners() {}
  // Prepares a level that was just read for play.
  virtual void ResetLevel(const std::string& levelId);
  virtual void SetLevelEndingGoldAmount(int amount) { LevelEndingGoldGainedAmount = amount; }
  int GetLevelEndingGoldAmount() const { return LevelEndingGoldGainedAmount; }
  virtual bool IsPieceInNotCompletedMission(PieceType pieceType) const;

  const std::shared_ptr<BoardCellMeta>& GetBoardCellMeta(int i, int j) const;
  std::vector<std::vector<bool>> GetIsActiveMatrix() const;

  // A random piece by the weights of the column; -1 when it has no weights.
  int GetRandomPieceIdWithWeights(int columnIndex) const;
  bool HasColumnRuleAtGivenColumnIndex(int columnIndex) const;
  void RandomPieceGenerated(int pieceId);
  void ChangeRemainingSpawnPieceCount(int missionIndex, int amount);

  int RemainingMoveCount() const { return _remainingMoveCount; }
  int RemainingMoveCountBeforeMissionComplete() const { return _remainingMoveCountBeforeMissionComplete; }
  void ChangeRemainingMoveCount(int delta, const DiffInfo* diffInfo = nullptr, bool sendEvent = false);
  void SetRemainingMoveCount(int newValue) { _remainingMoveCount = std::min(newValue, MostMoves); }
  void SetRemainingMoveCountBeforeMissionComplete() { _remainingMoveCountBeforeMissionComplete = _remainingMoveCount; }

  bool IsLoseProtectionActivated() const { return _isLoseProtectionActivated; }
  bool IsInMissionTargets(int itemId) const;
  bool HasMissionWillZero() const;

  // Items on the board that wait for pieces, such as curtains.
  void UpdateItemsWithMissionTargetList();
  Ref<Item> GetItemWithMissionTarget(PieceType pieceType) const;
  bool HasAnyItemWithMissionTarget(PieceType pieceType) const;
  void MissionTargetCompleted(Item& item);

  // Items with a mission count of their own report it once the board is built.
  void SetCustomMissionCounts();

 protected:
  int LevelEndingGoldGainedAmount = 0;

 private:
  void ChooseWeights();
  void CountPiecesToSpawn();
  // The mission item that a spawned piece counts as; empty when the id is not an item.
  static std::optional<int> CountedId(int pieceId);
  void RemoveWillZeroWeights(const LevelMission& mission);

  std::vector<std::shared_ptr<BoardCellMeta>> _cellMatrix;  // column by column
  std::vector<int> _remainingSpawnPieceCounts;              // by mission
  std::vector<int> _columnTotalWeights;
  int _defaultTotalWeight = 0;
  int _remainingMoveCount = 0;
  int _remainingMoveCountBeforeMissionComplete = 0;
  bool _isAllMissionsCompleted = false;
  bool _isLoseProtectionActivated = false;
  std::vector<Ref<Item>> _itemsWithMissionTarget;  // the most urgent first
};
