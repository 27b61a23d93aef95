/*
 * Carries out queued scene requests at the start of a frame and tracks the root object of each
 * loaded scene. HandleNextRequest removes or instantiates scenes and then calls the request's
 * callback. The oldest loaded scene is the home of the object system.
 */
#include "engine/objects/Scenes.h"

#include <algorithm>

#include "engine/assets/Templates.h"
#include "engine/base/Format.h"

namespace Engine {

Scenes::Scenes(Loop& loop) : Service(loop) { loop.In(Phase::Queue).Add(this, &Scenes::HandleNextRequest); }

Object* Scenes::Find(int scene) {
  for (const Loaded& loaded : Current()._loaded)
    if (loaded.Scene == scene && loaded.Root) return loaded.Root.Get();
  return nullptr;
}

void Scenes::Keep(Object& object) { object.SetParent(&Objects::Current().Root()); }

void Scenes::HandleNextRequest() {
  if (_requests.empty()) return;
  // Only one request per frame, so that each scene runs its first frame before the next request.
  const Request request = std::move(_requests.front());
  _requests.erase(_requests.begin());
  if (request.What == Request::Load)
    while (!_loaded.empty()) Remove(_loaded.back().Scene);
  if (request.What == Request::Unload)
    Remove(request.Scene);
  else
    Instantiate(request.Scene);
  Guarded([&] { request.Done(); });
}

void Scenes::Instantiate(int scene) {
  Objects& objects = Objects::Current();
  const Ref<Object> made = Templates::Find(Format("scenes/{}", scene));
  const auto enter = [&](Object& root) {
    _loaded.push_back({scene, root});
    if (_loaded.size() == 1) objects.SetHome(&root);  // before the scene's hooks create objects
  };
  if (made)
    made->CopyWith(&objects.Root(), enter);
  else
    enter(Object::New(Format("Scene {}", scene), &objects.Root()));
}

void Scenes::Remove(int scene) {
  const auto at = std::find_if(_loaded.begin(), _loaded.end(), [scene](const Loaded& l) { return l.Scene == scene; });
  if (at == _loaded.end()) return;
  const Ref<Object> root = at->Root;
  // Erased before the root is destroyed, so that Find no longer returns the scene while
  // destruction hooks run.
  _loaded.erase(at);
  if (root) root->DestroyNow();
  // The home passes to the oldest scene left, or to none.
  Objects::Current().SetHome(_loaded.empty() ? nullptr : _loaded.front().Root.Get());
}

}  // namespace Engine
