/*
 * Splits the health of a panel over four bulbs and sends each hit to the bulb at its location.
 * Initialize takes the bulb healths from a valid level record or spreads the plain health evenly,
 * and ArrangeSpots then sets the panel's health to their sum. From there the two must fall
 * together: the panel loses a point only when a bulb reports that it lost one. A dark bulb makes
 * its cell count as spent while the others still take damage.
 */
#include "board/obstacles/racks/LightPanelObstacle.h"

#include "board/grid/BoardGeometry.h"
#include "board/pool/PoolManager.h"
#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(LightPanelObstacle);

namespace {

constexpr int PanelWidth = 2, BulbCount = 4;

// Deals the points out in turns, so with two points allowed per bulb a health of 6 gives 2, 2, 1,
// 1. Values below 1 become 1, and values above the capacity of the panel are cut to it.
LightPanelObstacleExtra SpreadOverBulbs(int health) {
  LightPanelObstacleExtra extra;
  for (int point = 0; point < std::clamp(health, 1, BulbCount * LightPanelObstacleExtra::MaxBulbHealth); ++point)
    ++extra.LightPanelInfoDictionary[static_cast<LightPanelLightPieceLocation>(point % BulbCount)];
  return extra;
}

}  // namespace

void LightPanelObstacle::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart,
                                    int customHealth) {
  Obstacle::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  const auto* extra = dynamic_cast<const LightPanelObstacleExtra*>(boardCell.BoardCellMeta->extra.get());
  const bool hasRecord = isOnLevelStart && extra;
  if (hasRecord && !extra->IsValidInput())
    Log::Error("The light panel at ({}, {}) has invalid bulb healths", Location.x, Location.y);
  // The spread reads the health set by the base class; this argument is evaluated before
  // ArrangeSpots resets that health to 0.
  ArrangeSpots(hasRecord && extra->IsValidInput() ? *extra : SpreadOverBulbs(CurrentHealth));
}

void LightPanelObstacle::ArrangeSpots(const LightPanelObstacleExtra& extra) {
  CurrentHealth = 0;
  for (int k = 0; k < BulbCount; ++k) {
    const auto entry = extra.LightPanelInfoDictionary.find(static_cast<LightPanelLightPieceLocation>(k));
    // A bulb that the record omits starts dark. It still gets a piece, so the list has an entry
    // for each of the four cells.
    const int health = entry == extra.LightPanelInfoDictionary.end() ? 0 : entry->second;
    auto& bulb = PoolManager::Get<LightPanelLightPiece>();
    bulb.GetObject().SetParent(&spotsParent->Child(k), false);
    bulb.GetTransform().SetLocalPosition({});
    bulb.GetTransform().SetLocalScale(1);
    // The index runs through one column before the next: 0 to 3 give the offsets (0,0), (0,1),
    // (1,0) and (1,1). These locations are what BulbAt compares with the location of a hit.
    bulb.Initialize(Location + Vec2Int(k / PanelWidth, k % PanelWidth), health, k % 2 == 1 ? 0.01f : 0);
    _bulbs.emplace_back(bulb);
    CurrentHealth += health;
  }
}

void LightPanelObstacle::ResetItem() {
  Obstacle::ResetItem();
  SendLightPiecesToPool();
}

void LightPanelObstacle::SendLightPiecesToPool() {
  for (const auto& bulb : std::exchange(_bulbs, {})) PoolManager::ReturnToPool(*bulb);
}

LightPanelLightPiece* LightPanelObstacle::BulbAt(Vec2Int location) const {
  for (const auto& bulb : _bulbs)
    if (bulb->Location == location) return bulb.Get();
  return nullptr;
}

// Repeated damage ids are filtered by each bulb instead.
bool LightPanelObstacle::CanTakeDamage(DamageType damageType, int, bool includeNonDamageAnimationCase) const {
  // One blast can reach several cells of the panel with the same id, so the real id is withheld
  // from the check of the whole obstacle.
  return Obstacle::CanTakeDamage(damageType, -1, includeNonDamageAnimationCase);
}

void LightPanelObstacle::OnTakeDamage(const ItemDamageParams& itemDamageParams) {
  LightPanelLightPiece* bulb = BulbAt(itemDamageParams.DamageLocation);
  // A hit can still be refused here, when the bulb is dark or has already taken this id. The panel
  // then keeps its health and does not shake, but the hit is completed all the same.
  const bool isAccepted = bulb && bulb->GetHit(itemDamageParams.DamageId);
  if (isAccepted) --CurrentHealth;
  // The priority of this cell depends on its bulb and drops to 0 once the bulb is dark.
  if (BoardCell* cell = BoardUtils::TryGetBoardCellFromLocation(itemDamageParams.DamageLocation))
    cell->PriorityCalculationNeeded();
  if (CurrentHealth == 0) {
    UpdateObstacleState(::ObstacleState::Exploding);
    return TakeActionForDestroyAnimation(itemDamageParams);
  }
  UpdateObstacleState(::ObstacleState::Stationary);
  if (isAccepted) PlayOnDamageShakeAnimation();
  itemDamageParams.OnComplete(false);
}

bool LightPanelObstacle::IsSpentAt(Vec2Int location) const {
  const LightPanelLightPiece* bulb = BulbAt(location);
  // A location without a bulb counts as spent too.
  return !bulb || bulb->CurrentHealth <= 0;
}

int LightPanelObstacle::GetPropellerPriorityPoint(int locationX, int locationY) const {
  return IsSpentAt({locationX, locationY}) ? 0 : Obstacle::GetPropellerPriorityPoint(locationX, locationY);
}

std::vector<Engine::Renderer*> LightPanelObstacle::GetRenderersForTutorial() const {
  std::vector<Engine::Renderer*> renderers{visualSpriteRenderer.Get()};
  for (const auto& bulb : _bulbs) renderers.push_back(bulb->GetRenderer());
  return renderers;
}
