#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Event.h"
#include "engine/skeleton/SkeletonPose.h"

namespace Engine {

class Component;

// A handle to one animation on a track. It may outlive the animation; it then converts to false and does nothing.
class SkeletonEntry {
 public:
  explicit operator bool() const;  // true while the animation is on its track
  friend bool operator==(const SkeletonEntry& a, const SkeletonEntry& b) {
    return !a._playing.owner_before(b._playing) && !b._playing.owner_before(a._playing);
  }
  const std::string& Name() const;
  float Time() const;     // within the current loop
  float EndTime() const;  // the clip's duration

  // OnComplete fires at the end of every loop. A listener may be removed at any time, even by itself.
  Subscription OnComplete(Action<SkeletonEntry> action) const;
  Subscription OnEvent(Action<SkeletonEntry, AnimationEvent> action) const;
  template <class Owner, class F>
  Subscription OnComplete(Owner* owner, F f) const {
    return OnComplete(Action<SkeletonEntry>(owner, std::move(f)));
  }
  template <class Owner, class F>
  Subscription OnEvent(Owner* owner, F f) const {
    return OnEvent(Action<SkeletonEntry, AnimationEvent>(owner, std::move(f)));
  }
  void Remove(Subscription subscription) const;
  void RemoveListeners() const;

 private:
  friend class Skeleton;
  struct Playing;
  std::weak_ptr<Playing> _playing;
};

// Plays skeletal animations; the base of SkeletonRenderer (world) and SkeletonGraphic (canvas). It runs while its
// object is active; disabling the component only hides it. An idle skeleton costs nothing per frame.
class Skeleton {
 public:
  static constexpr int TrackCount = 2;  // the second track is applied on top of the first

  Skeleton();
  virtual ~Skeleton();
  Skeleton(const Skeleton&) = delete;
  Skeleton& operator=(const Skeleton&) = delete;

  // Template fields.
  std::shared_ptr<const SkeletonData> data;
  std::string skin = "default";
  std::string animation;  // the animation that plays at the start
  bool loops = true;      // whether `animation` loops
  float timeScale = 1;
  Vec2 scale{1, 1};  // -1 mirrors

  // Switches to other skeleton data, in its setup pose and with the skin "default".
  void SetData(std::shared_ptr<const SkeletonData> figure);
  void SetData(std::string_view name) { SetData(SkeletonData::Find(name)); }

  // An unknown skin is logged and changes nothing.
  bool SetSkin(std::string_view name);
  bool HasSkin(std::string_view name) const { return data && data->FindSkin(name); }

  // Resets to the setup pose. Running animations continue.
  void SetupPose();
  void SetupBones();
  void SetupPictures();

  // Replaces the animation on the track; whatever the old one moved returns to the setup pose. An unknown animation is
  // logged, and its entry completes in the next frame.
  SkeletonEntry Play(std::string_view name, bool loop = false, int track = 0);
  SkeletonEntry Play(const AnimationClip& clip, bool loop = false, int track = 0) {
    return Play(clip.Name, loop, track);
  }
  // Starts the animation when the previous one on the track completes.
  SkeletonEntry Queue(std::string_view name, bool loop = false, int track = 0);
  void ClearTrack(int track = 0);  // keeps the current pose
  void ClearTracks();
  SkeletonEntry Current(int track = 0) const;
  bool HasAnimation(std::string_view name) const { return data && data->FindClip(name); }
  float LengthOf(std::string_view name) const;  // 0 for an unknown animation

  // Advances immediately, ignoring the time scale, and fires events and then completions before it returns. Advancing
  // by 0 shows the first frame, and by the animation's length the last.
  void Advance(float seconds);
  // A frozen skeleton does not advance with the frames.
  void SetFrozen(bool frozen);
  bool IsFrozen() const { return _isFrozen; }

  // These events fire for every entry of this skeleton.
  Event<SkeletonEntry, AnimationEvent> Happened;
  Event<SkeletonEntry> Completed;
  Event<SkeletonEntry> Ended;  // the entry has left its track

  virtual Component& GetComponent() = 0;
  virtual Color GetColor() const = 0;
  virtual void SetColor(Color color) = 0;

  int FindBone(std::string_view name) const { return data ? data->FindBone(name) : -1; }  // -1 if not found
  Vec3 BoneToWorld(int bone);

  // The meshes of the current pose, in pixels of the artwork.
  std::span<const SkeletonPose::Part> Parts() { return Pose().Parts(); }
  // A counter that changes whenever the meshes may have changed.
  std::uint32_t Changes() const { return _moves + _pose.Changes(); }

 protected:
  virtual float UnitsPerPixel() const = 0;
  // Applies the template fields if `data` has changed.
  void Prepare() {
    if (data != _appliedData) Begin();
  }

 private:
  using Playing = SkeletonEntry::Playing;
  using Track = std::vector<std::shared_ptr<Playing>>;  // the first is playing, the others are queued
  struct PendingEvent;

  void Begin();
  static SkeletonEntry EntryOf(const std::shared_ptr<Playing>& playing);
  SkeletonPose& Pose();
  std::shared_ptr<Playing> Make(std::string_view name, bool loop) const;
  void Replace(int track, std::shared_ptr<Playing> next);

  void StartStepping();
  void StopStepping();
  bool IsIdle() const;
  void Step();
  void Move(Track& track, double seconds, bool isFrame);
  double Move(const std::shared_ptr<Playing>& playing, double seconds, bool keepsLooping);
  bool RaisePending(std::size_t from);

  std::shared_ptr<const SkeletonData> _appliedData;
  SkeletonPose _pose;
  std::array<Track, TrackCount> _tracks;
  std::vector<PendingEvent> _pendingEvents;
  Subscription _running;
  std::uint32_t _moves = 0, _posed = 0;
  bool _isFrozen = false;

  BOOST_DESCRIBE_CLASS(Skeleton, (), (data, skin, animation, loops, timeScale, scale), (), ())
};

}  // namespace Engine
