/*
 * Declares the HUD window with its bound parts, its sprites and the timing of the last-moves flag.
 * The sprites come in groups of three, for normal, hard and very hard levels, and ApplySkin picks
 * from each group when the window opens. Much of the behaviour sits in private signal handlers,
 * while the public methods switch to the reward panel, show or hide the flag and work out coin
 * lanes. The describe macro at the end repeats the public fields by name, so it has to change
 * along with them.
 */
#pragma once
#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/data/RecordDescription.h"
#include "engine/text/LocalisedText.h"
#include "foundation/enums/ItemTypes.h"
#include "ui/framework/AWindowController.h"
#include "ui/hud/collectibles/InGameGoldCollectibleHud.h"
#include "ui/level/hud/CharacterInGameSpineController.h"
#include "ui/level/hud/MissionPanel.h"
#include "ui/level/hud/MovePanel.h"
#include "ui/level/hud/RewardPanel.h"

// The HUD above the board: moves, missions or gold, and the character's portrait.
class BoardGameplayWindow : public AWindowController<> {
 public:
  // Each has its sorting overridden by a signal of its own, so the portrait can be sorted apart
  // from the rest of the HUD.
  Ref<Engine::Canvas> boardGamePlayCanvas, topPanelPortraitCircleAndContainerCanvas;
  Ref<Engine::Image> topPanelBgLeftMirroredSlicedImage, topPanelBgRightMirroredSlicedImage,
      topPanelBgTailMirroredSlicedImage;
  Ref<Engine::Image> topPanelPortraitBgMirroredSlicedImage, topPanelPortraitCircleAndContainerMirroredSlicedImage;
  Engine::Sprite normalLevelTopPanelBgSprite, hardLevelTopPanelBgSprite, veryHardLevelTopPanelBgSprite;
  Engine::Sprite normalLevelTopPanelPortraitBgSprite, hardLevelTopPanelPortraitBgSprite,
      veryHardLevelTopPanelPortraitBgSprite;
  Engine::Sprite normalLevelTopPanelPortraitCircleAndContainerSprite, hardLevelTopPanelPortraitCircleAndContainerSprite,
      veryHardLevelTopPanelPortraitCircleAndContainerSprite;
  Ref<Engine::Image> movePanelBgImage;
  Engine::Sprite normalLevelMovePanelBgSprite, hardLevelMovePanelBgSprite, veryHardLevelMovePanelBgSprite;
  // Both receive the same sprite, so the look stays when one panel replaces the other.
  Ref<Engine::Image> missionPanelBgImage, rewardPanelBgImage;
  Engine::Sprite normalLevelMissionRewardBgSprite, hardLevelMissionRewardBgSprite, veryHardLevelMissionRewardBgSprite;

  Ref<MovePanel> movePanel;
  Ref<MissionPanel> missionPanel;
  Ref<RewardPanel> rewardPanel;
  Ref<InGameGoldCollectibleHud> inGameGoldCollectibleHud;

  // Warns of the last moves.
  Ref<Object> last5MovesFlagTransform;
  // Curves for the scale of the flag, from 0 to 1 on opening and back to 0 on closing.
  Engine::Curve last5MovesOpenEase = Engine::Curve::EaseInOut(), last5MovesCloseEase = Engine::Curve::EaseInOut();
  // In seconds. The display time counts from the end of the opening, and an early hide cuts it
  // short.
  float last5MovesOpenDuration = 0.3f, last5MovesCloseDuration = 0.2f, last5MovesDisplayDuration = 1.5f;
  // The second is for a configured count of 1, the first for other counts.
  Engine::LocalisedText last5MovesLocalizedString, last1MoveLocalizedString;
  Ref<Engine::Label> last5MovesText;

  Ref<CharacterInGameSpineController> characterInGameSpineController;

  // The missions stay hidden until the window next opens on a level that is not a bonus level.
  void RewardPanelRequested();
  // Can be called while the flag is open or closing; the showing then starts afresh from scale 0.
  void ShowLast5MoveFlag();
  void HideLast5MoveFlag();
  // Lanes on which coins fly from a column to the counter: 0 left, 1 middle, 2 right.
  static std::vector<int> GetHudIndexes(int columnIndex, int hudCount);

  // Adds the listeners here and not in On_UIOPen, where each further opening would add them again.
  void OnStarted() override;

  // A top panel that is drawn in one piece has neither of these.
  static constexpr Engine::Note Notes[] = {{"topPanelBgRightMirroredSlicedImage", Engine::MayBeUnbound},
                                           {"topPanelBgTailMirroredSlicedImage", Engine::MayBeUnbound}};

 protected:
  void On_UIOPen() override;

 private:
  // With isBonus set, the caller has to follow up with RewardPanelRequested, as the visibility of
  // the two panels is left alone.
  void ArrangePanels(const Engine::Sprite& topPanelBg, const Engine::Sprite& topPanelPortraitBg,
                     const Engine::Sprite& topPanelPortraitCircleAndContainerSprite, const Engine::Sprite& movePanelBg,
                     const Engine::Sprite& missionRewardBg, const std::shared_ptr<Engine::Material>& fontMaterial,
                     bool isBonus);
  void ApplySkin();
  void WriteWarning();
  void ListenToLevel();
  // The amount is the worth of one flying item, not the number of items.
  void FlyCoin(int amount, Vec3 from, const InGameGoldCollectibleHud::Data& lane);
  // The column decides the lanes, the piece type the amount and pos the start of the flight.
  void OnSpecialPieceExplodedInMissionCompletedConversionState(int columnIndex, PieceType pieceType, Vec3 pos);
  void OnBonusLevelCoinCollected(Vec3 pos, bool isPlayingGoldAnim);
  void OnMissionCompletedPanelActiveStatusChanged(bool isActive);

  // Holds the opening, the wait and the call that closes the flag. Both handles are kept so that a
  // new showing or an early hide can stop what is running.
  Engine::Sequence _last5MoveOpenTween;
  Engine::Tween _last5MoveCloseTween;

  BOOST_DESCRIBE_CLASS(
      BoardGameplayWindow, (AWindowController<>),
      (boardGamePlayCanvas, topPanelPortraitCircleAndContainerCanvas, topPanelBgLeftMirroredSlicedImage,
       topPanelBgRightMirroredSlicedImage, topPanelBgTailMirroredSlicedImage, topPanelPortraitBgMirroredSlicedImage,
       topPanelPortraitCircleAndContainerMirroredSlicedImage, normalLevelTopPanelBgSprite, hardLevelTopPanelBgSprite,
       veryHardLevelTopPanelBgSprite, normalLevelTopPanelPortraitBgSprite, hardLevelTopPanelPortraitBgSprite,
       veryHardLevelTopPanelPortraitBgSprite, normalLevelTopPanelPortraitCircleAndContainerSprite,
       hardLevelTopPanelPortraitCircleAndContainerSprite, veryHardLevelTopPanelPortraitCircleAndContainerSprite,
       movePanelBgImage, normalLevelMovePanelBgSprite, hardLevelMovePanelBgSprite, veryHardLevelMovePanelBgSprite,
       missionPanelBgImage, rewardPanelBgImage, normalLevelMissionRewardBgSprite, hardLevelMissionRewardBgSprite,
       veryHardLevelMissionRewardBgSprite, movePanel, missionPanel, rewardPanel, inGameGoldCollectibleHud,
       last5MovesFlagTransform, last5MovesOpenEase, last5MovesCloseEase, last5MovesOpenDuration,
       last5MovesCloseDuration, last5MovesDisplayDuration, last5MovesLocalizedString, last1MoveLocalizedString,
       last5MovesText, characterInGameSpineController),
      (), ())
};
