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

// Names one animation that was set. It may outlive it: it then tests false and does nothing.
class SkeletonEntry {
 public:
  explicit operator bool() const;  // still on its track
  friend bool operator==(const SkeletonEntry& a, const SkeletonEntry& b) {
    return !a._playing.owner_before(b._playing) && !b._playing.owner_before(a._playing);
  }
  const std::string& Name() const;
  float Time() const;     // within the present loop
  float EndTime() const;  // its length

  // At the end of every loop. Both may be taken away at any time, also by the listener itself.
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

// A figure that plays its clips: the same in the world (SkeletonRenderer) and on a canvas (SkeletonGraphic). It runs
// while its object is active; switching off its component only hides it. At rest it costs nothing.
class Skeleton {
 public:
  static constexpr int TrackCount = 2;  // the second one lies over the first

  Skeleton();
  virtual ~Skeleton();
  Skeleton(const Skeleton&) = delete;
  Skeleton& operator=(const Skeleton&) = delete;

  // What a template sets.
  std::shared_ptr<const SkeletonData> data;
  std::string skin = "default";
  std::string animation;  // plays from the start
  bool loops = true;      // that one
  float timeScale = 1;
  Vec2 scale{1, 1};  // -1 mirrors

  // Begins anew with another figure, which stands at rest in the skin "default".
  void SetData(std::shared_ptr<const SkeletonData> figure);
  void SetData(std::string_view name) { SetData(SkeletonData::Find(name)); }

  // An unknown skin is logged and changes nothing.
  bool SetSkin(std::string_view name);
  bool HasSkin(std::string_view name) const { return data && data->FindSkin(name); }

  // Back to rest; what still plays goes on from there.
  void SetupPose();
  void SetupBones();
  void SetupPictures();

  // Replaces what plays on the track; all that it had moved goes back to rest. An unknown animation is logged, and its
  // entry completes in the next frame.
  SkeletonEntry Play(std::string_view name, bool loop = false, int track = 0);
  SkeletonEntry Play(const AnimationClip& clip, bool loop = false, int track = 0) {
    return Play(clip.Name, loop, track);
  }
  // Begins when the one before it completes.
  SkeletonEntry Queue(std::string_view name, bool loop = false, int track = 0);
  void ClearTrack(int track = 0);  // the pose stays
  void ClearTracks();
  SkeletonEntry Current(int track = 0) const;
  bool HasAnimation(std::string_view name) const { return data && data->FindClip(name); }
  float LengthOf(std::string_view name) const;  // 0 for one it lacks

  // Moves now, whatever the time scale, and runs events, then completions, before it returns. By 0 it shows the first
  // frame, by the length of an animation the last.
  void Advance(float seconds);
  // A frozen one stands still until it is told otherwise.
  void SetFrozen(bool frozen);
  bool IsFrozen() const { return _isFrozen; }

  // Of all entries, whoever set them.
  Event<SkeletonEntry, AnimationEvent> Happened;
  Event<SkeletonEntry> Completed;
  Event<SkeletonEntry> Ended;  // it has left its track

  virtual Component& GetComponent() = 0;
  virtual Color GetColor() const = 0;
  virtual void SetColor(Color color) = 0;

  int FindBone(std::string_view name) const { return data ? data->FindBone(name) : -1; }  // -1: there is none
  Vec3 BoneToWorld(int bone);

  // What it looks like now, in pixels of the drawing.
  std::span<const SkeletonPose::Part> Parts() { return Pose().Parts(); }
  // Differs whenever that may look different.
  std::uint32_t Changes() const { return _moves + _pose.Changes(); }

 protected:
  virtual float UnitsPerPixel() const = 0;
  // Shows what the template says, unless that is done.
  void Prepare() {
    if (data != _shown) Begin();
  }

 private:
  using Playing = SkeletonEntry::Playing;
  using Track = std::vector<std::shared_ptr<Playing>>;  // the first plays, the others wait
  struct Notice;

  void Begin();
  static SkeletonEntry EntryOf(const std::shared_ptr<Playing>& playing);
  SkeletonPose& Pose();
  std::shared_ptr<Playing> Make(std::string_view name, bool loop) const;
  void Replace(int track, std::shared_ptr<Playing> next);

  void Run();
  void Rest();
  bool IsAtRest() const;
  void Step();
  void Move(Track& track, double seconds, bool isFrame);
  double Move(const std::shared_ptr<Playing>& playing, double seconds, bool goesOn);
  bool Tell(std::size_t from);

  std::shared_ptr<const SkeletonData> _shown;
  SkeletonPose _pose;
  std::array<Track, TrackCount> _tracks;
  std::vector<Notice> _notices;
  Subscription _running;
  std::uint32_t _moves = 0, _posed = 0;
  bool _isFrozen = false;

  BOOST_DESCRIBE_CLASS(Skeleton, (), (data, skin, animation, loops, timeScale, scale), (), ())
};

}  // namespace Engine
