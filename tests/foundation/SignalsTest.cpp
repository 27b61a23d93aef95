/*
 * Checks the signal bus: the order of calls, changes of listeners during a dispatch, lifetimes,
 * exceptions and listening by name. The fixture's listeners append their letters to one shared
 * text, so a string such as "abc" shows who was called and in what order. A listener's Then
 * function runs inside the dispatch, and that is how the tests change the bus while it is busy.
 */
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/signals/ObstacleSignals.h"
#include "foundation/signals/OfferSignals.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "foundation/signals/Signals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "support/GameTest.h"
#include "ui/level/out_of_moves/OutOfMovePanel.h"

namespace {

struct Ping : ASignal<> {};
struct Count : ASignal<int> {};

class SignalsTest : public GameTest {
 protected:
  // Records its name when it is called, then runs `Then`.
  struct Listener : Tracked {
    Listener(std::string& calls, char name) : Calls(calls), Name(name) {}
    void OnSignal() {
      Calls += Name;
      // The name is noted first, so a listener that throws or starts another dispatch still
      // appears at its place in the text.
      if (Then) Then();
    }
    std::string& Calls;
    char Name;
    std::function<void()> Then;
  };

  std::string Dispatch() {
    // Clearing here makes the returned text cover one dispatch. A test that dispatches through
    // Signals directly adds to the text instead.
    Calls.clear();
    Signals::Get<Ping>().Dispatch();
    return Calls;
  }
  static void Add(Listener& listener) { Signals::Get<Ping>().AddListener(&listener, &Listener::OnSignal); }
  static void Remove(Listener& listener) { Signals::Get<Ping>().RemoveListener(&listener, &Listener::OnSignal); }

  std::string Calls;
  // The listeners hold a reference to Calls, so it has to be declared before them.
  Listener A{Calls, 'a'}, B{Calls, 'b'}, C{Calls, 'c'}, D{Calls, 'd'};
};

TEST_F(SignalsTest, ListenerChangesDuringADispatchApplyToTheNextOne) {
  struct Case {
    const char* What;
    std::function<void()> Act;
    std::string First, Second;
  };
  // The change happens while b is called. The running dispatch still goes through its original
  // listeners, so First is the same in all cases, even when c has just been removed, and only
  // Second shows the effect.
  for (const Case& each : std::vector<Case>{
           {"nothing", [] {}, "abc", "abc"},
           {"removes a later one", [this] { Remove(C); }, "abc", "ab"},
           {"removes itself", [this] { Remove(B); }, "abc", "ac"},
           {"adds another", [this] { Add(D); }, "abc", "abcd"},
           {"removes one that never listened", [this] { Remove(D); }, "abc", "abc"},
       }) {
    // The listeners are shared by all cases, so the registrations of the previous case have to go
    // first.
    Signals::RemoveAllSignals();
    for (Listener* listener : {&A, &B, &C}) Add(*listener);
    B.Then = [&] {
      B.Then = nullptr;
      each.Act();
    };
    EXPECT_EQ(Dispatch(), each.First) << each.What;
    EXPECT_EQ(Dispatch(), each.Second) << each.What;
  }
}

TEST_F(SignalsTest, ADestroyedListenerIsSkipped) {
  auto gone = std::make_unique<Listener>(Calls, 'x');
  Add(A);
  Add(*gone);
  Add(B);
  // The listener dies while its own call is still due. The dispatch must notice this and go on
  // with b.
  A.Then = [&] { gone.reset(); };
  EXPECT_EQ(Dispatch(), "ab");
}

TEST_F(SignalsTest, ListenersAddedTwiceAreCalledTwiceAndRemovedOneByOne) {
  for (Listener* listener : {&A, &B, &A}) Add(*listener);
  EXPECT_EQ(Dispatch(), "aba");
  Remove(A);
  // The later of the two registrations is removed; without the first one the text would be "ba".
  EXPECT_EQ(Dispatch(), "ab");
  // An empty listener is ignored and does not disturb the next dispatch.
  Signals::Get<Ping>().AddListener(nullptr);
  EXPECT_EQ(Dispatch(), "ab");
}

TEST_F(SignalsTest, AnExceptionReachesTheSenderAndKeepsTheListeners) {
  for (Listener* listener : {&A, &B, &C}) Add(*listener);
  B.Then = [] { throw std::runtime_error("b"); };
  EXPECT_THROW(Dispatch(), std::runtime_error);
  // The exception ends the dispatch before c is reached. Dispatch returned no text, so Calls is
  // read directly.
  EXPECT_EQ(Calls, "ab");
  B.Then = nullptr;
  EXPECT_EQ(Dispatch(), "abc");
}

TEST_F(SignalsTest, AnInnerDispatchEndsFirst) {
  for (Listener* listener : {&A, &B}) Add(*listener);
  A.Then = [&] {
    A.Then = nullptr;
    Signals::Get<Ping>().Dispatch();
  };
  // The outer call notes a, the inner dispatch adds a and b, and only then does the outer one
  // reach b.
  EXPECT_EQ(Dispatch(), "aabb");
}

TEST_F(SignalsTest, AKeptInstanceOutlivesTheBus) {
  Add(A);
  // Keep shares ownership of the instance. After the bus drops it, Get makes a new one without
  // listeners, while the kept one still calls a.
  const auto kept = Signals::Keep<Ping>();
  EXPECT_EQ(kept.get(), &Signals::Get<Ping>());
  Signals::RemoveAllSignals();
  EXPECT_NE(kept.get(), &Signals::Get<Ping>());
  EXPECT_EQ(Dispatch(), "");
  kept->Dispatch();
  EXPECT_EQ(Calls, "a");
}

TEST_F(SignalsTest, ListeningByNameNeedsAnExistingSignalWithoutPayload) {
  const Action<> handler(&A, &Listener::OnSignal);
  Signals::AddListenerToHash("LevelCreated", handler);  // the signal does not exist yet
  Signals::Get<LevelCreated>().Dispatch();
  Signals::AddListenerToHash("LevelCreated", handler);
  // The name must match in letter case too, so this adds nothing and the dispatch below gives a
  // single a.
  Signals::AddListenerToHash("levelcreated", handler);
  Signals::Get<LevelCreated>().Dispatch();
  EXPECT_EQ(Calls, "a");
  Signals::RemoveListenerFromHash("LevelCreated", handler);
  Signals::Get<LevelCreated>().Dispatch();
  // Get creates the signal, so the next call by name is refused for its payload and not because
  // the signal is absent.
  Signals::Get<LevelFinished>();
  Signals::AddListenerToHash("LevelFinished", handler);  // has a payload
  Signals::Get<LevelFinished>().Dispatch(true);
  EXPECT_EQ(Calls, "a");
}

TEST_F(SignalsTest, NamesShowWhereASignalIsDeclared) {
  // Namespaces are joined with dots, and a signal nested in a class follows the class name after a
  // plus sign. One declared outside any namespace has its bare name.
  EXPECT_EQ(Signals::Get<LevelLoaded>().Hash(), "LevelLoaded");
  EXPECT_EQ(Signals::Get<Game::Modules::InAppPurchasing::PurchaseIAPStarted>().Hash(),
            "Game.Modules.InAppPurchasing.PurchaseIAPStarted");
  EXPECT_EQ(Signals::Get<UI::Panels::Board::OutOfMovePanel::OutOfMovePanelClosed>().Hash(),
            "UI.Panels.Board.OutOfMovePanel+OutOfMovePanelClosed");
}

}  // namespace
