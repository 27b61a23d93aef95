#pragma once
#include <string>

#include "engine/draw/Camera.h"
#include "engine/objects/Object.h"
#include "foundation/Names.h"

class MainMenuScrollLayer;
class UIFrame;

// The way to the screens from everywhere, and between their places and those of the board. Without a frame, positions
// come back as they are and nothing is blocked.
class UIFrameHelper {
 public:
  static inline Ref<::UIFrame> UIFrame;
  static inline Ref<Engine::Camera> UICamera;
  static inline Ref<Engine::Camera> BoardCamera;  // set by the board

  static void ResetUICamera();  // back to where it stood at first
  static bool CanUserGiveInput();
  static void ShowInfoDialog(const std::string& text);

  static float GetUIFrameCanvasWidth();
  static float GetUIFrameCanvasHeight();

  // Where the screens show what the board shows there.
  static Vec3 GetWorldToUIPosition(Vec3 worldPosition);
  static Vec3 GetUIToWorldPosition(Vec2 screenPosition);  // on the board
  static Vec3 GetUICameraToWorldPosition(Vec2 screenPosition);
  static Vec2 GetWorldToScreenPointUICamera(Vec3 position);

  static Object* GetUIFrameAnimContainer();
  static Object* GetUIFrameGoldAnimContainer();
  static Object* GetUIFrameTeamInfoPanelContainer();
  static Object* GetMainMenuScrollLayerObject();
  // Its component, where that is known.
  template <class Layer = MainMenuScrollLayer>
  static Layer* GetMainMenuScrollLayer() {
    Object* layer = GetMainMenuScrollLayerObject();
    return layer ? layer->GetInChildren<Layer>(true) : nullptr;
  }

 private:
  friend class ::UIFrame;
  static void Use(::UIFrame& frame);

  static inline Vec3 _cameraPosition;
  static inline Ref<Object> _goldAnimContainer, _teamInfoPanelContainer;
};
