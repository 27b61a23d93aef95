/*
 * Keeps one reusable copy of each particle effect, stored under the id of its template. The common
 * effects are made with the manager, those of items without a planned pool in Initialize, and the
 * rest when a level that needs them is created. Lookups never create anything, so an effect has to
 * be made before it is asked for. The manager also connects the link signals to the tint and to
 * the effects that vary with link length, and takes part in counting active bombs.
 */
#include "board/effects/particles/ParticleManager.h"

#include "board/grid/LinkRules.h"
#include "board/items/ItemUtils.h"
#include "board/items/MetaManager.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolDataCalculator.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/assets/Templates.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/GameFlowSignals.h"

ENGINE_COMPONENT(ParticleManager);

namespace {

// These are created with the manager, because every level may need them.
constexpr std::string_view Always[] = {"coinStreamParticleSystem",
                                       "starStreamParticleSystem",
                                       "goldTrailParticleSystem",
                                       "rocketTrailParticleSystem",
                                       "hintHighlightParticle",
                                       "targetHighlightParticle",
                                       "eggCrushParticle",
                                       "blueRocketParticle",
                                       "bluePieceHintParticle",
                                       "redPieceHintParticle",
                                       "greenPieceHintParticle",
                                       "yellowPieceHintParticle",
                                       "purplePieceHintParticle",
                                       "lightPanelLightPiece2HpDamageParticle",
                                       "lightPanelLightPiece1HpDamageParticle",
                                       "lightPanelLightPiece2HpIdleParticle",
                                       "lightPanelLightPiece1HpIdleParticle",
                                       "lightPanelLightPiece0HpIdleParticle",
                                       "roadBlockTopUDestroyParticle",
                                       "roadBlockTopDDestroyParticle",
                                       "roadBlockTopLDestroyParticle",
                                       "roadBlockTopRDestroyParticle",
                                       "roadBlockLAdditionalDamageParticle",
                                       "roadBlockRAdditionalDamageParticle",
                                       "roadBlockUAdditionalDamageParticle",
                                       "roadBlockDAdditionalDamageParticle",
                                       "bombSize1ParticleSystem",
                                       "bombSize3ParticleSystem",
                                       "bombSize5ParticleSystem",
                                       "bombSize7ParticleSystem",
                                       "circularPieceColorBlasterParticleSystem",
                                       "bluePieceColorBlasterParticleSystem",
                                       "redPieceColorBlasterParticleSystem",
                                       "yellowPieceColorBlasterParticleSystem",
                                       "greenPieceColorBlasterParticleSystem",
                                       "purplePieceColorBlasterParticleSystem",
                                       "coinPieceColorBlasterParticleSystem",
                                       "colorBlasterComboConverterParticleSystem"};

Ref<Object> TemplateOf(std::string_view name) { return Engine::Templates::Find("particles/" + std::string(name)); }

// Whether the coming levels use items of this class.
bool IsNeeded(std::string_view itemType) {
  const auto& planned = PoolDataCalculator::LastCalculatedPoolDataContainer.GetTypePoolInformations();
  const auto found = planned.find(std::string(itemType));
  // An item can be planned with a count of 0, and then its effects are not made yet.
  return found != planned.end() && found->second.initialGenerationCount > 0;
}

}  // namespace

void ParticleManager::OnCreated() {
  Singleton::OnCreated();
  // A second manager stops here, before it makes copies or subscribes to signals.
  if (!IsInstance()) return;
  for (const std::string_view name : Always) Create(name);
  // The colours are loaded before the tint starts to listen, because it ignores changes while it
  // has none.
  _tint.Load();
  Signals::Get<SpecialPieceTypeChangedForCurrentLink>().AddListener(&_tint,
                                                                    &LinkTint::OnSpecialPieceTypeChangedForCurrentLink);
  Signals::Get<LinkFinished>().AddListener(this, &ParticleManager::OnLinkFinished);
  // The flag for superpower selections is dropped, so their stack sizes are recorded as well.
  Signals::Get<LinkStackChanged>().AddListener(
      this, [this](const std::vector<Ref<Piece>>& stack, bool) { OnLinkStackChanged(stack); });
  Signals::Get<LevelCreated>().AddListener(this, &ParticleManager::OnLevelCreated);
}

void ParticleManager::Initialize() { CreateParticlesForCellMetas(); }

// Creates the effects of items without a planned pool; the others are created with their levels.
void ParticleManager::CreateParticlesForCellMetas() {
  const PoolDataContainer& planned = PoolDataCalculator::LastCalculatedPoolDataContainer;
  for (const auto& meta : MetaManager::GetAllCellMetas())
    if (!planned.DoesItemMetaExistInTypePoolList(*meta)) CreateSelectedDamageAndDestroyAnimationsForItemMeta(*meta);
  // Runs after the cell effects exist, since only materials that are already registered can be set
  // to the colours of step 0.
  _tint.OnSpecialPieceTypeChangedForCurrentLink(PieceType::None, PieceType::None, 0);
  for (const auto& meta : MetaManager::GetAllShieldMetas())
    if (!planned.DoesItemMetaExistInTypePoolList(*meta)) CreateDamageAndDestroyAnimationForItemMeta(*meta);
}

// Runs for every level. Effects from earlier levels are found again by their template id, so only
// new ones are copied.
void ParticleManager::OnLevelCreated() {
  ForgetActiveBombs();
  for (const auto& meta : MetaManager::GetAllCellMetas())
    if (IsNeeded(Game::Common::Utils::GetTypeForItemMeta(meta.get())))
      CreateSelectedDamageAndDestroyAnimationsForItemMeta(*meta);
  for (const auto& meta : MetaManager::GetAllShieldMetas())
    if (IsNeeded(Game::Common::Utils::GetTypeForItemMeta(meta.get())))
      CreateDamageAndDestroyAnimationForItemMeta(*meta);
}

void ParticleManager::Create(std::string_view name) {
  // A name without a template is skipped silently.
  if (const Ref<Object> prototype = TemplateOf(name)) GetOrCreateParticleSystem(*prototype);
}

MultipleParticleSystemParent& ParticleManager::GetOrCreateParticleSystem(const Object& prototype) {
  // Items that use the same template share one group, and a repeated request returns it unchanged.
  if (const auto found = _particleSystemsParents.find(prototype.Id()); found != _particleSystemsParents.end())
    return *found->second;
  // The copy becomes a child of the manager's object.
  Object& made = prototype.Copy(&GetObject());
  auto& group = made.Add<MultipleParticleSystemParent>();
  _particleSystemsParents[prototype.Id()] = group;
  if (auto* variable = made.Get<BasicPieceDestroyParticle>()) {
    // Only effects with this component vary with link length. They are listed separately so that
    // OnLinkFinished need not search all groups.
    variable->Initialize(basicPieceDestroyParticleData);
    _variableBasicPieceDestroyParticles.emplace_back(variable);
  }
  return group;
}

void ParticleManager::CreateSelectedDamageAndDestroyAnimationsForItemMeta(const CellMeta& meta) {
  if (meta.selectedParticle) {
    MultipleParticleSystemParent& group = GetOrCreateParticleSystem(*meta.selectedParticle);
    // The material is copied once per group, so that tinting changes neither the template nor
    // other users of the material. If two items share the group, the second finds ParticleMaterial
    // set and keeps it.
    if (auto* glow = group.GetObject().GetInChildren<Engine::ParticleSystem>(true); glow && !group.ParticleMaterial) {
      glow->material = (glow->material ? glow->material : Engine::Material::Plain())->Copy();
      group.CacheParticleMaterial(glow->material);
    }
    // Only basic pieces are tinted by the link. Without a glow the material is null, which the
    // tint skips.
    if (BoardUtils::IsBasicPiece(meta.ItemId()))
      _tint.SetSelectedParticleMaterial(meta.ItemId(), group.ParticleMaterial);
  }
  CreateDamageAndDestroyAnimationForItemMeta(meta);
}

void ParticleManager::CreateDamageAndDestroyAnimationForItemMeta(const ItemMeta& meta) {
  for (const std::string& name : meta.particles) Create(name);
  // The list holds pointers so that neither collection is copied. The cast picks the animations
  // that are particle effects, and the others need nothing here.
  for (const auto* animations : {&meta.DamageAnimationMetas, &meta.GetDestroyAnimationMetas()})
    for (const auto& animation : *animations)
      if (const auto* particle = dynamic_cast<const ParticleMeta*>(animation.get());
          particle && particle->particleSystem)
        GetOrCreateParticleSystem(*particle->particleSystem);
}

// Returns null both without a manager and for an unknown id, but only the second case is logged.
// Callers have to check the result.
ParticleManager::Group ParticleManager::GetParticle(int instanceID) {
  if (!Instance()) return nullptr;
  const auto& groups = Instance()->_particleSystemsParents;
  if (const auto found = groups.find(instanceID); found != groups.end()) return found->second;
  Log::Error("ParticleSystem is not created before request for instanceID : {}", instanceID);
  return nullptr;
}

// Goes from the name to the template, and from the template's id to the group. A wrong name gives
// null without a log entry, while a template whose group was never made is logged by GetParticle.
ParticleManager::Group ParticleManager::Find(std::string_view name) {
  const Ref<Object> prototype = Instance() ? TemplateOf(name) : nullptr;
  return prototype ? GetParticle(prototype->Id()) : nullptr;
}

void ParticleManager::ReturnBombParticle() {
  // The count stops at 0, so a bomb that returns after the count was reset cannot make it
  // negative.
  _activeBombCount = std::max(0, _activeBombCount - 1);
  // The board checks its columns again after every returned bomb, once the count is up to date.
  if (BoardManager::Instance()) BoardManager::Instance()->CheckForAllColumnsStabilization();
}

void ParticleManager::StopEmittingAllParticles() {
  // Passing true also removes the particles that are still visible, instead of letting them fade
  // out.
  for (const auto& [id, group] : _particleSystemsParents) group->StopAll(true);
}

void ParticleManager::OnLinkStackChanged(const std::vector<Ref<Piece>>& stack) {
  // LinkFinished does not carry the length of the link, so the latest size is remembered here.
  _lastFinishedLinkCount = static_cast<int>(stack.size());
}

void ParticleManager::OnLinkFinished() {
  const int linkSize = std::exchange(_lastFinishedLinkCount, 0);  // LinkFinished may come more than once per link
  // A link of 5 is configured with 5 on the first signal, and a repeat finds 0 and ends here.
  // Otherwise Configure(0) would select the shortest range and overwrite the settings just made.
  if (linkSize == 0 || !RemoteConfigs::VariableBasicPieceDestroyAnimsActive) return;
  for (const auto& particle : _variableBasicPieceDestroyParticles) particle->Configure(linkSize);
}
