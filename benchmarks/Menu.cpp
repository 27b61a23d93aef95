// The CPU time of the main menu, up to and including the draw lists.
#include <benchmark/benchmark.h>

#include "FreshGame.h"
#include "engine/assets/Templates.h"
#include "engine/draw/Drawing.h"
#include "engine/frame/FrameMeter.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "store/season_pass/JourneyPassEventData.h"
#include "store/season_pass/JourneyPassPopupProperties.h"
#include "ui/menu/floating/MainMenuFloatingButtonController.h"
#include "ui/menu/home/MainMenuPanel.h"

namespace {

void StepMenuFrame(FreshGame& game) {
  game.World->Step(1.0f / 60);
  benchmark::DoNotOptimize(&Engine::Drawing::Current().Collect());
}

// Shows every registered button, and fills the rest of both columns with copies of the news button.
void QuietMenuFrame(benchmark::State& state) {
  FreshGame game;
  const MainMenuFloatingButtonController& buttons = *MainMenuPanel::Instance()->mainMenuFloatingButtonController;
  for (const Ref<Object>& slot : {buttons.leftColumn, buttons.rightColumn, buttons.topBar}) {
    while (slot != buttons.topBar && slot->ChildCount() < 5)
      Engine::Templates::Find("menu/NewsButton")->Copy(slot.Get());
    for (int i = 0; i < slot->ChildCount(); ++i) slot->Child(i).SetActive(true);
  }
  for (int i = 0; i < 60; ++i) StepMenuFrame(game);
  for (auto _ : state) StepMenuFrame(game);
}
BENCHMARK(QuietMenuFrame)->Unit(benchmark::kMillisecond)->Iterations(3000);

// The longest frame in the second after each screen is first asked for.
void FirstOpeningOfMenuScreens(benchmark::State& state) {
  for (auto _ : state) {
    FreshGame game;
    StepMenuFrame(game);
    const auto measure = [&](const std::string& name, const auto& open) {
      double longest = 0;
      for (int frame = 0; frame < 60; ++frame) {
        const double begin = Engine::ThreadMilliseconds();
        if (frame == 0) open();
        StepMenuFrame(game);
        longest = std::max(longest, Engine::ThreadMilliseconds() - begin);
      }
      state.counters[name + "_ms"] = longest;
    };
    for (const int page : {1, 0, 3, 4})
      measure(Format("page{}", page),
              [page] { Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(page, false); });
    measure("options", [] { Signals::Get<RequestMenuOptionsPopup>().Dispatch(); });
    measure("name", [] { Signals::Get<RequestUsernamePopup>().Dispatch({}, true, false, true); });
    measure("news", [] { Signals::Get<RequestShowNewsPopup>().Dispatch(); });
    measure("rating", [] { Signals::Get<RequestShowRateUsPopup>().Dispatch(); });

    auto& season = JourneyPassEventSaveData::JourneyPassEventData.emplace();
    season.isJourneyPassEventPopupTutorialShown = true;
    for (int step = 0; step <= 30; ++step)
      season.journeyPassEventStepDatas.push_back(
          {step, 0, step == 0 ? 0 : 5, {{EventRewardType::Gold, 100}}, {{EventRewardType::BombBooster, 1}}});
    Signals::Get<JourneyPassEventDataUpdated>().Dispatch();
    for (int frame = 0; frame < 120; ++frame) StepMenuFrame(game);
    measure("season_pass", [] {
      Signals::Get<RequestShowJourneyPassEventPopup>().Dispatch(
          std::make_shared<JourneyPassEventPopupWindowProperties>());
    });
  }
}
BENCHMARK(FirstOpeningOfMenuScreens)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
