#pragma once
#include <memory>
#include <optional>
#include <string>

#include "board/specials/ColorBlasterTargetAnimParams.h"

// The colour choice and the targeting that single colour blasters and their combos share.
class ColorBlasterUtils {
 public:
  // The score of each colour in the latest rainbow choice.
  static inline Engine::OrderedMap<PieceType, int> PieceValues, PieceMissionPriorities;

  // Returns None for a piece that is not a blaster.
  static PieceType GetCorrespondingBasicPieceType(PieceType pieceType, int damageId,
                                                  std::vector<PieceType>& currentlyUsedPieceTypes);
  // Chooses the colour of a rainbow blaster and appends it to the list of used colours.
  static PieceType FindMostValuablePiece(int damageId, std::vector<PieceType>& currentlyUsedPieceTypes);

  static int GetAffectedBoardCellCount(PieceType pieceType, int damageId, bool excludeAboveBoardPositionedPieces);
  // The next target, or null. Stationary pieces are taken before falling ones.
  static BoardCell* GetAffectedBoardCell(PieceType basicPieceType, int damageId, bool isTopLeftOrdered);
  static std::optional<PieceType> GetRandomAnotherPieceType(PieceType excludedPieceType);
  static std::string GetColorBlasterSkinForBasicPieceType(PieceType pieceType);

  // Sends beams faster and faster until no target is left. The first one is already reserved and in the list.
  static void TargetPiecesAndPlayAnimation(const std::shared_ptr<ColorBlasterTargetAnimParams>& params);
  static SpinePlayAnimationType StartClipOf(const ColorBlasterTargetAnimParams& params);

  // Starts the sounds, shows the blaster's figure and reserves the first target, of which there must be one. The caller
  // has set the colour, the blaster kind, the position and the ids.
  static void PrepareRun(ColorBlasterTargetAnimParams& params, SpinePlayAnimationType startClip);
  static ColorBlasterSpineController& ShowVisual(Vec3 position);
  static void ReturnVisual(ColorBlasterSpineController& visual, float delay);  // at once if the level end is skipped
  static void ShowExplosionWithoutTargets(Vec3 position, float duration);

  // For runs that destroy their targets: the particles that mark them, and the hit on all of them and their neighbours.
  static void MarkTarget(ColorBlasterTargetAnimParams& params, const BoardCell& boardCell, PieceType blasterType);
  static void StopMarks(ColorBlasterTargetAnimParams& params);
  static void HitTargets(const BoardCells& targets, PieceType color, int turnId, int damageId,
                         const Action<>& onAllHit);

 private:
  static void Aim(BoardCell& boardCell, const ColorBlasterTargetAnimParams& params);
  static void Step(const std::shared_ptr<ColorBlasterTargetAnimParams>& params);
  static void SendBeam(const std::shared_ptr<ColorBlasterTargetAnimParams>& params, const Ref<BoardCell>& cell);
  static bool SwitchColor(const std::shared_ptr<ColorBlasterTargetAnimParams>& params);
  static void End(const std::shared_ptr<ColorBlasterTargetAnimParams>& params);
};
