/*
 * Runs a box whose dynamites are lit one by one and which blows up the board when none is left
 * intact. Initialize turns the record into dynamites and lights for every spot, where empty spots
 * look burnt and do not count as health. Each fitting hit lights one dynamite; the last one starts
 * the blinking and shaking, and LightFuse schedules the blast for when they end. Until the box has
 * left, extra reservations hold its cell, and each one taken must be freed under the same turn id.
 */
#include "board/obstacles/racks/TntBoxObstacle.h"

#include "board/effects/particles/ParticleManager.h"
#include "board/items/ObstacleMeta.h"
#include "board/obstacles/racks/RackColors.h"
#include "board/obstacles/racks/TntBoxController.h"
#include "board/pool/PoolManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/Constants.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/utils/Lists.h"
#include "guidance/audio/AudioManager.h"

ENGINE_COMPONENT(TntBoxObstacle);

using Game::Audio::AudioEnum;
namespace Tweens = Engine::Tweens;

void TntBoxObstacle::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart,
                                int customHealth) {
  Obstacle::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  const auto* extra = dynamic_cast<const TntBoxObstacleExtra*>(boardCell.BoardCellMeta->extra.get());
  // A box created during play skips the record of the cell. Its own record was cleared on the way
  // to the pool, so it gets a random one below.
  if (isOnLevelStart && extra) _extra = *extra;
  RackColors::CutToSpots(_extra.dynamites, SpotCount, Location);
  // Only a record with an entry for every spot may leave spots empty.
  if (_extra.dynamites.size() < SpotCount) std::erase(_extra.dynamites, DynamiteColor::None);
  // Covers a missing record and one with only empty entries, so the box starts with at least one
  // dynamite to light.
  if (CountRecordedDynamites() == 0) _extra.dynamites = RackColors::MakeRecord<DynamiteColor>(CurrentHealth, SpotCount);
  // Empty entries are not health: a record for every spot with three colours in it gives 3.
  CurrentHealth = CountRecordedDynamites();
  // Needed before ArrangeSpots, which draws the colours of burnt dynamites from this list.
  _randomPiecesList = RackColors::OfCurrentLevel();
  ArrangeSpots(CurrentHealth);
}

int TntBoxObstacle::CountRecordedDynamites() const {
  return static_cast<int>(std::ssize(_extra.dynamites) - std::ranges::count(_extra.dynamites, DynamiteColor::None));
}

bool TntBoxObstacle::GetCustomTargetCount(int& count) const {
  // Taken from the record, so the number does not fall as dynamites are lit.
  count = CountRecordedDynamites();
  return true;
}

const std::vector<int>& TntBoxObstacle::GetCorrespondingSpotsFromMeta(int count) const {
  const auto& meta = static_cast<const TntBoxObstacleMeta&>(*ItemMeta);
  const std::vector<int>* byCount[] = {&meta.spotIndexes1Bottle, &meta.spotIndexes2Bottle, &meta.spotIndexes3Bottle,
                                       &meta.spotIndexes4Bottle, &meta.spotIndexes5Bottle, &meta.spotIndexes6Bottle,
                                       &meta.spotIndexes7Bottle, &meta.spotIndexes8Bottle};
  // The count must be from 1 to 8; a count of 1 picks the first list.
  return *byCount[count - 1];
}

void TntBoxObstacle::ArrangeSpots(int spotCount) {
  SendDynamitesToPool();
  // An empty entry can remain only in a record that covers every spot, so such a record is read by
  // position: entry 2 goes to spot 2. A shorter one such as red, empty, blue has become red, blue
  // and uses the layout for two dynamites.
  const bool isPositional = Game::Common::Contains(_extra.dynamites, DynamiteColor::None);
  if (isPositional) {
    for (int spot = 0; spot < SpotCount; ++spot) AddDynamite(_extra.dynamites[spot], spot);
    return;
  }
  const std::vector<int>& spots = GetCorrespondingSpotsFromMeta(spotCount);
  // These spots count from 0, unlike those of the bottle holder.
  for (int i = 0; i < spotCount; ++i) AddDynamite(_extra.dynamites[i], spots.at(i));
  // The spots that the layout leaves out are filled as well, so every spot has a dynamite and its
  // lights are set.
  for (int spot = 0; spot < SpotCount; ++spot)
    if (!Game::Common::Contains(spots, spot)) AddDynamite(DynamiteColor::None, spot);
}

// An empty spot shows a burnt dynamite of a random colour.
void TntBoxObstacle::AddDynamite(DynamiteColor color, int spot) {
  const bool isBurnt = color == DynamiteColor::None;
  auto& dynamite = PoolManager::Get<TntBoxDynamite>();
  dynamite.Initialize(isBurnt ? GetRandomColor() : color, spot, *dynamiteParent,
                      spotsParent->Child(spot).GetTransform().Position());
  // The hit flag keeps FindPartToHit from choosing a burnt filler, which has no point of health
  // behind it.
  if (isBurnt) dynamite.SetHit();
  SetLights(spot, isBurnt);
  _dynamites.emplace_back(dynamite);
}

DynamiteColor TntBoxObstacle::GetRandomColor() const {
  return static_cast<DynamiteColor>(RackColors::PickRandom(_randomPiecesList));
}

void TntBoxObstacle::SetLights(int spot, bool isDamaged) {
  // Each spot has a pair of lights, and exactly one of the two is switched on here.
  _damagedLights.at(spot)->SetActive(isDamaged);
  _nonDamagedLights.at(spot)->SetActive(!isDamaged);
}

void TntBoxObstacle::SendDynamitesToPool() {
  for (const auto& dynamite : std::exchange(_dynamites, {})) PoolManager::ReturnToPool(*dynamite);
}

void TntBoxObstacle::OnSentBackToPool() {
  // The tweens act on the lights and transforms of the box, so they end before it is handed back;
  // killing the shake also restores scale and rotation.
  _blink.Kill();
  _destroyShake.Kill();
  Obstacle::OnSentBackToPool();
  SendDynamitesToPool();
  _extra = {};
}

void TntBoxObstacle::OnTakeDamage(const ItemDamageParams& itemDamageParams) {
  // With no intact dynamite of the link's colour nothing is lit, and the hit completes with false.
  if (TntBoxDynamite* dynamite = RackColors::FindPartToHit(_dynamites, itemDamageParams.DamageType))
    OnHitAction(*dynamite, itemDamageParams);
  if (CurrentHealth == 0) return LightFuse(itemDamageParams);
  UpdateObstacleState(::ObstacleState::Stationary);
  itemDamageParams.OnComplete(false);
}

void TntBoxObstacle::OnHitAction(TntBoxDynamite& dynamite, const ItemDamageParams& itemDamageParams) {
  // Lowered first, because the branch below tells the last dynamite from the others by the new
  // value.
  --CurrentHealth;
  dynamite.SetHit();
  SetLights(dynamite.Spot, true);
  if (CurrentHealth > 0) {
    // Fillers and burning dynamites swing along with the one that was hit.
    for (const auto& each : _dynamites) each->PlayHitTween();
    PlayOnDamageShakeAnimation();
    dynamite.PlayIdleParticles();
  } else {
    PreExplosionAnim();
    for (const auto& each : _dynamites) {
      // The steady fuse effects give way to a short burst on every dynamite, fillers included, for
      // the time until the blast.
      each->StopIdleParticles();
      each->PlaySingleDamageParticles();
    }
    AudioManager::Play(AudioEnum::TntEnergyZap);
    PlayOnDestroyShakeAnimation();
  }
  PlayParticleAt(ParticleManager::GetTntObstacleDamageParticle(dynamite.pieceType), dynamite.GetTransform().Position());
  if (HasDamageSfx()) PlayDamageSound();
  DispatchItemExploded(itemDamageParams);
}

// The completion releases the box's own reservation; two more keep it in place and its turn open until the blast.
void TntBoxObstacle::LightFuse(const ItemDamageParams& itemDamageParams) {
  UpdateObstacleState(::ObstacleState::Exploding);
  const int turnId = itemDamageParams.TurnId;
  // Taken before OnComplete releases the box's own reservation, so the cell is not free for a
  // moment in between.
  CurrentBoardCell->OccupyBoardCell(turnId);
  CurrentBoardCell->OccupyBoardCell(turnId);
  itemDamageParams.OnComplete(true);

  CallLater(0.14f, [] { AudioManager::Play(AudioEnum::TntPreBoomClock); });
  const auto blast = [this, turnId, itemDamageParams] {
    for (const auto& dynamite : _dynamites) {
      dynamite->StopSingleDamageParticles();
      PlayParticleAt(ParticleManager::GetTntObstacleDynamiteDestroyParticle(dynamite->pieceType),
                     dynamite->GetTransform().Position());
    }
    // The blast takes a new damage id, so targets that remember the id of the hit that lit the box
    // do not refuse it. It also adds its own reservations to the cell before the box starts to
    // leave.
    TntBoxController::Activate(Location, turnId, -1);
    TakeActionForDestroyAnimation(itemDamageParams);
  };
  CallLater(ConstantsManager::ParticleConstants().tntObstacleExplosionDelay, {this, blast});
}

void TntBoxObstacle::TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) {
  TryPlayDestroySound();
  const auto leave = [this, turnId = itemDamageParams.TurnId] {
    // The blink is stopped before the lights go off, or its next step could switch them on again.
    _blink.Kill();
    for (const auto& light : _damagedLights) light->SetActive(false);
    BoardCell& cell = *CurrentBoardCell;
    // These two match the reservations taken in LightFuse; those of the blast are freed by
    // TntBoxController.
    cell.FreeBoardCellForTurn(turnId);
    cell.FreeBoardCellForTurn(turnId);
    ShiftBoard();
  };
  AfterDestroyAnimation({this, leave});
}

void TntBoxObstacle::PreExplosionAnim() {
  // Builds an action that switches all lights at once. The extra parentheses below run one
  // immediately, while the sequence keeps the others for later.
  const auto switchAll = [this](bool isDamaged) {
    return Action<>(this, [this, isDamaged] {
      for (int spot = 0; spot < SpotCount; ++spot) SetLights(spot, isDamaged);
    });
  };
  const float delay = ConstantsManager::ParticleConstants().preExplosionBlinkDelay;
  switchAll(true)();
  // Each round switches the damaged lights off after one delay and on after another. With a delay
  // of 0.1 s, three rounds take 0.6 s and end with the damaged lights on.
  _blink = Tweens::NewSequence()
               .AppendInterval(delay)
               .AppendCall(switchAll(false))
               .AppendInterval(delay)
               .AppendCall(switchAll(true))
               .SetLoops(3);
}

void TntBoxObstacle::PlayOnDestroyShakeAnimation() {
  // Earlier shakes are ended first, so that they do not move the visuals together with the new
  // sequence.
  StopShakeTweens();
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  // The shake lasts as long as the fuse, so it ends when the blast is due.
  const float duration = constants.tntObstacleExplosionDelay;
  // Dividing by the container's initial scale cancels that scale: a strength of 1 at scale 0.5
  // becomes 2.
  const Vec3 strength = constants.tntOnDestroyShakeVector / Game::Common::Constants::InitialVisualContainerScale.x;
  const auto rest = [this] {
    rotateTransform->GetTransform().SetLocalScale(1);
    rotateTransform->GetTransform().SetLocalRotation({});
  };
  // The box swells during the first quarter, holds its size and shrinks back in the last
  // sixteenth. For a duration of 1.6 s it grows until 0.4 s and shrinks from 1.5 s to 1.6 s. If
  // the sequence is killed early, rest brings scale and rotation back.
  _destroyShake =
      Tweens::NewSequence()
          .Append(Tweens::ShakePosition(GetVisualSpriteTransform(), strength, duration, constants.tntOnDestroyVibrato,
                                        0, false))
          .Join(Tweens::Scale(rotateTransform, constants.tntObstacleScaleVector, 0.25f * duration)
                    .SetEase(Engine::Ease::Linear))
          .Join(Tweens::PunchRotation(rotateTransform, constants.tntObstacleRotateStr, duration,
                                      constants.tntObstacleRotateVibrato, constants.tntObstacleRotateElasticity))
          .Insert(0.9375f * duration,
                  Tweens::Scale(rotateTransform, 1, 0.0625f * duration).SetEase(Engine::Ease::Linear))
          .OnKill(this, rest);
}

void TntBoxObstacle::PlayNotLinkableAnimation(bool) {
  if (!CanPlayNotLinkableAnimation()) return;
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  ShakeVisualContainer(constants.notLinkableAnim2X2ShakeVector, constants.notLinkableShakeAndPunchDuration,
                       constants.notLinkableAnim2X2ShakeVibrato);
}

std::vector<Engine::Renderer*> TntBoxObstacle::GetRenderersForTutorial() const {
  std::vector<Engine::Renderer*> renderers{visualSpriteRenderer.Get()};
  for (const auto& dynamite : _dynamites) renderers.push_back(dynamite->GetRenderer());
  // Only the lights for intact dynamites are handed over; those for damaged ones are left out.
  for (const auto& light : _nonDamagedLights) renderers.push_back(light->Get<Engine::SpriteRenderer>());
  return renderers;
}

// A tutorial moves and scales each renderer by itself, so none may be a child of another meanwhile.
void TntBoxObstacle::PreMoveToUILayerForTutorial() {
  // Both parents become siblings of the box sprite. AfterMoveToUILayerForTutorial must follow to
  // put them back under it, so that they move with the box again.
  for (const auto& parts : {dynamiteParent, spotsParent}) parts->SetParent(visualSpriteRenderer->GetObject().Parent());
}

void TntBoxObstacle::AfterMoveToUILayerForTutorial() {
  for (const auto& parts : {dynamiteParent, spotsParent}) parts->SetParent(&visualSpriteRenderer->GetObject());
}
