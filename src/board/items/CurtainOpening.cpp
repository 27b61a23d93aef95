// The animation in which a curtain rolls up and leaves the board.
#include "board/effects/particles/ParticleManager.h"
#include "board/effects/skeletons/CurtainChainSpineController.h"
#include "board/grid/BoardCell.h"
#include "board/items/CurtainShield.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/Constants.h"
#include "foundation/delayed/DelayedCall.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"

using Engine::Ease;
using Game::Audio::AudioEnum;
namespace Tweens = Engine::Tweens;

namespace {
constexpr float ChainFallTime = 1.5f;
}

// Starts the first of three stages. Open gathers the middle and bottom parts under the top one,
// RollUp flattens what is left and LeaveBoard removes the shield, each stage being started by the
// OnComplete of a tween in the one before.
void CurtainShield::Open() {
  HapticManager::PlayEmphasisHaptic(0.1936f, 0.48f);
  AudioManager::Play(AudioEnum::CurtainOpen);
  const int level = LevelManager::LevelUniqueId;
  Transform& middle = curtainMiddlePartMeshRenderer->GetTransform();
  Transform& bottom = curtainBottomPartMeshRenderer->GetTransform();
  const Transform& top = curtainTopPartMeshRenderer->GetTransform();

  const auto repeat = [this] {
    curtainMiddlePartMeshRenderer->textureRepeat.y = curtainMiddlePartMeshRenderer->GetTransform().LocalScale().y;
  };
  // Scaling works around the centre, so the centre must rise by half the height for the upper edge
  // to stay still. A curtain 3 cells high has a middle part of 4 units, which therefore rises by
  // 2.
  const float up = static_cast<float>(_neededMiddlePartCount) * 0.5f, seconds = curtainMidScaleDownDuration;
  Tweens::ScaleY(middle, 0, seconds).SetEase(Ease::Linear).OnUpdate(this, repeat).SetId(level);
  Tweens::MoveLocalY(middle, middle.LocalPosition().y + up, seconds).SetEase(Ease::Linear).SetId(level);
  Tweens::MoveLocalY(bottom, top.LocalPosition().y - 1, seconds)
      .SetEase(Ease::Linear)
      .SetId(level)
      .OnComplete(this, &CurtainShield::RollUp);
}

void CurtainShield::RollUp() {
  const int level = LevelManager::LevelUniqueId;
  // With a scale-down value of 0.4 the top part rises by 0.3, which keeps its upper edge in place.
  // The bottom part rises by 1.2, so its centre goes from 1 below the top part's to 0.1 below it.
  const float shrunk = 1 - curtainTopScaleDownValue, seconds = curtainTopScaleDownDuration;
  const auto shrink = [&](Engine::MeshRenderer& part, float up) {
    Transform& place = part.GetTransform();
    Tweens::MoveLocalY(place, place.LocalPosition().y + up, seconds).SetEase(Ease::Linear).SetId(level);
    return Tweens::ScaleY(place, curtainTopScaleDownValue, seconds).SetEase(Ease::Linear).SetId(level);
  };
  shrink(*curtainTopPartMeshRenderer, shrunk * 0.5f);
  shrink(*curtainBottomPartMeshRenderer, shrunk * 2).OnComplete(this, &CurtainShield::LeaveBoard);
}

void CurtainShield::LeaveBoard() {
  if (IsInPool) return;  // the level was left while the curtain opened
  AudioManager::Play(AudioEnum::CurtainBreak);
  PlayDestroyParticles();

  // The chain is still falling when the curtain is pooled; it is reattached later.
  Object& chain = curtainChainSpineController->GetObject();
  // The parent is remembered before the move, because comeBack has to restore it after the curtain
  // has gone.
  const Ref<Object> parent = chain.Parent();
  chain.SetParent(GetObject().Parent());
  const auto comeBack = [&chain, parent] {
    if (parent) chain.SetParent(parent.Get());
  };
  Game::Common::Utils::DelayedCall(ChainFallTime, Action<>(&chain, comeBack), LevelManager::LevelUniqueId);

  // The shield comes off its cell before the linkable cells are worked out, so that the result
  // reflects the board without it.
  CurrentBoardCell->RemoveShield(*this, -1);
  BoardManager::Instance()->CalculateLinkableBoardCells(false);
}

void CurtainShield::PlayDestroyParticles() {
  const Ref<MultipleParticleSystemParent> particle = ParticleManager::GetCurtainDestroyParticle();
  if (!particle) return;
  const float b = 1 / Game::Common::Constants::InitialVisualContainerScale.x;
  const int width = ItemSize().x;
  const Vec3 top = curtainTopPartMeshRenderer->GetTransform().Position();
  // The centre of the leftmost column lies (width - 1) / 2 columns left of the middle, which is
  // one column for a width of 3.
  const float left = top.x - b * static_cast<float>(width - 1) * 0.5f;
  for (int i = 1; i <= 2 * width - 2; ++i)
    particle->Play(nullptr, {left + b * static_cast<float>(i) * 0.5f, top.y - 0.25f, top.z});
}
