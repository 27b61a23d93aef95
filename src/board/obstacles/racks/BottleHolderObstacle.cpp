/*
 * Keeps a rack whose health equals its number of unbroken bottles. Initialize settles a colour
 * record, from the level or drawn at random, cuts it to the available spots and fills them with
 * pooled bottles. A hit looks for a matching intact bottle, breaks it and shakes the rest; the
 * last one starts the destruction. Broken bottles are hidden but stay in the list until the
 * obstacle goes back to the pool, so the list keeps the order of the record.
 */
#include "board/obstacles/racks/BottleHolderObstacle.h"

#include "board/items/ObstacleMeta.h"
#include "board/obstacles/racks/RackColors.h"
#include "board/pool/PoolManager.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"

ENGINE_COMPONENT(BottleHolderObstacle);

void BottleHolderObstacle::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart,
                                      int customHealth) {
  Obstacle::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  // The cast gives null when the cell has no extra data or data of another kind; a random record
  // is then made from the health that the base class has just set.
  const auto* extra = dynamic_cast<const BottleHolderObstacleExtra*>(boardCell.BoardCellMeta->extra.get());
  if (isOnLevelStart && extra && !extra->bottles.empty())
    _extra = *extra;
  else
    _extra.bottles = RackColors::MakeRecord<BottleColor>(CurrentHealth, BottleHolderObstacleExtra::SpotCount);
  RackColors::CutToSpots(_extra.bottles, BottleHolderObstacleExtra::SpotCount, Location);
  // The record overrides the earlier health: three listed bottles mean a health of 3, so exactly
  // three hits on bottles empty the rack.
  CurrentHealth = static_cast<int>(_extra.bottles.size());
  ArrangeSpots(CurrentHealth);
}

const std::vector<int>& BottleHolderObstacle::GetCorrespondingSpotsFromMeta(int spotCount) const {
  const auto& meta = static_cast<const BottleHolderObstacleMeta&>(*ItemMeta);
  switch (spotCount) {
    case 1: return meta.spotIndexes1Bottle;
    case 2: return meta.spotIndexes2Bottle;
    case 3: return meta.spotIndexes3Bottle;
    case 4: return meta.spotIndexes4Bottle;
    case 5: return meta.spotIndexes5Bottle;
    // The record holds at least one bottle and has been cut to the spot count, so this case serves
    // a full rack.
    default: return meta.spotIndexes6Bottle;
  }
}

void BottleHolderObstacle::ArrangeSpots(int spotCount) {
  SendBottlesToPool();
  const std::vector<int>& spots = GetCorrespondingSpotsFromMeta(spotCount);
  for (int i = 0; i < spotCount; ++i) {
    auto& bottle = PoolManager::Get<BottleHolderBottle>();
    bottle.GetObject().SetParent(bottlesParent.Get(), false);
    bottle.GetTransform().SetLocalScale(1);
    // Bottle spots are numbered from 1.
    bottle.GetTransform().SetPosition(spotsParent->Child(spots.at(i) - 1).GetTransform().Position());
    bottle.Initialize(_extra.bottles[i]);
    _bottles.emplace_back(bottle);
  }
}

void BottleHolderObstacle::SendBottlesToPool() {
  // The member is emptied before the first bottle is returned, so it never lists bottles that are
  // already back in the pool.
  for (const auto& bottle : std::exchange(_bottles, {})) PoolManager::ReturnToPool(*bottle);
}

void BottleHolderObstacle::OnSentBackToPool() {
  Obstacle::OnSentBackToPool();
  SendBottlesToPool();
  _extra = {};
}

void BottleHolderObstacle::OnTakeDamage(const ItemDamageParams& itemDamageParams) {
  // Null means that no intact bottle fits, for example a red link beside a rack with only blue
  // bottles left. The health then stays as it is and the hit completes with false.
  if (BottleHolderBottle* bottle = RackColors::FindPartToHit(_bottles, itemDamageParams.DamageType))
    OnHitAction(*bottle, itemDamageParams);
  if (CurrentHealth == 0) {
    UpdateObstacleState(::ObstacleState::Exploding);
    TakeActionForDestroyAnimation(itemDamageParams);
  } else {
    UpdateObstacleState(::ObstacleState::Stationary);
    itemDamageParams.OnComplete(false);
  }
}

void BottleHolderObstacle::OnHitAction(BottleHolderBottle& bottle, const ItemDamageParams& itemDamageParams) {
  --CurrentHealth;
  TakeActionForDamageAnimation({});
  DispatchItemExploded(itemDamageParams);
  // Must precede ShakeBottles, which skips hit bottles. Otherwise the broken bottle would get a
  // new delayed shake right after its explosion killed the old one.
  bottle.SetHit();
  bottle.PlayExplosionAnimation();
  bottle.GetObject().SetActive(false);
  ShakeBottles();
}

void BottleHolderObstacle::ShakeBottles() {
  for (const auto& bottle : _bottles)
    if (!bottle->IsHit) bottle->PlayNotLinkableAnimation();
}

void BottleHolderObstacle::PlayNotLinkableAnimation(bool) {
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  ShakeVisualContainer(constants.bottleHolderNotLinkableAnim2X2ShakeVector,
                       constants.bottleHolderNotLinkableShakeAndPunchDuration,
                       constants.bottleHolderNotLinkableAnim2X2ShakeVibrato);
  ShakeBottles();
}

bool BottleHolderObstacle::GetCustomTargetCount(int& count) const {
  // Counts the record and not the remaining health, so a rack of six still reports 6 after two
  // bottles have broken.
  count = static_cast<int>(_extra.bottles.size());
  return true;
}

std::vector<Engine::Renderer*> BottleHolderObstacle::GetRenderersForTutorial() const {
  std::vector<Engine::Renderer*> renderers{visualSpriteRenderer.Get()};
  for (const auto& bottle : _bottles) renderers.push_back(bottle->GetRenderer());
  return renderers;
}
