/*
 * Reads and changes the tutorial flags and counters, which are registered here as one synced save.
 * Setting a flag through SetAndSave also asks for a save at the end of the frame. The counters and
 * the MarkPassed functions change memory only and leave the saving to other code.
 */
#include "guidance/tutorials/TutorialSaveData.h"

#include "board/grid/LinkRules.h"
#include "engine/data/EnumWords.h"
#include "foundation/config/RemoteConfigs.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

namespace {

const SaveDefinitionClass<TutorialSaveData> tutorialSave(SaveFieldType::Synced);

// Gives the getter and the setter one shared mapping. For a type without a flag it returns null:
// the getter then answers false and the setter does nothing.
bool* SuperPowerTutorialFlag(SuperPowerType type) {
  switch (type) {
    case SuperPowerType::TileBreaker: return &TutorialSaveData::_isTileBreakerTutorialCompleted;
    case SuperPowerType::RowBreaker: return &TutorialSaveData::_isRowBreakerTutorialCompleted;
    case SuperPowerType::ColumnBreaker: return &TutorialSaveData::_isColumnBreakerTutorialCompleted;
  }
  return nullptr;
}

// Folds variants into one key, so RocketHorizontal counts under RocketVertical. The keys are
// saved, so another representative would lose sight of the counts made so far.
int UseCountKey(PieceType type) {
  if (BoardUtils::IsAnyRocketPieceType(type)) return static_cast<int>(PieceType::RocketVertical);
  return static_cast<int>(BoardUtils::IsAnyColorBlasterPieceType(type) ? PieceType::ColorBlasterRed : type);
}

template <class Key>
int CountOr(const std::map<Key, int>& counts, const Key& key, int fallback) {
  // Uses find because operator[] would add an entry on a mere read.
  const auto found = counts.find(key);
  return found != counts.end() ? found->second : fallback;
}

}  // namespace

void TutorialSaveData::SetAndSave(bool& flag) {
  flag = true;
  SaveManager::SaveClassAtFrameEnd<TutorialSaveData>();
}

bool TutorialSaveData::IsSuperPowerTutorialCompleted(SuperPowerType type) {
  const bool* flag = SuperPowerTutorialFlag(type);
  return flag && *flag;
}

void TutorialSaveData::SetSuperPowerTutorialCompleted(SuperPowerType type) {
  if (bool* flag = SuperPowerTutorialFlag(type)) SetAndSave(*flag);
}

int TutorialSaveData::GetTutorialNameValue(TutorialStep step) {
  // Keyed by name, so the enum can be reordered, but renaming a step starts it again at 1.
  return CountOr(_tutorialNameValues, Engine::EnumName(step), 1);
}

void TutorialSaveData::UpdateTutorialNameValue(TutorialStep step, int value) {
  _tutorialNameValues[Engine::EnumName(step)] = value;
}

int TutorialSaveData::GetTutorialStepNameValue(const std::string& stepName) {
  return CountOr(_tutorialStepNameValues, stepName, 1);
}

void TutorialSaveData::UpdateTutorialStepNameValue(const std::string& stepName, int value) {
  _tutorialStepNameValues[stepName] = value;
}

void TutorialSaveData::UpdateSpecialPieceUseCount(PieceType type) { ++SpecialPieceUseCounts[UseCountKey(type)]; }

int TutorialSaveData::GetSpecialPieceUseCount(PieceType type) {
  return CountOr(SpecialPieceUseCounts, UseCountKey(type), 0);
}

void TutorialSaveData::MarkPassedPropellerTutorial() {
  // The level must be past the unlock level: with an unlock at 20, level 20 changes nothing and
  // level 21 sets the flag. The |= keeps a flag that is already true.
  IsPropellerTutorialCompleted |= RemoteConfigs::PropellerUnlockLevel < GlobalSaveData::Level();
}

void TutorialSaveData::MarkPassedSuperPowerTutorials() {
  _isTileBreakerTutorialCompleted |= RemoteConfigs::TileBreakerUnlockLevel < GlobalSaveData::Level();
  _isRowBreakerTutorialCompleted |= RemoteConfigs::RowBreakerUnlockLevel < GlobalSaveData::Level();
  _isColumnBreakerTutorialCompleted |= RemoteConfigs::ColumnBreakerUnlockLevel < GlobalSaveData::Level();
}
