/*
 * Builds, copies, moves and ends the nodes of the scene tree. New and Copy attach a node and,
 * below a created parent, call RunCreationHooks, which runs OnCreated through the new tree and
 * then enables it with RefreshActive. Below an uncreated parent, as in a prototype, the hooks
 * wait. A copy takes three walks over the source, CopyNode, CopyFields and ClearCopyLinks, which
 * share the _copy links. Destroy queues a node, while DestroyNow disables its tree, ends it and
 * hands the memory to Objects.
 */
#include "engine/objects/Object.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/frame/FrameMeter.h"
#include "engine/objects/Objects.h"

namespace Engine {

namespace {
int NextId() {
  static int next = 1'000'000;
  return next++;
}

// A hook may change the list during the loop. The loop then restarts, so visiting an element twice must be harmless.
template <class T, class F>
void VisitAll(const std::vector<std::unique_ptr<T>>& list, F visit) {
  for (std::size_t i = 0; i < list.size();) {
    T* visited = list[i].get();
    visit(*visited);
    // With A, B, C, if visiting B removes A, slot 1 now holds C. The loop goes back to 0, visits B
    // again and then C.
    i = i < list.size() && list[i].get() == visited ? i + 1 : 0;
  }
}
}  // namespace

Object* CopyMap::Of(Object* source) const { return source && source->_copy ? source->_copy : source; }
Component* CopyMap::Of(Component* source) const { return source && source->_copy ? source->_copy : source; }

Object::Object(std::string name, Object* parent)
    : _id(NextId()),
      _name(std::move(name)),
      _parent(parent),
      _transform(parent ? parent->_transform->NewForChild(*this) : std::make_unique<Transform>(*this)) {}

Object::~Object() { EndLife(); }

Object& Object::New(std::string name, Object* parent) {
  if (!parent) parent = &Objects::Current().Home();
  Object& object = NewInPrototype(std::move(name), *parent);
  if (parent->_isCreated) object.RunCreationHooks();
  return object;
}

std::unique_ptr<Object> Object::NewPrototype(std::string name) {
  auto object = std::unique_ptr<Object>(new Object(std::move(name), nullptr));
  object->_isPrototype = true;
  return object;
}

Object& Object::NewInPrototype(std::string name, Object& parent) {
  Object& object = *parent._children.emplace_back(new Object(std::move(name), &parent));
  parent._transform->ChildrenChanged();
  return object;
}

// Builds the nodes and components without their described fields and leaves a _copy link on each
// source. The links must stay until CopyFields has used them.
std::unique_ptr<Object> Object::CopyNode(Object* parent) const {
  auto copy = std::unique_ptr<Object>(new Object(_name, parent));
  copy->_templateId = _templateId;
  copy->_tag = _tag;
  copy->_layer = _layer;
  copy->_active = _active;
  _transform->CopyTo(*copy);
  copy->_components.reserve(_components.size());
  for (const auto& component : _components) {
    auto& made = *copy->_components.emplace_back(component->_type->Make());
    made._type = component->_type;
    made._object = copy.get();
    made._on = component->_on;
    component->_copy = &made;
  }
  copy->_children.reserve(_children.size());
  for (const auto& child : _children) copy->_children.push_back(child->CopyNode(copy.get()));
  _copy = copy.get();
  return copy;
}

// Runs after the whole tree has been built, so that a field may refer to an object or component
// that comes later in the tree.
void Object::CopyFields() const {
  for (const auto& component : _components)
    if (component->_type->CopyFields) component->_type->CopyFields(*component, *component->_copy, CopyMap());
  for (const auto& child : _children) child->CopyFields();
}

// A link left behind would make CopyMap redirect references into this copy when another tree is
// copied later.
void Object::ClearCopyLinks() const {
  _copy = nullptr;
  for (const auto& component : _components) component->_copy = nullptr;
  for (const auto& child : _children) child->ClearCopyLinks();
}

Object& Object::CopyWithoutHooks(Object* parent) const {
  const FrameMeter::Part part(FrameMeter::Work::Game, _name);
  if (!parent) parent = &Objects::Current().Home();
  std::unique_ptr<Object> made = CopyNode(parent);
  CopyFields();
  ClearCopyLinks();
  // Attached only now that the walk over the source is done, so copying an object into itself or a
  // descendant does not copy the new node again.
  Object& copy = *parent->_children.emplace_back(std::move(made));
  // The copy of a prototype takes the prototype's id, and the copy of a live object passes on the
  // id it has. If the prototype is 1000005, its copy and a copy of that copy both report 1000005.
  copy._templateId = _isPrototype ? _id : _templateId;
  parent->_transform->ChildrenChanged();
  return copy;
}

std::unique_ptr<Object> Object::CopyAsPrototype() const {
  std::unique_ptr<Object> copy = CopyNode(nullptr);
  CopyFields();
  ClearCopyLinks();
  copy->_templateId = 0;
  copy->_isPrototype = true;
  return copy;
}

Object& Object::Copy(Object* parent) const {
  Object& copy = CopyWithoutHooks(parent);
  if (copy._parent->_isCreated) copy.RunCreationHooks();
  return copy;
}

// Marks the objects as created before any hook runs, so an object or component that a hook adds to
// this tree gets its own creation hooks at once and is not collected here.
void Object::CollectUncreated(std::vector<Component*>& found) {
  _isCreated = true;
  for (const auto& component : _components)
    if (!component->_isCreated) found.push_back(component.get());
  for (const auto& child : _children) child->CollectUncreated(found);
}

void Object::RunCreationHooks() {
  std::vector<Component*> created;
  CollectUncreated(created);
  // Serials follow the hierarchy, parents before children, and the stable sort keeps that sequence
  // among equal orders. Components with orders 5, 0, 5 get serials 1, 2, 3 and are created as 2,
  // 1, 3.
  for (Component* component : created) component->_serial = ++Objects::Current()._nextSerial;
  std::stable_sort(created.begin(), created.end(),
                   [](Component* a, Component* b) { return a->_type->Order < b->_type->Order; });
  for (Component* component : created) {
    // An earlier hook may have destroyed this component. Its memory is still there, since Objects
    // holds it until FreeDestroyed.
    if (component->HasEnded()) continue;
    component->_isCreated = true;
    const FrameMeter::Part part(FrameMeter::Work::Game, component->Type().Name);
    Guarded([component] { component->OnCreated(); });
  }
  // Enabling waits until the loop is done, so OnEnabled can count on OnCreated having been called
  // throughout the tree.
  if (!HasEnded()) RefreshActive();
}

void Object::RefreshActive() {
  const bool active = _active && _isCreated && _parent && _parent->_activeInHierarchy && !HasEnded();
  const bool changed = active != _activeInHierarchy;
  _activeInHierarchy = active;
  if (changed && _parent) _parent->_transform->ChildrenChanged();
  // Visited even if nothing changed here, because components may have just been created.
  // RefreshEnabled returns early when there is nothing to do, which makes repeated visits
  // harmless.
  VisitAll(_components, [&](Component& component) {
    // Reads the member and not the local value, because a hook in this loop may have switched the
    // object again.
    if (changed && !_activeInHierarchy) component.StopRoutines();
    component.RefreshEnabled();
  });
  VisitAll(_children, [](Object& child) { child.RefreshActive(); });
}

void Object::SetActive(bool active) {
  if (_active == active) return;
  _active = active;
  // Before creation only the flag is stored; RunCreationHooks applies it later.
  if (_isCreated) RefreshActive();
}

void Object::SetLayer(int layer, bool withChildren) {
  _layer = layer;
  if (withChildren)
    for (const auto& child : _children) child->SetLayer(layer, true);
}

// Detaches the object and passes ownership to the caller. _parent still names the old parent
// afterwards.
std::unique_ptr<Object> Object::Release() {
  auto& siblings = _parent->_children;
  const auto at = std::find_if(siblings.begin(), siblings.end(), [this](const auto& o) { return o.get() == this; });
  if (at == siblings.end()) return nullptr;  // a hook already destroyed this object during its destruction
  std::unique_ptr<Object> self = std::move(*at);
  siblings.erase(at);
  _parent->_transform->ChildrenChanged();
  return self;
}

void Object::SetParent(Object* parent, bool keepWorldPlace) {
  if (!parent) parent = &Objects::Current().Home();
  if (parent == _parent) return;
  if (parent == this || parent->IsBelow(*this))
    throw std::logic_error("An object cannot be its own descendant: " + Path());
  // The world values depend on the old parent, so they are read before the object is detached.
  const Matrix world = _transform->ToWorld();
  const Quaternion rotation = _transform->Rotation();
  const Vec3 scale = _transform->WorldScale();
  std::unique_ptr<Object> self = Release();
  _parent = parent;
  parent->_children.push_back(std::move(self));
  parent->_transform->ChildrenChanged();
  _transform->ParentChanged();
  if (keepWorldPlace) {
    const Vec3 outer = parent->GetTransform().WorldScale();
    // Divides the world scale by that of the new parent and takes the sign from the former local
    // scale. World scale 6 under a parent of 3 gives 2, or -2 if the local scale was negative. A
    // parent scale of 0 gives 1 with that sign.
    const auto part = [](float inner, float outer, float was) {
      return std::copysign(outer != 0 ? inner / outer : 1, was);
    };
    const Vec3 was = _transform->LocalScale();
    _transform->SetLocalScale(
        {part(scale.x, outer.x, was.x), part(scale.y, outer.y, was.y), part(scale.z, outer.z, was.z)});
    _transform->SetRotation(rotation);
    _transform->SetPosition(world.Origin);
  }
  _transform->MarkMoved();
  // An object that leaves an uncreated tree for a created one gets its creation hooks here.
  // Otherwise only its activity can differ under the new parent.
  if (!_isCreated && parent->_isCreated)
    RunCreationHooks();
  else
    RefreshActive();
}

// Takes one name per round: "../title" steps to the parent and then to its child "title". An empty
// path gives the object itself, a missing name or a step above the top gives null, and among
// children of the same name the first wins. Inactive objects are found too.
Object* Object::Find(std::string_view path) const {
  const Object* at = this;
  while (!path.empty() && at) {
    const std::size_t slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    path = slash == std::string_view::npos ? std::string_view() : path.substr(slash + 1);
    if (name == ".") continue;
    if (name == "..") {
      at = at->_parent;
      continue;
    }
    const Object* next = nullptr;
    for (const auto& child : at->_children)
      if (child->_name == name) {
        next = child.get();
        break;
      }
    at = next;
  }
  return const_cast<Object*>(at);
}

std::string Object::Path() const { return _parent && !_parent->_name.empty() ? _parent->Path() + "/" + _name : _name; }

bool Object::IsBelow(const Object& other) const {
  for (const Object* at = _parent; at; at = at->_parent)
    if (at == &other) return true;
  return false;
}

int Object::SiblingIndex() const {
  if (!_parent) return 0;
  const auto& siblings = _parent->_children;
  const auto last = static_cast<std::size_t>(_siblingIndex);
  // Changes to the list do not update the cached index, so it counts only if its slot still holds
  // this object.
  if (last < siblings.size() && siblings[last].get() == this) return _siblingIndex;
  const auto at = std::find_if(siblings.begin(), siblings.end(), [this](const auto& o) { return o.get() == this; });
  return _siblingIndex = static_cast<int>(at - siblings.begin());
}

void Object::SetSiblingIndex(int index) {
  if (!_parent) return;
  auto& siblings = _parent->_children;
  const int from = SiblingIndex();
  // Clamping lets a huge index mean the last place. Of A, B, C, D, moving A to 2 gives B, C, A, D,
  // and moving D to 1 gives A, D, B, C. The siblings in between keep their order.
  const int to = std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
  if (from < to)
    std::rotate(siblings.begin() + from, siblings.begin() + from + 1, siblings.begin() + to + 1);
  else
    std::rotate(siblings.begin() + to, siblings.begin() + from, siblings.begin() + from + 1);
  if (from != to) _parent->_transform->ChildrenChanged();
}

void Object::ReplaceTransform(std::unique_ptr<Transform> transform) {
  transform->SetLocalPosition(_transform->LocalPosition());
  transform->_rotation = _transform->_rotation;
  transform->_scale = _transform->_scale;
  // This frees the old transform, so references to it must not be used any longer.
  _transform = std::move(transform);
  _transform->MarkMoved();
  for (const auto& child : _children) child->_transform->ParentChanged();
}

Component& Object::Add(const ComponentType& type) {
  Component& component = *_components.emplace_back(type.Make());
  component._type = &type;
  component._object = this;
  if (_isCreated) {
    component._serial = ++Objects::Current()._nextSerial;
    component._isCreated = true;
    Guarded([&] { component.OnCreated(); });
    // Does nothing if OnCreated destroyed the component.
    component.RefreshEnabled();
  }
  return component;
}

void Object::Destroy() {
  // The flag keeps an object from being queued twice.
  if (_isDestroyPending || HasEnded()) return;
  _isDestroyPending = true;
  Objects::Current()._toDestroy.emplace_back(this);
}

void Object::EndTree() {
  if (HasEnded()) return;
  VisitAll(_components, [](Component& component) {
    // VisitAll may come here twice for one component; the cleared flag limits OnDestroyed to one
    // call.
    if (std::exchange(component._isCreated, false)) Guarded([&] { component.OnDestroyed(); });
    component.StopRoutines();
    component.EndLife();
  });
  VisitAll(_children, [](Object& child) { child.EndTree(); });
  EndLife();
}

void Object::DestroyNow() {
  if (HasEnded() || !_parent) return;
  // Switching off first gives the tree its OnDisabled calls before any OnDestroyed. Such a hook
  // may itself destroy this object, hence the second check.
  SetActive(false);
  if (HasEnded()) return;
  EndTree();
  Objects::Current()._destroyed.push_back(Release());
}

}  // namespace Engine
