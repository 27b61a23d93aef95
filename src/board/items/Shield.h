#pragma once
#include "board/items/Item.h"
#include "board/level/BoardCellMeta.h"

struct ShieldMeta;

// An item that covers a cell and its content. A cell can have several shields; they hold no reservation.
class Shield : public Item {
 public:
  ::ShieldInfo ShieldInfo;
  Engine::Tween IsPlayNotLinkableAnim;

  const ::ShieldMeta* ShieldMeta() const;
  int ItemId() const override;
  float AddedToLinkAnimScale() const override { return 1.166f; }

  void SetShieldInfo(::ShieldInfo shieldInfo) { ShieldInfo = std::move(shieldInfo); }  // before Initialize
  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void ResetItem() override;
  void OnSentBackToPool() override { ResetItem(); }

  void TakeDamage(const ItemDamageParams& itemDamageParams) override;
  void TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) override;
  void PlayNotLinkableAnimation(bool shouldResetToOneVisualSpriteRendererScale) override;

  BOOST_DESCRIBE_CLASS(Shield, (Item), (), (), ())
};
