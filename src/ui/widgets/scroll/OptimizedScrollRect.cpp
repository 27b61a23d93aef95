/*
 * Shows a long list with a small set of row objects that are bound to other items as the content
 * moves. UpdateData() takes the items; Redraw() then sizes the content for the whole list, makes
 * enough rows to fill the view and binds them. From then on OnLate() compares the offset with the
 * rows each time and rebinds those that came into view, so dragging, tweens and direct moves need
 * no binding of their own. A constant item gets a separate row that is held inside the view.
 */
#include "ui/widgets/scroll/OptimizedScrollRect.h"

#include <algorithm>

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(OptimizedScrollRect);

void OptimizedScrollRect::OnCreated() {
  if (!itemTemplate) return Log::Error("{} has no row to copy", GetObject().Path());
  // Read once from the template; the placing of rows relies on each being this long.
  _itemSize = Along(itemTemplate->GetRect().Size());
  // A template inside the list would otherwise show up as a stray row.
  if (itemTemplate->IsBelow(GetObject())) itemTemplate->SetActive(false);
}

OptimizedScrollViewItem& OptimizedScrollRect::NewRow() {
  Object& made = itemTemplate->Copy(content.Get());
  auto* row = made.Get<OptimizedScrollViewItem>();
  if (!row) throw std::logic_error("The row of a list needs an OptimizedScrollViewItem: " + made.Path());
  row->Initialize();
  return *row;
}

// One row more than fits, because the first and the last may both be partly visible.
bool OptimizedScrollRect::MakeRows() {
  // A view of 500 and a step of 120 need ceil(4.17) + 1 = 6 rows. The lower limit of 1 avoids a
  // division by a step of zero.
  const int needed = std::min(Count(), static_cast<int>(std::ceil(ViewLength() / std::max(Step(), 1.0f))) + 1);
  if (static_cast<int>(_rows.size()) >= needed) return false;
  while (static_cast<int>(_rows.size()) < needed) _rows.emplace_back(NewRow());
  if (_constantRow) _constantRow->GetObject().SetLastSibling();
  return true;
}

void OptimizedScrollRect::PrepareRows(int count) {
  // Copies one row a frame to spread the cost. The list may be gone after a wait, so the reference
  // is tested each time, and the task ends once items arrive because Redraw() makes the rows still
  // needed.
  Engine::RunTask([list = Ref<OptimizedScrollRect>(this), count]() -> Engine::Task<> {
    while (true) {
      co_await Engine::NextFrame();
      if (!list || !list->_items.empty() || static_cast<int>(list->_rows.size()) >= count) co_return;
      OptimizedScrollViewItem& row = list->NewRow();
      row.GetObject().SetActive(false);
      list->_rows.emplace_back(row);
    }
  });
}

void OptimizedScrollRect::UpdateData(Items items, bool isReversed, int constantItemIndex) {
  if (!itemTemplate) return;
  _items = std::move(items);
  _isReversed = isReversed;
  // An index outside the list means that there is no constant item; a row made for an earlier one
  // is then hidden by ShowRows().
  _constantIndex = constantItemIndex >= 0 && constantItemIndex < Count() ? constantItemIndex : -1;
  if (_constantIndex >= 0 && !_constantRow) {
    _constantRow = NewRow();
    _constantRow->_isConstantItem = true;
  }
  Redraw();
}

float OptimizedScrollRect::ContentLength() const {
  if (_items.empty()) return 0;
  const float around = isVertical ? margins.top + margins.bottom : margins.left + margins.right;
  // The last item has no spacing after it: 10 items with a step of 110, spacing of 10 and margins
  // of 20 in total take 20 + 1100 - 10 = 1110.
  return around + static_cast<float>(Count()) * Step() - spacing;
}

void OptimizedScrollRect::Redraw() {
  // Read before the resize, which can shift the content's end. The offset is then restored within
  // the new length, except during a drag.
  const float scrolled = Offset();
  isVertical ? Content().SetHeight(ContentLength()) : Content().SetWidth(ContentLength());
  if (!IsDragging()) ScrollTo(scrolled);
  MakeRows();
  ShowRows(true);
}

// Rows are placed from the upper or left end of the content, whatever its pivot is.
float OptimizedScrollRect::Offset() const {
  const Engine::RectTransform &inner = Content(), &view = Viewport();
  const Engine::Rect in = inner.LocalRect(), seen = view.LocalRect();
  const Vec2 end(in.x, in.Max().y);
  const Vec2 start = view.FromOther(inner, end);
  // Grows as the content's end leaves the view, upwards in a vertical list and to the left in a
  // horizontal one.
  return isVertical ? start.y - seen.Max().y : seen.x - start.x;
}

void OptimizedScrollRect::ScrollTo(float offset) {
  const float most = std::max(ContentLength() - ViewLength(), 0.0f);
  // Moving by the difference from the present offset makes the result independent of the content's
  // anchors and pivot.
  const float way = std::clamp(offset, 0.0f, most) - Offset();
  const Vec2 place = Content().AnchoredPosition();
  Content().SetAnchoredPosition(isVertical ? Vec2(place.x, place.y + way) : Vec2(place.x - way, place.y));
}

void OptimizedScrollRect::ShowRows(bool force) {
  const int count = Count(), rows = static_cast<int>(_rows.size());
  const float scrolled = Offset();
  // With a step of 110, an offset of 350 past the margin starts at slot 3. The clamp holds the
  // range inside the list when the content is pulled beyond either end.
  const int first = std::clamp(static_cast<int>(std::floor((scrolled - StartMargin()) / std::max(Step(), 1.0f))), 0,
                               std::max(count - rows, 0));
  // A slot always belongs to the same row, so that scrolling binds only those that come into view.
  for (int slot = first; slot < first + rows; ++slot) {
    // With 6 rows, slots 3 to 8 use rows 3, 4, 5, 0, 1, 2. One step further only row 3 changes,
    // from slot 3 to slot 9.
    OptimizedScrollViewItem& row = *_rows[static_cast<std::size_t>(slot % rows)];
    const int index = slot < count ? SlotOf(slot) : -1;
    // The constant item is shown by its own row, so its ordinary row is hidden.
    Bind(row, index == _constantIndex ? -1 : index, force);
    if (row._itemIndex >= 0) Place(row, StartMargin() + static_cast<float>(slot) * Step());
  }
  if (!_constantRow) return;
  Bind(*_constantRow, _constantIndex, force);
  if (_constantIndex < 0) return;
  const float low = scrolled + (isVertical ? constantItemMargins.top : constantItemMargins.left);
  const float high =
      scrolled + ViewLength() - _itemSize - (isVertical ? constantItemMargins.bottom : constantItemMargins.right);
  // The constant row keeps its natural place while that is in view and otherwise sticks to the
  // nearer edge. The inner maximum keeps the bounds in order when the view is shorter than the
  // row.
  Place(*_constantRow,
        std::clamp(StartMargin() + static_cast<float>(SlotOf(_constantIndex)) * Step(), low, std::max(low, high)));
}

void OptimizedScrollRect::Bind(OptimizedScrollViewItem& row, int index, bool force) {
  // Force is for new data, where the same index may stand for another item.
  if (row._itemIndex == index && !force) return;
  row._itemIndex = index;
  row.GetObject().SetActive(index >= 0);
  if (index < 0) return;
  if (const auto& data = _items[static_cast<std::size_t>(index)]) Engine::Guarded([&] { row.OnItemChanged(*data); });
}

void OptimizedScrollRect::Place(OptimizedScrollViewItem& row, float offset) {
  Engine::RectTransform& rect = row.GetRect();
  const Engine::Rect inner = Content().LocalRect();
  Vec3 place = rect.LocalPosition();
  // A local position refers to the pivot: with a size of 100 and a pivot of 0.5, offset 0 lies 50
  // below the top.
  if (isVertical)
    place.y = inner.Max().y - offset - _itemSize * (1 - rect.Pivot().y);
  else
    place.x = inner.x + offset + _itemSize * rect.Pivot().x;
  rect.SetLocalPosition(place);
}

void OptimizedScrollRect::OnLate() {
  ScrollView::OnLate();
  // Added rows change which row a slot maps to, so the result of MakeRows() forces a full
  // rebinding.
  if (!_items.empty()) ShowRows(MakeRows());  // the view grows with the window
}

void OptimizedScrollRect::OnBeginDrag(Engine::PointerEvent& event) {
  // The user takes over from a centring tween, which would otherwise go on moving the content.
  _tween.Kill();
  ScrollView::OnBeginDrag(event);
}

void OptimizedScrollRect::OnWheel(Engine::PointerEvent& event, Vec2 notches) {
  _tween.Kill();
  ScrollView::OnWheel(event, notches);
}

float OptimizedScrollRect::OffsetAtCenter(int index) const {
  // Slot 5 with a step of 110, a size of 100 and no margin has its middle at 600; a view of 500
  // centres it at offset 350. Items near the ends stay off centre because of the clamp.
  const float middle = StartMargin() + static_cast<float>(SlotOf(index)) * Step() + _itemSize / 2;
  return std::clamp(middle - ViewLength() / 2, 0.0f, std::max(ContentLength() - ViewLength(), 0.0f));
}

float OptimizedScrollRect::GetContentPositionYFromItemIndex(int index) {
  if (index < 0 || index >= Count()) {
    Log::Error("Invalid item index!");
    return -1;
  }
  // The position that the content would have with the item centred, found without moving it.
  return Content().AnchoredY() + OffsetAtCenter(index) - Offset();
}

void OptimizedScrollRect::SetItemPositionToCenterFromItemIndex(int index, float duration, Engine::Ease ease) {
  if (index < 0 || index >= Count()) return Log::Error("Invalid item index!");
  _tween.Kill();
  Stop();
  const float target = OffsetAtCenter(index);
  if (duration <= 0) {
    ScrollTo(target);
    // Binds the rows at once instead of waiting for OnLate(), which does it during a tween.
    return ShowRows(false);
  }
  _tween = Engine::Tweens::To(
               this, [this] { return Offset(); }, [this](float offset) { ScrollTo(offset); }, target, duration)
               .SetEase(ease);
}

void OptimizedScrollRect::UpdateScrollHeight(float height) {
  if (!isVertical) return Log::Error("Scroll rect type is not vertical!");
  GetObject().GetRect().SetHeight(height);
  if (!_items.empty()) Redraw();
}

void OptimizedScrollRect::StopScroll() {
  _tween.Kill();
  Stop();
  // Scrolling to the present offset brings content that was pulled past an end back inside its
  // limits.
  ScrollTo(Offset());
}

bool OptimizedScrollRect::ContainsFirstHalfItem(int dataIndex) const {
  int first = Count();
  for (const Ref<OptimizedScrollViewItem>& row : _rows)
    if (row->_itemIndex >= 0) first = std::min(first, row->_itemIndex);
  // With 6 rows and 10 as the lowest bound index, indices below 13 count as the first half; a
  // reversed list turns the answer round.
  return (dataIndex < first + static_cast<int>(_rows.size()) / 2) != _isReversed;
}
