/*
 * Opens a shade over the menu whose holes stay on the given controls, and ends the showing on a
 * click on an awaited button, on a timer or on a cancelable background. OnPropertiesSet pairs
 * targets and cut-outs by index, and OnLate then places the holes again from the targets' current
 * rectangles. The first target also steers the arrow and the description, unless custom values fix
 * them. Button listeners belong to one showing, so they are removed both before new properties
 * apply and on closing.
 */
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CutOut.h"
#include "events/framework/EventSystemController.h"
#include "foundation/signals/TutorialSignals.h"
#include "guidance/tutorials/TutorialPopupProperties.h"
#include "guidance/tutorials/screens/MenuTutorialWindow.h"
#include "guidance/tutorials/screens/TutorialBubble.h"
#include "guidance/tutorials/screens/TutorialShade.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/menu/pager/MainMenuScrollLayer.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/controls/UIAnchoredPositionYoyoAnimation.h"
#include "ui/widgets/images/AdvancedImage.h"

namespace {

// One hole of the tutorial popup. Its own button takes the touch when the element below has none.
class UnmaskButton : public Component, public Engine::PressHandler {
 public:
  Ref<GenericButton> button;
  Ref<Engine::CutOut> mask;
  Ref<AdvancedImage> image;
  Event<> OnButtonDown, OnButtonUp;

  void OnPointerDown(Engine::PointerEvent&) override { OnButtonDown.Raise(); }
  void OnPointerUp(Engine::PointerEvent&) override { OnButtonUp.Raise(); }

  // A plain image has one multiplier, which serves both axes. The other values are reset for it,
  // so that a reused cut-out keeps nothing of the shape that it copied before.
  void CopyShapeOf(const Engine::Image& shape) {
    const auto* advanced = dynamic_cast<const AdvancedImage*>(&shape);
    image->sprite = shape.sprite;
    image->mirrorMode = advanced ? advanced->mirrorMode : AdvancedImage::MirrorMode::None;
    image->scaleSpriteSize = advanced && advanced->scaleSpriteSize;
    image->pixelsPerUnitMultiplierX = advanced ? advanced->pixelsPerUnitMultiplierX : shape.pixelsPerUnitMultiplier;
    image->pixelsPerUnitMultiplierY = advanced ? advanced->pixelsPerUnitMultiplierY : shape.pixelsPerUnitMultiplier;
  }

 private:
  BOOST_DESCRIBE_CLASS(UnmaskButton, (Component), (button, mask, image), (), ())
};
ENGINE_COMPONENT(UnmaskButton);

// Darkens the menu, cuts holes over the controls that the player is to press, and points at the first one.
class TutorialPopup : public MenuTutorialWindow<TutorialPopupProperties> {
 public:
  Ref<GenericButton> backgroundButton;
  Ref<UnmaskButton> unmaskTemplate;
  Ref<UIAnchoredPositionYoyoAnimation> arrow;
  Ref<Object> customArrowParent;  // the origin of custom arrow positions when the opener names none
  Ref<TutorialBubble> descriptionBox;
  // arrowYOffset widens the gap between target and arrow, arrowYDiff is how far the arrow travels,
  // and descriptionYOffset is counted from the arrow's start.
  float arrowYOffset = 70, arrowYDiff = 40, descriptionYOffset = 150;

  // The key counts as handled even when the popup is not cancelable and therefore stays open.
  bool OnBackKey() override {
    OnBackgroundClicked();
    return true;
  }

  // On_UIClose clears _isActive, so a showing that has already ended does not report its end a
  // second time here.
  void OnQuit() override {
    if (_isActive) Properties().OnClose();
  }

  // The controls may still be sliding into place.
  void OnLate() override {
    _openTime += Time::Delta();
    FollowTargets();
    // -1 stands for no timer. With 3, the popup closes in the first frame in which the summed
    // frame times reach 3.
    const float autoClose = Properties().useCustomValues ? Properties().autoCloseTimer : -1;
    if (autoClose != -1 && _openTime >= autoClose) UI_Close();
  }

 protected:
  void AddListeners() override {
    MenuTutorialWindow::AddListeners();
    backgroundButton->Clicked.Add(this, &TutorialPopup::OnBackgroundClicked);
    unmaskTemplate->GetObject().SetActive(false);
  }

  void OnPropertiesSet() override {
    GetObject().SetActive(false);  // so that a showing on top of another one runs the opening steps too
    _openTime = 0;
    StopWaitingForButtons();
    const auto& targets = Properties().TutorialPopupTransformDatas;
    while (_cutOuts.size() < targets.size()) AddCutOut();
    // Runs over the cut-outs, not the targets, so that spare ones go dark: after a showing with
    // three targets, one with a single target switches off 1 and 2. A null target keeps its slot,
    // because FollowTargets uses the same indices.
    for (std::size_t i = 0; i < _cutOuts.size(); ++i) {
      const bool isUsed = i < targets.size() && targets[i].TargetRect;
      if (isUsed) PrepareCutOut(*_cutOuts[i], *targets[i].TargetRect);
      _cutOuts[i]->GetObject().SetActive(isUsed);
    }
    descriptionBox->label->text = Properties().Description;
    descriptionBox->GetObject().SetActive(!Properties().useCustomValues || Properties().customShouldShowDescription);
    // This place remains when the first target is null and no custom height is given, since
    // FollowTargets then leaves the box alone.
    descriptionBox->PlaceAt({});
    arrow->GetObject().SetParent(&GetObject(), false);
    if (Properties().useCustomValues) PlaceCustomArrow();
    FollowTargets();
  }

  void On_UIOPen() override {
    // The controls that it points at lie on the home page, and the player cannot scroll there while it is open.
    Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(MainMenuScrollLayer::MiddleIndex, true);
    MenuTutorialWindow::On_UIOPen();
    _isActive = true;
  }

  void On_UIClose() override {
    MenuTutorialWindow::On_UIClose();
    // Takes the arrow back from a custom parent, so that it does not stay behind there.
    arrow->GetObject().SetParent(&GetObject(), false);
    StopWaitingForButtons();
    _isActive = false;
    // The callback comes last, when the listeners are gone and _isActive is false.
    Properties().OnClose();
  }

 private:
  void AddCutOut() {
    UnmaskButton& cutOut = *unmaskTemplate->GetObject().Copy(unmaskTemplate->GetObject().Parent()).Get<UnmaskButton>();
    GetObject().Add<Engine::CutOutTouchFilter>().target = cutOut.mask;
    _cutOuts.emplace_back(cutOut);
  }

  // Settles which button ends the tutorial for this target. If the target has a button of its own,
  // the hole stops being a touch target so that the touch reaches it; otherwise the hole's button
  // is awaited. A target without an image gets the template's shape.
  void PrepareCutOut(UnmaskButton& cutOut, const Object& target) {
    const auto* shape = target.Get<Engine::Image>();
    cutOut.CopyShapeOf(shape ? *shape : *unmaskTemplate->image);
    GenericButton* button = target.GetInChildren<GenericButton>(!target.IsActive());
    cutOut.image->isTouchTarget = !button;
    _awaitedButtons.emplace_back(button ? button : cutOut.button.Get());
    _awaitedButtons.back()->Clicked.Add(this, &TutorialPopup::OnAwaitedButtonClicked);
  }

  void OnAwaitedButtonClicked() {
    if (IsVisible()) UI_Close();
  }

  void StopWaitingForButtons() {
    // The exchange empties the list before the loop, so a second call finds nothing to remove.
    // Buttons whose reference has become null are skipped.
    for (const auto& button : std::exchange(_awaitedButtons, {}))
      if (button) button->Clicked.Remove(this, &TutorialPopup::OnAwaitedButtonClicked);
  }

  void FollowTargets() {
    constexpr float SecondScalingDelay = 0.1f;
    const TutorialPopupProperties& given = Properties();
    for (std::size_t i = 0; i < given.TutorialPopupTransformDatas.size(); ++i) {
      const TutorialPopupTransformData& target = given.TutorialPopupTransformDatas[i];
      if (!target.TargetRect) continue;
      Engine::RectTransform& hole = _cutOuts[i]->mask->GetRect();
      // Fitting must come first in each frame: the scale and padding below build on the hole's
      // current values and would otherwise add up from frame to frame.
      hole.FitOnto(target.TargetRect->GetRect());
      // The factor is applied twice after the first 0.1 seconds: 1.2 gives 1.2 at first and 1.44
      // from then on.
      hole.SetLocalScale(hole.LocalScale() *
                         std::pow(target.scaleFactor, _openTime < SecondScalingDelay ? 1.0f : 2.0f));
      hole.SetLocalPosition(hole.LocalPosition() + target.positionPadding);
      if (i == 0) PointAt(descriptionBox->AreaOf(hole.GetObject()));
    }
    // Comes after the loop to override the height that PointAt has chosen; -1 means that none is
    // given.
    if (given.useCustomValues && given.customDescriptionYPosition != -1)
      descriptionBox->PlaceAt({0, given.customDescriptionYPosition});
  }

  // The arrow stands on the side of the target that faces the middle. For a target 100 high
  // centred at -300 and an arrow 80 high, start is -300 + 50 + 70 + 80 = -100, the arrow moves to
  // -140, and the description is asked for at 50. A target whose y is not negative gets the
  // mirrored signs and an arrow turned by 180.
  void PointAt(const Rect& target) {
    const bool isLow = target.y < 0;
    const float away = isLow ? 1 : -1;
    const float arrowHeight = arrow->GetObject().GetRect().Height();
    const Vec2 start = target.Center() + Vec2(0, away * (target.height / 2 + arrowYOffset + arrowHeight));
    // PlaceCustomArrow has set a custom arrow once for the showing, and this repeated call must
    // not overwrite it.
    if (!Properties().useCustomValues) SetArrow(start, start - Vec2(0, away * arrowYDiff), isLow ? 0 : 180);
    const Rect arrowArea{start.x - arrowHeight / 2, start.y - arrowHeight / 2, arrowHeight, arrowHeight};
    descriptionBox->PlaceNear({0, start.y + away * descriptionYOffset}, {target, arrowArea});
  }

  void PlaceCustomArrow() {
    const TutorialPopupProperties& given = Properties();
    arrow->GetObject().SetParent((given.arrowCustomParent ? given.arrowCustomParent : customArrowParent).Get(), false);
    SetArrow({given.customArrowPositionStartX, given.customArrowPositionStartY},
             {given.customArrowPositionEndX, given.customArrowPositionEndY}, given.customArrowAngle);
  }

  void SetArrow(Vec2 start, Vec2 end, float angle) {
    arrow->startAnchorPosition = start;
    arrow->stopAnchorPosition = end;
    arrow->GetTransform().SetLocalAngle(angle);
  }

  void OnBackgroundClicked() {
    if (!Properties().Cancelable) return;
    UI_Close();
    EventSystemController::DismissAndRequestNewAutoPop(EventSystemController::Find(ManagerIdentifierName::RushEvent));
  }

  std::vector<Ref<UnmaskButton>> _cutOuts;  // made on demand and reused
  // Holds no entry for null targets, so its indices can differ from those of _cutOuts.
  std::vector<Ref<GenericButton>> _awaitedButtons;
  float _openTime = 0;
  bool _isActive = false;

  using Base = MenuTutorialWindow<TutorialPopupProperties>;
  BOOST_DESCRIBE_CLASS(TutorialPopup, (Base),
                       (backgroundButton, unmaskTemplate, arrow, customArrowParent, descriptionBox, arrowYOffset,
                        arrowYDiff, descriptionYOffset),
                       (), ())
};
ENGINE_COMPONENT(TutorialPopup);

const ScreenRoute TutorialPopupRoutes[] = {
    ScreenRoute::Open<RequestShowTutorial>("TutorialPopup"),
    ScreenRoute::Handle<RequestHideTutorial>([](UIFrame& frame) { frame.CloseWindow("TutorialPopup", true); })};

}  // namespace
