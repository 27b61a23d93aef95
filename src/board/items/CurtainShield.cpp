/*
 * Lays out a curtain from three stretched meshes and a chain, and counts down the pieces that it
 * still needs. Size, target and count come from the shield's extra record. The countdown has two
 * halves: DecreaseMissionTargetByOne lowers the real count and tells the level when it is full,
 * while MissionTargetAnimationCompleted shows the count it is handed and, at 0, unlocks the chain
 * and schedules Open. RemainingMissionTargetCount links the two and also decides whether the
 * curtain still shakes when it cannot be linked.
 */
#include "board/items/CurtainShield.h"

#include "board/effects/skeletons/CurtainChainSpineController.h"
#include "board/grid/BoardCell.h"
#include "board/items/ShieldMeta.h"
#include "board/level/LevelManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/Constants.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/delayed/DelayedCall.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"

ENGINE_COMPONENT(CurtainShield);

using Game::Audio::AudioEnum;
using Game::Common::Constants::InitialVisualContainerScale;

namespace {

// The inverse of the x scale that Item::Initialize gives the visual container. ArrangeCurtain
// multiplies the width in cells by it.
constexpr float BaseScale = 1 / InitialVisualContainerScale.x;
constexpr float OpeningDelay = 0.7f;  // the chain breaks meanwhile

}  // namespace

// Falls back to a default record when the extra is absent or of another type, since dynamic_cast
// gives null in both cases. Callers therefore need no check of their own.
const CurtainShieldExtraBase& CurtainShield::Extra() const {
  static const CurtainShieldExtraBase usual;
  const auto* extra = dynamic_cast<const CurtainShieldExtraBase*>(ShieldInfo.shieldExtraBase.get());
  return extra ? *extra : usual;
}

Vec2Int CurtainShield::ItemSize() const { return {Extra().width, Extra().height}; }
int CurtainShield::MissionTargetPriority() const { return Extra().missionTargetPriority; }
int CurtainShield::MissionTargetId() const { return Extra().missionTargetId; }
int CurtainShield::MissionTargetCount() const { return Extra().missionTargetCount; }

Vec3 CurtainShield::GetScoreIndicatorPosition() const {
  return curtainChainSpineController->GetCountTransformPosition();
}

void CurtainShield::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart,
                               int customHealth) {
  // The base call has to come first: it stores ItemMeta, which the next line reads, and sets
  // CustomSize from the meta, which is then replaced by the size in the extra record.
  GenericShield::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  _initialSortingOrder = ItemMeta->spriteSortingOrder;
  CustomSize = ItemSize();
  // A reused curtain may still hold the -1 of its last opening, so the count starts afresh here.
  RemainingMissionTargetCount = MissionTargetCount();
  curtainChainSpineController->Init(SpineAnimationType::CurtainChain);
  curtainChainSpineController->PrepareForStart(CustomSize.y);
  ArrangeCurtain(CustomSize.x, CustomSize.y);
}

// Returns true just for the call that takes the count from 1 to 0. A target of 2 gives false, then
// true, then false again, so the level is told once.
bool CurtainShield::DecreaseMissionTargetByOne() {
  if (RemainingMissionTargetCount <= 0) return false;
  if (--RemainingMissionTargetCount > 0) return false;
  LevelManager::Instance()->CurrentLevel()->MissionTargetCompleted(*this);
  return true;
}

void CurtainShield::MissionTargetAnimationCompleted(int missionTargetCountForAnimation) {
  if (missionTargetCountForAnimation < 0) return;
  HapticManager::PlayEmphasisHaptic(0.16f, 0.5f);
  curtainChainSpineController->PlayHitAnimation(true);
  curtainChainSpineController->UpdateCountText(missionTargetCountForAnimation);
  if (missionTargetCountForAnimation == 0) {
    // At 0 or below, further pieces are not counted and PlayNotLinkableAnimation does nothing, so
    // no shake disturbs the opening.
    RemainingMissionTargetCount = -1;
    curtainChainSpineController->PlayDestroyAnimation(static_cast<PieceType>(MissionTargetId()));
    AudioManager::Play(AudioEnum::CurtainUnlock);
    Game::Common::Utils::DelayedCall(OpeningDelay, Action<>(this, &CurtainShield::Open), LevelManager::LevelUniqueId,
                                     false);
  }
  AudioManager::Play(AudioEnum::MetalHitLightRing);
}

void CurtainShield::PlayNotLinkableAnimation(bool) {
  if (RemainingMissionTargetCount <= 0) return;
  // A shake that is cut short leaves the container off centre. Without the reset the next one
  // would start from there and the curtain would drift.
  IsPlayNotLinkableAnim.Kill();
  visualContainer->GetTransform().SetLocalPosition({});
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  IsPlayNotLinkableAnim = Engine::Tweens::ShakePosition(
      visualContainer, constants.notLinkableAnim2X2ShakeVector / InitialVisualContainerScale.x,
      constants.notLinkableShakeAndPunchDuration, constants.notLinkableAnim2X2ShakeVibrato, 0);
  HapticManager::PlayEmphasisHaptic(0.1936f, 0.48f);
  curtainChainSpineController->PlayHitAnimation(false);
}

void CurtainShield::ArrangeCurtain(int width, int height) {
  const auto w = static_cast<float>(width), h = static_cast<float>(height);
  Transform& container = curtainContainer->GetTransform();
  // Moves the container right by half of the extra columns, so a curtain of width 1 stays at x =
  // 0.
  container.SetLocalPosition({(w - 1) * 0.5f * (BaseScale + curtainPartXStartPosition), 0.1f, 0});
  container.SetLocalScale({container.LocalScale().x, curtainContainerYScale, container.LocalScale().z});

  _neededMiddlePartCount = 2 * height - 2;
  // The parts stack without gaps, two units to a cell. For a height of 3 the bottom part is
  // centred at bottomY, the middle one, 4 units high, at bottomY + 2.5 and the top one at bottomY
  // + 5, which makes 6 units. At a height of 1 the middle part has no height.
  const float middle = 2 * h - 2, bottomY = curtainPartYStartPosition;
  const auto arrange = [&](Engine::MeshRenderer& part, float y, float partHeight) {
    part.GetObject().SetActive(true);
    part.GetTransform().SetLocalPosition({0, y, 0});
    part.GetTransform().SetLocalScale({BaseScale * w, partHeight, 0});
    part.textureRepeat = {2 * w, 0.99f};
    part.order = _initialSortingOrder;
  };
  arrange(*curtainBottomPartMeshRenderer, bottomY, 1);
  arrange(*curtainMiddlePartMeshRenderer, bottomY + (middle + 1) * 0.5f, middle);
  arrange(*curtainTopPartMeshRenderer, bottomY + 2 * h - 1, 1);

  // The stick hangs from the top part, so its world position is right only after the parts have
  // been arranged.
  curtainChainSpineController->GetTransform().SetPosition(curtainStickTransform->GetTransform().Position());
  curtainChainSpineController->UpdateCountText(MissionTargetCount());
  curtainChainSpineController->UpdateSkin(
      std::string(GetCurtainShieldSpineSkinName(static_cast<PieceType>(MissionTargetId()))));
  if (ShieldInfo.shieldExtraBase) {
    testInitializeWidth = width;
    testInitializeHeight = height;
  }
}

// A piece type without a case of its own gets the red skin.
std::string_view CurtainShield::GetCurtainShieldSpineSkinName(PieceType pieceType) {
  switch (pieceType) {
    case PieceType::Green: return "green";
    case PieceType::Yellow: return "yellow";
    case PieceType::Blue: return "blue";
    case PieceType::Purple: return "purple";
    default: return "red";
  }
}

std::vector<Engine::Renderer*> CurtainShield::GetRenderersForTutorial() const {
  return {curtainMiddlePartMeshRenderer.Get(),
          curtainBottomPartMeshRenderer.Get(),
          curtainStickTransform->Get<Engine::SpriteRenderer>(),
          curtainTopPartMeshRenderer.Get(),
          curtainChainSpineController->GetSkeletonMeshRenderer(),
          curtainChainSpineController->GetCountText()};
}

// The bone follower is switched off and the stick becomes a sibling of the top part.
// AfterMoveToUILayerForTutorial undoes both, so the two calls belong together.
void CurtainShield::PreMoveToUILayerForTutorial() {
  curtainChainSpineController->ChangeBoneFollowerState(false);
  curtainStickTransform->SetParent(curtainTopPartMeshRenderer->GetObject().Parent());
  curtainStickTransform->SetFirstSibling();
}

void CurtainShield::AfterMoveToUILayerForTutorial() {
  curtainChainSpineController->ChangeBoneFollowerState(true);
  curtainStickTransform->SetParent(&curtainTopPartMeshRenderer->GetObject());
}
