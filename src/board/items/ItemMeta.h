#pragma once
#include <string>
#include <vector>

#include "board/effects/cells/AnimationBase.h"
#include "board/effects/skeletons/SpineTypes.h"
#include "board/items/DamageType.h"
#include "board/items/Shared.h"
#include "engine/draw/Sprite.h"
#include "foundation/enums/ItemTypes.h"
#include "guidance/audio/AudioData.h"

// A sound that an item makes when it is hit.
struct AudioMeta {
  AudioData audioData;
  std::vector<int> playOnHealth;  // the healths before the hit; empty: always

  BOOST_DESCRIBE_CLASS(AudioMeta, (), (audioData, playOnHealth), (), ())
};

// Describes one kind of item. The records are in assets/Themes.
struct ItemMeta {
  std::string component;  // the class that serves it, which also names its template and its pool
  SpineAnimationType skeleton = SpineAnimationType::None;  // without one it shows its sprite only
  std::vector<std::string> particles;          // effects of its class, created with the first level that needs them
  Engine::OrderedMap<std::string, int> parts;  // pooled objects that each such item takes
  std::string levelData;                       // the class of its record in level texts, a CellExtraBase
  int maxHealth = 1;
  std::vector<Engine::Sprite> sprites;  // by health, from 1 on
  Engine::Sprite missionSprite;
  Vec2Int size{1, 1};
  int spriteSortingOrder = 50;
  DamageType acceptableDamageType = DamageType::None;
  int propellerPriorityPoint = 0;
  std::vector<std::shared_ptr<AnimationBase::Meta>> DamageAnimationMetas, DestroyAnimationMetas,
      LightDestroyAnimationMetas;
  float animationOnCompleteTime = 0;
  std::vector<AudioMeta> DamageAudioMetas, DestroyAudioMetas;
  bool hasSpineSkin = false;
  std::string spineSkinName;

  virtual ~ItemMeta() = default;
  virtual int ItemId() const { return 0; }
  std::string_view Component() const { return component.empty() ? DefaultComponent() : component; }
  virtual bool ShouldStartWithIdleSpine() const { return true; }
  const std::vector<std::shared_ptr<AnimationBase::Meta>>& GetDestroyAnimationMetas() const;

  BOOST_DESCRIBE_CLASS(ItemMeta, (),
                       (component, skeleton, particles, parts, levelData, maxHealth, sprites, missionSprite, size,
                        spriteSortingOrder, acceptableDamageType, propellerPriorityPoint, DamageAnimationMetas,
                        DestroyAnimationMetas, LightDestroyAnimationMetas, animationOnCompleteTime, DamageAudioMetas,
                        DestroyAudioMetas, hasSpineSkin, spineSkinName),
                       (), ())

 private:
  virtual std::string_view DefaultComponent() const { return {}; }
};

// Describes an item that occupies a cell: a piece or an obstacle.
struct CellMeta : ItemMeta {
  bool isBreakable = false;
  Ref<Object> selectedParticle;  // the template of the glow behind it while it is linked
  bool isShieldGenerator = false;
  int generatedShieldId = 0;
  bool isItemSpawner = false;
  int spawnedItemId = 0;

  int SelectedParticleSystemID() const;  // 0: none

  BOOST_DESCRIBE_CLASS(CellMeta, (ItemMeta),
                       (isBreakable, selectedParticle, isShieldGenerator, generatedShieldId, isItemSpawner,
                        spawnedItemId),
                       (), ())
};
