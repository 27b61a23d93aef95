#pragma once
#include <memory>
#include <vector>

#include "engine/data/RecordDescription.h"
#include "meta/rewards/MenuRewardsData.h"
#include "meta/rewards/items/FloatingRewardItem.h"
#include "meta/rewards/items/RewardFeedback.h"

// Base of the components that show an event's gain after a level: icons pop up beside the event's button and jump into
// it. An event adds its kind's template from "rewards/floating/" to its button and registers a FloatingRewardSource.
class AFloatingRewardControllerBase : public Component {
 public:
  using Data = std::shared_ptr<FloatingRewardsData>;

  Vec2 initialOffset, peakOffset, targetOffset;  // from this object, in world units
  float maxRandomRadius = 0;
  int maxItemsToTween = 1;
  Ref<Engine::Label> amountText;  // optional
  Ref<Object> itemsParent;
  Ref<Object> bumpTarget;  // the button's icon; this object when empty

  static constexpr Engine::Note Notes[] = {{"amountText", Engine::MayBeUnbound}, {"bumpTarget", Engine::MayBeUnbound}};

  Event<AFloatingRewardControllerBase&, Data> ControllerCompleteCallback;

  static AFloatingRewardControllerBase* Find(MenuRewardsType type);  // the one created last, or null
  static Game::Audio::AudioEnum FloatingRewardTypeToAudioEnum(MenuRewardsType type);

  virtual MenuRewardsType FloatingRewardType() const = 0;
  virtual bool CanShowRewards() const;
  virtual bool CanBeAffectedFromDoubleBoost() const = 0;
  const Ref<Engine::Label>& RewardAmountText() const { return amountText; }

  void Show(const Data& data);
  // Under the double-rewards boost half of the icons appear, then the other half, and then all of them jump.
  void ShowBeforeDoublingFadeInAnimation(const Data& data, const Action<>& onComplete);
  void ShowAfterDoublingFadeInAnimation();
  virtual void Hide();

  void ToggleInterrupted(bool toggle) { _isInterrupted = toggle; }

  void OnCreated() override;
  void OnDisabled() override { _buttonBump.Stop(); }
  void OnDestroyed() override;  // completes the show that it ends

 protected:
  static constexpr int NoFlight = -1;

  virtual int GetItemsToTweenAmount() const = 0;  // NoFlight goes straight to OnAnimCompleted.
  virtual void ShowTextAnimation();
  virtual void OnAnimCompleted(const FloatingRewardsData&) {}
  // A blocking kind reports completion itself, through Completion().
  virtual bool IsOnAnimCompletedBlocking() const { return false; }

  Action<> Completion();  // does nothing once this show was hidden or replaced
  int GroupId() const;

  Data cachedData;

 private:
  void Begin(const Data& data);
  void ReportCompletion();
  void ScheduleLaunches(int count, const Action<int>& launch);
  FloatingRewardItem& TakeItem();
  Vec2 LocalPoint(Vec2 worldOffset) const;
  Vec2 StartPoint(bool isScattered) const;
  void FadeInHalf(bool scattersFirst, const Action<>& onComplete);
  void ShowAfterDoublingJumpAnimation();
  void OnItemAnimationCompleted(FloatingRewardItem& item);
  void ReturnAllCachedItemsToPool();

  static inline std::vector<Ref<AFloatingRewardControllerBase>> _all;
  std::vector<Ref<FloatingRewardItem>> _cachedItems;  // in the order of their launch
  int _pendingItems = 0;                              // of the running phase, launched or not
  int _showId = 0;
  bool _isInterrupted = false;
  Vec3 _originalLocalScale{1, 1, 1};
  ScalePunch _buttonBump;
  RewardAmountLabel _amountLabel;

  BOOST_DESCRIBE_CLASS(AFloatingRewardControllerBase, (Component),
                       (initialOffset, peakOffset, targetOffset, maxRandomRadius, maxItemsToTween, amountText,
                        itemsParent, bumpTarget),
                       (), ())
};
