/*
 * Keeps the ids of read news without duplicates and asks for a save only when a new one is added.
 */
#include "ui/menu/news/NewsSaveData.h"

#include "foundation/signals/MainMenuSignals.h"
#include "foundation/utils/Lists.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

static const SaveDefinitionClass<NewsSaveData> newsSave;

bool NewsSaveData::IsMessageReadAlready(const std::string& messageId) {
  return Game::Common::Contains(_readMessageIds, messageId);
}

void NewsSaveData::AddToReadMessageIds(const std::string& messageId) {
  if (!IsMessageReadAlready(messageId)) {
    _readMessageIds.push_back(messageId);
    SaveManager::SaveClassAtFrameEnd<NewsSaveData>();
  }
  // Dispatched for a known id too, so it is no proof that the count has grown.
  Signals::Get<NewsDataReadCountChanged>().Dispatch();
}
