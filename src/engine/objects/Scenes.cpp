#include "engine/objects/Scenes.h"

#include <algorithm>

#include "engine/base/Format.h"
#include "engine/data/Templates.h"

namespace Engine {

Scenes::Scenes(Loop& loop) : Service(loop) { loop.In(Phase::Queue).Add(this, &Scenes::Serve); }

Object* Scenes::Find(int scene) {
  for (const Loaded& loaded : Current()._loaded)
    if (loaded.Scene == scene && loaded.Root) return loaded.Root.Get();
  return nullptr;
}

void Scenes::Keep(Object& object) { object.SetParent(&Objects::Current().Root()); }

void Scenes::Serve() {
  if (_asked.empty()) return;
  // One a frame, so that what follows meets a scene that has had its first frame.
  const Request request = std::move(_asked.front());
  _asked.erase(_asked.begin());
  if (request.What == Request::Load)
    while (!_loaded.empty()) Remove(_loaded.back().Scene);
  if (request.What == Request::Unload)
    Remove(request.Scene);
  else
    Make(request.Scene);
  Guarded([&] { request.Done(); });
}

void Scenes::Make(int scene) {
  Objects& objects = Objects::Current();
  const Ref<Object> made = Templates::Find(Format("scenes/{}", scene));
  const auto enter = [&](Object& root) {
    _loaded.push_back({scene, root});
    if (_loaded.size() == 1) objects.SetHome(&root);  // before its hooks make objects of their own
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
  _loaded.erase(at);
  if (root) root->DestroyNow();
  Objects::Current().SetHome(_loaded.empty() ? nullptr : _loaded.front().Root.Get());
}

}  // namespace Engine
