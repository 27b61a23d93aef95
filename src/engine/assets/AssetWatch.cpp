/*
 * Polls templates and the atlas from the loop's queue phase, at most once per second of real time,
 * and has graphics redrawn after an art change.
 */
#include "engine/assets/AssetWatch.h"

#include "engine/assets/Templates.h"
#include "engine/canvas/Graphic.h"
#include "engine/draw/Atlas.h"
#include "engine/objects/Objects.h"

namespace Engine {

AssetWatch::AssetWatch(Loop& loop) : Service(loop) { loop.In(Phase::Queue).Add(this, &AssetWatch::Check); }

void AssetWatch::Check() {
  if (Time::Real() < _nextCheck) return;
  _nextCheck = Time::Real() + 1;
  Templates::Current().ReloadIfChanged();
  if (!Atlas::Get().ReloadIfChanged()) return;
  // Graphics are marked for layout as well as for redrawing, since new art may differ in size.
  for (Graphic* graphic : Objects::Current().Root().GetAllInChildren<Graphic>(true)) {
    graphic->MarkForRedraw();
    graphic->MarkForLayout();
  }
  Log::Info("The art has changed and is read again");
}

}  // namespace Engine
