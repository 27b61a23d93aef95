/*
 * Builds one warning for two boost events that can be lost together or singly. HasPlanes and
 * HasBlasters are the shared basis: they decide whether the content appears, which icons and text
 * it takes, and which button name is reported. Both ask the event managers at the moment of the
 * call, so nothing about the choice is stored here.
 */
#include <string>

#include "engine/assets/RegisterComponent.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Tween.h"
#include "events/boosts/DoubleColorBlasterEventManager.h"
#include "events/boosts/TriplePlaneEventManager.h"
#include "foundation/enums/AudioEnum.h"
#include "guidance/audio/AudioManager.h"
#include "ui/level/lose/ALoseIconsContent.h"

namespace {

// Warns that the boosts of the triple plane and double colour blaster events would be lost.
class LoseTriplePlaneAndDoubleBlasterContent : public ALoseIconsContent {
 public:
  Engine::Sprite doubleColorBlasterEventSprite, triplePlaneEventSprite;
  Engine::LocalisedText triplePlaneWarning, doubleColorBlasterWarning, triplePlaneAndDoubleColorBlasterWarning;

  std::string ConfirmationYesClickButtonName() const override {
    if (HasPlanes() && HasBlasters()) return ClickButtonNames::ConfirmationYesLoseTriplePlaneAndDoubleBlaster;
    // Without planes the answer is the blaster name, even if there are no blasters either; the
    // name means something only while CanBeShown is true.
    return HasPlanes() ? ClickButtonNames::ConfirmationYesLoseTriplePlane
                       : ClickButtonNames::ConfirmationYesLoseDoubleBlaster;
  }
  bool CanBeShown() const override { return HasPlanes() || HasBlasters(); }

  Engine::Sequence PrepareAndShow() override {
    // The first image takes the blaster if there is one, otherwise the plane. The second is filled
    // with the plane in any case, but counts only when Present is given 2.
    childrenImages.at(0)->sprite = HasBlasters() ? doubleColorBlasterEventSprite : triplePlaneEventSprite;
    childrenImages.at(1)->sprite = triplePlaneEventSprite;
    AudioManager::Play(Game::Audio::AudioEnum::Woosh);
    if (HasPlanes() && HasBlasters()) return Present(2, triplePlaneAndDoubleColorBlasterWarning);
    return Present(1, HasPlanes() ? triplePlaneWarning : doubleColorBlasterWarning);
  }

 private:
  template <class Manager>
  static bool StartedWith() {
    return Manager::Instance() && Manager::Instance()->HasLevelStartedWithActiveEvent;
  }
  static bool HasPlanes() { return StartedWith<TriplePlaneEventManager>(); }
  static bool HasBlasters() { return StartedWith<DoubleColorBlasterEventManager>(); }

  BOOST_DESCRIBE_CLASS(LoseTriplePlaneAndDoubleBlasterContent, (ALoseIconsContent),
                       (doubleColorBlasterEventSprite, triplePlaneEventSprite, triplePlaneWarning,
                        doubleColorBlasterWarning, triplePlaneAndDoubleColorBlasterWarning),
                       (), ())
};
ENGINE_COMPONENT(LoseTriplePlaneAndDoubleBlasterContent);

}  // namespace
