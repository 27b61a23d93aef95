#pragma once
#include "board/grid/BoardCell.h"
#include "engine/objects/Component.h"

class MultipleParticleSystemParent;

namespace Game::HintSystem {

// Marks the last few mission targets on the board with a particle effect, every few seconds.
class TargetHighlight {
 public:
  static constexpr int WaitSeconds = 4, MostTargets = 3;

  explicit TargetHighlight(Component& owner) : _owner(owner) {}

  void OnLevelCreated();
  void ArmIfFewTargetsRemain();
  void StopTimer() { _targetHighlightTimer.Stop(); }
  void DisableTargetHighlight();

  static BoardCells FindTargetCells();

 private:
  void StartTargetHighlightTimer();
  Engine::Task<> RunTimer();
  bool ShowTargetHighlight();

  Component& _owner;
  Engine::Routine _targetHighlightTimer;
  Ref<MultipleParticleSystemParent> _targetHighlightParticle;
};

}  // namespace Game::HintSystem
