/*
 * Switches the level's cameras with the game state, picks the background picture and freezes a
 * blurred capture of it. Going from the menu to gameplay turns everything on, chooses the picture
 * and starts a routine that waits for the capture, then turns off what the still replaces. CI
 * levels tile the picture and skip the capture. Returning to the menu turns everything off, and a
 * change of the screen takes the capture again.
 */
#include "board/effects/camera/CameraManager.h"

#include "board/effects/background/AdditionalBackgroundImageInformation.h"
#include "board/effects/camera/AdditionalBgImage.h"
#include "board/level/CurrentDifficulty.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/draw/Screen.h"
#include "events/seven_streak/SevenStreakEventManager.h"
#include "events/seven_streak/SevenStreakEventSaveData.h"
#include "foundation/signals/GameFlowSignals.h"
#include "meta/scenes/MetaSceneManager.h"
#include "ui/framework/UIFrameHelper.h"

ENGINE_COMPONENT(CameraManager);

void CameraManager::OnCreated() {
  Singleton::OnCreated();
  // An object that is not the singleton's instance must stop here, or it would replace the shared
  // cameras and listen to the signals as well.
  if (!IsInstance()) return;
  UIFrameHelper::BoardCamera = BoardCamera = boardCamera;
  MainCamera = mainCamera;
  Signals::Get<GameStateChanged>().AddListener(this, &CameraManager::OnGameStateChanged);
  Engine::Screen::Current().Changed.Add(this, &CameraManager::OnScreenChanged);
}

void CameraManager::OnDestroyed() {
  Signals::Get<GameStateChanged>().RemoveListener(this, &CameraManager::OnGameStateChanged);
  Singleton::OnDestroyed();
}

void CameraManager::OnGameStateChanged(GameState oldState, GameState newState) {
  if (newState == GameState::Menu) SetAllActive(false);
  // Only the step from the menu to gameplay sets up a level. Coming back to gameplay from another
  // state keeps the background as it is.
  if (oldState != GameState::Menu || newState != GameState::Gameplay) return;
  SetAllActive(true);
  ChooseBackground();
  if (CurrentDifficulty() == LevelDifficulty::CI) {
    boardBgImage->type = Engine::ImageType::Tiled;
    // SetAllActive has just turned the blur on, so this must come after it. The main camera and
    // the background canvas stay on, since no still takes their place.
    blurCameraSource->maxUpdateRate = 0;
    blurCameraSource->SetOn(false);
    blurCanvas->GetObject().SetActive(false);
  } else {
    // The image is shared by all levels, so the tiling of an earlier CI level has to be undone.
    boardBgImage->type = Engine::ImageType::Simple;
    TakeBlur();
  }
}

void CameraManager::SetAllActive(bool isActive) {
  // A routine still waiting for its capture would otherwise turn the main camera and the
  // background off after this call.
  _settling.Stop();
  for (const auto& camera : {boardCamera, blurCamera, mainCamera}) camera->GetObject().SetActive(isActive);
  blurCanvas->GetObject().SetActive(isActive);
  boardBgCanvas->SetActive(isActive);
  blurCameraSource->SetOn(isActive);
}

void CameraManager::ChooseBackground() {
  // The images are kept between levels. Hiding them all first keeps leftovers away when this level
  // shows fewer or none.
  for (const auto& image : _additionalBgImages) image->GetObject().SetActive(false);
  const auto& scenes = MetaSceneManager::Instance();
  if (!scenes) {
    Log::Error("MetaSceneManager Instance was null on CameraManager.OnGameStateChanged !");
    boardBgImage->sprite = boardBgSpriteInCaseOfNull;
    return;
  }
  const auto& streak = SevenStreakEventManager::Instance();
  if (!streak || SevenStreakEventSaveData::state != SevenStreakEventState::Joined) {
    boardBgImage->sprite = scenes->GetCurrentMetaSceneInGameBackgroundSprite();
    return;
  }
  boardBgImage->sprite = streak->sevenStreakInGamePlayBackgroundSprite;
  for (std::size_t i = 0; i < streak->additionalBackgroundImageInformations.size(); ++i)
    ShowAdditional(i, streak->additionalBackgroundImageInformations[i]);
}

void CameraManager::ShowAdditional(std::size_t index, const AdditionalBackgroundImageInformation& information) {
  // The caller counts up from 0, so a missing index equals the size and one new copy is enough.
  if (index >= _additionalBgImages.size()) {
    Object& made = additionalBgImageTemplate->GetObject().Copy(boardBgImage->GetObject().Parent());
    _additionalBgImages.emplace_back(made.Get<AdditionalBgImage>());
  }
  const AdditionalBgImage& shown = *_additionalBgImages[index];
  shown.Image().sprite = information.sprite;
  shown.GetObject().SetLayer(information.layer);
  Engine::RectTransform& rect = shown.RectTransform();
  rect.SetAnchors(information.anchorMin, information.anchorMax);
  rect.SetPivot(information.pivot);
  rect.SetSizeDelta(information.sizeDelta);
  rect.SetAnchoredPosition(information.anchoredPosition);
  rect.SetLocalScale(1);
  const Vec3 place = rect.LocalPosition();
  // Only the depth is cleared; x and y are the result of the anchors and the position set above.
  rect.SetLocalPosition({place.x, place.y, 0});
  shown.GetObject().SetActive(true);
}

// The captured background only fits the window size at which it was taken.
void CameraManager::OnScreenChanged() {
  // The blur canvas is off in the menu and on CI levels, where there is no still to replace.
  if (!blurCanvas->GetObject().IsActive()) return;
  blurCameraSource->SetOn(false);  // so that the next capture happens at once
  // SettleBlur has turned off the main camera and the background canvas, and both must be drawn
  // again for the new capture.
  SetAllActive(true);
  TakeBlur();
}

void CameraManager::TakeBlur() {
  blurCameraSource->maxUpdateRate = 1;
  // The routine is kept so that SetAllActive can stop it.
  _settling = StartRoutine(SettleBlur());
}

Engine::Task<> CameraManager::SettleBlur() {
  co_await Engine::NextFrame();
  co_await Engine::NextFrame();
  // No frame is drawn while the pages of a large window are being read.
  co_await Engine::Until([this] { return blurCameraSource->HasCopy(); });
  // The source stops updating only once it has a copy. The main camera and the canvas must stay on
  // until then, as they supply the picture.
  blurCameraSource->maxUpdateRate = 0;
  blurCameraSource->SetOn(false);
  mainCamera->GetObject().SetActive(false);
  boardBgCanvas->SetActive(false);
}
