/*
 * Ties the class names in the meta files to C++ types and reads damage types from JSON. Each META
 * line defines a constant whose constructor registers one class under its base during static
 * initialisation, so that a record naming the class can be built as that type.
 */
#include "board/items/MissionMeta.h"
#include "board/items/NavigationMeta.h"
#include "board/items/ObstacleMeta.h"
#include "board/items/PieceMeta.h"
#include "board/items/ShieldMeta.h"
#include "board/items/ThemeInformation.h"
#include "engine/assets/RegisterComponent.h"

using Engine::RegisterKind;

// The class names used in the meta files.

void Engine::JsonOf<DamageType>::Read(const JsonValue& from, DamageType& into, JsonReader& reader) {
  const auto read = [&](const JsonValue& value) {
    return static_cast<DamageType>(ReadEnum(value, reader, EnumNames<DamageType>()));
  };
  // Null leaves the value as it was, so a default survives.
  if (from.IsNull()) return;
  if (!from.IsList()) {
    into = read(from);
    return;
  }
  // A list starts from None and adds each name, so the former value does not mix in; an empty list
  // gives None.
  into = DamageType::None;
  for (const JsonValue& name : from.Items()) into = into | read(name);
}

// META(PieceMeta, LightBulbMeta) defines LightBulbMetaKind("LightBulbMeta"). The text is the C++
// class name itself, so renaming a class also changes the name expected in the files.
#define META(Base, Name) const RegisterKind<Base, Name> Name##Kind(#Name)
namespace {
META(PieceMeta, GenericPieceMeta);
META(PieceMeta, ObstacleSpawnerPieceMeta);
META(PieceMeta, PaintBucketPieceMeta);
META(PieceMeta, BubbleSpawnerMeta);
META(PieceMeta, ColoredLightBulbPieceMeta);
META(PieceMeta, ExplosivePieceMeta);
META(PieceMeta, LightBulbMeta);
META(PieceMeta, StatuePieceMeta);

META(ObstacleMeta, ObstacleMeta);
META(ObstacleMeta, BottleHolderObstacleMeta);
META(ObstacleMeta, TntBoxObstacleMeta);
META(ObstacleMeta, LightPanelObstacleMeta);
META(ObstacleMeta, RoadBlockObstacleMeta);
META(ObstacleMeta, SoilObstacleMeta);
META(ObstacleMeta, CloudMakerObstacleMeta);
META(ObstacleMeta, RocketSpawnerObstacleMeta);
META(ObstacleMeta, CollectionObstacleMeta);
META(ObstacleMeta, DestroyableCollectionObstacleMeta);
META(ObstacleMeta, BoxObstacleMeta);
META(ObstacleMeta, CageObstacleMeta);
META(ObstacleMeta, InvaderObstacleMeta);
META(ObstacleMeta, PropellerSpawnerObstacleMeta);
META(ObstacleMeta, VaultObstacleMeta);

META(AnimationBase::Meta, ParticleMeta);
META(AnimationBase::Meta, ScaleMeta);
META(AnimationBase::Meta, SpineMeta);
}  // namespace

ENGINE_RECORD(std::shared_ptr<PieceMeta>);
ENGINE_RECORD(std::shared_ptr<ObstacleMeta>);
ENGINE_RECORD(std::shared_ptr<ShieldMeta>);
ENGINE_RECORD(std::shared_ptr<NavigationMeta>);
ENGINE_RECORD(std::shared_ptr<MissionMeta>);
