// The visuals of a road block: the parts of its arm, their retraction and their shimmer.
#include "board/effects/particles/ParticleManager.h"
#include "board/effects/particles/ParticlePlayback.h"
#include "board/effects/skeletons/SpineController.h"
#include "board/items/ObstacleMeta.h"
#include "board/level/LevelManager.h"
#include "board/obstacles/RoadBlockObstacle.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "guidance/audio/AudioManager.h"

// Retractable has all its code in its header, so its registration sits here, in a source file.
ENGINE_COMPONENT(Retractable);

bool RoadBlockObstacle::IsHorizontal() const {
  return _roadBlockExtra.direction == Direction::Right || _roadBlockExtra.direction == Direction::Left;
}

// Turns the whole-cell step of the direction into a vector that can be multiplied by a distance.
Vec3 RoadBlockObstacle::GetDirectionMultiplier() const {
  return Vec2(RoadBlockObstacleExtra::GetDirectionMultiplier(_roadBlockExtra.direction));
}

SpinePlayAnimationType RoadBlockObstacle::GetHitAnimation() const {
  switch (_roadBlockExtra.direction) {
    case Direction::Left: return SpinePlayAnimationType::RoadBlockLeft;
    case Direction::Top: return SpinePlayAnimationType::RoadBlockUp;
    case Direction::Down: return SpinePlayAnimationType::RoadBlockDown;
    default: return SpinePlayAnimationType::RoadBlockRight;
  }
}

// Parts in use count as well, so a second call while all parts are lent out does not create
// another set.
void RoadBlockObstacle::InitializeForPool() {
  if (_retractablePool.empty() && _inUsedRetractables.empty()) CreatePool();
}

void RoadBlockObstacle::CreatePool() {
  for (int i = 0; i < PoolSize; ++i) AddNewRetractableToPool();
}

// The copy hangs under retractableParent, so it moves and turns with the arm, and stays inactive
// until InitRetractables places it.
void RoadBlockObstacle::AddNewRetractableToPool() {
  Object& part = retractableTemplate->GetObject().Copy(retractableParent.Get());
  part.SetActive(false);
  _retractablePool.emplace_back(part.Get<Retractable>());
}

// Grows the pool when it runs dry: an arm of 12 cells needs 11 middle parts, one more than
// PoolSize, so one more is copied. The caller must add the part to _inUsedRetractables, or it
// never comes back.
Retractable& RoadBlockObstacle::GetRetractableFromPool() {
  if (_retractablePool.empty()) AddNewRetractableToPool();
  Retractable& part = *_retractablePool.front();
  _retractablePool.erase(_retractablePool.begin());
  return part;
}

void RoadBlockObstacle::ReturnRetractableToPool(Retractable& part) {
  part.GetObject().SetActive(false);
  std::erase(_inUsedRetractables, &part);
  // The end part is the single retractableTop. In the pool it could be handed out as a middle part
  // of the next arm.
  if (!part.IsTop) _retractablePool.emplace_back(part);
}

// Takes back the parts of the previous use, then lays out one part per covered cell from the block
// outwards. Initialize must have cut the length to the free cells first, or the arm would reach
// over cells it does not hold.
void RoadBlockObstacle::InitRetractables() {
  while (!_inUsedRetractables.empty()) ReturnRetractableToPool(*_inUsedRetractables.front());
  // An earlier retraction leaves the parent displaced, which would shift the whole new arm.
  retractableParent->GetTransform().SetLocalPosition({});
  const auto& meta = static_cast<const RoadBlockObstacleMeta&>(*ItemMeta);
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  for (int i = 0; i < _roadBlockExtra.length; ++i) {
    const bool isTop = i == _roadBlockExtra.length - 1;
    Retractable& part = isTop ? *retractableTop : GetRetractableFromPool();
    part.SetIsTop(isTop);
    part.ChangeSprite(isTop ? meta.retractableTopVisual : meta.retractableMidVisual);
    // The skeleton is drawn at the plain order, the end one below it and the middle parts two
    // below: 10, 9 and 8 for an order of 10. So the parts slide in behind the block.
    part.SetSortingOrder(meta.spriteSortingOrder - (isTop ? 1 : 2));

    const float offset = IsHorizontal() ? (isTop ? -0.0067f : 0.0273f) : (isTop ? -0.034f : 0);
    // Parts lie one spacing apart along the local x axis, whatever the direction; Orient turns
    // their parent.
    const float distance = offset + constants.roadBlockRetractableStartPosPadding +
                           constants.roadBlockPaddingBetweenRetractables * static_cast<float>(i);
    part.Distance = distance;
    Transform& place = part.GetTransform();
    place.SetLocalPosition({distance, 0, 0});
    place.SetLocalEuler(_retractableEulerAngles);
    // The part is turned by 270 degrees, so its local y axis runs along the arm. The second scale
    // component is therefore its length, which KeepArmInFront shortens.
    place.SetLocalScale({constants.roadBlockRetractableYScale, isTop ? 1 : constants.roadBlockRetractableXScale, 1});
    part.GetObject().SetActive(true);
    _inUsedRetractables.emplace_back(part);
  }
}

// Rotates only the arm. The skeleton instead has an animation for each direction and a position
// for each axis, and it takes the place of the main sprite, which is hidden.
void RoadBlockObstacle::Orient() {
  retractableParent->GetTransform().SetLocalAngle(_roadBlockExtra.GetAngle());
  spineController->GetTransform().SetLocalPosition(IsHorizontal() ? _horizontalSpineControllerPos
                                                                  : _verticalSpineControllerPos);
  spineController->Init(SpineAnimationType::RoadBlock);
  spineController->SetSortingOrder(ItemMeta->spriteSortingOrder);
  spineController->SetDefaultSpineAnimationInstantly(GetHitAnimation());
  spineController->ShowSpineVisual();
  visualSpriteRenderer->GetObject().SetActive(false);
}

// Moves the arm to where it belongs at the current health.
Engine::Tween RoadBlockObstacle::StartRetraction() {
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  PlayParticleAt(ParticleManager::GetRoadBlockAdditionalDamageParticle(_roadBlockExtra.direction),
                 GetTransform().Position());
  if (HasDamageAnimation()) PlayDamageAnimation(*this, {});
  // Skeleton and arm wait for the same fxDelay, so that they start together.
  spineController->PlayAnimation(this, GetHitAnimation(), fxDelay);
  spineController->SetTimeScale(constants.roadBlockSpineTimeScale);

  // OnTakeDamage has already lowered the health, so 1 means that this hit takes the last arm cell.
  const bool isLast = CurrentHealth == 1;
  AudioManager::Play(isLast ? Game::Audio::AudioEnum::CameraMotor : Game::Audio::AudioEnum::CameraFilmMoving);
  // The target is measured from the full arm, not from its present place, so quick hits add no
  // error. With a length of 3 the health falls from 4 to 3 on the first hit, giving 3 - 3 - 1 = -1
  // spacing; the next hits give -2 and -3. The negative sign pulls the arm against its direction,
  // and the last hit pulls it a little further.
  const float target =
      constants.roadBlockPaddingBetweenRetractables * static_cast<float>(CurrentHealth - _roadBlockExtra.length - 1) -
      (isLast ? constants.roadBlockLastHitPaddingOffSet : 0);
  return Engine::Tweens::MoveLocal(retractableParent, GetDirectionMultiplier() * target,
                                   (isLast ? 0.84f : 1) * constants.roadBlockRetractableMoveDuration)
      .SetDelay(fxDelay)
      .SetId(LevelManager::LevelUniqueId)
      .OnStart(this, &RoadBlockObstacle::PlayRetractAnimation)
      .OnUpdate(this, &RoadBlockObstacle::KeepArmInFront);
}

// Shortens the parts that have reached the middle of the block, because they would come out on its other side.
void RoadBlockObstacle::KeepArmInFront() {
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  const float partLength = constants.roadBlockPaddingBetweenRetractables;
  // The parent starts at zero, so the length of its position is how far the arm has moved in, for
  // each direction alike.
  const float moved = Engine::Length(Vec2(retractableParent->GetTransform().LocalPosition()));
  for (const auto& part : _inUsedRetractables) {
    // How much of the part lies beyond the middle of the block. With a part length of 1, a
    // distance of 1 and 0.7 moved, 0.8 is left. The centre goes to 0.7 + 0.4 = 1.1, which is 0.4
    // from the block, so the part spans 0 to 0.8. From 1.5 moved nothing is left and the scale is
    // 0.
    const float visible = std::max(part->Distance - moved + partLength / 2, 0.0f);
    if (visible >= partLength) continue;
    Transform& place = part->GetTransform();
    place.SetLocalPosition({moved + visible / 2, 0, 0});
    const float fullScale = part->IsTop ? 1 : constants.roadBlockRetractableXScale;
    place.SetLocalScale({place.LocalScale().x, fullScale * visible / partLength, 1});
  }
}

// The end part is only hidden and stays in _inUsedRetractables until InitRetractables collects it
// for the next use.
void RoadBlockObstacle::BreakOffEnd() {
  spineController->HideSpineVisual();
  retractableTop->GetObject().SetActive(false);
  PlayParticleAt(ParticleManager::GetRoadBlockTopDestroyParticle(_roadBlockExtra.direction),
                 retractableTop->GetTransform().Position() + GetDirectionMultiplier() * 0.12f);
}

void RoadBlockObstacle::PlayRetractAnimation() {
  // A higher speed gives a shorter time per frame: a speed of 2 gives 0.025.
  _retractableSpriteChangeDuration =
      0.05f / ConstantsManager::ParticleConstants().roadBlockRetractableSpriteChangeSpeed;
  _retractableAnimDurationTimer = 0;
  // A hit during the shimmer only restarts its total duration and leaves the frame rhythm alone. A
  // fresh shimmer starts half a frame in, so its first change comes sooner.
  if (!std::exchange(_shouldPlayRetractAnim, true)) _retractSpriteChangeTimer = _retractableSpriteChangeDuration / 2;
}

void RoadBlockObstacle::OnFrame() {
  if (!_shouldPlayRetractAnim) return;
  _retractableAnimDurationTimer += Time::Delta();
  _retractSpriteChangeTimer += Time::Delta();
  if (_retractSpriteChangeTimer <= _retractableSpriteChangeDuration) return;
  _retractSpriteChangeTimer = 0;

  // The shimmer only stops on its first frame, which is the resting look.
  if (++_retractableSpriteIndex + 1 >= retractableAnimationSprites.size()) {
    _retractableSpriteIndex = 0;
    // Checked only when the frames wrap around, so the shimmer can outlast its duration until the
    // round is finished.
    if (_retractableAnimDurationTimer > ConstantsManager::ParticleConstants().roadBlockRetractableAnimationDuration) {
      _shouldPlayRetractAnim = false;
      _retractableAnimDurationTimer = 0;
    }
  }
  // Both lists share one index, so the list for the end part must reach as far as the other; at
  // throws if it does not.
  for (const auto& part : _inUsedRetractables)
    part->ChangeSprite(
        (part->IsTop ? retractableTopAnimationSprites : retractableAnimationSprites).at(_retractableSpriteIndex));
}
