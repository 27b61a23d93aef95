#include "board/level/LevelManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/device/Alert.h"
#include "engine/device/Application.h"
#include "engine/text/Terms.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/GameFlowSignals.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveManager.h"

namespace {

constexpr double SecondsToRead = 1;

// Asks before the player closes the window during a level, because that loses the level. The question needs no board at
// rest: it lies above the whole game.
class CloseButton : public Component {
 public:
  void OnCreated() override {
    Engine::Application::Current().Closing.Add(this, &CloseButton::OnClosing);
    Signals::Get<LevelFinished>().AddListener(this, [this](bool) {
      if (_isAsking) Ask();  // there is nothing to lose any more
    });
  }

 private:
  static bool IsLevelAtStake() {
    return GameStatus::CurrentGameState == GameState::Gameplay && !GlobalSaveData::_isGameplayFinished;
  }
  static bool IsBonusLevel() { return LevelManager::Instance()->CurrentLevel()->IsBonus(); }

  // A second click insists, but that of a double click does not.
  void OnClosing(bool& mayQuit) {
    if (!IsLevelAtStake()) return;
    if (_isAsking && Time::Real() - _askTime >= SecondsToRead) return SpareLifeOfBonusLevel();
    mayQuit = false;
    if (std::exchange(_isAsking, true)) return;
    _askTime = Time::Real();
    Ask();
  }

  void Ask() {
    const auto text = [](const char* term) { return Engine::Terms::Current().Text(term); };
    const bool keepsLife = PlayerHealthSaveData::IsGameplayStartedWithUnlimitedHealth() || IsBonusLevel();
    const auto leave = [] {
      SpareLifeOfBonusLevel();
      Engine::Application::Current().Quit();
    };
    Engine::Alert::Current().ShowFirst({.title = text("GameQuit/Title"),
                                        .text = text(!IsLevelAtStake() ? "GameQuit/Explanation"
                                                     : keepsLife       ? "Quit/Unlimited"
                                                                       : "GameQuit/InLevel"),
                                        .choices = {{text("OutOfMoves/PlayOn"), {this, [this] { _isAsking = false; }}},
                                                    {text("GameQuit/Quit"), leave}},
                                        .backKeyChoice = 0});
  }

  // The next start takes a life for a level without an end. A bonus level cannot be lost, so it just begins anew.
  static void SpareLifeOfBonusLevel() {
    if (!IsLevelAtStake() || !IsBonusLevel()) return;
    GlobalSaveData::_isGameplayFinished = true;
    SaveManager::SaveClassAtFrameEnd<GlobalSaveData>();
  }

  bool _isAsking = false;
  double _askTime = 0;
  BOOST_DESCRIBE_CLASS(CloseButton, (Component), (), (), ())
};
ENGINE_COMPONENT(CloseButton);

}  // namespace
