#include "sdk/core/consent/DataCollectionManager.h"

#include "engine/objects/Routine.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

static const SaveDefinitionClass<DataCollectionSave> saved;

void DataCollectionManager::Initialize() {
  // Nobody listens yet while the managers are being made.
  Engine::PostToMain([manager = Engine::Ref<DataCollectionManager>(this)] {
    if (manager) manager->Finish();
  });
}

void DataCollectionManager::Finish() {
  if (std::exchange(_isFinished, true)) return;
  if (DataCollectionSave::ConsentStatus == GDPRConsentStatus::None) {
    DataCollectionSave::ConsentStatus = GDPRConsentStatus::NotRequired;
    SaveManager::SaveClassAtFrameEnd<DataCollectionSave>();
    OnConsentStatusChanged.Raise(GDPRConsentStatus::NotRequired);
  }
  OnATTDialogResult.Raise(ATTStatus::NotAvailable);
  OnFinished.Raise();
}
