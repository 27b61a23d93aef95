#pragma once
#include <string_view>

#include "board/effects/link/LinkTint.h"
#include "board/effects/particles/BasicPieceDestroyParticle.h"
#include "board/effects/particles/MultipleParticleSystemParent.h"
#include "foundation/enums/GameTypes.h"
#include "foundation/enums/ItemTypes.h"
#include "foundation/managers/Singleton.h"

class Piece;
struct CellMeta;
struct ItemMeta;

// Owns the board's particle effects. Each is created once before play and then played wherever it is needed. The
// templates are in "particles/", and item metas name their own. The getters return an empty group when the effect or
// the manager does not exist.
class ParticleManager : public Singleton<ParticleManager> {
 public:
  using Group = Ref<MultipleParticleSystemParent>;

  std::shared_ptr<BasicPieceDestroyParticleData> basicPieceDestroyParticleData;  // set by its template

  static Group GetParticle(int instanceID);  // by the id of its template

  static Group GetRocketTrailParticle() { return Find("rocketTrailParticleSystem"); }
  static Group GetGoldTrailParticle() { return Find("goldTrailParticleSystem"); }
  static Group GetHighlightParticle() { return Find("hintHighlightParticle"); }
  static Group GetTargetHighlightParticle() { return Find("targetHighlightParticle"); }
  static Group GetEggCrushParticle() { return Find("eggCrushParticle"); }
  static Group GetBlueRocketParticle() { return Find("blueRocketParticle"); }
  static Group GetColoredPieceHintParticle(PieceType type);
  static Group GetPieceColorBlasterParticle(PieceType pieceType);
  static Group GetColorBlasterComboConverterParticle() { return Find("colorBlasterComboConverterParticleSystem"); }

  // Obstacles and shields.
  static Group GetPaintBucketSplashParticle(PieceType pieceType);
  static Group GetBottleHolderBottleExplosionParticle(PieceType pieceType);
  static Group GetVault3HpParticle() { return Find("vault3HpIdleParticle"); }
  static Group GetVaultRewardParticle() { return Find("vaultRewardParticle"); }
  static Group GetCurtainChainParticle() { return Find("curtainChainParticle"); }
  static Group GetCurtainPendantParticle(PieceType pieceType);
  static Group GetCurtainPendantHitParticle() { return Find("curtainPendantHitParticle"); }
  static Group GetCurtainDestroyParticle() { return Find("curtainDestroyParticle"); }
  static Group GetRocketSpawner1HpParticle() { return Find("rocketSpawner1HpIdleParticle"); }
  static Group GetRocketSpawner2HpParticle() { return Find("rocketSpawner2HpIdleParticle"); }
  static Group GetPropellerSpawner1HpIdleParticle() { return Find("propellerSpawner1HpIdleParticle"); }
  static Group GetPropellerSpawner2HpIdleParticle() { return Find("propellerSpawner2HpIdleParticle"); }
  static Group GetSoilDestroyParticle() { return Find("soilDestroyParticle"); }
  static Group GetSoil1HpIdleParticle() { return Find("soil1HpIdleParticle"); }
  static Group GetCloudMakingParticle() { return Find("cloudMakingParticle"); }
  static Group GetCloudMakerIdleParticle() { return Find("cloudMakerIdleParticle"); }
  static Group GetTntObstacleSingleDamageParticle() { return Find("tntDynamiteDamageParticle"); }
  static Group GetTntObstacleDamageParticle(PieceType pieceType);
  static Group GetTntDynamiteIdleParticle() { return Find("tntDynamiteIdleParticle"); }
  static Group GetTntObstacleDynamiteDestroyParticle(PieceType pieceType);
  static Group GetLightPanelLightPiece2HpParticle() { return Find("lightPanelLightPiece2HpDamageParticle"); }
  static Group GetLightPanelLightPiece1HpParticle() { return Find("lightPanelLightPiece1HpDamageParticle"); }
  static Group GetLightPanelLightPieceIdleParticle(int currentHealth);
  static Group GetDestroyableCollectionTargetDamageParticle(int index);
  static Group GetRoadBlockTopDestroyParticle(Direction direction);
  static Group GetRoadBlockAdditionalDamageParticle(Direction direction);

  // The board does not settle while a bomb effect is out, so each one must be returned exactly once.
  static Group GetBombParticle(int radius);
  static void ReturnBombParticle();
  static bool IsAnyBombActive() { return _activeBombCount > 0; }
  static void ForgetActiveBombs() { _activeBombCount = 0; }
  static void ForgetLink() { _lastFinishedLinkCount = 0; }  // its pieces were put back, so nothing bursts or shakes

  void Initialize();  // called after remote config has loaded
  void CreateParticlesForCellMetas();
  void OnBoardLinkLineIsCalledFromPool(BoardLinkLine& boardLinkLine) {
    _tint.OnBoardLinkLineIsCalledFromPool(boardLinkLine);
  }
  void StopEmittingAllParticles();

  void OnCreated() override;

 private:
  static Group Find(std::string_view name);

  MultipleParticleSystemParent& GetOrCreateParticleSystem(const Object& prototype);
  void Create(std::string_view name);
  void CreateSelectedDamageAndDestroyAnimationsForItemMeta(const CellMeta& meta);
  void CreateDamageAndDestroyAnimationForItemMeta(const ItemMeta& meta);

  void OnLevelCreated();
  void OnLinkStackChanged(const std::vector<Ref<Piece>>& stack);
  void OnLinkFinished();

  SerializedDictionary<int, Group> _particleSystemsParents;  // by the id of their template
  std::vector<Ref<BasicPieceDestroyParticle>> _variableBasicPieceDestroyParticles;
  LinkTint _tint;
  static inline int _lastFinishedLinkCount = 0;
  static inline int _activeBombCount = 0;

  BOOST_DESCRIBE_CLASS(ParticleManager, (Component), (basicPieceDestroyParticleData), (), ())
};
