#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/objects/Component.h"
#include "engine/objects/Transform.h"

namespace Engine {

class RectTransform;

// Maps an object or component to its copy while a tree is being copied. Anything outside the tree maps to itself.
class CopyMap {
 public:
  Object* Of(Object* source) const;
  Component* Of(Component* source) const;
};

// A node of the scene tree, with a name, a transform, components and children. Its parent owns it.
class Object : public Tracked {
 public:
  // Without a parent, the object is added to the loaded scene.
  static Object& New(std::string name, Object* parent = nullptr);
  // A prototype is a tree outside every scene whose hooks never run. Templates are instantiated by copying one.
  static std::unique_ptr<Object> NewPrototype(std::string name);
  static Object& NewInPrototype(std::string name, Object& parent);
  std::unique_ptr<Object> CopyAsPrototype() const;
  ~Object() override;

  // Copies a prototype or a live object with all descendants. References within the tree are remapped to the copy.
  Object& Copy(Object* parent = nullptr) const;
  // Like Copy, but lets the caller change the copy before any hook runs.
  template <class F>
  Object& CopyWith(Object* parent, F prepare) const {
    Object& copy = CopyWithoutHooks(parent);
    prepare(copy);
    if (copy._parent->_isCreated) copy.RunCreationHooks();
    return copy;
  }

  int Id() const { return _id; }
  int TemplateId() const { return _templateId; }  // id of the template it was copied from, or 0
  const std::string& Name() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  const std::string& Tag() const { return _tag; }
  void SetTag(std::string tag) { _tag = std::move(tag); }
  int Layer() const { return _layer; }
  void SetLayer(int layer, bool withChildren = false);

  bool IsSetActive() const { return _active; }
  bool IsActive() const { return _activeInHierarchy; }
  void SetActive(bool active);

  Object* Parent() const { return _parent; }
  void SetParent(Object* parent, bool keepWorldPlace = true);
  int ChildCount() const { return static_cast<int>(_children.size()); }
  Object& Child(int index) const { return *_children.at(index); }
  Object* Find(std::string_view path) const;  // "header/title"; "." is the object itself
  std::string Path() const;
  bool IsBelow(const Object& other) const;
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  void SetFirstSibling() { SetSiblingIndex(0); }
  void SetLastSibling() { SetSiblingIndex(1 << 30); }

  Transform& GetTransform() const { return *_transform; }
  // Returns the RectTransform. Throws if the object has none.
  RectTransform& GetRect() const;
  // Replaces the transform with one of another type, keeping local position, rotation and scale.
  void ReplaceTransform(std::unique_ptr<Transform> transform);

  template <class T>
  T& Add() {
    return static_cast<T&>(Add(TypeOf<T>()));
  }
  Component& Add(const ComponentType& type);
  const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }

  template <class T>
  T* Get() const {
    const ComponentType* exact = ExactType<T>();
    for (const auto& component : _components) {
      if (component->_type == exact) return AsExact<T>(component.get());
      if (T* found = dynamic_cast<T*>(component.get())) return found;
    }
    return nullptr;
  }
  template <class T>
  T* GetInChildren(bool withInactive = false) const {
    if (!withInactive && !_activeInHierarchy) return nullptr;
    if (T* found = Get<T>()) return found;
    for (const auto& child : _children)
      if (T* found = child->GetInChildren<T>(withInactive)) return found;
    return nullptr;
  }
  template <class T>
  T* GetInParents() const {
    for (const Object* at = this; at; at = at->_parent)
      if (T* found = at->Get<T>()) return found;
    return nullptr;
  }
  // Returns the components in hierarchy order.
  template <class T>
  std::vector<T*> GetAllInChildren(bool withInactive = false) const {
    std::vector<T*> found;
    Collect(found, withInactive);
    return found;
  }
  template <class T>
  void Collect(std::vector<T*>& found, bool withInactive = false) const {
    if (!withInactive && !_activeInHierarchy) return;
    for (const auto& component : _components)
      if (T* match = dynamic_cast<T*>(component.get())) found.push_back(match);
    for (const auto& child : _children) child->Collect(found, withInactive);
  }

  void Destroy();     // deferred to the end of the frame
  void DestroyNow();  // every Ref to the object is null when this returns

 private:
  friend class Component;
  friend class CopyMap;
  friend class Objects;

  Object(std::string name, Object* parent);

  template <class T>
  static const ComponentType* ExactType() {
    if constexpr (std::is_base_of_v<Component, T>)
      return &TypeOf<T>();
    else
      return nullptr;
  }
  template <class T>
  static T* AsExact(Component* component) {
    if constexpr (std::is_base_of_v<Component, T>)
      return static_cast<T*>(component);
    else
      return nullptr;
  }

  Object& CopyWithoutHooks(Object* parent) const;
  std::unique_ptr<Object> CopyNode(Object* parent) const;
  void CopyFields() const;
  void ClearCopyLinks() const;
  void RunCreationHooks();
  void CollectUncreated(std::vector<Component*>& found);
  void RefreshActive();
  void EndTree();
  std::unique_ptr<Object> Release();

  int _id;
  int _templateId = 0;
  int _layer = 0;
  mutable int _siblingIndex = 0;  // cached; verified before use
  std::string _name, _tag;
  Object* _parent;
  std::vector<std::unique_ptr<Object>> _children;
  std::vector<std::unique_ptr<Component>> _components;
  std::unique_ptr<Transform> _transform;
  bool _active = true, _activeInHierarchy = false, _isCreated = false, _isDestroyPending = false, _isPrototype = false;
  mutable Object* _copy = nullptr;
};

}  // namespace Engine
