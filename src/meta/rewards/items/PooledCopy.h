#pragma once
#include "engine/objects/Object.h"
#include "foundation/Names.h"

// Copies the template of a pooled UI object under `parent`. The copy is inactive and on the render layer of its parent.
template <class T>
T& MakePooledCopy(const T& original, Object& parent) {
  Object& made = original.GetObject().CopyWith(&parent, [&parent](Object& copy) {
    copy.SetLayer(parent.Layer(), true);
    copy.SetActive(false);
  });
  return *made.Get<T>();
}
