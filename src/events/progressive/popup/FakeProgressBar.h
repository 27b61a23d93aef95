#pragma once
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "events/progressive/EventItem.h"
#include "ui/widgets/images/SlicedFilledImage.h"

// The amount of a step's reward as the popup writes it: "x2" or "30m".
std::string StepRewardText(const EventMission& mission);

// A still copy of the home page's bar inside the popup of the progressive event.
class FakeProgressBar : public Component {
 public:
  Ref<SlicedFilledImage> fillBar;
  Ref<Engine::Label> fillText, rewardAmountText;
  Ref<Engine::Image> missionImage, rewardBackImage, rewardImage;
  Ref<Object> infIcon, completedIcon;
  Engine::LocalisedText finishedText;

  Engine::RectTransform& Rect() const { return GetObject().GetRect(); }
  void Configure(const EventItem& event, int step, int progress);

 private:
  BOOST_DESCRIBE_CLASS(FakeProgressBar, (Component),
                       (fillBar, fillText, rewardAmountText, missionImage, rewardBackImage, rewardImage, infIcon,
                        completedIcon, finishedText),
                       (), ())
};
