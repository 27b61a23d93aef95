#pragma once
#include <cstdint>
#include <memory>

#include "engine/base/Math.h"

namespace Engine {

class Object;
class RectTransform;

// The position, rotation and scale of an object, relative to its parent and in the world.
class Transform {
 public:
  explicit Transform(Object& object) : _object(&object) {}
  virtual ~Transform() = default;
  Transform(const Transform&) = delete;
  Transform& operator=(const Transform&) = delete;

  Object& GetObject() const { return *_object; }
  Transform* Parent() const;
  virtual RectTransform* AsRect() { return nullptr; }

  Vec3 LocalPosition() const;
  Quaternion LocalRotation() const { return _rotation; }
  Vec3 LocalEuler() const { return _rotation.ToEuler(); }
  Vec3 LocalScale() const { return _scale; }
  void SetLocalPosition(Vec3 position);
  void SetLocalRotation(Quaternion rotation);
  void SetLocalEuler(Vec3 degrees) { SetLocalRotation(Quaternion::Euler(degrees)); }
  void SetLocalAngle(float degrees) { SetLocalRotation(Quaternion::AroundZ(degrees)); }
  void SetLocalScale(Vec3 scale);
  void SetLocalScale(float scale) { SetLocalScale({scale, scale, scale}); }

  Vec3 Position() const { return ToWorld().Origin; }
  Quaternion Rotation() const;
  Vec3 Euler() const { return Rotation().ToEuler(); }
  float Angle() const { return Euler().z; }
  Vec3 WorldScale() const;  // lengths of the world axes, so never negative
  void SetPosition(Vec3 position);
  void SetRotation(Quaternion rotation);
  void SetEuler(Vec3 degrees) { SetRotation(Quaternion::Euler(degrees)); }
  void SetAngle(float degrees) { SetRotation(Quaternion::AroundZ(degrees)); }

  Vec3 Right() const { return Rotation() * Vec3(1, 0, 0); }
  Vec3 Up() const { return Rotation() * Vec3(0, 1, 0); }

  const Matrix& ToWorld() const;
  Vec3 PointToWorld(Vec3 local) const { return ToWorld().Point(local); }
  Vec3 PointToLocal(Vec3 world) const { return ToWorld().Inverse().Point(world); }

  // A counter that changes whenever the world transform may have changed. Others compare it to skip needless layout.
  std::uint32_t Changes() const { return _changes; }
  void MarkMoved();

 protected:
  friend class Object;
  // RectTransform overrides these to update its anchored values after the position is written, and to recompute the
  // position before it is read.
  virtual void PositionWritten() {}
  virtual void UpdateIfStale() const {}
  // Gives the copy of this object a transform of the same type with the same values.
  virtual void CopyTo(Object& copy) const;
  // Creates the transform for a new child object.
  virtual std::unique_ptr<Transform> NewForChild(Object& child) const;
  virtual void ParentChanged() {}
  virtual void ChildrenChanged() {}  // a child was added, removed, reordered, activated or deactivated

  mutable Vec3 _position;
  Quaternion _rotation;
  Vec3 _scale{1, 1, 1};

 private:
  Object* _object;
  mutable Matrix _world;
  mutable bool _moved = true;
  std::uint32_t _changes = 1;
};

}  // namespace Engine
