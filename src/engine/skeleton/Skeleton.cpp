/*
 * Plays clips on tracks and tells listeners about their progress. Play and Queue put entries on a
 * track, and Step, subscribed to the animation phase only while there is work, moves them on.
 * Moving only changes times and collects events; RaisePending calls the listeners after all tracks
 * have moved, because they may change tracks or destroy the skeleton. The pose is computed on
 * demand, when Pose finds that _moves has changed since the last time.
 */
#include "engine/skeleton/Skeleton.h"

#include "engine/base/Log.h"
#include "engine/frame/Loop.h"
#include "engine/frame/Time.h"
#include "engine/objects/Object.h"

namespace Engine {

namespace {
// Summed frame times only approximate a clip's duration.
constexpr double TimeTolerance = 1e-5;
}  // namespace

// Tracks and pending events own this state, while a SkeletonEntry only watches it. HasBegun is set
// only for entries with a clip, so code that sees it may use Clip without a check.
struct SkeletonEntry::Playing {
  std::string Name;
  std::shared_ptr<const AnimationClip> Clip;  // null for an unknown animation
  bool Loops = false;
  double Time = 0;
  bool HasBegun = false, HasCompleted = false, HasLeft = false;
  bool IsReplaced = false;                      // its pending events are dropped
  std::uint64_t SetInStep = 0;                  // the step of the animation phase in which it was set
  std::int64_t SetInFrame = 0;                  // the frame in which it was set
  const AnimationClip* PreviousClip = nullptr;  // the previous clip, which is reset when this one begins
  Event<SkeletonEntry> Complete;
  Event<SkeletonEntry, AnimationEvent> Happened;
};

// Owning the entry also keeps its clip alive, into which What points.
struct Skeleton::PendingEvent {
  enum { Happened, Completed, Ended } Kind;
  std::shared_ptr<Playing> Entry;
  const AnimationEvent* What = nullptr;
};

SkeletonEntry::operator bool() const {
  const auto playing = _playing.lock();
  // A pending event can keep the entry alive after it has left its track, so a successful lock is
  // not enough.
  return playing && !playing->HasLeft;
}

const std::string& SkeletonEntry::Name() const {
  static const std::string none;
  const auto playing = _playing.lock();
  return playing ? playing->Name : none;
}

float SkeletonEntry::Time() const {
  const auto playing = _playing.lock();
  return playing ? static_cast<float>(playing->Time) : 0;
}

float SkeletonEntry::EndTime() const {
  const auto playing = _playing.lock();
  return playing && playing->Clip ? playing->Clip->Duration : 0;
}

Subscription SkeletonEntry::OnComplete(Action<SkeletonEntry> action) const {
  const auto playing = _playing.lock();
  return playing ? playing->Complete.Add(std::move(action)) : Subscription();
}

Subscription SkeletonEntry::OnEvent(Action<SkeletonEntry, AnimationEvent> action) const {
  const auto playing = _playing.lock();
  return playing ? playing->Happened.Add(std::move(action)) : Subscription();
}

void SkeletonEntry::Remove(Subscription subscription) const {
  // The subscription may belong to either event, so the second is tried if the first does not know
  // it.
  if (const auto playing = _playing.lock())
    if (!playing->Complete.Remove(subscription)) playing->Happened.Remove(subscription);
}

void SkeletonEntry::RemoveListeners() const {
  if (const auto playing = _playing.lock()) {
    playing->Complete.Clear();
    playing->Happened.Clear();
  }
}

// These are defined here because destroying _pendingEvents needs the complete PendingEvent type.
Skeleton::Skeleton() = default;
Skeleton::~Skeleton() = default;

void Skeleton::SetData(std::shared_ptr<const SkeletonData> figure) {
  data = std::move(figure);
  // The template fields are reset first, or Begin would apply the old skin and animation to the
  // new data.
  skin = "default";
  animation.clear();
  Begin();
}

void Skeleton::Begin() {
  // This must come first: the calls below reach Prepare, which would otherwise call Begin again
  // without end.
  _appliedData = data;
  ClearTracks();
  _pose.Show(data);
  if (!data) return;
  if (skin != "default" && !skin.empty()) SetSkin(skin);
  if (!animation.empty()) Play(animation, loops);
}

bool Skeleton::SetSkin(std::string_view name) {
  Prepare();
  const SkeletonData::Skin* found = data ? data->FindSkin(name) : nullptr;
  if (!found) {
    Log::Error("Skeleton {} has no skin {}", data ? data->Name : "without a figure", name);
    return false;
  }
  skin = found->Name;
  _pose.SetSkin(*found);
  return true;
}

SkeletonPose& Skeleton::Pose() {
  Prepare();
  // Without a move since the last call the pose is left alone, so changes made by SetupBones or
  // SetupPictures last until an animation moves again.
  if (_posed == _moves) return _pose;
  _posed = _moves;
  for (const Track& track : _tracks)
    if (!track.empty() && track[0]->HasBegun) _pose.Apply(*track[0]->Clip, static_cast<float>(track[0]->Time));
  return _pose;
}

void Skeleton::SetupPose() {
  SetupBones();
  SetupPictures();
}
void Skeleton::SetupBones() { Pose().RestBones(); }
void Skeleton::SetupPictures() { Pose().RestPictures(); }

SkeletonEntry Skeleton::EntryOf(const std::shared_ptr<Playing>& playing) {
  SkeletonEntry entry;
  entry._playing = playing;
  return entry;
}

std::shared_ptr<Skeleton::Playing> Skeleton::Make(std::string_view name, bool loop) const {
  auto made = std::make_shared<Playing>();
  made->Name = name;
  made->Loops = loop;
  made->SetInStep = Loop::Current().StepsOf(Phase::Animation);
  made->SetInFrame = Time::Frame();
  // The pointer shares ownership of the whole data, so the clip outlives a switch to another
  // figure.
  if (const AnimationClip* clip = data ? data->FindClip(name) : nullptr)
    made->Clip = {data, clip};
  else
    Log::Error("Skeleton {} has no animation {}", data ? data->Name : "without a figure", name);
  return made;
}

SkeletonEntry Skeleton::Play(std::string_view name, bool loop, int track) {
  // Begin clears the tracks, so it has to run before the new entry is added.
  Prepare();
  const std::shared_ptr<Playing> next = Make(name, loop);
  Replace(track, next);
  StartStepping();
  return EntryOf(next);
}

SkeletonEntry Skeleton::Queue(std::string_view name, bool loop, int track) {
  Prepare();
  // A finished animation stays on its track, so only a track that was never used or was cleared is
  // empty here.
  if (_tracks.at(track).empty()) return Play(name, loop, track);
  _tracks[track].push_back(Make(name, loop));
  StartStepping();
  return EntryOf(_tracks[track].back());
}

void Skeleton::Replace(int number, std::shared_ptr<Playing> next) {
  Track& track = _tracks.at(number);
  if (!track.empty()) Pose();  // keeps the pose until the next animation begins
  const Track before = std::exchange(track, {});
  if (next) {
    // If the old animation never began, the pose still shows the one before it, so that is the
    // clip to reset.
    if (!before.empty()) next->PreviousClip = before[0]->HasBegun ? before[0]->Clip.get() : before[0]->PreviousClip;
    track.push_back(std::move(next));
  }
  // Every entry is marked before the first listener runs, so listeners see a consistent state.
  // Queued entries that never began raise Ended too.
  for (const auto& playing : before) playing->HasLeft = playing->IsReplaced = true;
  for (const auto& playing : before) Ended.Raise(EntryOf(playing));
}

void Skeleton::ClearTrack(int track) { Replace(track, nullptr); }

void Skeleton::ClearTracks() {
  for (int i = 0; i < TrackCount; ++i) ClearTrack(i);
}

SkeletonEntry Skeleton::Current(int track) const {
  return _tracks.at(track).empty() ? SkeletonEntry() : EntryOf(_tracks[track][0]);
}

float Skeleton::LengthOf(std::string_view name) const {
  const AnimationClip* clip = data ? data->FindClip(name) : nullptr;
  return clip ? clip->Duration : 0;
}

void Skeleton::Advance(float seconds) {
  Prepare();
  // A listener may call Advance while outer events are still pending; starting at the current size
  // raises only the new ones.
  const std::size_t first = _pendingEvents.size();
  for (Track& track : _tracks) Move(track, seconds, false);
  RaisePending(first);
}

void Skeleton::SetFrozen(bool frozen) {
  _isFrozen = frozen;
  if (!frozen) StartStepping();
}

void Skeleton::StartStepping() {
  if (_running.Id || _isFrozen || IsIdle()) return;
  _running = Loop::Current().In(Phase::Animation).Add(&GetComponent(), [this] { Step(); });
}

void Skeleton::StopStepping() {
  Loop::Current().In(Phase::Animation).Remove(_running);
  _running = {};
}

bool Skeleton::IsIdle() const {
  // A track is busy while something is queued, or its animation is unfinished or loops.
  for (const Track& track : _tracks)
    if (!track.empty() && (track.size() > 1 || !track[0]->HasCompleted || track[0]->Loops)) return false;
  return true;
}

void Skeleton::Step() {
  if (!_running.Id) return;
  if (_isFrozen || IsIdle()) return StopStepping();
  // An inactive object keeps its subscription, so the animation goes on when it is active again.
  if (!GetComponent().GetObject().IsActive()) return;
  const std::size_t first = _pendingEvents.size();
  for (Track& track : _tracks) Move(track, double{Time::Delta()} * timeScale, true);
  // The result is tested first, because after a false one no member may be touched.
  if (RaisePending(first) && IsIdle() && _running.Id) StopStepping();
}

void Skeleton::Move(Track& track, double seconds, bool isFrame) {
  while (!track.empty()) {
    // This copy keeps the entry alive when it is erased from the track below.
    const std::shared_ptr<Playing> playing = track[0];
    // An animation that a callback set during this step starts in the next frame.
    if (isFrame && playing->SetInStep == Loop::Current().StepsOf(Phase::Animation)) return;
    const bool isLast = track.size() == 1;
    if (playing->Clip) {
      // Time left over goes to the queued animation: at 0.9 of a clip of length 1, a step of 0.25
      // passes on 0.15. A looping animation stops looping once another is queued.
      seconds = Move(playing, seconds, playing->Loops && isLast);
    } else if (isFrame && playing->SetInFrame != Time::Frame() && !playing->HasCompleted) {
      // Waiting for a later frame gives the caller time to add listeners. Loops is cleared so that
      // the track can become idle.
      playing->HasCompleted = true;
      playing->Loops = false;
      _pendingEvents.push_back({PendingEvent::Completed, playing});
    }
    if (isLast || !playing->HasCompleted) return;
    track.erase(track.begin());
    track[0]->PreviousClip = playing->Clip.get();
    playing->HasLeft = true;
    _pendingEvents.push_back({PendingEvent::Ended, playing});
  }
}

// Returns the time that is left over after the animation's end.
double Skeleton::Move(const std::shared_ptr<Playing>& playing, double seconds, bool keepsLooping) {
  Playing& it = *playing;
  // An entry that has not begun passes even with 0 seconds, which shows its first frame and fires
  // events at time 0.
  if (it.HasBegun && seconds <= 0) return 0;
  if (!it.HasBegun && it.PreviousClip) _pose.Release(*std::exchange(it.PreviousClip, nullptr));
  const AnimationClip& clip = *it.Clip;
  const double end = clip.Duration;
  while (!it.HasCompleted || keepsLooping) {
    bool isNew = !it.HasBegun;
    if (it.HasCompleted) {  // the next loop
      // Stopping exactly at the end keeps the last frame visible; the next loop starts only when
      // there is time to spend on it.
      if (seconds <= TimeTolerance) break;
      it.Time = 0;
      it.HasCompleted = false;
      isNew = true;
    }
    it.HasBegun = true;
    ++_moves;
    // A start below zero lets events at time 0 fire in the first step and in each new loop.
    const double from = isNew ? -1 : it.Time;
    const bool isEnd = it.Time + seconds >= end - TimeTolerance;
    const double to = isEnd ? end : it.Time + seconds;
    // The range excludes its start and includes its end, so an event at 0.5 fires in the step from
    // 0.4 to 0.5 and not again in the next.
    for (const AnimationEvent& event : clip.Events)
      if (event.Time > from + TimeTolerance && event.Time <= to + TimeTolerance)
        _pendingEvents.push_back({PendingEvent::Happened, playing, &event});
    seconds = isEnd ? std::max(0.0, seconds - (end - it.Time)) : 0;
    it.Time = to;
    if (!isEnd) break;
    it.HasCompleted = true;
    _pendingEvents.push_back({PendingEvent::Completed, playing});
    // A clip without length uses up no time and would loop here forever.
    if (end <= TimeTolerance) break;
  }
  return seconds;
}

// Raises the queued events from index `first` on. Returns false if a listener destroyed this skeleton.
bool Skeleton::RaisePending(std::size_t first) {
  const Ref<Component> self = GetComponent();
  // Listeners may add events and so reallocate the vector; hence the index, and the copy of each
  // event.
  for (std::size_t i = first; i < _pendingEvents.size(); ++i) {
    const PendingEvent pending = _pendingEvents[i];
    if (pending.Kind != PendingEvent::Ended && pending.Entry->IsReplaced) continue;
    const SkeletonEntry entry = EntryOf(pending.Entry);
    if (pending.Kind == PendingEvent::Happened) {
      pending.Entry->Happened.Raise(entry, *pending.What);
      // The entry's own listener may just have destroyed the skeleton, so its members are used
      // only while self is valid.
      if (self) Happened.Raise(entry, *pending.What);
    } else if (pending.Kind == PendingEvent::Completed) {
      pending.Entry->Complete.Raise(entry);
      if (self) Completed.Raise(entry);
    } else {
      Ended.Raise(entry);
    }
    if (!self) return false;
  }
  _pendingEvents.resize(first);
  return true;
}

Vec3 Skeleton::BoneToWorld(int bone) {
  // Pose brings the bones up to date first, so the result matches the current animation time even
  // before drawing.
  const Vec2 at = Pose().BonePlace(bone).Origin;
  return GetComponent().GetTransform().PointToWorld(at * scale * UnitsPerPixel());
}

}  // namespace Engine
