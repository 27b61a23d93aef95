/*
 * Registers BeginDragDispatcher as an engine component; the header holds its behaviour.
 */
#include "ui/popups/BeginDragDispatcher.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(BeginDragDispatcher);
