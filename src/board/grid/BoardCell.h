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

// One place of the board, visible or above it. It lives as long as its level, so callbacks that are to change it later
// belong to the cell. Fields carry the names of their types: inside this class a type is written ::Cell.
class BoardCell : public Tracked {
 public:
  std::shared_ptr<::BoardCellMeta> BoardCellMeta;
  Ref<::Cell> Cell;                  // a big item is in each cell that it covers
  int OccupiedCount = 0;             // one for the item, one for each action that is under way here
  std::vector<Ref<Shield>> Shields;  // in the order in which they were laid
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
  int CurrentTurnId = -1;
  BoardCells BigObstacleOtherBoardCells;
  BoardCells NeighbourMergeablePiecesBoardCells;  // filled by the searches

  Vec2Int Location() const { return BoardCellMeta->location; }
  bool IsActive() const { return BoardCellMeta->isActive; }

  void CreateBoardCell(std::shared_ptr<::BoardCellMeta> boardCellMeta) { BoardCellMeta = std::move(boardCellMeta); }
  void Init();  // once all cells exist
  void ResetBoardCell();

  // What is in it. A pointer is empty when it holds nothing of the kind.
  bool CellIsNull() const { return !Cell; }
  bool IsPiece() const { return _kind == Kind::Piece && Cell; }
  bool IsObstacle() const { return _kind == Kind::Obstacle && Cell; }
  ::Piece* Piece() const;
  ::Obstacle* Obstacle() const;
  bool IsPivotCell() const;
  void PlaceCell(::Cell& item);
  // Whether the item finds room here and, if this is to be its anchor, in all that it covers. A refusal is reported,
  // once for each item.
  bool AcceptsCell(const ::Cell& item, bool asAnchor = true);
  // Whether something of this size can appear here: on no hole, and where nothing lies, lands or is about to happen.
  bool HasRoomFor(Vec2Int size) const;

  // Reservations. A place is busy while there is more than one. Whoever occupies it frees it again, exactly once; the
  // last one to go drops the item.
  void OccupyBoardCell(int turnId, bool isBigCellRecursiveCall = false);
  void FreeBoardCell(bool shouldCheckTeleportOut = true, bool isBigCellRecursiveCall = false);
  void FreeCellForShifting();
  void ClearCell();
  void UpdateTurnId(int turnId) { CurrentTurnId = turnId; }
  bool IsEmpty() const;
  bool IsStabilized() const;
  bool CanBeShiftedDown() const;

  // Links.
  bool CanBeAddedToLink() const;
  bool IsLinkable(const BoardCell& other) const;
  bool IsMergeableForBasicPiece(const BoardCell& other) const;
  bool AreBothHaveBasicSamePieces(const BoardCell* other) const;
  bool IsCellNotLinkingBasicOrSpecialPiece() const;

  // Puts another item in the place of what is there; reservations and turns stay.
  struct Successor {
    int Health = -1;
    bool IsCalledFromCellSpawner = false;
    // Goes on with the animation of the old item, unless that had none.
    bool IsOldCellSpineControllerNull = true;
    float SpineAnimCurrentFrame = 0;
    SpinePlayAnimationType SpinePlayAnimation = {};
  };
  ::Piece* MakePiece(PieceType pieceType, const ItemDamageParams& itemDamageParams, const Successor& successor);
  ::Obstacle* MakeObstacle(ObstacleType obstacleType, const ItemDamageParams& itemDamageParams,
                           const Successor& successor);

  // Teleports, and birds that have come down.
  bool IsNavigationOutPoint() const;
  int GetNavigationPairId() const { return BoardCellMeta->navigationPairId.value_or(-1); }
  void CheckForTeleportingOutPoint();
  void CheckForTeleportOutOnFreeBoardCell();
  void HandleBoardCellIsFreeForNavigation(BoardCell& freedBoardCell);
  bool HasMovementPieceTarget() const;
  bool HasMissionObjectAtBottomPlacement() const;
  void CheckForMissionObjectBottomPlacement();

  // Damage. The action hears whether the cell is to be freed and whether its item is destroyed.
  void TakeDamage(DamageType damageType, const Action<bool, bool>& completeAction, int damageId);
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

  // What aims at it.
  void SetTargetedCell(bool isTargeted, const Item& requestingItem);
  bool IsTargetedFromColorBlaster() const { return _isTargetedFromColorBlaster; }
  void SetIsTargetedFromColorBlaster(bool value) { _isTargetedFromColorBlaster = value; }
  bool IsTargetedFromPaintBucket() const { return _isTargetedFromPaintBucket; }
  void SetIsTargetedFromPaintBucket(bool value) { _isTargetedFromPaintBucket = value; }
  bool IsTargetedFromPropeller() const;  // enough strikes are on their way
  void SetTargetedFromPropeller(bool state, ProjectileEffectType projectileEffectType);

  // How much a propeller likes it.
  void PriorityCalculationNeeded() { _isPriorityCalculationNeeded = true; }
  int GetPriorityValue();
  void UpdatePriorityValue();
  void ForcePriorityUpdateForInitialize();
  bool HasHigherPiecePriorityValue() const { return BoardPriorityValue < PiecePriorityValue; }
  int GetSpecialPiecePropellerTargetingPoint() const;

  void SetIsBoardCellInComboFireAction(bool value) { IsInComboFireAction = value; }
  void SetIsFiredFromColorBlasterOrLevelEnd(bool value) { IsFiredFromColorBlasterOrLevelEnd = value; }
  void SetIsComboCbExplodingBoardCell(bool value) { IsComboCbExplodingBoardCell = value; }
  void SetBoardCellLinkable(bool value) { IsBoardCellLinkable = value; }
  void SetIsBoardCellHavingBubbleSpawned(bool value) { IsBoardCellHavingBubbleSpawned = value; }
  void SetAngleToExplodingBoardCell(float value) { AngleToExplodingBoardCell = value; }
  void ResetAngleToExplodingBoardCell() { AngleToExplodingBoardCell = 0; }
  int GetBoardCellSortingOrderPriorityValue() const;
  void UpdatePositionOnUILayer();
  bool HasAnyItemRelatedWithCompletedMission(const LevelMission& mission) const;

 private:
  enum class Kind { None, Piece, Obstacle };

  Kind _kind = Kind::None;  // of the item, remembered since it is asked for all the time
  // The other cells of the big item that lies here, its anchor first.
  BoardCells OtherCellsOfItem() const;
  void PlaceLevelItem();
  void WakeSurvivor();
  void DropItem(bool isBigCellRecursiveCall);
  void ReturnItemToPool(::Cell& item);
  // Takes the old item out for a new one and gives back what is to stay: reservations and turns.
  struct Standing {
    int OccupiedCount, CurrentTurnId;
    std::vector<int> TurnIds;
  };
  bool HasRoomForSuccessor(Vec2Int size) const;
  Standing MakeRoom();
  void ShareReservationsOfBigItem();
  void Restore(Standing standing);
  ::Piece* PieceThatCanEnterTeleport() const;
  void FinishEscape(::Piece& piece);
  bool CanItemBeFreed() const;
  void HitShield(Shield& shield, DamageType damageType, int damageId);
  void HitHidingShield(Shield& shield, DamageType damageType, const Action<bool, bool>& completeAction, int damageId);
  void HitItem(DamageType damageType, const Action<bool, bool>& completeAction, int damageId);
  const BoardCells& OtherCellsOfStrike(ProjectileEffectType projectileEffectType, bool isAdding);

  std::vector<int> _turnIds;  // one for each action that is under way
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
