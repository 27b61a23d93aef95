#include "meta/scenes/dialogue/Dialogue.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/MetaSceneSignals.h"

namespace Game::MetaScene::DialogueSystem {

ENGINE_COMPONENT(Dialogue);

// The dialogue of a scene is played on its template, which is never active, so BeginPlay does not apply.
void Dialogue::Play(const MetaSceneItemPlayParams& params) {
  if (params.forceLastFrame || dialogue.empty()) return params.OnComplete();
  _onFinished = params.OnComplete;
  Signals::Get<DialogueSceneRequested>().Dispatch(this);
}

}  // namespace Game::MetaScene::DialogueSystem
