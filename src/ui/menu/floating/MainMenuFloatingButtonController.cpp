/*
 * Puts the registered feature buttons on the home page and decides which are shown, teased or
 * folded, and in what order. Add enters each button into the shared lists: all buttons, one list
 * for each side column, and a map by event type. Button and manager events, the remote config and
 * the opening of the page lead to ArrangeFloatingButtonsSorting, which updates the teasers and
 * then both columns. `_isArranging` keeps the changes made on the way from starting it again.
 * Tutorials find their button by type, unfold its column if needed and point at it.
 */
#include "ui/menu/floating/MainMenuFloatingButtonController.h"

#include <algorithm>
#include <climits>

#include "engine/assets/RegisterComponent.h"
#include "engine/assets/Templates.h"
#include "engine/base/Text.h"
#include "engine/data/EnumWords.h"
#include "events/framework/AEventButton.h"
#include "events/framework/EventSystemController.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/OfferSignals.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialPopupProperties.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "ui/manager/UIInputBlockController.h"
#include "ui/menu/floating/FloatingButtonColumn.h"
#include "ui/menu/floating/MainMenuFloatingButtonRemoteSettings.h"

ENGINE_COMPONENT(MainMenuFloatingButtonController);

namespace {

using FloatingSettings = MainMenuFloatingButtonRemoteSettings;

// Asks each button for its key once, and keeps the order of equal ones so that they do not swap places.
template <class Key>
void SortButtonsBy(std::vector<Ref<AEventButton>>& buttons, Key key) {
  // The expression inside decltype is not evaluated, so an empty list is allowed here.
  std::vector<std::pair<decltype(key(*buttons.front())), Ref<AEventButton>>> keyed;
  for (const Ref<AEventButton>& button : buttons) keyed.emplace_back(key(*button), button);
  std::stable_sort(keyed.begin(), keyed.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
  std::transform(keyed.begin(), keyed.end(), buttons.begin(), [](const auto& entry) { return entry.second; });
}

// Sorts by unlock level and then by the configured priority: level 12 with priority 3 comes before
// level 12 with priority 5, and both before level 20. Buttons without an unlock level go to the
// end.
std::pair<int, int> TeaserOrder(AEventButton& button) {
  const int unlockLevel = button.UnlockLevelUsedByForeshadowing();
  if (unlockLevel < 1) return {INT_MAX, 0};
  IBaseEventManager* manager = button.BaseEventManager();
  return {unlockLevel, manager ? FloatingSettings::GetFloatingButtonPriority(manager->GetManagerIdentifierName()) : 0};
}

}  // namespace

// Elements whose template is not found are left out. The others are added in the order of All(),
// which is the order that buttons of equal priority start with.
void MainMenuFloatingButtonController::AddRegisteredElements() {
  for (const HomePageElement::Description& description : HomePageElement::All())
    if (const Ref<Object> prototype = Engine::Templates::Find(description.templatePath))
      Add(prototype->Copy(&ParentFor(description.slot)), description);
}

void MainMenuFloatingButtonController::OnCreated() {
  // A column may be missing or lack the layout component, and then it simply has no fold button to
  // listen to.
  for (const Ref<Object>& column : {leftColumn, rightColumn})
    if (auto* layout = column ? column->Get<FloatingButtonColumn>() : nullptr)
      layout->more->Clicked.Add(this, [this, column, layout] { SetUnfolded(column, !layout->isUnfolded); });
  Signals::Get<AEventButtonExclamationStateChanged>().AddListener(
      this, &MainMenuFloatingButtonController::ArrangeFloatingButtonsSorting);
  Signals::Get<RequestStartRushEventTutorial>().AddListener(
      this, [this] { StartTutorial(KnotwellEventType::RushEvent, "OnRequestStartRushEventTutorial"); });
  Signals::Get<RequestStartChainRewardsEventTutorial>().AddListener(
      this, [this] { StartTutorial(KnotwellEventType::ChainRewardsEvent, "OnRequestStartChainRewardsEventTutorial"); });
  Signals::Get<RequestStartJourneyPassEventTutorial>().AddListener(
      this, [this] { StartTutorial(KnotwellEventType::JourneyPassEvent, "OnRequestStartJourneyPassEventTutorial"); });
  // Unlock levels and priorities can differ once the config is there, so the teaser order and both
  // columns are worked out again.
  MarketingSDK::RemoteConfig().OnLoadingCompleted.Add(this, [this] {
    ConnectManagers();
    ArrangeFloatingButtonsSorting();
  });
}

Object& MainMenuFloatingButtonController::ParentFor(HomeSlot slot) const {
  // Every slot other than the two columns ends in the top bar. The chosen parent is dereferenced,
  // so it must be set.
  return *(slot == HomeSlot::LeftColumn ? leftColumn : slot == HomeSlot::RightColumn ? rightColumn : topBar);
}

void MainMenuFloatingButtonController::Add(Object& element, const HomePageElement::Description& description) {
  if (Object& parent = ParentFor(description.slot); element.Parent() != &parent) element.SetParent(&parent, false);
  element.SetLayer(GetObject().Layer(), true);

  AEventButton* button = element.GetInChildren<AEventButton>(true);
  // An element without an AEventButton stays on the page but is in none of the lists, so nothing
  // here shows, hides or sorts it.
  if (!button) return;
  _allEventButtons.push_back(button);
  // A later button of the same type replaces the earlier one, and GetEventButton then finds only
  // the later one.
  if (description.eventType != KnotwellEventType::None) _buttonsByType[description.eventType] = button;
  // Buttons of the top bar are in the list of all buttons, so they can be shown and teased, but no
  // column sorts or folds them.
  if (description.slot == HomeSlot::TopBar) return;
  (description.slot == HomeSlot::LeftColumn ? _leftEventButtons : _rightEventButtons).push_back(button);
  button->OnActiveStateChanged.Add(this, &MainMenuFloatingButtonController::ArrangeFloatingButtonsSorting);
  if (button->genericButton) button->genericButton->Clicked.Add(this, &MainMenuFloatingButtonController::FoldColumns);
}

AEventButton* MainMenuFloatingButtonController::GetEventButton(KnotwellEventType type) const {
  if (const auto found = _buttonsByType.find(type); found != _buttonsByType.end()) return found->second.Get();
  Log::Error("Unhandled case for {0} in GetEventButton method!", Engine::EnumName(type));
  return nullptr;
}

// The managers may be created after the home page, and their unlock levels come from the remote config.
void MainMenuFloatingButtonController::ConnectManagers() {
  // CheckForForeshadowing gives its limited places to the first buttons that qualify, so this
  // order makes the nearest unlocks win.
  SortButtonsBy(_allEventButtons, TeaserOrder);
  const Action<> arrange(this, &MainMenuFloatingButtonController::ArrangeFloatingButtonsSorting);
  for (const Ref<AEventButton>& button : _allEventButtons)
    if (IBaseEventManager* manager = button->BaseEventManager()) {
      for (const Action<>& follow : {Action<>(button.Get(), &AEventButton::OnEventUpdated), arrange}) {
        // This method runs at each opening of the page and each config load. Removing first leaves
        // one subscription for each action, not one more each time.
        manager->OnDataUpdated.Remove(follow);
        manager->OnDataUpdated.Add(follow);
      }
    }
}

void MainMenuFloatingButtonController::FoldColumns() {
  SetUnfolded(leftColumn, false);
  SetUnfolded(rightColumn, false);
}

// The order matters: the managers are connected and the teasers sorted before any button decides
// whether to show. Sorting is held back while they decide, so the last call is the one that
// applies the limits of the columns.
void MainMenuFloatingButtonController::MainMenuPanelOnUIOpen() {
  FoldColumns();
  ConnectManagers();
  ArrangeAllEventButtons();
  ArrangeFloatingButtonsSorting();
}

void MainMenuFloatingButtonController::ArrangeAllEventButtons() {
  Log::Info("ArrangeAllEventButtons is called !");
  // The limit of a column applies only after every button has decided, or ended events would still count against it.
  _isArranging = true;
  for (const Ref<AEventButton>& button : _allEventButtons) Engine::Guarded([&] { button->CheckForShow(); });
  _isArranging = false;
}

void MainMenuFloatingButtonController::ArrangeFloatingButtonsSorting() {
  if (!GetObject().IsActive() || _isArranging) return;
  // Everything below dereferences the buttons, so references that have become null are dropped
  // first.
  for (Buttons* buttons : {&_allEventButtons, &_leftEventButtons, &_rightEventButtons}) std::erase(*buttons, nullptr);
  _isArranging = true;  // showing and hiding buttons raises the events that lead here
  // An exception that got past this call would leave `_isArranging` set, and no later call would
  // arrange anything.
  Engine::Guarded([this] {
    // Teasers come first because they change which buttons are active, and CheckSorting counts the
    // active ones.
    CheckForForeshadowing();
    CheckSorting(_leftEventButtons, leftColumn);
    CheckSorting(_rightEventButtons, rightColumn);
  });
  _isArranging = false;
}

// Shows the next events to unlock as teasers, up to the configured count. Say the player is at
// level 20, teasing starts at level 10, the largest difference is 5 and the count is 2. Of the
// unlock levels 21, 24, 25 and 30, the first two are teased, 25 finds no place left, and 30 is too
// far away.
void MainMenuFloatingButtonController::CheckForForeshadowing() {
  if (!FloatingSettings::FloatingForeshadowingActive) return;
  const int level = GlobalSaveData::Level();
  int shown = 0;
  for (const Ref<AEventButton>& button : _allEventButtons) {
    const int unlockLevel = button->UnlockLevelUsedByForeshadowing();
    IBaseEventManager* manager = button->BaseEventManager();
    const bool teases = shown < FloatingSettings::FloatingForeshadowingCount &&
                        level >= FloatingSettings::FloatingForeshadowingActiveLevel && unlockLevel > level &&
                        unlockLevel - level <= FloatingSettings::FloatingForeshadowingMaxDifference &&
                        (!manager || manager->CanShowInMainMenu(EventButtonShowType::Foreshadow));
    if (teases) {
      button->Show(EventButtonShowType::Foreshadow);
      ++shown;
    } else if (button->IsActive() && button->ShowType() == EventButtonShowType::Foreshadow) {
      // Only a button that is shown as a teaser is hidden, so one that shows a running event is
      // left alone.
      button->Hide();
    }
  }
}

// What can be collected is never folded for what cannot.
void MainMenuFloatingButtonController::CheckSorting(Buttons& buttons, const Ref<Object>& column) {
  const Buttons before = buttons;
  SortButtonsBy(buttons, [](AEventButton& button) { return button.GetFloatingEventButtonPriority(); });
  const bool isNewOrder = buttons != before;
  Buttons shown;
  for (const Ref<AEventButton>& button : buttons) {
    // Moving each button to the end in turn leaves the children in list order. It is skipped when
    // the order has not changed, to spare the column a new layout.
    if (isNewOrder) button->GetObject().SetLastSibling();  // the column is laid out again
    if (button->IsActive()) shown.push_back(button);
  }
  // False sorts before true, so buttons with a claim come first, and within both groups the
  // priority order stays. This changes only who gets a place, not where the buttons stand in the
  // column.
  SortButtonsBy(shown, [](AEventButton& button) { return !button.HasClaim(); });
  auto* layout = column ? column->Get<FloatingButtonColumn>() : nullptr;
  const bool isUnfolded = layout && layout->isUnfolded;
  // A negative setting would turn into a huge unsigned number, so it counts as 0.
  const auto room = static_cast<std::size_t>(std::max(FloatingSettings::FloatingOrderMaxCount, 0));
  const auto isTeaser = [](const Ref<AEventButton>& button) {
    return button->ShowType() == EventButtonShowType::Foreshadow;
  };
  // With room for four, A B C D and two teasers lose both teasers and need no "more". With A B C D
  // E and one teaser, the teaser goes, E stops the loop and is folded below.
  for (; shown.size() > room && isTeaser(shown.back()); shown.pop_back()) shown.back()->Hide();  // not worth a "more"
  bool hasSign = false;
  for (std::size_t i = 0; i < shown.size(); ++i) {
    // Called for every shown button, also with false, so that one that has gained a place is
    // unfolded again.
    shown[i]->Fold(i >= room && !isUnfolded);
    hasSign |= i >= room && shown[i]->HasSign();
  }
  if (!layout) return;
  // Stays visible in an unfolded column too, as it is also the button that folds it.
  layout->more->GetObject().SetActive(shown.size() > room);
  // The buttons may have been moved to the end above, so this one has to follow them again.
  layout->more->GetObject().SetLastSibling();
  layout->moreSign->SetActive(hasSign && !isUnfolded);
  // Seven shown buttons and room for four give a count of 3. The text matters only while `more` is
  // active, that is, when there are more buttons than places.
  layout->moreLabel->text =
      isUnfolded ? layout->lessText.Text()
                 : Engine::Replace(layout->moreText.Text(), "{[count]}", Engine::ToText(shown.size() - room));
}

void MainMenuFloatingButtonController::SetUnfolded(const Ref<Object>& column, bool isUnfolded) {
  auto* layout = column ? column->Get<FloatingButtonColumn>() : nullptr;
  if (!layout || layout->isUnfolded == isUnfolded) return;
  // Set before arranging, because CheckSorting reads it to decide what to fold. The check above
  // spares the work when nothing changes.
  layout->isUnfolded = isUnfolded;
  ArrangeFloatingButtonsSorting();
}

// The short wait lets the column lay itself out before the arrow is placed.
void MainMenuFloatingButtonController::StartTutorial(KnotwellEventType type, const char* blockReason) {
  const AEventButton* button = GetEventButton(type);
  // With tutorials disabled the event's auto pop is dismissed and the next one requested, without
  // a block or a wait.
  if (button && TutorialManager::AreTutorialsDisabled)
    return EventSystemController::DismissAndRequestNewAutoPop(button->BaseEventManager());
  // The arrow needs a visible button, so the column that holds a folded one is opened first.
  if (button && button->IsFolded())
    for (const Ref<Object>& column : {leftColumn, rightColumn})
      if (button->GetObject().Parent() == column.Get()) SetUnfolded(column, true);
  // The block begins here, when the capture is initialized, and not when the callback runs. It
  // covers the wait and is lifted just before the tutorial is requested.
  const auto show = [this, type, block = InputBlock::Begin(blockReason)] {
    block->Set(false);
    ShowTutorial(type);
  };
  Game::Common::Utils::DelayedCall(0.1f, {this, show});
}

void MainMenuFloatingButtonController::ShowTutorial(KnotwellEventType type) {
  // Looked up and checked again, because the state may have changed during the wait. An unknown
  // type ends here, with the input already released.
  AEventButton* button = GetEventButton(type);
  if (!button) return;
  // Its event may have ended, and nothing else could end the tutorial.
  if (!button->GetObject().IsActive())
    return EventSystemController::DismissAndRequestNewAutoPop(button->BaseEventManager());
  const bool isRush = type == KnotwellEventType::RushEvent;
  // Takes back the canvas override that is set below. Only the rush tutorial hands it to the
  // popup.
  const Action<> lowerButton(button, [button] { button->ChangeCanvasOverridingState(false); });
  const auto properties = std::make_shared<TutorialPopupProperties>(std::vector<TutorialPopupTransformData>(), isRush,
                                                                    "", isRush ? lowerButton : Action<>());
  const float side = isRush ? 1 : -1;  // the arrow comes from the middle of the screen
  // The rush event uses 380, 300 and 270, and the other types -380, -300 and 90, so the arrow is
  // mirrored for them.
  properties->SetCustomValues(false, 380 * side, 300 * side, 0, 0, isRush ? 270 : 90, -1, -1, button->GetObject());
  // Set before the signal goes out, so that the override is in place when the tutorial opens.
  button->ChangeCanvasOverridingState(true);
  Signals::Get<RequestShowTutorial>().Dispatch(properties);
}
