/*
 * Drives particle systems through the engine's world and checks what can be counted, what the
 * frames allocate, what templates set and what is drawn. The tests put systems on new objects,
 * change their fields, start them and advance the world by chosen frame lengths before they look
 * at the result. The fields are set before Play, since bursts at time zero and prewarming take
 * effect at the start. The last part draws one system of each kind with a fixed random seed and
 * compares the window with a stored picture.
 */
#include "engine/assets/Templates.h"
#include "engine/base/Random.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/draw/Camera.h"
#include "engine/particles/ParticleGraphic.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/particles/Particles.h"
#include "support/Allocations.h"
#include "support/AssetFolder.h"
#include "support/PictureTest.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

ParticleSystem& AddSystem(Vec3 place = {}, Object* parent = nullptr) {
  ParticleSystem& system = Object::New("effect", parent).Add<ParticleSystem>();
  system.GetTransform().SetLocalPosition(place);
  return system;
}

class ParticlesTest : public EngineTest {};

// The expected counts rest on the defaults of a system, which here emits for 1 s and whose
// particles live for 1 s. At 10 per second, "over time" has 5 after 0.5 s and 10 after 1 s. After
// 1.5 s only the 5 born in the second half remain, and after 2.5 s none.
TEST_F(ParticlesTest, ParticleCountsDoNotDependOnTheFrameLength) {
  struct Case {
    const char* Name;
    void (*Set)(ParticleSystem& system);
    std::vector<int> Counts;  // after 0.5, 1, 1.5 and 2.5 s
  } const cases[] = {
      {"over time", [](auto& s) { s.emission.rateOverTime = 10; }, {5, 10, 5, 0}},
      {"looping",
       [](auto& s) {
         s.emission.rateOverTime = 10;
         s.looping = true;
       },
       {5, 10, 10, 10}},
      {"later",
       [](auto& s) {
         s.emission.rateOverTime = 10;
         s.startDelay = 0.5f;
       },
       {0, 5, 10, 0}},
      {"prewarmed",
       [](auto& s) {
         s.emission.rateOverTime = 10;
         s.looping = s.prewarm = true;
       },
       {10, 10, 10, 10}},
      {"twice as fast",
       [](auto& s) {
         s.emission.rateOverTime = 10;
         s.simulationSpeed = 2;
       },
       {10, 0, 0, 0}},
      {"bursts",
       [](auto& s) {
         // The burst at 1 s lies exactly on the end of the duration and still counts. After 1 s
         // the first 3 have died, which leaves 4 + 5 = 9, and these are still there after 1.5 s
         // because the older ones live until 1.7 s.
         s.emission.bursts = {{0, 3}, {0.7f, 4}, {1, 5}};
       },
       {3, 9, 9, 0}},
      {"one burst per loop",
       [](auto& s) {
         // With loops of 0.5 s the bursts come at 0.2, 0.7, 1.2, 1.7 and 2.2 s. The long lifetime
         // keeps them all, so the count after 2.5 s is 5 * 3 = 15.
         s.emission.bursts = {{0.2f, 3}};
         s.duration = 0.5f;
         s.looping = true;
         s.startLifetime = 10;
       },
       {3, 6, 9, 15}},
      {"limited by maxParticles",
       [](auto& s) {
         s.emission.bursts = {{0, 300}};
         s.maxParticles = 20;
       },
       {20, 0, 0, 0}},
      {"switched off",
       [](auto& s) {
         s.emission.rateOverTime = 10;
         s.emission.isOn = false;
       },
       {0, 0, 0, 0}},
  };
  // Both frame lengths must give the same counts, so births and deaths have to follow the time
  // that has passed and not the number of frames.
  for (const float frame : {1.0f / 60, 0.05f})
    for (const Case& c : cases) {
      SCOPED_TRACE(c.Name);
      ParticleSystem& system = AddSystem();
      c.Set(system);
      system.Play();
      std::vector<int> counts;
      // These are waits between the looks, not moments: they add up to 0.5, 1, 1.5 and 2.5 s.
      for (const double wait : {0.5, 0.5, 0.5, 1.0}) {
        World->Run(wait, frame);
        counts.push_back(system.Count());
      }
      EXPECT_EQ(counts, c.Counts);
      // All cases share one world, so a system that stayed would be simulated along with those of
      // the later cases.
      system.GetObject().DestroyNow();
    }
}

TEST_F(ParticlesTest, AMovingSystemEmitsOverDistance) {
  ParticleSystem& system = AddSystem();
  system.emission.rateOverDistance = 4;
  system.looping = true;
  system.startLifetime = 10;
  system.Play();
  // One step at the starting place comes first, so that the distance is measured from there.
  World->Step(0.1f);
  for (int i = 1; i <= 10; ++i) {
    system.GetTransform().SetPosition({static_cast<float>(i) * 0.3f, 0, 0});
    World->Step(0.1f);
  }
  // Ten moves of 0.3 make 3 units, and 4 particles per unit make 12. A single move is worth 1.2
  // particles, so the fractions must be carried from frame to frame. The lifetime of 10 s keeps
  // the first ones in the count.
  EXPECT_EQ(system.Count(), 12);

  // Scaled to nothing, it emits none. Scaled to nearly nothing, it emits as many as it may have.
  system.GetTransform().SetLocalScale({0, 0, 0});
  system.GetTransform().SetPosition({0, 0, 0});
  World->Step(0.1f);
  EXPECT_EQ(system.Count(), 12);
  // The same move of 3 units is now enormous in proportion to the system's scale, so the number
  // wanted has to be limited to maxParticles.
  system.GetTransform().SetLocalScale({1e-30f, 1e-30f, 1});
  system.GetTransform().SetPosition({3, 0, 0});
  World->Step(0.1f);
  EXPECT_EQ(system.Count(), system.maxParticles);
}

TEST_F(ParticlesTest, EmittedParticlesLiveWhileTheSystemIsNotPlaying) {
  ParticleSystem& system = AddSystem();
  system.Emit({{3, 4, 0}, 2.0f, 90.0f}, 7);
  system.Emit(2);
  World->Run(0.5);
  EXPECT_EQ(system.Count(), 9);
  EXPECT_FALSE(system.IsPlaying());
  EXPECT_TRUE(system.IsAlive());
  // By now 1.1 s have passed, more than the default lifetime. With its last particle gone the
  // system must no longer count as awake, although it was never played or stopped.
  World->Run(0.6);
  EXPECT_EQ(system.Count(), 0);
  EXPECT_EQ(Particles::Current().AwakeCount(), 0);
  system.Emit(5);
  system.GetObject().SetActive(false);
  EXPECT_EQ(system.Count(), 0);
  // On an inactive object neither Emit nor Play may bring the system to life.
  system.Emit(5);
  system.Play();
  EXPECT_FALSE(system.IsAlive());
}

TEST_F(ParticlesTest, PlaysStopsAndPausesWithItsChildren) {
  ParticleSystem& outer = AddSystem();
  ParticleSystem& inner = AddSystem({}, &outer.GetObject());
  outer.emission.rateOverTime = inner.emission.rateOverTime = 10;
  outer.looping = inner.looping = true;
  outer.Play();
  World->Run(0.5);
  outer.Pause();
  // A paused system keeps its particles without ageing them: 3 s would otherwise outlast their
  // lifetime of 1 s. After Play the count goes on from 5 to 7 in 0.2 s.
  World->Run(3);
  EXPECT_EQ(inner.Count(), 5);
  EXPECT_FALSE(inner.IsPlaying());
  outer.Play();
  World->Run(0.2);
  EXPECT_EQ(inner.Count(), 7);
  // With false the call leaves the children alone. The outer system stops emitting but keeps the 7
  // particles it has.
  outer.Stop(false);
  EXPECT_TRUE(inner.IsPlaying());
  EXPECT_EQ(outer.Count(), 7);
  // Pausing and clearing a system that was already stopped must not keep a later Play from
  // starting it again.
  outer.Pause();
  outer.Clear();
  outer.Play();
  EXPECT_TRUE(outer.IsPlaying());
  outer.StopAndClear();
  EXPECT_FALSE(inner.IsAlive());
}

TEST_F(ParticlesTest, ASteadyFrameAllocatesNothing) {
  Object::New("camera").Add<Camera>();
  ParticleSystem& system = AddSystem();
  system.emission.rateOverTime = 100;
  system.looping = true;
  system.look = ParticleLook::WithTrail;
  system.Play();
  // These 3 s are the warm-up. At 100 per second and a lifetime of 1 s the number of particles
  // levels off after the first second, so by the end the buffers for particles, trails and drawing
  // have reached their size.
  for (int i = 0; i < 150; ++i) {
    World->Step(0.02f);
    Drawing::Current().Collect();
  }
  // Counting begins where this object is made, so it has to stand after the warm-up.
  const Allocations allocations;
  for (int i = 0; i < 20; ++i) {
    World->Step(0.02f);
    Drawing::Current().Collect();
  }
  EXPECT_EQ(allocations.Count(), 0);
}

TEST_F(ParticlesTest, TemplatesSetAndOverrideAllKindsOfFields) {
  AssetFolder assets;
  assets.Write("templates/Puff.json", R"({"name": "Puff", "components": [{"type": "ParticleSystem", "fields": {
    "order": 5, "material": "Additive", "emission": {"rateOverTime": [1, 2], "bursts": [{"count": 4}]},
    "shape": {"kind": "Circle", "radius": 2}, "space": "Custom", "customSpace": "@", "startSizeY": 3,
    "startSize": {"curve": "linear", "times": 2}, "startSpeed": [[0, 1], [1, 3]], "look": "Stretched",
    "startColor": ["#ff0000", "#0000ff"], "colorOverLifetime": [[0, "#ffffff"], [1, "#ffffff00"]]}}]})");
  // The second template changes single fields of the first. Its emission names only rateOverTime,
  // so the burst of 4 must survive, while the one colour replaces the pair. The misspelt last
  // field is reported and does not spoil the rest.
  assets.Write("templates/RedPuff.json", R"({"template": "Puff", "ParticleSystem.startColor": "#ff0000",
    "ParticleSystem.emission": {"rateOverTime": 0}, "ParticleSystem.startColour": 1})");
  const Object& copy = Templates::Find("RedPuff")->Copy();
  const ParticleSystem& system = *copy.Get<ParticleSystem>();
  EXPECT_EQ(system.startColor, ParticleColor(Color{1, 0, 0, 1}));
  EXPECT_TRUE(system.emission.rateOverTime.IsZero());
  EXPECT_EQ(system.emission.bursts.at(0).count, 4);
  // A linear curve times 2 gives 0.5 * 2 = 1 halfway.
  EXPECT_EQ(system.startSize.At(0.5f, 0), 1);
  EXPECT_EQ(system.startSpeed.At(1, 0), 3);
  EXPECT_EQ(system.startSizeY->High(), 3);
  EXPECT_EQ(system.colorOverLifetime.At(0.5f), Color::White.WithAlpha(0.5f));
  // In a template "@" stands for the object itself, so the reference must lead to the copy and not
  // to the template's own object.
  EXPECT_EQ(system.customSpace, &copy);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("startColour")));
}

// Code that plays an effect only waits for its end, so an effect that emits nothing would go unnoticed.
TEST_F(ParticlesTest, EveryTemplateEmitsParticlesAndEnds) {
  Canvas& canvas = Object::New("canvas").Add<Canvas>();
  canvas.SetCamera(Object::New("camera").Add<Camera>());
  const std::vector<std::string> templates = Templates::List("particles");
  // Without this an empty list would let the loop below pass without testing anything.
  EXPECT_GT(templates.size(), 200u);
  for (const std::string& path : templates) {
    const Object& prototype = *Templates::Find(path);
    const bool isForScreens = prototype.Get<ParticleGraphic>();
    Object& effect = prototype.Copy(isForScreens ? &canvas.GetObject() : nullptr);
    const auto systems = effect.GetAllInChildren<ParticleSystem>();
    // The list already holds the systems of the children, so each is started by itself.
    for (ParticleSystem* system : systems) system->Play(false);
    std::vector<int> most(systems.size());
    for (int i = 0; i < 120; ++i) {
      // The effect moves 3 units per second, which gives systems that emit over distance a reason
      // to emit.
      effect.GetTransform().SetPosition({static_cast<float>(i) * 0.1f, 0, 0});
      World->Step(1.0f / 30);
      // Short effects are over before the 120 frames end, so the highest count is kept and not the
      // last.
      for (std::size_t s = 0; s < systems.size(); ++s) most[s] = std::max(most[s], systems[s]->Count());
    }
    for (std::size_t s = 0; s < systems.size(); ++s) {
      EXPECT_GT(most[s], 0) << path << " " << systems[s]->GetObject().Name();
      EXPECT_LT(most[s], 150) << path << " " << systems[s]->GetObject().Name();
      // After 4 s a system that loops must still be alive, and one that does not must have ended
      // with all its particles.
      EXPECT_EQ(systems[s]->IsAlive(), systems[s]->looping) << path << " " << systems[s]->GetObject().Name();
    }
    effect.DestroyNow();
  }
}

class ParticlePictureTest : public PictureTest {
 protected:
  ParticlePictureTest() {
    SetWindow(540, 960);
    Camera& camera = Object::New("camera").Add<Camera>();
    camera.clears = true;
    camera.background = {0.16f, 0.42f, 0.5f, 1};
    camera.GetTransform().SetPosition({0, 0, -10});
    camera.size = 1;
    // Size 1 serves only to measure the half width that belongs to it. Dividing 3 by that makes x
    // run from -3 to 3 whatever the window's proportions, and at 540 by 960 y runs from about -5.3
    // to 5.3. The systems at 1.5 and -1.5 thus stand in the middle of each half.
    camera.size = 3 / camera.HalfSize().x;
    Eye = camera;
    VisualRandom().Seed(7);
  }
  // The generator is shared, so it gets another seed for whatever runs next instead of going on
  // from this picture's sequence.
  ~ParticlePictureTest() override { VisualRandom().Seed(1); }
  Ref<Camera> Eye;
};

// Each kind of system has its own position. The random seed is fixed.
TEST_F(ParticlePictureTest, EveryKindMatchesTheReferencePicture) {
  // The common settings come before the call of set, which may replace them, and Play comes last,
  // so that the burst at time zero sees the final values.
  const auto add = [](Vec3 place, auto set) {
    ParticleSystem& system = AddSystem(place);
    system.startLifetime = 2;
    system.startSize = 0.3f;
    system.sprites = {Sprite::Find("effects/streak")};
    set(system);
    system.Play();
  };
  const auto burst = [](ParticleSystem& s, float count) { s.emission.bursts = {{0, count}}; };
  add({-1.5f, 3, 0}, [&](auto& s) {  // a ring that grows and fades
    burst(s, 16);
    s.shape.kind = ShapeKind::Circle;
    s.shape.thickness = 0;
    s.startSpeed = 0.3f;
    s.startColor = Color{1, 0.9f, 0.2f, 1};
    s.colorOverLifetime = Gradient({{0, Color::White}, {1, Color::Clear}});
  });
  add({1.5f, 3, 0}, [&](auto& s) {  // a shower, stretched the way it falls
    burst(s, 20);
    s.look = ParticleLook::Stretched;
    s.stretch = 0.2f;
    s.shape.angle = 30;
    s.shape.kind = ShapeKind::Cone;
    s.startSpeed = {1, 3};
    s.gravity = 4;
  });
  add({-1.5f, 0, 0}, [&](auto& s) {  // particles with trails
    burst(s, 6);
    s.look = ParticleLook::WithTrail;
    // The trail lasts as long as the run below, so it can reach back to where the particle began.
    s.trail.seconds = 0.5f;
    s.startSpeed = 1.2f;
    s.gravity = 1;
    s.sprites.clear();
    s.startColor = ParticleColor(Color{1, 0.3f, 0.2f, 1}, Color{0.3f, 0.4f, 1, 1});
  });
  add({1.5f, 0, 0}, [&](auto& s) {  // local space, on a rotated and scaled object
    burst(s, 12);
    s.space = ParticleSpace::Local;
    s.shape.kind = ShapeKind::Box;
    s.GetTransform().SetLocalAngle(30);
    s.GetTransform().SetLocalScale(2);
    s.startRotation = 90;
    s.velocityOverLifetime.y = 0.2f;
  });
  add({-1.5f, -3, 0}, [&](auto& s) {  // on the edges of a triangle
    burst(s, 60);
    Mesh mesh;
    mesh.vertices = {{{-1, -0.6f}, {}, {}}, {{1, -0.6f}, {}, {}}, {{0, 1}, {}, {}}};
    mesh.triangles = {0, 1, 2};
    s.shape.SetMesh(mesh, MeshPart::Edge);
    s.sprites.clear();
    s.startSize = 0.1f;
  });
  // On a canvas, between two images.
  Canvas& canvas = Object::New("canvas").Add<Canvas>();
  canvas.SetCamera(Eye);
  const auto image = [&canvas](Vec2 place, Color color) {
    Image& shown = Object::New("image", &canvas.GetObject()).Add<Image>();
    shown.GetRect().SetAnchoredPosition(place);
    shown.GetRect().SetSize({160, 160});
    shown.color = color;
  };
  // The images are 160 wide and 100 apart, so they overlap by 60. The graphic is made between
  // them, which puts it above the first and below the second.
  image({220, -540}, {0.3f, 0.8f, 0.4f, 1});
  ParticleGraphic& graphic = Object::New("graphic", &canvas.GetObject()).Add<ParticleGraphic>();
  graphic.GetRect().SetAnchoredPosition({270, -540});
  ParticleSystem& inner = AddSystem({}, &graphic.GetObject());
  inner.startSpeed = {0.5f, 1.5f};
  inner.startSize = 0.2f;
  inner.startLifetime = 2;
  image({320, -540}, {0.9f, 0.4f, 0.3f, 1});
  // The graphic passes the call on to the system below it, which was never played.
  graphic.Emit(40);
  EXPECT_THAT(graphic.Systems(), ElementsAre(&inner));
  EXPECT_EQ(graphic.LongestLifetime(), 2);
  EXPECT_EQ(graphic.LongestDuration(), 1);

  // After 0.5 s all particles are still there, as they live for 2 s.
  World->Run(0.5);
  ExpectLooksLike("particles");
}

}  // namespace
