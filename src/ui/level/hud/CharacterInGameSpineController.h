#pragma once
#include "engine/skeleton/SkeletonGraphic.h"
#include "foundation/Names.h"
#include "foundation/enums/CharacterInGameSpineType.h"
#include "foundation/records/SerializedDictionary.h"

using CharacterInGameSpineTypeDictionary = SerializedDictionary<CharacterInGameSpineType, std::string>;

// Plays the animations of the character in the level's HUD.
class CharacterInGameSpineController : public Component {
 public:
  Ref<Engine::SkeletonGraphic> skeleton;
  CharacterInGameSpineTypeDictionary spinePlayAnimationTypeDictionary;  // the names of the clips

  // Poses the first frame of the wave, paused.
  void Initialize();
  void PlayAnimation(CharacterInGameSpineType characterInGameSpineType, float timeScale);
  void OnCharacterInGameAnimationRequested(CharacterInGameSpineType characterInGameSpineType);

  void OnCreated() override;
  void OnDisabled() override;

 private:
  static bool IsSpineTypeLooping(CharacterInGameSpineType characterInGameSpineType);
  void ContinueAnimationWithIdle(CharacterInGameSpineType currentCharacterInGameSpineType);
  void ClearEvents();

  Engine::SkeletonEntry _trackEntry;
  CharacterInGameSpineType _lastSpineType = CharacterInGameSpineType::None;
  bool _isWinAnimPlayed = false;  // later requests are ignored

  BOOST_DESCRIBE_CLASS(CharacterInGameSpineController, (Component), (skeleton, spinePlayAnimationTypeDictionary), (),
                       ())
};
