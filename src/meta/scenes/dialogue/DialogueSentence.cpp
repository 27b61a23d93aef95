/*
 * Shows one line in the bubble: the name tag takes the speaker's color and font, the bubble pops
 * up and the text is typed. One sequence holds both animations, so finishing it early ends both,
 * and IsSentencing tells whether a line is still running.
 */
#include "meta/scenes/dialogue/DialogueSentence.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/RectTransform.h"
#include "engine/text/Characters.h"
#include "engine/text/TextTweens.h"
#include "engine/tween/Tweens.h"

namespace Game::MetaScene::DialogueSystem {

ENGINE_COMPONENT(DialogueSentence);

void DialogueSentence::OnCreated() {
  // ToggleSide only negates the current x, so the authored position is kept for ResetSentence to
  // restore; otherwise two right-hand lines in a row would flip the tag back.
  _initNameTagPos = nameTagBg->GetRect().AnchoredPosition();
  textBubbleImage->GetTransform().SetLocalScale(0);
}

void DialogueSentence::Animate(const DialogueSentenceData& data, float charactersPerSecond) {
  ResetSentence();
  const DialogueCharacterData& speaker = *data.characterData;
  nameTagBg->color = speaker.textBubbleColor;
  nameTagBg->SetAlpha(1.0f / 255);
  nameTagText->material = speaker.fontMaterial;
  nameTagText->text = speaker.ID;
  if (speaker.side == SentenceSide::Right) ToggleSide();

  const std::string& text = data.sentence.Text();
  Object& bubble = textBubbleImage->GetObject();
  sentenceText->text.clear();
  bubble.GetTransform().SetLocalScale(0.5f);
  bubble.SetActive(true);
  // Typing time follows the length: 30 units at 10 per second take 3 seconds, while the bubble
  // grows during the first 0.15.
  _animSequence = Engine::Tweens::NewSequence()
                      .Append(Engine::Tweens::Scale(bubble, 1, 0.15f).SetEase(Engine::Ease::Linear))
                      .Join(Engine::Tweens::Type(*sentenceText, text, Engine::CountUnits(text) / charactersPerSecond));
}

void DialogueSentence::ToggleSide() { nameTagBg->GetRect().SetAnchoredX(-nameTagBg->GetRect().AnchoredX()); }

void DialogueSentence::ResetSentence() {
  FinishSentenceEarly();
  nameTagBg->GetRect().SetAnchoredPosition(_initNameTagPos);
  textBubbleImage->GetObject().SetActive(false);
}

void DialogueSentence::OnDialogueClosed() {
  ResetSentence();
  textBubbleImage->GetTransform().SetLocalScale(0);
}

}  // namespace Game::MetaScene::DialogueSystem
