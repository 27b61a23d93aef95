/*
 * Particles are emitted from bare systems and from the game's own effects, and the number alive is
 * compared with what rates, bursts, distances or link lengths predict. Playing a group yields an
 * id, with which that one emission can be stopped or resized while others in the same system go
 * on. ParticleManager finds effects by kind, piece or direction and also counts active bombs,
 * which hold back the signal that the board has settled. Link signals sent before an effect is
 * played decide how large its burst is.
 */
#include "board/effects/particles/ParticleManager.h"
#include "board/effects/particles/ParticleSystemEmitter.h"
#include "board/items/PieceMeta.h"
#include "board/items/ThemeManager.h"
#include "board/pieces/Piece.h"
#include "engine/assets/Templates.h"
#include "engine/input/Touches.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/SortingOrders.h"
#include "foundation/signals/BoardSignals.h"
#include "support/PlayTest.h"

using testing::ElementsAre;

namespace {

constexpr float FrameTime = 1.0f / 60;

class EffectsEmitterTest : public GameTest {
 protected:
  // An effect with one particle system and its emitter.
  Engine::ParticleSystem& Make() {
    Object& effect = Object::New("effect");
    auto& system = effect.Add<Engine::ParticleSystem>();
    // Longer than the tests run, so no particle dies of age and Count gives the number emitted so
    // far.
    system.startLifetime = 100;
    return system;
  }
  static MultipleParticleSystemParent& Group(Engine::ParticleSystem& system) {
    return system.GetObject().Add<MultipleParticleSystemParent>();
  }
};

TEST_F(EffectsEmitterTest, EmissionCountFollowsTheRateAtAnyFrameRate) {
  for (const float frame : {1.0f / 240, 1.0f / 60, 1.0f / 10})
    for (const float rate : {2.0f, 55.0f, 400.0f}) {
      auto& system = Make();
      system.looping = true;
      system.emission.rateOverTime = rate;
      Group(system).Play(nullptr, {});
      World->Run(2, frame);
      // The tolerance is one particle for rounding plus what one frame emits: 800 give or take 41
      // for a rate of 400 in frames of a tenth of a second. At a rate of 2 and 240 frames a
      // second, a frame is worth less than a hundredth of a particle, so fractions must be carried
      // over between frames.
      EXPECT_NEAR(system.Count(), 2 * rate, 1 + rate * frame) << rate << " a second in frames of " << frame;
    }
}

TEST_F(EffectsEmitterTest, IdleEffectsOfObstaclesLieBehindCloudsAndCurtains) {
  const SortingOrders orders;
  for (const char* name :
       {"cloudMakerIdle", "soil1HpIdle", "tntDynamiteIdle", "vault3HpIdle", "vaultReward", "propellerSpawner1HpIdle",
        "propellerSpawner2HpIdle", "rocketSpawner1HpIdle", "rocketSpawner2HpIdle", "lightPanelLightPiece0HpIdle",
        "lightPanelLightPiece1HpIdle", "lightPanelLightPiece2HpIdle"}) {
    // Copies the real template, so the orders checked are those that the game uses.
    Object& effect = Engine::Templates::Find(Format("particles/{}Particle", name))->Copy();
    const auto systems = effect.GetAllInChildren<Engine::ParticleSystem>();
    // Without this, an effect that has no particle system would pass the loop below unchecked.
    EXPECT_FALSE(systems.empty()) << name;
    for (const auto& system : systems)
      EXPECT_TRUE(system->order > orders.obstacleFront && system->order < orders.cloud) << name;
  }
}

TEST_F(EffectsEmitterTest, EmissionsAtSeveralPositionsStopIndependently) {
  auto& system = Make();
  system.looping = true;
  // Each emission adds 10 particles a second, so two of them make about 20 in the first second.
  system.emission.rateOverTime = 10;
  auto& group = Group(system);
  Object& target = Object::New("target");
  target.GetTransform().SetPosition({5, 0, 0});
  const int first = group.Play(&target.GetTransform(), {1, 0, 0});
  const int second = group.Play(nullptr, {-3, 0, 0});
  EXPECT_NE(first, second);
  World->Run(1);
  const int both = system.Count();
  EXPECT_NEAR(both, 20, 2);
  // With false, the emission ends but its particles stay. Only the second one adds its 10 during
  // the next second.
  group.Stop(first, false);
  World->Run(1);
  EXPECT_NEAR(system.Count(), both + 10, 1);
  // With true, the particles go at once, including those left over from the first emission.
  group.Stop(second, true);
  EXPECT_EQ(system.Count(), 0);
  World->Run(1);
  EXPECT_EQ(system.Count(), 0);

  // An emission ends with its target.
  group.Play(&target.GetTransform(), {});
  World->Run(0.5);
  target.DestroyNow();
  // Counted after the target is gone: what was emitted remains, but nothing may be added.
  const int left = system.Count();
  World->Run(1);
  EXPECT_EQ(system.Count(), left);
}

TEST_F(EffectsEmitterTest, BurstsFireOnceAndInOrder) {
  auto& system = Make();
  system.emission.bursts = {{0, 3}, {0.5f, 4}};
  // The delay shifts both bursts, to 0.2 s and 0.7 s. The samples at 0, 0.3, 0.6 and 0.9 s
  // therefore see 0, 3, 3 and 7 particles.
  system.startDelay = 0.2f;
  Group(system).Play(nullptr, {});
  std::vector<int> counts;
  for (int i = 0; i < 4; ++i) {
    counts.push_back(system.Count());
    World->Run(0.3);
  }
  EXPECT_THAT(counts, ElementsAre(0, 3, 3, 7));
  // The system does not loop, so neither burst may come again.
  World->Run(3);
  EXPECT_EQ(system.Count(), 7);
}

TEST_F(EffectsEmitterTest, EmitsOverDistanceAlongTheTargetsPath) {
  auto& system = Make();
  system.looping = true;
  system.emission.rateOverDistance = 4;  // one each quarter of a unit
  Object& target = Object::New("target");
  Group(system).Play(&target.GetTransform(), {});
  for (int i = 1; i <= 100; ++i) {  // each step is shorter than the distance between two particles
    // The path is 10 units long in the end, which makes 40 particles at 4 a unit. One step is
    // worth only 0.4 of a particle, so the distance has to add up across frames.
    target.GetTransform().SetPosition({0.1f * static_cast<float>(i), 0, 0});
    World->Step(FrameTime);
  }
  EXPECT_NEAR(system.Count(), 40, 2);
}

TEST_F(EffectsEmitterTest, OnlyEmissionsWithVariablesCanBeResized) {
  auto& system = Make();
  system.looping = system.prewarm = true;
  // One particle in 100 seconds: prewarming supplies the first, and no second one is due while the
  // test runs. A count above 1 would mean that resizing had emitted another.
  system.emission.rateOverTime = 0.01f;
  auto& group = Group(system);
  const ChangeableVariables size{2.0f};
  const int id = group.Play(nullptr, {}, &size);
  EXPECT_EQ(system.Count(), 1);  // at once
  World->Run(0.5);
  group.ChangeSize(id, 3, false, 0.2f, Engine::Ease::Linear);
  World->Run(0.5);
  EXPECT_EQ(system.Count(), 1);  // the same one, larger
  group.Stop(id, true);
  const int fixed = group.Play(nullptr, {}, &size, true);
  group.ChangeSize(fixed, 3, false, 0, Engine::Ease::Linear);
  // The stop above emptied the system, so this is the prewarmed particle of the new emission, and
  // the resize has added none.
  EXPECT_EQ(system.Count(), 1);
}

class EffectsParticlesTest : public PlayTest {};

TEST_F(EffectsParticlesTest, ReturnsAnEffectForEachColourAndKind) {
  // A bomb has no colour of its own, and both the hint and the splash lookup answer with the same
  // highlight effect for it.
  const struct {
    ParticleManager::Group Found;
    const char* Name;
  } cases[] = {
      {ParticleManager::GetColoredPieceHintParticle(PieceType::Blue), "bluePieceHintParticle"},
      {ParticleManager::GetColoredPieceHintParticle(PieceType::Bomb), "hintHighlightParticle"},
      {ParticleManager::GetPieceColorBlasterParticle(PieceType::ColorBlasterCoin),
       "coinPieceColorBlasterParticleSystem"},
      {ParticleManager::GetRoadBlockTopDestroyParticle(Direction::Top), "roadBlockTopUDestroyParticle"},
      {ParticleManager::GetRoadBlockAdditionalDamageParticle(Direction::Left), "roadBlockLAdditionalDamageParticle"},
      {ParticleManager::GetLightPanelLightPieceIdleParticle(0), "lightPanelLightPiece0HpIdleParticle"},
      {ParticleManager::GetPaintBucketSplashParticle(PieceType::Bomb), "hintHighlightParticle"}};
  for (const auto& [found, name] : cases) {
    ASSERT_TRUE(found) << name;
    EXPECT_EQ(found->GetObject().Name(), name);
  }
  // A diagonal direction, a light piece index past 2 and a plain blue piece have no effect here,
  // which gives an empty group.
  EXPECT_FALSE(ParticleManager::GetRoadBlockTopDestroyParticle(Direction::LeftTop));
  EXPECT_FALSE(ParticleManager::GetLightPanelLightPieceIdleParticle(3));
  EXPECT_FALSE(ParticleManager::GetPieceColorBlasterParticle(PieceType::Blue));
  EXPECT_EQ(ParticleManager::GetParticle(-5), nullptr);
  // This is the only error expected, so the empty groups above must not have logged any.
  EXPECT_THAT(TakeErrors(), ElementsAre("ParticleSystem is not created before request for instanceID : -5"));
}

TEST_F(EffectsParticlesTest, ABombKeepsTheBoardFromSettling) {
  Start("DL1");
  ASSERT_TRUE(Wait());
  int settled = 0;
  Signals::Get<AllColumnsAreStabilized>().AddListener(&Board(), [&settled] { ++settled; });
  ParticleManager::GetBombParticle(1);
  // There is no effect for 7, yet the request counts as an active bomb. That is why two returns
  // are needed below before none is active.
  EXPECT_FALSE(ParticleManager::GetBombParticle(7));
  // The columns are checked while bombs are active, so no signal may be sent yet. The return of
  // the last bomb has to make up for it.
  Board().CheckForAllColumnsStabilization();
  ParticleManager::ReturnBombParticle();
  EXPECT_TRUE(ParticleManager::IsAnyBombActive());
  EXPECT_EQ(settled, 0);
  ParticleManager::ReturnBombParticle();
  EXPECT_FALSE(ParticleManager::IsAnyBombActive());
  EXPECT_EQ(settled, 1);

  // Left active on purpose, so that starting the next level has a bomb to forget.
  ParticleManager::GetBombParticle(0);
  Start("DL1");
  EXPECT_FALSE(ParticleManager::IsAnyBombActive());  // the previous level's bomb is forgotten
}

TEST_F(EffectsParticlesTest, OnlyTheLongestLinksEmitStars) {
  Start("DL1");
  ASSERT_TRUE(Wait());
  const auto burst = ParticleManager::GetParticle(Engine::Templates::Find("particles/items/RedDestroy")->Id());
  const auto count = [&](const char* part) {
    return burst->GetObject().Find(part)->Get<Engine::ParticleSystem>()->Count();
  };
  // Larger bursts need both the setting and a long link: 12 pieces give 14 chips and 5 stars with
  // it, but the usual 7 and 0 without it, as do 3 pieces with it.
  const struct {
    bool IsOn;
    std::size_t Link;
    int Chips, Stars;
  } cases[] = {{false, 12, 7, 0}, {true, 12, 14, 5}, {true, 3, 7, 0}};
  for (const auto& [isOn, link, chips, stars] : cases) {
    RemoteConfigs::VariableBasicPieceDestroyAnimsActive = isOn;
    // The same piece is repeated, because only the length of the link matters here.
    const std::vector<Ref<Piece>> pieces(link, BoardUtils::AllBoardCells.front()->Piece());
    Signals::Get<LinkStackChanged>().Dispatch(pieces, true);
    Signals::Get<LinkFinished>().Dispatch();
    burst->Play(nullptr, {});
    EXPECT_EQ(count("chips"), chips) << link;
    EXPECT_EQ(count("extras"), stars) << link;
    // Lets the particles die out, or they would be added to the next case's counts.
    World->Run(1);
  }
}

TEST_F(EffectsParticlesTest, EachLinkedPieceGlowsInEveryFrame) {
  Start("DL1");
  ASSERT_TRUE(Wait());
  std::vector<Vec2Int> way = AutoPlayer::FindLongestLink();
  // The way back below reads the third cell from the end.
  ASSERT_GE(way.size(), 3u);
  const auto glow = ParticleManager::GetParticle(
      BoardUtils::TryGetBoardCellFromLocation(way[0])->Piece()->PieceMeta()->selectedParticle->Id());
  // A link A, B, C becomes A, B, C, B, A, so the stack shrinks again at the end.
  way.insert(way.end(), {way[way.size() - 2], way[way.size() - 3]});  // and two steps back
  auto& touches = World->Get<Engine::Touches>();
  touches.Press(AutoPlayer::PlaceOf(way[0]));
  for (const Vec2Int cell : way) {
    touches.Move(AutoPlayer::PlaceOf(cell));
    for (int frame = 0; frame < 5; ++frame) {
      World->Step(FrameTime);
      // Checked after every single frame: a glow may neither come late when a piece is linked nor
      // linger when it is unlinked.
      ASSERT_EQ(glow->GetObject().Get<Engine::ParticleSystem>()->Count(), std::ssize(BoardLinkController::LinkStack));
    }
  }
}

TEST_F(EffectsParticlesTest, LongLinksBurstLarger) {
  auto data = std::make_shared<BasicPieceDestroyParticleData>();
  // The keys are upper limits of link lengths and the values are factors. Links of up to 5 get a
  // size of 0.5 * 2 = 1 and a burst of 4 * 1 = 4; a link of 6 gets 0.5 * 3 = 1.5 and 4 * 2 = 8. A
  // link of 12 exceeds the last key and still uses its entry.
  data->intervalParticleDictionary = {{5, {.startSize = 2, .burstAmount = 1}},
                                      {10, {.startSize = 3, .burstAmount = 2}}};
  Object& effect = Object::New("effect");
  auto& system = effect.Add<Engine::ParticleSystem>();
  system.startSize = 0.5f;
  system.emission.bursts = {{0, 4}};
  auto& variable = effect.Add<BasicPieceDestroyParticle>();
  variable.rootParticle = effect;
  variable.Initialize(data);
  const struct {
    int Link;
    // The last case goes back to 5 after 12, which shows that factors apply to the system's first
    // values and do not pile up.
    float Size, Burst;
  } cases[] = {{3, 1, 4}, {5, 1, 4}, {6, 1.5f, 8}, {12, 1.5f, 8}, {5, 1, 4}};
  for (const auto& [link, size, burst] : cases) {
    variable.Configure(link);
    EXPECT_EQ(system.startSize.Multiplier(), size) << link;
    EXPECT_EQ(system.emission.bursts[0].count.Multiplier(), burst) << link;
  }
}

}  // namespace
