/*
 * Holds the chat view of the player's team together with what it must remember between signals and
 * frames. Rows are pooled by message type, while a few flags and timers limit how often older
 * messages are loaded and labels refreshed. A text being written passes from _keyboard to
 * _textsOnTheirWay and, if sending fails, to _unsentText, from where the next keyboard takes it.
 */
#pragma once
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <vector>

#include "engine/canvas/ScrollView.h"
#include "engine/device/Keyboard.h"
#include "engine/text/LocalisedText.h"
#include "social/teams/ui/ATeamChatUIItem.h"
#include "social/teams/ui/GoldEarningPanel.h"
#include "ui/hud/CurrencyHudWidget.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/images/AdvancedImage.h"

// The player's team: its chat, and the buttons to write and to ask for lives.
class TeamMyTeamPanel : public GoldEarningPanel {
 public:
  using Message = std::shared_ptr<ATeamChatMessage>;
  using Messages = std::vector<Message>;

  Ref<CurrencyHudWidget> currencyHudWidget;  // shown only while earned gold flies to it
  Ref<AdvancedImage> teamLogoImage;
  Ref<GenericButton> teamLogoButton, teamInfoButton;
  Ref<Engine::Label> teamNameText;
  Ref<Engine::ScrollView> teamChatScrollRect;
  Ref<Object> teamChatUIItemParent;  // lists its children from the bottom up: the first is the newest message
  Ref<Object> messageTemplate, adminMessageTemplate, notificationTemplate, requestHelpTemplate, journeyGiftTemplate;
  Ref<GenericButton> messageButton, requestHelpButton, requestHelpInActiveButton;
  Ref<Engine::Label> requestHelpInActiveRemainingText;
  Engine::LocalisedText requestHelpInActiveWarningLocalizedString, chatMessagesAreDisabledLocalizedString,
      teamMaxTextLimitReachedLocalizedString;
  // The least time between two requests for older messages.
  float previousMessageRequestTimeInterval = 3;  // seconds

  void Show();
  void UpdateView();
  void HideKeyboard();
  // Puts back the height and the position that OnCreated recorded.
  void ResetScrollView();

  void OnCreated() override;
  void OnDisabled() override;  // closes the keyboard, or its text could reach another team
  void OnFrame() override;

 private:
  struct Frame {
    float Y, Height;
  };

  void ListenToChat();
  void ListenToButtons();

  ATeamChatUIItem* GetOrCreateForTeamChatUiiTem(TeamChatMessageType type);
  Object* TemplateOf(TeamChatMessageType type) const;
  // Each new row comes from here. A message that is not to be shown, or whose type has no
  // template, adds none.
  void HandleTeamChatMessage(const Message& message, bool isUpdating, bool playStartAnimation, bool forceScrollToBottom,
                             bool shouldInsertAsFirst);
  void ShowFirstPage(const Messages& messages);
  // Changes rows in place or hides them; unlike HandleTeamChatMessage it neither adds nor moves
  // one.
  void UpdateRows(const Message& message);
  template <class F>
  void ForEachRow(F f) const;
  void HideRows();
  void HideRowsOf(const Message& message);
  void RefreshTimes() const;
  void CheckForOlderMessages();

  void OpenKeyboard();
  void ReadKeyboard();
  void SendMessage(const std::string& text);
  void OpenTeamInfo();
  void CheckForRequestHelpAvailability();
  void PlayGoldEarnAnimation(int amount, const Ref<Object>& button);

  // Rows are hidden and reused, not destroyed, and a row stays with the type it was made for.
  std::map<TeamChatMessageType, std::vector<Ref<ATeamChatUIItem>>> _teamChatUIITemPool;
  // Rows made so far for all types together; it does not fall when rows are hidden.
  int _teamChatUICount = 0;
  // False for an interval after each request for older messages.
  bool _canRequestPreviousMessages = true;
  float _chatDateTimeUpdateTimer = RefreshInterval;
  // Null while no keyboard is open; otherwise OnFrame reads it on each frame.
  std::shared_ptr<const Engine::KeyboardText> _keyboard;
  std::set<std::string> _textsOnTheirWay;  // of messages that were not answered yet
  // Put into the keyboard at its next opening, and cleared as soon as another text is sent.
  std::string _unsentText;                 // of a message that could not be sent
  // True while the text stays at the limit, so that the warning is not repeated on each frame.
  bool _isMaxTextReachedWarningShowed = false;
  std::optional<Frame> _teamChatScrollRectOriginal;
  // The pending call that hides the gold, kept so that a newer animation can cancel it.
  int _currencyWidgetHideDelayedCallId = 0;
  Engine::Tween _scrollTween;

  static constexpr float RefreshInterval = 60;  // seconds

  BOOST_DESCRIBE_CLASS(TeamMyTeamPanel, (GoldEarningPanel),
                       (currencyHudWidget, teamLogoImage, teamLogoButton, teamNameText, teamInfoButton,
                        teamChatScrollRect, teamChatUIItemParent, messageTemplate, adminMessageTemplate,
                        notificationTemplate, requestHelpTemplate, journeyGiftTemplate, messageButton,
                        requestHelpButton, requestHelpInActiveButton, requestHelpInActiveRemainingText,
                        requestHelpInActiveWarningLocalizedString, chatMessagesAreDisabledLocalizedString,
                        teamMaxTextLimitReachedLocalizedString, previousMessageRequestTimeInterval),
                       (), ())
};
