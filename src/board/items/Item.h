#pragma once
#include <vector>

#include "board/items/DamageType.h"
#include "board/items/Shared.h"
#include "board/pool/APoolable.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/tween/Tween.h"
#include "foundation/enums/GameTypes.h"
#include "foundation/records/ViewRecords.h"

class BoardCell;
class SpineController;
enum class PieceState : int;
enum class SpineAnimationType;
enum class SpinePlayAnimationType;
struct ItemMeta;

// Base class of everything that is placed on the board: pieces, obstacles and shields. Fields are named like their
// types, so inside these classes a type is written ::ItemMeta.
class Item : public APoolable {
 public:
  static constexpr float AddedToLinkAnimDuration = 0.2f;

  // Set by its template.
  Ref<Engine::SpriteRenderer> visualSpriteRenderer;
  Ref<Object> visualContainer;

  std::vector<int> DamageIDs;  // ids of the hits that it has taken
  std::vector<int> TurnIDs;    // turns of those hits, for items that track them
  Ref<::SpineController> SpineController;
  Shared<::ItemMeta> ItemMeta;
  Vec2Int Location;
  Vec2Int CustomSize{1, 1};
  int CurrentHealth = 0;
  Ref<BoardCell> CurrentBoardCell;
  bool IsInPool = false;
  Engine::Tween LastPieceLinkTween;  // kept while the item is in the pool

  bool IsSpineControllerNull() const { return !SpineController; }
  bool HasDamageAnimation() const;
  bool HasDestroyAnimation() const;
  bool HasDamageSfx() const;
  bool HasDestroySfx() const;

  virtual bool IsTurnBasedItem() const { return false; }
  virtual int ItemId() const { return 0; }
  virtual bool IsBigItem() const;
  virtual Vec2Int ItemSize() const;
  virtual bool CanPlayOnDamageShakeAnimation() const { return true; }
  virtual bool ShouldHideVisualOnDestroy() const { return true; }
  virtual float AddedToLinkAnimScale() const = 0;

  // Items that wait for pieces of a kind, such as curtains.
  virtual int MissionTargetPriority() const { return 0; }
  virtual int MissionTargetId() const { return 0; }
  virtual int MissionTargetCount() const { return 0; }
  virtual bool HasMissionTarget() const { return MissionTargetCount() > 0; }
  virtual bool DecreaseMissionTargetByOne() { return false; }
  virtual void MissionTargetAnimationCompleted(int /*missionTargetCountForAnimation*/) {}

  // Prepares a pooled item for the board. A health of -1 means the maximum of the meta.
  virtual void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth);
  virtual void ResetItem();
  virtual void UpdateItemMeta(Shared<::ItemMeta> itemMeta, int customHealth);
  virtual void UpdateHealth(int newHealth);

  // Hits. An item completes each hit exactly once, through TakeActionForDestroyAnimation, TakeActionForDamageAnimation
  // or OnComplete(false).
  virtual bool CanTakeDamage(DamageType damageType, int damageId, bool includeNonDamageAnimationCase) const;
  virtual void TakeDamage(const ItemDamageParams& itemDamageParams);
  virtual void OnTakeDamage(const ItemDamageParams& itemDamageParams) = 0;
  virtual void TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) = 0;
  virtual void TakeActionForDamageAnimation(const Action<bool>& onComplete);
  virtual void TurnFinished(bool /*didTakeDamage*/) {}
  virtual int GetPreviousHealthBeforeOnHit() const { return CurrentHealth + 1; }
  bool DoesHaveDamageId(int damageId) const;
  virtual void AddDamageIdToDamageIds(int damageIdToAdd);
  virtual int GetPropellerPriorityPoint(int locationX, int locationY) const;

  // Particles and sounds of a hit.
  virtual void PlayDamageAnimation(Item& target, const Action<>& onComplete);
  virtual void PlayDestroyAnimation(Item& target, const Action<>& onComplete);
  virtual void PlaySpineDamageAnimation() = 0;
  virtual void PlayOnDamageShakeAnimation() {}
  virtual void PlayForcedMissionElementInGameAnim(DamageType) {}
  void TryPlayDestroyAnimation();
  // Plays the destroy animations of the meta, if there are any, and then calls back.
  void AfterDestroyAnimation(const Action<>& onComplete);
  void PlayDamageSound();
  void PlayDestroySound();
  void TryPlayDestroySound();
  void PlayTakeDamageSpineAnimation(float timeScale, SpinePlayAnimationType spinePlayAnimationType, int sortingOrder,
                                    SortingLayerType sortingLayerType);

  // Appearance.
  virtual void UpdateVisual();
  virtual void ShowVisual();
  virtual void HideVisual();
  void ShowSpineVisual();
  void HideSpineVisual();
  // Hides the sprite and takes the skeleton of this kind of item. Returns false when the kind has none.
  bool ReplaceSpriteWithSkeleton();
  void AssignSpineController(SpineAnimationType spineAnimationType);
  void ReturnSpineController();
  void ForceSetCurrentSpineAnimation(float spineAnimCurrentFrame, SpinePlayAnimationType spinePlayAnimationType);
  void SetMaterialForVisualSpriteRenderer(std::shared_ptr<Engine::Material> material);
  void EnableColorBlasterSpriteMaterial();
  void DisableColorBlasterSpriteMaterial();
  virtual bool CanChangeSpineSortingOrder() const { return true; }
  virtual void ResetSortingOrder();
  virtual void SetSortingOrder(int sortingOrder);
  int GetCellSortingOrder() const;
  Transform& GetVisualSpriteTransform() const;

  // Link feedback. The interval is the time for which the pulse has already run.
  virtual bool CanPlayNotLinkableAnimation() const { return true; }
  virtual void PlayNotLinkableAnimation(bool shouldResetToOneVisualSpriteRendererScale) = 0;
  virtual void StartAddedToLinkAnim(float interval);
  virtual void StopAddedToLinkAnim(bool isLinkFinished, PieceState pieceState, float interval);

  // Tutorials raise an item above the board.
  void MoveToUILayerForTutorial();
  void MoveToDefaultLayerAfterTutorial();
  virtual std::vector<Engine::Renderer*> GetRenderersForTutorial() const;
  virtual void PreMoveToUILayerForTutorial() {}
  virtual void AfterMoveToUILayerForTutorial() {}

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnTurnFinished(int turnId);
  void HangSpineController(::SpineController& spineController);

  bool _isInTutorialArrangement = false;
  std::vector<Game::Common::RendererInformationForTutorial> _renderersInTutorial;

  BOOST_DESCRIBE_CLASS(Item, (APoolable), (visualSpriteRenderer, visualContainer), (), ())
};
