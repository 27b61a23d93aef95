#pragma once
#include <string>

#include "engine/draw/Camera.h"
#include "engine/objects/Object.h"
#include "foundation/Names.h"

class MainMenuScrollLayer;
class UIFrame;

// Gives static access to the UI frame, and converts positions between the UI and the board. Without a frame, positions
// are returned unchanged and input is not blocked.
class UIFrameHelper {
 public:
  static inline Ref<::UIFrame> UIFrame;
  static inline Ref<Engine::Camera> UICamera;
  static inline Ref<Engine::Camera> BoardCamera;  // set by the board

  static bool CanUserGiveInput();
  static void ShowInfoDialog(const std::string& text);

  static float GetUIFrameCanvasWidth();
  static float GetUIFrameCanvasHeight();

  // The UI position that lies over a board position.
  static Vec3 GetWorldToUIPosition(Vec3 worldPosition);
  static Vec3 GetUIToWorldPosition(Vec2 screenPosition);  // on the board
  static Vec3 GetUICameraToWorldPosition(Vec2 screenPosition);
  static Vec2 GetWorldToScreenPointUICamera(Vec3 position);

  static Object* GetUIFrameAnimContainer();
  static Object* GetUIFrameGoldAnimContainer();
  static Object* GetUIFrameTeamInfoPanelContainer();
  static Object* GetMainMenuScrollLayerObject();
  // The layer's component. It is a template so that only callers need the complete type.
  template <class Layer = MainMenuScrollLayer>
  static Layer* GetMainMenuScrollLayer() {
    Object* layer = GetMainMenuScrollLayerObject();
    return layer ? layer->GetInChildren<Layer>(true) : nullptr;
  }

 private:
  friend class ::UIFrame;
  static void Use(::UIFrame& frame);

  static inline Ref<Object> _goldAnimContainer, _teamInfoPanelContainer;
};
