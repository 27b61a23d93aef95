#include "app/game/GameManager.h"
#include "engine/base/Random.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Window.h"
#include "engine/input/Touches.h"
#include "foundation/signals/GameFlowSignals.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "meta/scenes/MetaSceneManager.h"
#include "support/PictureTest.h"
#include "support/PlayTest.h"

namespace {

class EffectsPictureTest : public PlayTest {
 protected:
  Engine::Window Window{"Knotwell", {270, 480}, true};
};

// Shows the border, tiles, pieces, background, and a link that is long enough for a special piece.
TEST_F(EffectsPictureTest, ABoardWithALink) {
  Engine::Drawing::Current().drawsOnlyWhenNeeded = true;
  Object::New("scenes").Add<MetaSceneManager>();
  for (const PieceType known : {PieceType::RocketHorizontal, PieceType::Bomb, PieceType::ColorBlasterRed})
    TutorialSaveData::UpdateSpecialPieceUseCount(known);  // or the linked pieces show no icon
  Start("DL7");
  Signals::Get<GameStateChanged>().Dispatch(GameState::Menu, GameState::Gameplay);
  ASSERT_TRUE(Wait());
  Engine::VisualRandom().Seed(1);  // makes the link's sparkles independent of earlier effects
  auto& touches = World->Get<Engine::Touches>();
  const std::vector<Vec2Int> link = AutoPlayer::FindLongestLink();
  touches.Press(AutoPlayer::PlaceOf(link.front()));
  for (const Vec2Int cell : link) {
    touches.Move(AutoPlayer::PlaceOf(cell));
    World->Run(0.1);
  }
  World->Run(0.5);
  ExpectLooksLike("board-link", Engine::Drawing::Current().Shoot());
}

}  // namespace
