#pragma once
#include <string>

#include "engine/canvas/CanvasGroup.h"
#include "engine/text/Label.h"
#include "foundation/Names.h"
#include "ui/widgets/images/AdvancedImage.h"

struct TeamSpriteData;

// A player's picture in its frame: the badge of the team, or the first letter of the name on a colour, until a picture
// from the social network arrives.
class ProfileFrame : public Component {
 public:
  Ref<AdvancedImage> image;  // the background, which spans the whole frame
  Ref<AdvancedImage> borderImage, teamBadgeImage;
  Ref<Engine::Image> pictureImage;
  Ref<Engine::Label> firstLetterText;
  Ref<Object> goldenFrame, goldenFrameShine;
  Ref<Engine::CanvasGroup> canvasGroup;

  // Set by the teams and the social network features. They give an empty sprite for a player without a picture.
  static inline TeamSpriteData (*FindTeamBadge)(const std::string& teamLogo) = nullptr;
  static inline void (*LoadPicture)(const std::string& fbId, const Action<Engine::Sprite>& done) = nullptr;

  // The index chooses the background; -1 picks a random one.
  void UpdateFrame(const std::string& username, bool isPremium, const std::string& teamLogo, int itemIndex,
                   const std::string& fbId);
  void UpdateName(const std::string& name);
  void UpdateProfileFrameBorder(int indexToUse, int innerNoTeamSpriteIndex);

  void ResetAnchor() { ImageRect().SetAnchor({0.5f, 0.5f}); }
  void ChangeCanvasOverrideSortingState(bool on, int order);
  void DisableProfilePictureIfHasTeamBadge();

  Engine::RectTransform& ImageRect() const { return image->GetRect(); }
  Vec3 OriginalScale() const { return _originalScale; }

  void OnCreated() override { _originalScale = GetTransform().LocalScale(); }

 private:
  void ChooseBackground(int index);
  void ShowPicture(const Engine::Sprite& picture);
  void Arrange();

  Vec3 _originalScale{1, 1, 1};
  bool _isPremium = false, _hasBadge = false, _hasPicture = false;
  int _player = 0;  // a serial number, so that a late picture of an earlier player is dropped
  BOOST_DESCRIBE_CLASS(ProfileFrame, (Component),
                       (image, borderImage, teamBadgeImage, pictureImage, firstLetterText, goldenFrame,
                        goldenFrameShine, canvasGroup),
                       (), ())
};
