/*
 * Keeps the try counts of recent levels: a failed try raises the newest entry, and a win closes it
 * by adding a new entry of 1 behind it.
 */
#include "board/difficulty/RdsSaveData.h"

#include "engine/base/Log.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

static const SaveDefinitionClass<RdsSaveData> rdsSaved(SaveFieldType::Synced);

// Two failures take the newest entry from 1 to 3. The win then adds a 1 for the next level, so the
// 3 stays as the finished level's count.
void RdsSaveData::AddNewTryCount(bool isSuccess) {
  if (isSuccess) {
    LastTryCounts.push_back(1);
    if (std::ssize(LastTryCounts) > maxTryCountHoldCount) LastTryCounts.erase(LastTryCounts.begin());
  } else {
    UpdateLastCompletedLevelTryCount(GetCurrentLevelTryCount() + 1);
  }
  SaveManager::SaveClassAtFrameEnd<RdsSaveData>();
}

// Writes to the newest entry, which is that of the level in progress. An empty list gets an entry
// first, because back() needs one.
void RdsSaveData::UpdateLastCompletedLevelTryCount(float exactTryCount) {
  if (LastTryCounts.empty()) LastTryCounts.emplace_back();
  LastTryCounts.back() = exactTryCount;
}

void RdsSaveData::PrintLastTryCounts() {
  std::string text;
  for (const float count : LastTryCounts) text += Engine::Format("{}-", count);
  Engine::Log::Info("Last TryCounts : {}", text);
}
