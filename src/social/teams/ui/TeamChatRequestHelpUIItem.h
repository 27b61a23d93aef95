#pragma once
#include <set>

#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "social/teams/ui/ATeamChatUIItem.h"
#include "social/teams/ui/TeamNameLook.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/images/AdvancedImage.h"
#include "ui/widgets/images/SlicedFilledImage.h"

// A player's request for lives. Giving one earns gold.
class TeamChatRequestHelpUIItem : public ATeamChatUIItem {
 public:
  Ref<Engine::Label> nameText, playerNameText;  // on the request of a team mate, and on the player's own
  Ref<Object> backgroundImage, playerBackgroundImage;
  Ref<SlicedFilledImage> progressBarImage;
  Ref<Engine::Label> progressBarText;
  Ref<GenericButton> helpButton;
  Ref<AdvancedImage> helpButtonInnerImage, helpButtonOuterImage;
  Engine::Sprite helpButtonInnerEnabledSprite, helpButtonInnerDisabledSprite, helpButtonOuterEnabledSprite,
      helpButtonOuterDisabledSprite;
  Ref<Engine::Label> helpButtonText;
  std::shared_ptr<Engine::Material> helpButtonTextEnabledMaterial, helpButtonTextDisabledMaterial;
  Engine::LocalisedText teamAlreadyHelpedWarningLocalizedString;
  Ref<Engine::Label> rewardAmountText;
  float helpSendTimeInterval = 10;  // seconds in which the same request cannot be helped again

  void UpdateView(const std::shared_ptr<ATeamChatMessage>& message, bool isUpdating,
                  bool playStartScaleAnimation) override;
  std::shared_ptr<ATeamChatMessage> GetTeamChatMessage() const override { return _teamChatRequestHelpMessage; }
  void OnCreated() override;
  static void ResetStaticVariables() {
    _helped.clear();
    _blocked.clear();
  }

 private:
  void ShowProgress(bool isUpdating);
  void ShowHelpCount(int count);
  bool IsHelped() const;
  void ShowState();
  void ChangeVisual(bool isMine, bool isHelped);
  void Help();

  // The ids of requests that the player has answered, and that a tap does nothing for during `helpSendTimeInterval`.
  // The rows share them, since a reload of the chat gives a request to another row.
  static inline std::set<std::string> _helped, _blocked;

  std::shared_ptr<TeamChatRequestHelpMessage> _teamChatRequestHelpMessage;
  int _previousHelpCount = 0;
  Engine::Tween _fillTween;
  TeamNameLook _nameLook, _playerNameLook;

  BOOST_DESCRIBE_CLASS(TeamChatRequestHelpUIItem, (ATeamChatUIItem),
                       (nameText, playerNameText, backgroundImage, playerBackgroundImage, progressBarImage,
                        progressBarText, helpButton, helpButtonInnerImage, helpButtonOuterImage,
                        helpButtonInnerEnabledSprite, helpButtonInnerDisabledSprite, helpButtonOuterEnabledSprite,
                        helpButtonOuterDisabledSprite, helpButtonText, helpButtonTextEnabledMaterial,
                        helpButtonTextDisabledMaterial, teamAlreadyHelpedWarningLocalizedString, rewardAmountText,
                        helpSendTimeInterval),
                       (), ())
};
