#pragma once
#include <gmock/gmock.h>

#include "engine/objects/Routines.h"
#include "foundation/signals/Signals.h"
#include "sdk/core/remote_config/RemoteConfigClasses.h"
#include "support/WholeGameTest.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/menu/home/MainMenuPanel.h"

// The whole game, standing on the home page.
class MenuFixture : public WholeGameTest {
 protected:
  ~MenuFixture() override { RemoteConfigClasses::ResetStaticVariables(); }

  void SetUp() override {
    ASSERT_TRUE(Begin());
    Engine::FinishPoolWork();  // its results could open or block something later
    World->Run(0.2);
    ASSERT_TRUE(WaitFor("MenuPanel"));
  }

  static MainMenuPanel& Home() { return *MainMenuPanel::Instance(); }
  template <class T>
  static T& ScreenOf(const std::string& screenId) {
    return *UIFrameHelper::UIFrame->FindScreen(screenId)->GetObject().Get<T>();
  }
  template <class Signal, class... Payload>
  static void Send(Payload... payload) {
    Signals::Get<Signal>().Dispatch(payload...);
  }
  // Counts the dispatches of a signal from now on.
  template <class Signal>
  const int& Count() {
    int& count = _counts.emplace_back(0);
    Signals::Get<Signal>().AddListener(this, [&count] { ++count; });
    return count;
  }

 private:
  std::deque<int> _counts;
};
