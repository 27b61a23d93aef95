/*
 * Runs the timelines of cut scenes. CutSceneController chains a short wait, the timeline and a
 * final event in one tween sequence, so killing that sequence in Stop is what keeps the event from
 * being raised. CutsceneManager switches objects on and off around its sceneChanger timeline and
 * leaves some steps to the next frame.
 */
#include "meta/scenes/cutscene/CutSceneController.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"

ENGINE_COMPONENT(CutSceneController);
ENGINE_COMPONENT(CutsceneManager);

void CutSceneController::Play() {
  firstScene->SetActive(true);
  fadeImage->color = {0, 0, 0, 1};
  Engine::Tweens::Fade(*fadeImage, 0, 1.5f);
  _playing.Kill();
  _playing = Engine::Tweens::NewSequence()
                 .AppendInterval(0.333f)
                 .AppendCall(this, [this] { timeline->Play(); })
                 .AppendInterval(timeline->Duration())
                 .OnComplete(this, [this] { OnPlayableFinished.Raise(); });
}

void CutSceneController::Stop() {
  _playing.Kill();
  timeline->Stop();
}

void CutsceneManager::StartCutscene() {
  cutscene->SetActive(true);
  sceneChangerContainer->SetActive(true);
  StartRoutine([this]() -> Engine::Task<> {
    co_await Engine::NextFrame();
    sceneChanger->Play();
  });
}

void CutsceneManager::StopCutscene() {
  sceneChanger->Stop();
  StartRoutine([this]() -> Engine::Task<> {
    co_await Engine::NextFrame();
    ResetScenes();
  });
  sceneChangerContainer->SetActive(false);
}

void CutsceneManager::ResetScenes() {
  for (const Ref<Engine::Timeline>& scene : childScenes) {
    scene->SetTime(0);
    scene->Stop();
  }
}

void CutsceneManager::CompleteCutscene() {
  sceneChanger->Stop();
  // The objects stay for 5 more seconds after the timeline has stopped, then go for good.
  Engine::Tweens::Call(5, this, [this] {
    cutscene->SetActive(false);
    cutscene->DestroyNow();
  });
}
