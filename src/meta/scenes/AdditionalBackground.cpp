/*
 * Registers the two background components and turns a changed property into a
 * MetaSceneTaskInformationChanged signal.
 */
#include "meta/scenes/AdditionalBackground.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/MetaSceneSignals.h"

ENGINE_COMPONENT(AdditionalBackground);
ENGINE_COMPONENT(MetaSceneAdditionalBgImage);

void AdditionalBackground::OnPropertyChanged() const { Signals::Get<MetaSceneTaskInformationChanged>().Dispatch(); }
