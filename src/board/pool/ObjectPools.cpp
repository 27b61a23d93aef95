/*
 * Keeps one pool for each kind of poolable object, keyed by its type name and created from the
 * template of that name on first use. Taking places, activates and initializes an object;
 * returning runs its hook and deactivates it. For the flying kinds a list of active objects is
 * kept too, which answers whether one is in flight and lets them be returned when a level ends.
 * Pool sizes come from the last calculation for the levels, or else from the template.
 */
#include "board/pool/ObjectPools.h"

#include "board/items/ItemUtils.h"
#include "board/items/NavigationItem.h"
#include "board/items/ObstacleMeta.h"
#include "board/items/PieceMeta.h"
#include "board/items/Shield.h"
#include "board/items/ShieldMeta.h"
#include "board/obstacles/Obstacle.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolDataCalculator.h"
#include "board/pool/Pooling.h"
#include "engine/assets/Templates.h"
#include "foundation/utils/Lists.h"
#include "ui/framework/UIFrameHelper.h"

namespace {

constexpr std::string_view Folder = "board";

// Flying objects, in the order in which they are returned when their level ends.
constexpr std::string_view Projectiles = "PropellerProjectileController", Animators = "PropellerAnimatorController",
                           Rockets = "RocketSpecialPieceAnimationController",
                           MissionElements = "MissionElementInGameAnimController";
// Also decides which kinds have their active objects tracked, so a kind asked about through
// IsAnyActive must be listed here.
constexpr std::string_view ReturnedAtLevelEnd[] = {Projectiles,
                                                   Animators,
                                                   Rockets,
                                                   MissionElements,
                                                   "PropellerAnimationController",
                                                   "RocketWithBombAnimController",
                                                   "SuperPowerTileBreakerAnimationController",
                                                   "SuperPowerRowBreakerAnimationController",
                                                   "SuperPowerColumnBreakerAnimationController"};

// Active is filled for counted kinds alone; for the others it stays empty even while their objects
// are in use.
struct KindPool {
  explicit KindPool(Engine::Pool<APoolable> pool) : Objects(std::move(pool)) {}
  Engine::Pool<APoolable> Objects;
  std::vector<Ref<APoolable>> Active;
  bool IsCounted = false;
};

// References to entries stay valid while other kinds are added, which lets PoolOf hand them out.
std::map<std::string, KindPool, std::less<>> pools;  // never iterated where the order matters
int generation = 0;

void Take(APoolable& poolable) {
  Object& object = poolable.GetObject();
  // The number is shared by all kinds and changes with each take, so a reused object gets a new
  // name.
  object.SetName(Format("{}_{}", poolable.Type().Name, ++generation));
  if (poolable.IsUIAnimation) {
    if (Object* screens = UIFrameHelper::GetUIFrameAnimContainer()) object.SetParent(screens);
    object.GetTransform().SetLocalScale(1);
  } else if (BoardManager::Instance()) {
    BoardManager::Instance()->AssignToParentTransform(poolable);
  }
  // Activated before the hook runs, so InitializeForPool works on an active object; Return keeps
  // its hook on the active side as well.
  object.SetActive(true);
  poolable.InitializeForPool();
}

void Return(APoolable& poolable) {
  poolable.OnSentBackToPool();
  poolable.GetObject().SetActive(false);
}

KindPool& Create(std::string_view kind, const PoolInformation& information, const Ref<APoolable>& prototype) {
  // Holds its own reference to the prototype, because the pool calls this long after Create has
  // returned.
  const auto create = [prototype]() -> APoolable& { return CreateInactiveCopy(*prototype, nullptr); };
  const auto destroy = [](APoolable& poolable) { poolable.GetObject().Destroy(); };
  Engine::Pool<APoolable> pool({create, Take, Return, destroy}, information.defaultCapacity, information.maxCapacity);
  KindPool& made = pools.emplace(kind, KindPool(std::move(pool))).first->second;
  // Set before the pool is handed out, so the first object taken is already tracked.
  made.IsCounted = Game::Common::Contains(ReturnedAtLevelEnd, kind);
  made.Objects.Fill(information.initialGenerationCount);
  return made;
}

// Finds the pool or builds it on demand. A calculated size replaces the template's as a whole, and
// a kind without a template throws.
KindPool& PoolOf(std::string_view kind) {
  if (const auto found = pools.find(kind); found != pools.end()) return found->second;
  const Ref<APoolable> prototype = Engine::Templates::Find<APoolable>(Format("{}/{}", Folder, kind));
  if (!prototype) throw std::logic_error("There is no pool for " + std::string(kind));
  PoolInformation information = prototype->poolInformation;
  const auto& needed = PoolDataCalculator::LastCalculatedPoolDataContainer.GetTypePoolInformations();
  if (const auto found = needed.find(std::string(kind)); found != needed.end()) information = found->second;
  return Create(kind, information, prototype);
}

bool IsAnyActive(std::string_view kind) {
  const auto found = pools.find(kind);
  return found != pools.end() && !found->second.Active.empty();
}

template <class T, class Meta>
T& TakeFor(const Meta& meta) {
  // The cast is unchecked: the type name found for the meta must belong to a template whose
  // component really is a T.
  return static_cast<T&>(ObjectPools::GetFromPool(Game::Common::Utils::GetTypeForItemMeta(&meta)));
}

}  // namespace

APoolable& ObjectPools::GetFromPool(std::string_view kind) {
  KindPool& pool = PoolOf(kind);
  APoolable& taken = pool.Objects.Take();
  if (pool.IsCounted) pool.Active.emplace_back(taken);
  return taken;
}

Piece& ObjectPools::GetPiece(const PieceMeta& pieceMeta) { return TakeFor<Piece>(pieceMeta); }
Obstacle& ObjectPools::GetObstacle(const ObstacleMeta& obstacleMeta) { return TakeFor<Obstacle>(obstacleMeta); }
Shield& ObjectPools::GetShield(const ShieldMeta& shieldMeta) { return TakeFor<Shield>(shieldMeta); }
NavigationItem& ObjectPools::GetNavigationItem() { return Get<NavigationItem>(); }

void ObjectPools::ReturnToPool(APoolable& poolable) {
  // The pool is found by the object's own type name, so a template has to be named after its
  // component type or its objects would not get back to their pool.
  KindPool& pool = PoolOf(poolable.Type().Name);
  std::erase(pool.Active, &poolable);
  pool.Objects.Return(poolable);
}

// Looks without creating, so asking about an unknown kind gives 0 instead of throwing.
int ObjectPools::IdleCount(std::string_view kind) {
  const auto found = pools.find(kind);
  return found == pools.end() ? 0 : found->second.Objects.IdleCount();
}

bool ObjectPools::IsAnyPropellerAnimatorActive() { return IsAnyActive(Animators); }
bool ObjectPools::IsAnyRocketActive() { return IsAnyActive(Rockets); }
bool ObjectPools::IsAnyPropellerProjectileActive() { return IsAnyActive(Projectiles); }

void ObjectPools::QueueObjectPools(Steps& steps) {
  for (const std::string& path : Engine::Templates::List(Folder))
    steps.push_back([path] {
      // Cuts off the folder and the slash, six characters: "board/PropellerAnimationController"
      // becomes "PropellerAnimationController". Templates without a poolable component are
      // skipped, and PoolOf is called for its effect of creating and filling the pool.
      if (Engine::Templates::Find<APoolable>(path)) PoolOf(path.substr(Folder.size() + 1));
    });
}

// Raises existing pools to the calculated needs but creates none; a missing pool is logged if
// objects were wanted from it.
void ObjectPools::FillObjectPools() {
  for (const auto& [kind, needed] : PoolDataCalculator::LastCalculatedPoolDataContainer.GetTypePoolInformations()) {
    const auto found = pools.find(kind);
    if (found != pools.end())
      TopUp(found->second.Objects, needed);
    else if (needed.initialGenerationCount > 0)
      Log::Warning("{0} is not in PoolDictionary", kind);
  }
}

void ObjectPools::ReturnActiveObjects() {
  // Follows the order of the array, not of the map. ReturnToPool also removes the object from
  // Active, the very list being worked through.
  for (const std::string_view kind : ReturnedAtLevelEnd)
    if (const auto found = pools.find(kind); found != pools.end()) ReturnAll(found->second.Active, ReturnToPool);
}

// Forgets the active objects as well, without running their return hooks. The next request builds
// its pool anew with the sizes calculated by then, and numbering starts again at 1.
void ObjectPools::ClearObjectPools() {
  pools.clear();
  generation = 0;
}
