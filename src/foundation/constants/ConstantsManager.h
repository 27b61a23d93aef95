/*
 * Declares static access to the tuned constants, so callers need no ConstantsManager instance to
 * read them. The component's own part is OnCreated, which loads the assets into storage kept in
 * the source file.
 */
#pragma once
#include "engine/base/Describe.h"
#include "engine/objects/Component.h"

// Forward declarations are enough for getters that return references. Code that reads a field must
// include that struct's own header.
struct ConnectItemsGameModeConstants;
struct FloatingButtonStateConstants;
struct MissionPanelConstants;
struct ParticleConstants;
struct ScreenShakeConstants;
struct SortingOrders;
namespace Game::Common {
struct ProfileFrameConstants;
struct PropellerAIConstants;
struct UIAnimationConstants;
struct UILevelFontConstants;
}  // namespace Game::Common

// Loads the constants that designers tune, one asset per subject. Until then each has the default from its struct.
class ConstantsManager : public Engine::Component {
 public:
  static const ::ParticleConstants& ParticleConstants();
  static const ::ScreenShakeConstants& ScreenShakeConstants();
  static const Game::Common::UIAnimationConstants& UIAnimationConstants();
  static const Game::Common::UILevelFontConstants& UILevelFontConstants();
  static const ::FloatingButtonStateConstants& FloatingButtonStateConstants();
  static const Game::Common::PropellerAIConstants& PropellerAIConstants();
  static const ::MissionPanelConstants& MissionPanelConstants();
  static const ::ConnectItemsGameModeConstants& ConnectItemsGameModeConstants();
  static const ::SortingOrders& SortingOrders();
  static const Game::Common::ProfileFrameConstants& ProfileFrameConstants();

  void OnCreated() override;

  // The member lists are empty because the constants are held outside the object; just the base
  // class is described.
  BOOST_DESCRIBE_CLASS(ConstantsManager, (Engine::Component), (), (), ())
};
