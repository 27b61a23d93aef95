/*
 * Holds the bound parts of a popup frame and offers the calls that windows use to fill it. A
 * window such as ConfirmationPopup keeps a Ref to this component, adds handlers to the click
 * events in AddListeners, and in OnPropertiesSet calls Show first and the finer updates of title,
 * button text or layout after it. Clicks travel back to the window through the events, and the
 * window's handlers close it or run a callback.
 */
#pragma once
#include "engine/canvas/Image.h"
#include "engine/data/RecordDescription.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "foundation/Names.h"
#include "ui/level/hud/LevelSkin.h"
#include "ui/widgets/controls/GenericButton.h"

// The common frame of popups: title, text, buttons, and a skin for the level's difficulty. A popup leaves the parts
// that it does not use unbound.
class BasePopupController : public Component {
 public:
  // An object and not a rect, whatever the name says: ContainerRectTransform() fetches the rect
  // from it at each call.
  Ref<Object> containerRectTransform;
  Ref<Engine::Image> backgroundImage;
  // Sprites and colours come in threes, one for each difficulty. A further difficulty would need a
  // new member in every such group and in the reflection list at the end of the class.
  Engine::Sprite normalLevelBgSprite, hardLevelBgSprite, veryHardLevelBgSprite;
  Ref<Engine::Image> popupTitleBgImage;
  Engine::Sprite normalLevelPopupTitleBgSprite, hardLevelPopupTitleBgSprite, veryHardLevelPopupTitleBgSprite;
  Ref<Engine::Image> contentBackgroundImage;
  Engine::Sprite normalLevelContentBgSprite, hardLevelContentBgSprite, veryHardLevelContentBgSprite;
  // All three are marked MayBeUnbound in Notes, so code that touches them has to allow for a frame
  // without them.
  Ref<Engine::Image> solidColorBgImage, borderImage, textureImage;
  Color normalLevelSolidColor, hardLevelSolidColor, veryHardLevelSolidColor;
  Ref<Engine::Image> confirmButtonOutImage;
  Engine::Sprite normalLevelConfirmButtonOutSprite, hardLevelConfirmButtonOutSprite,
      veryHardLevelConfirmButtonOutSprite;

  // Of these containers only twoOptionContainer may be unbound according to Notes, and the same
  // goes for its yes and no buttons.
  Ref<Object> confirmButtonContainer, closeButtonContainer, twoOptionContainer;
  Ref<GenericButton> confirmButton, closeButton, twoOptionYesButton, twoOptionNoButton;
  // Only titleText is absent from Notes, so it is the layer that a frame is expected to bind. The
  // inner and outer layers and the three skew components may be missing.
  Ref<Engine::Label> titleInnerText, titleText, titleOuterText;  // stacked layers
  Ref<Component> titleInnerSkewText, titleSkewText, titleOuterSkewText;
  Engine::LocalisedText titleTextLocalizationString, confirmTextLocalizationString;
  Ref<Engine::Label> confirmText, contentText;

  // Windows that offer a way out without confirming listen to DeclineButtonClicked, and either
  // close themselves or run their close callback there.
  Event<> ConfirmButtonClicked, DeclineButtonClicked, YesButtonClicked, NoButtonClicked;

  // ConfirmationPopup hands its question over as contentTextString. Windows with a text label of
  // their own pass an empty string and fill that label themselves.
  void Show(bool forceShowNormalLevelDifficulty, const std::string& contentTextString,
            bool forceDisableHardnessModifications);
  // Called after Show. The answers then come through YesButtonClicked and NoButtonClicked instead
  // of ConfirmButtonClicked.
  void ShowTwoOption();

  // A LocalisedText may be passed as well. It turns into a string at the call, so this method
  // receives the finished text and not the term.
  void UpdateTitleText(const std::string& text);
  void UpdateConfirmText(const std::string& text);
  void UpdateContentText(const std::string& text);

  void ChangeButtonInteractableStates(bool interactable);
  void HideConfirmButton();
  void ShowConfirmButton();
  void ChangeCloseButtonActiveState(bool active);

  // These move and resize the body. The defaults are the template's values.
  void UpdateContainerRect(float yPos, float sizeY);
  void UpdateContainerYPos(float yPos);
  void UpdateContainerHeight(float sizeY);
  void UpdateContentRectToDefault();
  // One button needs no extra length, so its layout is simply the default one, while the layout
  // for two buttons takes an amount to add.
  void ArrangeContainerLengthForSingleButton() { UpdateContentRectToDefault(); }
  void ArrangeContainerLengthForDoubleButton(float additionAmount);

  // Follows containerRectTransform without a check, so the field must be bound before any call.
  Engine::RectTransform& ContainerRectTransform() const { return containerRectTransform->GetRect(); }

  void OnCreated() override;

  // Parts that only some popup frames have.
  static constexpr Engine::Note Notes[] = {{"borderImage", Engine::MayBeUnbound},
                                           {"confirmButtonOutImage", Engine::MayBeUnbound},
                                           {"contentBackgroundImage", Engine::MayBeUnbound},
                                           {"solidColorBgImage", Engine::MayBeUnbound},
                                           {"textureImage", Engine::MayBeUnbound},
                                           {"titleInnerSkewText", Engine::MayBeUnbound},
                                           {"titleInnerText", Engine::MayBeUnbound},
                                           {"titleOuterSkewText", Engine::MayBeUnbound},
                                           {"titleOuterText", Engine::MayBeUnbound},
                                           {"titleSkewText", Engine::MayBeUnbound},
                                           {"twoOptionContainer", Engine::MayBeUnbound},
                                           {"twoOptionNoButton", Engine::MayBeUnbound},
                                           {"twoOptionYesButton", Engine::MayBeUnbound}};

 private:
  void ApplySkin(LevelSkin skin);

  // Absent from the reflection list below, so these values exist only at run time and start at
  // zero in each new popup.
  float _containerRectTransformSizeDeltaY = 0, _containerRectTransformAnchorPosY = 0;

  // Reflection finds only the members named here. A renamed field must be renamed in this list too
  // or the class does not compile, while a new field that is left out compiles but stays invisible
  // to reflection.
  BOOST_DESCRIBE_CLASS(BasePopupController, (Component),
                       (containerRectTransform, backgroundImage, normalLevelBgSprite, hardLevelBgSprite,
                        veryHardLevelBgSprite, popupTitleBgImage, normalLevelPopupTitleBgSprite,
                        hardLevelPopupTitleBgSprite, veryHardLevelPopupTitleBgSprite, contentBackgroundImage,
                        normalLevelContentBgSprite, hardLevelContentBgSprite, veryHardLevelContentBgSprite,
                        solidColorBgImage, borderImage, textureImage, normalLevelSolidColor, hardLevelSolidColor,
                        veryHardLevelSolidColor, confirmButtonOutImage, normalLevelConfirmButtonOutSprite,
                        hardLevelConfirmButtonOutSprite, veryHardLevelConfirmButtonOutSprite, confirmButtonContainer,
                        closeButtonContainer, twoOptionContainer, confirmButton, closeButton, twoOptionYesButton,
                        twoOptionNoButton, titleInnerText, titleText, titleOuterText, titleInnerSkewText, titleSkewText,
                        titleOuterSkewText, titleTextLocalizationString, confirmTextLocalizationString, confirmText,
                        contentText),
                       (), ())
};
