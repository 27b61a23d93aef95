#pragma once
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "meta/scenes/dialogue/Dialogue.h"

namespace Game::MetaScene::DialogueSystem {

// The speech bubble, which types one line at a time.
class DialogueSentence : public Component {
 public:
  Ref<Engine::Label> sentenceText, nameTagText;
  Ref<Engine::Image> textBubbleImage, nameTagBg;

  bool IsSentencing() const { return _animSequence.IsActive(); }

  void Animate(const DialogueSentenceData& data, float charactersPerSecond);
  void ToggleSide();  // moves the name tag to the other side
  void FinishSentenceEarly() { _animSequence.Kill(true); }
  void ResetSentence();
  void OnTurnFinished() { ResetSentence(); }
  void OnDialogueClosed();

  void OnCreated() override;

 private:
  Engine::Tween _animSequence;
  Vec2 _initNameTagPos;

  BOOST_DESCRIBE_CLASS(DialogueSentence, (Component), (sentenceText, nameTagText, textBubbleImage, nameTagBg), (), ())
};

}  // namespace Game::MetaScene::DialogueSystem
