/*
 * Keeps the registry of event managers and opens their popups one after another on the home page,
 * at the start of a session and after a level. A pass sorts the managers, lowest priority value
 * first, asks them in turn and stops at the first that wants to act. It goes on when that manager
 * hands its turn back or the rewards of its popup have finished. The registry is static and
 * survives Initialize, while the sequence with its counters, listeners and tweens is built anew.
 */
#include "events/framework/EventSystemController.h"

#include <algorithm>

#include "board/level/LevelManager.h"
#include "engine/tween/Tweens.h"
#include "events/framework/AutoPopConditions.h"
#include "events/framework/EventSystemConditionHelper.h"
#include "events/framework/EventSystemRemoteConfigs.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/managers/StaticReset.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "meta/rewards/MenuRewardsManager.h"
#include "meta/scenes/MetaSceneManager.h"
#include "player/GlobalSaveData.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/menu/pager/MainMenuPages.h"
#include "ui/menu/pager/MenuBlock.h"

namespace {

constexpr float CappedPriority = 1000;  // Managers from here up wait for a pass with room.
constexpr float FirstSessionPopupDelay = 0.6f, PopupDelay = 0.4f;
constexpr float AnswersDelay = 0.3f;  // until the other first answers are there too, so that the best one wins
// A late first answer can rejoin the pass of the session's start while no more popups than this
// have been shown.
constexpr int MostPopupsBeforeALateOne = 1;

// Runs the passes. Its listeners and its pending call end with it.
class AutoPopupSequence : public Tracked {
 public:
  // Static, so that managers registered before Initialize are still known to the sequence it
  // builds.
  static inline std::vector<Ref<IBaseEventManager>> Managers;
  EventSystemState State = EventSystemState::SessionStart;
  AutoPopConditions Conditions;

  void Listen() {
    Signals::Get<LevelFinished>().AddListener(this, &AutoPopupSequence::OnLevelFinished);
    Signals::Get<RequestAutoUISequence>().AddListener(this, &AutoPopupSequence::OnTurnHandedBack);
    Signals::Get<UpdateConditionalAutoPopStatus>().AddListener(
        this,
        [this](ConditionTriggeredAutoPopType condition, bool status) { Conditions.UpdateStatus(condition, status); });
    Signals::Get<LevelLoaded>().AddListener(this, [this] { Conditions.ClearFlags(); });
    Signals::Get<ActivePopupCountChanged>().AddListener(this, [this](int count) { _openPopups = count; });
    Signals::Get<ShowLevelStartPopup>().AddListener(this, [this] { _hasChosenToPlay = true; });
    // A reward popup that opens before the pass takes up room, although no manager had a turn for
    // it.
    Signals::Get<RewardEarnPopupStateChanged>().AddListener(this, [this](bool isOpen) {
      if (isOpen && !_hasPassStarted) CountPopupsWithoutTurn(1);
    });
    Signals::Get<MainMenuSelectedIndexChangedSignal>().AddListener(this, [this](int page, bool) { _menuPage = page; });
    // A snapshot: the answer of a manager that registers later is ignored by OnBackendAnswered.
    _unanswered = EventSystemController::AllEventManagers();
  }

  // An online event is asked at the session's start, before the backend has told its state. With its first answer it
  // may still join that pass, unless the player has gone on to something else.
  void OnBackendAnswered(IBaseEventManager& manager) {
    // The erase comes first in the condition, so a first answer is used up even if it comes too
    // late to matter.
    if (std::erase(_unanswered, &manager) == 0 || State != EventSystemState::SessionStart ||
        _uiShownCountOnMainMenu > MostPopupsBeforeALateOne)
      return;
    manager.IsAutoUICheckedForAction = false;
    SortManagers();
    _mustChooseAgain = true;
    // A pass that is still running needs no restart, as its next choice already uses the new
    // order.
    if (_isPassOver) PlayWhenAtRest(AnswersDelay);
  }

  // The popups that were shown before the absence no longer count.
  void OnPlayerReturned(IBaseEventManager& manager) {
    _uiShownCountOnMainMenu = _popupsWithoutTurn = 0;
    _hasChosenToPlay = false;
    // Only this manager is asked again; the others keep their mark from the last pass.
    manager.IsAutoUICheckedForAction = false;
    PlayWhenAtRest(AnswersDelay);
  }

  void ListenToRewards(bool listens) {
    auto& finished = Signals::Get<MenuRewardsDataAnimationFinished>();
    // Removed first, so that repeated calls leave a single subscription and a popup's rewards do
    // not resume the pass twice.
    finished.RemoveListener(this, &AutoPopupSequence::OnRewardsFinished);
    if (listens) finished.AddListener(this, &AutoPopupSequence::OnRewardsFinished);
  }

  void CountPopupsWithoutTurn(std::size_t count) { _popupsWithoutTurn += static_cast<int>(count); }

  // True means the popup is already counted, so ask only when it will really be opened.
  bool TakeRoomForPopup() {
    if (!HasRoomForPopup()) return false;
    CountPopupsWithoutTurn(1);
    return true;
  }

  bool HasRoomForPopup() const {
    const int most = EventSystemRemoteConfigs::AutoPopupMaxCountInARow;
    // A limit of 0 or less means no limit. With a limit of 3, two popups of the rewards and one of
    // the pass leave no room.
    return most <= 0 || _popupsWithoutTurn + _uiShownCountOnMainMenu < most;
  }

  // Starts the pass, or resumes it after the rewards of a popup.
  void OnRewardsFinished() {
    if (MenuRewardsManager::ShouldBlockUIForOfflineCases()) return ListenToRewards(false);
    bool resumes = false;
    for (const Ref<IBaseEventManager>& manager : EventSystemController::AllEventManagers()) {
      if (!_hasPassStarted) manager->IsAutoUICheckedForAction = false;
      // An active manager whose popup brings rewards gets no separate end of turn here: the
      // finished rewards are its end.
      if (manager->IsAutoUIActive && manager->HasAutoUIAnimationMenuRewardSequence) {
        manager->IsAutoUIActive = false;
        resumes = true;
      }
    }
    // Rewards that belong to no popup of the pass must not push a running pass forward.
    if (!resumes && _hasPassStarted) return;
    if (!std::exchange(_hasPassStarted, true)) SortManagers();
    PlayManagerAutoUI(false);
  }

  bool IsHomeAtRest() const {
    return GameStatus::CurrentGameState == GameState::Menu && _menuPage == MainMenuPages::Home && _openPopups == 0 &&
           UIFrameHelper::CanUserGiveInput() && !MetaSceneManager::IsCelebratingScene() &&
           !MenuRewardsManager::ShouldBlockUIForOfflineCases();
  }

 private:
  static void SortManagers() {
    // Priorities are read once up front, because a manager computes them from its current state
    // and the comparison needs fixed values. A team event with a base of 10 counts as 5 while it
    // holds a reward, and so moves ahead.
    std::vector<std::pair<float, Ref<IBaseEventManager>>> keyed;
    for (const Ref<IBaseEventManager>& manager : EventSystemController::AllEventManagers())
      keyed.emplace_back(manager->GetEventPriority(), manager);
    std::stable_sort(keyed.begin(), keyed.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    Managers.clear();
    for (const auto& [priority, manager] : keyed) Managers.push_back(manager);
  }

  void PlayWhenAtRest(float delay) {
    _isPassOver = false;
    // At most one look is pending; a newer request replaces the older one.
    _nextLook.Kill();
    _nextLook = Engine::Tweens::Call(delay, this, [this] {
      if (_hasChosenToPlay) return;
      // While home is busy this looks again every 0.4 seconds, until it is at rest or the player
      // has chosen to play.
      IsHomeAtRest() ? PlayManagerAutoUI(false) : PlayWhenAtRest(PopupDelay);
    });
  }

  void OnLevelFinished(bool isSuccess) {
    if (LevelManager::LastWonLevelDifficulty() == LevelDifficulty::CI) return;
    _nextLook.Kill();
    _uiShownCountOnMainMenu = _popupsWithoutTurn = 0;
    _hasPassStarted = _hasSold = _hasChosenToPlay = false;
    // The pass does not start here but in OnRewardsFinished, once the rewards of the level have
    // been shown.
    ListenToRewards(true);
    // Must be set before the conditions are reported, because the check of OnLevelFailed reads it.
    State = isSuccess ? EventSystemState::LevelEndWin : EventSystemState::LevelEndLose;
    EventSystemConditionHelper::OnLevelFinished(isSuccess);
  }

  void OnTurnHandedBack(const Ref<IBaseEventManager>& manager) {
    // Only the manager whose turn it is can hand it back, and only once; otherwise two popups
    // could follow one.
    if (!manager || !std::exchange(manager->IsAutoUIActive, false)) return;
    if (!MenuRewardsManager::ShouldBlockUIForOfflineCases()) PlayManagerAutoUI(false);
  }

  // Finds the next manager that wants to act. Pass true when a delay has just gone by, so that
  // skipping a manager does not make the player wait again.
  void PlayManagerAutoUI(bool shouldIgnoreDelay) {
    if (_hasChosenToPlay) return;  // a popup would cover the start of the level
    _isPassOver = false;
    for (const Ref<IBaseEventManager>& manager : EventSystemController::AllEventManagers()) {
      if (manager->IsAutoUICheckedForAction) continue;
      if (!HasRoomForPopup()) break;  // whatever it is, it comes after the next level
      // Ends the pass instead of skipping, since the sorting puts the lower values first. With 2
      // allowed at once and two shown, a manager of priority 1200 waits while one of 900 still
      // gets its turn.
      if (manager->GetEventPriority() >= CappedPriority &&
          _uiShownCountOnMainMenu >= EventSystemRemoteConfigs::AutoPopupMaxCountAtOnce)
        break;
      // Marked before it is asked, so a manager that declines is not asked again in this pass.
      // RequestPopup takes the mark back when the choice has to be repeated.
      manager->IsAutoUICheckedForAction = true;
      if (manager->SellsInAutoPopup() && _hasSold) continue;
      if (!manager->WillMakeActionAfterMenuRewards()) continue;
      // Blocked during the delay, so that the player does not scroll away from the popup;
      // RequestPopup lifts it first of all.
      _menuBlock.Set(true);
      if (shouldIgnoreDelay) return RequestPopup(manager, false);
      const bool isFirstOfSession = _uiShownCountOnMainMenu == 0 && State == EventSystemState::SessionStart;
      // A tween, because a level change drops all delayed calls and the menu would stay blocked.
      Engine::Tweens::Call(isFirstOfSession ? FirstSessionPopupDelay : PopupDelay, this,
                           [this, manager] { RequestPopup(manager, true); });
      return;
    }
    _isPassOver = true;
    ListenToRewards(false);
  }

  void RequestPopup(const Ref<IBaseEventManager>& manager, bool wasDelayed) {
    _menuBlock.Set(false);
    if (_hasChosenToPlay || GameStatus::CurrentGameState == GameState::Gameplay) return;
    const bool isAtRest = IsHomeAtRest();
    // The situation may have changed during the delay. The manager then gets its mark back, and
    // the choice is repeated at once if home is at rest, or later if it is not.
    if (manager && (!isAtRest || (wasDelayed && std::exchange(_mustChooseAgain, false)))) {
      manager->IsAutoUICheckedForAction = false;
      return isAtRest ? PlayManagerAutoUI(true) : PlayWhenAtRest(PopupDelay);
    }
    // Asked a second time after a delay, since its reason to act may be gone; the next manager
    // then follows without a new delay.
    if (!manager || (wasDelayed && !manager->WillMakeActionAfterMenuRewards())) return PlayManagerAutoUI(true);
    ++_uiShownCountOnMainMenu;
    _hasSold |= manager->SellsInAutoPopup();
    // Set before the popup opens, because a turn handed back from within that call would otherwise
    // be ignored.
    manager->IsAutoUIActive = true;
    manager->EventManagerOnMenuRewardsDataAnimationFinished(Conditions.TriggerTypeOf(*manager));
  }

  int _uiShownCountOnMainMenu = 0, _openPopups = 0, _menuPage = MainMenuPages::Home;
  int _popupsWithoutTurn = 0;  // since the level's end, such as those of its rewards
  bool _hasPassStarted = false, _isPassOver = false;
  bool _hasChosenToPlay = false;                    // since the level's end
  bool _hasSold = false;                            // a popup that sells something has opened in this pass
  std::vector<Ref<IBaseEventManager>> _unanswered;  // the backend has told them nothing since the session's start
  Engine::Tween _nextLook;
  MenuBlock _menuBlock{MainMenuScrollBlockReasons::AutoUIPopups};
  bool _mustChooseAgain = false;  // an answer has come during the delay of a popup, which may not be the best one now
};

std::unique_ptr<AutoPopupSequence>& PopupSequenceSlot() {
  static auto* slot = new std::unique_ptr<AutoPopupSequence>;  // never destroyed: it must not outlive the engine
  return *slot;
}

// Built on first use, so a query before Initialize gets a sequence in the SessionStart state that
// listens to nothing yet.
AutoPopupSequence& PopupSequence() {
  if (!PopupSequenceSlot()) PopupSequenceSlot() = std::make_unique<AutoPopupSequence>();
  return *PopupSequenceSlot();
}

// Asks every manager the same question, given as a pointer to a virtual method, and keeps the
// answers in registry order.
std::vector<EventPopup> CollectEventPopups(std::optional<EventPopup> (IBaseEventManager::*ask)()) {
  std::vector<EventPopup> popups;
  for (const Ref<IBaseEventManager>& manager : EventSystemController::AllEventManagers())
    if (std::optional<EventPopup> popup = (*manager.*ask)()) popups.push_back(std::move(*popup));
  return popups;
}

// Nobody is kept waiting for an offer, or for a popup that comes only after the next level.
bool DoesAnyEventBlockRewards() {
  const auto managers = EventSystemController::AllEventManagers();
  return PopupSequence().HasRoomForPopup() && std::any_of(managers.begin(), managers.end(), [](const auto& manager) {
           return !manager->SellsInAutoPopup() && manager->ShouldBlockMenuRewardsUI();
         });
}

std::vector<EventPopup> PopupsBeforeRewards() {
  auto popups = EventSystemController::IsAnyEventWillShowUIAfterLevelCompleteAndBeforeMenuRewards();
  // These popups open outside the pass, so they are counted here to leave it less room.
  PopupSequence().CountPopupsWithoutTurn(popups.size());
  return popups;
}

void PrepareEventsForRewards() {
  for (const Ref<IBaseEventManager>& manager : EventSystemController::AllEventManagers())
    manager->OperateBeforeMenuRewardsShowing();
}

const MenuRewardsHook EventRegistryRewardsHook({.PopupsBeforeRewards = &PopupsBeforeRewards,
                                                .ShouldBlockMenuRewardsUI = &DoesAnyEventBlockRewards,
                                                .OperateBeforeMenuRewardsShowing = &PrepareEventsForRewards});

const StaticReset EventRegistryReset([] { PopupSequenceSlot().reset(); });

}  // namespace

void EventSystemController::Register(IBaseEventManager& manager) {
  // Drops ended managers and an earlier entry of this one, so registering again moves it to the
  // end instead of listing it twice.
  std::erase_if(AutoPopupSequence::Managers, [&](const auto& known) { return !known || known == &manager; });
  AutoPopupSequence::Managers.push_back(manager);
}

void EventSystemController::Initialize() {
  // The old sequence goes first, and its listeners and pending tweens with it, before the new one
  // subscribes.
  PopupSequenceSlot().reset();
  AutoPopupSequence& sequence = PopupSequence();
  EventSystemConditionHelper::SetConditionalParameters();
  // Looks the offers up in the registry, so their managers must have registered by now.
  sequence.Conditions.Initialize();
  sequence.Listen();
  Signals::Get<EventSystemControllerIsInitialized>().Dispatch();
  // On the first level no pass runs at the session's start; the first level end subscribes to the
  // rewards instead.
  if (GlobalSaveData::Level() <= 1) return;
  sequence.ListenToRewards(true);
  // Called directly, because at the start of a session the pass does not wait for a rewards
  // animation.
  sequence.OnRewardsFinished();
}

void EventSystemController::OnBackendAnswered(IBaseEventManager& manager) {
  PopupSequence().OnBackendAnswered(manager);
}

void EventSystemController::OnPlayerReturned(IBaseEventManager& manager) { PopupSequence().OnPlayerReturned(manager); }

// Returns a copy, so that callers can walk it while a pass sorts the registry or a manager
// registers.
std::vector<Ref<IBaseEventManager>> EventSystemController::AllEventManagers() {
  std::erase(AutoPopupSequence::Managers, nullptr);
  return AutoPopupSequence::Managers;
}

IBaseEventManager* EventSystemController::Find(ManagerIdentifierName name) {
  for (const Ref<IBaseEventManager>& manager : AutoPopupSequence::Managers)
    if (manager && manager->GetManagerIdentifierName() == name) return manager.Get();
  return nullptr;
}

bool EventSystemController::CanShowInMainMenu(ManagerIdentifierName name) {
  IBaseEventManager* manager = Find(name);
  return manager && manager->CanShowInMainMenu(EventButtonShowType::Normal);
}

EventSystemState EventSystemController::EventSystemState() { return PopupSequence().State; }

const ConditionalAutoPop& EventSystemController::LimitedOffersConditions() {
  return PopupSequence().Conditions.LimitedOffers;
}

const ConditionalAutoPop& EventSystemController::MultiOffersConditions() {
  return PopupSequence().Conditions.MultiOffers;
}

const ConditionalAutoPop& EventSystemController::ChainRewardsConditions() {
  return PopupSequence().Conditions.ChainRewards;
}

void EventSystemController::DismissAndRequestNewAutoPop(const Ref<IBaseEventManager>& baseEventManager) {
  if (baseEventManager) baseEventManager->OnAutoUIDismissed();
}

bool EventSystemController::IsHomeAtRest() { return PopupSequence().IsHomeAtRest(); }

bool EventSystemController::HasRoomForPopup() { return PopupSequence().HasRoomForPopup(); }

bool EventSystemController::TakeRoomForPopup() { return PopupSequence().TakeRoomForPopup(); }

std::vector<EventPopup> EventSystemController::IsAnyEventWillShowUIAfterLevelCompleteAndBeforeMenuRewards() {
  return CollectEventPopups(&IBaseEventManager::GetPopupNameIfWillShowUIAfterLevelCompleteAndBeforeMenuRewards);
}

std::vector<EventPopup> EventSystemController::IsAnyEventWillShowUIAfterGameFailPanelAndBeforeMenuShown() {
  auto popups = CollectEventPopups(&IBaseEventManager::WillShowUIAfterGameFailAndBeforeMenuShown);
  // Asking already counts the popups, unlike the query above, so a second call for the same fail
  // would use up room twice.
  PopupSequence().CountPopupsWithoutTurn(popups.size());
  return popups;
}
