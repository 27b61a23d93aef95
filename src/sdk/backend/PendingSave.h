#pragma once
#include <cstdint>
#include <memory>
#include <typeindex>

#include "engine/base/Action.h"

// The save of a class that must be on the disk before a request leaves. With a full disk, the game would otherwise
// forget what the backend has paid or counted when it ends, and nobody would ask again.
class PendingSave {
 public:
  PendingSave() = default;                     // there was nothing to save
  explicit PendingSave(std::type_index type);  // saves at the end of the frame

  bool IsOnDisk() const;
  bool HasFailed() const;  // It is not on the disk yet, but will be once saving works again.

  // Calls back as soon as it is on the disk or has failed, with whether it is on the disk.
  void Then(const Engine::Action<bool>& done) const;

 private:
  std::shared_ptr<bool> _isOnDisk;
  std::int64_t _lastFrame = 0;  // at the end of which it is written at the latest
};
