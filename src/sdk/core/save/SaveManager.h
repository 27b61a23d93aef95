#pragma once
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/base/Event.h"

namespace Engine {
class JsonValue;
class RecordTransport;
}  // namespace Engine

// Keeps the save classes on the disk. All of them are also written when the game is paused, loses the focus or quits.
class SaveManager {
 public:
  // Loads them all, for the player that UserUtils names; again when that is another one. Until then nothing is written,
  // since it would replace what was never read.
  static void Start();
  // Runs in Start when the stores are open and nothing is read yet: the time to Import what older builds have left.
  static inline void (*BeforeLoading)() = nullptr;
  // Stores the members of an object as the fields of a class, unless the class was saved before.
  static void Import(std::type_index type, const Engine::JsonValue& fields);

  // Now, together with what waits for the end of the frame.
  template <class T>
  static void SaveClass() {
    SaveClass(typeid(T));
  }
  static void SaveClass(std::type_index type);
  // With everything else that changes in this frame: a crash finds all of the player's part or nothing, and so with the
  // device's. `done` hears whether it is on the disk for good.
  template <class T>
  static void SaveClassAtFrameEnd(const Engine::Action<bool>& done = {}) {
    SaveClassAtFrameEnd(typeid(T), done);
  }
  static void SaveClassAtFrameEnd(std::type_index type, const Engine::Action<bool>& done = {});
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
  // STAND-IN: no cloud transport exists outside the tests.
  using MakeTransport = std::unique_ptr<Engine::RecordTransport> (*)();
  static inline MakeTransport Transport = nullptr;
};
