#pragma once
#include "board/pieces/Piece.h"

// Must be hit turn after turn; a turn without a hit makes it whole again.
class LightBulbPiece : public Piece {
 public:
  bool IsTurnBasedItem() const override { return true; }
  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void ResetItem() override;
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;
  void TurnFinished(bool didTakeDamage) override;

 private:
  bool _hasHealthReachedToZero = false;

  BOOST_DESCRIBE_CLASS(LightBulbPiece, (Piece), (), (), ())
};

class ColoredLightBulbPiece : public LightBulbPiece {
  BOOST_DESCRIBE_CLASS(ColoredLightBulbPiece, (LightBulbPiece), (), (), ())
};
