/*
 * Invites the player to a race, or as a teaser tells at which level it unlocks. A request signal
 * passes through a route, which notes whether the level start popup asked and builds the window's
 * properties. On opening, the popup chooses its button container and fills its texts, and
 * afterwards the manager's signals keep the timer right or close an invitation that has expired.
 * The concrete popups only supply the value for the placeholder in the title and description.
 */
#include "engine/assets/RegisterComponent.h"
#include "events/races/LevelRaceEventManager.h"
#include "events/races/WinstreakEventManager.h"
#include "foundation/signals/LevelStartSignals.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/controls/TimerWidget.h"

namespace {

// Says whether the popup invites to the race or shows what waits at a later level.
template <class Type>
class RaceInfoPopupProperties : public WindowProperties {
 public:
  explicit RaceInfoPopupProperties(Type infoPopupType = Type::Default) : infoPopupType(infoPopupType) {
    closeOnBackgroundClick = true;
  }

  Type infoPopupType;
};

// Base of the popups that invite to a race.
template <class Manager>
class ARaceInfoPopup : public AWindowController<RaceInfoPopupProperties<typename Manager::Names::InfoPopupType>> {
 public:
  using Type = typename Manager::Names::InfoPopupType;

  Ref<GenericButton> joinButton, closeButton;
  std::vector<Ref<Engine::Label>> titleTexts;
  Ref<Engine::Label> descriptionText, levelLockedText;
  Ref<TimerWidget> timerWidget;
  Ref<Object> playButtonContainer, lockedButtonContainer;
  Engine::LocalisedText levelLocalizedString, titleString, descriptionString;

  // Each race has its own flag, since every instantiation of the template owns a separate static.
  // It lives outside the properties, is set by MakeRaceInfoProperties and is cleared when the
  // window closes.
  static inline bool ShouldOpenLevelStartPopupAfter = false;  // The level start popup has opened this one.

  // A click beside the window counts as a dismissal whatever ShouldOpenLevelStartPopupAfter says;
  // only the close button looks at that flag.
  void On_BackgroundClickClose() override {
    this->UI_Close();
    Manager::Instance()->OnAutoUIDismissed();
    SendClick(ClickButtonNames::ExitButtonBackground);
  }

 protected:
  using Names = typename Manager::Names;
  using Popup = AWindowController<RaceInfoPopupProperties<Type>>;

  virtual std::string Fill(const Engine::LocalisedText& text) const = 0;  // replaces the placeholder
  bool IsTeaser() const { return this->Properties().infoPopupType == Type::Foreshadow; }

  void AddListeners() override {
    joinButton->Clicked.Add(this, [this] {
      // Closing comes before the request to join, so a listener that opens another window finds
      // this one already told to close.
      this->UI_Close();
      Signals::Get<typename Names::JoinRequested>().Dispatch();
      SendClick(ClickButtonNames::Join);
    });
    closeButton->Clicked.Add(this, &ARaceInfoPopup::OnCloseButtonClicked);
    timerWidget->OnTimerEnd.Add(this, [this] { timerWidget->GetObject().SetActive(false); });
    Signals::Get<typename Names::DataUpdated>().AddListener(this, &ARaceInfoPopup::OnDataUpdated);
    // The remaining seconds are not taken from the signal: UpdateTimer asks the manager for them,
    // so it can also be called on opening and after a data update.
    Signals::Get<typename Names::Timer>().AddListener(this, &ARaceInfoPopup::UpdateTimer);
  }

  void On_UIOPen() override {
    Popup::On_UIOPen();
    // Exactly one of the two containers is active: the play button for an invitation, the locked
    // one for a teaser.
    playButtonContainer->SetActive(!IsTeaser());
    lockedButtonContainer->SetActive(IsTeaser());
    // Filled for an invitation too, where it stays unseen as long as its place is in the inactive
    // container.
    levelLockedText->text = Format("{0} {1}", levelLocalizedString.Text(), Names::UnlockLevel());
    for (const Ref<Engine::Label>& title : titleTexts) title->text = Fill(titleString);
    descriptionText->text = Fill(descriptionString);
    UpdateTimer();
  }

  void On_UIClose() override {
    Popup::On_UIClose();
    ShouldOpenLevelStartPopupAfter = false;
  }

 private:
  static void SendClick(const char* button) { TallymetricEventHelper::SendClickEvent(Names::InfoPopupScreen, button); }

  // The race may end while the popup invites to it.
  void OnDataUpdated() {
    // Closes only a visible invitation that can no longer be accepted. A teaser never offered to
    // join, so it stays open, and in these other cases only the timer is refreshed.
    if (!this->IsVisible() || IsTeaser() || Manager::Instance()->CanJoin()) return UpdateTimer();
    this->UI_Close();
    Manager::Instance()->OnAutoUIDismissed();
  }

  // Each second anew, because the widget follows the device's clock, which may be changed meanwhile.
  void UpdateTimer() {
    timerWidget->GetObject().SetActive(!IsTeaser());
    // The end is counted from the device's time: at 10:00:00 with 90 seconds left it is 10:01:30.
    // If the clock is then put an hour ahead, the next call moves the end along, and the widget
    // still shows the true rest.
    timerWidget->SetWaitUntil(TimeManager::GetSystemTime() +
                              std::chrono::seconds(Manager::Instance()->GetRemainingTimeInSeconds()));
  }

  void OnCloseButtonClicked() {
    this->UI_Close();
    if (ShouldOpenLevelStartPopupAfter)
      Signals::Get<ShowLevelStartPopup>().Dispatch();
    else
      Manager::Instance()->OnAutoUIDismissed();
    SendClick(ShouldOpenLevelStartPopupAfter ? ClickButtonNames::Play : ClickButtonNames::ExitButton);
  }

  BOOST_DESCRIBE_CLASS(ARaceInfoPopup, (Popup),
                       (joinButton, closeButton, titleTexts, descriptionText, timerWidget, playButtonContainer,
                        lockedButtonContainer, levelLockedText, levelLocalizedString, titleString, descriptionString),
                       (), ())
};

class LevelRaceEventInfoPopup : public ARaceInfoPopup<LevelRaceEventManager> {
  // A race that is still locked has no target yet.
  std::string Fill(const Engine::LocalisedText& text) const override {
    // For a teaser the count comes from a default-built reward, as the manager's finish score
    // belongs to a running race.
    const int count = IsTeaser() ? LevelRaceEventReward().FinishScore() : LevelRaceEventManager::GetFinishScore();
    return Engine::Replace(text.Text(), "{{count}}", Engine::ToText(count));
  }

  using Base = ARaceInfoPopup<LevelRaceEventManager>;
  BOOST_DESCRIBE_CLASS(LevelRaceEventInfoPopup, (Base), (), (), ())
};
ENGINE_COMPONENT(LevelRaceEventInfoPopup);

class WinstreakEventInfoPopup : public ARaceInfoPopup<WinstreakEventManager> {
  std::string Fill(const Engine::LocalisedText& text) const override {
    // The stage is read each time a text is filled, so the popup names the stage that is current
    // when it opens.
    return Engine::Replace(text.Text(), "{{step}}", WinstreakEventManager::Instance()->GetStageNumeral());
  }

  using Base = ARaceInfoPopup<WinstreakEventManager>;
  BOOST_DESCRIBE_CLASS(WinstreakEventInfoPopup, (Base), (), (), ())
};
ENGINE_COMPONENT(WinstreakEventInfoPopup);

template <class Popup>
std::shared_ptr<WindowProperties> MakeRaceInfoProperties(bool shouldOpenLevelStartPopup, typename Popup::Type type) {
  // Written on every request, true or false, so that a value left by an earlier request cannot
  // decide where this window leads. It happens while the properties are built, before On_UIOPen
  // can run with them.
  Popup::ShouldOpenLevelStartPopupAfter = shouldOpenLevelStartPopup;
  return std::make_shared<RaceInfoPopupProperties<typename Popup::Type>>(type);
}

// The request must carry the arguments of MakeRaceInfoProperties in the same order: the flag
// first, then the type.
const ScreenRoute LevelRaceInfoRoute = ScreenRoute::Open<RequestShowLevelRaceEventInfoPopup>(
    "LevelRaceEvent_InfoPopup", &MakeRaceInfoProperties<LevelRaceEventInfoPopup>);
const ScreenRoute StreakVoyageInfoRoute = ScreenRoute::Open<RequestShowWinstreakEventInfoPopup>(
    "WinStreakEvent_InfoPopup", &MakeRaceInfoProperties<WinstreakEventInfoPopup>);

}  // namespace
