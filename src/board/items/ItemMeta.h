#pragma once
#include "foundation/enums/ItemTypes.h"

// What the game knows of each kind of item: one record a kind, in assets.
struct ItemMeta {
  virtual ~ItemMeta() = default;
  virtual int ItemId() const { return 0; }
};

struct CellMeta : ItemMeta {};

struct PieceMeta : CellMeta {
  Game::Enum::PieceType pieceType = {};
  int ItemId() const override { return static_cast<int>(pieceType); }

  bool IsPaintBucket() const {
    return Is(Game::Enum::PieceType::PaintBucketRed, Game::Enum::PieceType::PaintBucketYellow);
  }
  bool IsBalloon() const { return pieceType == Game::Enum::PieceType::Balloon; }
  bool IsColoredPiece() const { return Is(Game::Enum::PieceType::BalloonRed, Game::Enum::PieceType::BalloonYellow); }

 private:
  bool Is(Game::Enum::PieceType first, Game::Enum::PieceType last) const {
    return pieceType >= first && pieceType <= last;
  }
};
struct GenericPieceMeta : PieceMeta {};
struct ObstacleSpawnerPieceMeta : GenericPieceMeta {};
struct PaintBucketPieceMeta : GenericPieceMeta {};
struct BubbleSpawnerMeta : PieceMeta {};
struct ColoredLightBulbPieceMeta : PieceMeta {};
struct ExplosivePieceMeta : PieceMeta {};
struct LightBulbMeta : PieceMeta {};
struct StatuePieceMeta : PieceMeta {};

struct ObstacleMeta : CellMeta {
  Game::Enum::ObstacleType obstacleType = {};
  int ItemId() const override { return static_cast<int>(obstacleType); }
};
struct BottleHolderObstacleMeta : ObstacleMeta {};
struct BoxObstacleMeta : ObstacleMeta {};
struct CageObstacleMeta : ObstacleMeta {};
struct CloudMakerObstacleMeta : ObstacleMeta {};
struct CollectionObstacleMeta : ObstacleMeta {};
struct DestroyableCollectionObstacleMeta : CollectionObstacleMeta {};
struct InvaderObstacleMeta : ObstacleMeta {};
struct LightPanelObstacleMeta : ObstacleMeta {};
struct PropellerSpawnerObstacleMeta : ObstacleMeta {};
struct RoadBlockObstacleMeta : ObstacleMeta {};
struct RocketSpawnerObstacleMeta : ObstacleMeta {};
struct SoilObstacleMeta : ObstacleMeta {};
struct TntBoxObstacleMeta : ObstacleMeta {};
struct VaultObstacleMeta : ObstacleMeta {};

struct ShieldMeta : ItemMeta {
  Game::Enum::ShieldType shieldType = {};
  int ItemId() const override { return static_cast<int>(shieldType); }
};

struct NavigationMeta : ItemMeta {};
