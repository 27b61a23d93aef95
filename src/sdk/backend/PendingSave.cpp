/*
 * Tells whether a requested save has reached the disk. Copies share one flag, which the save's
 * callback sets; without a flag there was nothing to save.
 */
#include "sdk/backend/PendingSave.h"

#include "engine/frame/Time.h"
#include "engine/objects/Routine.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/save/SaveStores.h"

PendingSave::PendingSave(std::type_index type)
    : _isOnDisk(std::make_shared<bool>(false)), _lastFrame(Engine::Time::Frame() + 1) {
  // The static owner and the shared flag let the callback work after this object is gone.
  static const Engine::Tracked owner;
  SaveManager::SaveClassAtFrameEnd(type, {&owner, [isOnDisk = _isOnDisk] { *isOnDisk = true; }});
}

bool PendingSave::IsOnDisk() const {
  // A script must send its requests in the same frames every time, so it waits for the disk.
  if (_isOnDisk && !*_isOnDisk && Engine::Time::IsStepped() && Engine::Time::Frame() > _lastFrame) {
    Engine::Loop::Of<SaveStores>().WaitForSaves();
    *_isOnDisk = !Engine::Loop::Of<SaveStores>().HasFailed();
  }
  return !_isOnDisk || *_isOnDisk;
}

bool PendingSave::HasFailed() const {
  // Before _lastFrame has passed, a failure may be that of an earlier save.
  return !IsOnDisk() && Engine::Time::Frame() > _lastFrame && Engine::Loop::Of<SaveStores>().HasFailed();
}

void PendingSave::Then(const Engine::Action<bool>& done) const {
  Engine::RunTask([save = *this, done]() -> Engine::Task<> {
    co_await Engine::Until([&save] { return save.IsOnDisk() || save.HasFailed(); });
    done(save.IsOnDisk());
  });
}
