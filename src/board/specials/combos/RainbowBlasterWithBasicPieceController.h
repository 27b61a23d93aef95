#pragma once
#include "board/specials/combos/ComboColorBlasterController.h"

// A rainbow blaster linked with one basic or coin piece destroys every piece of that colour.
class RainbowBlasterWithBasicPieceController : public ComboColorBlasterController {
 protected:
  void OnPreActivate(const Combo& combo) override;
  void OnActivate(const ComboPtr& combo) override;

 private:
  static void Start(const ComboPtr& combo, PieceType color, int colorBlasterId);
  static void Blast(const ComboPtr& combo, ColorBlasterTargetAnimParams& params, PieceType color);
  static void ConsumeFiringPiece(const Combo& combo, PieceType color, int colorBlasterId, bool isFirstHit);
  static void Release(const Combo& combo, PieceType color, const BoardCells& targets);
};
