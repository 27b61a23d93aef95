/*
 * Declares a shield that is drawn by its own meshes and a chain skeleton in place of a single
 * sprite. The template supplies the parts and their measurements, Initialize arranges them, and
 * the mission target overrides drive the countdown. When it ends, the private methods run in the
 * order Open, RollUp, LeaveBoard.
 */
#pragma once
#include <string_view>

#include "board/items/GenericShield.h"

class CurtainChainSpineController;
namespace Engine {
class MeshRenderer;
}

// A shield that covers several cells until enough pieces of one colour have flown into it.
class CurtainShield : public GenericShield {
 public:
  // Set by its template.
  Ref<Object> curtainContainer;
  Ref<Engine::MeshRenderer> curtainTopPartMeshRenderer, curtainMiddlePartMeshRenderer, curtainBottomPartMeshRenderer;
  // A child of the top part except during a tutorial; the chain is placed at its position.
  Ref<Object> curtainStickTransform;
  Ref<CurtainChainSpineController> curtainChainSpineController;
  // Local height of the bottom part's centre, from which the other two parts are stacked.
  float curtainPartYStartPosition = -0.65f;
  // Added to the width of one column when the container is centred.
  float curtainPartXStartPosition = 0.032f;
  float curtainContainerYScale = 0.674f;
  float curtainMidScaleDownDuration = 0.35f;
  // The fraction of their height that the top and bottom parts keep in RollUp.
  float curtainTopScaleDownValue = 0.4f;
  float curtainTopScaleDownDuration = 0.15f;
  int testInitializeWidth = 0, testInitializeHeight = 0;

  int RemainingMissionTargetCount = 0;  // 0: full, but its last pieces may still be flying; -1: opening

  const CurtainShieldExtraBase& Extra() const;
  // True even for a curtain of one cell, whereas Item compares the size of the meta.
  bool IsBigItem() const override { return true; }
  Vec2Int ItemSize() const override;
  int MissionTargetPriority() const override;
  int MissionTargetId() const override;
  int MissionTargetCount() const override;
  bool DecreaseMissionTargetByOne() override;
  void MissionTargetAnimationCompleted(int missionTargetCountForAnimation) override;
  Vec3 GetScoreIndicatorPosition() const;  // where the pieces fly to

  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void PlayNotLinkableAnimation(bool shouldResetToOneVisualSpriteRendererScale) override;
  void ArrangeCurtain(int width, int height);
  static std::string_view GetCurtainShieldSpineSkinName(PieceType pieceType);

  std::vector<Engine::Renderer*> GetRenderersForTutorial() const override;
  void PreMoveToUILayerForTutorial() override;
  void AfterMoveToUILayerForTutorial() override;

 private:
  void Open();
  void RollUp();
  void LeaveBoard();
  void PlayDestroyParticles();

  int _initialSortingOrder = 0;
  // Height of the middle part in local units, 2 * height - 2. ArrangeCurtain sets it and Open
  // relies on it.
  int _neededMiddlePartCount = 0;

  BOOST_DESCRIBE_CLASS(CurtainShield, (GenericShield),
                       (curtainContainer, curtainTopPartMeshRenderer, curtainMiddlePartMeshRenderer,
                        curtainBottomPartMeshRenderer, curtainStickTransform, curtainChainSpineController,
                        curtainPartYStartPosition, curtainPartXStartPosition, curtainContainerYScale,
                        curtainMidScaleDownDuration, curtainTopScaleDownValue, curtainTopScaleDownDuration,
                        testInitializeWidth, testInitializeHeight),
                       (), ())
};
