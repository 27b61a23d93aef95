#include "ui/popups/BeginDragDispatcher.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(BeginDragDispatcher);
