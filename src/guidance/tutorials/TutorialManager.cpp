/*
 * Runs one tutorial at a time and keeps the cells that a forced link may take. ShowTutorial ends a
 * running tutorial, starts the new one and opens its popup, mostly after a delay. Its end, whether
 * reported by the tutorial or forced, goes through OnTutorialFinished, which undoes the start,
 * sends the analytics event and may start what follows. Delayed calls compare _showingNumber with
 * the number they were made with, so those of an ended tutorial do nothing. The link targets have
 * a life of their own: they are set by InitTutorialTargets and can outlast the tutorial.
 */
#include "guidance/tutorials/TutorialManager.h"

#include "board/effects/flights/MissionElementInGameAnimController.h"
#include "board/grid/BoardGeometry.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/assets/Resources.h"
#include "engine/device/DebugOption.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/TutorialSignals.h"
#include "foundation/utils/Lists.h"
#include "guidance/tutorials/TutorialAnalytics.h"
#include "guidance/tutorials/TutorialInfos.h"
#include "guidance/tutorials/TutorialMetas.h"
#include "guidance/tutorials/kinds/LevelElementTutorial.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"

ENGINE_COMPONENT(TutorialManager);

namespace {

constexpr float FirstTutorialDelay = 0.15f, LaterTutorialDelay = 0.6f, TargetPanelDelay = 0.8f;

const auto noTutorialsOption =
    Engine::DebugOption::Switch("Level", "no-tutorials", TutorialManager::AreTutorialsDisabled);

// Gives null both for a null meta and for one of another kind, so callers need a single test.
const ForcedMechanicTM* AsForcedLink(const TutorialBase::Meta* meta) {
  return dynamic_cast<const ForcedMechanicTM*>(meta);
}

bool IsOnlyRead(TutorialType type) {
  using enum TutorialType;
  return type == LevelElement || type == TargetPanel || type == TargetReminder || type == BonusLevel;
}

}  // namespace

void TutorialManager::OnCreated() {
  Singleton::OnCreated();
  // An object that is not the singleton instance stops here, or it would listen to the levels and
  // the menu as well.
  if (!IsInstance()) return;
  using Engine::Resources;
  ForcedMechanicsInfos = Resources::Load<ForcedMechanicsTutorialInfos>("ForcedMechanicsTutorialInfos");
  ForcedSpecialMechanicsInfos = Resources::Load<SpecialPieceTutorialInfos>("SpecialPieceTutorialInfos");
  ForcedSpecialComboMechanicsInfos = Resources::Load<SpecialComboPieceInfos>("SpecialComboPieceInfos");
  // The member has the name of its type and hides it within the class, hence the leading colons
  // here and below.
  SuperPowerTutorialInfos = Resources::Load<::SuperPowerTutorialInfos>("SuperPowerTutorialInfos");
  BonusLevelTutorialInfo = Resources::Load<::BonusLevelTutorialInfo>("BonusLevelTutorialInfo");
  LevelElementInfos = Resources::Load<::LevelElementInfos>("LevelElementInfos");
  CreateTutorialKinds();
  ListenToLevels();
  ListenToMenu();
}

void TutorialManager::ShowTutorial(const std::shared_ptr<TutorialBase>& tutorial,
                                   const std::shared_ptr<TutorialBase::Meta>& meta) {
  // The old tutorial ends as a forced one, so it does not start a queued tutorial of its own just
  // before this one.
  ForceQuitTutorial();
  if (BoardManager& board = *BoardManager::Instance(); !board.IsLinkStackEmpty()) board.CancelLink(false);
  ClearForcedTutorialTargets();  // those of a super power outlast their tutorial

  const TutorialType type = tutorial->GetTutorialType();
  IsInTutorial = true;
  // ForceQuitTutorial leaves this flag set. If it stayed, the normal end of the new tutorial would
  // pass for a forced one and nothing would follow it.
  _isForceQuitTriggered = false;
  IsSingleTapTutorial = tutorial->IsSingleTapTutorial();
  // Other kinds of meta leave the piece of the latest forced link in place.
  if (const auto* link = AsForcedLink(meta.get()))
    CachedSpecialPieceType = static_cast<PieceType>(link->specialPieceId);
  _currentTutorialBase = tutorial;
  _currentTutorialMeta = tutorial->TutorialMeta = meta;
  ++_showingNumber;
  Signals::Get<TutorialStateChanged>().Dispatch(true, type);

  const std::shared_ptr<WindowProperties> properties = tutorial->GetWindowProperties(meta.get());
  tutorial->OnTutorialFinished.Add(this, &TutorialManager::OnTutorialFinished);
  tutorial->OnTutorialStepChanged.Add(this, &TutorialManager::OnTutorialStepChanged);
  tutorial->StartTutorial(meta.get());

  // Level element popups count too: a forced link that comes after one waits 0.6, not 0.15. The
  // target panel waits 0.8 in either case.
  const bool isFirst = _shownTutorialCountInLevel++ == 0;
  // This popup has no delay to bridge, so the board is not blocked for it.
  if (type == TutorialType::LevelElement) return OpenTutorialWindow(0, properties);
  const float delay = type == TutorialType::TargetPanel ? TargetPanelDelay
                      : isFirst                         ? FirstTutorialDelay
                                                        : LaterTutorialDelay;
  // Keeps the player from moving during the delay before the popup.
  SetBoardBlocked(true);
  const auto unblock = [this, showing = _showingNumber] {
    // If this tutorial has ended by then, a block in force belongs to a later one and must stay.
    if (showing == _showingNumber) SetBoardBlocked(false);
  };
  Game::Common::Utils::DelayedCall(delay, {this, unblock}, LevelManager::LevelUniqueId, true);
  OpenTutorialWindow(delay, properties);
}

void TutorialManager::OpenTutorialWindow(float delay, const std::shared_ptr<WindowProperties>& properties) {
  const auto open = [this, properties, showing = _showingNumber] {
    // After an end in the meantime, _currentTutorialBase would be null or a different tutorial.
    if (showing == _showingNumber)
      UIFrameHelper::UIFrame->OpenWindow(_currentTutorialBase->TutorialPanelName(), properties);
  };
  Game::Common::Utils::DelayedCall(delay, {this, open}, LevelManager::LevelUniqueId, false);
}

// Passes on changes only, so OnTutorialFinished can release the board without knowing whether it
// was blocked.
void TutorialManager::SetBoardBlocked(bool isBlocked) {
  if (std::exchange(_isBoardBlocked, isBlocked) != isBlocked)
    BoardManager::Instance()->SetInputBlocking("ShowTutorial", isBlocked);
}

void TutorialManager::ForceQuitTutorial() {
  if (!_currentTutorialBase) return;
  // Must be set before OnTutorialFinished, which reads it to close the popup in any case and to
  // start nothing afterwards.
  _isForceQuitTriggered = true;
  ClearForcedTutorialTargets();
  OnTutorialFinished();
}

void TutorialManager::OnTutorialFinished() {
  // The members are emptied first, so a ForceQuitTutorial called during the steps below returns at
  // once. The local pointers keep the tutorial and its meta alive until the end of this method. A
  // tutorial must be running.
  const std::shared_ptr<TutorialBase> tutorial = std::exchange(_currentTutorialBase, nullptr);
  const std::shared_ptr<TutorialBase::Meta> meta = std::exchange(_currentTutorialMeta, nullptr);
  const TutorialType type = tutorial->GetTutorialType();
  // Cancels a popup or an unblocking that is still waiting.
  ++_showingNumber;
  tutorial->OnTutorialFinished.Remove(this, &TutorialManager::OnTutorialFinished);
  tutorial->OnTutorialStepChanged.Remove(this, &TutorialManager::OnTutorialStepChanged);
  tutorial->StopTutorial();
  if (tutorial->ShouldBeClosedFromManager() || _isForceQuitTriggered)
    UIFrameHelper::UIFrame->CloseWindow(tutorial->TutorialPanelName(), true);
  // The delayed unblocking no longer acts once the number has changed, so the board has to be
  // released here.
  SetBoardBlocked(false);
  if (IsOnlyRead(type)) BoardManager::Instance()->Input.IgnoreDoubleTap();
  IsInTutorial = false;
  // The meta may be gone after this method, and this raw pointer does not own it. The target cells
  // stay, as those of a super power are still needed.
  _tutorialMeta = nullptr;
  Signals::Get<TutorialStateChanged>().Dispatch(false, type);

  const ForcedMechanicTM* link = AsForcedLink(meta.get());
  // A link that makes a special piece counts as well, because the piece it made is to be explained
  // even when the queue is empty.
  _willHaveNewTutorialOnNextMove = !LevelTutorialQueue.empty() || (link && link->isSpecialPieceLink);
  TutorialAnalytics::SendEventForTutorial(tutorial.get());
  // The event above is sent for forced ends too, but neither a queued tutorial nor the flight to
  // the mission follows them.
  if (_isForceQuitTriggered) return;

  if (tutorial->IsCheckTutorialAfterFinish())
    ShowNextQueuedTutorial();
  else if (type == TutorialType::LevelElement && !RemoteConfigs::OnBoardNewLevelElementTutorialActive)
    FlyElementToMission(_levelElementTutorial->GetShownLevelElementId());
}

// The popup is closed and opened again because its properties are asked for anew for the changed
// step. The tutorial itself runs on with the same meta and showing number.
void TutorialManager::OnTutorialStepChanged() {
  TutorialAnalytics::SendEventForTutorial(_currentTutorialBase.get());
  UIFrame& frame = *UIFrameHelper::UIFrame;
  frame.CloseWindow(_currentTutorialBase->TutorialPanelName(), true);
  frame.OpenWindow(_currentTutorialBase->TutorialPanelName(),
                   _currentTutorialBase->GetWindowProperties(_currentTutorialMeta.get()));
}

// Does nothing for an element that the level does not ask for. The sorting override lasts from
// here until the arrival, where the flight goes back to the pool as the last step.
void TutorialManager::FlyElementToMission(int itemId) const {
  if (!LevelManager::Instance()->CurrentLevel()->IsInMissionTargets(itemId)) return;
  Signals::Get<MissionItemToggleOverrideSorting>().Dispatch(true);
  auto& flight = PoolManager::Get<MissionElementInGameAnimController>();
  const auto onArrived = [&flight, itemId] {
    Signals::Get<MissionItemToggleOverrideSorting>().Dispatch(false);
    Signals::Get<RequestPlayMissionItemTutorialHitParticle>().Dispatch(itemId);
    PoolManager::ReturnToPool(flight);
  };
  flight.PlayAnimationForTutorialElement(itemId, Vec3(1, 1, 1) * tutorialMissionElementScale,
                                         tutorialMissionElementAnimDownOffset, tutorialMissionElementScaleDuration,
                                         {&flight, onArrived});
}

// Old targets are dropped in any case; the two types tested below set no new ones. The meta is
// kept as a raw pointer, so its owner must keep it alive until the targets are cleared or the
// tutorial ends.
void TutorialManager::InitTutorialTargets(const TutorialBase::Meta* meta, const std::vector<Vec2Int>& locations,
                                          TutorialType type) {
  ClearForcedTutorialTargets();
  if (type == TutorialType::LevelElement || type == TutorialType::TargetPanel) return;
  TutorialCellLocations = locations;
  for (const Vec2Int location : locations)
    TutorialCellBoardCells.emplace_back(BoardUtils::TryGetBoardCellFromLocation(location));
  _tutorialType = type;
  _tutorialMeta = meta;
}

// LastLinkLocation is left alone, so it can still be read after the targets are gone.
void TutorialManager::ClearForcedTutorialTargets() {
  _tutorialType = TutorialType::None;
  TutorialCellLocations.clear();
  TutorialCellBoardCells.clear();
  TutorialLocationCurrentIndex = 0;
  _tutorialMeta = nullptr;
  _isTriggeredReverseTutorialLink = false;
}

bool TutorialManager::InSpecialPieceComboTutorial() const {
  const ForcedMechanicTM* link = AsForcedLink(_tutorialMeta);
  return link && link->isSpecialPieceComboLink;
}

bool TutorialManager::IsAskingForCombo() const {
  return _tutorialType == TutorialType::ForcedSpecialPieceCombo || InSpecialPieceComboTutorial();
}

// Tells whether the player may take this cell next. Single taps and combos accept any target in
// any order. Otherwise the order counts, and the first cell fixes the direction: starting at the
// last target turns it round if the level allows that. With targets A, B, C in reverse, index 0
// expects C (3 - 1 - 0 = 2) and index 1 expects B.
bool TutorialManager::IsLinkingCorrectForForcedTutorial(Vec2Int location) {
  const std::vector<Vec2Int>& targets = TutorialCellLocations;
  if (IsSingleTapTutorial || IsAskingForCombo()) return Game::Common::Contains(targets, location);

  const auto index = static_cast<std::size_t>(TutorialLocationCurrentIndex);
  // All targets are already held, or there are none.
  if (index >= targets.size()) return false;
  if (index == 0 && location == targets.front())
    _isTriggeredReverseTutorialLink = false;
  else if (index == 0 && location == targets.back() &&
           LevelManager::Instance()->CurrentLevel()->canReverseLinkOnTutorial)
    _isTriggeredReverseTutorialLink = true;
  return location == targets[_isTriggeredReverseTutorialLink ? targets.size() - 1 - index : index];
}

// The meta, the cells and the direction are read before the targets are cleared, since clearing
// resets all three. A reversed link ends on the first target. Those of a super power stay until
// the next ShowTutorial or a forced end, unless something else clears them. The signal goes out
// last, so its listeners find this state settled.
void TutorialManager::LinkFinishedOnTutorial() {
  if (const ForcedMechanicTM* link = AsForcedLink(_tutorialMeta); link && link->isSpecialPieceLink)
    ShouldTriggerForcedSpecialTutorial = true;
  if (!TutorialCellLocations.empty())
    LastLinkLocation = _isTriggeredReverseTutorialLink ? TutorialCellLocations.front() : TutorialCellLocations.back();
  if (_tutorialType != TutorialType::SuperPower) ClearForcedTutorialTargets();
  Signals::Get<ForcedTutorialFinishedSignal>().Dispatch();
}
