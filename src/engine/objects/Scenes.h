#pragma once
#include <map>
#include <vector>

#include "engine/base/Action.h"
#include "engine/objects/Objects.h"

namespace Engine {

// Loads and unloads scenes, which are numbered templates such as "scenes/2". Requests are handled in order, one at the
// start of each frame. The `done` callback is then called if its owner is still alive.
class Scenes : public Service {
 public:
  static constexpr int Loading = 0, Sdk = 1, Game = 2, Empty = 3;

  explicit Scenes(Loop& loop);
  static Scenes& Current() { return Loop::Of<Scenes>(); }

  // Replaces all loaded scenes. They are destroyed before the new one is created.
  static void Load(int scene, Action<> done = {}) { Current().Enqueue({Request::Load, scene, std::move(done)}); }
  // Loads a scene in addition to the loaded ones.
  static void Add(int scene, Action<> done = {}) { Current().Enqueue({Request::Add, scene, std::move(done)}); }
  static void Unload(int scene, Action<> done = {}) { Current().Enqueue({Request::Unload, scene, std::move(done)}); }
  // Loads the empty scene and then the given one.
  static void Reload(int scene, Action<> done = {}) {
    Load(Empty);
    Load(scene, std::move(done));
  }

  static bool IsLoaded(int scene) { return Find(scene) != nullptr; }
  static Object* Find(int scene);
  // Moves the object out of its scene, so that it survives scene changes.
  static void Keep(Object& object);

 private:
  struct Request {
    enum Kind { Load, Add, Unload } What;
    int Scene;
    Action<> Done;
  };
  struct Loaded {
    int Scene;
    Ref<Object> Root;
  };

  void Enqueue(Request request) { _requests.push_back(std::move(request)); }
  void HandleNextRequest();
  void Instantiate(int scene);
  void Remove(int scene);

  std::vector<Request> _requests;
  std::vector<Loaded> _loaded;
};

}  // namespace Engine
