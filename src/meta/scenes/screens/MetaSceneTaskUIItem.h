#pragma once
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "meta/scenes/MetaSceneInformation.h"
#include "ui/widgets/controls/GenericButton.h"

// One row of the task popup: a task with its picture, description and star button.
class MetaSceneTaskUIItem : public Component {
 public:
  Ref<Engine::Image> taskImage;
  Ref<Engine::Label> descriptionText;
  Ref<Object> starButtonContainer;
  Ref<Object> starImage;  // the target of the flying stars
  Ref<GenericButton> starButton;
  Ref<Engine::Label> starCostText;
  Ref<Object> checkImage;
  Vec2 punchScale{0.2f, 0.2f};
  float punchDuration = 0.25f;

  Action<MetaSceneTaskUIItem&> OnStarClicked;
  Action<bool> requestUIScreenBlockStateChange;

  const ::MetaSceneTaskInformation& MetaSceneTaskInformation() const { return _task; }

  void UpdateView(const ::MetaSceneTaskInformation& task);
  void ShowButton(bool animated);
  void HideButton(bool animated);
  void TriggerPlayingUseAnimation(const Action<>& onComplete);  // stars fly from the HUD into the button
  void PlayCompletedAnimation(const Action<>& onComplete);      // the task is ticked off

  void OnCreated() override;

 private:
  void OnStarArrived();

  ::MetaSceneTaskInformation _task;
  Engine::Tween _buttonTween;

  BOOST_DESCRIBE_CLASS(MetaSceneTaskUIItem, (Component),
                       (taskImage, descriptionText, starButtonContainer, starImage, starButton, starCostText,
                        checkImage, punchScale, punchDuration),
                       (), ())
};
