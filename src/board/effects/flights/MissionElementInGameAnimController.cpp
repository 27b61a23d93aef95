/*
 * Animates a copy of a collected item across the UI, either to its mission's row or to the counter
 * of a curtain. The three Play methods share one path: Show prepares the canvas and sprites,
 * PlaceAt sets the starting point, and a tween sequence then moves, scales and shadows the copy
 * before it calls back. Show must run before PlaceAt, because it advances the per-level call count
 * from which PlaceAt takes the depth. PlayAnimation also keeps the shared count of items in
 * flight.
 */
#include "board/effects/flights/MissionElementInGameAnimController.h"

#include "board/grid/BoardCell.h"
#include "board/grid/BoardGeometry.h"
#include "board/items/CurtainShield.h"
#include "board/items/MetaManager.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardHud.h"
#include "board/play/BoardManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/canvas/Canvas.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/MissionPanelConstants.h"
#include "foundation/constants/SortingOrders.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/managers/StaticReset.h"
#include "foundation/signals/ScreenSignals.h"
#include "ui/framework/UIFrameHelper.h"

ENGINE_COMPONENT(MissionElementInGameAnimController);

using Engine::Ease;
using UI::Framework::NewWindowIsOpened;
namespace Tweens = Engine::Tweens;

namespace {

constexpr float DepthStep = -0.01f;
constexpr int PathSamples = 5;
constexpr float CurtainEdge = 0.25f, CurtainLift = 0.125f;

const Game::Common::UIAnimationConstants& Constants() { return ConstantsManager::UIAnimationConstants(); }

int LevelId() { return LevelManager::LevelUniqueId; }

}  // namespace

// Both statics outlive a single instance, so they are cleared together: the counts start empty and
// the depths start again from the first step.
void MissionElementInGameAnimController::ResetMissionElementLevelSpecifics() {
  MissionItemIdToActiveCountDict.clear();
  _callCount = 0;
}

void MissionElementInGameAnimController::OnEnabled() {
  Signals::Get<NewWindowIsOpened>().AddListener(this, &MissionElementInGameAnimController::LetWindowsOver);
}
void MissionElementInGameAnimController::OnDisabled() {
  Signals::Get<NewWindowIsOpened>().RemoveListener(this, &MissionElementInGameAnimController::LetWindowsOver);
}

// The canvas stays without its own sorting until the next Show arranges it again.
void MissionElementInGameAnimController::LetWindowsOver() {
  if (_animContainerCanvas) _animContainerCanvas->SetOverridesSorting(false);
}

// Flying items are drawn above the level's panels, but not above a window.
void MissionElementInGameAnimController::ArrangeCanvas() {
  const Object* container = UIFrameHelper::GetUIFrameAnimContainer();
  _animContainerCanvas = container ? container->Get<Engine::Canvas>() : nullptr;
  if (!_animContainerCanvas) return;
  // Without a board manager the state is None, which counts as no window being open.
  const BoardState state = BoardManager::Instance() ? BoardManager::Instance()->BoardState : BoardState::None;
  const bool isUnderWindow =
      state == BoardState::SuperPowerSelected || state == BoardState::Options || state == BoardState::InGamePurchase;
  _animContainerCanvas->SetOverridesSorting(!isUnderWindow);
  if (isUnderWindow) return;
  _animContainerCanvas->order = ConstantsManager::SortingOrders().missionElementInGame;
  _animContainerCanvas->sortingLayer = Engine::SortingLayer::UI;
}

// The common start of the three flights. An item without a mission sprite gets an empty one, so
// the image of a previous use does not stay on a pooled instance.
void MissionElementInGameAnimController::Show(int itemId) {
  GetObject().SetLastSibling();
  ArrangeCanvas();
  ++_callCount;
  const auto& sprites = MetaManager::ItemIdsToMissionSpritesDict();
  const auto sprite = sprites.find(itemId);
  for (const auto& image : {missionElementImage, missionElementShadow})
    if (image) image->sprite = sprite == sprites.end() ? Engine::Sprite() : sprite->second;
  // Stops what is left of an earlier flight, so that two sequences do not move this object at
  // once.
  _moveSequence.Kill();
}

void MissionElementInGameAnimController::PlaceAt(Vec3 uiPosition, Vec3 scale) {
  // Each call lowers z by 0.01, so the first flight of a level lies at -0.01 and the 25th at
  // -0.25.
  GetTransform().SetPosition({uiPosition.x, uiPosition.y, static_cast<float>(_callCount) * DepthStep});
  GetTransform().SetLocalScale(scale);
  if (missionElementShadow) missionElementShadow->GetTransform().SetLocalPosition({});
}

// The row of the first mission that needs this item.
Vec3 MissionElementInGameAnimController::TargetOf(int itemId) {
  const auto& missions = LevelManager::Instance()->CurrentLevel()->missions;
  // The search ends at the first match even if that row has no position yet. In that case, and
  // when no mission matches, the target is the origin.
  for (std::size_t i = 0; i < missions.size(); ++i)
    if (missions[i]->IsInTargetIds(itemId)) return BoardHud::Current().MissionPosition(i).value_or(Vec3());
  return {};
}

// The size table is indexed by mission count less one, clamped to its first four entries: one
// mission reads entry 0, four or more read entry 3, and an empty list also reads entry 0.
float MissionElementInGameAnimController::FinalScale() {
  const auto& sizes = ConstantsManager::MissionPanelConstants().MissionCellSizes;
  const int missions = static_cast<int>(LevelManager::Instance()->CurrentLevel()->missions.size());
  return Constants().missionElementFinalScaleMultiplier *
         sizes.at(static_cast<std::size_t>(std::clamp(missions - 1, 0, 3))).x;
}

// PlayAnimation subtracts this step, so the item first moves down and to the left. Columns 0, 1
// and 2 give 0.175, 0.3 and 0.425 sideways, and further columns give 0.5, which keeps the step
// shorter near the left edge.
Vec3 MissionElementInGameAnimController::FirstStep(int column) {
  return column < 3 ? Vec3(static_cast<float>(column + 1) * 0.125f + 0.05f, 1, 0) : _initialMoveDistance;
}

// Runs an optional shrink to nothing, an optional step down, and then the flight up to the
// mission. The copy takes its position, and its scale unless a custom one is given, from the
// visual at the time of the call; it does not follow the visual afterwards.
void MissionElementInGameAnimController::PlayAnimation(Transform& visual, int itemId, int column, Vec2 offset,
                                                       bool applyCustomScale, Vec2 startScale,
                                                       bool applyFirstDownAnimation, float scaleDownDuration,
                                                       const Action<>& onComplete) {
  Show(itemId);
  ++MissionItemIdToActiveCountDict[itemId];
  // Without the step down this is 0, which also removes the delay from the tweens that fly up.
  const float down = applyFirstDownAnimation ? Constants().missionElementMoveDownDuration : 0;
  const float up = Constants().missionElementMoveUpDuration;
  const float finalScale = FinalScale();
  const Vec3 scale = applyCustomScale ? Vec3(startScale.x, startScale.y, 1) : visual.LocalScale();
  // The offset is added before the conversion, so it is in world units, not UI units.
  PlaceAt(UIFrameHelper::GetWorldToUIPosition(visual.Position() + Vec3(offset)), scale);

  _moveSequence = Tweens::NewSequence();
  // The level's ID marks the sequence as belonging to this level, so it can be found and ended
  // with it.
  _moveSequence.SetId(LevelId());
  if (scaleDownDuration != 0) _moveSequence.Append(Tweens::Scale(GetObject(), 0, scaleDownDuration));
  if (applyFirstDownAnimation) {
    const Ease ease = Constants().missionElementMoveDownCurve;
    // The step down covers its share of the whole scaling, in proportion to time. From scale 1 to
    // 0.6, with 0.2 s down and 0.6 s up, it ends at 1 - 0.4 * 0.25 = 0.9, and the flight up does
    // the rest.
    const Vec3 grown = scale + (Vec3(finalScale, finalScale, finalScale) - scale) * (down / (down + up));
    _moveSequence.Append(Tweens::MoveBy(GetObject(), -FirstStep(column), down).SetEase(ease));
    _moveSequence.Join(Tweens::Scale(GetObject(), grown, down).SetEase(ease));
    // The shadow moves away from the item in the first third of the step down, as if the item were
    // lifted, and comes back under it during the flight up.
    if (missionElementShadow)
      _moveSequence.Join(Tweens::MoveLocal(missionElementShadow->GetObject(), _shadowOffSetVector, 0.33f * down)
                             .SetEase(Ease::Linear));
  }
  const Ease ease = Constants().missionElementMoveUpCurve;
  // The target is read once, here, so a row that moves during the flight is not followed.
  _moveSequence.Join(Tweens::Move(GetObject(), TargetOf(itemId), up).SetDelay(down).SetEase(ease));
  _moveSequence.Join(Tweens::Scale(GetObject(), finalScale, up).SetDelay(down).SetEase(ease));
  if (missionElementShadow)
    _moveSequence.Join(
        Tweens::MoveLocal(missionElementShadow->GetObject(), {}, up).SetDelay(down).SetEase(Ease::InCirc));
  _moveSequence.OnComplete(this, [itemId, onComplete] {
    // The counts may have been cleared while this item was flying. Looking the entry up, instead
    // of indexing, avoids creating a new one that would then hold -1.
    const auto flying = MissionItemIdToActiveCountDict.find(itemId);
    if (flying != MissionItemIdToActiveCountDict.end()) --flying->second;
    onComplete();
  });
}

// Starts at the UI origin instead of at a board item and leaves the count of flying items alone.
// Scaling has its own duration and runs beside the two moves, so the callback waits for whichever
// ends last.
void MissionElementInGameAnimController::PlayAnimationForTutorialElement(int itemId, Vec3 startScale,
                                                                         Vec3 firstMoveDistance, float scaleDuration,
                                                                         const Action<>& onComplete) {
  Show(itemId);
  PlaceAt({}, startScale);
  const Game::Common::UIAnimationConstants& c = Constants();
  const float down = c.missionElementMoveDownDuration;
  _moveSequence = Tweens::NewSequence();
  _moveSequence.SetId(LevelId());
  _moveSequence.Join(
      Tweens::MoveBy(GetObject(), -firstMoveDistance, down).SetEase(c.missionElementForTutorialMoveDownCurve));
  _moveSequence.Join(
      Tweens::Scale(GetObject(), FinalScale(), scaleDuration).SetEase(c.missionElementForTutorialScaleCurve));
  _moveSequence.Join(Tweens::Move(GetObject(), TargetOf(itemId), c.missionElementMoveUpDuration)
                         .SetDelay(down)
                         .SetEase(c.missionElementForTutorialMoveUpCurve));
  _moveSequence.OnComplete(onComplete);
}

// Flies along a curved path to the curtain's counter instead of to a mission row, and does not
// change the count of flying items. The start comes from the board location; the visual supplies
// just the scale.
void MissionElementInGameAnimController::PlayAnimationForCollectionShield(Transform& visual, int itemId,
                                                                          Vec2Int startLocation,
                                                                          const CurtainShield& curtain,
                                                                          float scaleDownDuration,
                                                                          const Action<>& onComplete) {
  Show(itemId);
  const Game::Common::UIAnimationConstants& c = Constants();
  const float duration = c.missionElementForCurtainFirstDuration + c.missionElementForCurtainSecondDuration;
  const Vec3 start = UIFrameHelper::GetWorldToUIPosition(BoardUtils::GetWorldPositionFromLocation(startLocation));
  PlaceAt(start, visual.LocalScale());

  // Flies around the nearer side of the curtain, up to its counter.
  const Vec2 size = curtain.ItemSize();
  // The middle column may be a half: a curtain at column 2 that is 3 wide has its middle at 3, one
  // that is 4 wide at 3.5. From column 1 the first gives aside = 2, so the item passes on the
  // left; from column 5 it gives -2, so on the right.
  const float middle = static_cast<float>(curtain.CurrentBoardCell->Location().x) + (size.x - 1) * 0.5f;
  const float aside = middle - static_cast<float>(startLocation.x);
  // Straight below or above the middle neither side is nearer, so chance decides. The small
  // tolerance is there because these are floats.
  const bool isRight = std::abs(aside) < 0.0001f ? Engine::VisualRandom().Chance(0.5f) : aside < 0;
  const Vec3 place = curtain.GetTransform().Position();
  const Vec3 turning = UIFrameHelper::GetWorldToUIPosition(
      {place.x + (size.x - 1) * 0.5f + (isRight ? CurtainEdge : -CurtainEdge), place.y + size.y - 3, place.z});
  const Vec3 end = UIFrameHelper::GetWorldToUIPosition(curtain.GetScoreIndicatorPosition());
  // Bends the first half of the path by one unit towards the turning point's height. From (0, 0)
  // to a turning point at (2, 4) the bow is at (1, 3); from (0, 4) to (2, 0) it is at (1, 1).
  const Vec3 bow = (start + turning) * 0.5f + Vec3(0, start.y < turning.y ? 1 : -1, 0);

  _moveSequence = Tweens::NewSequence();
  _moveSequence.SetId(LevelId());
  if (scaleDownDuration != 0) _moveSequence.Append(Tweens::Scale(GetObject(), 0, scaleDownDuration));
  _moveSequence.Append(
      Tweens::Path(GetObject(), {bow, turning, end}, duration, Engine::PathShape::Smooth, PathSamples));
  // An item that was shrunk to nothing must first grow back to 1. Otherwise this is 0 and the item
  // scales straight from its starting size.
  const float grow = scaleDownDuration != 0 ? c.curtainScaleUpDuration : 0;
  if (grow > 0) _moveSequence.Join(Tweens::Scale(GetObject(), 1, grow).SetEase(Ease::Linear));
  // Delay and duration add up to the whole flight, so scaling ends with the path: for 1 s with 0.2
  // s of growing, it starts at 0.2 s and lasts 0.8 s. The growing time must therefore stay below
  // the flight time.
  _moveSequence.Join(
      Tweens::Scale(GetObject(), _curtainScaleVector, duration - grow).SetDelay(grow).SetEase(Ease::Linear));
  if (missionElementShadow) {
    Object& shadow = missionElementShadow->GetObject();
    _moveSequence.Join(Tweens::MoveLocal(shadow, _shadowOffSetVector, CurtainLift).SetEase(Ease::Linear));
    // Returns the shadow over the time left after the lift, so the flight must last longer than
    // 0.125 s.
    _moveSequence.Join(
        Tweens::MoveLocal(shadow, {}, duration - CurtainLift).SetDelay(CurtainLift).SetEase(Ease::InCirc));
  }
  _moveSequence.OnComplete(onComplete);
}

// A flight that is cut short must not go on moving the instance after it is handed out again.
void MissionElementInGameAnimController::OnSentBackToPool() { _moveSequence.Kill(); }

// Registers the reset during static initialization, so no instance has to exist for it.
static const StaticReset missionFlightsReset(&MissionElementInGameAnimController::ResetMissionElementLevelSpecifics);
