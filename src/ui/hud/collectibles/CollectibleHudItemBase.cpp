/*
 * Plays the flight of one pooled item: it appears, follows a random arc, moves straight to its
 * target and hides its picture. Setup stores the settings and Play builds the sequence from them.
 * OnRewardEarned is raised on arrival and OnAnimationEnd after a further wait, so the share is
 * paid before the item is free for reuse.
 */
#include "ui/hud/collectibles/CollectibleHudItemBase.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/canvas/CanvasTweens.h"

namespace Tweens = Engine::Tweens;

namespace {

constexpr float CoinFadeSeconds = 0.35f;
constexpr int ArcSamples = 5;

float RandomIn(Vec2 range) { return Engine::VisualRandom().Range(range.x, range.y); }
// A speed of zero or less gives no travel time instead of a division by zero.
float TravelSeconds(float distance, float speed) { return speed > 0 ? distance / speed : 0; }

}  // namespace

void CollectibleHudItemBase::Setup(const std::string& animId, int id, FlightData data, Object& target, Vec3 startPos,
                                   float delay) {
  _animId = animId;
  _id = id;
  _data = std::move(data);
  _target = target;
  _startPosition = startPos;
  _delay = delay;
}

std::vector<Vec3> CollectibleHudItemBase::MakeArc() const {
  const Vec3 start = GetTransform().Position();
  const float width = RandomIn(_data->firstMoveXPosition), height = RandomIn(_data->firstMoveYPosition);
  std::vector<Vec3> points{start};
  // With a width of -2 and times of 0.33, 0.66 and 1, the points lie at x offsets of -0.66, -1.32
  // and -2. The curve sets the part of the height at each.
  for (const float t : {_data->firstTime, _data->secondTime, _data->thirdTime})
    points.push_back(start + Vec3(std::clamp(t, 0.0f, 1.0f) * width, height * _data->firstMoveYCurve.At(t), 0));
  return points;
}

void CollectibleHudItemBase::Play() {
  Object& object = GetObject();
  Transform& transform = GetTransform();
  transform.SetPosition(_startPosition);
  // Going through Vec2 drops the local depth, so the item lies in its parent's plane. MakeArc
  // reads the position later and starts from this corrected point.
  transform.SetLocalPosition(Vec3(Vec2(transform.LocalPosition())));
  transform.SetLocalScale(_data->scaleFrom);
  image->SetAlpha(_data->fadeFrom);
  ShowPicture(true);
  object.SetActive(true);

  const Vec3 end = _target->GetTransform().Position();
  const float scaleSeconds = RandomIn(_data->scaleTime);
  const std::vector<Vec3> arc = MakeArc();
  // Straight distances between the points are summed: a length of 2.5 at speed 5 gives 0.5
  // seconds.
  float arcLength = 0;
  for (std::size_t i = 1; i < arc.size(); ++i) arcLength += Engine::Distance(arc[i - 1], arc[i]);
  const float arcSeconds = TravelSeconds(arcLength, _data->firstMoveSpeed);
  const float finalSeconds = TravelSeconds(Engine::Distance(arc.back(), end), _data->secondMoveSpeed);
  const float fadeSeconds = _data->isCoinSequence ? CoinFadeSeconds : scaleSeconds;

  _animSequence = Tweens::NewSequence().AppendInterval(_delay).Append(Tweens::Fade(*image, 1, fadeSeconds));
  // The coin's scaling stays outside the sequence, so `_delay` does not hold it back and
  // OnDisabled must kill it separately.
  if (_data->isCoinSequence)
    _coinScale = Tweens::Scale(object, _data->scaleMax, scaleSeconds).SetEase(_data->scaleEase);
  else
    _animSequence.Join(Tweens::Scale(object, 1, scaleSeconds).SetEase(_data->scaleEase));
  _animSequence
      .Join(Tweens::Path(object, {arc.begin() + 1, arc.end()}, arcSeconds, Engine::PathShape::Smooth, ArcSamples)
                .SetEase(_data->firstMoveEase))
      .Append(Tweens::Move(object, end, finalSeconds).SetEase(_data->secondMoveEase));
  Decorate(_animSequence, _delay, arcSeconds, finalSeconds);
  _animSequence.AppendCall(this, &CollectibleHudItemBase::HandleRewardEarned)
      .AppendInterval(WaitAfterArrival())
      .OnComplete(this, &CollectibleHudItemBase::HandleAnimationEnd);
}

void CollectibleHudItemBase::HandleRewardEarned() {
  // Only the picture is hidden; the object stays active for the wait that follows.
  ShowPicture(false);
  image->color = Color(1, 1, 1, 0);
  OnRewardEarned.Raise(*this);
}

// Kills both tweens, so a flight that is cut short cannot report an arrival or move the item
// later.
void CollectibleHudItemBase::OnDisabled() {
  _animSequence.Kill();
  _coinScale.Kill();
}
