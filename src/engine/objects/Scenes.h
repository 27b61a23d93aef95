#pragma once
#include <map>
#include <vector>

#include "engine/base/Action.h"
#include "engine/objects/Objects.h"

namespace Engine {

// Scenes are templates with a number, "scenes/2". What is asked for happens at the start of the next frame, in the
// order it was asked for; then the completion is called, if its owner still lives.
class Scenes : public Service {
 public:
  static constexpr int Loading = 0, Sdk = 1, Game = 2, Empty = 3;

  explicit Scenes(Loop& loop);
  static Scenes& Current() { return Loop::Of<Scenes>(); }

  // In place of all that are loaded: they are gone before the new one is made.
  static void Load(int scene, Action<> done = {}) { Current().Ask({Request::Load, scene, std::move(done)}); }
  // Beside those that are loaded.
  static void Add(int scene, Action<> done = {}) { Current().Ask({Request::Add, scene, std::move(done)}); }
  static void Unload(int scene, Action<> done = {}) { Current().Ask({Request::Unload, scene, std::move(done)}); }
  // By way of the empty scene.
  static void Reload(int scene, Action<> done = {}) {
    Load(Empty);
    Load(scene, std::move(done));
  }

  static bool IsLoaded(int scene) { return Find(scene) != nullptr; }
  static Object* Find(int scene);
  // The object outlives the scene it stands in.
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

  void Ask(Request request) { _asked.push_back(std::move(request)); }
  void Serve();
  void Make(int scene);
  void Remove(int scene);

  std::vector<Request> _asked;
  std::vector<Loaded> _loaded;
};

}  // namespace Engine
