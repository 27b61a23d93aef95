/*
 * Declares the pooled object that carries a collected item's image and shadow to its goal. A
 * caller starts one of the three Play methods and learns of the landing through onComplete. One
 * sequence per instance drives the flight, while the static members are shared by all instances
 * and must be reset between levels.
 */
#pragma once
#include "board/pool/APoolable.h"
#include "engine/base/OrderedMap.h"
#include "engine/canvas/Image.h"
#include "engine/tween/Tween.h"

class CurtainShield;
namespace Engine {
class Canvas;
}

// Flies a copy of a collected item to the mission or curtain that needs it.
class MissionElementInGameAnimController : public APoolable {
 public:
  // Keyed by item ID. PlayAnimation raises the count at the start and lowers it on landing, so a
  // finished entry stays with 0; readers should test the value, not the key's presence.
  static inline Engine::OrderedMap<int, int> MissionItemIdToActiveCountDict;  // the items in flight
  static void ResetMissionElementLevelSpecifics();

  // Set by its template.
  Ref<Engine::Image> missionElementImage, missionElementShadow;

  // startScale is used just when applyCustomScale is set, and a scaleDownDuration of 0 leaves out
  // the shrink.
  void PlayAnimation(Transform& visual, int itemId, int column, Vec2 offset, bool applyCustomScale, Vec2 startScale,
                     bool applyFirstDownAnimation, float scaleDownDuration, const Action<>& onComplete);
  void PlayAnimationForTutorialElement(int itemId, Vec3 startScale, Vec3 firstMoveDistance, float scaleDuration,
                                       const Action<>& onComplete);
  void PlayAnimationForCollectionShield(Transform& visual, int itemId, Vec2Int startLocation,
                                        const CurtainShield& curtain, float scaleDownDuration,
                                        const Action<>& onComplete);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnSentBackToPool() override;

 private:
  static constexpr Vec3 _initialMoveDistance{0.5f, 1, 0};
  static constexpr Vec3 _curtainScaleVector{0.66f, 0.66f, 0.66f};
  static constexpr Vec3 _shadowOffSetVector{11.3f, -13.8f, 0};
  static inline int _callCount = 0;  // counted per level; later flights are drawn in front

  void ArrangeCanvas();
  void LetWindowsOver();
  void Show(int itemId);
  void PlaceAt(Vec3 uiPosition, Vec3 scale);
  static Vec3 TargetOf(int itemId);
  static float FinalScale();
  static Vec3 FirstStep(int column);

  // Kept from the last Show so that LetWindowsOver can reach it; null when there is no container.
  Ref<Engine::Canvas> _animContainerCanvas;
  Engine::Sequence _moveSequence;

  BOOST_DESCRIBE_CLASS(MissionElementInGameAnimController, (APoolable), (missionElementImage, missionElementShadow), (),
                       ())
};
