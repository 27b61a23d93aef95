#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"
#include "engine/text/LocalisedText.h"
#include "meta/scenes/items/AMetaSceneItem.h"

namespace Game::MetaScene::DialogueSystem {

BOOST_DEFINE_ENUM_CLASS(SentenceSide, Left, Right)

// The asset that describes one speaker.
struct DialogueCharacterData {
  std::string ID;  // also the name on the name tag
  Engine::Sprite characterVisual;
  Color textBubbleColor;
  std::shared_ptr<Engine::Material> fontMaterial;
  std::vector<Engine::Sprite> poses;  // the pictures that lines may choose from
  SentenceSide side = SentenceSide::Left;
  float scaleMultiplier = 1;
};
BOOST_DESCRIBE_STRUCT(DialogueCharacterData, (),
                      (ID, characterVisual, textBubbleColor, fontMaterial, poses, side, scaleMultiplier))

// One line of a dialogue.
struct DialogueSentenceData {
  std::shared_ptr<DialogueCharacterData> characterData;
  Engine::LocalisedText sentence;
  std::string animationName;  // not read
  Engine::Sprite pose;        // none: the speaker's default picture
};
BOOST_DESCRIBE_STRUCT(DialogueSentenceData, (), (characterData, sentence, animationName, pose))

// A scene item that opens the dialogue window and completes when the window closes.
class Dialogue : public AMetaSceneItem {
 public:
  std::vector<DialogueSentenceData> dialogue;

  void Play(const MetaSceneItemPlayParams& params) override;
  void OnDialogFinished() { std::exchange(_onFinished, nullptr)(); }

 private:
  Action<> _onFinished;

  BOOST_DESCRIBE_CLASS(Dialogue, (AMetaSceneItem), (dialogue), (), ())
};

}  // namespace Game::MetaScene::DialogueSystem
