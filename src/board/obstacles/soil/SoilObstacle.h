#pragma once
#include "board/effects/particles/ParticlePlayback.h"
#include "board/items/ObstacleMeta.h"
#include "board/obstacles/Obstacle.h"

// Flags for the neighbours of a tile that are soil of the same group.
enum class SoilCornerType {
  None = 0,
  TopLeft = 1,
  Top = 2,
  TopRight = 4,
  Left = 8,
  Right = 16,
  BottomLeft = 32,
  Bottom = 64,
  BottomRight = 128
};
BOOST_DESCRIBE_ENUM(SoilCornerType, None, TopLeft, Top, TopRight, Left, Right, BottomLeft, Bottom, BottomRight)

// The decorations that a tile with a given set of side neighbours chooses from.
struct SoilBrickPartConfig {
  std::vector<Ref<Object>> bricks;  // templates
  bool isMirror = false;

  BOOST_DESCRIBE_CLASS(SoilBrickPartConfig, (), (bricks, isMirror), (), ())
};
using SoilCornerTypeBrickPartDict = SerializedDictionary<SoilCornerType, SoilBrickPartConfig>;

// One tile of a patch of soil. Tiles have their own health, and the first one to reach 0 destroys its whole patch.
class SoilObstacle : public Obstacle {
 public:
  // Set by the template.
  Ref<Engine::SpriteRenderer> backGroundSpriteRenderer, healthBombSpriteRenderer;
  Ref<Engine::SpriteRenderer> topLeftSoilQuarterSpriteRenderer, topRightSoilQuarterSpriteRenderer;
  Ref<Engine::SpriteRenderer> bottomLeftSoilQuarterSpriteRenderer, bottomRightSoilQuarterSpriteRenderer;
  Ref<Object> brickContainer;
  SoilCornerTypeBrickPartDict soilCornerTypeBrickPartDict;

  SoilCornerType soilCornerType = SoilCornerType::None;

  bool IsFreeable() const override { return false; }
  bool CanPlayOnDamageShakeAnimation() const override { return false; }  // the group shakes as a whole
  bool ShouldHideVisualOnDestroy() const override { return false; }

  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void ResetItem() override;
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;
  void TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) override;
  void UpdateVisual() override;
  void PlayNotLinkableAnimation(bool shouldResetToOneVisualSpriteRendererScale) override;
  std::vector<Engine::Renderer*> GetRenderersForTutorial() const override;

  int GetSoilGroupId() const;  // 0 without a record
  SoilObstacle* GetNeighbourOfSameGroup(Direction direction) const;
  bool WillExplode() const { return _willExplode; }
  void SwitchToWillExploding() { _willExplode = true; }
  // Destroys the tile when the destruction of its group reaches it.
  void FullDamage(const ItemDamageParams& itemDamageParams, int index);

  void UpdateCornerType();
  void UpdateBrickPart();
  void StopIdleParticles() { _1HpIdleParticle.Stop(); }

 private:
  static constexpr Vec3 _soil1HPIdleParticlePosOffset{0.068f, 0.155f, 0};

  SoilCornerType GetSoilCornerType() const;
  SoilQuarterSpriteType GetQuarterSpriteType(SoilCornerType side, SoilCornerType vertical,
                                             SoilCornerType diagonal) const;
  static void ArrangeQuarterSprite(Engine::SpriteRenderer& renderer, const SoilQuarterSpriteTypeDictionary& dictionary,
                                   SoilQuarterSpriteType type);

  ParticlePlayback _1HpIdleParticle;
  bool _willExplode = false;

  BOOST_DESCRIBE_CLASS(SoilObstacle, (Obstacle),
                       (backGroundSpriteRenderer, healthBombSpriteRenderer, topLeftSoilQuarterSpriteRenderer,
                        topRightSoilQuarterSpriteRenderer, bottomLeftSoilQuarterSpriteRenderer,
                        bottomRightSoilQuarterSpriteRenderer, brickContainer, soilCornerTypeBrickPartDict),
                       (), ())
};
