#pragma once
#include "engine/base/Describe.h"
#include "engine/data/JsonOf.h"
#include "foundation/Names.h"

// The kind of a hit, as a set of bits.
enum class DamageType : int {
  None = 0,
  Link = 0x2,
  Tap = 0x4,
  SpecialPiecePropeller = 0x8,
  SpecialPieceBomb = 0x10,
  SpecialPieceRocketVertical = 0x20,
  SpecialPieceRocketHorizontal = 0x40,
  SpecialPieceRocket = 0x60,
  SpecialPieceColorBlaster = 0x80,
  SuperPowerTileBreaker = 0x100,
  SuperPowerRowBreaker = 0x200,
  SuperPowerColumnBreaker = 0x400,
  SuperPowerColorBreaker = 0x800,
  SuperPower = 0xF00,
  NearbyBlue = 0x1000,
  NearbyGreen = 0x2000,
  NearbyRed = 0x4000,
  NearbyPurple = 0x8000,
  NearbyYellow = 0x10000,
  Nearby = 0x1F000,
  SpecialPieceDoubleColorBlaster = 0x20000,
  SpecialPiece = 0x200F8
};
BOOST_DESCRIBE_ENUM(DamageType, None, Link, Tap, SpecialPiecePropeller, SpecialPieceBomb, SpecialPieceRocketVertical,
                    SpecialPieceRocketHorizontal, SpecialPieceRocket, SpecialPieceColorBlaster, SuperPowerTileBreaker,
                    SuperPowerRowBreaker, SuperPowerColumnBreaker, SuperPowerColorBreaker, SuperPower, NearbyBlue,
                    NearbyGreen, NearbyRed, NearbyPurple, NearbyYellow, Nearby, SpecialPieceDoubleColorBlaster,
                    SpecialPiece)

// Assets store it as a list of these names.
template <>
struct Engine::JsonOf<DamageType> {
  static void Read(const JsonValue& from, DamageType& into, JsonReader& reader);
  static JsonValue Write(DamageType value, JsonWriter&) { return static_cast<int>(value); }
};

constexpr DamageType operator|(DamageType a, DamageType b) {
  return static_cast<DamageType>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr DamageType operator&(DamageType a, DamageType b) {
  return static_cast<DamageType>(static_cast<int>(a) & static_cast<int>(b));
}
// Whether every bit of `type` is in `mask`. True for an empty type.
constexpr bool LiesWithin(DamageType type, DamageType mask) { return (type & mask) == type; }

// One hit on an item.
struct ItemDamageParams {
  ::DamageType DamageType = {};
  Action<bool> OnComplete;  // always called exactly once, with whether the item was destroyed
  int DamageId = -1;        // an item takes each id once; -1 is no id
  Vec2Int DamageLocation;   // the cell that the hit came through
  int TurnId = -1;          // the move that caused the hit; -1 is none
};
