#pragma once
#include "board/items/ItemMeta.h"

// Describes one kind of shield.
struct ShieldMeta : ItemMeta {
  ShieldType shieldType = {};
  bool isHideBoardCell = false;  // nothing below it can be linked or hit

  int ItemId() const override { return static_cast<int>(shieldType); }
  static bool IsValidType(ShieldType type) { return type != ShieldType::None; }

  std::string_view DefaultComponent() const override {
    return shieldType == ShieldType::Curtain ? "CurtainShield" : "GenericShield";
  }
  BOOST_DESCRIBE_CLASS(ShieldMeta, (ItemMeta), (shieldType, isHideBoardCell), (), ())
};
