#pragma once
#include "engine/base/Describe.h"
#include "engine/canvas/RectTransform.h"
#include "foundation/Names.h"

// Base of the data of one row.
class OptimizedScrollViewItemData {
 public:
  virtual ~OptimizedScrollViewItemData() = default;
};

// Base of the rows of a recycling list. One row shows many records in turn:
//
//   void OnItemChanged(OptimizedScrollViewItemData& data) override { Show(static_cast<TeamRow&>(data)); }
class OptimizedScrollViewItem : public Component {
 public:
  int ItemIndex() const { return _itemIndex; }             // -1 while it shows nothing
  bool IsConstantItem() const { return _isConstantItem; }  // the row that never leaves the view
  Engine::RectTransform& GetRect() const { return GetObject().GetRect(); }

  virtual void Initialize() { GetObject().SetActive(false); }  // called once, after the list has created the row
  virtual void OnItemChanged(OptimizedScrollViewItemData& data) = 0;

 private:
  friend class OptimizedScrollRect;
  int _itemIndex = -1;
  bool _isConstantItem = false;
  BOOST_DESCRIBE_CLASS(OptimizedScrollViewItem, (Component), (), (), ())
};
