/*
 * Builds the warning about event progress that would be thrown away with the level. CanBeShown
 * decides whether there is anything to lose, PrepareAndShow fills in picture, amount and text and
 * hands over to Present, and Show builds the entrance that ends in an idle pulse. The amount is
 * read afresh from the static state of PlayerEventProgression on each call.
 */
#include <string>

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Tween.h"
#include "engine/tween/Tweens.h"
#include "events/progressive/EventItem.h"
#include "events/progressive/PlayerEventProgression.h"
#include "foundation/enums/AudioEnum.h"
#include "guidance/audio/AudioManager.h"
#include "meta/rewards/RewardSpriteManager.h"
#include "ui/level/lose/ALoseContent.h"

namespace {

// Warns that what this level collected for the progressive event would be lost.
class LoseProgressContent : public ALoseContent {
 public:
  Ref<Engine::Image> progressItemImage;
  Ref<Object> japaneseSun;  // the rays behind the item
  Ref<Engine::Label> progressAmountText;
  Engine::LocalisedText progressWarning;

  std::string ConfirmationYesClickButtonName() const override { return ClickButtonNames::ConfirmationYesLoseProgress; }
  bool CanBeShown() const override { return PlayerEventProgression::CurrentMission && CollectedCount() > 0; }

  Engine::Sequence PrepareAndShow() override {
    const EventItem& event = PlayerEventProgression::CurrentEvent.value();
    progressItemImage->sprite = RewardSpriteManager::GetMissionSprite(static_cast<int>(event.missionType));
    progressAmountText->text = Engine::ToText(CollectedCount());
    AudioManager::Play(Game::Audio::AudioEnum::Woosh);
    return Present(0, Engine::Replace(progressWarning.Text(), "{{EventName}}", event.GetEventName()));
  }

 protected:
  Engine::Sequence Show(int) override {
    // The rays start at 0.1 s and so overlap the item instead of following it. The pulse comes as
    // a call at the end, since an endless tween inside the sequence would keep it from finishing.
    return Engine::Tweens::NewSequence()
        .Append(PopIn(progressItemImage->GetObject(), 0.3f).SetDelay(0.2f))
        .Insert(0.1f, PopIn(*japaneseSun, 0.3f))
        .AppendCall(this, &LoseProgressContent::StartPulse);
  }

 private:
  // With a virtual progress of 12 and 9 already given the result is 3; at 9 and 9 it is 0 and
  // CanBeShown refuses.
  static int CollectedCount() {
    return PlayerEventProgression::VirtualProgress - PlayerEventProgression::GivenProgress;
  }

  void StartPulse() {
    // A loop count of -1 never ends by itself, so the handle is kept in the inherited _idleTween.
    _idleTween = Engine::Tweens::Scale(progressItemImage->GetObject(), 1.1f, 1)
                     .SetEase(Engine::Ease::Linear)
                     .SetLoops(-1, Engine::LoopType::Yoyo)
                     .SetDelay(0.2f);
  }

  BOOST_DESCRIBE_CLASS(LoseProgressContent, (ALoseContent),
                       (progressItemImage, japaneseSun, progressAmountText, progressWarning), (), ())
};
ENGINE_COMPONENT(LoseProgressContent);

}  // namespace
