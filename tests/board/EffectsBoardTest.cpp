/*
 * Plays small levels and checks what the player sees: link lines, leaning pieces, borders, camera
 * shakes, flying items and camera framing. Effects are started by a signal, a touch or a direct
 * call; game time is then advanced in measured steps, and positions, scales, colours or activity
 * are compared. Most expected times and lengths therefore depend on each other within a test, so a
 * changed step moves the checks after it. Several effects keep static state or pooled objects, and
 * some tests repeat themselves to show that a second use starts afresh.
 */
#include "board/effects/camera/BoardCameraSettings.h"
#include "board/effects/camera/CameraManager.h"
#include "board/effects/camera/ScreenShaker.h"
#include "board/effects/cells/CellAnimations.h"
#include "board/effects/flights/MissionElementInGameAnimController.h"
#include "board/effects/flights/ProgressiveEventInGameAnimController.h"
#include "board/effects/flights/RushEventInGameAnimController.h"
#include "board/effects/link/BoardLinkLine.h"
#include "board/effects/particles/ParticleManager.h"
#include "board/effects/skeletons/SpineController.h"
#include "board/items/MetaManager.h"
#include "board/items/Shield.h"
#include "board/pieces/Piece.h"
#include "board/pool/PoolManager.h"
#include "engine/assets/Templates.h"
#include "engine/draw/Screen.h"
#include "engine/draw/SpriteMask.h"
#include "engine/input/Touches.h"
#include "engine/tween/Tweens.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "meta/rewards/RewardSpriteManager.h"
#include "meta/scenes/MetaSceneManager.h"
#include "support/PlayTest.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

using Pieces = std::vector<Ref<Piece>>;

class EffectsBoardTest : public PlayTest {
 protected:
  // The rows are written top row first.
  void Build(const std::vector<std::string>& rows) {
    const auto columns = std::ranges::count(rows.front(), ',') + 1;
    LevelJson json;
    json.id = "T";
    json.boardSize = Format("{},{}", columns, rows.size());
    json.maxMoveCount = 20;
    json.boardCellMetas = "!";
    // The level format lists the bottom row first, so the rows are added in reverse: {"A", "B"}
    // becomes "!B,A". The index is unsigned, so it is tested before it is lowered; a test for i >=
    // 0 would never end.
    for (std::size_t i = rows.size(); i-- > 0;) *json.boardCellMetas += rows[i] + (i > 0 ? "," : "");
    json.defaultPieceWeights = "P:1";
    json.missions = "99_P";
    json.columnRules = "1";
    // Every column needs a rule of its own, so three columns give "1,1,1".
    for (int i = 1; i < columns; ++i) *json.columnRules += ",1";
    Start(json);
    ASSERT_TRUE(Wait());
  }
  // The result is used directly, so x and y must lie on the board.
  static Ref<Piece> At(int x, int y) { return BoardUtils::TryGetBoardCellFromLocation({x, y})->Piece(); }
  static std::vector<BoardLinkLine*> Lines() {
    return Board().boardElementContainer->GetAllInChildren<BoardLinkLine>();
  }
};

TEST_F(EffectsBoardTest, LinkLineConnectsTheLinkedPieces) {
  Build({"B,B,B", "B,B,B", "B,B,B"});
  LinkLineController line;
  line.Init(BoardDrawLinkType::LinkWithParticle, Board().boardCamera);
  Pieces link;
  const auto draw = [&](const Pieces& pieces) { line.LinkStackChanged(pieces, false); };
  // The path contains straight and diagonal steps in several directions. A straight step has
  // stretch 1 and a diagonal one 1.75. Angle is shown when a check fails; the direction itself is
  // checked by where the line ends.
  const struct {
    Vec2Int Cell;
    float Angle, Stretch;
  } way[] = {{{0, 0}, 0, 0},       {{1, 0}, 0, 1},    {{2, 1}, -45, 1.75f}, {{2, 2}, -90, 1},
             {{1, 1}, 135, 1.75f}, {{0, 1}, -180, 1}, {{1, 2}, -45, 1.75f}};
  for (const auto& [cell, angle, stretch] : way) {
    link.push_back(At(cell.x, cell.y));
    draw(link);
    ASSERT_EQ(Lines().size(), link.size() - 1);
    if (link.size() < 2) continue;
    const Vec3 begin = link[link.size() - 2]->GetTransform().Position();
    const auto lines = Lines();
    // The order of the lines in the container need not be that of the link, so the newest line is
    // found by its start, the last piece but one.
    const auto found = std::find_if(lines.begin(), lines.end(), [&](const BoardLinkLine* drawn) {
      return Engine::Distance(Vec2(drawn->GetTransform().Position()), Vec2(begin)) < 1e-3f;
    });
    ASSERT_NE(found, lines.end());
    const Transform& last = (*found)->GetTransform();
    EXPECT_EQ(last.LocalScale().z, stretch) << cell.x << cell.y;
    // Cells are 1.024 wide, so this local point is the far end of an unstretched line. Carried
    // through all transforms, it must land on the newest piece for straight and diagonal steps
    // alike.
    const Vec3 end = last.GetObject().Find("lengthwise")->GetTransform().PointToWorld({1.024f, 0, 0});
    EXPECT_LT(Engine::Distance(Vec2(end), Vec2(link.back()->GetTransform().Position())), 1e-3f) << angle;
  }
  // Going back to two pieces must remove the surplus lines and leave one.
  link.resize(2);
  draw(link);
  EXPECT_EQ(Lines().size(), 1u);
  // An empty stack with this flag does not clear the line; it stays until LinkFinished.
  line.LinkStackChanged({}, true);  // a target of a super power
  EXPECT_EQ(Lines().size(), 1u);
  Signals::Get<LinkFinished>().Dispatch();
  EXPECT_TRUE(Lines().empty());
}

TEST_F(EffectsBoardTest, TheLineFollowsTheFinger) {
  Build({"B,B,B", "B,B,B", "B,B,B"});
  LinkLineController line;
  line.Init(BoardDrawLinkType::LinkAndPointer, Board().boardCamera);
  line.LinkStackChanged({At(1, 1)}, false);
  auto& touches = World->Get<Engine::Touches>();
  const Vec3 middle = At(1, 1)->GetTransform().Position();
  GameStatus::CurrentGameState = GameState::None;  // stops the board's own input handling
  // A finger 0.3 away is too near for a line. At (0.6, 0.8) the distance is exactly 1 and the line
  // reaches the finger. At 5 the line is cut to 1.448, the diagonal of a cell of 1.024.
  const struct {
    Vec2 Away;
    float Length;
  } cases[] = {{{0.3f, 0}, 0}, {{0.6f, 0.8f}, 1}, {{0, -5}, 1.448f}};
  touches.Press(Board().boardCamera->WorldToScreen(middle));
  for (const auto& [away, length] : cases) {
    touches.Move(Board().boardCamera->WorldToScreen(middle + Vec3(away)));
    World->Run(0.05);
    line.UpdatePointer();
    ASSERT_EQ(Lines().size(), length > 0 ? 1u : 0u);
    if (length == 0) continue;
    const auto& points = Lines()[0]->lineRenderer->points;
    const Vec2 drawn = Vec2(points[1]) - Vec2(points[0]);
    EXPECT_NEAR(Engine::Length(drawn), length, 1e-3f);
    // The cross product of two unit vectors is 0 when they are parallel, so the line has to point
    // along the finger's way, even when it is cut short.
    EXPECT_NEAR(Engine::Cross(Engine::Normalized(drawn), Engine::Normalized(away)), 0, 1e-3f);
  }
}

TEST_F(EffectsBoardTest, PiecesLeanAwayFromTheEndOfTheLink) {
  RemoteConfigs::LinkAoeActive = true;
  Build({"G,G,G,G", "B,B,B,G", "G,G,G,G"});
  BoardLinkAoeController& lean = Board().LinkAoe;
  // The lean is an offset of the visual alone, so its local position is zero at rest and the piece
  // itself stays in place.
  const auto leanOf = [](int x, int y) { return At(x, y)->GetVisualSpriteTransform().LocalPosition(); };
  Signals::Get<LinkStackChanged>().Dispatch({At(0, 1)}, false);
  World->Run(0.5);
  // The link ends at (0, 1), so the green piece diagonally above it moves right and up. The blue
  // one beside it stays still.
  EXPECT_GT(leanOf(1, 2).x, 0.05f);
  EXPECT_GT(leanOf(1, 2).y, 0.05f);
  EXPECT_EQ(leanOf(1, 1), Vec3());  // it can be linked
  Signals::Get<LinkStackChanged>().Dispatch({At(0, 1), At(1, 1), At(2, 1)}, false);
  World->Run(0.5);
  EXPECT_EQ(leanOf(0, 2), Vec3());  // not near the end any more
  // The end is now at (2, 1), to the right of this piece, so it leans to the left instead. The
  // piece at (0, 2) is two columns away and is back at rest.
  EXPECT_LT(leanOf(1, 2).x, -0.05f);
  lean.FinishLink();
  World->Run(0.5);
  for (int x = 0; x < 4; ++x)
    for (int y = 0; y < 3; ++y) EXPECT_EQ(leanOf(x, y), Vec3()) << x << y;
}

TEST_F(EffectsBoardTest, GrassStaysUnderALinkedPieceAndABubbleOverIt) {
  Build({"B_SG%1,B_SBu,B_SG%1,B"});
  // A shield drawn by a spine controller takes its sorting order from there, others from the cell.
  // The shield is used without a null check, so this may be asked of columns 0 to 2, which have
  // one, but not of column 3.
  const auto isCovered = [](int x) {
    const Shield& shield = *At(x, 0)->CurrentBoardCell->GetShieldHighestPriority();
    const int order = shield.SpineController ? shield.SpineController->GetSortingOrder() : shield.GetCellSortingOrder();
    return order > At(x, 0)->GetCellSortingOrder();
  };
  auto& touches = World->Get<Engine::Touches>();
  touches.Press(AutoPlayer::PlaceOf({0, 0}));
  // The finger goes out and back again. Stepping back drops the last piece, so the link has 1, 2,
  // 3, 2 and 1 pieces, and the layers must be right after both linking and unlinking.
  for (const int x : {0, 1, 2, 1, 0}) {
    touches.Move(AutoPlayer::PlaceOf({x, 0}));
    World->Run(0.3);
    ASSERT_EQ(std::ssize(BoardLinkController::LinkStack), x + 1);
    EXPECT_THAT((std::array{isCovered(0), isCovered(1), isCovered(2)}), ElementsAre(false, true, false)) << x;
  }
}

TEST_F(EffectsBoardTest, BorderFollowsTheShapeOfTheBoard) {
  using enum BorderType;
  // By column, from the bottom: a hole in the middle, and the upper right corner is missing.
  const BackgroundManager::Matrix shape{{true, true, true}, {true, false, true}, {true, true, false}};
  // The sides are given as top, down, right and left, and a side with a neighbour has no border.
  // The cell (2, 1) has just one neighbour, below it, so its second value is None.
  const struct {
    Vec2Int Cell;
    BorderTypes Wanted;
  } cases[] = {{{0, 0}, {None, UpFlat, None, DownFlat}},
               {{0, 1}, {None, None, UpUp, FlatFlat}},
               {{1, 2}, {FlatDown, DownDown, DownUp, None}},
               {{2, 1}, {UpDown, None, DownFlat, UpUp}}};
  for (const auto& [cell, wanted] : cases) {
    const BorderTypes types = BackgroundManager::GetBorderSpriteBoolArray(cell, shape);
    const auto numbers = [](const BorderTypes& t) {
      return std::vector<int>{static_cast<int>(t.Top), static_cast<int>(t.Down), static_cast<int>(t.Right),
                              static_cast<int>(t.Left)};
    };
    EXPECT_EQ(numbers(types), numbers(wanted)) << cell.x << cell.y;
  }

  Board().backgroundManager->CreateBackground(shape, nullptr);
  const Object& tiles = *Board().backgroundManager->backgroundParentTransform;
  // Nine places less the hole and the missing corner leave seven tiles.
  EXPECT_EQ(tiles.GetAllInChildren<BackgroundCell>().size(), 7u);
  EXPECT_EQ(tiles.GetAllInChildren<CornerBackgroundCell>().size(), 2u);  // one above and one below
  const auto rowsOf = [](const BoardCellMask& mask) {
    std::vector<std::string> rows;
    const auto& texture = *mask.spriteMask->sprite.GetTexture();
    // Row 0 of the texture is the lowest, so it is read from the top down and the strings look
    // like the board.
    for (int y = texture.Height(); y-- > 0;) {
      rows.emplace_back();
      for (int x = 0; x < texture.Width(); ++x) rows.back() += texture.GetPixel(x, y).a > 0 ? '#' : '.';
    }
    return rows;
  };
  // The outer mask has a margin of one pixel at the sides and below, and of three above. The hole
  // does not show in it; it is the single filled pixel of the inner mask.
  EXPECT_THAT(rowsOf(*Board().backgroundManager->outerMask),
              ElementsAre("#####", "#####", "#####", "#..##", "#...#", "#...#", "#####"));
  EXPECT_THAT(rowsOf(*Board().backgroundManager->innerMask), ElementsAre("...", ".#.", "..."));

  // A full square has neither holes nor inner corners, so the corner tiles of the first shape must
  // be gone and the inner mask switched off.
  Board().backgroundManager->CreateBackground({{true, true}, {true, true}}, nullptr);
  EXPECT_EQ(tiles.GetAllInChildren<BackgroundCell>().size(), 4u);
  EXPECT_TRUE(tiles.GetAllInChildren<CornerBackgroundCell>().empty());
  EXPECT_FALSE(Board().backgroundManager->innerMask->GetObject().IsActive());
}

TEST_F(EffectsBoardTest, AStrongerShakeInterruptsAWeakerOne) {
  Build({"B,B", "B,B"});
  // The shaker keeps its state in statics that outlive a board, so it is reset before the test and
  // again at its end.
  ScreenShaker::ResetStaticVariables();
  Engine::Camera& camera = *Board().boardCamera;
  const Vec3 rest = camera.GetTransform().Position();
  const auto away = [&] { return Engine::Distance(camera.GetTransform().Position(), rest); };
  // A shake swings through its rest position, so one look at the end could miss it. Every frame is
  // sampled and the largest distance kept.
  const auto strongest = [&](double seconds) {
    float most = 0;
    for (double at = 0; at < seconds; at += 1 / 60.0) {
      World->Step(1 / 60.0f);
      most = std::max(most, away());
    }
    return most;
  };
  ScreenShaker::ScreenShakeLow(camera);
  EXPECT_GT(strongest(0.2), 0.01f);
  ScreenShaker::ScreenShakeHigh(camera);
  EXPECT_EQ(away(), 0);  // it begins from rest
  // The weak shake is asked for while the strong one runs and must not replace it, so the camera
  // still moves by more than 0.06.
  ScreenShaker::ScreenShakeLow(camera);
  EXPECT_GT(strongest(0.2), 0.06f);
  World->Run(0.3);
  EXPECT_EQ(away(), 0);

  // A cached shake is replayed.
  for (int i = 0; i < 2; ++i) {
    ScreenShaker::ScreenShakeMedium(camera);
    EXPECT_GT(strongest(0.2), 0.02f);
    World->Run(0.3);
    EXPECT_EQ(away(), 0);
  }
  ScreenShaker::RowBreakerScreenShake(camera);
  EXPECT_GT(strongest(2), 0.01f);
  // Stopping puts the camera back at once; no frame passes before the check.
  ScreenShaker::StopSuperPowerScreenShake();
  EXPECT_EQ(away(), 0);

  // A shake that was killed from outside does not block other shakes and can be played again.
  ScreenShaker::ScreenShakeMedium(camera);
  Engine::Tweens::Kill(camera.GetTransform());
  for (const auto shake : {ScreenShaker::ScreenShakeLow, ScreenShaker::ScreenShakeMedium}) {
    shake(camera);
    EXPECT_GT(strongest(0.5), 0.01f);
  }
  ScreenShaker::ResetStaticVariables();
}

TEST_F(EffectsBoardTest, BackgroundIsCapturedOnceAndAgainAfterAResize) {
  Object::New("scenes").Add<MetaSceneManager>();
  Start("DL1");
  const CameraManager& cameras = *CameraManager::Instance();
  Signals::Get<GameStateChanged>().Dispatch(GameState::Menu, GameState::Gameplay);
  // The main camera is switched on just to take the picture for the blur. A moment later it is off
  // again, and the board camera and the blurred canvas take over.
  EXPECT_TRUE(cameras.mainCamera->GetObject().IsActive() && cameras.blurCameraSource->IsOn());
  EXPECT_EQ(cameras.boardBgImage->sprite.Name(), "scenes/level");
  World->Run(0.1);
  EXPECT_FALSE(cameras.mainCamera->GetObject().IsActive() || cameras.boardBgCanvas->IsActive());
  EXPECT_TRUE(cameras.boardCamera->GetObject().IsActive() && cameras.blurCanvas->GetObject().IsActive());

  Engine::Screen::Current().SetWindow({900, 1600});  // it is taken anew
  EXPECT_TRUE(cameras.mainCamera->GetObject().IsActive() && cameras.blurCameraSource->IsDue());
  World->Run(0.1);
  EXPECT_FALSE(cameras.mainCamera->GetObject().IsActive());

  // Once the game is back in the menu, a resize must not bring the board camera or the blurred
  // canvas back.
  Signals::Get<GameStateChanged>().Dispatch(GameState::Gameplay, GameState::Menu);
  Engine::Screen::Current().SetWindow({900, 2000});
  EXPECT_FALSE(cameras.boardCamera->GetObject().IsActive() || cameras.blurCanvas->GetObject().IsActive());
}

TEST_F(EffectsBoardTest, ItemsFlyToTheirMission) {
  Build({"B,B", "B,B"});
  const int blue = static_cast<int>(PieceType::Blue);
  // This static count tells how many items are still on their way to each mission. It goes up when
  // a flight starts and down when it lands.
  auto& inTheAir = MissionElementInGameAnimController::MissionItemIdToActiveCountDict;
  int landed = 0;
  const Action<> land(&Board(), [&landed] { ++landed; });
  for (int x = 0; x < 2; ++x) {
    auto& flight = PoolManager::Get<MissionElementInGameAnimController>();
    flight.PlayAnimation(At(x, 0)->GetVisualSpriteTransform(), blue, x, {}, false, {}, true, 0, land);
    EXPECT_EQ(inTheAir[blue], x + 1);
    World->Run(0.2);
  }
  World->Run(0.6);
  // The flights began 0.2 seconds apart, so the first has lasted 1.0 seconds and the second 0.8.
  // One has landed; 0.3 seconds later both have.
  EXPECT_EQ(landed, 1);
  EXPECT_EQ(inTheAir[blue], 1);
  World->Run(0.3);
  EXPECT_EQ(landed, 2);
  EXPECT_EQ(inTheAir[blue], 0);
}

TEST_F(EffectsBoardTest, AnItemDipsBeforeItFliesAndShrinksOnItsWay) {
  Build({"B,B", "B,B"});
  Transform& visual = At(0, 0)->GetVisualSpriteTransform();
  // The sideways dip grows by 0.125 per column from 0.175: column 2 gives 0.175 + 0.25 = 0.425.
  // Column 5 would give 0.8 but is held at 0.5.
  for (const auto& [column, dip] : {std::pair(0, 0.175f), {2, 0.425f}, {5, 0.5f}}) {
    auto& flight = PoolManager::Get<MissionElementInGameAnimController>();
    const Transform& flying = flight.GetTransform();
    flight.PlayAnimation(visual, static_cast<int>(PieceType::Blue), column, {}, true, {4, 4}, true, 0, {});
    const Vec2 start = flying.Position();
    World->Run(0.3);
    // After 0.3 seconds the item is at its lowest point, one unit below its start and moved left
    // by the dip.
    EXPECT_LT(Engine::Distance(Vec2(flying.Position()), start - Vec2(dip, 1)), 0.02f) << column;
    // The size goes from the given 4 towards 1, and a third of that way is 4 - 1 = 3.
    EXPECT_NEAR(flying.LocalScale().x, 3, 0.15f) << "a third of the way from its own size";
    World->Run(0.7);
    EXPECT_EQ(flying.Position(), Vec3()) << "no mission wants it";
  }
}

TEST_F(EffectsBoardTest, EventPointLabelsReturnToTheirPoolWhenDoneOrAtLevelEnd) {
  Build({"B,B", "B,B"});
  const auto isShown = [](const Component& shown) { return shown.GetObject().IsActive(); };
  // The second round takes labels that have already been used. Texts, colours and amounts must
  // begin anew, so the badge shows "+3" again and the counter "+2".
  for (int use = 0; use < 2; ++use) {
    auto& badge = PoolManager::Get<ProgressiveEventInGameAnimController>();
    badge.InitAnim({}, Engine::Sprite::Find("pieces/red"), 3, false);
    World->Run(0.5);
    EXPECT_EQ(badge.text->text, "+3");
    EXPECT_EQ(badge.visualSprite->color.a, 1);
    // The badge is invisible after 1.15 seconds but goes back to its pool a little later, so the
    // fade is checked before the object is inactive.
    World->Run(0.65);
    EXPECT_EQ(badge.visualSprite->color.a, 0);
    World->Run(0.3);
    EXPECT_FALSE(isShown(badge));

    // Even when it is stopped at once, the entry animation plays before the exit.
    auto& counter = PoolManager::Get<RushEventInGameAnimController>();
    counter.InitAnim({}, 1);
    counter.IncreaseAmountText();
    counter.StopAnim();
    // StopAnim was called before any time had passed, yet the counter still reaches its full
    // height of 1.28. It is shown until at least 1.9 seconds and is gone by 2.2.
    World->Run(0.8);
    EXPECT_EQ(counter.text->text, "+2");
    EXPECT_NEAR(counter.containerTransform->GetTransform().LocalPosition().y, 1.28f, 0.05f);
    World->Run(1.1);
    EXPECT_TRUE(isShown(counter));
    World->Run(0.3);
    EXPECT_FALSE(isShown(counter));
  }
  auto& badge = PoolManager::Get<ProgressiveEventInGameAnimController>();
  auto& counter = PoolManager::Get<RushEventInGameAnimController>();
  // Both labels are still running when the next level starts, so starting it has to return them.
  badge.InitAnim({}, {}, 1, true);
  counter.InitAnim({}, 1);
  World->Run(0.2);
  Start("DL1");
  EXPECT_FALSE(isShown(badge));
  EXPECT_FALSE(isShown(counter));
}

TEST_F(EffectsBoardTest, ItemPlaysTheAnimationsListedInItsMeta) {
  // The level must contain a cell without a piece, and that cell must hold an item; the first one
  // found serves as the box.
  Start("DL7");
  ASSERT_TRUE(Wait());
  Item& box =
      *(*std::ranges::find_if(BoardUtils::AllBoardCells, [](const auto& cell) { return !cell->Piece(); }))->Cell;
  const float whole = box.ItemMeta->animationOnCompleteTime;
  // The delay is part of the total time, not added to it: with half the time as delay the shrink
  // still ends at the same moment. With a delay of 1 the box vanishes right when the delay is
  // over.
  const struct { float Delay, Done; } cases[] = {{0, whole}, {whole / 2, whole}, {1, 1}};
  for (const auto& [delay, done] : cases) {
    ScaleMeta shrink;
    shrink.startDelay = delay;
    // The case before left the scale at 0, so it has to be restored for the shrink to be visible.
    box.GetTransform().SetLocalScale(1);
    ScaleCellAnimation().DoAnimate(box, shrink);
    // The check is made 0.04 seconds before the end and again 0.06 after it, which pins the end to
    // a tenth of a second.
    World->Run(done - 0.04);
    EXPECT_GT(box.GetTransform().LocalScale().x, 0) << delay;
    World->Run(0.1);
    EXPECT_EQ(box.GetTransform().LocalScale().x, 0) << delay;
  }

  ParticleMeta splinters;
  splinters.particleSystem = Engine::Templates::Find("particles/items/BoxDestroy");
  splinters.startDelay = 0.2f;
  // The particle system is fetched from the manager by its id and is the one the animation emits
  // from, so its count shows when the delayed burst begins.
  const auto& system =
      *ParticleManager::GetParticle(splinters.ParticleSystemID())->GetObject().GetInChildren<Engine::ParticleSystem>();
  ParticleCellAnimation().DoAnimate(box, splinters);
  EXPECT_EQ(system.Count(), 0);
  World->Run(0.25);
  EXPECT_GT(system.Count(), 0);

  splinters.particleSystem = Engine::Templates::Find("particles/parts/Chips");  // no item has it
  ParticleCellAnimation().DoAnimate(box, splinters);
  EXPECT_THAT(TakeErrors(), testing::Contains("No Particle Found for : " + box.GetObject().Name()));
}

TEST_F(EffectsBoardTest, EveryBoardFitsBetweenThePanels) {
  // The expected screen positions below are pixels of this window size.
  Engine::Screen::Current().SetWindow({1080, 1920});
  const BoardCameraSettings& settings = *Board().boardCameraSettings;
  const struct {
    int Columns, Rows;
    bool Fits;
  } cases[] = {{4, 5, true}, {8, 9, true}, {8, 11, false}, {10, 6, false}, {5, 14, false}};
  for (const auto& [columns, rows, fits] : cases) {
    SCOPED_TRACE(Format("{} by {}", columns, rows));
    std::string row = "B";
    for (int x = 1; x < columns; ++x) row += ",B";
    Build(std::vector<std::string>(static_cast<std::size_t>(rows), row));
    const Engine::Camera& camera = *Board().boardCamera;
    // Half a cell is added on each side, so low and high are the outer corners of the board and
    // not the centres of its corner cells.
    const Vec3 half(0.512f, 0.512f, 0);
    const Vec2 low = camera.WorldToScreen(BoardUtils::GetWorldPositionFromLocation({0, 0}) - half);
    const Vec2 high = camera.WorldToScreen(BoardUtils::GetWorldPositionFromLocation({columns - 1, rows - 1}) + half);
    // The left margin equals the right one when both edges add up to the width of the window.
    EXPECT_NEAR(low.x + high.x, 1080, 0.1f);
    EXPECT_GT(low.x, settings.roomBeside - 0.1f);
    EXPECT_GT(low.y, settings.roomBelow - 0.1f);
    EXPECT_LT(high.y, 1920 - settings.roomAbove + 0.1f);
    // A board that fits keeps the camera size from the settings. One that would run into the
    // panels must get another size, so equality has to be false there.
    EXPECT_EQ(camera.size == settings.GetBoardCameraSpecificSettings(columns, rows).cameraSize, fits);
    // Centring from top to bottom is asked just of boards that fit; the others have to keep clear
    // of the panels, whose margins above and below may differ.
    if (fits) EXPECT_NEAR(low.y + high.y, 1920, 0.1f);
  }
}

TEST_F(EffectsBoardTest, ABoardOfAnyWidthHasItsCamera) {
  // An entry holds columns, rows, position and size. The width decides: 9 by 11 gets size 10 from
  // the first entry with 9 columns, although a later one matches the rows too. Four columns have
  // no entry and get size 9, that of the 8 column entry.
  BoardCameraSettings settings{{{8, 11, {1, 0, 0}, 9}, {9, 9, {2, 0, 0}, 10}, {9, 11, {3, 0, 0}, 11}}};
  EXPECT_EQ(settings.GetBoardCameraSpecificSettings(9, 11).cameraSize, 10);
  EXPECT_EQ(settings.GetBoardCameraSpecificSettings(4, 9).cameraSize, 9);
}

TEST_F(EffectsBoardTest, EveryRewardAndMissionHasASprite) {
  for (int type = 1; type <= 20; ++type) EXPECT_TRUE(RewardSpriteManager::GetRewardSprite(EventRewardType(type)));
  for (int type = 6; type <= 17; ++type) EXPECT_TRUE(RewardSpriteManager::GetMissionSprite(type));
  EXPECT_TRUE(RewardSpriteManager::GetMissionSprite(1003));
  // An id without a sprite gives an empty result and one error that names the id.
  EXPECT_FALSE(RewardSpriteManager::GetMissionSprite(18));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("18")));
}

}  // namespace
