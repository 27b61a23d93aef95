/*
 * Hands out the loading hints in a shuffled order without saving the order itself. The saved seed
 * rebuilds the order at each call, and the saved index marks the place in it.
 */
#include "ui/level/hint/HintLoadingSaveData.h"

#include <vector>

#include "engine/base/Random.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/utils/Lists.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

static const SaveDefinitionClass<HintLoadingSaveData> hintLoadingSave;

// The range starts at 1000, so a drawn seed cannot be taken for the 0 that means none.
void HintLoadingSaveData::UpdateShuffleSeed() { HintLoadingShuffleSeed = Engine::VisualRandom().Range(1000, 10000); }

HintType HintLoadingSaveData::TakeNextHint() {
  using enum HintType;
  std::vector<HintType> types{Link5, Link8, Link11};
  if (TutorialSaveData::IsPropellerTutorialCompleted) types.insert(types.end(), {Propeller, PropellerCombo});
  types.push_back(RemoteConfigs::RainbowBlasterIsActive ? RainbowColorBlasterRainbowColorBlasterCombo
                                                        : ColorBlasterColorBlasterCombo);
  if (HintLoadingShuffleSeed == 0) UpdateShuffleSeed();
  Game::Common::ShuffleWithSeed(types, HintLoadingShuffleSeed);

  // The list has 4 entries, or 6 after the propeller tutorial. The remainder keeps a larger saved
  // index usable: 5 in a list of 4 reads entry 1.
  const HintType next = types[static_cast<std::size_t>(HintLoadingShowIndex) % types.size()];
  if (static_cast<std::size_t>(++HintLoadingShowIndex) >= types.size()) {
    HintLoadingShowIndex = 0;
    UpdateShuffleSeed();
  }
  SaveManager::SaveClassAtFrameEnd<HintLoadingSaveData>();
  return next;
}
