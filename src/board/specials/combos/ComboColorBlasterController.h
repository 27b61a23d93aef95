#pragma once
#include "board/specials/combos/SpecialComboPieceController.h"
#include "foundation/enums/ItemTypes.h"

struct ColorBlasterTargetAnimParams;

// A colour blaster with another special piece: every piece of one colour turns into that special, and they fire one
// after another. The kinds only say which special it is.
class ComboColorBlasterController : public SpecialComboPieceController {
 public:
  // The blaster kind of the colour that was chosen last. An activation copies it when it starts.
  static inline PieceType blasterColorPieceType = PieceType::None;

  // Chooses, among the given blaster kinds, the one whose colour has the most pieces, and keeps it for the next combo
  // of a propeller with a blaster.
  static PieceType FindMostCommonBasicPieceOnBoardForColorBlaster(const std::vector<PieceType>& cbPieceTypes,
                                                                  int damageId);
  static void ForgetChosenColor() { _isBlasterColorSetBeforehand = false; }
  // The basic colour with the most pieces that a blaster can hit. Ties go to purple, then blue, green, red, yellow.
  static PieceType DecideMostOccurringPiece(int damageId);
  static PieceType GetCorrespondingColorBlasterPieceType(PieceType pieceType);
  static PieceType GetCorrespondingBasicPieceType(int damageId);  // of blasterColorPieceType

  BoardCellExplosionMetas GetBoardCellExplosionMetas(Vec2Int) override { return {}; }  // targets are found later

 protected:
  // The special piece that the targets turn into. None for the kinds that convert nothing.
  virtual PieceType FinalPieceType() const { return PieceType::None; }
  // The same for one conversion, counted from 0.
  virtual PieceType AdjustFinalPieceType(bool /*isEvenNumber*/) const { return FinalPieceType(); }

  void OnPreActivate(const Combo& combo) override;
  void OnActivate(const ComboPtr& combo) override;

  // Removes the other pieces. The firing cell keeps its reservations.
  static void PreExplosionTweenForComboColorBlaster(const Combo& combo, bool hideExplodingBoardCell);

 private:
  struct Run;
  using RunPtr = std::shared_ptr<Run>;

  void StartTargeting(const RunPtr& run) const;
  void TargetPiecesAndPlayAnimation(const RunPtr& run) const;
  static void EndWithoutTargets(const RunPtr& run, PieceType createdType);
  PieceType UpdateFinalPieceType(Run& run) const;
  void ConvertTarget(Run& run, BoardCell& boardCell, bool switchToMerging) const;
  static void ConvertBlaster(const Run& run, PieceType createdType, bool isFirstHit);

  static void StartFiring(const RunPtr& run, const ColorBlasterTargetAnimParams& params);
  static void FireInTwoGroups(const RunPtr& run, const BoardCells& secondGroup, int secondDamageId);
  static void FireAtSteadyPace(const RunPtr& run);
  static void FireNext(const RunPtr& run);
  static int GetCurrentIndexForFire(const BoardCells& boardCellsToExplode);
  static void Release(Run& run);

  static inline bool _isBlasterColorSetBeforehand = false;
};

// Turns the targets into rockets, vertical and horizontal in turn.
class RocketWithColorBlasterController : public ComboColorBlasterController {
 protected:
  PieceType FinalPieceType() const override { return PieceType::RocketVertical; }
  PieceType AdjustFinalPieceType(bool isEvenNumber) const override {
    return isEvenNumber ? PieceType::RocketVertical : PieceType::RocketHorizontal;
  }
};

// Turns the targets into bombs.
class BombWithColorBlasterController : public ComboColorBlasterController {
 protected:
  PieceType FinalPieceType() const override { return PieceType::Bomb; }
};

// Turns the targets into propeller projectiles.
class PropellerWithColorBlasterController : public ComboColorBlasterController {
 protected:
  PieceType FinalPieceType() const override { return PieceType::Propeller; }
};
