/*
 * Keeps a mission's picture, count and done mark in step with the pieces that fly to it.
 * UpdateMissionItem records a new count at once, but with a delay it shows the count only when the
 * delayed call runs Arrive, which applies the change and punches the item. Two counters follow the
 * flights, one for the text and one for the canvas order. Disabling the item resets both, which
 * makes it ready for another mission.
 */
#include "ui/level/hud/MissionItem.h"

#include "board/items/MetaManager.h"
#include "board/level/CurrentDifficulty.h"
#include "board/level/LevelManager.h"
#include "board/play/ApsStatus.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/SortingOrders.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/enums/BoardState.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "foundation/utils/Lists.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/tutorials/TutorialManager.h"

ENGINE_COMPONENT(MissionItem);

namespace Tweens = Engine::Tweens;

namespace {

constexpr Vec3 PunchVector(0.165f, 0.165f, 0);

void Play(const Ref<Engine::ParticleGraphic>& particles) {
  if (particles) particles->Play();
}

// The call is in the level's group, so it cannot reach an item that shows a later level's mission.
void CallInLevel(float delay, const Action<>& action) {
  Game::Common::Utils::DelayedCall(delay, action, LevelManager::LevelUniqueId, false);
}

}  // namespace

void MissionItem::OnEnabled() {
  Signals::Get<BoardStateChanged>().AddListener(this, &MissionItem::OnBoardStateChanged);
  Signals::Get<UI::Framework::NewWindowIsOpened>().AddListener(this, &MissionItem::OnNewWindowIsOpened);
  Signals::Get<MissionItemToggleOverrideSorting>().AddListener(this, &MissionItem::OnMissionItemToggleOverrideSorting);
  Signals::Get<RequestPlayMissionItemTutorialHitParticle>().AddListener(
      this, &MissionItem::OnRequestPlayMissionItemTutorialHitParticle);
}

void MissionItem::OnDisabled() {
  _itemReachAnim.Pause();
  // A pooled item is disabled between missions. With -1 the next mission is drawn even if its
  // count equals the last one shown here.
  _previousRemainingAmount = -1;
  _movingTweenCountForSortingOrder = _movingTweenCountForText = 0;
  Signals::Get<BoardStateChanged>().RemoveListener(this, &MissionItem::OnBoardStateChanged);
  Signals::Get<UI::Framework::NewWindowIsOpened>().RemoveListener(this, &MissionItem::OnNewWindowIsOpened);
  Signals::Get<MissionItemToggleOverrideSorting>().RemoveListener(this,
                                                                  &MissionItem::OnMissionItemToggleOverrideSorting);
  Signals::Get<RequestPlayMissionItemTutorialHitParticle>().RemoveListener(
      this, &MissionItem::OnRequestPlayMissionItemTutorialHitParticle);
}

void MissionItem::Initialize(int targetId) {
  _itemId = targetId;
  GetTransform().SetLocalScale(1);
  ShowTarget();
  const Ref<TutorialManager>& tutorials = TutorialManager::Instance();
  if (RemoteConfigs::OnBoardNewLevelElementTutorialActive || ApsStatus::isActive || !tutorials) return;
  if (!tutorials->HasLevelElementTutorialInThisLevel(targetId)) return;
  // ShowTarget brings both back when the tutorial's hit signal names this mission.
  missionImage->SetOn(false);  // the tutorial shows it
  missionRemainingCountText->SetOn(false);
}

void MissionItem::ShowTarget() {
  missionImage->SetOn(true);
  ShowCount(true);
}

void MissionItem::ShowCount(bool isCount) {
  missionRemainingCountText->SetOn(isCount);
  reachedTargetImageGo->SetActive(!isCount);
}

void MissionItem::Lift(bool lifted) {
  missionRemainingCountCanvas->order = ConstantsManager::SortingOrders().missionItemRemainingCountCanvas;
  missionRemainingCountCanvas->SetOverridesSorting(lifted);
}

void MissionItem::UpdateMissionItem(int targetId, LevelMission& levelMission, float delayDuration, bool isFirstTime) {
  Lift(false);
  _itemId = targetId;
  const int count = levelMission.Count();
  // CanFinish and HasGrown are taken now and travel with the flight, so they describe the board at
  // the update and not at the landing. The first update is no growth, although its count is above
  // -1.
  const Change change{levelMission, count, LevelManager::Instance()->CanFinishTargetMission(targetId),
                      !isFirstTime && _previousRemainingAmount < count};
  // An unchanged count starts no flight and plays no punch.
  if (_previousRemainingAmount == count) return;
  // A mission that was at 0 and has pieces again swaps its mark for the count at once, before the
  // flight lands.
  if (_previousRemainingAmount == 0) ShowCount(true);
  const auto& sprites = MetaManager::ItemIdsToMissionSpritesDict();
  const auto sprite = sprites.find(targetId);
  if (sprite == sprites.end()) Log::Error("There is no picture of the mission {}", targetId);
  missionImage->sprite = sprite == sprites.end() ? Engine::Sprite() : sprite->second;

  if (delayDuration > 0) {
    ++_movingTweenCountForText;
    ++_movingTweenCountForSortingOrder;
    Lift(true);
    CallInLevel(delayDuration, Action<>(this, [this, change] { Arrive(change); }));
    // With a delay of 0.4 s the text changes at 0.4 s, the punch ends at 0.65 s and the canvas
    // drops at 1.2 s. When flights overlap, only the one that brings the counter to 0 lowers it.
    CallInLevel(3 * delayDuration, Action<>(this, [this] {
                  if (--_movingTweenCountForSortingOrder == 0) Lift(false);
                }));
  } else {
    Apply(change);
  }
  // Stored before the piece lands, so the next update is compared with the newest count and not
  // with the text on the screen.
  _previousRemainingAmount = count;
}

void MissionItem::Arrive(const Change& change) {
  // Has to go down before Apply, which reads a counter of 0 as the sign that this was the last
  // flight.
  --_movingTweenCountForText;
  Apply(change);
  Play(miniExplosionPs);
  if (_itemReachAnim) _itemReachAnim.Pause();
  // A punch that was cut off leaves the item at some other scale, and the next punch would start
  // from there.
  GetTransform().SetLocalScale(1);
  // The first landing creates the punch and keeps it; later landings restart the same tween.
  if (_itemReachAnim)
    _itemReachAnim.Restart();
  else
    _itemReachAnim = Tweens::PunchScale(GetObject(), PunchVector, 0.25f, 2, 0.25f).Keep();
}

void MissionItem::Apply(const Change& change) {
  // While other pieces are flying, each arrival shows its own count; the last shows the current count.
  const int count = _movingTweenCountForText == 0 && change.Mission ? change.Mission->Count() : change.Count;
  // In the B difficulty a count of 0 is written as a number and never brings up the mark.
  const bool isNone = CurrentDifficulty() != LevelDifficulty::B && count == 0;
  const bool isDone = isNone && change.CanFinish;
  // While a tub or a kettle makes more of them, none on the board does not mean that the mission is done.
  missionRemainingCountText->text = isNone && !isDone ? "–" : Engine::ToText(count);
  // A mark that is already up is not animated again, so its sound is not repeated.
  if (isDone && !reachedTargetImageGo->IsSetActive())
    Complete();
  else if (!isDone && change.HasGrown)
    ShowCount(true);
}

void MissionItem::Complete() {
  ShowCount(false);
  Transform& mark = reachedTargetImageGo->GetTransform();
  Tweens::Kill(reachedTargetImageGo, true);
  // The mark returns to the scale it had, which SetScaleForIndicators may have set, so it is read
  // before the start scale replaces it. A mark at 0.8 jumps to the default 1.6 and shrinks back to
  // 0.8.
  const Vec3 scale = mark.LocalScale();
  mark.SetLocalScale(reachedTargetAnimStartScale);
  AudioManager::Play(Game::Audio::AudioEnum::MissionItemCompleted);
  Tweens::Scale(reachedTargetImageGo, scale, reachedTargetAnimDuration)
      .SetEase(reachTargetAnimCurve)
      .OnComplete(this, [this] { Play(reachedTargetPs); });
}

void MissionItem::SetScaleForIndicators(float multiplier) {
  // A running tween of the mark would overwrite the multiplier on its next step.
  Tweens::Kill(reachedTargetImageGo);
  missionRemainingCountText->GetTransform().SetLocalScale(multiplier);
  reachedTargetImageGo->GetTransform().SetLocalScale(multiplier);
}

void MissionItem::OnBoardStateChanged(BoardState, BoardState newState) {
  const bool isOverBoard = newState == BoardState::SuperPowerSelected || newState == BoardState::Options ||
                           newState == BoardState::InGamePurchase;
  // A lifted count would be drawn over what these states open. The flight itself goes on and still
  // changes the text when it lands.
  if (isOverBoard && _movingTweenCountForSortingOrder > 0) Lift(false);
}

void MissionItem::OnRequestPlayMissionItemTutorialHitParticle(int itemId) {
  const Shared<MissionMeta> family = MetaManager::TryGetMissionMeta(_itemId);
  // An item answers to its own id and to those of its family: item 5 with a family of 7 and 8
  // reacts to 5, 7 and 8. Without a family only its own id counts.
  if (itemId != _itemId && !(family && Game::Common::Contains(family->missionTargetIds, itemId))) return;
  ShowTarget();
  Play(tutorialHitPs);
}
