/*
 * Declares a toggle that works on booster data it does not own. The caller sets it up once with
 * Initialize, after which the component refreshes itself from clicks, signals and frames. The
 * selection lives in the booster data and not here, so other code that reads the data sees the
 * same choice.
 */
#pragma once
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Tween.h"
#include "foundation/enums/GameTypes.h"
#include "player/BoosterData.h"
#include "ui/widgets/controls/GenericButton.h"

// The toggle of one booster on the level start popup and the fail panel. It follows the booster's count by itself.
class BoosterUIItem : public Component {
 public:
  BoosterType boosterType = {};
  Ref<GenericButton> selectButton;
  Ref<Object> boosterIconTransform, boosterIconGo, checkboxObject, countObject, plusObject, lockedImageGo,
      selectedBgImageGo;
  Ref<Engine::Label> countText, timedBoosterRemainingText;
  Ref<Engine::Image> frameImage;
  Engine::Sprite notSelectedFrameSprite, selectedFrameSprite, lockedFrameSprite;
  Ref<Object> timedBoosterGo, freeContainerGo;
  float delayBetweenBoosters = 0.5f, delayBetweenLoops = 4;
  float scaleAmount = 1.1f, scaleUpTime = 0.25f, scaleDownTime = 0.075f;
  Engine::Ease bounceEase = Engine::Ease::InOutSine;

  // Must run before UpdateVisual or a tap, since both use the stored pointer unchecked. The
  // address is kept, so the data has to outlive the item.
  void Initialize(BoosterData& boosterData);  // deselects the booster
  // Not a pure redraw: it also selects a booster that is free at the current level.
  void UpdateVisual();
  int GetUnlockLevel() const;
  static std::string TitleOfRow();  // for the popups that show the three boosters

  void OnCreated() override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  void OnButtonClicked();
  void BoosterAnimSequence();
  void StopPulse();
  void WriteUnlimitedTime();

  BoosterData* _boosterData = nullptr;  // a static member of GlobalSaveData
  // Seconds until the next refresh of the remaining time, at most 1 and less just before the end.
  float _timedBoosterUpdateTimer = 1;
  Engine::Tween _boosterIconScaleTweenSequence;

  BOOST_DESCRIBE_CLASS(BoosterUIItem, (Component),
                       (boosterType, selectButton, boosterIconTransform, boosterIconGo, checkboxObject, countObject,
                        plusObject, lockedImageGo, selectedBgImageGo, countText, timedBoosterRemainingText, frameImage,
                        notSelectedFrameSprite, selectedFrameSprite, lockedFrameSprite, timedBoosterGo, freeContainerGo,
                        delayBetweenBoosters, delayBetweenLoops, scaleAmount, scaleUpTime, scaleDownTime, bounceEase),
                       (), ())
};
