#pragma once
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/base/Event.h"

namespace Engine {
class RecordTransport;
}

// Keeps the save classes on the disk. All of them are also written when the game is paused, loses the focus or quits.
class SaveManager {
 public:
  // Loads them all, for the player that UserUtils names; again when that is another one. Until then nothing is written,
  // since it would replace what was never read.
  static void Start();

  template <class T>
  static void SaveClass() {
    SaveClass(typeid(T));
  }
  static void SaveClass(std::type_index type);
  // With everything else that changes in this frame: a crash finds all of it or nothing.
  template <class T>
  static void SaveClassAtFrameEnd() {
    SaveClassAtFrameEnd(typeid(T));
  }
  static void SaveClassAtFrameEnd(std::type_index type);
  template <class T>
  static void SaveField(const std::vector<std::string>& names) {
    SaveField(typeid(T), names);
  }
  static void SaveField(std::type_index type, const std::vector<std::string>& names);

  static void SaveAll();  // returns when it is on the disk

  // Takes over what the player has changed on another device. `done` hears whether anything is different now.
  static void Restore(const Engine::Action<bool>& done);
  static inline Engine::Event<> OnChangedElsewhere;
  // Makes the way to the player's other devices, from the next start on; there is none at first.
  using MakeTransport = std::unique_ptr<Engine::RecordTransport> (*)();
  static inline MakeTransport Transport = nullptr;
};
