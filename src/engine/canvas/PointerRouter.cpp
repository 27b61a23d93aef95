/*
 * Follows one finger at a time and turns its touch into press, click and drag calls on UI objects.
 * Step runs in the Interface phase: Press looks up the handler objects, Move reports movement and
 * may start a drag, and Release or Cancel ends everything. _event and the three object references
 * hold the state of the current press. Wheel turns are handled apart from that, with an event of
 * their own.
 */
#include "engine/canvas/PointerRouter.h"

#include "engine/canvas/Canvases.h"
#include "engine/canvas/Graphic.h"
#include "engine/input/Touches.h"

namespace Engine {

namespace {

// Returns the nearest object, starting at `from` and going up, that has an enabled handler of this type.
template <class Handler>
Object* FindHandlerObject(Object* from) {
  for (Object* at = from; at; at = at->Parent())
    for (const auto& component : at->Components())
      if (component->IsEnabled() && dynamic_cast<Handler*>(component.get())) return at;
  return nullptr;
}

template <class Handler, class F>
void CallHandlers(const Ref<Object>& object, F call) {
  if (!object) return;
  // The list is copied because a handler may add or remove components, or destroy the object.
  std::vector<Ref<Component>> handlers;
  for (const auto& component : object->Components())
    if (component->IsEnabled() && dynamic_cast<Handler*>(component.get())) handlers.emplace_back(component.get());
  // Checked again before every call, because an earlier handler may have disabled or destroyed
  // this component.
  for (const Ref<Component>& component : handlers)
    if (component && component->IsEnabled()) Guarded([&] { call(*dynamic_cast<Handler*>(component.Get())); });
}

}  // namespace

PointerRouter::PointerRouter(Loop& loop) : Service(loop) {
  loop.Get<Touches>();
  loop.In(Phase::Interface).Add(this, &PointerRouter::Step);
}

void PointerRouter::Step() {
  Touches& touches = Touches::Current();
  for (const Touch& touch : touches.All())
    if (touch.IsHeld())
      touches.Find(touch.Finger)->IsOverInterface = Canvases::Current().Hit(touch.Position) != nullptr;
  for (const WheelTurn& turn : touches.Turns()) Turn(turn);

  if (!_isDown)
    for (const Touch& touch : touches.All())
      if (touch.Phase == TouchPhase::Began) return Press(touch);
  if (!_isDown) return;
  const Touch* touch = touches.Find(_event.finger);
  if (!touch || touch->Phase == TouchPhase::Canceled) return Cancel();
  // Moves first, so that drag handlers get the final position before the drag ends.
  Move(*touch);
  if (touch->Phase == TouchPhase::Ended) Release(*touch);
}

void PointerRouter::Turn(const WheelTurn& turn) {
  const Graphic* hit = Canvases::Current().Hit(turn.Position);
  PointerEvent event{0, turn.Position, turn.Position, {}, hit ? &hit->GetObject() : nullptr};
  CallHandlers<WheelHandler>(FindHandlerObject<WheelHandler>(event.target.Get()),
                             [&](WheelHandler& handler) { handler.OnWheel(event, turn.Notches); });
}

void PointerRouter::Press(const Touch& touch) {
  // Also set when nothing was hit: the finger is then followed without any handlers.
  _isDown = true;
  const Graphic* hit = Canvases::Current().Hit(touch.Position);
  _event = {touch.Finger, touch.Position, touch.Position, {}, hit ? &hit->GetObject() : nullptr};
  // Searched separately, so a child can take the click while an ancestor takes the drag.
  _pressed = FindHandlerObject<PressHandler>(_event.target.Get());
  _clicked = FindHandlerObject<ClickHandler>(_event.target.Get());
  _dragged = FindHandlerObject<DragHandler>(_event.target.Get());
  CallHandlers<DragHandler>(_dragged, [this](DragHandler& handler) { handler.OnBeforeDrag(_event); });
  CallHandlers<PressHandler>(_pressed, [this](PressHandler& handler) { handler.OnPointerDown(_event); });
}

// Looks up the handlers again at the finger's current position, which also restarts the drag
// threshold from there.
void PointerRouter::PressAgain() {
  if (const Touch* touch = Touches::Current().Find(_event.finger)) Press(*touch);
}

void PointerRouter::Move(const Touch& touch) {
  _event.delta = touch.Position - _event.position;
  _event.position = touch.Position;
  // Measured from the press point, so that slow movement adds up over several frames.
  const bool isPastThreshold = Distance(_event.position, _event.pressPosition) > DragThreshold;
  // A drag begins even without a drag handler if there is something to click, because BeginDrag
  // also drops the click.
  if (isPastThreshold && !_event.isDragging && (_dragged || _clicked)) BeginDrag();
  if (_event.isDragging && _event.delta != Vec2())
    CallHandlers<DragHandler>(_dragged, [this](DragHandler& handler) { handler.OnDrag(_event); });
}

void PointerRouter::BeginDrag() {
  _event.isDragging = true;
  while (true) {
    // Found before the call, as the handler may destroy or move the dragged object. At the last
    // drag handler `further` is null, so PassOn fails and the loop ends.
    const Ref<Object> further = _dragged ? FindHandlerObject<DragHandler>(_dragged->Parent()) : nullptr;
    _event.canPassOn = static_cast<bool>(further);
    _event.isPassedOn = false;
    CallHandlers<DragHandler>(_dragged, [this](DragHandler& handler) { handler.OnBeginDrag(_event); });
    if (!_event.isPassedOn) break;
    _dragged = further;
  }
  // The press continues only if the pressed object is the one being dragged.
  if (_pressed != _dragged) EndPress();
  _clicked = nullptr;
}

void PointerRouter::EndPress() {
  CallHandlers<PressHandler>(_pressed, [this](PressHandler& handler) { handler.OnPointerUp(_event); });
  // Cancel calls this again after Release; with the reference cleared, the second call does
  // nothing.
  _pressed = nullptr;
}

void PointerRouter::Release(const Touch& touch) {
  EndPress();
  const Graphic* hit = _clicked ? Canvases::Current().Hit(touch.Position) : nullptr;
  // The release may hit another child of the clicked object, as long as the search leads to the
  // same handler object.
  if (hit && _clicked == FindHandlerObject<ClickHandler>(&hit->GetObject()))
    CallHandlers<ClickHandler>(_clicked, [this](ClickHandler& handler) { handler.OnPointerClick(_event); });
  Cancel();
}

void PointerRouter::Cancel() {
  if (!_isDown) return;
  EndPress();
  if (_event.isDragging)
    CallHandlers<DragHandler>(_dragged, [this](DragHandler& handler) { handler.OnEndDrag(_event); });
  // The state is reset last, so OnEndDrag still sees the event.
  _isDown = false;
  _event = {};
  _clicked = _dragged = nullptr;
}

}  // namespace Engine
