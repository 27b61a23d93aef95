#pragma once
#include "engine/base/Describe.h"
#include "engine/canvas/Pointer.h"
#include "engine/canvas/RectTransform.h"
#include "foundation/Names.h"

// The part of a scroll bar that is dragged. It knows how far it may travel, in the world, and a value from 0 at the bottom
// to 1 at the top; beyond them it shrinks.
class CustomHandle : public Component, public Engine::PressHandler, public Engine::DragHandler {
 public:
  Ref<Object> visualRect;

  Event<float> OnValueChanged;  // by a finger
  Event<> OnPointerDownAction, OnPointerUpAction, OnValueSet;

  void SetMinMaxY(float minY, float maxY);
  void SetValue(float val);  // without effect while a finger holds it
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
