#include "board/pool/SpinePools.h"

#include "board/effects/skeletons/ColorBlasterSpineController.h"
#include "board/effects/skeletons/ComboSpineController.h"
#include "board/effects/skeletons/MissionElementSpineController.h"
#include "board/effects/skeletons/WinStreakSpineController.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolDataCalculator.h"
#include "board/pool/Pooling.h"
#include "engine/data/EnumWords.h"
#include "engine/data/Templates.h"
#include "foundation/extensions/Lists.h"

namespace {

Ref<Object> spineParent;
std::vector<Ref<SpineController>> activeColorBlasters, activeCombos, activePropellerCombos, particleSpines;
int spineGeneration = 0;

// The pools of one class of figures, whose templates lie in one folder.
template <class Figure>
class FigurePools {
 public:
  explicit FigurePools(std::string_view folder) : _folder(folder) {}

  bool HasTemplate(SpineAnimationType type) const {
    return Game::Common::Contains(Engine::Templates::List(_folder), PathOf(type));
  }

  Engine::Pool<Figure>& Of(SpineAnimationType type) {
    if (const auto found = _pools.find(type); found != _pools.end()) return found->second;
    const Ref<Figure> prototype = HasTemplate(type) ? Engine::Templates::Find<Figure>(PathOf(type)) : nullptr;
    PoolInformation size = prototype ? prototype->poolInformation : PoolInformation();
    if (const auto found = Needed().find(type); found != Needed().end()) size = found->second;

    auto& made =
        _pools.try_emplace(type, HooksFor(type, prototype), size.defaultCapacity, size.maxCapacity).first->second;
    made.Fill(size.initialGenerationCount);
    return made;
  }

  void Fill() {
    for (const auto& [type, size] : Needed())
      if (const auto found = _pools.find(type); found != _pools.end()) TopUp(found->second, size);
  }

  void Clear() { _pools.clear(); }

 private:
  static const auto& Needed() {
    return PoolDataCalculator::LastCalculatedPoolDataContainer.GetSpineTypePoolInformations();
  }

  std::string PathOf(SpineAnimationType type) const { return Format("{}/{}", _folder, Engine::EnumName(type)); }

  static typename Engine::Pool<Figure>::Hooks HooksFor(SpineAnimationType type, const Ref<Figure>& prototype) {
    const auto create = [prototype]() -> Figure& {
      if (prototype) return CopyAsleep(*prototype, spineParent.Get());
      // A figure that nobody has drawn is there all the same, so that the rules that wait for it go on.
      Object& object = Object::New("Figure", spineParent.Get());
      object.SetActive(false);
      return object.Add<Figure>();
    };
    const auto take = [type](Figure& figure) {
      figure.Init(type);
      figure.GetObject().SetName(Format("{}_{}", figure.Type().Name, ++spineGeneration));
      figure.GetObject().SetActive(true);
    };
    const auto giveBack = [](Figure& figure) {
      figure.GetObject().SetParent(spineParent.Get());
      figure.OnSentBackToPool();
      figure.GetObject().SetActive(false);
    };
    return {create, take, giveBack, [](Figure& figure) { figure.GetObject().Destroy(); }};
  }

  std::string_view _folder;
  std::map<SpineAnimationType, Engine::Pool<Figure>> _pools;
};

FigurePools<SpineController> figures("figures");
FigurePools<MissionElementSpineController> missionFigures("missions");

}  // namespace

SpineController& SpinePools::GetSpineController(SpineAnimationType spineAnimationType) {
  return figures.Of(spineAnimationType).Take();
}

void SpinePools::ReturnSpineControllerToPool(SpineController& spineController) {
  const bool wasAwaited = std::erase(activePropellerCombos, &spineController) > 0;
  std::erase(activeColorBlasters, &spineController);
  std::erase(activeCombos, &spineController);
  figures.Of(spineController.SpineAnimationType()).Return(spineController);
  if (wasAwaited && BoardManager::Instance()) BoardManager::Instance()->CheckForAllColumnsStabilization();
}

::ColorBlasterSpineController& SpinePools::ColorBlasterSpineController(SpineAnimationType spineAnimationType) {
  activeColorBlasters.emplace_back(GetSpineController(spineAnimationType));
  return static_cast<::ColorBlasterSpineController&>(*activeColorBlasters.back());
}

ComboSpineController& SpinePools::GetComboSpineController(SpineAnimationType spineAnimationType) {
  SpineController& figure = GetSpineController(spineAnimationType);
  activeCombos.emplace_back(figure);
  if (spineAnimationType == SpineAnimationType::ComboPropellerWithPropeller) activePropellerCombos.emplace_back(figure);
  return static_cast<ComboSpineController&>(figure);
}

WinStreakSpineController& SpinePools::GetWinStreakSpineController() {
  return static_cast<WinStreakSpineController&>(GetSpineController(SpineAnimationType::WinStreak));
}

MissionElementSpineController& SpinePools::GetMissionElementSpineController(SpineAnimationType spineAnimationType) {
  if (!missionFigures.HasTemplate(spineAnimationType))
    throw std::logic_error("There is no figure for missions of " + Engine::EnumName(spineAnimationType));
  return missionFigures.Of(spineAnimationType).Take();
}

void SpinePools::ReturnMissionElementSpineControllerToPool(MissionElementSpineController& spineController) {
  missionFigures.Of(spineController.SpineAnimationType()).Return(spineController);
}

bool SpinePools::IsAnyPropellerPropellerSpineActive() { return !activePropellerCombos.empty(); }

Object* SpinePools::GetSpineParentTTransform() { return spineParent.Get(); }

int SpinePools::IdleSpineCount(SpineAnimationType spineAnimationType) {
  return figures.Of(spineAnimationType).IdleCount();
}

void SpinePools::AddToParticleSpines(SpineController& spineController) {
  Game::Common::AddIfNotExists(particleSpines, Ref<SpineController>(spineController));
}

void SpinePools::SetParticleSpineReturned(SpineController& spineController) {
  std::erase(particleSpines, &spineController);
}

void SpinePools::ReturnParticleSpinesOnLevelStart() {
  for (const Ref<SpineController>& figure : std::exchange(particleSpines, {}))
    if (figure) ReturnSpineControllerToPool(*figure);
}

void SpinePools::SetSpineParent(const Ref<Object>& parent) { spineParent = parent; }

void SpinePools::QueueSpinePools(std::vector<std::function<void()>>& steps) {
  for (int number = 1; number <= static_cast<int>(SpineAnimationType::PieOven); ++number)
    steps.push_back([type = static_cast<SpineAnimationType>(number)] {
      figures.Of(type);
      if (missionFigures.HasTemplate(type)) missionFigures.Of(type);
    });
}

void SpinePools::FillSpinePools() {
  figures.Fill();
  missionFigures.Fill();
}

void SpinePools::ReturnActiveSpines() {
  activePropellerCombos.clear();  // so that their return does not ask the old board whether it has settled
  ReturnAll(activeColorBlasters, ReturnSpineControllerToPool);
  ReturnAll(activeCombos, ReturnSpineControllerToPool);
}

void SpinePools::ClearSpinePools() {
  figures.Clear();
  missionFigures.Clear();
  spineParent = nullptr;
  activeColorBlasters.clear();
  activeCombos.clear();
  activePropellerCombos.clear();
  particleSpines.clear();
  spineGeneration = 0;
}
