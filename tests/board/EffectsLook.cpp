/*
 * Plays one link on a real level and writes pictures of it for a person to look at; apart from
 * waiting for the board to rest, nothing is asserted. The pictures show the board at rest, the
 * held link, the moments after its release, and the board in a narrower and a wider window. The
 * environment variable FX_LEVEL selects the level, with DL7 as the default.
 */
#include "app/game/GameManager.h"
#include "board/grid/BoardGeometry.h"
#include "board/play/BoardManager.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Window.h"
#include "engine/input/Touches.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "meta/scenes/MetaSceneManager.h"
#include "support/PlayTest.h"

namespace {

class EffectsLook : public PlayTest {
 protected:
  static Engine::Window& Window() {
    // Created on first use and then kept until the program ends.
    static Engine::Window window("Knotwell", {1080, 1920}, true);
    return window;
  }
  void Size(int w, int h) {
    Window().SetSize({w, h});
    Window().Measure();
  }
  void Shot(const std::string& name) {
    Engine::Drawing::Current().Shoot().Write("/tmp/fx/" + name + ".png");
  }
};

TEST_F(EffectsLook, Shots) {
  Size(1080, 1920);
  Engine::Drawing::Current().drawsOnlyWhenNeeded = true;
  Engine::Object::New("scenes").Add<MetaSceneManager>();
  const char* id = std::getenv("FX_LEVEL");
  Start(id ? id : "DL7");
  GameManager::CurrentGameState = GameState::Gameplay;
  Signals::Get<GameStateChanged>().Dispatch(GameState::Menu, GameState::Gameplay);
  ASSERT_TRUE(Wait());
  World->Run(0.5);
  Shot("rest");
  auto& touches = World->Get<Engine::Touches>();
  const auto link = AutoPlayer::FindLongestLink();
  for (std::size_t i = 0; i < link.size(); ++i) {
    // Only the first cell is pressed; the finger is then dragged through the others.
    i ? touches.Move(AutoPlayer::PlaceOf(link[i])) : touches.Press(AutoPlayer::PlaceOf(link[i]));
    World->Run(0.1);
  }
  touches.Move(AutoPlayer::PlaceOf(link.back()) + Vec2(70, 95));
  World->Run(0.4);
  Shot("link");
  touches.Release(AutoPlayer::PlaceOf(link.back()));
  // Six pictures 0.08 s apart cover about the first half second after the release.
  for (int i = 0; i < 6; ++i) {
    World->Run(0.08);
    Shot("burst" + std::to_string(i));
  }
  Wait();
  Size(1080, 2640);
  Shot("narrow");
  Size(1600, 1920);
  Shot("wide");
}

}  // namespace
