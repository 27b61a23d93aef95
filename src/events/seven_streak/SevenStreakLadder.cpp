/*
 * Moves the avatars of the climb between the stones and lets the losers fall. Avatar 0 is the
 * player, and the index of the others decides both their place and whether they jump or drop. A
 * step is set up by hiding the passed stones and placing the avatars; PlayJumpAnimations then
 * schedules the jumps, the breaking stone and the falls by delays, and reports back once. Arcs and
 * pits depend on the saved current index, which on a win already counts the new step and on a loss
 * does not.
 */
#include "events/seven_streak/SevenStreakLadder.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/data/CurveOf.h"
#include "engine/tween/Tweens.h"
#include "events/seven_streak/SevenStreakAvatarCounts.h"
#include "events/seven_streak/SevenStreakEventConstants.h"
#include "events/seven_streak/SevenStreakEventManager.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ScreenShakeConstants.h"
#include "foundation/utils/Swings.h"
#include "guidance/audio/AudioManager.h"
#include "player/PlayerUtils.h"
#include "sdk/core/services/AuthenticationsManager.h"
#include "social/teams/TeamManager.h"
#include "store/season_pass/JourneyPassEventManager.h"

ENGINE_COMPONENT(SevenStreakLadder);

namespace {

constexpr int FrontAvatarOrder = 29;  // The avatars that move are sorted from here down.
constexpr int FallingPlaces = 3;
// StraightFallEndY is a world height, because falls move in world space, while jumps are local to
// the stone.
constexpr float PlayerJumpSeconds = 0.3f, FirstStepFallSeconds = 0.75f, StraightFallEndY = -10;

// The arc of a jump is chosen for the direction of each step.
float LowestArcOf(int currentIndex) { return currentIndex == 2 ? 0 : currentIndex <= 3 ? 37.5f : 75; }
// A share of 0 puts the peak beside the start, and 0.33 moves it a third of the way to the target.
float ArcPeakShareOf(int currentIndex) { return currentIndex == 2 || currentIndex == 3 ? 0.33f : 0; }

}  // namespace

// Every tween and call has the ladder as its id, so that StopAnimations reaches them all.
void SevenStreakLadder::After(float seconds, const Action<>& action) {
  Engine::Tweens::Call(seconds, action).SetId(this);
}

// The shakes of a stone don't have this id. They end in the stone's ReturnToOriginalPos.
void SevenStreakLadder::StopAnimations() { Engine::Tweens::Kill(this); }

// A jump clears its own sorting on landing, but a jump that was stopped, and the player in a fall,
// keep the override until this runs.
void SevenStreakLadder::ResetAvatarSorting() {
  for (const Ref<ProfileFrame>& avatar : profileFrames) avatar->ChangeCanvasOverrideSortingState(false, 0);
}

float SevenStreakLadder::StepScaleOf(int avatar) const {
  return avatar == 0 ? myPlayerProfileStepScaleFactor : otherPlayerProfileStepScaleFactor;
}

void SevenStreakLadder::ArrangePlayersProfileFrames(bool shuffles) {
  ProfileFrame& player = *profileFrames.at(0);
  player.UpdateFrame(Game::Common::Utils::ShownUsername(), JourneyPassEventManager::HasPremium(),
                     TeamManager::GetMyTeamLogo(), -1,
                     MarketingSDK::Authentication().GetUserId(AuthPlatform::Facebook));
  player.UpdateProfileFrameBorder(SevenStreakEventManager::GetMyPlayerProfileFrameOuterSpriteIndex(),
                                  SevenStreakEventManager::GetMyPlayerProfileFrameNoTeamInnerSpriteIndex());

  // A local copy, so the shuffle leaves the saved order alone. Among the others the highest
  // indices shown are those that fall, hence shuffling changes the names that drop.
  std::vector<SevenStreakPlayerInfo> others = SevenStreakEventManager::GetOtherPlayerInfos();
  if (shuffles) Engine::VisualRandom().Shuffle(others);
  // Ends with the shorter list: 12 frames and 8 others fill frames 1 to 8, and the remaining
  // frames keep what they showed before.
  for (std::size_t i = 1; i < profileFrames.size() && i <= others.size(); ++i) {
    const SevenStreakPlayerInfo& other = others[i - 1];
    profileFrames[i]->UpdateFrame(other.PlayerName, other.HasPremium, other.TeamLogo, -1, "");
    profileFrames[i]->UpdateProfileFrameBorder(other.ProfileFrameBorderSpriteIndex,
                                               other.ProfileFrameNoTeamInnerSpriteIndex);
  }
  ResetAvatarSorting();
}

// For index 4 the ground and the stones from 4 up stay, and stones 1 to 3 go. The images are
// switched on again because BreakStep hides them.
void SevenStreakLadder::HideStepUIItemsUntilGivenIndex(int index) {
  for (int step = 0; step < std::ssize(sevenStreakEventStepUIItems); ++step) {
    Step(step).GetObject().SetActive(step == 0 || step >= index);
    Step(step).ChangeStoneVisibility(true);
  }
}

void SevenStreakLadder::PlacePlayersToPositions(int step, int count) {
  const SevenStreakEventStepUIItem& item = Step(step);
  const int shown = std::min(count, static_cast<int>(profileFrames.size()));
  // The places are split into the player's, the middle ones and the falling ones. With 10 places
  // and 8 avatars, middlePlaces is 6 and firstFalling is 5: avatars 1 to 4 take places 1 to 4, and
  // avatars 5 to 7 take places 7 to 9. With 12 avatars, numbers 7 and 8 share places 1 and 2.
  const int middlePlaces = static_cast<int>(item.playerPlacementAnchoredPositions.size()) - 1 - FallingPlaces;
  // At least 1, so the player isn't counted among the fallers when few avatars are shown.
  const int firstFalling = std::max(shown - FallingPlaces, 1);
  for (int i = 0; i < std::ssize(profileFrames); ++i) {
    ProfileFrame& avatar = *profileFrames[i];
    avatar.GetObject().SetActive(i < shown);
    avatar.ResetAnchor();
    // A fall leaves its avatar transparent and switched off.
    avatar.canvasGroup->alpha = 1;
    // Later avatars go behind earlier ones, so the player, adopted first, ends up in front. This
    // comes before the position is set, as an anchored position is relative to the parent.
    item.Adopt(avatar);
    const int place = i == 0              ? 0
                      : i >= firstFalling ? 1 + middlePlaces + i - firstFalling
                                          : 1 + (i - 1) % std::max(middlePlaces, 1);
    Engine::RectTransform& rect = avatar.ImageRect();
    rect.SetAnchoredPosition(item.PositionAt(place));
    rect.SetLocalAngle(0);
    rect.SetLocalScale(step == 0 ? avatar.OriginalScale() : Vec3(1, 1, 1) * StepScaleOf(i));
  }
}

// Shakes a stone for half of the given duration. Vertical trembles without debris. Progress throws
// debris but no smoke, and the plain kinds throw debris in half of the cases and smoke as well in
// a quarter.
void SevenStreakLadder::ShakeAStep(SevenStreakEventStepUIItem& item, float duration, ShakeKind kind) {
  // The former shake has to end first, or the new one would start from a shifted position and the
  // stone would drift.
  item.ReturnToOriginalPos();
  Engine::RandomSource& random = Engine::VisualRandom();
  const bool fadesOut = kind != ShakeKind::PlainWithoutFadeOut && random.Chance(0.5f);
  const int vibrato = random.Range(5, 10);
  const auto randomness = static_cast<float>(random.Range(45, 90));
  Object& step = item.GetObject();
  if (kind == ShakeKind::Vertical) {
    Game::Common::DoYShakePosition(step.GetTransform(), duration / 2, 7.5f, vibrato * 3)
        .SetEase(Engine::Ease::Linear)
        .SetId(step);
    return;
  }
  if (kind == ShakeKind::Progress || random.Chance(0.5f)) {
    effects->Play(SevenStreakEventParticleType::Debris, step);
    if (kind != ShakeKind::Progress && random.Chance(0.5f)) effects->Play(SevenStreakEventParticleType::Smoke, step);
  }
  Engine::Tweens::ShakePosition(step, 5.0f, duration / 2, vibrato, randomness, fadesOut).SetEase(Engine::Ease::OutQuad);
}

// The canvas follows the UI camera, so shaking that camera would move nothing but the particles.
void SevenStreakLadder::ShakeLadder() {
  // Falls can follow one another closely. While a shake is still held, the next one is dropped
  // instead of added to it.
  if (_shake) return;
  const auto& constants = ConstantsManager::ScreenShakeConstants();
  _shake = Engine::Tweens::ShakePosition(GetObject(), constants.cameraShakeRelativePositionUICamera,
                                         constants.cameraShakeDurationUICamera, constants.cameraShakeVibratoUICamera,
                                         constants.cameraShakeRandomnessUICamera);
}

void SevenStreakLadder::RestartIdleStepShake() {
  const auto shake = [this] {
    // The next round is scheduled first, so the return below skips one shake without ending the
    // loop. A former chain must have been stopped before this is called from outside, or two would
    // run side by side.
    RestartIdleStepShake();
    const int current = SevenStreakSave::currentIndex;
    if (SevenStreakSave::state != SevenStreakEventState::Joined ||
        current >= SevenStreakEventConstants::TotalStageCount)
      return;
    constexpr int Candidates[] = {0, 2, 3, 4, 5, 6};
    const int drawn = Candidates[Engine::VisualRandom().Range(0, static_cast<int>(std::size(Candidates)))];
    // Leaves out the current step: at step 3 a drawn 2 stays 2, while 3 becomes 4 and 6 becomes 7.
    // A passed stone can be drawn too, but it is hidden, and then nothing shakes in this round.
    SevenStreakEventStepUIItem& item = Step(drawn >= current ? drawn + 1 : drawn);
    if (item.GetObject().IsActive() && item.stoneImage->GetObject().IsActive()) ShakeAStep(item, 1, ShakeKind::Plain);
  };
  After(Engine::VisualRandom().Range(3.0f, 5.0f), {this, shake});
}

void SevenStreakLadder::PlayJumpAnimations(int step, bool isMyPlayerProgress, int total, int lost,
                                           const Action<>& onComplete) {
  using namespace SevenStreakAvatarCounts;
  using Game::Audio::AudioEnum;
  const int frames = static_cast<int>(profileFrames.size());
  const int shown = std::min(GetTotalVisualUserCountToDisplayOnStep(step - 1, total, lost), frames);
  const int passing = GetTotalVisualUserCountToPassGivenStep(step - 1, total, lost);
  // The player is one of the passing on a win, but not on a loss. With 5 passing and 8 shown, a
  // win lets avatars 1 to 4 follow the player while 5 to 7 fall. On a loss 1 to 5 jump, and 6 and
  // 7 fall with the player.
  const int lastJumper = std::min(isMyPlayerProgress ? passing - 1 : passing, shown - 1);

  std::vector<int> fallers;
  if (isMyPlayerProgress) {
    JumpToNextPosition(0, step, PlayerJumpSeconds, FrontAvatarOrder, {});
  } else {
    profileFrames[0]->ChangeCanvasOverrideSortingState(true, FrontAvatarOrder);
    fallers.push_back(0);
  }
  const auto onAllLanded = [this, step] {
    AudioManager::Play(AudioEnum::SevenStreakStepCrash);
    effects->Play(SevenStreakEventParticleType::Smoke, Step(step).GetObject());
  };
  for (int i = 1; i <= lastJumper; ++i) {
    // The highest index starts last, so its landing stands for the whole group, and the crash is
    // heard once.
    const Action<> onLanded = i == lastJumper ? Action<>(this, onAllLanded) : Action<>();
    const auto jump = [=, this] {
      JumpToNextPosition(i, step, jumpToPositionDuration, FrontAvatarOrder - i, onLanded);
    };
    After((isMyPlayerProgress ? playerDelay : npcDelay) + jumpPerProfileDelay * static_cast<float>(i), {this, jump});
  }
  // Starts no lower than 1, because avatar 0 was dealt with above and lastJumper can be 0 or less
  // when no other avatar passes.
  for (int i = std::max(lastJumper + 1, 1); i < shown; ++i) fallers.push_back(i);

  // Step 1 is reached from the ground, which doesn't break. In straight falls the stone goes as
  // the first avatar starts to fall; otherwise it lasts npcDelay longer.
  if (step > 1) After(deathDelay + (isStraightFall ? 0 : npcDelay), {this, [this, step] { BreakStep(step - 1); }});
  // Nobody falls, so the caller hears back at once, while the jumps are still running.
  if (fallers.empty()) return onComplete();
  if (step > 1) ShakeAStep(Step(step - 1), deathDelay + playerDelay + npcDelay + 1, ShakeKind::Vertical);

  for (std::size_t k = 0; k < fallers.size(); ++k) {
    const Ref<ProfileFrame> avatar = profileFrames[fallers[k]];
    const Vec2 pit = DeathPitPositions(avatar->GetTransform().Position().x);
    // The caller is told by the faller that starts last, so onComplete runs once however many
    // fall.
    const auto onFallen = [this, avatar, onComplete, isLast = k + 1 == fallers.size()] {
      AudioManager::Play(AudioEnum::SevenStreakDownFall);
      ShakeLadder();
      After(0.5f, {this, [this, avatar] { effects->Play(SevenStreakEventParticleType::Death, avatar->GetObject()); }});
      if (isLast) onComplete();
    };
    const auto fall = [=, this] {
      if (k == 0) effects->Play(SevenStreakEventParticleType::Smoke, Step(step).GetObject());
      JumpToDeath(*avatar, pit, step, isMyPlayerProgress, {this, onFallen});
    };
    After(deathDelay + jumpPerProfileDelay * static_cast<float>(k), {this, fall});
  }
}

void SevenStreakLadder::BreakStep(int step) {
  // Just the image is switched off. The item itself stays active as the place where the effects
  // play.
  Step(step).ChangeStoneVisibility(false);
  effects->Play(SevenStreakEffects::StepBreakOf(step), Step(step).GetObject());
  effects->Play(SevenStreakEventParticleType::Smoke, Step(step).GetObject());
}

void SevenStreakLadder::JumpToNextPosition(int avatar, int step, float duration, int sortingOrder,
                                           const Action<>& onLanded) {
  namespace Tweens = Engine::Tweens;
  const Ref<ProfileFrame> frame = profileFrames[avatar];
  // The parent changes first, so that from and to are both in the space of the new stone. The
  // target is read by moving the avatar there for a moment and putting it back.
  Step(step).Adopt(*frame);
  frame->ChangeCanvasOverrideSortingState(true, sortingOrder);
  SevenStreakEffects::PlayLightHaptic();
  AudioManager::Play(Game::Audio::AudioEnum::SevenStreakPlayerJump);

  Engine::RectTransform& rect = frame->ImageRect();
  const Vec3 from = rect.LocalPosition();
  rect.SetAnchoredPosition(Step(step).PositionAt(avatar));
  const Vec3 to = rect.LocalPosition();
  rect.SetLocalPosition(from);

  const Vec3 way = to - from;
  const float length = std::hypot(way.x, way.y);
  // The unit vector across the way. It is zero when start and target coincide, where the division
  // would have no valid result.
  const Vec3 side = length > 0.00001f ? Vec3(-way.y, way.x, 0) / length : Vec3();
  const int current = SevenStreakSave::currentIndex;
  const float arc = Engine::VisualRandom().Range(LowestArcOf(current), jumpToArcOffset * 1.25f);
  // An upward jump bows away from the middle. From (-50, 0) to (-50, 200) side is (-1, 0), so an
  // arc of 75 with a share of 0 puts the peak at (-125, 0).
  const Vec3 peak = from + way * ArcPeakShareOf(current) + side * (from.x < 0 ? arc : -arc);

  const Vec3 scale = rect.LocalScale(), landed = Vec3(1, 1, 1) * StepScaleOf(avatar);
  // The call comes after squat, flight and landing, and doesn't wait for the bounce that follows.
  // With a jumpDuration of 0.5 and a duration of 0.3 it runs after 0.3 + 0.3 + 0.1 = 0.7 seconds.
  Tweens::NewSequence()
      .Append(Tweens::Scale(rect, scale + jumpSquatOffset, jumpDuration * 0.6f).SetEase(jumpSquatEase))
      .Append(Tweens::PathLocal(rect, {peak, to}, duration, Engine::PathShape::Smooth).SetEase(jumpToEase))
      .Join(Tweens::Scale(rect, scale + jumpStretchOffset, jumpDuration * 0.4f).SetEase(jumpStretchEase))
      .Append(Tweens::Scale(rect, landed, jumpDuration * 0.2f).SetEase(Engine::Ease::Linear))
      .AppendCall(this,
                  [frame, onLanded] {
                    frame->ChangeCanvasOverrideSortingState(false, 0);
                    onLanded();
                  })
      .Append(Tweens::Scale(rect, landed + arriveOffset, arriveDuration * 0.6f).SetEase(arriveEase))
      .Append(Tweens::Scale(rect, landed, arriveDuration * 0.4f).SetEase(arriveEase))
      .SetId(this);
}

void SevenStreakLadder::JumpToDeath(ProfileFrame& avatar, Vec2 pit, int step, bool isWin, const Action<>& onFallen) {
  namespace Tweens = Engine::Tweens;
  SevenStreakEffects::PlayLightHaptic();
  AudioManager::Play(Game::Audio::AudioEnum::SevenStreakPlayerDrop);

  Engine::RectTransform& rect = avatar.ImageRect();
  const Vec3 start = rect.Position(), end(pit.x, pit.y, start.z);
  const int current = SevenStreakSave::currentIndex;
  // The time comes from the straight distance: 12 units at a speed of 8 take 1.5 seconds. A leap
  // added below is fitted into the same time.
  const float duration = isStraightFall && current == 1
                             ? FirstStepFallSeconds
                             : std::hypot(end.x - start.x, end.y - start.y) / jumpToDeathSpeed;
  std::vector<Vec3> path{end};
  // Even with straight falls, avatars leap when they start from the ground: on a loss at index 0,
  // or on a win that has just made it 1. A loss at index 1 starts from a stone and drops directly.
  if (!isStraightFall || current == 0 || (current == 1 && isWin)) {  // a leap that falls short of the step
    const float direction = Step(step).GetTransform().Position().x > start.x ? 1 : -1;
    path.insert(path.begin(), start + Vec3(direction, Engine::VisualRandom().Range(2.0f, 3.5f), 0));
  }
  const float tilt = Engine::VisualRandom().Chance(0.5f) ? 60 : -60;

  // The fade takes the last fifth of the fall. The same time passes once more before onFallen, so
  // a fall of 0.5 seconds reports after 1 second.
  Tweens::NewSequence()
      .Append(Tweens::Path(rect, std::move(path), duration, Engine::PathShape::Smooth).SetEase(Engine::Ease::Linear))
      .Join(Tweens::RotateLocal(rect, {0, 0, tilt}, duration).SetEase(Engine::Ease::Linear))
      .Insert(duration * 0.8f, Tweens::Fade(*avatar.canvasGroup, 0, duration * 0.2f))  // into the clouds
      .AppendCall(&avatar, [&avatar] { avatar.GetObject().SetActive(false); })
      .AppendInterval(duration)
      .AppendCall(onFallen)
      .SetId(this);
}

Vec2 SevenStreakLadder::DeathPitPositions(float x) const {
  const int current = SevenStreakSave::currentIndex;
  // A straight fall keeps the avatar's own x. At index 0 and 1 the pits below are used in that
  // mode too.
  if (isStraightFall && current >= 2) return {x, StraightFallEndY};
  // For each current index, the pit of one fall in three and that of the others.
  constexpr std::pair<int, int> Pits[] = {{2, 3}, {2, 2}, {1, 2}, {3, 4}, {4, 5}, {5, 5}, {2, 4}, {1, 2}};
  // An index without an entry sends the avatar far down instead of reading past the table.
  if (current < 0 || current >= std::ssize(Pits)) return {0, -1000};
  // Pits are numbered from 1 and the lists from 0, hence pit - 1 below. At index 0 a drawn 0 gives
  // pit 2, which is lists[1], and a drawn 1 or 2 gives pit 3.
  const int pit = Engine::VisualRandom().Range(0, 3) == 0 ? Pits[current].first : Pits[current].second;
  const std::vector<Ref<Object>>* lists[] = {&deathPit1Positions, &deathPit2Positions, &deathPit3Positions,
                                             &deathPit4Positions, &deathPit5Positions};
  const std::vector<Ref<Object>>& points = *lists[pit - 1];
  // A pit that can be drawn needs at least one point, since at throws on an empty list.
  const Vec3 point =
      points.at(Engine::VisualRandom().Range(0, static_cast<int>(points.size())))->GetTransform().Position();
  return {point.x, point.y};
}
