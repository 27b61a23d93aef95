/*
 * Holds the static descriptions of pieces. The kind is one enum value; the questions about it
 * compare ranges or single values, and DefaultComponent turns some of the answers into a component
 * name. Derived metas can replace that choice with a fixed name. Those below GenericPieceMeta can
 * also be copied through DeepCopy by a caller that does not know their class.
 */
#pragma once
#include "board/items/ItemMeta.h"

// Describes one kind of piece.
struct PieceMeta : CellMeta {
  PieceType pieceType = {};

  int ItemId() const override { return static_cast<int>(pieceType); }
  static bool IsValidType(PieceType type) { return type != PieceType::None; }
  // ColorBlasterCoin and RainbowBlaster are tested singly, so they count wherever they stand in
  // the enum.
  bool IsSpecialPiece() const {
    return Is(PieceType::Propeller, PieceType::ColorBlasterPurple) || pieceType == PieceType::ColorBlasterCoin ||
           pieceType == PieceType::RainbowBlaster;
  }
  bool IsBasicPiece() const { return Is(PieceType::Green, PieceType::Purple); }
  bool IsPaintBucket() const { return Is(PieceType::PaintBucketRed, PieceType::PaintBucketYellow); }
  bool IsLightBulb() const { return Is(PieceType::LightBulbRed, PieceType::LightBulbYellow); }
  bool IsBalloon() const { return pieceType == PieceType::Balloon; }
  bool IsColoredPiece() const { return Is(PieceType::BalloonRed, PieceType::BalloonYellow); }

  // The first test that holds decides. Light bulbs and explosives have no branch here and get
  // their components from metas that override this method.
  std::string_view DefaultComponent() const override {
    return IsPaintBucket()    ? "PaintBucketPiece"
           : IsBalloon()      ? "BalloonPiece"
           : IsColoredPiece() ? "ColoredPiece"
                              : "GenericPiece";
  }
  BOOST_DESCRIBE_CLASS(PieceMeta, (CellMeta), (pieceType), (), ())

 private:
  // Both ends belong to the range. The result rests on the order of PieceType: an enumerator
  // inserted between Green and Purple becomes a basic piece at once.
  bool Is(PieceType first, PieceType last) const { return pieceType >= first && pieceType <= last; }
};

// Describes a piece that GenericPiece serves.
struct GenericPieceMeta : PieceMeta {
  // Returns a copy of the same class, which shares the referenced assets.
  virtual std::shared_ptr<GenericPieceMeta> DeepCopy() const { return std::make_shared<GenericPieceMeta>(*this); }
  BOOST_DESCRIBE_CLASS(GenericPieceMeta, (PieceMeta), (), (), ())
};

// Describes a piece that leaves an obstacle behind.
struct ObstacleSpawnerPieceMeta : GenericPieceMeta {
  ObstacleType obstacleType = {};

  // The inherited version would build a plain GenericPieceMeta and lose obstacleType and the
  // overridden component name.
  std::shared_ptr<GenericPieceMeta> DeepCopy() const override {
    return std::make_shared<ObstacleSpawnerPieceMeta>(*this);
  }
  std::string_view DefaultComponent() const override { return "ObstacleSpawnerPiece"; }
  BOOST_DESCRIBE_CLASS(ObstacleSpawnerPieceMeta, (GenericPieceMeta), (obstacleType), (), ())
};

// Describes a paint bucket: its colour and how much it paints.
struct PaintBucketPieceMeta : GenericPieceMeta {
  int paintAmount = 0;
  Vec2Int paintArea;
  AudioData splashAudioData;

  // Needed for the same reason: without it a copy would lose the amount, the area and the sound.
  std::shared_ptr<GenericPieceMeta> DeepCopy() const override { return std::make_shared<PaintBucketPieceMeta>(*this); }
  BOOST_DESCRIBE_CLASS(PaintBucketPieceMeta, (GenericPieceMeta), (paintAmount, paintArea, splashAudioData), (), ())
};

// The following metas add no data. Their class selects the component that serves the piece.
struct BubbleSpawnerMeta : PieceMeta {
  std::string_view DefaultComponent() const override { return "BubbleSpawnerPiece"; }
  BOOST_DESCRIBE_CLASS(BubbleSpawnerMeta, (PieceMeta), (), (), ())
};
struct ColoredLightBulbPieceMeta : PieceMeta {
  std::string_view DefaultComponent() const override { return "ColoredLightBulbPiece"; }
  BOOST_DESCRIBE_CLASS(ColoredLightBulbPieceMeta, (PieceMeta), (), (), ())
};
struct ExplosivePieceMeta : PieceMeta {
  std::string_view DefaultComponent() const override { return "ExplosivePiece"; }
  BOOST_DESCRIBE_CLASS(ExplosivePieceMeta, (PieceMeta), (), (), ())
};
struct LightBulbMeta : PieceMeta {
  std::string_view DefaultComponent() const override { return "LightBulbPiece"; }
  BOOST_DESCRIBE_CLASS(LightBulbMeta, (PieceMeta), (), (), ())
};
struct StatuePieceMeta : PieceMeta {
  // No component is named here, so the choice falls to the tests on pieceType in PieceMeta.
  BOOST_DESCRIBE_CLASS(StatuePieceMeta, (PieceMeta), (), (), ())
};
