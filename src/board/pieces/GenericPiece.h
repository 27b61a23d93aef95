/*
 * Extends the basic piece with a link pulse, a hint drawn over it and a glow for special pieces.
 * Each has its own tweens, delayed call ids or borrowed objects, which ResetItem must stop or give
 * back before the object is reused. Hits enter through OnTakeDamage and go on to
 * DamageOrdinaryPiece or Fire. The helpers for sorting order and mask hide whether a skeleton or a
 * plain sprite draws the piece.
 */
#pragma once
#include "board/pieces/Piece.h"

class HintFx;
class Shield;
namespace Engine {
// This declaration must name the same underlying type as the full definition.
enum class MaskMode : std::uint8_t;
}

// The piece class for the colours, the special pieces and every piece without a class of its own.
class GenericPiece : public Piece {
 public:
  // Set by its template.
  bool isGlowEnabled = true;
  Ref<Engine::SpriteRenderer> hintVisualSpriteRenderer;
  Ref<HintFx> hintFx;

  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void ResetItem() override;
  void UpdateItemMeta(Shared<::ItemMeta> itemMeta, int customHealth) override;
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;
  void HideVisual() override;
  void ResetSortingOrder() override;
  void SetSortingOrder(int sortingOrder) override;
  bool CanPlayNotLinkableAnimation() const override { return !IsBasic; }
  void StartAddedToLinkAnim(float interval) override;
  void StopAddedToLinkAnim(bool isLinkFinished, ::PieceState pieceState, float interval) override;
  void ChangeSelectedState(bool state, bool changeSelectedSpriteState, bool shouldResetSortingOrders) override;

  void SetLinkSequenceTweenTimeScale(float timeScale) override;
  void SetPieceSelectedParticleSize(float multiplier) override;
  void SetHintVisualSprite(Vec2 position, const Engine::Sprite& sprite, Color color,
                           PieceType hintedSpecialPieceType) override;
  void SetHintVisualStatus(bool isActive, bool withFade) override;
  void PrepareForMerge() override;
  void StopLinkSequences() override;
  void RefreshGlowState(bool playInstantly) override;
  void FadeOutIcon(bool staysBright) override;
  void FadeInIcon() override;
  void PlaySpecialPieceHintMoveTween(Vec3 otherPiecePosition) override;
  void StopSpecialPieceHintTween() override;

  virtual void StopBalloonTween() {}
  void ReturnPropellerProjectileToPool();
  // Turns an engaged rocket that its combo could not fire into an ordinary propeller.
  void DisengageRocket();

 protected:
  // Tells whether the template has a hint renderer, not whether a hint is showing. Code that uses
  // the renderer must check it first.
  bool _isHintVisualActive = false;
  int _glowDelayedCallId = 0;
  // Borrowed from a pool, and null while there is no glow.
  Ref<Object> _specialPieceGlowParticle;
  Engine::Tween _specialPieceHintMoveTween;
  Engine::Sequence _hintVisualFadeSequence;
  // The direction of the last fade asked for. The flags stay set after the fade ends, at most one
  // at a time, until a fade the other way or ResetItem changes them.
  bool _isHintVisualSpriteAppearing = false;
  bool _isHintVisualSpriteDisappearing = false;
  Engine::Sequence _linkSequence;  // built once and reused
  // The pending LowerAfterLink call, or 0 if there is none.
  int _resetSortingOrderDelayedCallDataId = 0;

 private:
  void DamageOrdinaryPiece(const ItemDamageParams& itemDamageParams);
  bool Fire(const ItemDamageParams& itemDamageParams);
  void Glow();
  void ReturnGlow();

  // The sorting order of the skeleton, or else of the sprite and its hint.
  int GetSortingOrderOfVisual() const;
  void SetSortingOrderOfVisual(int sortingOrder);
  void SetMaskOfVisual(Engine::MaskMode maskMode);
  // Null when the piece has no cell or when nothing in the cell is drawn above the pieces.
  Shield* ShieldOverIt() const;

  void StartPulse();
  float LinkScaleProgress() const;
  void LowerAfterLink();
  void ResizeSelectedParticle(float size, bool isRelative, float duration);
  void SetHintSortingOrder(int sortingOrder);
  void SetHintColor(Color color);
  void ShowHint(bool isShown, bool isFxShown);
  void FadeHint(bool isShown, float duration);

  BOOST_DESCRIBE_CLASS(GenericPiece, (Piece), (isGlowEnabled, hintVisualSpriteRenderer, hintFx), (), ())
};
