#pragma once
#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/draw/BlurSource.h"
#include "engine/draw/Camera.h"
#include "foundation/managers/Singleton.h"

class AdditionalBgImage;
enum class GameState : int;
struct AdditionalBackgroundImageInformation;

// Owns the cameras of a level and its background image. After two frames a captured still replaces the background and
// the images on top of it.
class CameraManager : public Singleton<CameraManager> {
 public:
  static inline Ref<Engine::Camera> BoardCamera;
  static inline Ref<Engine::Camera> MainCamera;

  // Set by the template of the game's scene.
  Ref<Engine::Camera> boardCamera, blurCamera, mainCamera;
  Ref<Engine::Canvas> blurCanvas;  // shows the blurred picture
  Ref<Engine::BlurSource> blurCameraSource;
  Ref<Object> boardBgCanvas;
  Ref<Engine::Image> boardBgImage;
  Engine::Sprite boardBgSpriteInCaseOfNull;
  Ref<AdditionalBgImage> additionalBgImageTemplate;

  void OnGameStateChanged(GameState oldState, GameState newState);

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void SetAllActive(bool isActive);
  void ChooseBackground();
  void ShowAdditional(std::size_t index, const AdditionalBackgroundImageInformation& information);
  void OnScreenChanged();
  void TakeBlur();
  Engine::Task<> SettleBlur();

  std::vector<Ref<AdditionalBgImage>> _additionalBgImages;  // created once and reused by every level
  Engine::Routine _settling;

  BOOST_DESCRIBE_CLASS(CameraManager, (Component),
                       (boardCamera, blurCamera, mainCamera, blurCanvas, blurCameraSource, boardBgCanvas, boardBgImage,
                        boardBgSpriteInCaseOfNull, additionalBgImageTemplate),
                       (), ())
};
