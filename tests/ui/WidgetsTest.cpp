/*
 * Makes widgets from templates on the main canvas, drives them with data, time and touches, and
 * checks what a player would see. The list tests share one list whose rows note the number they
 * were last given, so Seen can read the visible rows back from the scene. Layout and scrolling
 * need world steps in places, which is why some checks come only after a Step or Run.
 */
#include "FrameScene.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/assets/Templates.h"
#include "engine/draw/Screen.h"
#include "engine/input/Script.h"
#include "engine/text/Label.h"
#include "foundation/constants/ConstantsManager.h"
#include "sdk/core/MarketingSDK.h"
#include "ui/framework/InfoDialog.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/controls/ProfileFrame.h"
#include "ui/widgets/controls/TimerWidget.h"
#include "ui/widgets/images/TeamSpriteData.h"
#include "ui/widgets/layout/CustomLayoutGroup.h"
#include "ui/widgets/scroll/CustomHandle.h"
#include "ui/widgets/scroll/IndependentScrollBar.h"
#include "ui/widgets/scroll/OptimizedScrollRect.h"
#include "ui/widgets/scroll/ScrollContent.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Fill gives each item its own index as value, so a shown number tells which item a row holds.
struct Number : OptimizedScrollViewItemData {
  explicit Number(int value) : Value(value) {}
  int Value;
};

// Shared by all rows and not reset by the fixture, so a test sets it to zero right before the part
// it measures.
int bindings = 0;

class NumberRow : public OptimizedScrollViewItem {
 public:
  // Stays -1 until the row gets its first item, so a row that was never filled stands out in Seen.
  int Shown = -1;
  // The cast is unchecked and relies on Fill, which puts nothing but Number into the list.
  void OnItemChanged(OptimizedScrollViewItemData& data) override {
    Shown = static_cast<Number&>(data).Value;
    ++bindings;
  }
  BOOST_DESCRIBE_CLASS(NumberRow, (OptimizedScrollViewItem), (), (), ())
};
ENGINE_COMPONENT(NumberRow);

class WidgetsTest : public FrameTest {
 protected:
  Object& Make(const std::string& path) {
    return Engine::Templates::Find(path)->Copy(&Frame->MainCanvas().GetObject());
  }
};

// Rows of 90 with 10 between them in a view of 300.
class ListTest : public WidgetsTest {
 protected:
  // Both templates must be written before Make looks up the list. Item i starts at 20 + 100 * i
  // from the top of the content, which the expected rows below rest on.
  ListTest() {
    Assets.Write("templates/Row.json", R"({"rect": {"size": [500, 90]}, "components": [{"type": "NumberRow"}]})");
    Assets.Write(
        "templates/List.json",
        R"({"template": "kit/List", "OptimizedScrollRect.itemTemplate": "Row", "OptimizedScrollRect.spacing": 10,
                     "OptimizedScrollRect.margins": {"top": 20, "bottom": 30}, "rect": {"size": [500, 300]}})");
    List = Make("List").Get<OptimizedScrollRect>();
  }
  // The constant is the index of the row that is pinned in view, and -1 pins none.
  void Fill(int count, bool isReversed = false, int constant = -1) {
    std::vector<std::shared_ptr<Number>> items;
    for (int i = 0; i < count; ++i) items.push_back(std::make_shared<Number>(i));
    List->UpdateData(items, isReversed, constant);
  }
  // The visible rows, from the top.
  std::vector<int> Seen() {
    // Keyed by the negated top edge, so that the map's ascending order runs from the highest row
    // down.
    std::map<float, int> rows;
    const Engine::RectTransform& view = List->Viewport();
    for (const NumberRow* row : List->GetObject().GetAllInChildren<NumberRow>()) {
      const float top = view.FromOther(row->GetRect(), row->GetRect().LocalRect().Max()).y;
      // A row counts as soon as a part of it shows, but not if it merely touches an edge of the
      // view. The 90 is the row height from the template and must change with it.
      if (top > view.LocalRect().y && top - 90 < view.LocalRect().Max().y) rows[-top] = row->Shown;
    }
    std::vector<int> seen;
    for (const auto& [top, shown] : rows) seen.push_back(shown);
    return seen;
  }

  Ref<OptimizedScrollRect> List;
};

TEST_F(ListTest, RowsAreRecycledInALongList) {
  Fill(1000);
  // The spacing lies only between rows, hence the -10, and the margins add 20 + 30, which makes
  // 100040.
  EXPECT_EQ(List->ContentSize().y, 1000 * 100 - 10 + 50);
  // Three rows and their gaps fill 300, and the fourth covers the moment when two rows are cut off
  // at the edges.
  EXPECT_EQ(List->Rows().size(), 4);
  EXPECT_THAT(Seen(), ElementsAre(0, 1, 2));
  // Row 500 spans 50020 to 50110, so the centred view spans 49915 to 50215 and holds exactly rows
  // 499 to 501.
  List->SetItemPositionToCenterFromItemIndex(500);
  EXPECT_THAT(Seen(), ElementsAre(499, 500, 501));
  bindings = 0;
  // The position is a fraction of the way the content can scroll, 100040 - 300, and falls towards
  // the end. This moves the view down by exactly one row.
  List->SetVerticalPosition(List->VerticalPosition() - 100.0f / (100040 - 300));
  World->Step(0.02f);
  EXPECT_THAT(Seen(), ElementsAre(500, 501, 502));
  // Two of the three visible rows stay as they are, and just one row object gets a new item.
  EXPECT_EQ(bindings, 1);
  EXPECT_TRUE(List->ContainsFirstHalfItem(500));
  EXPECT_FALSE(List->ContainsFirstHalfItem(503));

  // The last row cannot be centred, so the scroll stops at the end of the content. There the view
  // starts at 99740 and still shows the lower part of row 997, which ends at 99810.
  List->SetItemPositionToCenterFromItemIndex(999, 0.5f);
  World->Run(0.6);
  EXPECT_THAT(Seen(), ElementsAre(997, 998, 999));
  EXPECT_NEAR(List->GetContentPositionYFromItemIndex(999), List->Content().AnchoredY(), 0.1f);
  // The list is still scrolled to its far end, and must come back to the top when the content
  // becomes shorter than the view.
  Fill(2);
  EXPECT_THAT(Seen(), ElementsAre(0, 1));
  Fill(0);
  EXPECT_THAT(Seen(), IsEmpty());
  // An empty list drops its margins too, otherwise this would be 50.
  EXPECT_EQ(List->ContentSize().y, 0);

  EXPECT_EQ(List->GetContentPositionYFromItemIndex(3), -1);
  EXPECT_THAT(TakeErrors(), ElementsAre("Invalid item index!"));
}

// Item 0 is the lowest row here, so the numbers fall from top to bottom.
TEST_F(ListTest, AReversedListStartsAtTheBottom) {
  Fill(10, true);
  List->SetItemPositionToCenterFromItemIndex(0);
  EXPECT_THAT(Seen(), ElementsAre(2, 1, 0));
  // The taller view must stay at the lower end and gain rows above, the fifth of them cut off.
  List->UpdateScrollHeight(500);
  EXPECT_EQ(Seen().back(), 0);
  EXPECT_EQ(Seen().size(), 5);
}

TEST_F(ListTest, APinnedRowStaysInView) {
  Fill(50, false, 20);
  // Its own place would start at 2020, far below the view. The row it covers still counts as seen,
  // because Seen looks at positions and not at what is on top.
  EXPECT_THAT(Seen(), ElementsAre(0, 1, 20, 2));  // over the last one, which it hides for the most part
  List->SetItemPositionToCenterFromItemIndex(40);
  EXPECT_THAT(Seen(), testing::Contains(20));
  // Once its own place is in view, the pinned row stands there like any other.
  List->SetItemPositionToCenterFromItemIndex(20);
  EXPECT_THAT(Seen(), ElementsAre(19, 20, 21));
}

TEST_F(ListTest, ListAndScrollBarFollowAResize) {
  // The bar becomes a sibling of the list, so it neither scrolls with the content nor follows the
  // list's height by itself.
  Object& bar = Engine::Templates::Find("kit/ScrollBar")->CopyWith(List->GetObject().Parent(), [this](Object& copy) {
    copy.Get<IndependentScrollBar>()->scrollRect = List;
  });
  // Measured anew on each call, because the thumb moves and changes its size.
  const auto thumb = [&bar] { return bar.Find("handle/thumb")->GetRect().WorldBounds(); };
  Fill(20);
  World->Step(0.02f);
  // The content is 20 * 100 - 10 + 50 = 2040 high, so 1020 shows exactly half of it and the thumb
  // must fill half the track. Row 10 starts at 1020 and only touches the edge.
  List->GetObject().GetRect().SetHeight(1020);
  bar.GetRect().SetAnchoredY(300);
  World->Step(0.02f);
  EXPECT_THAT(Seen(), ElementsAre(0, 1, 2, 3, 4, 5, 6, 7, 8, 9));
  const Engine::Rect track = bar.GetRect().WorldBounds();
  EXPECT_NEAR(thumb().Max().y, track.Max().y, 0.001f);
  EXPECT_NEAR(thumb().height, track.height / 2, 0.001f);

  // Dragged by its upper end to the bottom.
  Engine::Script finger(*World);
  const auto drag = [&](float way) {
    const Vec2 grip = UIFrameHelper::GetWorldToScreenPointUICamera(thumb().Max()) + Vec2(10, -10);
    // Screen points count from the bottom and touches from the top, so y is turned over and a
    // positive way drags downwards.
    const float y = Engine::Screen::Current().Height() - grip.y;
    finger.Drag({{grip.x, y}, {grip.x, y + way}});
  };
  drag(600);
  EXPECT_EQ(Seen().back(), 19);
  EXPECT_NEAR(thumb().y, track.y, 0.001f);

  // The drag ends a scroll that was running by itself.
  List->SetItemPositionToCenterFromItemIndex(0, 5);
  drag(-10);
  const std::vector<int> seen = Seen();
  // Longer than the scroll of 5 seconds, so if that were still alive it would have reached row 0
  // by now.
  World->Run(6);
  EXPECT_EQ(Seen(), seen);
  EXPECT_NE(seen.front(), 0);
}

TEST_F(ListTest, APressedButtonShrinksAndADragIsNoClick) {
  Fill(20);
  // The button is a child of the list, so the same touch can press the one and drag the other.
  Object& button = Engine::Templates::Find("kit/Button")->Copy(&List->GetObject());
  int clicks = 0;
  button.Get<GenericButton>()->Clicked.Add(&button, [&clicks] { ++clicks; });
  const Vec2 middle = Engine::Screen::Current().Size() / 2;
  auto& touches = Engine::Touches::Current();
  touches.Press(middle);
  // Long enough for the shrinking to reach its end.
  World->Run(0.2);
  EXPECT_FLOAT_EQ(button.GetTransform().LocalScale().x, 0.95f);
  // These 40 pixels are enough to make the press a drag, which gives the button its full size back
  // and cancels the click.
  touches.Move(middle + Vec2(0, 40));
  World->Step(0.02f);
  EXPECT_EQ(button.GetTransform().LocalScale().x, 1);
  touches.Release(middle + Vec2(0, 40));
  World->Step(0.02f);
  EXPECT_EQ(clicks, 0);
  // A plain tap afterwards still counts, so the cancelled press leaves nothing behind in the
  // button.
  Tap(middle);
  EXPECT_EQ(clicks, 1);
}

// Both entry points reach the same dialog, so a message from one has to queue behind a message
// from the other. The checks fall at 6, 9 and 11 seconds.
TEST_F(WidgetsTest, TheSdkAndTheGameShareOneFloatingMessage) {
  const InfoDialog& dialog = *Frame->infoDialog;
  UIFrameHelper::ShowInfoDialog("first");
  World->Run(3);
  MarketingSDK::ShowInfoDialogPanel("second");
  UIFrameHelper::ShowInfoDialog("third");  // at once, so it waits
  World->Run(3);
  EXPECT_TRUE(dialog.IsEnabled());
  EXPECT_EQ(dialog.infoMessageTextInner->text, "second");
  World->Run(3);
  EXPECT_EQ(dialog.infoMessageTextInner->text, "third");
  World->Run(2);
  EXPECT_FALSE(dialog.IsEnabled());
}

TEST_F(WidgetsTest, ATimerEndsOnce) {
  auto& timer = *Make("kit/Timer").Get<TimerWidget>();
  int ends = 0;
  timer.OnTimerEnd.Add(&timer, [&ends] { ++ends; });
  using std::chrono::milliseconds;
  // Of the 65.5 seconds only the whole ones are shown, which gives 01:05 and not 01:06.
  timer.SetWaitUntil(Time::Local() + milliseconds(65500));
  EXPECT_EQ(timer.timerText->text, "01:05");
  World->Run(64, 0.5f);
  EXPECT_EQ(ends, 0);
  // Now 69 seconds have passed in steps of half a second, so several updates came after the end
  // and only one may report it.
  World->Run(5, 0.5f);
  EXPECT_EQ(ends, 1);
  // Less than a whole second counts as over, so the end is reported within this call. Setting a
  // new time also lets the timer end again.
  timer.SetWaitUntil(Time::Local() + milliseconds(900));
  EXPECT_EQ(ends, 2);
}

TEST_F(WidgetsTest, AProfileFrameShowsTheBadgePictureOrInitial) {
  Object::New("constants").Add<ConstantsManager>();
  // Static, so that the hook below can reach it without a capture. It therefore outlives the test
  // and has to be cleared first.
  static std::vector<Action<Engine::Sprite>> asked;
  asked.clear();
  ProfileFrame::FindTeamBadge = [](const std::string&) { return TeamSpriteData{Engine::Sprite::Find("teams/bell")}; };
  // Keeps the callbacks instead of calling them, so the test decides when each picture arrives.
  ProfileFrame::LoadPicture = [](const std::string&, const Action<Engine::Sprite>& done) { asked.push_back(done); };
  auto& frame = *Make("kit/ProfileFrame").Get<ProfileFrame>();
  // Lists the names of the active children in their order, each followed by a space.
  const auto seen = [&frame] {
    std::string parts;
    for (int i = 0; i < frame.GetObject().ChildCount(); ++i)
      if (const Object& part = frame.GetObject().Child(i); part.IsActive()) parts += part.Name() + " ";
    return parts;
  };
  // The first letter takes two bytes in UTF-8, so neither cutting off one byte nor an ASCII upper
  // case would give É. The 7 wraps around the six colours: 7 % 6 = 1, the second.
  frame.UpdateFrame("élodie", false, "", 7, "");
  EXPECT_EQ(frame.firstLetterText->text, "É");
  EXPECT_EQ(frame.image->sprite.Name(), "kit/round-green");  // the second of six
  EXPECT_EQ(seen(), "letter border ");
  frame.UpdateFrame("", true, "bell", -1, "");
  EXPECT_EQ(frame.firstLetterText->text, "");
  EXPECT_EQ(seen(), "badge golden ");

  // Only the last player's picture is shown.
  frame.UpdateFrame("A", false, "", 0, "1");
  // The frame changes to another player while the first picture is still being loaded, as a
  // recycled row does. The late answer for A must then be dropped.
  frame.UpdateFrame("B", false, "", 0, "2");
  asked[0](Engine::Sprite::Find("icons/avatar-1"));
  EXPECT_EQ(seen(), "letter border ");
  asked[1](Engine::Sprite::Find("icons/avatar-2"));
  EXPECT_EQ(seen(), "picture border ");
  EXPECT_EQ(frame.pictureImage->sprite.Name(), "icons/avatar-2");
  // The hooks are static and would otherwise stay set for the tests that follow.
  ProfileFrame::FindTeamBadge = nullptr;
  ProfileFrame::LoadPicture = nullptr;
}

TEST_F(WidgetsTest, ScrollContentStacksItsRows) {
  Assets.Write("templates/Rows.json", R"({"rect": {"size": [300, 10]}, "components": [{"type": "ScrollContent",
    "fields": {"verticalMargin": 5, "topMargin": 10, "bottomMargin": 20}}],
    "children": [{"rect": {"size": [300, 40]}}, {"rect": {"size": [300, 40]}}]})");
  Object& rows = Make("Rows");
  auto& content = *rows.Get<ScrollContent>();
  EXPECT_EQ(content.height, 40 * 2 + 5 + 30);
  // The middle of the second row, from the top: margin 10, first row and gap 45, half its own
  // height 20.
  EXPECT_EQ(rows.Child(1).GetTransform().LocalPosition().y, -20 - 45 - 10);
  // The height follows from the given count of ten rows, not from the two children: 400 + 45 + 30
  // = 475.
  content.SetHeight(10, 500);
  EXPECT_EQ(rows.GetRect().Height(), 40 * 10 + 5 * 9 + 30);
}

TEST_F(WidgetsTest, AHandleShrinksBeyondItsEnds) {
  Assets.Write("templates/Handle.json", R"({"rect": {"size": [20, 200]}, "components": [{"type": "CustomHandle",
    "fields": {"visualRect": "@"}}]})");
  auto& handle = *Make("Handle").Get<CustomHandle>();
  handle.SetMinMaxY(-1, 3);
  handle.SetShrinkMultiplier(125);
  // A quarter of the way from -1 to 3 is -1 + 0.25 * 4 = 0.
  handle.SetValue(0.25f);
  EXPECT_FLOAT_EQ(handle.GetTransform().Position().y, 0);
  // The excess of 0.004 times the multiplier 125 is 0.5, so the handle loses half of its 200.
  handle.SetValue(1.004f);
  EXPECT_NEAR(handle.GetObject().GetRect().Height(), 100, 0.1f);
  handle.SetValue(1);
  EXPECT_FLOAT_EQ(handle.GetObject().GetRect().Height(), 200);
}

// A row that a player with a premium name has left goes back to its own look first.
TEST_F(WidgetsTest, AShineThatEndsLeavesATextItsOwnLook) {
  Assets.Write("templates/Name.json", R"({"components": [{"type": "Label", "fields": {"material": "white-yellow"}}],
    "children": [{"components": [{"type": "UIImageShineScroller"}]}]})");
  Object& name = Make("Name");
  // Gives the shine time to take hold of its parent's label before the look changes.
  World->Step(0.1f);
  name.Get<Engine::Label>()->material = nullptr;
  // Ending the shine must not bring back the material it found at the start, because the label has
  // been given another since.
  name.Child(0).SetActive(false);
  EXPECT_EQ(name.Get<Engine::Label>()->material, nullptr);
}

TEST_F(WidgetsTest, AColumnGrowsWithItsChildren) {
  Assets.Write("templates/Column.json", R"({"rect": {"size": [300, 10]}, "components": [
    {"type": "BasicVerticalLayoutAndSizeFitter", "fields": {"spacing": 10}}],
    "children": [{"rect": {"size": [300, 40]}}, {"rect": {"size": [300, 60]}}, {"rect": {"size": [300, 30]}}]})");
  Object& column = Make("Column");
  // A hidden child takes neither height nor spacing: 40 + 10 + 30 = 80, where all three would need
  // 150.
  column.Child(1).SetActive(false);
  column.Get<BasicVerticalLayoutAndSizeFitter>()->Rebuild();
  EXPECT_EQ(column.GetRect().Height(), 80);
  // Counted from the middle of the column: the third child's middle is 65 below the top, and 40 -
  // 65 = -25.
  EXPECT_EQ(column.Child(2).GetTransform().LocalPosition().y, -25);
}

}  // namespace
