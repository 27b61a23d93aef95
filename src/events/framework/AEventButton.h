#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/particles/ParticleGraphic.h"
#include "engine/skeleton/SkeletonGraphic.h"
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "events/framework/IBaseEventManager.h"
#include "ui/widgets/controls/GenericButton.h"

// Base of the floating buttons of the home page. A feature builds its button on the template "events/Button" and adds
// it with a HomePageElement. Its event decides whether the button is shown and where it stands in its column. A button
// without an event answers CanBeShown and Order itself.
class AEventButton : public Component {
 public:
  Ref<GenericButton> genericButton;
  Ref<Engine::Image> bgImage, iconImage;
  Ref<Engine::Label> rankText, explanationText, remainingTimeText;
  Ref<Object> exclamationSignRT;
  Ref<Engine::SkeletonGraphic> skeletonGraphic;
  std::string animationReferenceAsset;  // the name of the idle animation
  bool isSpineIdleAnimFullLooped = false;
  Ref<Engine::Canvas> canvas;
  Ref<Object> activeIconObject, passiveIconObject;  // for the normal and the teaser look
  bool isCustomButton = false;                      // The subclass manages its visuals itself.
  bool isUsingClaimStateVisuals = false, hasClaimStateFx = false;
  Ref<Object> claimStateFxParent;

  static constexpr Engine::Note Notes[] = {
      {"bgImage", Engine::MayBeUnbound},           {"iconImage", Engine::MayBeUnbound},
      {"rankText", Engine::MayBeUnbound},          {"explanationText", Engine::MayBeUnbound},
      {"remainingTimeText", Engine::MayBeUnbound}, {"exclamationSignRT", Engine::MayBeUnbound},
      {"skeletonGraphic", Engine::MayBeUnbound},   {"canvas", Engine::MayBeUnbound},
      {"activeIconObject", Engine::MayBeUnbound},  {"passiveIconObject", Engine::MayBeUnbound},
      {"claimStateFxParent", Engine::MayBeUnbound}};

  Event<AEventButton&> OnActiveStateChanged;

  virtual IBaseEventManager* BaseEventManager() const { return nullptr; }
  virtual bool CanBeShown() const;
  virtual float Order() const { return 1; }  // a lower one stands higher; only asked when there is no event
  virtual int UnlockLevelUsedByForeshadowing() const { return 0; }  // 0: no teaser
  virtual Object* GetAnimationStartTransform() { return &GetObject(); }

  virtual void CheckForShow();
  void OnEventUpdated();
  void Show(EventButtonShowType eventButtonShowType);
  void Hide();
  bool IsActive() const { return _isActive; }
  void Fold(bool isFolded);  // a folded button waits behind its column's "more"
  bool IsFolded() const { return _isFolded; }
  bool HasClaim() const { return isInClaimState; }
  bool HasSign() const { return exclamationSignRT && exclamationSignRT->IsSetActive(); }
  EventButtonShowType ShowType() const { return _showType; }
  void ActiveStateChanged() { OnActiveStateChanged.Raise(*this); }
  float GetFloatingEventButtonPriority() const;
  void ChangeCanvasOverridingState(bool shouldOverrideSorting);

  // A subclass writes `using AEventButton::UpdateView;`, since its override hides these.
  void UpdateView(int remainingSeconds);

  void OnCreated() override;
  void OnDisabled() override;

 protected:
  virtual void AddListeners() {}
  virtual void PreUpdateView() {}
  virtual bool CanCallUpdateViewWhenShow() { return true; }
  virtual void OnGenericButtonClicked() = 0;
  virtual void UpdateView() = 0;
  virtual void ArrangeClaimStateChanges(bool isForceReset);

  void UpdateView(std::chrono::microseconds remainingTime);
  void UpdateView(const std::string& explanation);
  void ShowRank(int rank);  // with its badge; 0: none
  void ChangeExclamationSignState(bool showExclamationSign);
  void SetClaimStateFx();
  void ResetClaimStateFx();

  // Disabling the button stops the idle animation; subclasses start it again in PreUpdateView.
  void PlayIdleSpineAnimation();
  void StopIdleSpineAnimation();

  bool isInClaimState = false;  // Set it before calling UpdateView with a time or text.
  bool isVisualInClaimState = false;

 private:
  void LowerFromTutorial();
  void SetTexts(const std::string& remainingTime, const std::string& explanation);
  void StartExclamationTween();
  void StopExclamationTween();
  bool HasIdleAnimation() const { return !isCustomButton && skeletonGraphic && !animationReferenceAsset.empty(); }
  void OnIdleAnimationCompleted();

  EventButtonShowType _showType = EventButtonShowType::Normal;
  bool _isActive = false, _isFolded = false;

  bool _isAnimationPlaying = false;
  Engine::SkeletonEntry _trackEntry;
  Engine::Tween _idleCall;

  Engine::Tween _exclamationTween;
  Vec2 _exclamationPivot, _exclamationPosition;
  Vec3 _exclamationScale;

  std::shared_ptr<Engine::Material> _initialExplanationMaterial;
  Engine::Sprite _defaultIconSprite;
  Ref<Engine::ParticleGraphic> _cachedUIParticle;

  BOOST_DESCRIBE_CLASS(AEventButton, (Component),
                       (genericButton, bgImage, iconImage, rankText, exclamationSignRT, explanationText,
                        remainingTimeText, skeletonGraphic, animationReferenceAsset, isSpineIdleAnimFullLooped, canvas,
                        activeIconObject, passiveIconObject, isCustomButton, isUsingClaimStateVisuals, hasClaimStateFx,
                        claimStateFxParent),
                       (), ())
};
