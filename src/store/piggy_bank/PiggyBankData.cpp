#include "store/piggy_bank/PiggyBankData.h"

#include <algorithm>

#include "engine/data/Record.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/save/SaveDefinitionClass.h"

static const RemoteConfigDefinitionClass<PiggyBankRemoteConfig> piggyBankSettings;
static const SaveDefinitionClass<PiggyBankSaveData> piggyBankSave(SaveFieldType::Synced);

std::optional<PiggyBankRemoteData> PiggyBankRemoteConfig::PiggyBankRemoteData() {
  std::optional<::PiggyBankRemoteData> data;
  std::string error;
  Engine::ReadJson(PiggyBankDataJson, data, error);
  return data;
}

void PiggyBankSaveItem::Add(int gold, int& added) {
  added = std::max(std::min(gold, breakableAmountMax - amount), 0);
  SetAmount(amount + added);
}

void PiggyBankSaveItem::SetAmount(int gold) {
  if (std::exchange(amount, gold) != gold) PropertyChanged.Raise("Amount");
}

void PiggyBankSaveItem::UpdateRemoteValues(const std::optional<PiggyBankRemoteData>& remoteData) {
  if (!remoteData) return;
  breakableAmountMin = remoteData->breakableMin;
  breakableAmountMax = remoteData->breakableMax;
  multiplier = remoteData->multiplier;
  rvRewardAmount = remoteData->rvRewardAmount;
}
