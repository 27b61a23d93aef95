/*
 * Keeps local values and computes the world matrix only when it is asked for. Setters call
 * MarkMoved, which flags the object and its descendants, and ToWorld rebuilds flagged matrices
 * from the parent down.
 */
#include "engine/objects/Object.h"

namespace Engine {

Transform* Transform::Parent() const {
  Object* parent = _object->Parent();
  return parent ? &parent->GetTransform() : nullptr;
}

Vec3 Transform::LocalPosition() const {
  UpdateIfStale();
  return _position;
}

void Transform::SetLocalPosition(Vec3 position) {
  // Brings the position up to date first, so that the comparison does not use a stale value.
  UpdateIfStale();
  if (position == _position) return;
  _position = position;
  PositionWritten();
  MarkMoved();
}

void Transform::SetLocalRotation(Quaternion rotation) {
  if (rotation == _rotation) return;
  _rotation = rotation;
  MarkMoved();
}

void Transform::SetLocalScale(Vec3 scale) {
  if (scale == _scale) return;
  _scale = scale;
  MarkMoved();
}

void Transform::MarkMoved() {
  ++_changes;
  // The descendants of a flagged transform are flagged too, because ToWorld clears a parent before
  // its child. The walk can therefore end here.
  if (_moved) return;
  _moved = true;
  for (int i = 0; i < _object->ChildCount(); ++i) _object->Child(i).GetTransform().MarkMoved();
}

const Matrix& Transform::ToWorld() const {
  UpdateIfStale();
  if (!_moved) return _world;
  const Matrix local = Matrix::From(_position, _rotation, _scale);
  const Transform* parent = Parent();
  _world = parent ? parent->ToWorld() * local : local;
  _moved = false;
  return _world;
}

Quaternion Transform::Rotation() const {
  const Transform* parent = Parent();
  return parent ? parent->Rotation() * _rotation : _rotation;
}

Vec3 Transform::WorldScale() const {
  const Matrix& world = ToWorld();
  return {Length(world.X), Length(world.Y), Length(world.Z)};
}

void Transform::SetPosition(Vec3 position) {
  const Transform* parent = Parent();
  SetLocalPosition(parent ? parent->PointToLocal(position) : position);
}

void Transform::SetRotation(Quaternion rotation) {
  const Transform* parent = Parent();
  // Removes the parent's rotation: with the parent at 30 degrees about z, a target of 90 gives a
  // local 60.
  SetLocalRotation(parent ? parent->Rotation().Inverse() * rotation : rotation);
}

void Transform::CopyTo(Object& copy) const {
  Transform& other = copy.GetTransform();
  other.SetLocalPosition(LocalPosition());
  other._rotation = _rotation;
  other._scale = _scale;
}

std::unique_ptr<Transform> Transform::NewForChild(Object& child) const { return std::make_unique<Transform>(child); }

}  // namespace Engine
