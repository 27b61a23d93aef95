#pragma once
#include <deque>
#include <vector>

#include "meta/scenes/dialogue/DialogueCharacter.h"
#include "meta/scenes/dialogue/DialogueSentence.h"
#include "ui/framework/AWindowController.h"
#include "ui/widgets/controls/GenericButton.h"

namespace Game::MetaScene::DialogueSystem::DialogueUI {

// What the dialogue window is opened with.
class DialogueProps : public WindowProperties {
 public:
  explicit DialogueProps(Ref<Dialogue> dialogue = {}) : dialogue(dialogue) {}

  Ref<Dialogue> dialogue;
};

// The full-screen window that plays a dialogue. A tap completes the line or moves on to the next one.
class DialogueWindow : public AWindowController<DialogueProps> {
 public:
  Ref<DialogueCharacter> characterTemplate;
  Ref<DialogueSentence> sentence;
  Ref<Dialogue> debugDialogue;
  float swipeThreshold = 0.1f;  // between the directions of press and release, each scaled to unit length
  Ref<Object> leftCharacterSpot, rightCharacterSpot;
  Ref<Object> topBand, bottomBand;
  Ref<Engine::Image> background;
  Ref<GenericButton> skipButton;
  float sentenceAnimSpeed = 10;  // characters per second

  void Test();  // opens the window with debugDialogue

  bool OnBackKey() override;
  void OnFrame() override;

 protected:
  void AddListeners() override;
  void OnPropertiesSet() override;
  void On_UIOPen() override;
  void On_UIClose() override;

 private:
  DialogueCharacter* FindCharacter(const std::string& id) const;
  void DestroyCharacters();
  Engine::Sequence AnimateFrame(float amount);
  void SetFrame(float amount);
  void SlideInFirstSpeakers();
  void Speak();
  void OnSkipButtonClicked();
  void FinishDialogue();

  Ref<Dialogue> _currentDialogue;
  std::deque<DialogueSentenceData> _sentenceQueue;
  std::vector<Ref<DialogueCharacter>> _activeCharacters;  // in the order of their first lines
  Vec2 _inputStartPos;
  bool _canSpeak = false;
  Engine::Tween _frameSequence;

  using Base = AWindowController<DialogueProps>;
  BOOST_DESCRIBE_CLASS(DialogueWindow, (Base),
                       (characterTemplate, sentence, debugDialogue, swipeThreshold, leftCharacterSpot,
                        rightCharacterSpot, topBand, bottomBand, background, skipButton, sentenceAnimSpeed),
                       (), ())
};

}  // namespace Game::MetaScene::DialogueSystem::DialogueUI
