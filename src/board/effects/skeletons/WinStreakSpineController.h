/*
 * Holds one layout for each step of the streak and shows at most one of them. The template fills
 * in the references, Init hides the layouts, and SetPieces then fills and shows one. The calls
 * that take an item index work on the layout of the current step, so they belong after SetPieces.
 */
#pragma once
#include <vector>

#include "board/effects/skeletons/SpineController.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/particles/ParticleSystem.h"
#include "foundation/enums/ItemTypes.h"

// The caravan that brings the gifts of a win streak: one, two or three, each in a slot of its own.
class WinStreakSpineController : public SpineController {
 public:
  // Set by its template.
  Ref<Object> streak1SpriteGo, streak2SpriteGo, streak3SpriteGo;
  // The number gives the layout and the word the place in it: streak3SecondSpriteRenderer is the
  // second gift of the three-gift layout.
  Ref<Engine::SpriteRenderer> streak1FirstSpriteRenderer, streak2FirstSpriteRenderer, streak2SecondSpriteRenderer,
      streak3FirstSpriteRenderer, streak3SecondSpriteRenderer, streak3ThirdSpriteRenderer;
  Engine::Sprite doubleColorBlasterSprite;
  Ref<Engine::ParticleSystem> winStreakParticle;

  void Init(::SpineAnimationType spineAnimationType) override;
  void OnSentBackToPool() override;

  void SetPieces(const std::vector<PieceType>& pieceTypes);
  // Indexes start at 0; one that is not below the streak count changes nothing.
  void ChangeItemState(int itemIndex, bool newState);
  void HidePieceType(int itemIndex) { ChangeItemState(itemIndex, false); }
  Vec3 GetPositionFromItemIndex(int itemIndex) const;
  void PlayWinStreakParticle();
  void StopWinStreakParticle();

 private:
  void HideAll();
  Engine::SpriteRenderer* SlotOf(int itemIndex) const;  // for the current step of the streak
  Engine::Sprite SpriteOf(PieceType pieceType, int itemIndex) const;

  BOOST_DESCRIBE_CLASS(WinStreakSpineController, (SpineController),
                       (streak1SpriteGo, streak2SpriteGo, streak3SpriteGo, streak1FirstSpriteRenderer,
                        streak2FirstSpriteRenderer, streak2SecondSpriteRenderer, streak3FirstSpriteRenderer,
                        streak3SecondSpriteRenderer, streak3ThirdSpriteRenderer, doubleColorBlasterSprite,
                        winStreakParticle),
                       (), ())
};
