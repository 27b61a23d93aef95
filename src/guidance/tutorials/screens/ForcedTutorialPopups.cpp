// The popups of the tutorials that ask for a link or a tap on the board.
#include "board/grid/LinkRules.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "board/specials/SuperPowerPanelAnchors.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "guidance/tutorials/TutorialBoardUtils.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialProperties.h"
#include "guidance/tutorials/screens/HighlighterPanel.h"
#include "guidance/tutorials/screens/TutorialBubble.h"
#include "guidance/tutorials/screens/TutorialHand.h"
#include "guidance/tutorials/screens/TutorialTapWidget.h"
#include "ui/framework/AWindowController.h"
#include "ui/widgets/controls/GenericButton.h"

namespace {

// Puts the box above the cells when they lie in the lower part of the board, else below them.
void PlaceBesideCells(TutorialBubble& box, const CellLocations& pointedAt, const CellLocations& lit) {
  // minmax_element on an empty list would return end iterators, which must not be dereferenced
  // below.
  if (pointedAt.empty()) return box.PlaceAt({});
  const auto [lowest, highest] =
      std::minmax_element(pointedAt.begin(), pointedAt.end(), [](Vec2Int a, Vec2Int b) { return a.y < b.y; });
  // Compares the free rows below the cells with those above. On a board 9 high, cells at y 1 to 3
  // give 1 < 5, so they are low and the box goes above. Cells at y 3 to 5 give 3 < 3, so a tie
  // puts the box below.
  const bool isLow = lowest->y < LevelManager::Instance()->CurrentLevel()->boardSize.y - 1 - highest->y;
  // Measures from the cell nearest to the box: the highest one when the box goes above, the lowest
  // when it goes below.
  const float edge = box.AreasOfCells({isLow ? *highest : *lowest}).front().Center().y;
  // Lit cells count with their plain areas. The cells pointed at go through WithHand, because the
  // hand is drawn there too.
  std::vector<Rect> areas = box.AreasOfCells(lit);
  for (const Rect& area : box.AreasOfCells(pointedAt)) areas.push_back(TutorialBubble::WithHand(area));
  // The wished position lies one and a half box heights from that cell's centre, so a box 200 high
  // is moved by 300.
  box.PlaceNear({0, edge + (isLow ? 1.5f : -1.5f) * box.GetRect().Height()}, areas);
}

Vec2 ToPosition(Vec2Int position) { return {static_cast<float>(position.x), static_cast<float>(position.y)}; }

// Base of the popups that describe a scripted link: it places the text box and fills in the link lengths.
template <class T>
class ForcedTutorialPopup : public AWindowController<T> {
 public:
  Ref<TutorialBubble> descBox;
  Ref<TutorialTapWidget> tapWidget;

 protected:
  void OnPropertiesSet() override {
    const T& given = this->Properties();
    // AutomaticPosition is a marker and not a place: it asks for the position to be worked out
    // from the cells. Any other value is used as given.
    if (given.DescriptionBubblePosition != AutomaticPosition)
      descBox->PlaceAt(ToPosition(given.DescriptionBubblePosition));
    else
      PlaceBesideCells(*descBox, given.Locations, given.HighlightLocations.value_or(CellLocations()));

    // The text has to be set before the placeholders are filled in, since the loop below edits the
    // label's own string.
    descBox->SetText(given.TranslationKey, given.Description);
    // A reference, so each replacement lands directly in the label.
    std::string& text = descBox->label->text;
    const auto lengthFor = BoardUtils::GetSpecialPieceTypeMinimumRequirementForLink;
    // Each placeholder gives way to the length that applies now; if a bomb needs 5 pieces,
    // "{[BombMinRequirement]}" becomes "5". The lengths are looked up on every call and so follow
    // the current rules and configuration.
    for (const auto& [name, length] :
         {std::pair("{[RocketMinRequirement]}", lengthFor(PieceType::RocketHorizontal)),
          std::pair("{[BombMinRequirement]}", lengthFor(PieceType::Bomb)),
          std::pair("{[BlasterMinRequirement]}", lengthFor(PieceType::ColorBlasterBlue)),
          std::pair("{[MinAcceptedBasicPieceLinkCount]}", RemoteConfigs::MinAcceptedBasicPieceLinkCount)})
      text = Engine::Replace(text, name, Engine::ToText(length));
    // Without a sentence the box is hidden, not shown empty.
    descBox->GetObject().SetActive(!text.empty());
    // Off by default. A derived popup that wants the tap widget must switch it on after calling
    // this method, or it is hidden again.
    tapWidget->GetObject().SetActive(false);
  }

  std::vector<Vec3> GetUILocationsForTutorialCells() const {
    // Keeps the order of Locations, which is the order in which the hand animation receives the
    // positions.
    std::vector<Vec3> positions;
    for (const Vec2Int location : this->Properties().Locations) positions.push_back(GetUIPositionOfCell(location));
    return positions;
  }

 private:
  using Base = AWindowController<T>;
  // Boost.Describe can't find members by itself: a new member that reflection should see has to be
  // added to this list as well.
  BOOST_DESCRIBE_CLASS(ForcedTutorialPopup, (Base), (descBox, tapWidget), (), ())
};

// Lights the cells of a forced link or tap and shows the hand on them.
class ForcedMechanicsTutorialPopup : public ForcedTutorialPopup<ForcedMechanicProperties> {
 public:
  Ref<TutorialHand> hand;

 protected:
  void OnPropertiesSet() override {
    // Must stay a reference. Its address shows whether the popup is using the controller's own
    // properties member, and the cells written into it are read again by the base class.
    ForcedMechanicProperties& given = Properties();
    // A tutorial without a sentence comes without properties. Its cells must still be shown.
    if (&given == &properties) given.Locations = TutorialManager::Instance()->TutorialCellLocations;
    // Runs after the cells are filled in, because the base places the text box beside them.
    ForcedTutorialPopup::OnPropertiesSet();
    // A copy, so that the extra highlighted cells are lit without becoming part of the path the
    // hand follows.
    CellLocations lit = given.Locations;
    if (given.HighlightLocations)
      lit.insert(lit.end(), given.HighlightLocations->begin(), given.HighlightLocations->end());
    TutorialBoardUtils::ShowHighlighter(lit);

    const std::vector<Vec3> positions = GetUILocationsForTutorialCells();
    // The hand and the tap widget exclude each other. The base has already hidden the widget, so
    // only the hand needs switching off here.
    hand->GetObject().SetActive(!positions.empty() && !given.ShowSingleTapWidget);
    // Protects front() below. The text box can still be shown without any cells.
    if (positions.empty()) return;
    given.ShowSingleTapWidget ? tapWidget->ShowAt(positions.front()) : hand->PlayHandAnimation(positions);
  }

  void On_UIClose() override { TutorialBoardUtils::HideHighlighter(); }

 private:
  using Base = ForcedTutorialPopup<ForcedMechanicProperties>;
  BOOST_DESCRIBE_CLASS(ForcedMechanicsTutorialPopup, (Base), (hand), (), ())
};
ENGINE_COMPONENT(ForcedMechanicsTutorialPopup);

// Asks for a tap on a special piece, and later presents the propeller that the full meter gives.
class PropellerTutorialPopup : public ForcedTutorialPopup<PropellerTutorialProps> {
 public:
  Ref<Object> propellerInformationPopupGo;
  Ref<GenericButton> propellerContinueButton;
  Ref<HighlighterPanel> childHighLighterPanel;  // below the information panel; it fades in when that appears

 protected:
  void AddListeners() override {
    propellerContinueButton->Clicked.Add(this, [this] {
      Signals::Get<PropellerTutorialContinueClickedSignal>().Dispatch(
          Vec2Int(Properties().propellerTargetCellPosition));
    });
  }

  void OnPropertiesSet() override {
    // The base comes first because it shows the text box whenever there is text. The step rules
    // below must have the last word, or the sentence would remain visible in steps 2 and 3.
    ForcedTutorialPopup::OnPropertiesSet();
    // Step 2 matches neither branch: box, tap widget and information panel are all hidden while
    // the board plays on.
    const int step = Properties().tutorialStep;
    descBox->GetObject().SetActive(step == 1);
    propellerInformationPopupGo->SetActive(step == 3);
    if (step == 1) {
      TutorialBoardUtils::ShowHighlighter({Properties().firstStepCellLocation});
      tapWidget->ShowAt(GetUIPositionOfCell(Properties().firstStepCellLocation));
    } else if (step == 3) {
      // PropellerTutorial::OnStopped makes the container visible again.
      Signals::Get<RequestPropellerContainerSetActive>().Dispatch(false);
      // The board's highlighter gives way to the popup's own panel, which lies below the
      // information.
      TutorialBoardUtils::HideHighlighter();
      childHighLighterPanel->StartFadeTween();
    }
  }

 private:
  using Base = ForcedTutorialPopup<PropellerTutorialProps>;
  BOOST_DESCRIBE_CLASS(PropellerTutorialPopup, (Base),
                       (propellerInformationPopupGo, propellerContinueButton, childHighLighterPanel), (), ())
};
ENGINE_COMPONENT(PropellerTutorialPopup);

// Points at a super power's button, and then at the cells to use it on.
class SuperPowerTutorialPopup : public AWindowController<SuperPowerSelectProps> {
 public:
  Ref<TutorialBubble> descriptionContainer;
  Ref<TutorialTapWidget> hand;
  Ref<TutorialPanel> tutorialPanel;                                 // darkens the board while the button is pointed at
  Vec2 columnBreakerSize{450, 160}, columnBreakerPosition{150, 0};  // beside a highlighted column

  // The button moves when the window changes its shape.
  void OnLate() override {
    // Only step 1 is repeated on each update; PointAtCells runs just when properties are set.
    if (Properties().tutorialStep == 1) PointAtButton();
  }

 protected:
  // Records the size before PointAtCells can change it for a column. This must happen before the
  // first OnPropertiesSet, which applies the recorded size.
  void AddListeners() override { _originalSizeDelta = descriptionContainer->GetRect().Size(); }

  void OnPropertiesSet() override {
    const SuperPowerSelectProps& given = Properties();
    Signals::Get<ChangeSuperPowerButtonTypeForTutorial>().Dispatch(given.tutorialStep, given.superPowerType);
    // Undoes the column size of an earlier showing, so each step starts from the same bubble.
    descriptionContainer->GetRect().SetSize(_originalSizeDelta);
    // Any step other than 1 counts as the cell step.
    if (given.tutorialStep != 1) return PointAtCells();
    descriptionContainer->SetText(given.translationKeyFirst, given.descriptionFirst);
    tutorialPanel->Show();
    tutorialPanel->HighlighterPanel().StartFadeTween();
    PointAtButton();
  }

  void On_UIClose() override { TutorialBoardUtils::HideHighlighter(); }

 private:
  void PointAtButton() {
    using Anchors = SuperPowerPanelAnchors;
    const SuperPowerSelectProps& given = Properties();
    // A type that is neither the tile nor the row breaker ends up at the column breaker's button.
    const Ref<Object>& icon = given.superPowerType == SuperPowerType::TileBreaker ? Anchors::TileBreakerButtonTransform
                              : given.superPowerType == SuperPowerType::RowBreaker
                                  ? Anchors::RowBreakerButtonTransform
                                  : Anchors::ColumnBreakerButtonTransform;
    // A given hand position is an anchored position of its own, unlike the bubble's below, which
    // is an offset from the button.
    if (given.descriptionFirstHandPosition == AutomaticPosition)
      hand->ShowAt(Anchors::PositionOf(icon));
    else
      hand->GetObject().GetRect().SetAnchoredPosition(ToPosition(given.descriptionFirstHandPosition));

    // The bubble's position counts from the button, which stays at the bottom of a screen of any height.
    const Rect button = descriptionContainer->AreaOf(*icon);
    // With the button centred at (100, -800), an offset of (0, 300) asks for (100, -500). The
    // button's area is passed along for the placement.
    descriptionContainer->PlaceNear(button.Center() + ToPosition(given.descriptionFirstBubblePosition), {button});
  }

  void PointAtCells() {
    const SuperPowerSelectProps& given = Properties();
    const CellLocations& cells = given.descriptionSecondCellPositions;
    descriptionContainer->SetText(given.translationKeySecond, given.descriptionSecond);
    // The list must not be empty here. SuperPowerTutorial::IsPlayable turns down a meta without
    // cells.
    hand->ShowAt(GetUIPositionOfCell(cells.front()));
    // The panel that darkened the board for step 1 goes before the highlighter lights the cells.
    tutorialPanel->Hide();
    TutorialBoardUtils::ShowHighlighter(cells);

    const Vec2Int position = given.descriptionSecondBubblePosition;
    // Asks the board which power is selected now, not the type stored in the properties.
    const bool isColumn = BoardManager::Instance()->SelectedSuperPower == SuperPowerType::ColumnBreaker;
    if (isColumn) descriptionContainer->GetRect().SetSize(columnBreakerSize);
    // For a column, (0, 0) means the same as automatic and puts the bubble near
    // columnBreakerPosition. For the other powers (0, 0) is a real position and goes to PlaceAt.
    if (isColumn && (position == AutomaticPosition || position == Vec2Int()))
      descriptionContainer->PlaceNear(columnBreakerPosition, descriptionContainer->AreasOfCells(cells));
    else if (position == AutomaticPosition)
      PlaceBesideCells(*descriptionContainer, cells, {});
    else
      descriptionContainer->PlaceAt(ToPosition(position));
  }

  Vec2 _originalSizeDelta;

  using Base = AWindowController<SuperPowerSelectProps>;
  BOOST_DESCRIBE_CLASS(SuperPowerTutorialPopup, (Base),
                       (descriptionContainer, hand, tutorialPanel, columnBreakerSize, columnBreakerPosition), (), ())
};
ENGINE_COMPONENT(SuperPowerTutorialPopup);

}  // namespace
