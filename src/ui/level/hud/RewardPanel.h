/*
 * Declares the panel that shows the level's gold. Its sorting override depends on the last call to
 * ArrangeCanvas, which comes from OnShow or from a newly opened window.
 */
#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/text/Label.h"
#include "foundation/Names.h"

// Shows the level's gold in place of the missions.
class RewardPanel : public Component {
 public:
  Ref<Object> rewardTextTransform, rewardInfoTransform;
  Ref<Engine::Canvas> rewardTextContainerCanvas;
  Ref<Engine::Label> rewardCount, titleText;

  void OnShow();
  void ArrangeCanvas(bool shouldOverride);
  void UpdateFonts(const std::shared_ptr<Engine::Material>& material) { titleText->material = material; }

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  // The override is not restored when that window closes; it takes another OnShow or a direct call
  // to ArrangeCanvas.
  void OnNewWindowIsOpened() { ArrangeCanvas(false); }

  BOOST_DESCRIBE_CLASS(RewardPanel, (Component),
                       (rewardTextTransform, rewardInfoTransform, rewardTextContainerCanvas, rewardCount, titleText),
                       (), ())
};
