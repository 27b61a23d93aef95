/*
 * Shows the progress of the current season pass step and a message with the event's name. It uses
 * the shared mascot but not the shared bubble, and brings its own label instead. PrepareAndShow
 * sets the bar and texts, and Show then reveals the icon and the message in turn.
 */
#include <string>

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Tween.h"
#include "foundation/enums/AudioEnum.h"
#include "guidance/audio/AudioManager.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "ui/level/lose/ALoseContent.h"
#include "ui/widgets/images/SlicedFilledImage.h"

namespace {

// Tells that winning this level would complete a step of the season pass.
class LoseJourneyPassContent : public ALoseContent {
 public:
  Ref<SlicedFilledImage> slicedFilledImage;
  // This alertText is the content's own label, separate from the host's AlertText in the base
  // class, which stays untouched here.
  Ref<Engine::Label> slicedFilledText, alertText;
  Ref<Object> icon;
  Engine::LocalisedText alertLocalizedString;
  float delay = 0.2f;

  std::string ConfirmationYesClickButtonName() const override {
    return ClickButtonNames::ConfirmationYesLoseJourneyPass;
  }
  bool CanBeShown() const override { return JourneyPassEventManager::CanInsistOnGameQuit(); }

  Engine::Sequence PrepareAndShow() override {
    const auto [collected, target] = JourneyPassEventManager::GetCurrentProgressValueTuple();
    TextBubble->GetObject().SetActive(false);
    // 3 of 10 fills 0.27 of the bar, and even 10 of 10 stops at 0.9. A target of 0 gives an empty
    // bar instead of a division by zero.
    slicedFilledImage->SetFillAmount(target > 0 ? collected * 0.9f / target : 0);  // never full: the step is still open
    slicedFilledText->text = Format("{0}/{1}", collected, target);
    // The placeholder must stand in the localised text exactly as written here, or the name is not
    // put in.
    alertText->text = Engine::Replace(alertLocalizedString.Text(), "{[JourneyPassEventName]}",
                                      JourneyPassEventManager::GetJourneyPassEventName(""));
    AudioManager::Play(Game::Audio::AudioEnum::Woosh);
    // Without a text Present skips the bubble, so Show starts together with the mascot's slide.
    return Present(0);
  }

 protected:
  // Icon and message are hidden at once, before the sequence plays. With the default delay the
  // icon appears at 0.2 seconds at 0.6 of its size and is full at 0.38; the message fades in after
  // a further 0.05.
  Engine::Sequence Show(int) override {
    icon->SetActive(false);
    icon->GetTransform().SetLocalScale(0.6f);
    alertText->SetAlpha(0);
    return Engine::Tweens::NewSequence()
        .AppendInterval(delay)
        .AppendCall(this, [this] { icon->SetActive(true); })
        .Append(Engine::Tweens::Scale(icon, 1, 0.18f).SetEase(Engine::Ease::OutBack))
        .Append(Engine::Tweens::Fade(*alertText, 1, 0.2f).SetDelay(0.05f));
  }

 private:
  BOOST_DESCRIBE_CLASS(LoseJourneyPassContent, (ALoseContent),
                       (slicedFilledImage, slicedFilledText, alertText, icon, alertLocalizedString, delay), (), ())
};
ENGINE_COMPONENT(LoseJourneyPassContent);

}  // namespace
