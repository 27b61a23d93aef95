#pragma once
#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"
#include "foundation/Names.h"

// Shows the loading screen while the SDK and the game scene are loaded.
class LoadingScene : public Component {
 public:
  std::vector<Ref<Object>> pieces, links;  // linked one after the other as loading goes on; links lie between pieces

  void OnStarted() override { StartRoutine(Load()); }
  void OnDestroyed() override;

 private:
  Engine::Task<> Load();
  bool IsRemoteAwaited() const;
  void LinkNextPiece();

  static constexpr double Shortest = 2, LongestForRemote = 5;  // seconds

  std::size_t _linkedPieces = 0;
  bool _isFirstSession = false;
  bool _isOnline = false;

  BOOST_DESCRIBE_CLASS(LoadingScene, (Component), (pieces, links), (), ())
};
