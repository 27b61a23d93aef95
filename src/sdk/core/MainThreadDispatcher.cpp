/*
 * Keeps the SDK's dispatcher in a service of the engine loop, on an object of its own directly
 * under the root.
 */
#include "sdk/core/MainThreadDispatcher.h"

#include "engine/objects/Objects.h"

namespace {

struct DispatcherHolder : Engine::Service {
  using Service::Service;
  Engine::Ref<MainThreadDispatcher> Dispatcher =
      Engine::Object::New("MarketingSDK", &Engine::Objects::Current().Root()).Add<MainThreadDispatcher>();
};

}  // namespace

MainThreadDispatcher& MainThreadDispatcher::Instance() { return *Engine::Loop::Of<DispatcherHolder>().Dispatcher; }
