/*
 * Draws the current step of the saved chain and the ones after it, in a vertical or a linked
 * layout, and animates the row when a step is collected. ArrangeUI builds the whole view from the
 * save data; after that each step item reports the start and the end of its own collect animation.
 * The start blocks input, and the end rotates the item list, slides the items to their new places
 * and unblocks input. _eventId and _stepIndex record what is on screen, so that a chain update can
 * be compared with it.
 */
#include <algorithm>

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/canvas/RectTransform.h"
#include "engine/tween/Tweens.h"
#include "foundation/signals/OfferSignals.h"
#include "store/offers/chain/ChainRewardsEventManager.h"
#include "store/offers/chain/ChainRewardsEventPopupProperties.h"
#include "store/offers/chain/ChainRewardsEventStepUIItem.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/widgets/controls/TimerWidget.h"

namespace {

using StepItem = ChainRewardsEventStepUIItem;
using StepItems = std::vector<Ref<StepItem>>;

// Shows the next steps of the chain of rewards. When one is collected, the others move up and a new one enters. Each
// layout has one item more than it shows; the place of that item is where steps enter.
class ChainRewardsEventPopup : public AWindowController<ChainRewardsEventPopupProperties> {
 public:
  Ref<Engine::Label> titleText;
  std::shared_ptr<Engine::Material> titleLinkedFontMaterial, titleVerticalFontMaterial;
  Ref<Engine::Image> titleBackground;
  Engine::Sprite titleLinkedBgSprite, titleVerticalBgSprite;
  Engine::LocalisedText verticalTypeTitleLocalizedString, linkedTypeTitleLocalizedString;
  Ref<Object> verticalTypeEventVisualGo, linkedTypeEventVisualGo;
  Ref<TimerWidget> timerWidget;
  Ref<GenericButton> closeButton;
  Ref<Object> verticalTypeStepUIItemContainer, linkedTypeStepUIItemContainer;
  StepItems verticalTypeChainRewardsEventStepUIItems, linkedTypeChainRewardsEventStepUIItems;
  std::vector<Ref<Object>> linkedTypeBackgroundRails;  // between the steps
  std::vector<Ref<Engine::Image>> linkedTypeArrowFx;

  // It acts like the close button, which is off while a step is being collected.
  bool OnBackKey() override {
    if (closeButton->interactable) Leave();
    return true;
  }

 protected:
  // Has to run once, and before ArrangeUI: it appends the places that ArrangeUI and the slide
  // index into, so a second run would double the lists.
  void AddListeners() override {
    const auto prepare = [this](const StepItems& items, std::vector<Vec2>& positions) {
      for (const Ref<StepItem>& item : items) {
        // A paid step raises this twice, after the purchase and again when its animation starts.
        // That does no harm, as the handler just sets the same flags again.
        item->OnBoughtAnimationStarted.Add(this, [this] { ChangeInteractability(false); });
        item->OnBoughtAnimationCompleted.Add(this, &ChainRewardsEventPopup::OnBoughtAnimationCompleted);
        // The places are read from the layout before anything moves. Later the items change order
        // while the places keep theirs, so index i means a place on screen and not a certain item.
        positions.push_back(item->GetObject().GetRect().AnchoredPosition());
      }
    };
    prepare(verticalTypeChainRewardsEventStepUIItems, _verticalTypeStepUIItemPositions);
    prepare(linkedTypeChainRewardsEventStepUIItems, _linkedTypeStepUIItemPositions);
    closeButton->Clicked.Add(this, &ChainRewardsEventPopup::Leave);
    Signals::Get<ChainRewardsEventDataUpdated>().AddListener(this, &ChainRewardsEventPopup::OnChainUpdated);
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    ArrangeUI();
    // The arrows first light up one after another, then all flash together three times.
    PlaySerialArrowFx({this, [this] { PlayParallelArrowFx(3); }});
  }

  void On_UIClose() override { StopArrowFx(); }

 private:
  static constexpr float SlideTime = 0.25f;

  static ChainRewardsEventManager& Manager() { return *ChainRewardsEventManager::Instance(); }
  static const std::optional<ChainRewardsEventData>& Chain() {
    return ChainRewardsEventSaveData::chainRewardsEventData;
  }

  static bool IsRunning() { return Manager().CanShowInMainMenu(EventButtonShowType::Normal); }

  void Leave() {
    Dismiss();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::ChainRewardsPopup, ClickButtonNames::ExitButton);
  }

  // Closes the popup and tells the manager so. Leave adds the click event, which a popup that
  // closes by itself must not send.
  void Dismiss() {
    UI_Close();
    Manager().OnAutoUIDismissed();
  }

  // Rebuilds everything from the save data, so it serves both the opening and a chain that changed
  // while the popup was open. It also ends a blocked state, since its last step makes the buttons
  // interactable again.
  void ArrangeUI() {
    // The lines below dereference Chain() without a check, so they rely on IsRunning being false
    // when there is no chain.
    if (!IsRunning()) return Dismiss();
    _eventId = Chain()->eventId;
    _stepIndex = Chain()->GetCurrentStepIndex();
    const bool isLinked = Chain()->chainRewardEventType == ChainRewardEventType::Linked;
    if (titleText) {
      titleText->text = isLinked ? linkedTypeTitleLocalizedString : verticalTypeTitleLocalizedString;
      titleText->material = isLinked ? titleLinkedFontMaterial : titleVerticalFontMaterial;
    }
    titleBackground->sprite = isLinked ? titleLinkedBgSprite : titleVerticalBgSprite;
    timerWidget->SetWaitUntil(Chain()->endDateTime);
    // Items of both layouts are hidden first, because a new chain may be of the other type or have
    // fewer steps left than there are places.
    for (const StepItems* items : {&verticalTypeChainRewardsEventStepUIItems, &linkedTypeChainRewardsEventStepUIItems})
      for (const Ref<StepItem>& item : *items) item->GetObject().SetActive(false);
    for (Object* each : {linkedTypeEventVisualGo.Get(), linkedTypeStepUIItemContainer.Get()}) each->SetActive(isLinked);
    for (Object* each : {verticalTypeEventVisualGo.Get(), verticalTypeStepUIItemContainer.Get()})
      each->SetActive(!isLinked);

    const StepItems& items =
        isLinked ? linkedTypeChainRewardsEventStepUIItems : verticalTypeChainRewardsEventStepUIItems;
    const auto& positions = isLinked ? _linkedTypeStepUIItemPositions : _verticalTypeStepUIItemPositions;
    // The bound leaves out the last item, which stays hidden as the spare. With 4 items, places 0
    // to 2 are filled with the current step and the two after it; where GetStepData gives null,
    // the item stays hidden.
    for (std::size_t i = 0; i + 1 < items.size(); ++i)
      if (const auto* step = Chain()->GetStepData(Chain()->GetCurrentStepIndex() + static_cast<int>(i))) {
        items[i]->GetObject().GetRect().SetAnchoredPosition(positions[i]);
        items[i]->GetObject().SetActive(true);
        items[i]->UpdateView(*step, Properties().popupTriggerSource);
        items[i]->StopActiveItemFx();
      }
    // The first item holds the current step, the one that can be collected now, so it alone gets
    // the glow that the loop has just stopped on the others.
    items.front()->PlayActiveItemFx();
    ArrangeRails();
    ChangeInteractability(true);
  }

  // The popup must not go on showing a chain that has ended or was replaced, or a step that an earlier purchase has
  // collected.
  void OnChainUpdated() {
    // During a collect animation the view lags behind the save data on purpose, and rebuilding it
    // would cut the animation off. OnBoughtAnimationCompleted compares the event id itself once
    // the animation is over.
    if (!IsVisible() || _isMoving || Manager().IsPurchasing()) return;
    if (!IsRunning() || Chain()->eventId != _eventId || Chain()->GetCurrentStepIndex() != _stepIndex) ArrangeUI();
  }

  // A rail joins two neighbouring steps, so there is one less than there are steps left: with 3
  // remaining, rails 0 and 1 are on. Without a chain, or with one step left, all are off.
  void ArrangeRails() {
    const int remaining =
        Chain() ? static_cast<int>(Chain()->chainRewardsEventStepDatas.size()) - Chain()->GetCurrentStepIndex() : 0;
    for (std::size_t i = 0; i < linkedTypeBackgroundRails.size(); ++i)
      linkedTypeBackgroundRails[i]->SetActive(static_cast<int>(i) < remaining - 1);
  }

  // _isMoving is the opposite of this flag and holds back OnChainUpdated, so each call with false
  // needs a later one with true, or the popup can no longer be left or refreshed.
  void ChangeInteractability(bool isInteractable) {
    _isMoving = !isInteractable;
    closeButton->interactable = isInteractable;
    for (const StepItems* items : {&verticalTypeChainRewardsEventStepUIItems, &linkedTypeChainRewardsEventStepUIItems})
      for (const Ref<StepItem>& item : *items) item->ChangeInteractability(isInteractable);
  }

  // Runs after the collected item has shrunk away. By now the save data is expected to point at
  // the next step, so the current index is used for what enters at the end of the row.
  void OnBoughtAnimationCompleted(StepItem& collected) {
    // The chain may have ended or been replaced during the animation; sliding would then mix steps
    // of two chains.
    if (!Chain() || Chain()->eventId != _eventId) return ArrangeUI();
    if (Chain()->AreAllStepsCollected()) return UI_Close();
    // Follows the step just collected, so that the next OnChainUpdated does not take the normal
    // advance for an outside change and rebuild the view.
    ++_stepIndex;
    // Must come before the search for lastShown, which would otherwise count the collected item as
    // shown.
    collected.GetObject().SetActive(false);
    const bool isVertical = std::ranges::find(verticalTypeChainRewardsEventStepUIItems, &collected,
                                              &Ref<StepItem>::Get) != verticalTypeChainRewardsEventStepUIItems.end();
    StepItems& items = isVertical ? verticalTypeChainRewardsEventStepUIItems : linkedTypeChainRewardsEventStepUIItems;
    const auto& positions = isVertical ? _verticalTypeStepUIItemPositions : _linkedTypeStepUIItemPositions;
    const auto place = std::ranges::find(items, &collected, &Ref<StepItem>::Get);
    // The collected item becomes the new spare at the end. With items A B C D and A collected, the
    // list turns into B C D A: B and C move up, and D, the old spare, gets the entering step.
    std::rotate(place, place + 1, items.end());
    items.front()->GetObject().SetLastSibling();

    const float gap = isVertical ? 0 : 0.1f;
    // Finds the last item still on screen; the rails are updated when it starts to move. In the
    // example above that is C, at index 1.
    std::size_t lastShown = 0;
    for (std::size_t i = 0; i < items.size(); ++i)
      if (items[i]->GetObject().IsSetActive()) lastShown = i;
    for (std::size_t i = 0; i < items.size(); ++i) {
      const Engine::Tween move = Engine::Tweens::Anchor(items[i]->GetObject().GetRect(), positions[i], SlideTime)
                                     .SetDelay(gap * static_cast<float>(i));
      if (i == lastShown) move.OnStart(this, &ChainRewardsEventPopup::ArrangeRails);
      // The item is captured by value, because the callback runs after this method has returned.
      // The lock opens only once the item has reached the first place.
      if (i == 0)
        move.OnComplete(this, [item = items[0]] {
          item->PlayUnlockAnimation();
          item->PlayActiveItemFx();
        });
    }
    // For a linked row of 4 the delay is 0.3 seconds, or 0.4 if a step enters, and input comes
    // back 0.25 seconds later, at 0.65. In the vertical layout the gap is 0, so all moves start
    // together and end after 0.25.
    float delay = gap * static_cast<float>(items.size() - 1);
    // The second to last place is the last one shown. The subtraction is unsigned, so a layout
    // needs at least two items.
    const std::size_t newest = items.size() - 2;
    if (const auto* step = Chain()->GetStepData(Chain()->GetCurrentStepIndex() + static_cast<int>(newest))) {
      delay += gap;
      EnterStep(*items[newest], *step, positions.back(), positions[newest], delay);
    }
    Engine::Tweens::Call(delay + SlideTime, this, [this] {
      ChangeInteractability(true);
      PlaySerialArrowFx({this, &ChainRewardsEventPopup::StopArrowFx});
    });
  }

  void EnterStep(StepItem& item, const ChainRewardsEventStepData& step, Vec2 from, Vec2 to, float delay) {
    item.GetObject().SetActive(true);
    item.UpdateView(step, Properties().popupTriggerSource);
    // UpdateView sets the scale back to 1, so the zero from which the item grows has to be set
    // after it.
    item.GetTransform().SetLocalScale(0);
    item.GetObject().GetRect().SetAnchoredPosition(from);
    Engine::Tweens::Scale(item.GetObject(), 1, SlideTime).SetDelay(delay);
    Engine::Tweens::Anchor(item.GetObject().GetRect(), to, SlideTime).SetDelay(delay);
  }

  void StopArrowFx() {
    _arrowTween.Kill();
    for (const Ref<Engine::Image>& arrow : linkedTypeArrowFx) arrow->GetObject().SetActive(false);
  }

  // Each arrow takes a quarter of a second, half to fade in and half to fade out, and the next one
  // waits for it because the tweens are appended.
  void PlaySerialArrowFx(const Action<>& onComplete) {
    StopArrowFx();
    _arrowTween = Engine::Tweens::NewSequence();
    for (const Ref<Engine::Image>& arrow : linkedTypeArrowFx) {
      arrow->SetAlpha(0);
      arrow->GetObject().SetActive(true);
      _arrowTween.Append(Engine::Tweens::Fade(*arrow, 1, 0.125f)).Append(Engine::Tweens::Fade(*arrow, 0, 0.125f));
    }
    _arrowTween.SetEase(Engine::Ease::Linear).OnComplete(onComplete);
  }

  // All fades are inserted at time 0 and so run side by side; the whole flash repeats count times,
  // which makes 0.75 seconds for 3.
  void PlayParallelArrowFx(int count) {
    StopArrowFx();
    _arrowTween = Engine::Tweens::NewSequence();
    for (const Ref<Engine::Image>& arrow : linkedTypeArrowFx) {
      arrow->SetAlpha(1);
      arrow->GetObject().SetActive(true);
      _arrowTween.Insert(0, Engine::Tweens::Fade(*arrow, 0, 0.25f));
    }
    _arrowTween.SetEase(Engine::Ease::Linear).SetLoops(count);
  }

  std::string _eventId;  // of the chain that is shown
  int _stepIndex = 0;    // of the first step that is shown
  bool _isMoving = false;
  std::vector<Vec2> _verticalTypeStepUIItemPositions, _linkedTypeStepUIItemPositions;
  Engine::Sequence _arrowTween;

  using Base = AWindowController<ChainRewardsEventPopupProperties>;
  BOOST_DESCRIBE_CLASS(ChainRewardsEventPopup, (Base),
                       (titleText, titleLinkedFontMaterial, titleVerticalFontMaterial, titleBackground,
                        titleLinkedBgSprite, titleVerticalBgSprite, verticalTypeTitleLocalizedString,
                        linkedTypeTitleLocalizedString, verticalTypeEventVisualGo, linkedTypeEventVisualGo, timerWidget,
                        closeButton, verticalTypeStepUIItemContainer, linkedTypeStepUIItemContainer,
                        verticalTypeChainRewardsEventStepUIItems, linkedTypeChainRewardsEventStepUIItems,
                        linkedTypeBackgroundRails, linkedTypeArrowFx),
                       (), ())
};
ENGINE_COMPONENT(ChainRewardsEventPopup);

const ScreenRoute ChainRewardsRoute = ScreenRoute::Open<RequestShowChainRewardsEventPopup>("ChainRewardsEventPopup");

}  // namespace
