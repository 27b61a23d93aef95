#pragma once
#include "board/pieces/Piece.h"

// A blocker that must lose all its health in consecutive turns; a turn without a hit restores it.
class LightBulbPiece : public Piece {
 public:
  bool IsTurnBasedItem() const override { return true; }
  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;
  void TurnFinished(bool didTakeDamage) override;

 private:
  void PlayClipForHealth();

  BOOST_DESCRIBE_CLASS(LightBulbPiece, (Piece), (), (), ())
};

// A light bulb that takes nearby damage only from links of its colour.
class ColoredLightBulbPiece : public LightBulbPiece {
  BOOST_DESCRIBE_CLASS(ColoredLightBulbPiece, (LightBulbPiece), (), (), ())
};
