/*
 * Shows a reminder in two steps, first the target panel and then the move panel, when few moves
 * remain within a range of levels. Each step is a tutorial of its own that goes through
 * TutorialManager, and the end of the first starts the second. A flag in TutorialSaveData keeps
 * the reminder to one showing, and two debug keys get round that.
 */
#include "guidance/tutorials/adaptive/TargetMoveReminderTutorialManager.h"

#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/input/Touches.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/managers/DebugFlags.h"
#include "foundation/managers/GameStatus.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialMetas.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "guidance/tutorials/kinds/PanelTutorials.h"
#include "player/GlobalSaveData.h"

ENGINE_COMPONENT(TargetMoveReminderTutorialManager);

namespace {

constexpr float ReminderSkipDelay = 1.75f;

template <class Tutorial>
void ShowReminderStep(const std::string& translationKey, const Action<TutorialBase&>& onFinished) {
  const auto tutorial = std::make_shared<Tutorial>();
  const auto meta = std::make_shared<TargetPanelTM>();
  meta->customTranslationKey = translationKey;
  meta->SkipDelay = ReminderSkipDelay;
  TutorialManager::Instance()->ShowTutorial(tutorial, meta);
  // After the manager has subscribed, which must end this step before the next one starts.
  tutorial->OnTutorialFinished.Add(onFinished);
}

}  // namespace

bool TargetMoveReminderTutorialManager::CheckTutorial() {
  if (TutorialSaveData::IsTargetMoveReminderTutorialShown || !RemoteConfigs::TargetMoveReminderTutorialsActive)
    return false;
  const int level = GlobalSaveData::Level(), moves = LevelManager::Instance()->CurrentLevel()->RemainingMoveCount();
  // The level range and the move limit are inclusive, and a level with no moves left is refused.
  if (level < RemoteConfigs::TargetMoveReminderTutorialsMinLevel ||
      level > RemoteConfigs::TargetMoveReminderTutorialsMaxLevel || moves <= 0 ||
      moves > RemoteConfigs::TargetMoveReminderTutorialsMaxMove)
    return false;
  // Marked before the first step starts, so a reminder that is broken off halfway does not come
  // back.
  TutorialSaveData::SetTargetMoveReminderTutorialShown();
  ShowReminder();
  return true;
}

void TargetMoveReminderTutorialManager::ShowReminder() {
  // Runs only when the first step finishes, and reads movePanelTranslationKey at that time.
  const auto showMoves = [this] {
    ShowReminderStep<MovePanelTutorial>(movePanelTranslationKey, {this, [] { Log::Info("All Finished !"); }});
  };
  ShowReminderStep<TargetPanelTutorial>(targetPanelTranslationKey, {this, showMoves});
}

void TargetMoveReminderTutorialManager::OnFrame() {
  const Engine::Touches& touches = Engine::Touches::Current();
  if (touches.WasPressed(Engine::Key::F9) && DebugFlags::AreDebugKeysAllowed())
    TutorialSaveData::IsTargetMoveReminderTutorialShown = false;
  // This calls ShowReminder directly, so it skips the level and move limits and leaves the flag as
  // it is.
  if (touches.WasPressed(Engine::Key::F7) && DebugFlags::AreDebugKeysAllowed() &&
      GameStatus::CurrentGameState == GameState::Gameplay && BoardManager::Instance()->CanSwitchBoardState())
    ShowReminder();
}
