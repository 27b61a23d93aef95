/*
 * Fills a profile frame in layers: background, then badge or first letter, then a picture once it
 * has loaded. The methods record what is available in three flags, and Arrange alone turns these
 * into visible parts, so a flag must be set before Arrange runs. The serial number in _player ties
 * a picture request to the player it was made for.
 */
#include "ui/widgets/controls/ProfileFrame.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/canvas/Canvas.h"
#include "engine/text/Characters.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ProfileFrameConstants.h"
#include "foundation/utils/Looks.h"
#include "ui/widgets/images/ImageExtensions.h"

ENGINE_COMPONENT(ProfileFrame);

namespace {

// Wraps the index round the list, so 7 in a list of 5 gives entry 2. It must not be negative,
// which ChooseBackground sees to.
template <class T>
const T* Choose(const std::vector<T>& list, int index) {
  return list.empty() ? nullptr : &list[static_cast<std::size_t>(index) % list.size()];
}

template <class T>
void Show(const Ref<T>& part, bool shown) {
  // An Object is switched directly, a component through its object. Parts that are not set are
  // skipped.
  if constexpr (std::is_same_v<T, Object>) {
    if (part) part->SetActive(shown);
  } else {
    if (part) part->GetObject().SetActive(shown);
  }
}

}  // namespace

void ProfileFrame::UpdateFrame(const std::string& username, bool isPremium, const std::string& teamLogo, int itemIndex,
                               const std::string& fbId) {
  const int player = ++_player;
  _isPremium = isPremium;
  _hasPicture = false;
  // A badge counts only if it can be drawn: a logo, the lookup function and an image are all
  // needed. Otherwise the letter shows.
  _hasBadge = !teamLogo.empty() && FindTeamBadge && teamBadgeImage;
  if (_hasBadge) Game::Common::UpdateAdvancedImageWithTeamSpriteData(*teamBadgeImage, FindTeamBadge(teamLogo));
  ChooseBackground(itemIndex);
  UpdateName(username);
  // Comes last, so that the badge or letter is in place even if no picture ever arrives.
  if (fbId.empty() || !LoadPicture) return;
  LoadPicture(fbId, Action<Engine::Sprite>(this, [this, player](const Engine::Sprite& picture) {
                if (player == _player) ShowPicture(picture);
              }));
}

void ProfileFrame::UpdateName(const std::string& name) {
  if (firstLetterText) firstLetterText->text = Engine::ToUpper(Engine::FirstCharacter(name));
  Arrange();
}

void ProfileFrame::UpdateProfileFrameBorder(int indexToUse, int innerNoTeamSpriteIndex) {
  const auto& borders = ConstantsManager::ProfileFrameConstants().profileFrameBorderSpritesDictionary;
  const auto border = borders.find(indexToUse);
  // An index without an entry keeps the present border.
  if (border != borders.end() && borderImage && !_isPremium) borderImage->sprite = border->second;
  // A badge or picture keeps the background chosen earlier.
  if (!_hasBadge && !_hasPicture) ChooseBackground(innerNoTeamSpriteIndex);
}

void ProfileFrame::ChooseBackground(int index) {
  const auto& constants = ConstantsManager::ProfileFrameConstants();
  const auto& backgrounds = constants.profileFrameNoTeamInnerSpriteBackgrounds;
  // The random index is settled once here, so background and letter colour come from the same
  // number.
  if (index < 0) index = Engine::VisualRandom().Range(0, static_cast<int>(backgrounds.size()));
  if (const Engine::Sprite* background = Choose(backgrounds, index); background && image) image->sprite = *background;
  const Color* color = Choose(constants.profileFrameNoTeamInnerSpriteColors, index);
  if (color && firstLetterText) firstLetterText->color = *color;
}

void ProfileFrame::ShowPicture(const Engine::Sprite& picture) {
  // An empty sprite leaves the flag false, and Arrange falls back to the badge or the letter.
  _hasPicture = picture && pictureImage;
  if (_hasPicture) pictureImage->sprite = picture;
  Arrange();
}

void ProfileFrame::DisableProfilePictureIfHasTeamBadge() {
  if (!_hasBadge) return;
  ++_player;  // also drops a picture that is still loading
  _hasPicture = false;
  Arrange();
}

void ProfileFrame::Arrange() {
  // Picture comes before badge and badge before letter, so one of the three at most is shown.
  Show(pictureImage, _hasPicture);
  Show(teamBadgeImage, _hasBadge && !_hasPicture);
  Show(firstLetterText, !_hasBadge && !_hasPicture);
  Show(borderImage, !_isPremium);
  Show(goldenFrame, _isPremium);
  Show(goldenFrameShine, _isPremium);
}

void ProfileFrame::ChangeCanvasOverrideSortingState(bool on, int order) {
  auto* canvas = GetObject().Get<Engine::Canvas>();
  // The canvas is added on the first call and found again later.
  if (!canvas) canvas = &GetObject().Add<Engine::Canvas>();
  canvas->SetOverridesSorting(on);
  canvas->order = order;
}
