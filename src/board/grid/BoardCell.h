#pragma once
#include <vector>

#include "board/items/DamageType.h"
#include "board/level/BoardCellMeta.h"
#include "engine/base/OrderedMap.h"

class BoardCell;
class Cell;
class Item;
class LevelMission;
class NavigationItem;
class Obstacle;
class Piece;
class Shield;
enum class ProjectileEffectType;
enum class SpinePlayAnimationType;

using BoardCells = std::vector<Ref<BoardCell>>;

// One cell of the board, visible or above it. It lives as long as its level, so it owns the callbacks that change it
// later. Fields are named like their types, so inside this class a type is written ::Cell.
class BoardCell : public Tracked {
 public:
  std::shared_ptr<::BoardCellMeta> BoardCellMeta;
  Ref<::Cell> Cell;                  // a large item is in each cell that it covers
  int OccupiedCount = 0;             // one for the item and one for each running action
  std::vector<Ref<Shield>> Shields;  // the lowest first
  bool IsInitiated = false;
  bool IsTargetedFromCell = false;  // a falling piece will land here
  int BoardPriorityValue = 0, PiecePriorityValue = 0;
  float AngleToExplodingBoardCell = 0;
  bool IsComboCbExplodingBoardCell = false;
  bool IsInComboFireAction = false;
  bool IsFiredFromColorBlasterOrLevelEnd = false;
  Vec3 PositionOnUILayer;
  bool IsBoardCellLinkable = true;
  bool IsBoardCellHavingBubbleSpawned = false;
  BoardCells BigObstacleOtherBoardCells;
  BoardCells NeighbourMergeablePiecesBoardCells;  // filled by the searches

  Vec2Int Location() const { return BoardCellMeta->location; }
  bool IsActive() const { return BoardCellMeta->isActive; }

  void CreateBoardCell(std::shared_ptr<::BoardCellMeta> boardCellMeta) { BoardCellMeta = std::move(boardCellMeta); }
  void Init();  // once all cells exist
  void ResetBoardCell();

  // The content of the cell. A pointer is empty when the cell holds no item of that kind.
  bool CellIsNull() const { return !Cell; }
  bool IsPiece() const { return _kind == Kind::Piece && Cell; }
  bool IsObstacle() const { return _kind == Kind::Obstacle && Cell; }
  ::Piece* Piece() const;
  ::Obstacle* Obstacle() const;
  bool IsPivotCell() const;
  void PlaceCell(::Cell& item);
  // Whether the item fits here and, if this is its anchor, in all cells that it covers. A refusal is logged once for
  // each item.
  bool AcceptsCell(const ::Cell& item, bool asAnchor = true);
  // Whether an item of this size can appear here: all its cells are active, empty, unreserved and no landing place.
  bool HasRoomFor(Vec2Int size) const;

  // Reservations. A cell is busy while it has more than one. Each reservation is freed exactly once; freeing the last
  // one removes the item.
  void OccupyBoardCell(int turnId, bool isBigCellRecursiveCall = false);
  // Frees a reservation for an action of this turn. Overlapping turns free a cell in any order, so the turn is named.
  void FreeBoardCellForTurn(int turnId) { Free(turnId, true, false); }
  // Frees a reservation that belongs to no turn, such as that of an item that moves on.
  void FreeBoardCell(bool shouldCheckTeleportOut = true) { Free(-1, shouldCheckTeleportOut, false); }
  void FreeCellForShifting();
  void ClearCell();
  bool IsEmpty() const;
  bool IsStabilized() const;
  bool CanBeShiftedDown() const;

  // Links. The player, the hints, the shuffle, the check for a stuck board and the automatic players all ask the first
  // two, so a rule that keeps links out of a cell or off a way belongs there and nowhere else.
  bool IsOpenForLinks() const;                   // whatever piece it holds
  bool CanLinkStep(const BoardCell& to) const;   // whatever pieces the two cells hold
  bool CanLinkAlike(const BoardCell& to) const;  // the same for two pieces of one kind
  bool CanBeAddedToLink() const;
  bool IsLinkable(const BoardCell& other) const;
  bool IsMergeableForBasicPiece(const BoardCell& other) const;
  bool IsCellNotLinkingBasicOrSpecialPiece() const;

  // Replaces the item in this cell and keeps its reservations and turns.
  struct Successor {
    int Health = -1;
    bool IsCalledFromCellSpawner = false;
    // Continues the animation of the old item, if it had one.
    bool IsOldCellSpineControllerNull = true;
    float SpineAnimCurrentFrame = 0;
    SpinePlayAnimationType SpinePlayAnimation = {};
  };
  ::Piece* MakePiece(PieceType pieceType, const ItemDamageParams& itemDamageParams, const Successor& successor);
  ::Obstacle* MakeObstacle(ObstacleType obstacleType, const ItemDamageParams& itemDamageParams,
                           const Successor& successor);

  // Teleports, and birds that have reached the bottom.
  bool IsNavigationOutPoint() const;
  int GetNavigationPairId() const { return BoardCellMeta->navigationPairId.value_or(-1); }
  void CheckForTeleportingOutPoint();
  void CheckForTeleportOutOnFreeBoardCell();
  void HandleBoardCellIsFreeForNavigation(BoardCell& freedBoardCell);
  bool HasMovementPieceTarget() const;
  bool HasMissionObjectAtBottomPlacement() const;
  void CheckForMissionObjectBottomPlacement();

  // Damage. Hit frees one reservation of the turn when the item is gone, and tells the callback whether it was
  // destroyed. A damage id hits each item once; -1 always hits.
  void Hit(DamageType damageType, int turnId, int damageId, const Action<bool>& onHit = {});
  // The same without freeing: the callback is told whether the cell is to be freed and whether its item was destroyed.
  void TakeDamage(DamageType damageType, int turnId, int damageId, const Action<bool, bool>& completeAction);
  bool CanTakeDamage(DamageType damageType, int damageId, bool includeNonDamageAnimationCase) const;
  void TakeDamageToShield(DamageType damageType, int damageId);

  // Shields.
  bool IsShielded() const { return !Shields.empty(); }
  int ShieldCount() const { return static_cast<int>(Shields.size()); }
  bool HasAnyHidingShield() const;
  Shield* GetShieldHighestPriority() const;
  Shield* PlaceShield(const ShieldInfo& shieldInfo, const std::vector<int>& damageIds);
  void AddShieldToBoardCell(ShieldType shieldType, const std::vector<int>& damageIds, bool isFromCloudMaker);
  void PlaceShieldReference(Shield& shield);
  void RemoveShield(Shield& shield, int damageId);

  // Propeller targeting.
  void SetTargetedCell(bool isTargeted, const Item& requestingItem);
  bool IsTargetedFromColorBlaster() const { return _isTargetedFromColorBlaster; }
  void SetIsTargetedFromColorBlaster(bool value) { _isTargetedFromColorBlaster = value; }
  bool IsTargetedFromPropeller() const;  // enough propellers are flying here
  void SetTargetedFromPropeller(bool state, ProjectileEffectType projectileEffectType);

  // How attractive this cell is as a target for a propeller.
  void PriorityCalculationNeeded() { _isPriorityCalculationNeeded = true; }
  int GetPriorityValue();
  void UpdatePriorityValue();
  void ForcePriorityUpdateForInitialize();

  void SetIsBoardCellInComboFireAction(bool value) { IsInComboFireAction = value; }
  void SetIsFiredFromColorBlasterOrLevelEnd(bool value) { IsFiredFromColorBlasterOrLevelEnd = value; }
  void SetIsComboCbExplodingBoardCell(bool value) { IsComboCbExplodingBoardCell = value; }
  void SetBoardCellLinkable(bool value) { IsBoardCellLinkable = value; }
  void SetIsBoardCellHavingBubbleSpawned(bool value) { IsBoardCellHavingBubbleSpawned = value; }
  void ResetAngleToExplodingBoardCell() { AngleToExplodingBoardCell = 0; }
  void UpdatePositionOnUILayer();
  bool HasAnyItemRelatedWithCompletedMission(const LevelMission& mission) const;

 private:
  enum class Kind { None, Piece, Obstacle };

  Kind _kind = Kind::None;  // cached from the item because it is read very often
  // The other cells of the large item in this cell, its anchor first.
  BoardCells OtherCellsOfItem() const;
  void PlaceLevelItem();
  void Free(int turnId, bool shouldCheckTeleportOut, bool isBigCellRecursiveCall);
  void WakeSurvivingItem();
  void DropItem(bool isBigCellRecursiveCall);
  void ReturnItemToPool(::Cell& item);
  // Removes the old item to make way for a new one. Returns the reservations and turns to restore.
  struct Reservations {
    int OccupiedCount;
    std::vector<int> TurnIds;
  };
  bool HasRoomForSuccessor(Vec2Int size) const;
  Reservations RemoveItemKeepingReservations();
  void ShareReservationsOfBigItem();
  void RestoreReservations(Reservations reservations);
  ::Piece* PieceThatCanEnterTeleport() const;
  void FinishEscape(::Piece& piece);
  bool CanItemBeFreed() const;
  void HitShield(Shield& shield, DamageType damageType, int damageId);
  void HitHidingShield(Shield& shield, DamageType damageType, int damageId, const Action<bool, bool>& completeAction);
  void HitItem(DamageType damageType, int turnId, int damageId, const Action<bool, bool>& completeAction);
  const BoardCells& OtherCellsOfStrike(ProjectileEffectType projectileEffectType, bool isAdding);

  std::vector<int> _turnIds;  // one for each reservation that keeps its turn open
  std::vector<Ref<::Cell>> _refused;
  int _targetedFromPropellerCount = 0;
  std::vector<BoardCells> _propellerReservationsOfBigItem;  // one entry for each projectile that aims here
  bool _isTargetedFromColorBlaster = false;
  bool _isTargetedFromPaintBucket = false;
  bool _isPriorityCalculationNeeded = true;
  Ref<NavigationItem> _navigationItem;
  bool _isCheckedBottomPlacement = false;
  Engine::OrderedMap<ProjectileEffectType, BoardCells> _projectileEffectTypeBoardCellListDictionary;
};
