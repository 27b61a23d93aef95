#pragma once
#include "engine/canvas/Image.h"
#include "engine/tween/Tween.h"
#include "meta/scenes/dialogue/Dialogue.h"

namespace Game::MetaScene::DialogueSystem {

// A speaker on the screen. It slides in from its side, and is lit and enlarged while it speaks.
class DialogueCharacter : public Component {
 public:
  static constexpr float SlideDuration = 0.45f;

  Ref<Engine::Image> visual;
  Color unfocusedColor{0.6f, 0.6f, 0.6f, 1};

  const std::string& ID() const { return _data->ID; }
  SentenceSide Side() const { return _data->side; }
  bool IsVisible() const { return _isVisible; }

  void Initialize(std::shared_ptr<DialogueCharacterData> data);  // each call applies scaleMultiplier again
  void OnTurnStarted(const DialogueSentenceData& sentenceData);
  void OnTurnFinished();
  void ToggleColor(bool isFocused);
  void ToggleZoom(bool doZoom);
  Engine::Tween ToggleVisible(bool isVisible);  // an empty tween when nothing changes
  void SkipAnimation();

 private:
  std::shared_ptr<DialogueCharacterData> _data;
  bool _isVisible = false;
  float _initialX = 0, _hideX = 0, _initialScale = 1;
  Engine::Tween _deColorTween, _moveTween, _zoomTween;

  BOOST_DESCRIBE_CLASS(DialogueCharacter, (Component), (visual, unfocusedColor), (), ())
};

}  // namespace Game::MetaScene::DialogueSystem
