// Adds the game state, the player and the open screens to the dump of a script.
#include "app/game/GameDump.h"

#include "board/play/BoardManager.h"
#include "engine/data/EnumWords.h"
#include "engine/input/Dump.h"
#include "foundation/managers/GameStatus.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/framework/UIScreen.h"

namespace {

using Engine::JsonValue;

// Nothing here calls these parts. The constructor of each static object takes the name of its
// entry and the function that yields the value.
const Engine::DumpPart state("state", [] { return JsonValue(Engine::EnumName(GameStatus::CurrentGameState)); });

const Engine::DumpPart player("player", [] {
  return JsonValue(JsonValue::Members{{"level", GlobalSaveData::Level()},
                                      {"gold", GlobalSaveData::PlayerGold()},
                                      {"stars", GlobalSaveData::PlayerStar()},
                                      {"lives", PlayerHealthSaveData::PlayerHealth()}});
});

// From back to front.
const Engine::DumpPart screens("screens", [] {
  // Starting from an empty list keeps the entry a list even when no screen is visible.
  JsonValue open = JsonValue::EmptyList();
  // Searches from the root of all objects, whereas OpenScreens looks only below the UI frame.
  for (const UIScreen* screen : Engine::Objects::Current().Root().GetAllInChildren<UIScreen>())
    if (screen->IsVisible()) open.Append(screen->ScreenId());
  return open;
});

}  // namespace

// The result may begin with "Gameplay/UserControl (blocked)", followed by the screen ids, each
// after a space. The board's state is added during gameplay only, and only if a board exists.
std::string OpenScreens() {
  std::string screens(Engine::EnumName(GameStatus::CurrentGameState));
  if (const auto& board = BoardManager::Instance(); board && GameStatus::CurrentGameState == GameState::Gameplay)
    screens += Format("/{}", Engine::EnumName(board->BoardState));
  // Without a UI frame there are no screens to search, so the state alone is returned.
  if (!UIFrameHelper::UIFrame) return screens;
  if (!UIFrameHelper::CanUserGiveInput()) screens += " (blocked)";
  for (const UIScreen* screen : UIFrameHelper::UIFrame->GetObject().GetAllInChildren<UIScreen>())
    if (screen->IsVisible()) screens += " " + screen->ScreenId();
  return screens;
}
