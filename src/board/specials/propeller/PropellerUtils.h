#pragma once
#include "board/grid/BoardCell.h"
#include "board/specials/BoardCellExplosionMeta.h"
#include "board/specials/propeller/PropellerAnimationType.h"

// The shape that a landing projectile hits around its cell.
BOOST_DEFINE_ENUM_CLASS(ProjectileEffectType, Single, Neighbour, Horizontal, Vertical, HorizontalAndVertical,
                        BombSquare)

// The target that was chosen for a projectile.
struct PropellerTargetingInfo {
  Ref<BoardCell> TargetedBoardCell;
  int TotalPriorityValue = 0;
  bool ShouldTargetPiece = false;  // follow the piece when it falls, instead of flying to the cell
};

// Chooses the targets of propeller projectiles (PropellerTargeting.cpp) and launches them (PropellerLaunch.cpp).
class PropellerUtils {
 public:
  // The cell whose shape has the highest total priority; ties are broken at random. There is always one.
  static PropellerTargetingInfo GetBestBoardCellToExplodeForPropeller(PropellerAnimationType type,
                                                                      bool isProjectileConvertedFromColorBlaster);
  // With `isOnStart` the take-off flags decide, otherwise the landing flags.
  static ProjectileEffectType GetProjectileEffectType(PropellerAnimationType type,
                                                      bool isProjectileConvertedFromColorBlaster, bool isOnStart);
  // The cells of the shape without its centre.
  static BoardCells GetPropellerInDirectlyEffectedBoardCells(const BoardCell& center, ProjectileEffectType effect);
  static int GetRowTotalPropellerPriorityValue(int row);
  static int GetColumnTotalPropellerPriorityValue(int column);
  static bool IsThereAnyMissionObjectOnBoard();
  static bool IsGivenBoardCellPropellerSpawner(const BoardCell& boardCell);

  // Plays the lift-off and then launches the projectiles, each with a damage id of its own. The turn stays open until
  // they have landed.
  static void FireProjectiles(BoardCell& explodingBoardCell, PropellerAnimationType type, bool converted,
                              int projectileCount, int turnId);
  // Launches one projectile from a world position. With a damage id of -1 its landing takes a new one.
  static void FireProjectileWithoutPropellerAnimator(Vec3 start, PropellerAnimationType type, bool converted,
                                                     int turnId, int damageId);
  // The callback gets the location at which the projectiles are released; it may lie outside the board.
  static void PlayPropellerAnimator(Vec2Int start, PropellerAnimationType type, const Action<Vec2Int>& callback);
  // The four neighbours. With `checkTakeOffCondition` there are none unless the configuration damages them at take-off.
  static BoardCellExplosionMetas GetNearByBoardCellExplosionMetas(Vec2Int location, bool checkTakeOffCondition);
  static void PlayPlaneExplosionFx(Vec3 position, bool hitsNearby);
};
