#pragma once
#include <memory>
#include <vector>

#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Stack.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"
#include "ui/widgets/scroll/OptimizedScrollViewItem.h"

// A recycling list: it creates only as many rows as fit into its view. One row may be pinned, so that it stops at the
// edge of the view instead of scrolling out.
class OptimizedScrollRect : public Engine::ScrollView {
 public:
  using Items = std::vector<std::shared_ptr<OptimizedScrollViewItemData>>;

  Ref<Object> itemTemplate;  // below the content or a template of its own
  float spacing = 0;
  Engine::Padding margins;              // around all rows
  Engine::Padding constantItemMargins;  // between the pinned row and the edges of the view

  // A reversed list shows its first item last. constantItemIndex is the pinned row, or -1.
  void UpdateData(Items items, bool isReversed = false, int constantItemIndex = -1);
  template <class T>
  void UpdateData(const std::vector<std::shared_ptr<T>>& items, bool isReversed = false, int constantItemIndex = -1) {
    UpdateData(Items(items.begin(), items.end()), isReversed, constantItemIndex);
  }
  // Creates rows ahead, one in each frame, for a list whose first items come in a busy frame.
  void PrepareRows(int count);

  // Scrolls at once, or with a tween that replaces a running one.
  void SetItemPositionToCenterFromItemIndex(int index, float duration = 0, Engine::Ease ease = {});
  float GetContentPositionYFromItemIndex(int index);  // the content's y that centres this row, or -1

  void UpdateScrollHeight(float height);
  void StopScroll();
  bool ContainsFirstHalfItem(int dataIndex) const;

  const Items& Data() const { return _items; }
  const std::vector<Ref<OptimizedScrollViewItem>>& Rows() const { return _rows; }

  void OnCreated() override;
  void OnLate() override;
  void OnBeginDrag(Engine::PointerEvent& event) override;
  void OnWheel(Engine::PointerEvent& event, Vec2 notches) override;

 private:
  float Along(Vec2 size) const { return isVertical ? size.y : size.x; }
  float Step() const { return _itemSize + spacing; }
  float StartMargin() const { return isVertical ? margins.top : margins.left; }
  float ViewLength() const { return Along(ViewportSize()); }
  float ContentLength() const;
  float Offset() const;  // how far the content has gone past the start of the view
  float OffsetAtCenter(int index) const;
  void ScrollTo(float offset);
  int SlotOf(int index) const { return _isReversed ? Count() - 1 - index : index; }
  int Count() const { return static_cast<int>(_items.size()); }

  OptimizedScrollViewItem& NewRow();
  bool MakeRows();  // true when there are more than before
  void Redraw();
  void Bind(OptimizedScrollViewItem& row, int index, bool force);
  void Place(OptimizedScrollViewItem& row, float offset);
  void ShowRows(bool force);

  Items _items;
  std::vector<Ref<OptimizedScrollViewItem>> _rows;
  Ref<OptimizedScrollViewItem> _constantRow;
  float _itemSize = 0;
  int _constantIndex = -1;
  bool _isReversed = false;
  Engine::Tween _tween;
  BOOST_DESCRIBE_CLASS(OptimizedScrollRect, (Engine::ScrollView), (itemTemplate, spacing, margins, constantItemMargins),
                       (), ())
};
