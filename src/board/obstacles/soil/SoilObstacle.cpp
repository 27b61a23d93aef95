#include "board/obstacles/soil/SoilObstacle.h"

#include "board/effects/particles/ParticleManager.h"
#include "board/grid/BoardGeometry.h"
#include "board/level/LevelManager.h"
#include "board/obstacles/soil/SoilGroupController.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/ObstacleSignals.h"
#include "guidance/haptics/HapticManager.h"

ENGINE_COMPONENT(SoilObstacle);

namespace {

constexpr float TileScale = 1.052632f;  // closes the gaps between neighbouring tiles
constexpr float BombParticleDuration = 0.25f;
constexpr int SideNeighbours = 0x5a;  // Top, Left, Right and Bottom

}  // namespace

void SoilObstacle::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart,
                              int customHealth) {
  Obstacle::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  GetVisualSpriteTransform().SetLocalScale(TileScale);
  _willExplode = false;
  if (isOnLevelStart) return;
  SoilGroupController::AddTile(*this);  // released from a cage, after the groups were built
  SoilGroupController::UpdateSoilGroupsCorners();
}

void SoilObstacle::ResetItem() {
  SoilGroupController::RemoveTile(*this);
  Obstacle::ResetItem();
  StopIdleParticles();
}

int SoilObstacle::GetSoilGroupId() const {
  const auto* extra = dynamic_cast<const SoilObstacleExtraBase*>(CurrentBoardCell->BoardCellMeta->extra.get());
  return extra ? extra->soilGroupId : 0;
}

SoilObstacle* SoilObstacle::GetNeighbourOfSameGroup(Direction direction) const {
  const BoardCell* cell = BoardUtils::TryGetBoardCellFromDirection(Location, direction);
  auto* soil = cell ? dynamic_cast<SoilObstacle*>(cell->Obstacle()) : nullptr;
  return soil && soil->GetSoilGroupId() == GetSoilGroupId() ? soil : nullptr;
}

void SoilObstacle::OnTakeDamage(const ItemDamageParams& itemDamageParams) {
  if (_willExplode || CurrentHealth <= 0) return itemDamageParams.OnComplete(false);
  if (--CurrentHealth > 0) {
    SoilGroupController::PlayOnTakeDamageAnim(GetSoilGroupId(), itemDamageParams.DamageId);
    return TakeActionForDamageAnimation(itemDamageParams.OnComplete);
  }
  // The destruction starts first: otherwise the completion of the hit would find the board settled.
  Signals::Get<SoilExploded>().Dispatch(this, itemDamageParams);
  TakeActionForDestroyAnimation(itemDamageParams);
}

void SoilObstacle::TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) {
  const auto finish = [hide = Action<>(this, &SoilObstacle::HideVisual), onComplete = itemDamageParams.OnComplete] {
    hide();
    onComplete(true);
  };
  AfterDestroyAnimation({CurrentBoardCell.Get(), finish});
}

void SoilObstacle::FullDamage(const ItemDamageParams& itemDamageParams, int index) {
  CurrentHealth = 0;
  StopIdleParticles();
  HideVisual();
  if (index % 2 == 0 && HasDestroySfx()) {
    HapticManager::PlayEmphasisHaptic(0.2916f, 1);
    PlayDestroySound();
  }
  Signals::Get<ItemExploded>().Dispatch(ItemId(), itemDamageParams.DamageId, itemDamageParams.DamageType, {});
  PlayParticleAt(ParticleManager::GetBombParticle(0), GetTransform().Position());
  PlayParticleAt(ParticleManager::GetSoilDestroyParticle(), GetTransform().Position());
  Game::Common::Utils::DelayedCall(BombParticleDuration,
                                   {CurrentBoardCell.Get(), [] { ParticleManager::ReturnBombParticle(); }},
                                   LevelManager::LevelUniqueId, false);
}

void SoilObstacle::PlayNotLinkableAnimation(bool) {
  StopShakeTweens();
  SoilGroupController::PlayNotLinkableAnimationForGroup(GetSoilGroupId());
}

void SoilObstacle::UpdateVisual() {
  const bool hasMark = CurrentHealth >= 1 && CurrentHealth <= std::ssize(ItemMeta->sprites);
  healthBombSpriteRenderer->sprite = hasMark ? ItemMeta->sprites[CurrentHealth - 1] : nullptr;
  if (CurrentHealth == 1)
    _1HpIdleParticle.Play(ParticleManager::GetSoil1HpIdleParticle(), GetTransform(), _soil1HPIdleParticlePosOffset);
}

SoilCornerType SoilObstacle::GetSoilCornerType() const {
  // In the order of the bits.
  constexpr Direction directions[] = {Direction::LeftTop, Direction::Top,      Direction::RightTop,
                                      Direction::Left,    Direction::Right,    Direction::LeftDown,
                                      Direction::Down,    Direction::RightDown};
  int flags = 0;
  for (int bit = 0; bit < std::ssize(directions); ++bit)
    if (GetNeighbourOfSameGroup(directions[bit])) flags |= 1 << bit;
  return static_cast<SoilCornerType>(flags);
}

// None is the quarter beside an inner corner; the OpenCorner sprite of the neighbouring tile covers it.
SoilQuarterSpriteType SoilObstacle::GetQuarterSpriteType(SoilCornerType side, SoilCornerType vertical,
                                                         SoilCornerType diagonal) const {
  using enum SoilQuarterSpriteType;
  const auto has = [this](SoilCornerType flag) {
    return (static_cast<int>(soilCornerType) & static_cast<int>(flag)) != 0;
  };
  if (has(side) && has(vertical)) return has(diagonal) ? Mid : OpenCorner;
  if (!has(side) && !has(vertical)) return EdgeConner;
  if (has(diagonal)) return None;
  return has(side) ? TopBottomSide : LeftRightSide;
}

void SoilObstacle::UpdateCornerType() {
  using enum SoilCornerType;
  soilCornerType = GetSoilCornerType();
  backGroundSpriteRenderer->GetObject().SetActive(false);
  const auto& meta = static_cast<const SoilObstacleMeta&>(*ItemMeta);
  ArrangeQuarterSprite(*topLeftSoilQuarterSpriteRenderer, meta.topLeftSoilQuarterSpriteTypeDictionary,
                       GetQuarterSpriteType(Left, Top, TopLeft));
  ArrangeQuarterSprite(*topRightSoilQuarterSpriteRenderer, meta.topRightSoilQuarterSpriteTypeDictionary,
                       GetQuarterSpriteType(Right, Top, TopRight));
  ArrangeQuarterSprite(*bottomLeftSoilQuarterSpriteRenderer, meta.bottomLeftSoilQuarterSpriteTypeDictionary,
                       GetQuarterSpriteType(Left, Bottom, BottomLeft));
  ArrangeQuarterSprite(*bottomRightSoilQuarterSpriteRenderer, meta.bottomRightSoilQuarterSpriteTypeDictionary,
                       GetQuarterSpriteType(Right, Bottom, BottomRight));
}

void SoilObstacle::ArrangeQuarterSprite(Engine::SpriteRenderer& renderer,
                                        const SoilQuarterSpriteTypeDictionary& dictionary, SoilQuarterSpriteType type) {
  const auto entry = dictionary.find(type);
  renderer.sprite = entry == dictionary.end() ? nullptr : entry->second.sprite;
  if (entry != dictionary.end()) renderer.GetTransform().SetLocalEuler(entry->second.localEulerAngles);
}

void SoilObstacle::UpdateBrickPart() {
  while (brickContainer->ChildCount() > 0) brickContainer->Child(0).DestroyNow();
  const auto entry =
      soilCornerTypeBrickPartDict.find(static_cast<SoilCornerType>(static_cast<int>(soilCornerType) & SideNeighbours));
  if (entry == soilCornerTypeBrickPartDict.end() || entry->second.bricks.empty()) return;
  const SoilBrickPartConfig& config = entry->second;
  Object& brick = config.bricks[(Location.x + Location.y) % config.bricks.size()]->Copy(brickContainer.Get());
  if (config.isMirror) brick.GetTransform().SetLocalScale({-1, 1, 1});
}

std::vector<Engine::Renderer*> SoilObstacle::GetRenderersForTutorial() const {
  std::vector<Engine::Renderer*> renderers{
      topLeftSoilQuarterSpriteRenderer.Get(), topRightSoilQuarterSpriteRenderer.Get(),
      bottomLeftSoilQuarterSpriteRenderer.Get(), bottomRightSoilQuarterSpriteRenderer.Get()};
  for (Engine::SpriteRenderer* brick : brickContainer->GetAllInChildren<Engine::SpriteRenderer>())
    renderers.push_back(brick);
  renderers.push_back(healthBombSpriteRenderer.Get());
  return renderers;
}
