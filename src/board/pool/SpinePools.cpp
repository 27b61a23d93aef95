/*
 * Hands out animated skeletons by type and takes them back, with separate pools for the figures on
 * the board and for missions. A pool is made on first use or by a queued step, and its size comes
 * from the figures calculated for the coming levels, or else from the template. Blaster and combo
 * skeletons are also listed while in use, so that those still playing at the end of a level can be
 * recalled. The parent must be set before any pool is made.
 */
#include "board/pool/SpinePools.h"

#include "board/effects/skeletons/ColorBlasterSpineController.h"
#include "board/effects/skeletons/ComboSpineController.h"
#include "board/effects/skeletons/MissionElementSpineController.h"
#include "board/effects/skeletons/WinStreakSpineController.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolDataCalculator.h"
#include "board/pool/Pooling.h"
#include "engine/assets/TemplateFile.h"
#include "engine/assets/Templates.h"
#include "engine/data/EnumWords.h"
#include "foundation/utils/Lists.h"

namespace {

Ref<Object> spineParent;
// A skeleton leaves the first three lists when it is returned. A combo of two propellers is in
// both activeCombos and activePropellerCombos.
std::vector<Ref<SpineController>> activeColorBlasters, activeCombos, activePropellerCombos, particleSpines;
// Goes up with each take, so a reused skeleton gets a new name each time.
int spineGeneration = 0;

// The pools of one class of skeletons, whose templates are in one folder.
template <class Controller>
class SkeletonPools {
 public:
  explicit SkeletonPools(std::string_view folder) : _folder(folder) {}

  bool HasTemplate(SpineAnimationType type) const { return Engine::TemplateFileExists(PathOf(type)); }

  // The reference stays valid until Clear, because the map does not move its pools when others are
  // added.
  Engine::Pool<Controller>& Of(SpineAnimationType type) {
    if (const auto found = _pools.find(type); found != _pools.end()) return found->second;
    const Ref<Controller> prototype = HasTemplate(type) ? Engine::Templates::Find<Controller>(PathOf(type)) : nullptr;
    PoolInformation size = prototype ? prototype->poolInformation : PoolInformation();
    // A calculated size replaces the template's as a whole, capacities included. With {2, 5, 50}
    // in the template and a calculated count of 7, the pool gets {7, 5, 100}.
    if (const auto found = Needed().find(type); found != Needed().end()) size = found->second;

    auto& made =
        _pools.try_emplace(type, HooksFor(type, prototype), size.defaultCapacity, size.maxCapacity).first->second;
    made.Fill(size.initialGenerationCount);
    return made;
  }

  // Pools that do not exist yet are passed over, as they read the same figures when Of makes them.
  // Nothing shrinks: a pool with enough idle skeletons stays as it is.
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

  static typename Engine::Pool<Controller>::Hooks HooksFor(SpineAnimationType type, const Ref<Controller>& prototype) {
    const auto create = [prototype]() -> Controller& {
      if (prototype) return CreateInactiveCopy(*prototype, spineParent.Get());
      // A skeleton without a template gets an empty one, so that rules that wait for its animations still continue.
      Object& object = Object::New("Skeleton", spineParent.Get());
      // Made inactive before the controller is added, so that it does not start work until it is
      // taken, like a copy of a template.
      object.SetActive(false);
      return object.Add<Controller>();
    };
    const auto take = [type](Controller& skeleton) {
      // The type is set before the activation, so that whatever runs on activation already finds
      // it.
      skeleton.Init(type);
      skeleton.GetObject().SetName(Format("{}_{}", skeleton.Type().Name, ++spineGeneration));
      skeleton.GetObject().SetActive(true);
    };
    const auto giveBack = [](Controller& skeleton) {
      // Its user may have attached it elsewhere, so it goes back below the common parent and does
      // not share the fate of that other object.
      skeleton.GetObject().SetParent(spineParent.Get());
      skeleton.OnSentBackToPool();
      skeleton.GetObject().SetActive(false);
    };
    return {create, take, giveBack, [](Controller& skeleton) { skeleton.GetObject().Destroy(); }};
  }

  std::string_view _folder;
  std::map<SpineAnimationType, Engine::Pool<Controller>> _pools;
};

SkeletonPools<SpineController> skeletons("figures");
SkeletonPools<MissionElementSpineController> missionSkeletons("missions");

}  // namespace

SpineController& SpinePools::GetSpineController(SpineAnimationType spineAnimationType) {
  return skeletons.Of(spineAnimationType).Take();
}

void SpinePools::ReturnSpineControllerToPool(SpineController& spineController) {
  // Remembered now, because after the erasure nothing tells whether the board was waiting for this
  // skeleton. The board is asked last, when IsAnyPropellerPropellerSpineActive no longer counts
  // it. Erasing from a list that does not contain the skeleton changes nothing.
  const bool wasAwaited = std::erase(activePropellerCombos, &spineController) > 0;
  std::erase(activeColorBlasters, &spineController);
  std::erase(activeCombos, &spineController);
  skeletons.Of(spineController.SpineAnimationType()).Return(spineController);
  if (wasAwaited && BoardManager::Instance()) BoardManager::Instance()->CheckForAllColumnsStabilization();
}

::ColorBlasterSpineController& SpinePools::ColorBlasterSpineController(SpineAnimationType spineAnimationType) {
  activeColorBlasters.emplace_back(GetSpineController(spineAnimationType));
  return static_cast<::ColorBlasterSpineController&>(*activeColorBlasters.back());
}

ComboSpineController& SpinePools::GetComboSpineController(SpineAnimationType spineAnimationType) {
  SpineController& skeleton = GetSpineController(spineAnimationType);
  activeCombos.emplace_back(skeleton);
  // Only this combo is reported by IsAnyPropellerPropellerSpineActive and makes the board check
  // its columns on return.
  if (spineAnimationType == SpineAnimationType::ComboPropellerWithPropeller)
    activePropellerCombos.emplace_back(skeleton);
  return static_cast<ComboSpineController&>(skeleton);
}

WinStreakSpineController& SpinePools::GetWinStreakSpineController() {
  return static_cast<WinStreakSpineController&>(GetSpineController(SpineAnimationType::WinStreak));
}

MissionElementSpineController& SpinePools::GetMissionElementSpineController(SpineAnimationType spineAnimationType) {
  // Checked before Of, which would otherwise make a pool of empty skeletons for the type.
  if (!missionSkeletons.HasTemplate(spineAnimationType))
    throw std::logic_error("There is no skeleton for missions of " + Engine::EnumName(spineAnimationType));
  return missionSkeletons.Of(spineAnimationType).Take();
}

// Mission skeletons are in none of the lists, so ReturnActiveSpines does not recall them and their
// user has to return them.
void SpinePools::ReturnMissionElementSpineControllerToPool(MissionElementSpineController& spineController) {
  missionSkeletons.Of(spineController.SpineAnimationType()).Return(spineController);
}

bool SpinePools::IsAnyPropellerPropellerSpineActive() { return !activePropellerCombos.empty(); }

Object* SpinePools::GetSpineParentTTransform() { return spineParent.Get(); }

void SpinePools::AddToParticleSpines(SpineController& spineController) {
  Game::Common::AddIfNotExists(particleSpines, Ref<SpineController>(spineController));
}

void SpinePools::SetParticleSpineReturned(SpineController& spineController) {
  std::erase(particleSpines, &spineController);
}

void SpinePools::ReturnParticleSpinesOnLevelStart() {
  // The list is emptied before the loop, which walks over its own copy, so a call to
  // SetParticleSpineReturned during a return cannot disturb it. Skeletons that no longer exist are
  // skipped.
  for (const Ref<SpineController>& skeleton : std::exchange(particleSpines, {}))
    if (skeleton) ReturnSpineControllerToPool(*skeleton);
}

void SpinePools::SetSpineParent(const Ref<Object>& parent) { spineParent = parent; }

void SpinePools::QueueSpinePools(std::vector<std::function<void()>>& steps) {
  // PieOven has to remain the last type. One added after it would not be prepared here and would
  // get its pool only on first use.
  for (int number = 1; number <= static_cast<int>(SpineAnimationType::PieOven); ++number)
    steps.push_back([type = static_cast<SpineAnimationType>(number)] {
      // This makes a pool even for a type without a template, whereas missions get one only if
      // there is a template.
      skeletons.Of(type);
      if (missionSkeletons.HasTemplate(type)) missionSkeletons.Of(type);
    });
}

void SpinePools::FillSpinePools() {
  skeletons.Fill();
  missionSkeletons.Fill();
}

void SpinePools::ReturnActiveSpines() {
  activePropellerCombos.clear();  // so that their return does not ask the old board whether it has settled
  // ReturnAll relies on the return to take each skeleton off its list; that is how it gets to the
  // next one.
  ReturnAll(activeColorBlasters, ReturnSpineControllerToPool);
  ReturnAll(activeCombos, ReturnSpineControllerToPool);
}

// These variables are not members of a manager, so they would otherwise carry over to the next
// one.
void SpinePools::ClearSpinePools() {
  skeletons.Clear();
  missionSkeletons.Clear();
  spineParent = nullptr;
  activeColorBlasters.clear();
  activeCombos.clear();
  activePropellerCombos.clear();
  particleSpines.clear();
  spineGeneration = 0;
}
