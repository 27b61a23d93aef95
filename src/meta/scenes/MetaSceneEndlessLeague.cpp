// MetaSceneManager: the arena that replaces the scene for players of the endless league.
#include "engine/draw/Atlas.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "guidance/audio/AudioManager.h"
#include "meta/scenes/MetaSceneManager.h"
#include "meta/scenes/items/EndlessLeagueMetaSceneSpineItem.h"
#include "sdk/core/save/SaveManager.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "ui/menu/home/MainMenuPanel.h"

namespace Game::MetaScene {

namespace {
// Each of the three arena items plays just one of these steps, in the entrance as well as in the
// final display.
constexpr int ArenaEntranceStep = 0, ArenaBackgroundStep = 1, ArenaTrophyStep = 2;
constexpr float ArenaBackgroundY = -6;
constexpr const char* ArenaArtFolder = "scenes/arena";
}  // namespace

void MetaSceneManager::InstantiateEndlessLeagueMetaSceneSpineItems() {
  // Clears an earlier set first, so that entering the arena again does not leave two sets under
  // the same parent.
  DestroyEndlessLeagueMetaSceneSpineItems();
  const auto create = [this](EndlessLeagueMetaSceneSpineItemType type) {
    Object* parent = MainMenuPanel::EndlessLeagueMetaSceneSpineControllersParentTransform();
    auto* item = _catalog->endlessLeagueSpineMetaSceneItemTemplate->Copy(parent).Get<EndlessLeagueMetaSceneSpineItem>();
    item->Initialize(type);
    return item;
  };
  _endlessLeagueBgSpineMetaSceneItem = create(EndlessLeagueMetaSceneSpineItemType::Bg);
  _endlessLeagueTrophySpineMetaSceneItem = create(EndlessLeagueMetaSceneSpineItemType::Trophy);
  _endlessLeagueEnterTransitionSpineMetaSceneItem = create(EndlessLeagueMetaSceneSpineItemType::EnterTransition);
  _shouldForceMetaButtonInEndlessLeague = false;
}

// Also runs before the first set has been created, hence the check on each item.
void MetaSceneManager::DestroyEndlessLeagueMetaSceneSpineItems() {
  for (const auto& item : {_endlessLeagueBgSpineMetaSceneItem, _endlessLeagueTrophySpineMetaSceneItem,
                           _endlessLeagueEnterTransitionSpineMetaSceneItem})
    if (item) item->GetObject().DestroyNow();
}

// Switches between the scene and the arena. The menu may not provide each of the three parts, so
// each is checked. Afterwards the art of the side that is now hidden is unloaded: the arena folder
// when the scene returns, the scene's own folder when it goes.
void MetaSceneManager::SetSceneVisible(bool isVisible) {
  if (Engine::Image* image = MainMenuPanel::MetaSceneBgImage()) image->GetObject().SetActive(isVisible);
  if (Object* items = MainMenuPanel::MetaSceneSpineControllersParentTransform()) items->SetActive(isVisible);
  // An overlay without children stays inactive even while the scene is visible.
  if (Object* overlay = MainMenuPanel::MetaSceneBgFxOverlayTransform())
    overlay->SetActive(isVisible && overlay->ChildCount() > 0);
  if (isVisible)
    Engine::Atlas::Get().Unload(ArenaArtFolder);
  else if (_metaSceneInformation)
    Engine::Atlas::Get().Unload(_metaSceneInformation->ArtFolder());
}

// Control passes through a chain of callbacks: the menu closes instantly, the entrance animation
// plays, its completion reopens the menu, and the end of that opening lifts the block and
// announces that the entrance has finished.
void MetaSceneManager::OnRequestEndlessLeagueEnterMetaScene() {
  _shouldForceMetaButtonInEndlessLeague = false;
  EndlessLeagueManager::MetaSceneEntered();
  SetSceneVisible(false);
  Signals::Get<RequestArrangeMainMenuPlayButtons>().Dispatch();
  Signals::Get<RequestInstantMainMenuCloseAnimation>().Dispatch();
  // Both callbacks below capture the block by copy, which keeps it within reach after this method
  // has returned, until the menu has opened again.
  const auto block = MenuBlock::Begin(MainMenuScrollBlockReasons::EndlessLeagueUnlockedShowFirstEnter);
  InstantiateEndlessLeagueMetaSceneSpineItems();
  AudioManager::Play(Audio::AudioEnum::EndlessLeagueEntrance);
  _endlessLeagueBgSpineMetaSceneItem->UIRect().SetAnchoredY(ArenaBackgroundY);
  _endlessLeagueBgSpineMetaSceneItem->Play({.stepIndex = ArenaBackgroundStep});
  _endlessLeagueTrophySpineMetaSceneItem->Play({.stepIndex = ArenaTrophyStep});
  const Action<> reopenMenu(this, [this, block] {
    Signals::Get<RequestMainMenuOpenAnimation>().Dispatch({this, [block] {
                                                             block->Set(false);
                                                             Signals::Get<EndlessLeagueEntranceFinished>().Dispatch();
                                                           }});
  });
  // Only this item gets a completion callback, so the length of the entrance decides when the menu
  // returns, not the background or the trophy.
  _endlessLeagueEnterTransitionSpineMetaSceneItem->Play({.stepIndex = ArenaEntranceStep, .OnComplete = reopenMenu});
}

// Shows the arena without its entrance: each item goes straight to its last frame, with no sound,
// menu block or callback.
void MetaSceneManager::ArrangeEndlessLeagueMetaSceneToFinalDisplay() {
  SetSceneVisible(false);
  InstantiateEndlessLeagueMetaSceneSpineItems();
  _endlessLeagueEnterTransitionSpineMetaSceneItem->Play({.stepIndex = ArenaEntranceStep, .forceLastFrame = true});
  _endlessLeagueBgSpineMetaSceneItem->Play({.stepIndex = ArenaBackgroundStep, .forceLastFrame = true});
  _endlessLeagueTrophySpineMetaSceneItem->Play({.stepIndex = ArenaTrophyStep, .forceLastFrame = true});
}

void MetaSceneManager::OnRequestSwitchToNormalMetaScenesFromEndlessMetaScene() {
  // The arena items go first, because SetSceneVisible(true) unloads the art folder of the arena.
  DestroyEndlessLeagueMetaSceneSpineItems();
  SetSceneVisible(true);
}

// The player watches how a task is built and a chapter begins, so both bring the scene back.
void MetaSceneManager::LeaveEndlessLeagueDisplay() {
  // With no arena on display, nothing is saved or signalled, so callers need not check first.
  if (!HasEndlessLeagueDisplay()) return;
  // The save data and the button flag are changed before the signal, so that its receivers already
  // find the arena left. The flag holds until the arena is entered or built again.
  EndlessLeagueSaveData::IsEndlessLeagueMetaSceneEntered = false;
  SaveManager::SaveClassAtFrameEnd<EndlessLeagueSaveData>();
  _shouldForceMetaButtonInEndlessLeague = true;
  Signals::Get<RequestSwitchToNormalMetaScenesFromEndlessMetaScene>().Dispatch();
}

}  // namespace Game::MetaScene
