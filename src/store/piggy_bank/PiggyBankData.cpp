/*
 * Keeps the piggy bank's gold both as one capped amount and as a share per device, so that merged
 * saves of several devices can be added up. Add raises the amount, this device's share and its
 * running total together. RemoveJar moves the shares to the paid ones, and OnRestored compares the
 * total with both to find gold that a merge left out.
 */
#include "store/piggy_bank/PiggyBankData.h"

#include <algorithm>

#include "engine/data/Bytes.h"
#include "engine/data/Hash.h"
#include "engine/data/Record.h"
#include "foundation/economy/CappedSum.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

static const RemoteConfigDefinitionClass<PiggyBankRemoteConfig> piggyBankSettings;
static const SaveDefinitionClass<PiggyBankSaveData> piggyBankSave(SaveFieldType::Synced);

std::optional<PiggyBankRemoteData> PiggyBankRemoteConfig::PiggyBankRemoteData() {
  std::optional<::PiggyBankRemoteData> data;
  std::string error;
  Engine::ReadJson(PiggyBankDataJson, data, error);
  return data;
}

void PiggyBankSaveItem::Add(int gold, int& added) {
  // With a capacity of 3000 and 2900 inside, 500 gold adds 100. The outer max gives 0 when the
  // capacity has been lowered below the content.
  added = std::max(std::min(gold, breakableAmountMax - amount), 0);
  std::string& device = PiggyBankSaveData::DeviceName;
  if (device.empty()) device = Engine::ToHex(Engine::RandomBytes(8));
  if (amountsByDevice.empty() && amount > 0) amountsByDevice[""] = amount;  // saved up with an older build
  int& saved = PiggyBankSaveData::SavedByDevice;
  // This must come before the share grows, or CountedOf would already contain the added gold and
  // it would count twice.
  saved = CappedSum(std::max(saved, PiggyBankSaveData::CountedOf(device)), added);
  amountsByDevice[device] += added;
  SetAmount(amount + added);
}

void PiggyBankSaveItem::AddUpDevices() {
  int sum = 0;
  for (const auto& [device, gold] : amountsByDevice) sum = CappedSum(sum, gold);
  // Shares of 1000 and 1500 give 2500, up to the capacity; an amount that is already higher stays.
  SetAmount(std::max(amount, std::min(sum, breakableAmountMax)));
}

int PiggyBankSaveData::CountedOf(const std::string& device) {
  const auto in = [&device](const std::map<std::string, int>& amounts) {
    const auto found = amounts.find(device);
    return found == amounts.end() ? 0 : found->second;
  };
  return CappedSum(in(PaidByDevice), piggyBankSaveItem ? in(piggyBankSaveItem->amountsByDevice) : 0);
}

void PiggyBankSaveData::RemoveJar() {
  if (!piggyBankSaveItem) return;
  // The shares move from the jar to the paid ones, so CountedOf gives the same result before and
  // after.
  for (const auto& [device, gold] : piggyBankSaveItem->amountsByDevice)
    PaidByDevice[device] = CappedSum(PaidByDevice[device], gold);
  piggyBankSaveItem.reset();
}

void PiggyBankSaveData::OnRestored() {
  if (!piggyBankSaveItem) return;
  piggyBankSaveItem->AddUpDevices();
  // What this device has saved up while another one bought the jar goes into the next one.
  if (const int left = SavedByDevice - CountedOf(DeviceName); left > 0) {
    // Add puts back what fits. With 800 saved and 500 counted, 300 are left; without the
    // subtraction the total would become 1100 and the next restore would find 300 again.
    SavedByDevice -= left;
    int added = 0;
    piggyBankSaveItem->Add(left, added);
  }
  SaveManager::SaveClassAtFrameEnd<PiggyBankSaveData>();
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
