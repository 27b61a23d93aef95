/*
 * Shows gold, lives and stars in one bar and declares the star flight that goes with a purchase.
 * Gold and stars each have an AmountCounter tied to a field of GlobalSaveData, while lives have a
 * queue of whole snapshots. Other code can show or hide the bar, refresh the gold or ask how long
 * a gold change takes; the steps, listeners and flights stay private.
 */
#pragma once
#include <deque>
#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/text/LocalisedText.h"
#include "foundation/enums/GameState.h"
#include "meta/rewards/PlayerHealthManager.h"
#include "player/GlobalSaveData.h"
#include "ui/hud/AmountCounter.h"
#include "ui/widgets/controls/GenericButton.h"

namespace UI::FX {

// One of the stars that fly from the currency bar to a task that is being bought.
class MetaStarForUseAnimation : public Component {
 public:
  Ref<Engine::Image> starImage;
  // starImage must be assigned before this is called, since the reference is dereferenced here.
  Engine::Image& GetStarImage() const { return *starImage; }

  BOOST_DESCRIBE_CLASS(MetaStarForUseAnimation, (Component), (starImage), (), ())
};

}  // namespace UI::FX

namespace UI::Widgets::Menu {

// The bar that shows the player's gold, lives and stars. Its template is "hud/CurrencyHud".
// It keeps listening while it is hidden, so its queues and shown amounts stay current.
class CurrencyHudWidget : public Component {
 public:
  bool useAsMenuRewardsAnimationReference = false;  // rewards fly to this bar, and spent stars leave from it
  Ref<Engine::Canvas> graphicRaycaster;             // the canvas of the whole bar

  Ref<Engine::Canvas> goldContainerCanvas;
  Ref<GenericButton> goldButton;
  Ref<Object> goldImageRT;
  Ref<Engine::Label> goldAmount;

  bool isHealthDisplayed = true;
  Ref<GenericButton> healthButton;
  Ref<Engine::Image> healthImage;
  Engine::Sprite normalHealthSprite, unlimitedHealthSprite;
  Ref<Engine::Label> healthAmount, healthRemainingTime, teamFreeLivesAmountText;
  Engine::LocalisedText fullString, allLivesString, unlimitedLivesString;
  Ref<Object> healthPlusIconObject, teamFreeLivesContainer;

  Ref<Object> starContainerGo;
  Ref<Engine::Canvas> starContainerCanvas;
  Ref<Engine::Image> starImage;
  Ref<GenericButton> starButton;
  Ref<Engine::Label> starAmount;
  Ref<Object> useAnimationStartImageContainer;
  Ref<FX::MetaStarForUseAnimation> useAnimationStartImageTemplate;

  void Show();
  void Hide();
  void ForceUpdateGoldAmount() { _gold.ShowSavedAmount(); }
  Object& GetGoldImageTransform() const { return *goldImageRT; }
  // Switches only the object of the gold button. The counter is not touched, so its queue and
  // amount are kept while the button is off.
  void ChangeGoldVisibility(bool state) { goldButton->GetObject().SetActive(state); }
  // Static, so code that times an effect to the gold count can ask without holding a bar. The
  // input is the difference, not the total.
  static float GetDurationForGoldChange(int diffAmount) { return AmountCounter::GetDurationForChange(diffAmount); }

  void OnCreated() override;

 private:
  using HealthSnapshot = Game::PlayerHealth::PlayerHealthDataContainer;

  void ListenToGold();
  void ListenToStars();
  void ListenToHealth();
  void OnLoadingCompleted();
  void OnGameStateChanged(GameState before, GameState now);
  void PublishIconPositions() const;
  void PlayBurst(Object& icon) const;
  int DelayedCallGroup() const { return GetObject().Id(); }

  // The argument is evaluated before Step runs, so the duration is worked out from the change that
  // is still pending at that moment.
  void UpdateGoldHudWidget() { _gold.Step(GetDurationForGoldChange(_gold.PendingChange())); }
  void UpdateStarHudWidget();
  void OnStarButtonClicked();

  void UpdateHealth();
  void ResetHealthHistory();
  void ShowHealth(const HealthSnapshot& snapshot);
  void ShowHealthTime(int seconds);
  void ShowHealthIsFull();
  void UpdateTeamBadge();
  void OnHealthButtonClicked();

  void PlayStarUseAnimation(int starCount, const Ref<Object>& target, const Action<>& onStep,
                            const Action<>& onComplete);
  // The target is a plain position here, while PlayStarUseAnimation takes an object. A flight
  // therefore gets a fixed end point and cannot follow an object that moves.
  void FlyStar(FX::MetaStarForUseAnimation& star, int number, Vec3 target, const Action<>& onArrived,
               const Action<>& onGone);
  void LowerStarText();

  AmountCounter _gold{&GlobalSaveData::PlayerGold}, _stars{&GlobalSaveData::PlayerStar};
  // Lives cannot use an AmountCounter like the two above: ShowHealth needs a whole snapshot, not
  // one number, so whole snapshots are queued.
  std::deque<HealthSnapshot> _playerHealthChangeHistory;
  bool _useHealthHistory = false;
  std::vector<Ref<FX::MetaStarForUseAnimation>> _metaStarForUseAnimations;

  // A new public reference must be named here too, or Boost.Describe does not list it. The
  // counters and queues are left out on purpose of being runtime state.
  BOOST_DESCRIBE_CLASS(CurrencyHudWidget, (Component),
                       (useAsMenuRewardsAnimationReference, graphicRaycaster, goldContainerCanvas, goldButton,
                        goldImageRT, goldAmount, isHealthDisplayed, healthButton, healthImage, normalHealthSprite,
                        unlimitedHealthSprite, healthAmount, healthRemainingTime, teamFreeLivesAmountText, fullString,
                        allLivesString, unlimitedLivesString, healthPlusIconObject, teamFreeLivesContainer,
                        starContainerGo, starContainerCanvas, starImage, starButton, starAmount,
                        useAnimationStartImageContainer, useAnimationStartImageTemplate),
                       (), ())
};

}  // namespace UI::Widgets::Menu

using UI::Widgets::Menu::CurrencyHudWidget;
