/*
 * Shows granted rewards on the menu by handing each record to the controller of its type. After a
 * level the flow goes from the popups of the hooks to the building of the waiting list and then
 * through that list, where each completion brings up the next record. Immediate requests join the
 * same list of presentations, so a controller shows one record at a time while different
 * controllers may play side by side. A presentation without a Request belongs to the waiting list.
 * Interrupt drops all of it, and OnFrame blocks input and lets taps speed up time while rewards
 * hold the menu.
 */
#include "meta/rewards/MenuRewardsManager.h"

#include <algorithm>
#include <ranges>

#include "board/grid/BoardSettings.h"
#include "board/level/LevelManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/data/EnumWords.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/managers/InputHandler.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "meta/rewards/MenuRewardsUtils.h"
#include "ui/framework/BasicWindowProperties.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"

ENGINE_COMPONENT(MenuRewardsManager);

namespace UI::MenuRewards {

namespace {

constexpr int LargestLayout = 15;
// A frame of 0.02 seconds with the button down takes the multiplier from 1 to 1.2, and one without
// it takes off 0.0004, so a single tap fades over about 500 such frames.
constexpr float SpeedUpPerTap = 10, SpeedUpDecay = 0.02f;  // Both are multiplied by the frame time.

// A null record answers false, as records can be null throughout this class.
bool NeedsTheWholeScreen(const std::shared_ptr<MenuRewardsData>& data) {
  return data && (data->MenuRewardsType == MenuRewardsType::ProgressiveEventEarn ||
                  data->MenuRewardsType == MenuRewardsType::PopupRewardEarn);
}

// The counters hold their old values back for each grant. That ends when no more rewards will arrive.
void ShowSavedValuesInCounters() {
  Signals::Get<ResetGoldHistory>().Dispatch();
  Signals::Get<UpdateGoldWidget>().Dispatch();
  Signals::Get<ResetStarHistory>().Dispatch();
  Signals::Get<UpdateStarWidget>().Dispatch();
  Signals::Get<ResetHealthHistory>().Dispatch();
  Signals::Get<UpdateHealthWidget>().Dispatch();
}

}  // namespace

void MenuRewardsManager::OnCreated() {
  Singleton::OnCreated();
  // A duplicate that did not become the instance must not listen, or it would handle each signal a
  // second time.
  if (!IsInstance()) return;
  // Loops over a copy, because RegisterController writes to the dictionary.
  for (const auto& [type, controller] : RewardControllerDictionary(controllerDictionary))
    RegisterController(type, *controller);
  CheckConfiguration();

  Signals::Get<MenuShownAfterLevelFinished>().AddListener(this, &MenuRewardsManager::OnMenuShownAfterLevelFinished);
  Signals::Get<::OnMenuShown>().AddListener(this, &MenuRewardsManager::OnMenuShown);
  Signals::Get<RequestAddPreWaitingMenuRewardsData>().AddListener(
      this, [this](const std::shared_ptr<MenuRewardsData>& data) { _preWaitingMenuRewardsDatas.push_back(data); });
  Signals::Get<RequestAddPostWaitingMenuRewardsData>().AddListener(
      this, [this](const std::shared_ptr<MenuRewardsData>& data) { _postWaitingMenuRewardsDatas.push_back(data); });
  Signals::Get<RequestShowMenuRewardsDataImmediate>().AddListener(this, &MenuRewardsManager::ShowImmediately);
  Signals::Get<RewardEarnPopupStateChanged>().AddListener(this, [this](bool isOpen) {
    _isRewardEarnPopupActive = isOpen;
    if (!isOpen) _isProgressiveGoingToBlockInput = false;
  });
  Signals::Get<ProgressiveRewardsTutorialFinished>().AddListener(this, &MenuRewardsManager::ShowNextWaitingRecord);
  // The event system may become ready only after the waiting list was built, so its answer is
  // asked for again here.
  Signals::Get<EventSystemControllerIsInitialized>().AddListener(this, [this] {
    _shouldBlockUIForEventManagerCases = MenuRewardsUtils::CheckIfMenuRewardShouldBeBlockedByEventManagerCases();
  });
  Signals::Get<GameStateChanged>().AddListener(this, &MenuRewardsManager::OnGameStateChanged);
  // The canvas keeps its own sorting only while no popup is open; with a popup it falls back to
  // its place below the shade.
  Signals::Get<ActivePopupCountChanged>().AddListener(
      this, [this](int count) { menuRewardsCanvas->SetOverridesSorting(count == 0); });
  Signals::Get<RequestMetaSceneTaskComplete>().AddListener(this, [this] {
    menuRewardsCanvas->SetOverridesSorting(true);
    Interrupt();
  });
  Signals::Get<RequestMenuRewardsInterrupt>().AddListener(this, &MenuRewardsManager::Interrupt);
  Signals::Get<UIFrameCreated>().AddListener(this, &MenuRewardsManager::JoinUIFrame);
  // The frame may exist already, and then its signal will not come again for this listener.
  if (UIFrameHelper::UIFrame) JoinUIFrame();
}

void MenuRewardsManager::OnDestroyed() {
  if (IsInstance()) ResetSpeedUp();
  Singleton::OnDestroyed();
}

// Without its own sorting the canvas then lies just below the shade of the popups.
void MenuRewardsManager::JoinUIFrame() {
  const Object& shade = UIFrameHelper::UIFrame->shade->GetObject();
  Object& canvas = menuRewardsCanvas->GetObject();
  // Makes a repeated call do nothing once the canvas has joined the frame.
  if (canvas.Parent() == shade.Parent()) return;
  canvas.SetParent(shade.Parent(), false);
  canvas.SetSiblingIndex(shade.SiblingIndex());
  canvas.SetLayer(UIFrame::RenderLayer, true);
  canvas.GetRect().Fill();
}

void MenuRewardsManager::CheckConfiguration() const {
  // Relies on PopupRewardEarn having the highest value: a type added after it would not be
  // checked.
  for (int i = 0; i <= static_cast<int>(MenuRewardsType::PopupRewardEarn); ++i)
    if (const auto type = static_cast<MenuRewardsType>(i); !controllerDictionary.contains(type))
      Log::Error("There is no controller for rewards of type {}", Engine::EnumName(type));
  for (int count = 1; count <= LargestLayout; ++count) {
    const auto layout = placementDictionary.find(count);
    if (layout == placementDictionary.end() || std::ssize(layout->second.itemPositions) != count)
      Log::Error("The reward layout for {} items is missing or incomplete", count);
  }
}

void MenuRewardsManager::RegisterController(MenuRewardsType type, MenuRewardControllerBase& controller) {
  controllerDictionary[type] = controller;
  // One controller may serve several types, and is listened to once.
  controller.OnCompleted.Remove(this, &MenuRewardsManager::OnControllerCompleted);
  controller.OnCompleted.Add(this, &MenuRewardsManager::OnControllerCompleted);
}

const MenuRewardsPlacementInformation& MenuRewardsManager::GetPlacement(int itemCount) const {
  static const MenuRewardsPlacementInformation centered;
  // Falls back to the nearest count. With layouts for 1 to 15, a request for 20 items gets the one
  // for 15, so a caller must expect fewer positions than items. The default layout is returned
  // only when there are none.
  const auto nearest = std::ranges::min_element(
      placementDictionary, {}, [itemCount](const auto& entry) { return std::abs(entry.first - itemCount); });
  return nearest == placementDictionary.end() ? centered : nearest->second;
}

bool MenuRewardsManager::IsShowingAnyRewards() {
  return Instance() && (Instance()->_isShowingWaitingListRewards || !Instance()->_immediateRequests.empty());
}

void MenuRewardsManager::OnGameStateChanged(GameState oldState, GameState newState) {
  menuRewardsCanvas->SetOverridesSorting(true);
  if (newState == GameState::Gameplay) {
    // Makes the CloseAction of a popup that is still open outdated, so its closing cannot start
    // the rewards during the level.
    ++_popupBeforeRewardsId;
    if (IsShowingAnyRewards()) Interrupt();
  }
  // OnFrame does nothing outside the menu, so the input block and the time scale have to be
  // released on leaving it.
  if (oldState == GameState::Menu && newState != GameState::Menu) ResetBlockAndSpeedUp();
}

// Only notes the result; the rewards start in OnMenuShown. Records left from an earlier list are
// dropped, and the delay before taps can speed things up starts again.
void MenuRewardsManager::OnMenuShownAfterLevelFinished(bool isSuccess) {
  _waitingMenuRewardsDatas.clear();
  _isOnMenuShownAfterLevelFinishedEverCalled = true;
  _isLatestMainMenuPanelTransitionIsAfterSuccessfulLevel = isSuccess;
  _speedUpStartDelay = 0;
}

void MenuRewardsManager::OnMenuShown() {
  // Uses up the note of the finished level, so a menu shown for another reason brings no rewards.
  if (!std::exchange(_isOnMenuShownAfterLevelFinishedEverCalled, false)) return;
  _beforeMenuRewardsTuples.clear();
  for (const MenuRewardsHook::Callbacks* hook : MenuRewardsHook::All())
    if (hook->PopupsBeforeRewards)
      for (const MenuRewardsHook::Popup& popup : hook->PopupsBeforeRewards())
        if (!popup.first.empty() && popup.second) _beforeMenuRewardsTuples.push_back(popup);
  ShowNextPopupBeforeRewards();
}

void MenuRewardsManager::ShowNextPopupBeforeRewards() {
  // Each call takes a new id, so a CloseAction works only for the latest popup, and only once.
  const int id = ++_popupBeforeRewardsId;
  if (_beforeMenuRewardsTuples.empty()) return BuildWaitingList();
  const MenuRewardsHook::Popup popup = std::move(_beforeMenuRewardsTuples.front());
  _beforeMenuRewardsTuples.pop_front();
  // Stays true until the waiting list is built. Meanwhile AreRewardsDue answers true on the menu,
  // and Complete leaves the counters waiting.
  _isBeforeWaitingList = true;
  popup.second->CloseAction = Action<>(this, [this, id] {
    // The start of a level closes the popup too, and the rewards must not play over the board.
    if (id == _popupBeforeRewardsId && GameStatus::CurrentGameState != GameState::Gameplay)
      ShowNextPopupBeforeRewards();
  });
  Signals::Get<RequestShowPopup>().Dispatch(popup.first, popup.second);
}

void MenuRewardsManager::BuildWaitingList() {
  _isBeforeWaitingList = false;
  // A controller left interrupted would complete its next record without showing it.
  for (const auto& [type, controller] : controllerDictionary)
    if (controller) controller->ToggleInterrupted(false);

  // The order of the list is fixed here: records added as pre-waiting, then the results of the
  // level, then those added as post-waiting. The exchange empties the member for the next level.
  for (const auto& data : std::exchange(_preWaitingMenuRewardsDatas, {})) _waitingMenuRewardsDatas.push_back(data);
  const bool isWon = _isLatestMainMenuPanelTransitionIsAfterSuccessfulLevel;
  if (isWon)
    AddWonLevelResults();
  else
    _waitingMenuRewardsDatas.push_back(
        std::make_shared<FloatingRewardsData>(MenuRewardsType::BadgeRaceEventProgress, 1, false));
  for (const auto& data : std::exchange(_postWaitingMenuRewardsDatas, {})) _waitingMenuRewardsDatas.push_back(data);
  ReleaseCountersWithoutAnimation();

  _shouldBlockUIForOfflineCases = isWon && MenuRewardsUtils::CheckIfMenuRewardsShouldBeBlockByOfflineCases();
  // The event manager is asked only when the offline cases do not block already. Those cases also
  // keep the hooks below from running.
  _shouldBlockUIForEventManagerCases =
      !_shouldBlockUIForOfflineCases && MenuRewardsUtils::CheckIfMenuRewardShouldBeBlockedByEventManagerCases();
  for (const MenuRewardsHook::Callbacks* hook : MenuRewardsHook::All())
    if (!_shouldBlockUIForOfflineCases && hook->OperateBeforeMenuRewardsShowing)
      hook->OperateBeforeMenuRewardsShowing();
  ShowNextWaitingRecord();
}

// A level of difficulty CI gives no star record and no progressive records, and ends with
// PiggyBank instead of FloatingRewards. Its gold still flies.
void MenuRewardsManager::AddWonLevelResults() {
  const bool isConnectLevel = LevelManager::LastWonLevelDifficulty() == LevelDifficulty::CI;
  const int stars = LevelManager::LastWonLevelStarGain(), gold = LevelManager::LastWonLevelGoldGain();
  if (!isConnectLevel && stars > 0 && MenuRewardsHook::Any(&MenuRewardsHook::Callbacks::CanPlayStarAnimation))
    _waitingMenuRewardsDatas.push_back(std::make_shared<HudRewardData>(MenuRewardsType::LevelEndStar, stars));
  if (gold > 0) _waitingMenuRewardsDatas.push_back(std::make_shared<HudRewardData>(MenuRewardsType::Gold, gold));
  // Input is held from the start if at least one progressive record needs the whole screen.
  // Complete clears this once such a record from the waiting list has finished.
  _isProgressiveGoingToBlockInput = false;
  for (const MenuRewardsHook::Callbacks* hook : MenuRewardsHook::All()) {
    if (isConnectLevel || !hook->ProgressiveRecords) continue;
    for (const std::shared_ptr<MenuRewardsData>& data : hook->ProgressiveRecords()) {
      _waitingMenuRewardsDatas.push_back(data);
      _isProgressiveGoingToBlockInput |= NeedsTheWholeScreen(data);
    }
  }
  _waitingMenuRewardsDatas.push_back(std::make_shared<FloatingRewardsData>(
      isConnectLevel ? MenuRewardsType::PiggyBank : MenuRewardsType::FloatingRewards, 1, true));
}

// A won level always makes the gold and star counters wait, also when no gold or star is going to fly.
void MenuRewardsManager::ReleaseCountersWithoutAnimation() const {
  if (!_isLatestMainMenuPanelTransitionIsAfterSuccessfulLevel) return;
  const auto isQueued = [this](MenuRewardsType type) {
    return std::ranges::any_of(_waitingMenuRewardsDatas,
                               [type](const auto& data) { return data && data->MenuRewardsType == type; });
  };
  // The gold of a finished hunt goes on waiting.
  if (!isQueued(MenuRewardsType::Gold)) Signals::Get<UpdateGoldWidget>().Dispatch();
  // The star history is reset even when no star was won, but the counter is only told to update
  // when there is a gain.
  if (!isQueued(MenuRewardsType::LevelEndStar)) {
    Signals::Get<ResetStarHistory>().Dispatch();
    if (LevelManager::LastWonLevelStarGain() > 0) Signals::Get<UpdateStarWidget>().Dispatch();
  }
}

void MenuRewardsManager::ShowNextWaitingRecord() {
  if (!_waitingMenuRewardsDatas.empty()) {
    _isShowingWaitingListRewards = true;
    Enqueue(_waitingMenuRewardsDatas.front(), nullptr);
    // Removed before the start, because a controller may complete inside Show, which leads back
    // here for the next record.
    _waitingMenuRewardsDatas.pop_front();
    return StartPresentations();
  }
  // The tutorial of the progressive event moves the list on while a record still plays; the list ends after that one.
  if (std::ranges::any_of(_presentations, [](const Presentation& each) { return !each.Request; })) return;
  // Cleared before the signal, so listeners that ask IsShowingAnyRewards no longer count the
  // waiting list.
  _isShowingWaitingListRewards = false;
  Signals::Get<MenuRewardsDataAnimationFinished>().Dispatch();
}

void MenuRewardsManager::ShowImmediately(const MenuRewardsDatas& datas, const Action<>& onComplete) {
  // An empty request has no record whose completion could bring Remaining to zero, so it completes
  // at once.
  if (datas.empty()) return onComplete();
  // The records share this request. With three of them Remaining goes from 3 to 0, and onComplete
  // runs after the last, in whatever order they finish.
  const auto request = std::make_shared<ImmediateRequest>(ImmediateRequest{datas.size(), onComplete});
  _immediateRequests.push_back(request);
  for (const std::shared_ptr<MenuRewardsData>& data : datas) Enqueue(data, request);
  StartPresentations();
}

void MenuRewardsManager::Enqueue(const std::shared_ptr<MenuRewardsData>& data,
                                 const std::shared_ptr<ImmediateRequest>& request) {
  // A null record or one without a controller is queued too. StartPresentations completes it
  // unseen, so the waiting list moves on and the count of its request still comes out right.
  Presentation presentation{data, request};
  if (data && controllerDictionary.contains(data->MenuRewardsType))
    presentation.Controller = controllerDictionary.at(data->MenuRewardsType);
  if (data && !presentation.Controller)
    Log::Error("There is no controller for rewards of type {}", Engine::EnumName(data->MenuRewardsType));
  _presentations.push_back(std::move(presentation));
}

// A controller may complete, request more or interrupt inside Show, so the list is searched again after each start.
void MenuRewardsManager::StartPresentations() {
  // A started presentation finds itself in this search and so is not started twice. If two records
  // need one controller and a third needs another, the first and third start now and the second
  // waits.
  const auto canStart = [this](const Presentation& candidate) {
    return !candidate.Controller || std::ranges::none_of(_presentations, [&](const Presentation& other) {
      return other.HasStarted && other.Controller == candidate.Controller;
    });
  };
  while (true) {
    const auto next = std::ranges::find_if(_presentations, canStart);
    if (next == _presentations.end()) return;
    if (next->Controller) {
      // Set before Show, because OnControllerCompleted looks only at started presentations and may
      // be called inside Show.
      next->HasStarted = true;
      next->Controller->Show(next->Data);
    } else {
      // Taken out of the list first, since Complete can add or remove presentations and make the
      // iterator invalid.
      const Presentation skipped = std::move(*next);
      _presentations.erase(next);
      Complete(skipped);
    }
  }
}

void MenuRewardsManager::OnControllerCompleted(MenuRewardControllerBase& controller,
                                               const std::shared_ptr<MenuRewardsData>& data) {
  const auto found = std::ranges::find_if(_presentations, [&](const Presentation& each) {
    return each.HasStarted && each.Controller == &controller && each.Data == data;
  });
  // Nothing is found for a controller that Interrupt hides, because the list was emptied before;
  // that completion is ignored.
  if (found == _presentations.end()) return;
  const Presentation finished = std::move(*found);
  // Has to go before Complete: ShowNextWaitingRecord would otherwise take the finished record for
  // one that still plays, and the waiting list would not end.
  _presentations.erase(found);
  Complete(finished);
  // Starts the records that were waiting for this controller.
  StartPresentations();
}

void MenuRewardsManager::Complete(const Presentation& presentation) {
  if (!presentation.Request) {
    if (NeedsTheWholeScreen(presentation.Data)) _isProgressiveGoingToBlockInput = false;
    Engine::Guarded([this] { ShowNextWaitingRecord(); });
  } else if (--presentation.Request->Remaining == 0) {
    // Removed before the callback runs, so IsShowingAnyRewards no longer counts this request
    // inside it.
    std::erase(_immediateRequests, presentation.Request);
    Engine::Guarded(presentation.Request->OnComplete);
  }
  // Several grants may have flown as one sum, which moves a counter on by only one of them.
  if (!IsShowingAnyRewards() && !_isBeforeWaitingList) ShowSavedValuesInCounters();
}

void MenuRewardsManager::Interrupt() {
  // Must be worked out before the lists are emptied below.
  const bool dropsRewards =
      IsShowingAnyRewards() || !_preWaitingMenuRewardsDatas.empty() || !_postWaitingMenuRewardsDatas.empty();
  // Everything is taken out first, so the completions that Hide raises find nothing to continue.
  const std::vector<Presentation> presentations = std::exchange(_presentations, {});
  const auto requests = std::exchange(_immediateRequests, {});
  _preWaitingMenuRewardsDatas.clear();
  _postWaitingMenuRewardsDatas.clear();
  _waitingMenuRewardsDatas.clear();
  _isShowingWaitingListRewards = false;
  _isProgressiveGoingToBlockInput = false;

  // Presentations that had not started are dropped without a call to their controller.
  for (const Presentation& presentation : presentations)
    if (presentation.HasStarted && presentation.Controller) presentation.Controller->Hide();
  ResetBlockAndSpeedUp();
  if (dropsRewards) ShowSavedValuesInCounters();
  // The newest request completes first. The callbacks run after the cleanup, so rewards they ask
  // for are not swept away by this interruption. Each request completes here although its rewards
  // were cut short, as its caller may be waiting for it.
  for (auto request = requests.rbegin(); request != requests.rend(); ++request) Engine::Guarded((*request)->OnComplete);
  Signals::Get<OnMenuRewardsAreInterrupted>().Dispatch();
}

bool MenuRewardsManager::HoldsInput() {
  const Ref<MenuRewardsManager>& self = Instance();
  // IsShowingAnyRewards comes first because it is false without an instance, and self must not be
  // used then.
  return IsShowingAnyRewards() &&
         (self->_isBeforeWaitingList || self->_isProgressiveGoingToBlockInput || self->_isRewardEarnPopupActive ||
          self->_shouldBlockUIForOfflineCases || self->_shouldBlockUIForEventManagerCases);
}

// True while a popup before the rewards is open, when IsShowingAnyRewards may still say no.
bool MenuRewardsManager::AreRewardsDue() {
  return GameStatus::CurrentGameState == GameState::Menu && Instance() && Instance()->_isBeforeWaitingList;
}

void MenuRewardsManager::OnFrame() {
  if (GameStatus::CurrentGameState != GameState::Menu) return;
  if (HoldsInput()) {
    _menuBlock.Set(true);
    UpdateSpeedUp();
  } else {
    ResetBlockAndSpeedUp();
    // Also brings back a scale above 1 that did not come from the multiplier of this class.
    if (Time::Scale() > 1) Time::SetScale(1);
  }
}

void MenuRewardsManager::UpdateSpeedUp() {
  // Grows only in frames that hold input, and is set back to zero after each level. Taps made
  // before the panel has had time to move in have no effect.
  _speedUpStartDelay += Time::Delta();
  if (_speedUpStartDelay < ConstantsManager::UIAnimationConstants().mainMenuMoveAnimationDuration) return;
  if (Brivanta::Utility::GenericUtilities::InputHandler::GetMouseButtonDown())
    _speedUpMultiplier =
        std::min(_speedUpMultiplier + Time::Delta() * SpeedUpPerTap, BoardSettings::RewardFastPlayMaxTimeScale);
  else if (_speedUpMultiplier > 1)
    _speedUpMultiplier = std::max(_speedUpMultiplier - Time::Delta() * SpeedUpDecay, 1.0f);
  else
    return;
  // The step that brings the multiplier down to 1 still gets here, so the normal scale is written
  // before the branch above starts to return.
  Time::SetScale(_speedUpMultiplier);
}

void MenuRewardsManager::ResetBlockAndSpeedUp() {
  _menuBlock.Set(false);
  ResetSpeedUp();
}

void MenuRewardsManager::ResetSpeedUp() {
  // Touches the time scale only if the multiplier had raised it, so a scale set elsewhere is left
  // alone. A second call finds 1 and does nothing.
  if (Instance() && std::exchange(Instance()->_speedUpMultiplier, 1) > 1) Time::SetScale(1);
}

}  // namespace UI::MenuRewards
