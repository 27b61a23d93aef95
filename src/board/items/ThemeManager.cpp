/*
 * Picks the current theme and has the metas reloaded when it changes. OnCreated applies the theme
 * id known so far, and OnStarted arranges a second pass for when the remote values are loaded. The
 * debug options change the theme or the background and then restart the level.
 */
#include "board/items/ThemeManager.h"

#include "app/game/GameManager.h"
#include "board/effects/AssetManager.h"
#include "board/effects/particles/ParticleManager.h"
#include "board/items/MetaManager.h"
#include "board/level/CurrentDifficulty.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/config/ThemeRemoteSettings.h"
#include "meta/rewards/RewardSpriteManager.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"

ENGINE_COMPONENT(ThemeManager);

void ThemeManager::OnCreated() {
  Singleton::OnCreated();
  // A second instance stops here and leaves the shared metas alone.
  if (!IsInstance()) return;
  ReInitialize();
  RewardSpriteManager::Initialize();
  AssetManager::LoadMaterialReferences();
}

void ThemeManager::OnStarted() {
  Engine::Loop::Of<RemoteConfigManager>().WhenLoadingCompleted({this, &ThemeManager::ReInitialize});
}

void ThemeManager::OnDestroyed() {
  if (IsInstance()) MetaManager::ResetStaticVariables();
  Singleton::OnDestroyed();
}

void ThemeManager::ReInitialize() {
  _themeId = ThemeRemoteSettings::ThemeId;
  // Theme 0 is the fallback and is accepted without a lookup.
  if (_themeId != 0 && !themeDictionary.contains(_themeId)) {
    Log::Error("There is no theme {}", _themeId);
    _themeId = 0;
  }
  MetaManager::Reload();
}

// Since at throws for a missing id, the dictionary needs an entry for 0 unless the given
// information is used.
Shared<ThemeInformation> ThemeManager::GetCurrentThemeInformation() const {
  return useGivenThemeInformationOnly ? givenThemeInformation : themeDictionary.at(_themeId);
}

const ThemeManager::BackgroundInformation& ThemeManager::GetBackground() const {
  // The index wraps around: with 3 backgrounds, index 7 gives 7 % 3 = 1. The list must not be
  // empty, since at(0) would throw.
  const auto count = static_cast<int>(backgroundInformationList.size());
  return backgroundInformationList.at(static_cast<std::size_t>(count ? _backgroundInformationIndex % count : 0));
}

Engine::Sprite ThemeManager::GetCurrentThemeGameplayCellBackgroundSprite() const {
  const bool isConnecting = CurrentDifficulty() == LevelDifficulty::CI;
  return isConnecting ? connectItemsGameModeBackgroundCellSprite : GetBackground().backgroundSprite;
}

Color ThemeManager::GetCurrentThemeGameplayCellBackgroundCornerColor() const {
  // The colour comes from the background list even when the cell sprite is the one for connecting
  // items.
  return GetBackground().backgroundCornerColor;
}

void ThemeManager::UpdateThemeIndexFromDebugOptions(int themeId) {
  if (!themeDictionary.contains(themeId)) return;
  _themeId = themeId;
  // The metas come first, because the particles are created for them and the restarted level uses
  // them.
  MetaManager::Reload();
  if (ParticleManager::Instance()) ParticleManager::Instance()->CreateParticlesForCellMetas();
  GameManager::ResetLevel_TestMethod();
}

void ThemeManager::UpdateBackgroundSpriteIndexFromDebugOptions(int index) {
  _backgroundInformationIndex = index;
  GameManager::ResetLevel_TestMethod();
}
