/*
 * Runs four rules, for combos, blasters, bombs and rockets, that decide when a forced tutorial is
 * due. The remote JSON gives the rules their settings once. Leaving board play clears what they
 * know of the level and works out whether the coming one needs checking at all. CheckTutorial then
 * asks them in turn, and the first one shown closes the check until the next reset.
 */
#include "guidance/tutorials/adaptive/DynamicSmartTutorialController.h"

#include "board/level/LevelManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/data/Json.h"
#include "foundation/signals/BoardSignals.h"
#include "guidance/tutorials/TutorialManager.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"

ENGINE_COMPONENT(DynamicSmartTutorialController);

static const RemoteConfigDefinitionClass<DynamicSmartTutorialRemoteConfigs> smartTutorialSettings;

void DynamicSmartTutorialController::OnCreated() {
  Singleton::OnCreated();
  if (!IsInstance()) return;
  MarketingSDK::RemoteConfig().ListenToLoadingCompleted({this, &DynamicSmartTutorialController::InitializeRules});
  Signals::Get<BoardStateChanged>().AddListener(this, [this](BoardState, BoardState newState) {
    if (newState == BoardState::NotInBoardPlay) ResetForNewLevel();
  });
}

void DynamicSmartTutorialController::InitializeRules() {
  // Initialize subscribes the active rules to signals, so a second completed load must not get
  // past this line. The flag is set before parsing, so a failed parse is not retried either.
  if (std::exchange(_areRulesInitialized, true)) return;
  std::string error;
  std::optional<::SmartTutorialRemoteConfigs> parsed;
  if (!Engine::ReadJson(DynamicSmartTutorialRemoteConfigs::SmartTutorialConfigs, parsed, error) || !parsed)
    return Log::Warning("SmartTutorialConfigs is not a JSON object, so smart tutorials are off. {}", error);
  const auto& c = SmartTutorialRemoteConfigs = *parsed;
  _combo.Initialize(c.ComboActive, c.ComboWaitLevel, c.ComboCheckCount, c.ComboCountForSkip, c.ComboMoveGapForSkip);
  _blaster.Initialize(c.BlasterActive, c.BlasterWaitLevel, c.BlasterCheckCount, c.BlasterCountForSkip,
                      c.BlasterMoveGapForSkip);
  _bomb.Initialize(c.BombActive, c.BombWaitLevel, c.BombCheckCount, c.BombCountForSkip, c.BombMoveGapForSkip);
  _rocket.Initialize(c.RocketActive, c.RocketWaitLevel, c.RocketCheckCount, c.RocketCountForSkip,
                     c.RocketMoveGapForSkip);
}

void DynamicSmartTutorialController::ResetForNewLevel() {
  _shouldCheckForThisLevel = false;
  for (DynamicSmartTutorialLogicBase* rule : Rules()) {
    rule->ResetForNewLevel();
    _shouldCheckForThisLevel |= rule->IsPossibleShowInThisLevel();
  }
  // Bonus and connect-items levels are ruled out last, after the loop has reset every rule in any
  // case.
  const Ref<Level> level = LevelManager::Instance()->CurrentLevel();
  if (!level || level->IsBonus() || level->IsConnectItems()) _shouldCheckForThisLevel = false;
}

bool DynamicSmartTutorialController::CheckTutorial() {
  if (!IsPossibleShowTutorial()) return false;
  // The order of Rules() is the priority: when a combo and a rocket are both due, the combo is
  // shown and the rocket has to wait for a later level.
  for (DynamicSmartTutorialLogicBase* rule : Rules()) {
    if (!rule->ShouldShowTutorial()) continue;
    rule->ShowTutorial();
    _shouldCheckForThisLevel = false;
    return true;
  }
  return false;
}

bool DynamicSmartTutorialController::IsPossibleShowTutorial() {
  const auto& self = Instance();
  // The limit is inclusive: with MinMoves at 6, six remaining moves pass and five do not.
  return self && self->_shouldCheckForThisLevel &&
         LevelManager::Instance()->CurrentLevel()->RemainingMoveCount() >= self->SmartTutorialRemoteConfigs.MinMoves;
}

bool DynamicSmartTutorialController::IsSkipCountAboveLimit(PieceType pieceType) {
  if (!Instance()) return false;
  // A piece that maps to None matches no rule and falls through to false.
  for (const DynamicSmartTutorialLogicBase* rule : Instance()->Rules())
    if (rule->GetType() == GetDynamicSmartTutorialTypeFromPieceType(pieceType)) return rule->IsSkipCountAboveLimit();
  return false;
}

bool DynamicSmartTutorialController::IsSkipCountAboveLimitForCombo() {
  return Instance() && Instance()->_combo.IsSkipCountAboveLimit();
}

bool DynamicSmartTutorialController::ShouldCheckForCheckCount() {
  const TutorialManager& tutorials = *TutorialManager::Instance();
  return tutorials.LevelTutorialQueue.empty() && tutorials.IsTutorialFinishedForThisLevel() && !tutorials.IsInTutorial;
}
