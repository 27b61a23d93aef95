/*
 * Drives the menu popups with scripted taps and keys, then compares what the player would see with
 * the static save data, the recorded device calls and the requests sent to the backend. Because
 * settings, names, levels and ratings are statics, a test can set them before an action and read
 * them directly afterwards. Where an answer from outside matters, a fake holds it back or supplies
 * it, which makes the state between question and answer visible. Animated parts need the world to
 * run before their result is checked, so the order of Do, World->Run and the expectation is part
 * of each test.
 */
#include "MenuFixture.h"
#include "engine/assets/Templates.h"
#include "engine/device/Calls.h"
#include "engine/device/DeviceOverlay.h"
#include "engine/device/Keyboard.h"
#include "engine/draw/Screen.h"
#include "engine/input/Seen.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "guidance/audio/AudioManager.h"
#include "player/GlobalSaveData.h"
#include "sdk/backend/BackendServers.h"
#include "sdk/core/util/TimeManager.h"
#include "support/FakeBackend.h"
#include "support/RecordedAnalytics.h"
#include "support/ShowsScreen.h"
#include "ui/framework/InfoDialog.h"
#include "ui/menu/chest/ChestSpineController.h"
#include "ui/menu/news/NewsController.h"
#include "ui/menu/news/NewsPopup.h"
#include "ui/menu/news/NewsSaveData.h"
#include "ui/menu/options/MainMenuOptionsPopup.h"
#include "ui/menu/options/SettingsPopup.h"
#include "ui/menu/options/UsernamePopup.h"
#include "ui/menu/rate_us/RateUsController.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

// Taking the calls also empties the record, so a loop can count the calls of each round on their
// own. Calls with other names are thrown away with it: two kinds of call from one action cannot be
// collected by two calls of this function.
std::vector<std::string> TakeDeviceCalls(const std::string& name) {
  std::vector<std::string> calls = Engine::Calls::Current().Take();
  std::erase_if(calls, [&name](const std::string& call) { return !call.starts_with(name); });
  return calls;
}

// Catches the text of every dialog request, so that tests can compare an error or success message
// with the string the popup holds.
class OptionsTest : public MenuFixture {
 protected:
  void SetUp() override {
    MenuFixture::SetUp();
    // Only the latest text is kept. A test that needs to know whether one action raised a message
    // must empty Message just before it.
    Signals::Get<RequestDialogPanel>().AddListener(this, [this](const std::string& text) { Message = text; });
  }
  static UsernamePopup& NamePopup() { return ScreenOf<UsernamePopup>("UsernamePopup"); }
  // Replaces the text of the field through the keyboard. Sixteen erasures clear up to sixteen
  // characters, so a longer text would leave its beginning in front of the new one. Finish closes
  // the writing, and the short run lets the popup take over the text before anything is pressed.
  void Write(const std::string& text) {
    Do("tap UsernamePopup/input");
    for (int i = 0; i < 16; ++i) Engine::Keyboard::Current().Erase();
    Engine::Keyboard::Current().Type(text);
    Engine::Keyboard::Current().Finish();
    World->Run(0.05);
  }
  // Returns the message raised by the confirm button alone: Message is emptied after the writing
  // and before the tap. An empty result therefore means that the popup raised no dialog for this
  // entry.
  std::string Submit(const std::string& text) {
    Write(text);
    Message.clear();
    Do("tap UsernamePopup/confirm");
    return Message;
  }

  std::string Message;
};

TEST_F(OptionsTest, EverySwitchFlipsItsSettingAndReportsTheNewState) {
  Do("tap MenuPanel/options");
  // Created after the popup has been opened, so the click on the options button cannot be among
  // the recorded ones.
  RecordedAnalytics analytics;
  // Pointers to the settings, not copies, let the loop read each value before and after its tap.
  const std::pair<const char*, const bool*> switches[] = {
      {"music", &GlobalSaveData::_isMusicEnabled},         {"sound", &GlobalSaveData::_isSoundEnabled},
      {"vibration", &GlobalSaveData::_isVibrationEnabled}, {"notifications", &GlobalSaveData::_isNotificationEnabled},
      {"chat", &GlobalSaveData::_isChatMessagesEnabled},   {"hints", &GlobalSaveData::_isHintDisplayActive}};
  for (const auto& [name, setting] : switches) {
    EXPECT_TRUE(*setting) << name;
    Do(Format("tap switches/{}", name));
    EXPECT_FALSE(*setting) << name;
  }
  // Turns sound on again while music stays off, which proves that the two are muted independently
  // of each other.
  Do("tap switches/sound");
  EXPECT_TRUE(AudioManager::Instance()->MusicController->IsMuted());
  EXPECT_FALSE(AudioManager::Instance()->LinkSoundController->IsMuted());
  Do("tap MainMenuOptionsPopup/close");
  // Vibration is reported as haptic, and the notifications switch flips its setting without adding
  // a click to this list. The last switch entry is the second tap on sound.
  EXPECT_THAT(analytics.Clicks(), ElementsAre("settings/music_off", "settings/sound_off", "settings/haptic_off",
                                              "settings/chat_message_off", "settings/hint_off", "settings/sound_on",
                                              "settings/exit_button"));

  // Changed while the popup is closed, so the switch can only be right if the popup reads the
  // settings when it opens. Hints are still off from the loop above.
  GlobalSaveData::_isMusicEnabled = true;
  Do("tap MenuPanel/options");
  const auto& popup = ScreenOf<MainMenuOptionsPopup>("MainMenuOptionsPopup");
  EXPECT_TRUE(popup.musicButtonOptionsSwitch->State());
  EXPECT_FALSE(popup.hintButtonOptionsSwitch->State());
}

TEST_F(OptionsTest, AnInvitationTellsThePlayerThatItIsCopied) {
  Do("tap MenuPanel/options");
  Do("tap links/invite");
  EXPECT_THAT(UIFrameHelper::UIFrame->infoDialog->infoMessageTextInner->text, testing::HasSubstr("copied"));
}

TEST_F(OptionsTest, TheFirstNameIsCheckedWhileItIsTyped) {
  // Counts how often the action handed to the popup runs: once after the name is confirmed and
  // once when the second request finds a name already set.
  int continued = 0;
  const Action<> next(this, [&continued] { ++continued; });
  Send<RequestUsernamePopup>(next, false, false, false);
  ASSERT_TRUE(WaitFor("UsernamePopup"));
  EXPECT_TRUE(NamePopup().submitButton->interactable);  // the suggested name
  Do("tap UsernamePopup/input");
  Do("type Ann");
  Do("key enter");
  // The first typing replaced the suggested name, but coming back to the field continues the text:
  // "Ann" and then "a" give "Anna".
  Do("tap UsernamePopup/input");
  Do("type a");
  EXPECT_EQ(NamePopup().firstTimeInputText->Text(), "Anna");
  Do("key enter");
  // Shortcuts stay blocked as long as the popup is open, even with the keyboard finished, and come
  // back only after the name is confirmed.
  EXPECT_FALSE(GameStatus::IsKeyboardShortcutAllowed);
  Do("tap 20 20");
  EXPECT_TRUE(IsOpen("UsernamePopup"));

  // Length is counted in characters, not bytes: "小明" takes six bytes in UTF-8 but is too short
  // with two characters, while "李小龙" has three and passes. Four spaces are long enough yet do not
  // count as a name, and the profanity check ignores case.
  const std::pair<const char*, bool> names[] = {{"ab", false},   {"éé", false},    {"小明", false}, {"    ", false},
                                                {"Arse", false}, {"李小龙", true}, {"<b>Юля", true}};
  for (const auto& [name, isGood] : names) {
    Write(name);
    EXPECT_EQ(NamePopup().submitButton->interactable, isGood) << name;
    EXPECT_EQ(NamePopup().firstTimeFrameErrorText->GetObject().IsActive(), !isGood) << name;
  }
  EXPECT_EQ(NamePopup().firstTimeInputText->label->CharacterCount(), 6);  // the tag is not read as markup
  Do("tap UsernamePopup/confirm");
  World->Run(0.3);
  EXPECT_EQ(GlobalSaveData::Username(), "<b>Юля");
  EXPECT_TRUE(GameStatus::IsKeyboardShortcutAllowed);

  // With a name already saved the popup does not open and the action runs at once, which brings
  // the counter to 2.
  Send<RequestUsernamePopup>(next, false, false, false);
  EXPECT_EQ(continued, 2);
  EXPECT_FALSE(IsOpen("UsernamePopup"));
}

TEST_F(OptionsTest, AClickBesideTheFieldPressesAButtonAndOtherwiseOnlyEndsTheWriting) {
  World->Get<Engine::DeviceOverlay>();
  Send<RequestUsernamePopup>(Action<>(), true, false, true);
  ASSERT_TRUE(WaitFor("UsernamePopup"));
  // Unlike Write, this leaves the keyboard open, because the tap that follows has to meet a field
  // that is still being written in.
  const auto write = [this](const char* letters) {
    Do("tap UsernamePopup/input");
    Engine::Keyboard::Current().SelectAll();
    Engine::Keyboard::Current().Type(letters);
    World->Run(0.1);
    ASSERT_TRUE(Engine::Keyboard::Current().IsOpen());
  };
  write("Anna");
  Do("tap 20 20");
  EXPECT_FALSE(Engine::Keyboard::Current().IsOpen());
  EXPECT_TRUE(IsOpen("UsernamePopup"));
  write("Eve");
  const Vec2 button = UIFrameHelper::GetWorldToScreenPointUICamera(NamePopup().submitButton->GetTransform().Position());
  // The camera's screen point counts y from the bottom and the tap counts it from the top, hence
  // the flip: on a screen 1920 high, y 500 becomes 1420.
  Do(Format("tap {} {}", button.x, Engine::Screen::Current().Height() - button.y));
  World->Run(0.3);
  // One tap did both jobs: it ended the writing, so that "Eve" was taken over, and it pressed the
  // button beneath.
  EXPECT_EQ(GlobalSaveData::Username(), "Eve");
}

TEST_F(OptionsTest, ANameThatTheBackendHasToAcceptHoldsNobodyUpWithoutANetwork) {
  // Each way of leaving gets its own round, since the popup has to be opened again after the first
  // one has closed it.
  for (const char* leave : {"tap UsernamePopup/close", "key back"}) {
    Send<RequestUsernamePopup>(Action<>(), false, true, false);
    ASSERT_TRUE(WaitFor("UsernamePopup"));
    // Before an attempt to confirm, the back key does not close this popup. Only after the failed
    // attempt and its message do both ways out work.
    Do("key back");
    EXPECT_TRUE(IsOpen("UsernamePopup"));
    Do("tap UsernamePopup/confirm");
    World->Run(1);
    // The exchange empties Message as it is checked, so the second round cannot pass on the text
    // of the first.
    EXPECT_FALSE(std::exchange(Message, {}).empty());
    Do(leave);
    World->Run(1);
    EXPECT_FALSE(IsOpen("UsernamePopup")) << leave;
  }
}

TEST_F(OptionsTest, ARenameIsTypedTwiceAndAllowedOnce) {
  GlobalSaveData::SetUsername("Mira");
  Do("tap MenuPanel/options");
  Do("tap rename");
  Do("tap UsernamePopup/input");
  Do("key erase");
  // The field starts with the current name, so one erasure turns "Mira" into "Mir".
  EXPECT_EQ(NamePopup().changeFrameInputText->Text(), "Mir");
  EXPECT_EQ(Submit("arse"), NamePopup().profanityErrorString.Text());
  EXPECT_EQ(Submit("Jo"), "At least 3 characters, please");
  EXPECT_EQ(Submit("Mira"), NamePopup().alreadyInUseErrorString.Text());
  // An accepted first entry raises no message and changes nothing yet. The different second entry
  // "Thomas" is refused without discarding the first, so "Tomas" matches it afterwards. Even then
  // the saved name stays "Mira" until one more confirm.
  EXPECT_EQ(Submit("Tomas"), "");
  EXPECT_EQ(Submit("Thomas"), NamePopup().typeAgainErrorString.Text());
  EXPECT_EQ(Submit("Tomas"), "");
  EXPECT_EQ(GlobalSaveData::Username(), "Mira");
  Do("tap UsernamePopup/confirm");
  EXPECT_EQ(GlobalSaveData::Username(), "Tomas");

  const auto& options = ScreenOf<MainMenuOptionsPopup>("MainMenuOptionsPopup");
  // The one rename is spent, so the button changes its sprite. It still reacts to a tap, but only
  // with the message that explains the refusal.
  EXPECT_EQ(options.changeUsernameButtonImage->sprite, options.disabledChangeUsernameButtonSprite);
  Do("tap rename");
  EXPECT_EQ(Message, options.canNotChangeUsernameLocalizedString.Text());
}

TEST_F(OptionsTest, ARenameCountsOnlyWhenTheServerAcceptsIt) {
  struct : FakeBackend {
    // Keeps the answer callbacks instead of calling them, so the test can look at the popup while
    // the request is pending and then decide the outcome itself.
    std::vector<std::pair<std::string, UsernameAnswer>> Asked;
    void SetUsername(const std::string& name, const UsernameAnswer& answer) override {
      Asked.emplace_back(name, answer);
    }
  } backend;
  BackendServers::Chosen = std::vector{BackendServer{"private", "https://friend.test"}};
  GlobalSaveData::SetUsername("Mira");
  // Refusal has to come first: an accepted rename uses up the permission that the second round
  // needs.
  for (const bool isAccepted : {false, true}) {
    Send<RequestUsernamePopup>(Action<>(), true, false, true);
    ASSERT_TRUE(WaitFor("UsernamePopup"));
    // Blanks at the end do not make a new name. For the same reason "Tomas " and "Tomas" match
    // below, and the backend is asked for "Tomas" without the blank.
    EXPECT_EQ(Submit("Mira  "), NamePopup().alreadyInUseErrorString.Text());
    Submit("Tomas ");
    Submit("Tomas");
    Do("tap UsernamePopup/confirm");
    EXPECT_EQ(backend.Asked.back().first, "Tomas");
    // Nothing is saved while the request is pending: the old name stays and the wheel is shown
    // until the callback is called.
    EXPECT_EQ(GlobalSaveData::Username(), "Mira");
    EXPECT_TRUE(NamePopup().savingWheel->IsActive());
    backend.Asked.back().second(isAccepted, {}, {});
    EXPECT_EQ(Message == NamePopup().operationResultSuccessString.Text(), isAccepted);
    EXPECT_EQ(GlobalSaveData::Username(), isAccepted ? "Tomas" : "Mira");
    EXPECT_EQ(GlobalSaveData::CanChangeUsername(), !isAccepted);
    // A refused rename leaves the popup open, so it has to be closed before the next round asks
    // for it.
    if (!isAccepted) Do("tap UsernamePopup/close");
    World->Run(1);
  }
  BackendServers::Chosen.reset();
}

TEST_F(OptionsTest, ANameThatWaitsForTheBackendIsSentOnceAndKeptOnlyWhenAccepted) {
  struct : FakeBackend {
    std::vector<UsernameAnswer> Asked;
    void SetUsername(const std::string&, const UsernameAnswer& answer) override { Asked.push_back(answer); }
  } backend;
  Send<RequestUsernamePopup>(Action<>(), false, true, true);
  Submit("Mira");
  // Presses confirm again while the first request is still unanswered. The list must still hold a
  // single request, or the name would be sent twice.
  Do("tap UsernamePopup/confirm");
  ASSERT_EQ(backend.Asked.size(), 1u);
  // The refusal carries the code 1061, which the popup shows as its profanity message. No name
  // counts as set after it, so another one can be submitted.
  backend.Asked[0](false, {"1061"}, {});
  EXPECT_EQ(Message, NamePopup().profanityErrorString.Text());
  EXPECT_FALSE(GlobalSaveData::_usernameSet);

  Submit("Tomas");
  backend.Asked.at(1)(true, {}, {});
  EXPECT_EQ(GlobalSaveData::Username(), "Tomas");
  // Choosing a first name does not use up the rename, even though it went through the backend as
  // well.
  EXPECT_TRUE(GlobalSaveData::CanChangeUsername());
  EXPECT_FALSE(IsOpen("UsernamePopup"));
}

TEST_F(OptionsTest, APlayerWhoLeavesWhileTheNameIsCheckedIsNotLedOn) {
  struct : FakeBackend {
    UsernameAnswer Answer;
    void SetUsername(const std::string&, const UsernameAnswer& answer) override { Answer = answer; }
  } backend;
  int continued = 0;
  Send<RequestUsernamePopup>(Action<>(this, [&continued] { ++continued; }), false, true, true);
  Submit("Mira");
  Do("tap UsernamePopup/close");
  // The answer arrives after the popup was closed. The accepted name is still saved, but the
  // action is not run, since the player has already left.
  backend.Answer(true, {}, {});
  EXPECT_EQ(GlobalSaveData::Username(), "Mira");
  EXPECT_EQ(continued, 0);
}

TEST_F(OptionsTest, TheSettingsPanelTakesTapsOnlyWhileItIsShown) {
  auto& panel = *Engine::Templates::Find("menu/SettingsPopup")
                     ->Copy(UIFrameHelper::UIFrame->popupLayer.Get())
                     .Get<SettingsPopup>();
  // A fresh copy must not catch taps meant for the page beneath it, so its close button becomes
  // reachable only through Show.
  EXPECT_FALSE(Engine::TouchablePoint(panel.closeButton->GetObject()));
  panel.Show();
  EXPECT_TRUE(panel.vibrationToggle->IsChecked());
  Do("tap SettingsPopup/close");
  EXPECT_FALSE(panel.IsShown());
}

TEST_F(OptionsTest, TheOptionsPageHidesItselfAndLeavesTheHomePageUsable) {
  ShowsScreen("MainMenuOptionsPanel");
  Send<UIManagerRequestOpenScreen>("MainMenuOptionsPanel");
  World->Run(0.5);
  // The page switches itself off after being opened. If it stayed active it could cover the home
  // page, which is why the options button is tapped next.
  EXPECT_FALSE(ScreenOf<AMainMenuPanelController>("MainMenuOptionsPanel").GetObject().IsSetActive());
  Do("tap MenuPanel/options");
  EXPECT_TRUE(WaitFor("MainMenuOptionsPopup"));
}

// Feeds announcements to NewsController through a fake backend and moves a stepped clock to test
// when it asks again.
class NewsTest : public MenuFixture {
 protected:
  // Joins the ids of the news the controller now holds, so one short string shows both which are
  // kept and in what order. When the controller does not ask again, the prepared answer goes
  // unused and the ids are those of the earlier fetch.
  std::string Fetch(const std::string& announcements) {
    Backend.Answer("getInGameAnnouncement", announcements);
    NewsController::CollectAnnouncements();
    World->Run(0.1);
    std::string ids;
    for (const auto& news : NewsController::GetNewsDatas()) ids += news->id;
    return ids;
  }
  // Steps on from the current time, so waits add up: 59 minutes and then 1 make a full hour.
  void Wait(int minutes) { Engine::Time::UseSteppedClock(Engine::Time::Utc() + std::chrono::minutes(minutes)); }

  FakeBackend Backend;
};

TEST_F(NewsTest, AnnouncementsAreFilteredByLevel) {
  // The player's level stands on the left of the comparison: at level 20, "lessThan" keeps only
  // "c", because 20 < 21. An empty operator lets all three through and an unknown one lets none
  // through.
  const std::pair<const char*, const char*> cases[] = {{"equal", "b"},       {"notEqual", "ac"},
                                                       {"lessThan", "c"},    {"lessThanInclusive", "bc"},
                                                       {"greaterThan", "a"}, {"greaterThanInclusive", "ab"},
                                                       {"", "abc"},          {"about", ""}};
  GlobalSaveData::_level = 20;
  for (const auto& [comparison, kept] : cases) {
    // Without the reset, the successful fetch of one case would make the controller wait an hour
    // and the next case would see old news.
    NewsController::ResetStaticVariables();
    EXPECT_EQ(Fetch(Format(R"([{"id": "a", "levelFilter": 19, "levelFilterOperator": "{0}"},
                               {"id": "b", "levelFilter": 20, "levelFilterOperator": "{0}"},
                               {"id": "c", "levelFilter": 21, "levelFilterOperator": "{0}"}])",
                           comparison)),
              kept)
        << comparison;
  }
}

TEST_F(NewsTest, OnlyASuccessfulFetchStartsTheHourOfWaiting) {
  // A broken answer leaves no news and does not start the hour, so the next fetch works without
  // moving the clock.
  EXPECT_EQ(Fetch("[broken"), "");
  TakeErrors();
  // The later updatedAt comes first, hence "ba". A null operator and a missing one both let the
  // announcement through.
  EXPECT_EQ(Fetch(R"([{"id": "a", "updatedAt": "2026-01-02T00:00:00Z", "levelFilterOperator": null},
                      {"id": "b", "updatedAt": "2026-03-04T00:00:00Z"}])"),
            "ba");
  EXPECT_EQ(ToText(Backend.Queries.back().Variables),
            R"({"platform":"ANDROID","lang":"EN","country":"","appVersion":"1.0.0","level":1})");
  EXPECT_FALSE(Engine::FindActive("NewsButton").empty());
  Wait(59);
  // After 59 minutes the empty answer is not fetched and the old news stay. One minute later it
  // is, and the button disappears with the last message.
  EXPECT_EQ(Fetch("[]"), "ba");
  Wait(1);
  EXPECT_EQ(Fetch("[]"), "");
  EXPECT_THAT(Engine::FindActive("NewsButton"), IsEmpty());
}

TEST_F(NewsTest, OpeningAMessageMarksItReadAndOnlyWebLinksOpen) {
  ShowsScreen("News_Popup");
  Fetch(R"([{"id": "web", "description": "<link=https://example.org/a>Read all about it</link>"},
            {"id": "file", "description": "<link=file:///secret>Read all about it</link>"}])");
  Do("tap NewsButton");
  ASSERT_TRUE(WaitFor("News_Popup"));
  auto& popup = ScreenOf<NewsPopup>("News_Popup");
  // Row 0 is opened twice to show that a message is counted as read once. The read count before
  // each round is 0, 1 and 2, and only at 2 is the sign gone.
  for (const int row : {0, 1, 0}) {
    EXPECT_EQ(Engine::FindActive("NewsButton/sign").empty(), NewsSaveData::ReadMessageCount() == 2);
    popup.optimizedScrollRect->Rows().at(row)->GetObject().Get<GenericButton>()->Click();
    World->Run(0.3);
    const Rect text = *Engine::SeenRect(popup.newsMessageDescriptionText->GetObject());
    // The rectangle counts y from the bottom, so height minus its upper edge gives the distance
    // from the top. The offsets of 60 and 30 move the tap from the corner onto the first line of
    // the text.
    Do(Format("tap {} {}", text.Min().x + 60, UIFrameHelper::GetUIFrameCanvasHeight() - text.Max().y + 30));
    // The count in the vector's constructor is 1 for row 0 and 0 otherwise, so the file link must
    // leave no call at all.
    EXPECT_EQ(TakeDeviceCalls("OpenAddress"), std::vector<std::string>(row == 0, "OpenAddress(https://example.org/a)"));
    Do("key back");
    EXPECT_TRUE(IsOpen("News_Popup"));
  }
  EXPECT_FALSE(Engine::FindActive("NewsButton").empty());
  // Starting again shows that the read ids were saved, each of them once and in the order of
  // reading.
  Kill();
  ASSERT_TRUE(Begin());
  EXPECT_THAT(NewsSaveData::_readMessageIds, ElementsAre("web", "file"));
}

class RateUsTest : public MenuFixture {};

TEST_F(RateUsTest, ThePlayerIsAskedAtListedLevelsAndThenEveryTwoWeeksOnAWinningRun) {
  // A listed level asks without wins or waiting. Beyond the highest listed level, here 46, it
  // takes 3 wins and 14 days: 13 days or 2 wins are too few, and level 40 does not qualify at all.
  // A rating of 4 is asked for again only with AskUntilRateUsPopUpStar and not at a listed level,
  // a rating of 5 never. Unreadable parts of the list are skipped, so "x_12_" means level 12.
  const struct {
    const char* Levels;
    int Level, Wins, DaysSinceStart, GivenStars;
    bool AsksUntilTop, Asks;
  } cases[] = {{"11_31_46", 11, 0, 0, 0, false, true},   {"11_31_46", 40, 3, 20, 0, false, false},
               {"11_31_46", 47, 3, 13, 0, false, false}, {"11_31_46", 47, 3, 14, 0, false, true},
               {"11_31_46", 47, 2, 14, 0, false, false}, {"11_31_46", 47, 3, 14, 4, true, true},
               {"11_31_46", 47, 3, 14, 4, false, false}, {"11_31_46", 47, 3, 14, 5, true, false},
               {"11_31_46", 31, 3, 14, 4, true, false},  {"x_12_", 12, 0, 0, 0, false, true},
               {"", 47, 3, 14, 0, false, false}};
  for (const auto& c : cases)
    for (const bool wasClockAhead : {false, true}) {
      RateUsRemoteConfigs::RateUsPopUpLevels = c.Levels;
      RateUsRemoteConfigs::AskUntilRateUsPopUpStar = c.AsksUntilTop;
      RateUsSaveData::IsSubmitted = c.GivenStars > 0;
      RateUsSaveData::UserGivenStar = c.GivenStars;
      // A last question dated a year ahead, as left behind by a clock that was set back, must give
      // the same result as never having asked.
      RateUsSaveData::CyclicLastAskedDateTime =
          wasClockAhead ? TimeManager::GetSystemTime() + std::chrono::days(365) : RateUsSaveData::NotAskedYet;
      GlobalSaveData::_level = c.Level;
      RateUsController::Initialize();
      // Reported before the wins, so that the run counted for this case is c.Wins long and does
      // not include wins of the case before.
      RateUsController::OnLevelFinished(false);
      for (int i = 0; i < c.Wins; ++i) Send<LevelChanged>();
      Engine::Time::UseSteppedClock(Engine::Time::Utc() + std::chrono::days(c.DaysSinceStart));
      // The pointer difference is the index of the failing case in the table.
      EXPECT_EQ(RateUsController::CanShow(), c.Asks) << &c - cases;
    }
}

TEST_F(RateUsTest, AQuestionThatFoundNoRoomAtItsLevelWaitsForTheNextOne) {
  GlobalSaveData::_level = 11;
  RateUsController::Initialize();
  Send<LevelChanged>();
  // The question that became due at level 11 was not shown there. Moving on to level 12 must keep
  // it due, and only Show settles it.
  GlobalSaveData::_level = 12;
  Send<LevelChanged>();
  EXPECT_TRUE(RateUsController::CanShow());
  RateUsController::Show();
  EXPECT_FALSE(RateUsController::CanShow());
}

TEST_F(RateUsTest, OnlyATopRatingOpensTheReviewPrompt) {
  GlobalSaveData::_level = 46;
  RateUsController::Show();
  EXPECT_EQ(RateUsSaveData::CyclicLastAskedDateTime, TimeManager::GetSystemTime());
  EXPECT_THAT(Engine::FindActive("RateUs_PopUp/later"), IsEmpty());
  Do("tap RateUs_PopUp/later");
  Send<RequestShowRateUsPopup>();
  ASSERT_TRUE(WaitFor("RateUs_PopUp"));
  Do("key back");
  World->Run(1);
  EXPECT_FALSE(IsOpen("RateUs_PopUp"));
  EXPECT_FALSE(RateUsSaveData::IsSubmitted);

  // The signal opens the popup even after a rating was given, so both ratings can be tried in
  // turn. Tapping star 4 fills stars 1 to 4, and only the fifth star leads to the device's own
  // prompt.
  for (const int stars : {4, 5}) {
    Send<RequestShowRateUsPopup>();
    Do(Format("tap star{}", stars));
    EXPECT_EQ(std::ssize(Engine::FindActive("RateUs_PopUp/filled")), stars);
    Do("tap RateUs_PopUp/confirm");
    EXPECT_EQ(RateUsSaveData::UserGivenStar, stars);
    EXPECT_EQ(TakeDeviceCalls("AskForReview").size(), stars == 5 ? 1u : 0u);
  }
  EXPECT_FALSE(RateUsController::CanShow());
  // Clears the flag by hand so that the following call is what sets it again and keeps the
  // question away.
  RateUsSaveData::IsSubmitted = false;
  RateUsController::SetIsSubmitted(true);
  EXPECT_FALSE(RateUsController::CanShow());
}

class ChestTest : public MenuFixture {};

TEST_F(ChestTest, EveryChestEntersIdlesAndReportsItsOpeningOnce) {
  using Type = ChestSpineController::ChestRewardType;
  auto& chest = *Engine::Templates::Find("menu/Chest")->Copy(&Home().GetObject()).Get<ChestSpineController>();
  std::string events;
  chest.OnEntranceCompleted.Add(this, [&events] { events += "entered "; });
  chest.OnChestOpened.Add(this, [&events] { events += "opened "; });
  // Runs the world in steps of 0.05 seconds and hands over the events since the last call,
  // emptying the record. An event that is raised twice would show up in a later window.
  const auto after = [&](double seconds) {
    World->Run(seconds, 0.05f);
    return std::exchange(events, {});
  };
  chest.PlayChestEntranceAnimation(Type::none);
  EXPECT_EQ(after(1), "");
  for (const Type type : {Type::gold, Type::silver, Type::bronze}) {
    chest.PlayChestEntranceAnimation(type);
    // Checked directly after the type changes: the skeleton of the previous chest must be gone,
    // not merely hidden behind the new one.
    EXPECT_THAT(chest.GetObject().GetAllInChildren<Engine::SkeletonGraphic>(), ElementsAre(chest.Skeleton()));
    EXPECT_EQ(after(2.5), "entered ");
    EXPECT_EQ(chest.Skeleton()->Current().Name(), "Idle");
    chest.PlayChestOpenAnimation();
    // Two windows pin down the moment: nothing by 0.8 seconds, the event by 1.0. The further
    // second shows that it does not repeat, after which the skeleton stands still.
    EXPECT_EQ(after(0.8), "");
    EXPECT_EQ(after(0.2), "opened ");
    EXPECT_EQ(after(1), "");
    EXPECT_TRUE(chest.Skeleton()->IsFrozen());
  }
  chest.PlayChestEntranceAnimation(Type::gold);
  // Switching the chest off in the middle of its entrance must also drop the event that would have
  // followed.
  chest.SetOn(false);
  EXPECT_EQ(after(1), "");
}

}  // namespace
