/*
 * Follows single pieces through falling, being hit, being linked and turning into special pieces.
 * The fall tests call MoveUpdate themselves with a chosen frame time, so position and time can be
 * compared with the formula for an even acceleration; the others let the world run and look at set
 * moments. Signals are recorded to check what is announced and how often. Some tests change static
 * settings such as the zero delay or the instant link, and put them back at the end.
 */
#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardSettings.h"
#include "board/level/LevelManager.h"
#include "board/pool/PoolManager.h"
#include "engine/assets/Templates.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/sound/Sounds.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/SortingOrders.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "support/BoardTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr float Frame = 1.0f / 60;

class PiecesTest : public BoardTest {
 protected:
  // The two overloads are compared directly, the local height of a piece with the world height of
  // a row, so the pieces' parent must not shift or scale them.
  static float HeightOf(const Piece& piece) { return piece.GetTransform().LocalPosition().y; }
  static float HeightOf(int row) { return BoardUtils::GetWorldPositionFromLocation({0, row}).y; }

  // Hits a cell as the board does, and returns how often the hit was completed.
  int Hit(int x, int y, DamageType type, int damageId = 1) {
    int completed = 0;
    At(x, y).Hit(type, -1, damageId, Action<bool>(&Board(), [&completed] { ++completed; }));
    // Half a second gives a late or repeated completion the time to arrive while the counter still
    // exists.
    World->Run(0.5);
    return completed;
  }
};

TEST_F(PiecesTest, AFallIsTheSameAtAnyFrameRate) {
  for (const float frame : {1.0f / 240, 1.0f / 60, 1.0f / 20}) {
    Build({"G", ".", ".", "."});
    Piece& piece = PieceAt(0, 3);
    piece.MoveToLocation(At(0, 0), 0);
    // Rows are 1.024 apart and the distance fallen is PieceMoveSpeed times the time squared, so
    // three rows take the root of 3 * 1.024 / PieceMoveSpeed.
    const float duration = std::sqrt(3 * 1.024f / BoardSettings::PieceMoveSpeed);
    int landings = 0;
    float time = 0;
    // Runs 0.2 s past the landing, so that a second report of it would be counted.
    while (time < duration + 0.2f) {
      time += frame;
      const bool hasLanded = piece.MoveUpdate(frame);
      landings += hasLanded;
      // The formula holds only until the piece lands; from then on it rests exactly at the height
      // of its row.
      if (time < duration) {
        EXPECT_NEAR(HeightOf(piece), HeightOf(3) - time * time * BoardSettings::PieceMoveSpeed, 1e-4);
      }
      if (hasLanded) {
        // A landing is noticed by the first update after it, hence at most one frame late.
        EXPECT_NEAR(time, duration, frame + 1e-4f);
        EXPECT_EQ(HeightOf(piece), HeightOf(0));
      }
    }
    EXPECT_EQ(landings, 1);
    EXPECT_EQ(piece.PieceState, PieceState::Stationary);
  }
}

TEST_F(PiecesTest, ARetargetedFallContinues) {
  Build({"G", ".", ".", "."});
  Piece& piece = PieceAt(0, 3);
  piece.MoveToLocation(At(0, 2), 0);
  for (int i = 0; i < 6; ++i) piece.MoveUpdate(Frame);
  const float before = HeightOf(piece);
  piece.MoveToLocation(At(0, 0), 0);
  EXPECT_FALSE(piece.MoveUpdate(Frame));
  // Six frames towards the first target and one towards the second make 7/60 s, whose square is
  // 0.01361. The new target keeps the time already spent falling, so the piece does not slow down.
  EXPECT_NEAR(HeightOf(piece), HeightOf(3) - 0.01361f * BoardSettings::PieceMoveSpeed, 1e-3);
  EXPECT_LT(HeightOf(piece), before);

  piece.ResetMoveTweenTime();  // from rest
  piece.MoveToLocation(At(0, 0), 0);
  const float rest = HeightOf(piece);
  piece.MoveUpdate(Frame);
  // After the reset the first frame covers just what a fall from rest would.
  EXPECT_NEAR(rest - HeightOf(piece), Frame * Frame * BoardSettings::PieceMoveSpeed, 1e-4);
}

TEST_F(PiecesTest, AFallOfNoHeightLandsAtOnce) {
  Build({".", "G", "."});
  Piece& piece = PieceAt(0, 1);
  // Row 1 is where the piece already is and row 2 lies above it. Neither leaves a way down, so one
  // update puts it there, and without any squash.
  for (const int row : {1, 2}) {
    piece.MoveToLocation(At(0, row), 0);
    EXPECT_TRUE(piece.MoveUpdate(Frame));
    EXPECT_EQ(HeightOf(piece), HeightOf(row));
    EXPECT_EQ(piece.GetTransform().LocalScale(), Vec3(1, 1, 1));
  }
}

TEST_F(PiecesTest, ADelayTakesOnlyItsPartOfTheFrame) {
  BoardSettings::UseZeroDelay = false;
  Build({"G", ".", "."});
  Piece& piece = PieceAt(0, 2);
  piece.MoveToLocation(At(0, 0), 0.15f);
  piece.MoveUpdate(0.1f);
  EXPECT_EQ(HeightOf(piece), HeightOf(2));
  piece.MoveUpdate(0.1f);
  // The delay of 0.15 s uses up the first update and half of the second; the remaining 0.05 s
  // already count as falling.
  EXPECT_NEAR(HeightOf(piece), HeightOf(2) - 0.05f * 0.05f * BoardSettings::PieceMoveSpeed, 1e-4);
  // The setting is static and would stay changed after this test.
  BoardSettings::UseZeroDelay = true;
}

TEST_F(PiecesTest, WhetherAPieceTakesAHitDependsOnItsState) {
  Build({"GG"});
  Piece& piece = PieceAt(0, 0);
  struct Case {
    PieceState state;
    // Whether a colour blaster has marked the cell. A marked piece refuses the bomb and waits for
    // the blaster.
    bool isReserved;
    DamageType type;
    bool accepts;
  };
  for (const Case& c : std::vector<Case>{{PieceState::Stationary, false, DamageType::SpecialPieceBomb, true},
                                         {PieceState::Stationary, false, DamageType::NearbyRed, false},
                                         {PieceState::Stationary, true, DamageType::SpecialPieceBomb, false},
                                         {PieceState::Stationary, true, DamageType::SpecialPieceColorBlaster, true},
                                         {PieceState::Linking, false, DamageType::SpecialPieceBomb, false},
                                         {PieceState::Linking, false, DamageType::Link, true},
                                         {PieceState::Merging, false, DamageType::SpecialPieceColorBlaster, false},
                                         {PieceState::Teleporting, false, DamageType::Link, false}}) {
    // One piece serves all the cases, so both its state and the mark are set anew each time.
    piece.UpdatePieceState(c.state);
    At(0, 0).SetIsTargetedFromColorBlaster(c.isReserved);
    EXPECT_EQ(piece.CanTakeDamage(c.type, 1, false), c.accepts)
        << static_cast<int>(c.state) << " " << static_cast<int>(c.type);
  }
}

TEST_F(PiecesTest, AHitIsCompletedOnceAndAnnounced) {
  Build({"GGb"});
  std::vector<std::string> said;
  Signals::Get<ItemExploded>().AddListener(
      &Board(), [&said](int id, int, DamageType, const Vec3&) { said.push_back("exploded " + std::to_string(id)); });
  Signals::Get<PieceDamagedByLink>().AddListener(
      &Board(), [&said](Vec2Int at, int, int) { said.push_back("linked " + std::to_string(at.x)); });
  // The Ref keeps hold of the piece after it has left its cell, so its pool flag can still be
  // read.
  const Ref<Piece> piece = PieceAt(0, 0);
  EXPECT_EQ(Hit(0, 0, DamageType::Link), 1);
  EXPECT_TRUE(piece->IsInPool);
  EXPECT_THAT(Rows(), ElementsAre(".Gb"));
  EXPECT_EQ(Hit(0, 0, DamageType::Link), 1);  // the cell is empty by now
  EXPECT_EQ(Hit(1, 0, DamageType::SpecialPieceBomb), 1);
  EXPECT_EQ(Hit(2, 0, DamageType::SpecialPieceRocketVertical), 1);
  // Three entries start with exploded for four hits, since the hit on the empty cell announces
  // nothing. Only the link adds a second message, and it comes after the first.
  EXPECT_THAT(said, ElementsAre("exploded 1001", "linked 0", "exploded 1001", "exploded 1009"));
  EXPECT_THAT(Rows(), ElementsAre("..."));
  EXPECT_EQ(At(2, 0).OccupiedCount, 0);
}

TEST_F(PiecesTest, APieceDestroyedWhileFallingReleasesItsLandingCell) {
  Build({"G", ".", "."});
  Board().Shift();
  World->Run(0.05);
  // While it falls, the piece still belongs to its old cell at row 2 and keeps the landing cell
  // reserved.
  EXPECT_TRUE(At(0, 0).IsTargetedFromCell);
  Piece& piece = PieceAt(0, 2);
  piece.SetHealth(0, false);
  // Freeing the old cell removes the dead piece and must also drop the reservation below, or
  // nothing could land there.
  piece.CurrentBoardCell->FreeBoardCell();
  EXPECT_FALSE(At(0, 0).IsTargetedFromCell);
  EXPECT_TRUE(At(0, 0).IsEmpty());
}

TEST_F(PiecesTest, ALinkLeavesASpecialPiece) {
  int created = 0;
  Signals::Get<SpecialPieceCreated>().AddListener(&Board(), [&created] { ++created; });
  for (const bool isInstant : {false, true}) {
    RemoteConfigs::LinkInstantDestroy = isInstant;
    Build({"RRR"});
    Piece& piece = PieceAt(2, 0);
    piece.GetTransform().SetLocalScale({1.04f, 0.96f, 1});  // it has just landed
    piece.StartAddedToLinkAnim(0);
    piece.CreateSpecialPieceFromLink(PieceType::Bomb, 1, -1);
    // The counter runs on through both rounds: 1 after the first and 2 after the instant one.
    EXPECT_EQ(created, isInstant ? 2 : 1);
    EXPECT_EQ(piece.GetPieceType(), PieceType::Bomb);  // at once, although the old sprite is still shrinking
    EXPECT_TRUE(piece.IsSpecial);
    EXPECT_TRUE(piece.IsSpineControllerNull());
    // The skeleton appears between 0.35 and 0.45 s, or between 0.15 and 0.25 s when links destroy
    // at once. The check before and the one after enclose that moment.
    World->Run(isInstant ? 0.15 : 0.35);
    EXPECT_TRUE(piece.IsSpineControllerNull());
    World->Run(0.1);
    ASSERT_FALSE(piece.IsSpineControllerNull());
    const Engine::Renderer& skeleton = *piece.SpineController->GetSkeletonMeshRenderer();
    // The skeleton ignores the mask while it appears and obeys it once the change is over.
    EXPECT_EQ(skeleton.maskMode, Engine::MaskMode::Ignore);
    World->Run(0.6);
    EXPECT_EQ(skeleton.maskMode, Engine::MaskMode::VisibleOutside) << "it would fall in front of the frame";
    EXPECT_EQ(piece.GetTransform().LocalScale(), Vec3(1, 1, 1));
  }
  RemoteConfigs::LinkInstantDestroy = false;
}

TEST_F(PiecesTest, AnInterruptedChangeShowsNoSkeleton) {
  for (const auto& [interrupt, hasFigure] : std::vector<std::pair<PieceChangeAnimInterruptType, bool>>{
           {PieceChangeAnimInterruptType::Explode, false}, {PieceChangeAnimInterruptType::Merge, true}}) {
    Build({"RRR"});
    Piece& piece = PieceAt(1, 0);
    piece.ChangeToSpecialPieceTypeWithAnimation(PieceType::RocketVertical, {.IsFromAnotherSpecial = true});
    piece.FinishPieceTypeChangeTween(interrupt);
    // NE between the null check and hasFigure means that a skeleton exists exactly when one is
    // expected.
    EXPECT_NE(piece.IsSpineControllerNull(), hasFigure);
    // Longer than the change would have taken, so a leftover of the stopped animation would show
    // up here.
    World->Run(2);
    EXPECT_NE(piece.IsSpineControllerNull(), hasFigure);
  }
}

TEST_F(PiecesTest, APieceThatIsRemovedDuringItsChangePlaysNoCreationSound) {
  Engine::Sounds::Current().isSilent = true;
  Engine::Templates::Find("guidance/AudioManager")->Copy();
  for (const bool isRemoved : {true, false}) {
    Build({"RRRR"});
    // Lets the new board come to rest before the audible sounds are counted.
    World->Run(0.5);
    const std::size_t before = Engine::Sounds::Current().Audible().size();
    PieceAt(0, 0).ChangeToSpecialPieceTypeWithAnimation(PieceType::Bomb, {});
    if (isRemoved) Remove(0, 0);
    // RunUntil returns true when a new sound starts within 2 s. The round in which the piece stays
    // proves that the sound would be heard at all.
    EXPECT_NE(World->RunUntil([before] { return Engine::Sounds::Current().Audible().size() > before; }, 2), isRemoved);
  }
}

TEST_F(PiecesTest, APieceThatSurvivesALinkReturnsToItsIdleState) {
  Build({"RRR"});
  Piece& piece = PieceAt(1, 0);
  const Transform& container = piece.visualContainer->GetTransform();
  // The container has a scale of its own, so the link size is checked as 1.27 times this one and
  // not against 1.
  const float scale = container.LocalScale().x;
  piece.UpdatePieceState(PieceState::Linking);
  piece.ChangeSelectedState(true, true, false);
  piece.StartAddedToLinkAnim(0);
  World->Run(0.4);
  EXPECT_NEAR(container.LocalScale().x, scale * 1.27f, 1e-4);
  piece.StopAddedToLinkAnim(false, PieceState::Stationary, 0);
  piece.UpdatePieceState(PieceState::Stationary);
  piece.ChangeSelectedState(false, true, true);
  World->Run(0.4);
  EXPECT_NEAR(container.LocalScale().x, scale, 1e-4);
  EXPECT_EQ(piece.GetTransform().LocalScale(), Vec3(1, 1, 1));
  // Being selected changes more than the size: the sorting order and the mask must return as well,
  // or the piece would be drawn in the wrong layer.
  EXPECT_EQ(piece.GetCellSortingOrder(), SortingOrders().piece);
  EXPECT_EQ(piece.visualSpriteRenderer->maskMode, Engine::MaskMode::VisibleOutside);
}

TEST_F(PiecesTest, APieceThatIsTurnedIntoAnotherCountsAsExploded) {
  const struct {
    std::function<void(Piece&)> Announce;
    DamageType Type;
    // Boosters report the old piece when they announce the change, the other two during the change
    // itself.
    bool CountsAtOnce;
  } cases[] = {
      {[](Piece& piece) { piece.PieceTypeIsChangedByBoosters(false); }, DamageType::None, true},
      {[](Piece& piece) { piece.PieceTypeIsChangedByPropeller(); }, DamageType::SpecialPiecePropeller, false},
      {[](Piece& piece) { piece.PieceTypeIsChangedByColorBlaster(PieceType::Bomb); },
       DamageType::SpecialPieceColorBlaster, false},
  };
  using Count = std::tuple<int, int, DamageType>;
  for (const auto& c : cases) {
    Build({"R"});
    std::vector<Count> counted;
    // A new owner for each round ties the listener to this round's list.
    Tracked owner;
    Signals::Get<ItemExploded>().AddListener(
        &owner, [&](int id, int damageId, DamageType type, Vec3) { counted.emplace_back(id, damageId, type); });
    c.Announce(PieceAt(0, 0));
    PieceAt(0, 0).ChangeToSpecialPieceTypeWithAnimation(PieceType::Bomb, {});
    EXPECT_EQ(counted.size(), c.CountsAtOnce ? 1u : 0u);
    World->Run(0.25);
    // Counted once and with the id of the red piece, although the cell holds a bomb by then.
    EXPECT_THAT(counted, ElementsAre(Count(static_cast<int>(PieceType::Red), -1, c.Type)));
  }
}

}  // namespace
