// Changes a piece into another one in place.
#include "analytics/TallymetricEventHelper.h"
#include "board/effects/particles/ParticleManager.h"
#include "board/effects/particles/ParticlePlayback.h"
#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardCell.h"
#include "board/grid/BoardLooks.h"
#include "board/items/MetaManager.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"
#include "board/replay/ErrorReport.h"
#include "board/specials/SpecialsUtils.h"
#include "board/specials/propeller/PropellerProjectileCreationController.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/tween/Tweens.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"
#include "meta/rewards/RewardSpriteManager.h"

using Game::Audio::AudioEnum;
using Game::Common::Utils::DelayedCall;
namespace Tweens = Engine::Tweens;

namespace {

constexpr float SoundDelay = 0.045f, BoosterSoundDelay = 0.32f;  // after the old sprite has disappeared
constexpr float EffectDuration = 1;
constexpr float HurriedTimeScale = 1.7f;  // of a skeleton that a combo already needs

// The order of the tests decides when several flags are set: a booster change that also carries
// the win streak flag takes the first duration. A plain link change, with none of these flags,
// takes 0.2 s if LinkInstantDestroy is on and 0.4 s if it is off.
float ScaleDownDuration(Piece::Change change) {
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  if (change.IsFromAnotherSpecial || change.IsFromBooster) return constants.pieceConversionScaleDownDurationForCb;
  if (change.IsFromWinStreak) return constants.pieceConversionScaleDownDurationForWinStreak;
  return RemoteConfigs::LinkInstantDestroy ? 0.2f : 0.4f;
}

// Changes made from another special share the unique source for SpecialPieceCreate, while a single
// change plays its sound by itself.
void PlayChangeFeedback(bool isOneOfMany) {
  if (isOneOfMany) {
    HapticManager::PlayEmphasisHaptic(0.16f, 0.5f, 1, 0);
    AudioManager::PlayOnUniqueSource(AudioEnum::SpecialPiece, UniqueAudioSourceType::SpecialPieceCreate);
  } else {
    AudioManager::Play(AudioEnum::SpecialPiece);
    HapticManager::PlayEmphasisHaptic(0.1936f, 0.48f, 1, 0);
  }
}

// The particle effect of a change. It can be returned early and more than once.
class ConversionEffect : public Tracked {
 public:
  // The pool may hand out nothing, so the other methods have to check the particle too. As a child
  // of the piece the effect follows it when it falls during the change.
  ConversionEffect(Piece& piece, bool isLight)
      : _particle(isLight ? PoolManager::GetWinStreakConversionParticle() : PoolManager::GetPieceConversionParticle()) {
    if (!_particle) return;
    _particle->SetParent(&piece.GetObject());
    _particle->GetTransform().SetLocalPosition({});
  }

  // With 0 seconds the particle stays as the pool gave it. Otherwise it is switched off until the
  // call fires, and that call checks the particle again because Return may have emptied it in the
  // meantime.
  void PlayAfter(float seconds) {
    if (!_particle || seconds == 0) return;
    _particle->SetActive(false);
    DelayedCall(seconds,
                Action<>(this,
                         [this] {
                           if (_particle) _particle->SetActive(true);
                         }),
                LevelManager::LevelUniqueId, false);
  }

  // The particle leaves the piece before it goes to the pool, so it no longer moves with it.
  // Emptying the member is what lets the timed return follow an early one without giving back the
  // same particle twice.
  void Return() {
    if (_particle) _particle->SetParent(PoolManager::GetParticleParentT());
    PoolManager::ReturnParticleToPool(std::exchange(_particle, nullptr));
  }

 private:
  PoolManager::Particle _particle;
};

// Counts the old piece as exploded once it is hidden.
void ExplodeLater(int itemId, DamageType damageType, Vec3 position) {
  // The id and position are copied because the piece has a different type by the time this runs.
  // The call is bound to the board manager, so it does not depend on what becomes of the piece.
  const auto explode = [itemId, damageType, position] {
    Signals::Get<ItemExploded>().Dispatch(itemId, -1, damageType, position);
  };
  DelayedCall(ConstantsManager::ParticleConstants().pieceConversionScaleDownDurationForCb,
              Action<>(BoardManager::Instance().Get(), explode), LevelManager::LevelUniqueId);
}

}  // namespace

// All signals go out before the change, while ItemId() and IsSpecial still describe the old piece.
// Moving the change up would report the new special as the item that exploded.
void Piece::CreateSpecialPieceFromLink(PieceType specialPieceType, int damageId, int turnId) {
  // With LinkInstantDestroy the right side is not evaluated, so no mission animation is started
  // here and the piece shrinks in the ordinary way.
  const bool isInFlight = !RemoteConfigs::LinkInstantDestroy && PlayMissionElementAnim(true, 0);
  Signals::Get<ItemExploded>().Dispatch(ItemId(), damageId, DamageType::Link, GetTransform().Position());
  if (!IsSpecial) Signals::Get<PieceDamagedByLink>().Dispatch(Location, damageId, turnId);
  TallymetricEventHelper::CreatedSpecialPiece(specialPieceType);
  Signals::Get<SpecialPieceCreated>().Dispatch(specialPieceType, this);
  ChangeToSpecialPieceTypeWithAnimation(specialPieceType, {.AsksForShift = true});
  // The old sprite is already hidden because its copy is flying, so there is nothing to shrink and
  // the next look appears at once. The type None keeps the feedback alive; it still comes 0.4 +
  // 0.045 = 0.445 s after the change began.
  if (isInFlight) FinishPieceTypeChangeTween(PieceChangeAnimInterruptType::None);
}

// Stops all tweens on the piece's visuals, so that a change starts from rest.
void Piece::StopVisualTweens() {
  KillAllScaleSequences();
  StopLinkSequences();
  BeforeDamageSequence.Pause();
  // A stopped tween leaves its last values behind, so they are put back by hand. The scale of the
  // visual sprite is not among them; callers reset or animate it themselves.
  GetTransform().SetLocalScale(1);
  visualContainer->GetTransform().SetLocalPosition({});
  GetVisualSpriteTransform().SetLocalPosition({});
}

// Only the picture changes slowly. The meta is replaced within this call, and onComplete also runs
// within it, before the animation has ended. It runs for an unknown type as well, so a caller that
// waits for it can go on.
void Piece::ChangeToSpecialPieceTypeWithAnimation(PieceType pieceType, Change change, const Action<>& onComplete) {
  const Shared<::PieceMeta> meta = MetaManager::TryGetPieceMeta(pieceType);
  if (!meta) {
    Log::Error("There is no piece {} to turn into", static_cast<int>(pieceType));
    return onComplete();
  }
  if (change.IsFromBooster || change.IsFromWinStreak)
    ErrorReport::AddBooster(Location, pieceType, change.IsFromWinStreak);
  StopVisualTweens();
  // The meta update puts the new sprite on the renderer. It is kept for showNext and the old one
  // is put back, so that the player sees the old piece shrink.
  const Engine::Sprite old = visualSpriteRenderer->sprite;
  UpdateItemMeta(meta, -1);
  const Engine::Sprite next = std::exchange(visualSpriteRenderer->sprite, old);
  // From here on CanMove() is true, so the piece can take part in the shift requested below while
  // its picture is still changing.
  UpdatePieceState(::PieceState::Stationary);

  const float duration = ScaleDownDuration(change);
  // The feedback runs on its own timer and not at the end of the tween, so it has to check for
  // itself whether an explosion or a merge has interrupted the change.
  const auto celebrate = [this, isOneOfMany = change.IsFromAnotherSpecial] {
    // Pooling resets the interrupt type.
    if (!IsInPool && _pieceChangeAnimInterruptType == PieceChangeAnimInterruptType::None)
      PlayChangeFeedback(isOneOfMany);
  };
  // A link change with a 0.2 s shrink is heard after 0.245 s. The longer booster delay is not used
  // when the booster change comes from another special.
  const float soundDelay = change.IsFromBooster && !change.IsFromAnotherSpecial ? BoosterSoundDelay : SoundDelay;
  DelayedCall(duration + soundDelay, Action<>(this, celebrate), LevelManager::LevelUniqueId, false);

  // Both showNext and the timed return hold the effect, hence the shared pointer. It stays empty
  // for a change from another special, which shows no conversion particle of its own.
  std::shared_ptr<ConversionEffect> effect;
  if (change.IsFromAnotherSpecial) {
    _isChangedToSpecialFromAnotherSpecial = true;
  } else {
    const bool isGift = change.IsFromBooster || change.IsFromWinStreak;
    effect = std::make_shared<ConversionEffect>(*this, isGift || pieceType == PieceType::Propeller);
    // A link effect starts together with the shrinking, a gift effect only after it. For a booster
    // that is 0.26 s after the shrink, or 0.06 s before its sound.
    const float start = !isGift ? 0 : duration + (change.IsFromBooster ? 0.26f : 0.1f);
    effect->PlayAfter(start);
    // Bound to the board manager and not to the piece, so the particle finds its way back to the
    // pool even if the piece is gone by then.
    DelayedCall(start + EffectDuration, Action<>(BoardManager::Instance().Get(), [effect] { effect->Return(); }),
                LevelManager::LevelUniqueId);
  }

  // Runs when the shrink ends, whether by itself or through FinishPieceTypeChangeTween, and reads
  // the interrupt type only then. After an explosion it still swaps the sprite but returns the
  // effect early and starts no appearance animation. After a merge the new piece appears as usual,
  // with a faster skeleton.
  const auto showNext = [this, next, effect, pieceType, isFromBooster = change.IsFromBooster] {
    const bool hasExploded = _pieceChangeAnimInterruptType == PieceChangeAnimInterruptType::Explode;
    if (hasExploded && effect) effect->Return();
    visualSpriteRenderer->sprite = next;
    RefreshGlowState(false);
    const SpineAnimationType skeletonType = BoardUtils::GetSpineAnimationForCellType(static_cast<int>(pieceType));
    if (skeletonType != SpineAnimationType::None) {
      HideVisual();
      if (!hasExploded) PlaySkeletonGeneration(skeletonType, isFromBooster);
    } else {
      ReturnSpineController();
      if (hasExploded) return;
      ShowVisual();
      Tweens::Scale(GetVisualSpriteTransform(), 1, 0.2f).SetEase(Engine::Ease::OutBack);
    }
  };
  _pieceTypeChangeTween = Tweens::Scale(GetVisualSpriteTransform(), 0, duration).OnComplete(this, showNext);

  onComplete();
  if (!change.AsksForShift) return;
  // The cell has to learn about the new type before the shift, which would otherwise work with the
  // priority of the old one.
  if (CurrentBoardCell) {
    CurrentBoardCell->PriorityCalculationNeeded();
    CurrentBoardCell->CheckForTeleportingOutPoint();
  }
  BoardManager::Instance()->Shift();
}

// A piece from a booster arrives here with isOnLevelStart set, so it uses the level start
// animation. The interrupt type is read too: for a merge, a generation of 1 s is over in about
// 0.59 s.
void Piece::PlaySkeletonGeneration(SpineAnimationType skeletonType, bool isOnLevelStart) {
  visualSpriteRenderer->maskMode = Engine::MaskMode::VisibleOutside;  // a link has drawn it in front of the frame
  AssignSpineController(skeletonType);
  const auto generation =
      isOnLevelStart ? SpinePlayAnimationType::OnLevelStartGeneration : SpinePlayAnimationType::InGameGeneration;
  SpineController->PlayAnimation(this, generation, 0, SpinePlayAnimationType::Idle);
  if (_pieceChangeAnimInterruptType == PieceChangeAnimInterruptType::Merge)
    SpineController->SetTimeScale(HurriedTimeScale);
}

void Piece::FinishPieceTypeChangeTween(PieceChangeAnimInterruptType interruptType) {
  // The type must be stored first, because completing the tween runs showNext, which reads it. The
  // stored type also silences feedback that is still pending.
  _pieceChangeAnimInterruptType = interruptType;
  _pieceTypeChangeTween.Complete();
}

// Changes type and picture at once, without shrinking. A caller that has run its own scale tween
// passes false for shouldResetVisualSpriteScale to keep the scale where that tween left it.
void Piece::ChangePieceType(PieceType pieceType, bool isChangedByColorBlaster, bool shouldResetVisualSpriteScale) {
  const Shared<::PieceMeta> meta = MetaManager::TryGetPieceMeta(pieceType);
  if (!meta) {
    Log::Error("There is no piece {} to turn into", static_cast<int>(pieceType));
    return;
  }
  UpdateItemMeta(meta, -1);
  // Must follow the meta update, since the particle is chosen by the id in the new meta.
  SwitchSelectedParticle();
  StopVisualTweens();
  GetTransform().SetLocalRotation({});
  if (shouldResetVisualSpriteScale) GetVisualSpriteTransform().SetLocalScale(1);
  if (CurrentBoardCell) CurrentBoardCell->PriorityCalculationNeeded();
  if (IsSpecial && isChangedByColorBlaster) _isChangedToSpecialFromAnotherSpecial = true;
  RefreshGlowState(false);
  ShowVisual();

  const SpineAnimationType skeletonType = BoardUtils::GetSpineAnimationForCellType(static_cast<int>(pieceType));
  // A propeller made by the color blaster gets no skeleton. ChangeToEngagedRocket relies on this
  // when it puts the rocket sprite on the renderer.
  if (skeletonType == SpineAnimationType::None || (isChangedByColorBlaster && pieceType == PieceType::Propeller)) {
    ReturnSpineController();
  } else {
    visualSpriteRenderer->GetObject().SetActive(false);
    PlaySkeletonGeneration(skeletonType, false);
  }
}

void Piece::SwitchSelectedParticle() {
  const int particleId = CellMeta()->SelectedParticleSystemID();
  if (particleId == 0) return;
  // The selection is switched off while SelectedParticle still refers to the old particle. The
  // base version is called directly, which bypasses the override in Piece. An id of 0 leaves the
  // old particle in place.
  Cell::ChangeSelectedState(false, true, false);
  SelectedParticle = ParticleManager::GetParticle(particleId);
}

void Piece::TakeActionBeforePieceChangeForPaintBucket() {
  StopVisualTweens();
  // While merging, CanMove() is false, so the piece stays where it is until the repainting sets it
  // back to Stationary.
  UpdatePieceState(::PieceState::Merging);
  // A piece that has just left a link is still unmasked, and a merging one is not lowered.
  visualSpriteRenderer->maskMode = Engine::MaskMode::VisibleOutside;
}

// Unlike a change to a special, the type changes only halfway, when the sprite has shrunk to
// nothing. With a duration of 0.2 s the repaint comes at 0.2 s, the haptic at 0.245 s and the end
// at 0.4 s.
void Piece::ChangeToBasicPieceTypeForPaintBucket(PieceType color, const Action<>& onComplete) {
  const auto repaint = [this, meta = MetaManager::TryGetPieceMeta(color)] {
    UpdateItemMeta(meta, -1);
    SwitchSelectedParticle();
    SetHintVisualStatus(false, false);
    RefreshGlowState(false);
    ReturnSpineController();
    ShowVisual();
  };
  ParticlePlayback splash;
  splash.Play(ParticleManager::GetPaintBucketSplashParticle(color), GetTransform());
  // The splash is copied after Play, so the copy can stop what was started. The piece becomes free
  // before onComplete, so the caller can already let it fall.
  const auto finish = [this, splash, onComplete]() mutable {
    splash.Stop();
    UpdatePieceState(::PieceState::Stationary);
    onComplete();
  };
  const float duration = ConstantsManager::ParticleConstants().paintBucketAffectedPieceDuration;
  _pieceTypeChangeTween =
      Tweens::NewSequence()
          .Append(Tweens::Scale(GetVisualSpriteTransform(), 0, duration))
          .AppendCall(this, repaint)
          .Append(Tweens::Scale(GetVisualSpriteTransform(), 1, duration).SetEase(Engine::Ease::OutBack))
          .InsertCall(duration + SoundDelay, [] { HapticManager::PlayEmphasisHaptic(0.1936f, 0.48f, 1, 0); })
          .SetId(LevelManager::LevelUniqueId)
          .OnComplete(this, finish);
}

void Piece::ChangeToEngagedRocket() {
  // An earlier change may still be shrinking the sprite. It is dropped without its completion,
  // which would otherwise show the wrong piece, and the scale returns to 1 for a full new shrink.
  _pieceTypeChangeTween.Kill();
  GetVisualSpriteTransform().SetLocalScale(1);
  const float duration = ConstantsManager::ParticleConstants().pieceConversionScaleDownDurationForCb;
  const auto engage = [this] {
    // The type change comes first because it alters both the sprite and the skeleton. The state
    // Exploding then keeps the piece from falling away from the projectile, which is placed at its
    // position once.
    ChangePieceType(PieceType::Propeller, true, false);
    UpdatePieceState(::PieceState::Exploding);
    visualSpriteRenderer->sprite = RewardSpriteManager::GetEngagedRocketSprite();
    auto& projectile = PoolManager::Get<PropellerProjectileCreationController>();
    projectile.SetTriggerForAnimType(SpecialsUtils::IsTriplePlaneLevel());
    projectile.GetTransform().SetPosition(GetTransform().Position());
    propellerProjectileCreationController = projectile;
    IsConvertedToEngagedRocket = true;
  };
  _pieceTypeChangeTween = Tweens::Scale(GetVisualSpriteTransform(), 0, duration).OnComplete(this, engage);
  Tweens::Call(duration + SoundDelay, Action<>(this,
                                               [] {
                                                 HapticManager::PlayEmphasisHaptic(0.16f, 0.5f, 1, 0);
                                                 AudioManager::Play(AudioEnum::SpecialPiece);
                                               }))
      .SetId(LevelManager::LevelUniqueId);
}

// Has to be called while the piece still has its old type, because ItemId() is read here for both
// explosion signals. The conversion signal goes out at once, the ordinary one after the shrink.
void Piece::PieceTypeIsChangedByColorBlaster(PieceType createdSpecialPieceType) {
  PlayMissionElementAnim(true, ConstantsManager::ParticleConstants().pieceConversionScaleDownDurationForCb);
  const int id = ItemId();
  const Vec3 position = GetTransform().Position();
  Signals::Get<ItemExplodedByConversion>().Dispatch(id, DamageType::SpecialPieceColorBlaster, position);
  Signals::Get<SpecialPieceCreated>().Dispatch(createdSpecialPieceType, this);
  ExplodeLater(id, DamageType::SpecialPieceColorBlaster, position);
}

void Piece::PieceTypeIsChangedByPropeller() {
  PlayMissionElementAnim(true, ConstantsManager::ParticleConstants().pieceConversionScaleDownDurationForCb);
  const int id = ItemId();
  const Vec3 position = GetTransform().Position();
  Signals::Get<ItemExplodedByConversion>().Dispatch(id, DamageType::SpecialPiecePropeller, position);
  ExplodeLater(id, DamageType::SpecialPiecePropeller, position);
}

// Here both signals go out immediately, the ordinary explosion first, and the mission animation
// gets no scale down time.
void Piece::PieceTypeIsChangedByBoosters(bool) {
  PlayMissionElementAnim(true, 0);
  const int id = ItemId();
  const Vec3 position = GetTransform().Position();
  Signals::Get<ItemExploded>().Dispatch(id, -1, DamageType::None, position);
  Signals::Get<ItemExplodedByConversion>().Dispatch(id, DamageType::None, position);
}

void Piece::PlayEscapeAnimation(const Action<>& onComplete) {
  // Without an escape animation the caller is still answered, immediately.
  if (!SpineController || !SpineController->HasEscapeAnimation()) return onComplete();
  const auto& constants = ConstantsManager::UIAnimationConstants();
  // A larger value means slower: with 2 the egg particle waits twice as long and the skeleton runs
  // at half speed, so the two stay in step.
  const float slowness = constants.birdEscapeAnimationSpeedMultiplier;
  const ParticleManager::Group crush =
      GetPieceType() == PieceType::Bird ? ParticleManager::GetEggCrushParticle() : nullptr;
  // Shared because the delayed call writes it and finish reads it later. It stays -1 if the
  // animation ends before the particle has started, and then there is nothing to stop.
  const auto emission = std::make_shared<int>(-1);
  if (crush)
    Tweens::Call(constants.eggCrushParticleDelay * slowness,
                 Action<>(this, [this, crush, emission] { *emission = crush->Play(&GetTransform(), {}); }))
        .SetId(LevelManager::LevelUniqueId);
  const auto finish = [crush, emission, onComplete] {
    if (crush && *emission != -1) crush->Stop(*emission, false);
    onComplete();
  };
  SpineController->PlayAnimation(this, SpinePlayAnimationType::Escape, 0, SpinePlayAnimationType::None, 0,
                                 Action<>(BoardManager::Instance().Get(), finish));
  // Checked again because the call above may have led to the skeleton being returned.
  if (SpineController) SpineController->SetTimeScale(1 / slowness);
}
