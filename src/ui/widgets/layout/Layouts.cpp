/*
 * Registers the three layout component classes with the engine.
 */
#include "engine/assets/RegisterComponent.h"
#include "ui/widgets/layout/CustomLayoutGroup.h"

ENGINE_COMPONENT(CustomLayoutGroup);
ENGINE_COMPONENT(CustomGridLayout);
ENGINE_COMPONENT(BasicVerticalLayoutAndSizeFitter);
