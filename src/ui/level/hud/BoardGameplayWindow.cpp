/*
 * Runs the HUD of a level and answers signals from the board. OnStarted registers the listeners,
 * and On_UIOPen sets up the skin, gold, moves, missions, character and warning text for the
 * current level. After that the signals drive it: move counts refresh the move panel, the
 * last-moves flag opens and closes, and coins fly from exploded pieces to the gold counter. The
 * mission panel and the reward panel take turns, so showing one hides the other.
 */
#include "ui/level/hud/BoardGameplayWindow.h"

#include "board/grid/BoardScans.h"
#include "board/level/LevelManager.h"
#include "board/specials/propeller/PropellerConfiguration.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/tween/Tweens.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/SortingOrders.h"
#include "foundation/constants/UILevelFontConstants.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "player/SuperPowerSaveData.h"
#include "ui/level/hud/LevelSkin.h"

ENGINE_COMPONENT(BoardGameplayWindow);

namespace Tweens = Engine::Tweens;

namespace {

bool IsBonusLevel() { return CurrentDifficulty() == LevelDifficulty::B; }
// Looked up at each call, so listeners follow a change of level. There must be a current level, as
// the pointer is used without a check.
Level& CurrentLevel() { return *LevelManager::Instance()->CurrentLevel(); }

}  // namespace

void BoardGameplayWindow::OnStarted() {
  // The number in the signal is ignored; the panel reads the count from the level, just as it does
  // on opening.
  Signals::Get<MoveCountUpdated>().AddListener(
      this, [this](int) { movePanel->UpdateView(CurrentLevel().RemainingMoveCount()); });
  // Passes the change on as a second signal with the same type and count.
  Signals::Get<SuperPowerCountUpdated>().AddListener(
      this, [](SuperPowerType type, int count) { Signals::Get<SuperPowerCountUpdatedSignal>().Dispatch(type, count); });
  Signals::Get<RequestRewardPanelSignal>().AddListener(this, &BoardGameplayWindow::RewardPanelRequested);
  Signals::Get<SpecialPieceExplodedInMissionCompletedConversionState>().AddListener(
      this, &BoardGameplayWindow::OnSpecialPieceExplodedInMissionCompletedConversionState);
  Signals::Get<BonusLevelCoinCollected>().AddListener(this, &BoardGameplayWindow::OnBonusLevelCoinCollected);
  Signals::Get<RequestBoardGamePlayWindowOverrideSorting>().AddListener(
      this, &BoardGameplayWindow::OnMissionCompletedPanelActiveStatusChanged);
  // Switches the override for the portrait alone and leaves its order untouched, unlike the
  // handler for the whole window.
  Signals::Get<RequestBoardGamePlayWindowPortraitOverrideSorting>().AddListener(
      this, [this](bool overrides) { topPanelPortraitCircleAndContainerCanvas->SetOverridesSorting(overrides); });
  ListenToLevel();
}

// A bonus level is meant to run out of moves, so it gives no warnings.
void BoardGameplayWindow::ListenToLevel() {
  // The test for a bonus level sits inside the handlers because they are registered at the start,
  // while the level can change later.
  Signals::Get<MissionCompleted>().AddListener(this, [this] {
    if (!IsBonusLevel()) HideLast5MoveFlag();
  });
  Signals::Get<ShowLast5MoveFlagRequestSignal>().AddListener(this, [this] {
    if (!IsBonusLevel()) ShowLast5MoveFlag();
  });
  Signals::Get<RequestInGameCharacterPanicAnimation>().AddListener(this, [] {
    if (!IsBonusLevel()) Signals::Get<RequestCharacterInGameAnimation>().Dispatch(CharacterInGameSpineType::Scared);
  });
}

void BoardGameplayWindow::On_UIOPen() {
  AWindowController::On_UIOPen();
  SuperPowerSaveData::CheckForSuperPowerTypeUnlocking();  // before the super-power panel reads the counts
  ApplySkin();
  // Starts the counter at the default gain of this level, so that the amount from the level before
  // does not stay.
  inGameGoldCollectibleHud->SetCurrentAmount(LevelManager::Instance()->GetDefaultGoldGainOnLevel());
  movePanel->UpdateView(CurrentLevel().RemainingMoveCount());
  missionPanel->RestartMissions();
  characterInGameSpineController->Initialize();
  last5MovesFlagTransform->SetActive(false);  // it may still show from the level before
  WriteWarning();
}

// The choices for ForSkin go in the order normal, hard, very hard; a swapped pair would show the
// wrong look.
void BoardGameplayWindow::ApplySkin() {
  const Game::Common::UILevelFontConstants& fonts = ConstantsManager::UILevelFontConstants();
  const LevelSkin skin = CurrentSkin();
  ArrangePanels(
      ForSkin(skin, normalLevelTopPanelBgSprite, hardLevelTopPanelBgSprite, veryHardLevelTopPanelBgSprite),
      ForSkin(skin, normalLevelTopPanelPortraitBgSprite, hardLevelTopPanelPortraitBgSprite,
              veryHardLevelTopPanelPortraitBgSprite),
      ForSkin(skin, normalLevelTopPanelPortraitCircleAndContainerSprite,
              hardLevelTopPanelPortraitCircleAndContainerSprite, veryHardLevelTopPanelPortraitCircleAndContainerSprite),
      ForSkin(skin, normalLevelMovePanelBgSprite, hardLevelMovePanelBgSprite, veryHardLevelMovePanelBgSprite),
      ForSkin(skin, normalLevelMissionRewardBgSprite, hardLevelMissionRewardBgSprite,
              veryHardLevelMissionRewardBgSprite),
      ForSkin(skin, fonts.inGameNormalLevelFontMaterial, fonts.inGameHardLevelFontMaterial,
              fonts.inGameVeryHardLevelFontMaterial),
      IsBonusLevel());
  // ArrangePanels does not touch the visibility of the panels on a bonus level, so it is settled
  // here, after the reward panel has received its font.
  if (IsBonusLevel()) RewardPanelRequested();
}

void BoardGameplayWindow::ArrangePanels(const Engine::Sprite& topPanelBg, const Engine::Sprite& topPanelPortraitBg,
                                        const Engine::Sprite& topPanelPortraitCircleAndContainerSprite,
                                        const Engine::Sprite& movePanelBg, const Engine::Sprite& missionRewardBg,
                                        const std::shared_ptr<Engine::Material>& fontMaterial, bool isBonus) {
  // The background can consist of several pieces, which have to share one sprite to match.
  ApplySprite(topPanelBgLeftMirroredSlicedImage, topPanelBg);
  ApplySprite(topPanelBgRightMirroredSlicedImage, topPanelBg);
  ApplySprite(topPanelBgTailMirroredSlicedImage, topPanelBg);
  ApplySprite(topPanelPortraitBgMirroredSlicedImage, topPanelPortraitBg);
  ApplySprite(topPanelPortraitCircleAndContainerMirroredSlicedImage, topPanelPortraitCircleAndContainerSprite);
  ApplySprite(movePanelBgImage, movePanelBg);
  ApplySprite(missionPanelBgImage, missionRewardBg);
  ApplySprite(rewardPanelBgImage, missionRewardBg);
  movePanel->UpdateFonts(fontMaterial);
  missionPanel->UpdateFonts(fontMaterial);
  rewardPanel->UpdateFonts(fontMaterial);
  // On a bonus level the lines below would bring the missions back.
  if (isBonus) return;
  rewardPanel->GetObject().SetActive(false);
  missionPanel->GetObject().SetActive(true);
}

// Reached from ApplySkin on a bonus level and through RequestRewardPanelSignal otherwise. The
// panel is made active before OnShow runs.
void BoardGameplayWindow::RewardPanelRequested() {
  rewardPanel->GetObject().SetActive(true);
  missionPanel->GetObject().SetActive(false);
  rewardPanel->OnShow();
}

void BoardGameplayWindow::WriteWarning() {
  const int count = RemoteConfigs::LastMovesWarningCount;
  // A count of 1 has its own text for the singular. With 5 the other text is used and its
  // placeholder becomes 5. The text is written on opening, so a changed count shows from the next
  // opening.
  const Engine::LocalisedText& warning = count == 1 ? last1MoveLocalizedString : last5MovesLocalizedString;
  last5MovesText->text = Engine::Replace(warning.Text(), "{[count]}", Engine::ToText(count));
}

void BoardGameplayWindow::ShowLast5MoveFlag() {
  _last5MoveOpenTween.Kill();
  // A closing tween left alive would shrink the flag and switch it off during the new showing.
  _last5MoveCloseTween.Kill();
  last5MovesFlagTransform->SetActive(true);
  last5MovesFlagTransform->GetTransform().SetLocalScale(0);
  _last5MoveOpenTween = Tweens::NewSequence();
  _last5MoveOpenTween.Append(
      Tweens::Scale(last5MovesFlagTransform, 1, last5MovesOpenDuration).SetEase(last5MovesOpenEase));
  _last5MoveOpenTween.AppendInterval(last5MovesDisplayDuration);
  // With the default times the flag grows for 0.3 s, stays for 1.5 s and begins to close at 1.8 s.
  _last5MoveOpenTween.AppendCall(this, &BoardGameplayWindow::HideLast5MoveFlag);
}

void BoardGameplayWindow::HideLast5MoveFlag() {
  // MissionCompleted also leads here when no flag is showing, and then there is nothing to close.
  if (!last5MovesFlagTransform->IsSetActive()) return;
  // When the flag is hidden early, the rest of the sequence would otherwise call this method
  // again.
  _last5MoveOpenTween.Kill();
  _last5MoveCloseTween.Kill();
  _last5MoveCloseTween = Tweens::Scale(last5MovesFlagTransform, 0, last5MovesCloseDuration)
                             .SetEase(last5MovesCloseEase)
                             .OnComplete(this, [this] { last5MovesFlagTransform->SetActive(false); });
}

// Gives one lane per coin. Columns near an edge avoid the lane on their own side: on a board 9
// wide, columns 0 and 1 draw from lanes 1 and 2, columns 7 and 8 from lanes 0 and 1, and columns 2
// to 6 can use all three. A count of 0 gives an empty list.
std::vector<int> BoardGameplayWindow::GetHudIndexes(int columnIndex, int hudCount) {
  const bool isLeft = columnIndex <= 1, isRight = columnIndex >= CurrentLevel().boardSize.x - 2;
  std::vector<int> lanes;
  // Two coins from the middle go to opposite sides; random lanes could coincide.
  if (!isLeft && !isRight && hudCount == 2) return {0, 2};
  // Each lane is used once before the draw adds more: 5 coins get lanes 0, 1 and 2 and then two
  // random ones.
  if (!isLeft && !isRight && hudCount >= 3) lanes = {0, 1, 2};
  // Both bounds are inclusive, hence the + 1 in the draw. On a board so narrow that a column is
  // both left and right, left decides.
  const int first = isLeft ? 1 : 0, last = !isLeft && isRight ? 1 : 2;
  while (static_cast<int>(lanes.size()) < hudCount) lanes.push_back(Engine::VisualRandom().Range(first, last + 1));
  return lanes;
}

void BoardGameplayWindow::FlyCoin(int amount, Vec3 from, const InGameGoldCollectibleHud::Data& lane) {
  // The running index gives each flight an id of its own.
  const std::string animId = Engine::ToText(inGameGoldCollectibleHud->IncreaseAndReturnAnimIndex());
  inGameGoldCollectibleHud->AddWithItemAnim(animId, amount, from, {{1, lane}});
}

void BoardGameplayWindow::OnSpecialPieceExplodedInMissionCompletedConversionState(int columnIndex, PieceType pieceType,
                                                                                  Vec3 pos) {
  if (pieceType == PieceType::ColorBlasterCoin) return;
  int amount = BoardUtils::GetGoldGainPerHitForSpecialPieceType(pieceType);
  if (pieceType == PieceType::Propeller) {
    // The amount covers all projectiles, but each projectile sends its own signal.
    const int projectiles = PropellerConfiguration::SinglePropeller.ProjectileCount;
    // The division drops the remainder: 7 over 3 projectiles gives 2 for each signal. The test
    // avoids dividing by zero when no projectiles are configured.
    amount = projectiles == 0 ? 0 : amount / projectiles;
  }
  // A share below one coin has been rounded down to 0 by now, and no coin flies.
  if (amount <= 0) return;
  const bool isOneByOne = RemoteConfigs::MultipleGoldGainPerHitActive;
  // With an amount of 3, the one-by-one setting sends three coins worth 1, spread over the lanes.
  // Without it a single coin carries all 3.
  for (const int lane : GetHudIndexes(columnIndex, isOneByOne ? amount : 1))
    FlyCoin(isOneByOne ? 1 : amount, pos, inGameGoldCollectibleHud->TempDatas.at(lane));
}

void BoardGameplayWindow::OnBonusLevelCoinCollected(Vec3 pos, bool isPlayingGoldAnim) {
  // The counter gains 1 either way. Column 0 is passed as a fixed value, so the lane is 1 or 2
  // wherever the coin lay; pos only sets the start of the flight.
  if (isPlayingGoldAnim)
    FlyCoin(1, pos, inGameGoldCollectibleHud->BonusDatas.at(GetHudIndexes(0, 1)[0]));
  else
    inGameGoldCollectibleHud->AddWithTextAnim(1);
}

void BoardGameplayWindow::OnMissionCompletedPanelActiveStatusChanged(bool isActive) {
  // The order matters only while the override is on, so it is set just before switching on and
  // left alone when switching off.
  if (isActive) boardGamePlayCanvas->order = ConstantsManager::SortingOrders().boardGamePlayCanvasOnMissionCompleted;
  boardGamePlayCanvas->SetOverridesSorting(isActive);
}
