/*
 * Hands out reusable copies of particle effects by name and takes them back when they are done. A
 * getter turns its arguments into a name from the table, and the pool for that name is made on
 * first demand or earlier by a queued step. A taken effect is activated and thereby starts to
 * play; a returned one finds its pool by the template id that it carries, so callers need not
 * remember where it came from. The parent must be set before the first pool is made, because
 * copies are created beneath it.
 */
#include "board/pool/ParticlePools.h"

#include "board/pool/PoolInformation.h"
#include "engine/assets/TemplateFile.h"
#include "engine/assets/Templates.h"
#include "engine/draw/TrailRenderer.h"
#include "engine/objects/Pool.h"
#include "engine/particles/ParticleSystem.h"

namespace {

// The name is both the key that the getters ask for and the file name of the template below
// "particles/".
struct Row {
  std::string_view Name;
  PoolInformation Size;
};

// The numbers follow the field order of PoolInformation: {3, 6, 100} makes 3 copies in advance,
// with a default capacity of 6, and keeps 100 at most. A name that is not listed here never gets a
// pool, even if it has a template, and the getters must repeat the spelling exactly, "GLow"
// included.
const Row Rows[] = {
    {"propellerToRocketConversionParticleSystem", {3, 6, 100}},
    {"pieceConversionParticleSystem", {3, 6, 100}},
    {"winStreakConversionParticleSystem", {3, 6, 100}},
    {"specialPieceConsumedTrailParticleSystem", {20, 40, 100}},
    {"moveCountToPieceConvertParticleSystem", {6, 12, 100}},
    {"blueColorBlasterParticleSystem", {5, 20, 100}},
    {"redColorBlasterParticleSystem", {5, 20, 100}},
    {"yellowColorBlasterParticleSystem", {5, 20, 100}},
    {"greenColorBlasterParticleSystem", {5, 20, 100}},
    {"purpleColorBlasterParticleSystem", {5, 20, 100}},
    {"coinColorBlasterParticleSystem", {5, 20, 100}},
    {"bluePaintBucketParticleSystem", {1, 20, 100}},
    {"greenPaintBucketParticleSystem", {1, 20, 100}},
    {"purplePaintBucketParticleSystem", {1, 20, 100}},
    {"redPaintBucketParticleSystem", {1, 20, 100}},
    {"yellowPaintBucketParticleSystem", {1, 20, 100}},
    {"planeExplosionParticleSystem", {5, 20, 100}},
    {"planeWeakExplosionParticleSystem", {5, 20, 100}},
    {"specialPieceGLowParticleSystem", {10, 20, 100}},
    {"doubleColorBlasterGLowParticleSystem", {4, 8, 100}},
    {"doubleColorBlasterBlueSwitchParticleSystem", {1, 1, 100}},
    {"doubleColorBlasterRedSwitchParticleSystem", {1, 1, 100}},
    {"doubleColorBlasterGreenSwitchParticleSystem", {1, 1, 100}},
    {"doubleColorBlasterPurpleSwitchParticleSystem", {1, 1, 100}},
    {"doubleColorBlasterYellowSwitchParticleSystem", {1, 1, 100}},
    {"specialPieceLinkHintParticle", {1, 1, 3}},
    {"specialPieceCrossLinkHintParticle", {1, 1, 3}},
    {"connectTrailRenderer", {1, 1, 3}},
};

using EffectPool = Engine::Pool<Object>;

// A std::map never moves its elements, so the pointers in poolsByName stay valid while further
// pools are added.
std::map<int, EffectPool> particlePools;              // by template id, which each copy stores
// The keys are views of the names in Rows, which live as long as the program. A stored null is an
// answer too: it keeps a missing template from being looked up again at each request.
std::map<std::string_view, EffectPool*> poolsByName;  // empty when it has no template
// Read whenever a copy is made, not when its pool is made, so a later change applies to new copies
// only.
Ref<Object> parentT;

EffectPool* Create(const Row& row) {
  const std::string path = Format("particles/{}", row.Name);
  if (!Engine::TemplateFileExists(path)) return nullptr;
  const Ref<Object> prototype = Engine::Templates::Find(path);
  if (!prototype) return nullptr;
  const auto create = [prototype]() -> Object& {
    // An effect plays whenever it is activated, so the caller only has to position it.
    Object& effect = prototype->Copy(parentT.Get());
    // The copy waits inactive. The flag set below takes effect when the pool's take hook activates
    // it, and again each time it is reused.
    effect.SetActive(false);
    for (auto* system : effect.GetAllInChildren<Engine::ParticleSystem>(true)) system->playsWhenEnabled = true;
    return effect;
  };
  const auto take = [](Object& effect) { effect.SetActive(true); };
  const auto giveBack = [](Object& effect) { effect.SetActive(false); };
  const auto destroy = [](Object& effect) { effect.Destroy(); };
  EffectPool pool({create, take, giveBack, destroy}, row.Size.defaultCapacity, row.Size.maxCapacity);
  // The pool moves into the map before it is filled, and the pointer handed back is to the element
  // in the map, not to the local variable.
  EffectPool& made = particlePools.emplace(prototype->Id(), std::move(pool)).first->second;
  made.Fill(row.Size.initialGenerationCount);
  return &made;
}

EffectPool* ParticlePoolOf(std::string_view name) {
  // This also returns a stored null, which is why the search tests for the key and not for the
  // pointer.
  if (const auto found = poolsByName.find(name); found != poolsByName.end()) return found->second;
  const auto row = std::find_if(std::begin(Rows), std::end(Rows), [name](const Row& row) { return row.Name == name; });
  // The key has to be the row's own name. The parameter may be a view of a string that TakeColored
  // has just formatted, which is gone after the call.
  return row == std::end(Rows) ? nullptr : poolsByName[row->Name] = Create(*row);
}

ParticlePools::Particle Take(std::string_view name) {
  EffectPool* pool = ParticlePoolOf(name);
  return pool ? &pool->Take() : nullptr;
}

// The name prefix of the effects of a colour.
std::string_view ColorOf(PieceType type) {
  // A blaster and a bucket of one colour share the prefix, so the callers separate the two kinds
  // with IsBucket first. Types without a colour give an empty name, which TakeColored turns into
  // an empty reference.
  switch (type) {
    case PieceType::ColorBlasterGreen:
    case PieceType::PaintBucketGreen: return "green";
    case PieceType::ColorBlasterYellow:
    case PieceType::PaintBucketYellow: return "yellow";
    case PieceType::ColorBlasterBlue:
    case PieceType::PaintBucketBlue: return "blue";
    case PieceType::ColorBlasterRed:
    case PieceType::PaintBucketRed: return "red";
    case PieceType::ColorBlasterPurple:
    case PieceType::PaintBucketPurple: return "purple";
    case PieceType::ColorBlasterCoin: return "coin";
    default: return {};
  }
}

// This relies on the order of the enum: the paint buckets must stand together, from red first to
// yellow last. A bucket outside that range would be treated as a blaster.
bool IsBucket(PieceType type) { return type >= PieceType::PaintBucketRed && type <= PieceType::PaintBucketYellow; }

// For example, "green" with "{}PaintBucketParticleSystem" asks for
// "greenPaintBucketParticleSystem".
ParticlePools::Particle TakeColored(std::string_view color, std::string_view pattern) {
  return color.empty() ? nullptr : Take(Format(pattern, color));
}

}  // namespace

ParticlePools::Particle ParticlePools::GetPieceConversionParticle() { return Take("pieceConversionParticleSystem"); }
ParticlePools::Particle ParticlePools::GetWinStreakConversionParticle() {
  return Take("winStreakConversionParticleSystem");
}
ParticlePools::Particle ParticlePools::GetSpecialPieceConsumedTrailParticle() {
  return Take("specialPieceConsumedTrailParticleSystem");
}
ParticlePools::Particle ParticlePools::GetMoveCountToPieceConverseParticle() {
  return Take("moveCountToPieceConvertParticleSystem");
}
ParticlePools::Particle ParticlePools::GetSpecialPieceGlowParticle() { return Take("specialPieceGLowParticleSystem"); }
ParticlePools::Particle ParticlePools::GetDoubleColorBlasterGlowParticle() {
  return Take("doubleColorBlasterGLowParticleSystem");
}
ParticlePools::Particle ParticlePools::GetPropellerToRocketConversionParticleSystem() {
  return Take("propellerToRocketConversionParticleSystem");
}
ParticlePools::Particle ParticlePools::GetPlaneExplosionParticle(bool hitsNearby) {
  return Take(hitsNearby ? "planeExplosionParticleSystem" : "planeWeakExplosionParticleSystem");
}
ParticlePools::Particle ParticlePools::GetSpecialPieceLinkHintParticle(bool isCross) {
  return Take(isCross ? "specialPieceCrossLinkHintParticle" : "specialPieceLinkHintParticle");
}
// A bucket is given an empty colour on purpose. Otherwise PaintBucketRed would yield "red" and
// receive the effect of the red blaster.
ParticlePools::Particle ParticlePools::GetColorBlasterParticle(PieceType pieceType) {
  return TakeColored(IsBucket(pieceType) ? "" : ColorOf(pieceType), "{}ColorBlasterParticleSystem");
}
// The colour is in the middle of these names and capitalised, so the prefixes of ColorOf do not
// fit. The coin blaster has no row of this kind and gets an empty reference.
ParticlePools::Particle ParticlePools::GetDoubleColorBlasterSwitchParticle(PieceType pieceType) {
  switch (pieceType) {
    case PieceType::ColorBlasterGreen: return Take("doubleColorBlasterGreenSwitchParticleSystem");
    case PieceType::ColorBlasterYellow: return Take("doubleColorBlasterYellowSwitchParticleSystem");
    case PieceType::ColorBlasterBlue: return Take("doubleColorBlasterBlueSwitchParticleSystem");
    case PieceType::ColorBlasterRed: return Take("doubleColorBlasterRedSwitchParticleSystem");
    case PieceType::ColorBlasterPurple: return Take("doubleColorBlasterPurpleSwitchParticleSystem");
    default: return nullptr;
  }
}
ParticlePools::Particle ParticlePools::GetPaintBucketParticle(PieceType pieceType) {
  return TakeColored(IsBucket(pieceType) ? ColorOf(pieceType) : "", "{}PaintBucketParticleSystem");
}
ParticlePools::Particle ParticlePools::GetConnectTrailRenderer() { return Take("connectTrailRenderer"); }

// An object whose template has no pool, for instance after ClearParticlePools, is left as it is:
// it is neither deactivated nor destroyed here.
void ParticlePools::ReturnParticleToPool(const Particle& particle) {
  if (!particle) return;
  if (const auto found = particlePools.find(particle->TemplateId()); found != particlePools.end())
    found->second.Return(*particle);
}

// The trail is cleared before it goes back, so that its next user does not start with the line
// drawn by the last one.
void ParticlePools::ReturnConnectTrailToPool(const Particle& trail) {
  if (!trail) return;
  if (auto* drawn = trail->Get<Engine::TrailRenderer>()) drawn->Clear();
  ReturnParticleToPool(trail);
}

Object* ParticlePools::GetParticleParentT() { return parentT.Get(); }

void ParticlePools::SetParticleParent(const Ref<Object>& parent) { parentT = parent; }

void ParticlePools::QueueParticlePools(std::vector<std::function<void()>>& steps) {
  // Each step makes and fills one pool, which lets the caller spread the work over several frames.
  // Holding a reference to the row is fine because Rows outlives the steps.
  for (const Row& row : Rows) steps.push_back([&row] { ParticlePoolOf(row.Name); });
}

// Both maps have to be emptied together, since poolsByName points into particlePools. This also
// forgets the stored nulls, so missing templates are looked for again afterwards.
void ParticlePools::ClearParticlePools() {
  poolsByName.clear();
  particlePools.clear();
  parentT = nullptr;
}
