/*
 * Exercises the device services against their simulated versions: application state, web
 * addresses, ads, notifications, purchases, the debug panel, alerts and the overlay. Callbacks
 * note what they receive in a shared list, in order of arrival. Many answers come in a later step
 * and not inside the call, so the tests check that the list is still empty before they step the
 * world. Replacing the world plays a restart: saved files stay, while services are new and their
 * listeners must be connected again.
 */
#include "engine/device/Ads.h"
#include "engine/device/Alert.h"
#include "engine/device/Application.h"
#include "engine/device/DebugPanel.h"
#include "engine/device/DeviceOverlay.h"
#include "engine/device/Keyboard.h"
#include "engine/device/LocalNotifications.h"
#include "engine/device/OtherApplications.h"
#include "engine/device/ProductStore.h"
#include "engine/device/ShareSheet.h"
#include "engine/draw/Drawing.h"
#include "engine/input/Script.h"
#include "engine/input/Touches.h"
#include "engine/objects/Object.h"
#include "engine/storage/Files.h"
#include "support/EngineTest.h"

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> deviceCalls;
Purchase lastPurchase;

class Early : public Component {
 public:
  // Puts Early before Late in the dispatch, although the test adds it second.
  static constexpr int Order = -1;
  void OnPaused(bool paused) override { deviceCalls.push_back(paused ? "early paused" : "early resumed"); }
};
class Late : public Component {
 public:
  void OnPaused(bool paused) override { deviceCalls.push_back(paused ? "late paused" : "late resumed"); }
  void OnFocusChanged(bool focused) override { deviceCalls.push_back(focused ? "focus" : "no focus"); }
  void OnQuit() override { deviceCalls.push_back("quit"); }
};

// The item refers to the variable and does not copy it, so the variable must live as long as the
// item is used.
DebugItem NumberOf(const char* title, double& value) {
  return {.title = title, .get = [&value] { return value; }, .set = [&value](double now) { value = now; }, .step = 0.5};
}
DebugItem SwitchOf(const char* title, bool& value) {
  return {.title = title,
          .get = [&value] { return value; },
          .set = [&value](double now) { value = now != 0; },
          .isSwitch = true};
}

using DeviceTest = EngineTest;

TEST_F(DeviceTest, LifecycleChangesAreDispatchedOnceAndInOrder) {
  deviceCalls.clear();
  Object& object = Object::New("object");
  object.Add<Late>();
  object.Add<Early>();
  auto& application = Application::Current();
  application.PauseChanged.Add(&object, [](bool) { deviceCalls.push_back("service"); });
  Touches::Current().Press(Vec2(1, 1));
  World->Step(0.1f);

  application.ChangeFocus(false);
  application.Pause(true);
  application.Pause(true);
  // Changes are just noted until the next step, which also merges the repeated Pause(true) into
  // one report.
  EXPECT_THAT(deviceCalls, IsEmpty());
  World->Step(0.1f);
  EXPECT_THAT(std::exchange(deviceCalls, {}), ElementsAre("no focus", "service", "early paused", "late paused"));
  EXPECT_TRUE(application.IsPaused());
  EXPECT_EQ(Touches::Current().All().at(0).Phase, TouchPhase::Canceled);

  application.Pause(false);
  application.Quit();
  application.ChangeFocus(true);
  World->Step(0.1f);
  // The focus change came after Quit and is not reported: quitting is the last thing that the
  // components hear.
  EXPECT_THAT(deviceCalls, ElementsAre("service", "early resumed", "late resumed", "quit"));
}

TEST_F(DeviceTest, OnlyWebAddressesAreOpened) {
  auto& others = OtherApplications::Current();
  for (const std::string address : {"http://a.example", "HTTPS://a.example/b?c=d#e"})
    EXPECT_TRUE(others.OpenAddress(address)) << address;
  // Refused are a missing or different scheme, a scheme without its two slashes, an address with a
  // space, and text that looks like a command line option. None of them reaches the recorded calls
  // below.
  for (const std::string address : {"", "a.example", "file:///etc/passwd", "https:a", "http", "http://a --b", "-h"})
    EXPECT_FALSE(others.OpenAddress(address)) << address;
  ShareSheet::Current().Show("Come!");
  EXPECT_THAT(Calls::Current().Take(),
              ElementsAre("OpenAddress(http://a.example)", "OpenAddress(HTTPS://a.example/b?c=d#e)", "Share(Come!)"));
}

TEST_F(DeviceTest, ARewardedAdCompletesOnlyWhenConfiguredTo) {
  auto& ads = Ads::Current();
  const auto show = [&] {
    deviceCalls.clear();
    ads.ShowRewarded("lives", "menu", {&ads, [](bool seen) { deviceCalls.push_back(seen ? "seen" : "not seen"); }});
    EXPECT_THAT(deviceCalls, IsEmpty());
    // The result arrives with this step. The check above makes sure that the callback does not run
    // inside ShowRewarded.
    World->Step(0.1f);
    return deviceCalls;
  };
  ads.Initialize();
  EXPECT_THAT(show(), ElementsAre("not seen"));
  ads.watchesToTheEnd = true;
  EXPECT_THAT(show(), ElementsAre("seen"));
}

TEST_F(DeviceTest, TheNotificationsOfOneFrameAreWrittenTogetherAtItsEnd) {
  for (const char* title : {"first", "second"})
    LocalNotifications::Current().Schedule({.title = title, .time = Time::Local() + std::chrono::hours(1)});
  EXPECT_FALSE(Files::Read("notifications.json"));
  // A step of no length is enough, as writing depends on the end of the frame and not on time.
  World->Step(0);
  EXPECT_THAT(Files::Read("notifications.json").value_or(""),
              testing::AllOf(testing::HasSubstr("first"), testing::HasSubstr("second")));
}

TEST_F(DeviceTest, NotificationsAreShownWhenDueAndSurviveARestart) {
  const auto schedule = [](int hours) {
    return LocalNotifications::Current().Schedule(
        {.title = "Come back", .time = Time::Local() + std::chrono::hours(hours), .data = "lives"});
  };
  const int first = schedule(1), second = schedule(2), third = schedule(3);
  LocalNotifications::Current().Cancel(second);
  // Plays a restart. The first and third notifications must come back from the file, and the
  // canceled second must not.
  World.emplace();
  auto& notifications = LocalNotifications::Current();
  EXPECT_EQ(notifications.Scheduled().size(), 2u);
  EXPECT_FALSE(notifications.Open(first));
  // One hour makes the first due, while the third still has two hours to go. Until now the first
  // could not be opened, as it had not been shown.
  World->Step(3600);
  EXPECT_EQ(notifications.Shown().at(0).id, first);
  EXPECT_EQ(notifications.Scheduled().at(0).id, third);
  EXPECT_TRUE(notifications.Open(first));
  EXPECT_EQ(notifications.OpenedBy()->data, "lives");
  EXPECT_THAT(notifications.Shown(), IsEmpty());
  notifications.CancelAll();
  EXPECT_THAT(notifications.Scheduled(), IsEmpty());
  // Ids keep rising after a restart and after CancelAll, so an old id cannot mean a new
  // notification.
  EXPECT_GT(schedule(1), third);
}

class StoreDeviceTest : public EngineTest {
 protected:
  // Listeners belong to the current store, so this has to be called again after the world is
  // replaced.
  ProductStore& Listen() {
    deviceCalls.clear();
    auto& store = ProductStore::Current();
    store.Bought.Add(&store, [](const Purchase& one) {
      deviceCalls.push_back((one.isRestored ? "again " : "") + one.productId);
      lastPurchase = one;
    });
    store.Failed.Add(&store, [](const std::string& id, PurchaseFailure why) {
      deviceCalls.push_back(id + " " + std::to_string(static_cast<int>(why)));
    });
    return store;
  }
  // Initializes the store and records the events it raises.
  ProductStore& Open() {
    ProductStore& store = Listen();
    store.Initialize({{.id = "gold", .price = 0.99}, {.id = "pass", .kind = ProductKind::NonConsumable}});
    World->Run(0.2, 0.1f);
    return store;
  }
  // Returns what one step after the purchase brings. An answer that takes longer is missing here
  // and must be awaited by the caller.
  std::vector<std::string> Buy(const std::string& id) {
    deviceCalls.clear();
    ProductStore::Current().Buy(id);
    EXPECT_THAT(deviceCalls, IsEmpty());
    World->Step(0.1f);
    return deviceCalls;
  }
};

TEST_F(StoreDeviceTest, APurchaseIsRedeliveredUntilItIsConfirmed) {
  Open();
  EXPECT_THAT(Buy("gold"), ElementsAre("gold"));
  // The first purchase is not confirmed yet, so a second one of the same product is refused.
  EXPECT_THAT(Buy("gold"), ElementsAre("gold 1"));
  World.emplace();
  ProductStore& store = Open();
  // The unconfirmed purchase is delivered again on opening, as a normal one: it lacks the "again"
  // of a restored purchase.
  EXPECT_THAT(deviceCalls, ElementsAre("gold"));
  const std::string first = lastPurchase.receipt;
  store.Confirm(lastPurchase);
  EXPECT_THAT(Buy("gold"), ElementsAre("gold"));
  EXPECT_NE(lastPurchase.receipt, first);
  store.Confirm(lastPurchase);
  World.emplace();
  Open();
  EXPECT_THAT(deviceCalls, IsEmpty());
}

TEST_F(StoreDeviceTest, TheStoreReportsEachSimulatedFailure) {
  Listen();
  // Listen connects the callbacks but does not initialize the store, which gives this failure.
  EXPECT_THAT(Buy("gold"), ElementsAre("gold 0"));
  World.emplace();
  ProductStore& store = Open();
  EXPECT_THAT(Buy("car"), ElementsAre("car 2"));
  store.refuses = PurchaseFailure::UserCancelled;
  EXPECT_THAT(Buy("pass"), ElementsAre("pass 4"));
  store.refuses.reset();
  store.answerFrames = 3;
  // Buy steps once, so an answer that takes three frames is not there yet. The run of 0.2 seconds
  // in steps of 0.1 adds the other two.
  EXPECT_THAT(Buy("pass"), IsEmpty());
  World->Run(0.2, 0.1f);
  EXPECT_THAT(deviceCalls, ElementsAre("pass"));
  store.answerFrames = 1;
  store.Confirm(lastPurchase);
  // Pass is non-consumable, so it stays owned after its confirmation, whereas gold could be bought
  // again.
  EXPECT_THAT(Buy("pass"), ElementsAre("pass 6"));
  deviceCalls.clear();
  store.Restore();
  World->Step(0.1f);
  EXPECT_THAT(deviceCalls, ElementsAre("again pass"));

  std::vector<int> failures;
  store.FetchFailed.Add(&store, [&failures](FetchFailure why) { failures.push_back(static_cast<int>(why)); });
  store.Fetch({{.id = "gold"}});
  store.Fetch({{.id = "car"}});
  store.Fetch({{.id = "boat"}});
  World->Step(0.1f);
  EXPECT_THAT(failures, ElementsAre(2, 3));
  EXPECT_TRUE(store.Find("car"));
  EXPECT_FALSE(store.Find("boat"));
}

TEST_F(DeviceTest, DebugItemsAreRemovedWithTheirOwner) {
  auto& panel = DebugPanel::Current();
  double speed = 1;
  bool isFast = false;
  Object& owner = Object::New("owner");
  // Add returns the item that the panel keeps, so a later change of its text shows up in the
  // panel.
  panel.Add(nullptr, "Player", {.title = "Id", .text = "7"})->text = "8";
  panel.Add(nullptr, "Game", SwitchOf("Fast", isFast));
  panel.Add(&owner, "Player", NumberOf("Speed", speed));
  const auto text = [&panel] {
    std::string text;
    for (const auto& group : panel.Groups()) {
      text += group.Title + ":";
      for (const auto& item : group.Items) text += " " + item->title + "=" + item->Value();
      text += "\n";
    }
    return text;
  };
  // Groups stand in the order of their first use and collect later items: Speed joins Player
  // although Game was added in between.
  EXPECT_EQ(text(), "Player: Id=8 Speed=1\nGame: Fast=off\n");
  panel.Groups()[1].Items[0]->set(1);
  panel.Groups()[0].Items[1]->set(1.5);
  EXPECT_EQ(text(), "Player: Id=8 Speed=1.5\nGame: Fast=on\n");
  // Takes effect without a step and removes just the item with this owner. The items added with
  // nullptr stay.
  owner.DestroyNow();
  EXPECT_EQ(text(), "Player: Id=8\nGame: Fast=on\n");
}

TEST_F(DeviceTest, EachAlertTakesOneAnswer) {
  int answers = 0;
  Alert& alert = Alert::Current();
  const std::vector<Alert::Choice> ok{{"OK", {&alert, [&answers] { ++answers; }}}};
  alert.Show({"First", "Text", ok});
  // There is one choice, number 0, so this answer is ignored and the alert stays.
  alert.Choose(1);
  EXPECT_TRUE(alert.Shown());
  alert.Show({"Second", "Text", ok});
  // An alert with the title of a waiting or shown one replaces its text in place. Second therefore
  // stays next in line, and there are two answers in all, not three.
  alert.Show({"First", "Newer text", ok});
  EXPECT_EQ(alert.Shown()->text, "Newer text");
  alert.Choose(0);
  EXPECT_EQ(alert.Shown()->title, "Second");
  alert.Choose(0);
  alert.Choose(0);  // by another finger in the same frame
  EXPECT_EQ(answers, 2);
  EXPECT_FALSE(alert.Shown());
}

TEST_F(DeviceTest, TheOverlayShowsTheDebugPanelAndTheKeyboard) {
  World->Get<DeviceOverlay>();
  Drawing::Current().drawsOnlyWhenNeeded = true;
  auto& panel = DebugPanel::Current();
  double speed = 1;
  bool isFast = false;
  int pressed = 0;
  panel.Add(nullptr, "Player", {.title = "Id", .text = "7"});
  panel.Add(nullptr, "Game", NumberOf("Speed", speed));
  panel.Add(nullptr, "Game", SwitchOf("Fast", isFast));
  panel.Add(nullptr, "Game", {.title = "Win", .action = {&panel, [&pressed] { ++pressed; }}});
  panel.SetOpen(true);
  Script script(*World);
  EXPECT_TRUE(script.Run("wait 0.1\ntap more\ntap more\ntap less"));
  // The item's step is 0.5: two taps on more and one on less give 1 + 0.5 + 0.5 - 0.5.
  EXPECT_EQ(speed, 1.5);
  EXPECT_TRUE(script.Run("tap Fast/go\ntap Win/go"));
  EXPECT_TRUE(isFast);
  EXPECT_EQ(pressed, 1);
  EXPECT_TRUE(script.Run("tap close"));
  EXPECT_FALSE(panel.IsOpen());

  auto text = Keyboard::Current().Open("Hello");
  EXPECT_TRUE(script.Run("type  there\nwait 0.1"));
  EXPECT_TRUE(script.Run("tap keyboard/line/done"));
  EXPECT_EQ(text->state, KeyboardState::Done);
  text = Keyboard::Current().Open("Hello");
  // The tap lands outside the keyboard's controls, which ends the input as LostFocus and not as
  // Done.
  EXPECT_TRUE(script.Run("wait 0.1\ntap 500 500"));
  EXPECT_EQ(text->state, KeyboardState::LostFocus);
}

}  // namespace
