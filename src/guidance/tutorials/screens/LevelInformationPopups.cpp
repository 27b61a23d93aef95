// The popups of the tutorials in a level that are only read: they close on a touch or after a time.
#include <algorithm>

#include "board/grid/BoardScans.h"
#include "board/items/Item.h"
#include "board/items/ItemMeta.h"
#include "board/items/MetaManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CutOut.h"
#include "engine/draw/Screen.h"
#include "engine/draw/TrailRenderer.h"
#include "engine/particles/ParticleGraphic.h"
#include "engine/text/LocalisedText.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/managers/InputHandler.h"
#include "foundation/signals/TutorialSignals.h"
#include "foundation/utils/TextReveal.h"
#include "guidance/tutorials/TutorialBoardUtils.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialProperties.h"
#include "guidance/tutorials/kinds/LevelElementTutorial.h"
#include "guidance/tutorials/screens/TutorialBubble.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/popups/BasePopupController.h"
#include "ui/widgets/controls/GenericButton.h"

using Brivanta::Utility::GenericUtilities::InputHandler;

namespace {

// Explains the first bonus level.
class BonusLevelTutorialPopup : public AWindowController<ForcedMechanicProperties> {
 public:
  Ref<Engine::Image> bg;
  Ref<TutorialBubble> desc;
  float skipDelay = 1, duration = 4;

  // Late, so that the board has seen the touch while the tutorial still ran.
  void OnLate() override {
    _timer += Time::Delta();
    // With the default values a touch at 0.5 s does nothing, one from 1 s on closes the popup, and
    // at 4 s it closes untouched.
    bg->isTouchTarget = _timer >= skipDelay;
    if (_timer >= duration || (_timer >= skipDelay && InputHandler::GetMouseButton())) UI_Close();
  }

 protected:
  void OnPropertiesSet() override {
    TutorialBoardUtils::ShowHighlighter(Properties().Locations);
    desc->label->text = Properties().Description;
    // One box height below the origin is only the wish; PlaceNear moves the box away if it would
    // cover the highlighted cells there.
    desc->PlaceNear({0, -desc->GetRect().Height()}, desc->AreasOfCells(Properties().Locations));
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    // An instance that opens again must start from zero, or the old time would close it on its
    // first late update.
    _timer = 0;
    bg->isTouchTarget = false;
  }

  void On_UIClose() override {
    // The highlighter is a separate panel and does not go away with this popup, so it is hidden
    // here, before listeners hear of the closing.
    TutorialBoardUtils::HideHighlighter();
    Signals::Get<BonusLevelTutorialPopupClosed>().Dispatch();
  }

 private:
  float _timer = 0;

  using Base = AWindowController<ForcedMechanicProperties>;
  BOOST_DESCRIBE_CLASS(BonusLevelTutorialPopup, (Base), (bg, desc, skipDelay, duration), (), ())
};
ENGINE_COMPONENT(BonusLevelTutorialPopup);

// The element as it looks on the board, which may have less than its full health.
Engine::Sprite PictureOf(int elementId) {
  for (const auto& item : BoardUtils::GetSameItemIdItemsForNewLevelElementTutorial({elementId})) {
    // The sprites are ordered by health, starting at 1. With three sprites, health 2 gives index
    // 1, health 5 is clamped to index 2 and health 0 to index 0.
    const std::vector<Engine::Sprite>& byHealth = item->ItemMeta->sprites;
    // The check for an empty list also protects the clamp, whose upper bound would be 0 and so
    // below its lower bound.
    if (item->ItemId() == elementId && !byHealth.empty())
      return byHealth[static_cast<std::size_t>(std::clamp(item->CurrentHealth, 1, static_cast<int>(byHealth.size())) -
                                               1)];
  }
  // When no item on the board gives a picture, the general sprite of the id is used, and an empty
  // sprite if the id has none.
  const auto& sprites = MetaManager::ItemIdsToSpritesDict();
  const auto sprite = sprites.find(elementId);
  return sprite != sprites.end() ? sprite->second : Engine::Sprite();
}

// Explains a new board element: beside the highlighted items, or on a screen of its own with a large picture.
class NewLevelElementTutorialPopup : public AWindowController<LevelElementProperties>, public Engine::DragHandler {
 public:
  Ref<GenericButton> closeButton;
  Ref<TutorialBubble> descBox;
  Ref<Object> fullScreenContainer;  // holds all that follows
  Ref<Engine::Image> elementImage, maskImage;
  Ref<Engine::CutOut> mask;
  Ref<Engine::Label> titleText, innerTitleText, unlockedText;
  Ref<Engine::ParticleGraphic> particle;
  Engine::Curve skewCurve, rotationCurve;
  Vec2 onBoardDescBoxPosition{114, 524}, fullScreenDescBoxPosition{0, -420};
  // Holds back the button, the drag and the automatic closing alike, since all three go through
  // OnCloseButtonClicked. An automatic duration therefore has to outlast it.
  float popupSkipDelay = 1.75f;

  void OnCloseButtonClicked() {
    // Only sends the signal and leaves the closing to whoever listens. If the popup opened at 10
    // s, a click at 11.5 s is ignored and one at 11.75 s counts. Both times must come from the
    // same unscaled clock.
    if (Time::UnscaledNow() - _popupOpenTime >= popupSkipDelay) Signals::Get<OnNewElementPopupClosed>().Dispatch();
  }
  void OnBeginDrag(Engine::PointerEvent&) override { OnCloseButtonClicked(); }  // most texts invite a link

 protected:
  void AddListeners() override {
    closeButton->Clicked.Add(this, &NewLevelElementTutorialPopup::OnCloseButtonClicked);
    // Kept as the base for ShowFullScreen, which would otherwise multiply a scale that it had
    // already changed.
    _initialParticleScale = particle->scale;
  }

  void OnPropertiesSet() override {
    descBox->SetText(Properties().TranslationKey, Properties().Description);
    maskImage->GetObject().SetActive(Properties().ShouldMaskElement);
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    _popupOpenTime = Time::UnscaledNow();
    const bool isOnBoard = RemoteConfigs::OnBoardNewLevelElementTutorialActive;
    // The container is off on the board because ShowOnBoard fills in neither the picture nor the
    // particle and starts no title animation.
    fullScreenContainer->SetActive(!isOnBoard);
    isOnBoard ? ShowOnBoard() : ShowFullScreen();
  }

  void On_UIClose() override {
    _titleAnim.Kill(true);
    // A call left pending would send the close signal after the popup has gone. The id goes back
    // to -1, which stands for no call, so that a later closing does not use the old one again.
    MicroDelayedCall::Kill(std::exchange(_autoCloseDelayedCall, -1));
  }

 private:
  // The portrait stays at the top of a screen of any height.
  Vec2 BelowPortrait() const {
    // Positions count from the middle of the canvas, so the top edge rises by half of any extra
    // height. A canvas 200 higher than LowestHeight moves the wished y from 524 to 624.
    return onBoardDescBoxPosition +
           Vec2(0, (UIFrameHelper::GetUIFrameCanvasHeight() - Engine::Screen::LowestHeight) / 2);
  }

  void ShowOnBoard() {
    // A position given by the properties is taken as it stands, with no test against the screen
    // edges or the element's cells. Only AutomaticPosition starts the search for a free place.
    if (const Vec2Int position = Properties().GetDescBoxPosition(); position != AutomaticPosition)
      descBox->PlaceAt({static_cast<float>(position.x), static_cast<float>(position.y)});
    else
      descBox->PlaceNear(BelowPortrait(), descBox->AreasOfCells(Properties().ElementLocations));
    // With a duration of zero or less no call is made, and the popup waits for a click or a drag.
    if (const float duration = Properties().GetAutoCloseDuration(); duration > 0)
      _autoCloseDelayedCall =
          Game::Common::Utils::DelayedCall(duration, {this, &NewLevelElementTutorialPopup::OnCloseButtonClicked});
  }

  void ShowFullScreen() {
    constexpr float ReferenceAspect = 0.46197918f;
    descBox->PlaceAt(fullScreenDescBoxPosition);
    // The factor is ReferenceAspect divided by the canvas's width over height. A canvas of exactly
    // that aspect keeps the initial scale; one half as wide at the same height doubles it.
    particle->scale = _initialParticleScale * ReferenceAspect * UIFrameHelper::GetUIFrameCanvasHeight() /
                      UIFrameHelper::GetUIFrameCanvasWidth();
    // The mask gets the same sprite as the picture so that their outlines match.
    elementImage->sprite = maskImage->sprite = PictureOf(Properties().ElementId);
    // The cast gives null when the current tutorial is of another kind, and the mask then keeps
    // the smoothing it has.
    if (const auto* tutorial =
            dynamic_cast<LevelElementTutorial*>(TutorialManager::Instance()->GetCurrentTutorialBase()))
      mask->SetEdgeSmoothing(tutorial->HasCurrentElementAlphaTransparency() ? 0.01f : 1);

    using Game::Common::AnimateText;
    // The two titles animate together, and the unlocked text follows them. The sequence is stored
    // so that On_UIClose can end it.
    _titleAnim = Engine::Tweens::NewSequence()
                     .Append(AnimateText(*titleText, skewCurve, rotationCurve))
                     .Join(AnimateText(*innerTitleText, skewCurve, rotationCurve))
                     .Append(AnimateText(*unlockedText, skewCurve, rotationCurve, false));
  }

  float _initialParticleScale = 1;
  Engine::Sequence _titleAnim;
  int _autoCloseDelayedCall = -1;
  double _popupOpenTime = 0;

  using Base = AWindowController<LevelElementProperties>;
  BOOST_DESCRIBE_CLASS(NewLevelElementTutorialPopup, (Base),
                       (closeButton, descBox, fullScreenContainer, elementImage, maskImage, mask, titleText,
                        innerTitleText, unlockedText, particle, skewCurve, rotationCurve, onBoardDescBoxPosition,
                        fullScreenDescBoxPosition, popupSkipDelay),
                       (), ())
};
ENGINE_COMPONENT(NewLevelElementTutorialPopup);

// Darkens everything but the mission panel.
class TargetPanelTutorialPopup : public AWindowController<TargetPanelTutorialPopupProperties> {
 public:
  Ref<TutorialBubble> description;
  Engine::LocalisedText defaultDescription;
  float tutorialDuration = 5;

  // Late, so that the board has seen the touch while the tutorial still ran.
  void OnLate() override {
    _tutorialTimeCounter += Time::Delta();
    // The limit is chosen anew on each update. With a TutorialSkipDelay of 1 s, a press at 0.5 s
    // neither closes the popup nor is remembered, a press at 1.2 s closes it, and without one it
    // closes after tutorialDuration.
    const float wait = InputHandler::GetMouseButtonDown() ? Properties().TutorialSkipDelay : tutorialDuration;
    if (_tutorialTimeCounter > wait) UI_Close();
  }

 protected:
  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    _tutorialTimeCounter = 0;
    description->SetText(Properties().TranslationKey, defaultDescription);
  }

  void On_UIClose() override { Signals::Get<TargetPanelTutorialContinueClicked>().Dispatch(); }

 private:
  float _tutorialTimeCounter = 0;

  using Base = AWindowController<TargetPanelTutorialPopupProperties>;
  BOOST_DESCRIBE_CLASS(TargetPanelTutorialPopup, (Base), (description, defaultDescription, tutorialDuration), (), ())
};
ENGINE_COMPONENT(TargetPanelTutorialPopup);

// Darkens everything but the move counter.
class MovePanelTutorialPopup : public TargetPanelTutorialPopup {
 protected:
  void On_UIClose() override {
    // Both signals go out, the target panel's first, so listeners of that one also hear when this
    // popup closes.
    TargetPanelTutorialPopup::On_UIClose();
    Signals::Get<MovePanelTutorialContinueClicked>().Dispatch();
  }

 private:
  BOOST_DESCRIBE_CLASS(MovePanelTutorialPopup, (TargetPanelTutorialPopup), (), (), ())
};
ENGINE_COMPONENT(MovePanelTutorialPopup);

// Shows how two items are joined in a connect-items level.
class ConnectItemsGameModeTutorialPopup : public AWindowController<> {
 public:
  Ref<BasePopupController> basePopupController;
  Ref<Object> hand, firstItem, secondItem;
  Ref<Engine::TrailRenderer> trail;
  float moveDelay = 0.2f, moveDuration = 1.5f;

 protected:
  void AddListeners() override {
    basePopupController->ConfirmButtonClicked.Add(this, &ConnectItemsGameModeTutorialPopup::UI_Close);
    basePopupController->DeclineButtonClicked.Add(this, &ConnectItemsGameModeTutorialPopup::UI_Close);
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    basePopupController->Show(true, "", false);
    // Puts the hand on the first item at once, so that it already waits there during moveDelay.
    PrepareHand();
    _move = Engine::Tweens::Call(moveDelay, this, &ConnectItemsGameModeTutorialPopup::MoveHand);
  }

  void OnStage(Stage stage) override {
    AWindowController::OnStage(stage);
    if (stage == Stage::Leaves) PrepareHand();  // the trail would not fade with the popup
  }

 private:
  void PrepareHand() {
    // _move holds either the delayed first call or the running movement, so this one kill stops
    // the loop in both phases.
    _move.Kill();
    // Emission stops before the hand jumps back; otherwise the trail would draw a line from the
    // second item to the first.
    trail->emitting = false;
    trail->Clear();
    hand->GetTransform().SetLocalPosition(firstItem->GetTransform().LocalPosition());
  }

  void MoveHand() {
    // Each finished movement calls this method again, with no delay between rounds, until
    // PrepareHand kills the tween when the popup leaves.
    PrepareHand();
    trail->emitting = true;
    _move = Engine::Tweens::MoveLocal(hand, secondItem->GetTransform().LocalPosition(), moveDuration)
                .OnComplete(this, &ConnectItemsGameModeTutorialPopup::MoveHand);
  }

  Engine::Tween _move;

  BOOST_DESCRIBE_CLASS(ConnectItemsGameModeTutorialPopup, (AWindowController<>),
                       (basePopupController, hand, firstItem, secondItem, trail, moveDelay, moveDuration), (), ())
};
ENGINE_COMPONENT(ConnectItemsGameModeTutorialPopup);

const ScreenRoute ConnectItemsTutorialRoute =
    ScreenRoute::Open<RequestShowConnectItemGameModeTutorialPopup>("ConnectItemsGameModeTutorialPopup");

}  // namespace
