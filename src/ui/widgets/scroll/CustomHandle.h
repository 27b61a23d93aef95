#pragma once
#include "engine/base/Describe.h"
#include "engine/canvas/Pointer.h"
#include "engine/canvas/RectTransform.h"
#include "foundation/Names.h"

// The draggable handle of a scroll bar. Its value runs from 0 at the bottom to 1 at the top of a range in world space;
// outside that range it shrinks.
class CustomHandle : public Component, public Engine::PressHandler, public Engine::DragHandler {
 public:
  Ref<Object> visualRect;

  Event<float> OnValueChanged;  // raised only for drags
  Event<> OnPointerDownAction, OnPointerUpAction, OnValueSet;

  void SetMinMaxY(float minY, float maxY);
  void SetValue(float val);  // ignored during a drag
  void SetSize(float size);
  void SetShrinkMultiplier(float shrinkMultiplier) { _shrinkMultiplier = shrinkMultiplier; }

  void OnCreated() override { _originalRectHeight = visualRect->GetRect().Height(); }
  void OnFrame() override;
  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPointerUp(Engine::PointerEvent& event) override;
  void OnDrag(Engine::PointerEvent& event) override { _pointerY = WorldY(event); }
  void OnEndDrag(Engine::PointerEvent& event) override { OnPointerUp(event); }

 private:
  static float WorldY(const Engine::PointerEvent& event);
  void MoveTo(float worldY);

  float _originalRectHeight = 0, _shrinkMultiplier = 200;
  float _minY = 0, _maxY = 0, _touchOffset = 0, _pointerY = 0;
  bool _isOriginalRectHeightSet = true, _isDragging = false;
  BOOST_DESCRIBE_CLASS(CustomHandle, (Component), (visualRect), (), ())
};
