#include "board/pool/SpinePools.h"

#include "board/effects/ColorBlasterSpineController.h"
#include "board/effects/ComboSpineController.h"
#include "board/effects/WinStreakSpineController.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolDataCalculator.h"
#include "engine/data/EnumWords.h"
#include "engine/data/Templates.h"
#include "engine/objects/Pool.h"
#include "foundation/extensions/Lists.h"

namespace {

constexpr std::size_t MostReturnedAtOnce = 999;

using SpinePool = Engine::Pool<SpineController>;

std::map<SpineAnimationType, SpinePool> pools;
Ref<Object> parentT;
std::vector<Ref<SpineController>> activeColorBlasters, activePropellerCombos, particleSpines;
int generation = 0;

// A figure that nobody has drawn yet is there all the same, so that the rules that wait for it go on.
SpineController& MakeWithoutTemplate(SpineAnimationType type) {
  Object& object = Object::New("Figure", parentT.Get());
  object.SetActive(false);
  switch (type) {
    case SpineAnimationType::ColorBlaster: return object.Add<ColorBlasterSpineController>();
    case SpineAnimationType::ComboBombWithBomb:
    case SpineAnimationType::ComboPropellerWithPropeller:
    case SpineAnimationType::ComboRocketWithBomb: return object.Add<ComboSpineController>();
    case SpineAnimationType::WinStreak: return object.Add<WinStreakSpineController>();
    default: return object.Add<SpineController>();
  }
}

SpinePool::Hooks HooksFor(SpineAnimationType type, const Ref<SpineController>& prototype) {
  const auto create = [type, prototype]() -> SpineController& {
    if (!prototype) return MakeWithoutTemplate(type);
    return *prototype->GetObject()
                .CopyWith(parentT.Get(), [](Object& object) { object.SetActive(false); })
                .Get<SpineController>();
  };
  const auto take = [type](SpineController& figure) {
    figure.Init(type);
    figure.GetObject().SetName(Format("{}_{}", figure.Type().Name, ++generation));
    figure.GetObject().SetActive(true);
  };
  const auto giveBack = [](SpineController& figure) {
    figure.GetObject().SetParent(parentT.Get());
    figure.OnSentBackToPool();
    figure.GetObject().SetActive(false);
  };
  return {create, take, giveBack, [](SpineController& figure) { figure.GetObject().Destroy(); }};
}

SpinePool& PoolOf(SpineAnimationType type) {
  if (const auto found = pools.find(type); found != pools.end()) return found->second;
  const std::string path = "figures/" + Engine::EnumName(type);
  Ref<SpineController> prototype;
  if (Game::Common::Contains(Engine::Templates::List("figures"), path))
    prototype = Engine::Templates::Find<SpineController>(path);

  PoolInformation information = prototype ? prototype->poolInformation : PoolInformation();
  const auto& needed = PoolDataCalculator::LastCalculatedPoolDataContainer.GetSpineTypePoolInformations();
  if (const auto found = needed.find(type); found != needed.end()) information = found->second;

  SpinePool pool(HooksFor(type, prototype), information.defaultCapacity, information.maxCapacity);
  SpinePool& made = pools.emplace(type, std::move(pool)).first->second;
  made.Fill(information.initialGenerationCount);
  return made;
}

void ReturnAll(std::vector<Ref<SpineController>>& active) {
  for (std::size_t returned = 0; !active.empty() && returned < MostReturnedAtOnce; ++returned) {
    if (active.front())
      SpinePools::ReturnSpineControllerToPool(*active.front());
    else
      active.erase(active.begin());
  }
}

}  // namespace

SpineController& SpinePools::GetSpineController(SpineAnimationType spineAnimationType) {
  return PoolOf(spineAnimationType).Take();
}

void SpinePools::ReturnSpineControllerToPool(SpineController& spineController) {
  const bool wasAwaited = std::erase(activePropellerCombos, &spineController) > 0;
  std::erase(activeColorBlasters, &spineController);
  PoolOf(spineController.SpineAnimationType()).Return(spineController);
  if (wasAwaited && BoardManager::Instance()) BoardManager::Instance()->CheckForAllColumnsStabilization();
}

::ColorBlasterSpineController& SpinePools::ColorBlasterSpineController(SpineAnimationType spineAnimationType) {
  activeColorBlasters.emplace_back(GetSpineController(spineAnimationType));
  return static_cast<::ColorBlasterSpineController&>(*activeColorBlasters.back());
}

ComboSpineController& SpinePools::GetComboSpineController(SpineAnimationType spineAnimationType) {
  SpineController& figure = GetSpineController(spineAnimationType);
  if (spineAnimationType == SpineAnimationType::ComboPropellerWithPropeller) activePropellerCombos.emplace_back(figure);
  return static_cast<ComboSpineController&>(figure);
}

WinStreakSpineController& SpinePools::GetWinStreakSpineController() {
  return static_cast<WinStreakSpineController&>(GetSpineController(SpineAnimationType::WinStreak));
}

bool SpinePools::IsAnyPropellerPropellerSpineActive() { return !activePropellerCombos.empty(); }

Object* SpinePools::GetSpineParentTTransform() { return parentT.Get(); }

int SpinePools::IdleSpineCount(SpineAnimationType spineAnimationType) { return PoolOf(spineAnimationType).IdleCount(); }

void SpinePools::AddToParticleSpines(SpineController& spineController) { particleSpines.emplace_back(spineController); }

void SpinePools::SetParticleSpineReturned(SpineController& spineController) {
  std::erase(particleSpines, &spineController);
}

void SpinePools::ReturnParticleSpinesOnLevelStart() {
  for (const Ref<SpineController>& figure : std::exchange(particleSpines, {}))
    if (figure) ReturnSpineControllerToPool(*figure);
}

void SpinePools::SetSpineParent(const Ref<Object>& parent) { parentT = parent; }

void SpinePools::QueueSpinePools(std::vector<std::function<void()>>& steps) {
  for (int type = 1; type <= static_cast<int>(SpineAnimationType::PieOven); ++type)
    steps.push_back([type] { PoolOf(static_cast<SpineAnimationType>(type)); });
}

void SpinePools::FillSpinePools() {
  for (const auto& [type, needed] : PoolDataCalculator::LastCalculatedPoolDataContainer.GetSpineTypePoolInformations())
    if (SpinePool& pool = PoolOf(type); pool.IdleCount() < needed.initialGenerationCount)
      pool.Fill(needed.initialGenerationCount);
}

void SpinePools::ReturnActiveSpines() { ReturnAll(activeColorBlasters); }

void SpinePools::ClearSpinePools() {
  pools.clear();
  parentT = nullptr;
  activeColorBlasters.clear();
  activePropellerCombos.clear();
  particleSpines.clear();
  generation = 0;
}
