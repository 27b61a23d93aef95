/*
 * Shows the gifts of a win streak on a caravan skeleton. The current booster streak count picks
 * one of three layouts and the slots that item indexes refer to. SetPieces resets the layouts,
 * reveals the chosen one and writes the sprites; later calls hide a gift or ask for its position
 * by index. The count is read afresh each time, so an index refers to another slot once the streak
 * changes.
 */
#include "board/effects/skeletons/WinStreakSpineController.h"

#include "board/grid/LinkRules.h"
#include "board/items/MetaManager.h"
#include "board/specials/SpecialsUtils.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/delayed/DelayedCall.h"
#include "player/BoosterUtils.h"

ENGINE_COMPONENT(WinStreakSpineController);

using Game::Common::Utils::GetBoosterWinStreakCount;

void WinStreakSpineController::Init(::SpineAnimationType spineAnimationType) {
  SpineController::Init(spineAnimationType);
  HideAll();
}

void WinStreakSpineController::HideAll() {
  for (const auto& variant : {streak1SpriteGo, streak2SpriteGo, streak3SpriteGo})
    if (variant) variant->SetActive(false);
}

void WinStreakSpineController::SetPieces(const std::vector<PieceType>& pieceTypes) {
  HideAll();
  const int step = GetBoosterWinStreakCount();
  // A step of 0 also falls through to the third layout here, so the test for step > 0 below is
  // what keeps it hidden.
  const Ref<Object>& shown = step == 1 ? streak1SpriteGo : step == 2 ? streak2SpriteGo : streak3SpriteGo;
  if (step > 0 && shown && !pieceTypes.empty()) shown->SetActive(true);

  for (std::size_t i = 0; i < pieceTypes.size(); ++i) {
    const int index = static_cast<int>(i);
    // The slot may still be switched off by HidePieceType from an earlier use; an index outside
    // the step is ignored.
    ChangeItemState(index, true);
    const Engine::Sprite sprite = SpriteOf(pieceTypes[i], index);
    if (!sprite) continue;
    using Slots = std::vector<Ref<Engine::SpriteRenderer>>;
    // The sprite goes into its slot in each layout that has one, whatever the step: the second
    // gift fills both streak2Second and streak3Second.
    const Slots slots = index == 0
                            ? Slots{streak1FirstSpriteRenderer, streak2FirstSpriteRenderer, streak3FirstSpriteRenderer}
                        : index == 1 ? Slots{streak2SecondSpriteRenderer, streak3SecondSpriteRenderer}
                                     : Slots{streak3ThirdSpriteRenderer};
    for (const auto& slot : slots)
      if (slot) slot->sprite = sprite;
  }
}

Engine::Sprite WinStreakSpineController::SpriteOf(PieceType pieceType, int itemIndex) const {
  const auto& sprites = MetaManager::ItemIdsToSpritesDict();
  // Both rocket directions share the sprite listed for the vertical one.
  const auto found =
      sprites.find(static_cast<int>(pieceType == PieceType::RocketHorizontal ? PieceType::RocketVertical : pieceType));
  if (found == sprites.end()) return {};
  const bool isDoubled =
      itemIndex >= 2 && SpecialsUtils::IsDoubleColorBlasterLevel() && BoardUtils::IsAnyColorBlasterPieceType(pieceType);
  return isDoubled ? doubleColorBlasterSprite : found->second;
}

Engine::SpriteRenderer* WinStreakSpineController::SlotOf(int itemIndex) const {
  const int step = GetBoosterWinStreakCount();
  // This also covers a step of 0. The table below has three rows, so the step must not exceed 3.
  // Step 2 with index 1 reads slots[1][1], the second gift, while index 2 gives null.
  if (itemIndex < 0 || itemIndex >= step) return nullptr;
  const Ref<Engine::SpriteRenderer> slots[3][3] = {
      {streak1FirstSpriteRenderer},
      {streak2FirstSpriteRenderer, streak2SecondSpriteRenderer},
      {streak3FirstSpriteRenderer, streak3SecondSpriteRenderer, streak3ThirdSpriteRenderer}};
  return slots[step - 1][itemIndex].Get();
}

void WinStreakSpineController::ChangeItemState(int itemIndex, bool newState) {
  if (Engine::SpriteRenderer* slot = SlotOf(itemIndex)) slot->GetObject().SetActive(newState);
}

Vec3 WinStreakSpineController::GetPositionFromItemIndex(int itemIndex) const {
  const Engine::SpriteRenderer* slot = SlotOf(itemIndex);
  return slot ? slot->GetTransform().Position() : GetTransform().Position();
}

void WinStreakSpineController::PlayWinStreakParticle() {
  if (!winStreakParticle) return;
  if (winStreakParticle->IsPlaying()) winStreakParticle->Stop();
  Game::Common::Utils::DelayedCall(ConstantsManager::UIAnimationConstants().winStreakCaravanParticleDelay,
                                   Action<>(this, [this] { winStreakParticle->Play(); }));
}

void WinStreakSpineController::StopWinStreakParticle() {
  if (winStreakParticle) winStreakParticle->StopAndClear();
}

void WinStreakSpineController::OnSentBackToPool() {
  SpineController::OnSentBackToPool();
  StopWinStreakParticle();
}
