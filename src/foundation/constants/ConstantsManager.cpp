/*
 * Keeps one shared object per constants struct and hands it out as a const reference. Loaded owns
 * the objects, Load replaces them, and OnCreated runs Load once for each struct. The getters work
 * before OnCreated too, but then they read the defaults. A reference taken before a load belongs
 * to the old object, so call the getter again afterwards instead of keeping it.
 */
#include "foundation/constants/ConstantsManager.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/assets/Resources.h"
#include "foundation/constants/ConnectItemsGameModeConstants.h"
#include "foundation/constants/FloatingButtonStateConstants.h"
#include "foundation/constants/MissionPanelConstants.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/constants/ProfileFrameConstants.h"
#include "foundation/constants/PropellerAIConstants.h"
#include "foundation/constants/ScreenShakeConstants.h"
#include "foundation/constants/SortingOrders.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/constants/UILevelFontConstants.h"

ENGINE_COMPONENT(ConstantsManager);

namespace {

// The static local gives each T its own slot, filled with a default object on first use. Load
// stores nothing but non-null pointers, so the getters can dereference the slot without a check.
template <class T>
std::shared_ptr<T>& Loaded() {
  static auto asset = std::make_shared<T>();
  return asset;
}

template <class T>
void Load(const char* path) {
  // A null result skips the assignment and keeps the current object, so one failed load leaves
  // that subject on its defaults and the others unaffected.
  if (auto asset = Engine::Resources::Load<T>(path)) Loaded<T>() = std::move(asset);
}

}  // namespace

// The leading :: is needed because, inside the class, the plain name means the getter and not the
// struct.
const ::ParticleConstants& ConstantsManager::ParticleConstants() { return *Loaded<::ParticleConstants>(); }
const ::ScreenShakeConstants& ConstantsManager::ScreenShakeConstants() { return *Loaded<::ScreenShakeConstants>(); }
const Game::Common::UIAnimationConstants& ConstantsManager::UIAnimationConstants() {
  return *Loaded<Game::Common::UIAnimationConstants>();
}
const Game::Common::UILevelFontConstants& ConstantsManager::UILevelFontConstants() {
  return *Loaded<Game::Common::UILevelFontConstants>();
}
const ::FloatingButtonStateConstants& ConstantsManager::FloatingButtonStateConstants() {
  return *Loaded<::FloatingButtonStateConstants>();
}
const Game::Common::PropellerAIConstants& ConstantsManager::PropellerAIConstants() {
  return *Loaded<Game::Common::PropellerAIConstants>();
}
const ::MissionPanelConstants& ConstantsManager::MissionPanelConstants() { return *Loaded<::MissionPanelConstants>(); }
const ::ConnectItemsGameModeConstants& ConstantsManager::ConnectItemsGameModeConstants() {
  return *Loaded<::ConnectItemsGameModeConstants>();
}
const ::SortingOrders& ConstantsManager::SortingOrders() { return *Loaded<::SortingOrders>(); }
const Game::Common::ProfileFrameConstants& ConstantsManager::ProfileFrameConstants() {
  return *Loaded<Game::Common::ProfileFrameConstants>();
}

// The loads are independent, so their order doesn't matter. A new constants struct needs a line
// here as well as a getter; without the line its getter still works but keeps returning the
// defaults.
void ConstantsManager::OnCreated() {
  Load<::ParticleConstants>("Constants/ParticleConstants");
  Load<::ScreenShakeConstants>("Constants/ScreenShakeConstants");
  Load<Game::Common::UIAnimationConstants>("Constants/UIAnimationConstants");
  Load<Game::Common::UILevelFontConstants>("Constants/UILevelFontConstants");
  Load<::FloatingButtonStateConstants>("Constants/FloatingButtonStateConstants");
  Load<Game::Common::PropellerAIConstants>("Constants/PropellerAIConstants");
  Load<::MissionPanelConstants>("Constants/MissionPanelConstants");
  Load<::ConnectItemsGameModeConstants>("Constants/ConnectItemsGameModeConstants");
  Load<::SortingOrders>("Constants/SortingOrders");
  Load<Game::Common::ProfileFrameConstants>("Constants/ProfileFrameConstants");
}
