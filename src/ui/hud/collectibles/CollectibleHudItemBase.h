#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/canvas/Image.h"
#include "engine/tween/Tween.h"
#include "ui/hud/collectibles/CollectibleHudItemData.h"

// A pooled picture that flies to a counter, pays its share there and then waits for its particles to fade.
class CollectibleHudItemBase : public Component {
 public:
  using FlightData = std::shared_ptr<const ICollectibleHudItemData>;

  Ref<Engine::Image> image;
  Ref<Object> imageContainerGo;

  Event<CollectibleHudItemBase&> OnRewardEarned, OnAnimationEnd;

  void Setup(const std::string& animId, int id, FlightData data, Object& target, Vec3 startPos, float delay);
  void Play();

  int ID() const { return _id; }
  const std::string& AnimId() const { return _animId; }
  const ICollectibleHudItemData& Data() const { return *_data; }

  void OnCreatedFromPool() { GetObject().SetActive(false); }
  void OnReturnToPool() { GetObject().SetActive(false); }
  void OnDisabled() override;

 protected:
  virtual void ShowPicture(bool isShown) = 0;
  virtual float WaitAfterArrival() const = 0;
  // Lets a kind of item add its own effects. The arc starts `start` seconds into the sequence.
  virtual void Decorate(const Engine::Sequence&, float /*start*/, float /*arcSeconds*/, float /*finalSeconds*/) {}

 private:
  std::vector<Vec3> MakeArc() const;
  void HandleRewardEarned();
  void HandleAnimationEnd() { OnAnimationEnd.Raise(*this); }

  int _id = 0;
  std::string _animId;
  FlightData _data;
  Ref<Object> _target;
  Vec3 _startPosition;
  float _delay = 0;
  Engine::Sequence _animSequence;
  Engine::Tween _coinScale;

  BOOST_DESCRIBE_CLASS(CollectibleHudItemBase, (Component), (image, imageContainerGo), (), ())
};
