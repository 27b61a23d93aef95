#pragma once
#include <functional>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/base/Event.h"

namespace Engine {
class JsonValue;
class RecordTransport;
}  // namespace Engine

// Loads and saves the save classes. All of them are also saved when the game pauses, loses focus or quits.
class SaveManager {
 public:
  // Loads all save classes of the present player. Nothing is written before the first call, because that would
  // overwrite data that was never loaded. If the saves cannot be opened, the player is told why, and `tryAgain` is
  // called (by default Start) when they have mended it. Until then the game must not go on, because it would be a new
  // player's.
  static bool Start(const Engine::Action<>& tryAgain = {});
  // Names the present player's data on this device. The servers have ids of their own for him; see UserUtils.
  static const std::string& Player();
  // Loads another player's data; the present one's stays on the disk.
  static void SwitchPlayer(const std::string& id);
  // Loads what the player has on this server alone, such as his team; that of the last server stays on the disk. All
  // other progress goes along.
  static void EnterServer(const std::string& address);
  static const std::string& Server();  // the last one; empty before the first
  // Called in Start after the stores are opened and before anything is loaded, to Import the saves of older builds.
  static inline void (*BeforeLoading)() = nullptr;
  // Stores the members of an object as the fields of a class, unless the class was saved before.
  static void Import(std::type_index type, const Engine::JsonValue& fields);

  // Saves now, together with the classes that are waiting for the end of the frame.
  template <class T>
  static void SaveClass() {
    SaveClass(typeid(T));
  }
  static void SaveClass(std::type_index type);
  // Saves at the end of the frame, in one transaction with the other classes of this frame. `done` is called when the
  // data has reached the disk, which takes as long as the disk is full.
  template <class T>
  static void SaveClassAtFrameEnd(const Engine::Action<>& done = {}) {
    SaveClassAtFrameEnd(typeid(T), done);
  }
  static void SaveClassAtFrameEnd(std::type_index type, const Engine::Action<>& done = {});
  template <class T>
  static void SaveField(const std::vector<std::string>& names) {
    SaveField(typeid(T), names);
  }
  static void SaveField(std::type_index type, const std::vector<std::string>& names);

  static void SaveAll();  // blocks until the data is on disk
  // Waits for the disk. Returns whether everything saved so far is on it. Failed saves are repeated until they succeed.
  static bool IsSafe();

  // Loads the changes that the player made on another device. `done` receives whether anything changed. When they have
  // arrived, `isWelcome` can still refuse them.
  static void Restore(
      const Engine::Action<bool>& done, const std::function<bool()>& isWelcome = [] { return true; });
  static inline Engine::Event<> OnChangedElsewhere;
  // Compares the saves with those of the player's other devices at once, and sends what is missing there.
  static void CheckElsewhere();
  // Whether the changes of another device may still arrive. A game that begins before them is loaded anew.
  static bool IsCheckingElsewhere();
  // Creates the transport that syncs with the player's other devices. Start reads it; the default is null.
  // NetworkBackend sets it while its server keeps saves.
  using MakeTransport = std::unique_ptr<Engine::RecordTransport> (*)();
  static inline MakeTransport Transport = nullptr;
};
