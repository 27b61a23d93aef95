#pragma once
#include <vector>

#include "engine/canvas/Image.h"
#include "engine/skeleton/Timeline.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

// The root of the opening cut scene: fades in from black and plays its timeline.
class CutSceneController : public Component {
 public:
  Ref<Engine::Image> fadeImage;
  Ref<Engine::Timeline> timeline;
  Ref<Object> firstScene;

  Event<> OnPlayableFinished;

  void Play();
  void Stop();  // without raising OnPlayableFinished

 private:
  Engine::Tween _playing;

  BOOST_DESCRIBE_CLASS(CutSceneController, (Component), (fadeImage, timeline, firstScene), (), ())
};

// Plays a cut scene that is built from child scenes. Its operations are bound to events of that cut scene's template.
class CutsceneManager : public Component {
 public:
  Ref<Object> cutscene, sceneChangerContainer;
  Ref<Engine::Timeline> sceneChanger;
  std::vector<Ref<Engine::Timeline>> childScenes;
  std::vector<Ref<Object>> childScenesGO;

  void StartCutscene();
  void StopCutscene();
  void ResetScenes();
  void CompleteCutscene();

  BOOST_DESCRIBE_CLASS(CutsceneManager, (Component),
                       (cutscene, sceneChangerContainer, sceneChanger, childScenes, childScenesGO, StartCutscene,
                        StopCutscene, ResetScenes, CompleteCutscene),
                       (), ())
};
