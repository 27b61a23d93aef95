#include "analytics/TallymetricEventHelper.h"

#include "engine/base/Text.h"
#include "foundation/enums/EnumExtensions.h"
#include "sdk/core/MarketingSDK.h"

using Game::Enum::ToStringFast;

void TallymetricEventHelper::SendDiffEvent(DiffItemId itemId, DiffItemType itemType, std::int64_t itemAmount,
                                           DiffReason reason, DiffReasonAction reasonAction, std::int64_t lastValue,
                                           DiffType diffType, const std::string& reasonId,
                                           std::optional<std::int64_t> reasonStep, const std::string& reasonEventUuid,
                                           const std::string& transactionId) {
  MarketingSDK::Tallymetric().SendDiffEvent(ToStringFast(itemId), ToStringFast(itemType), itemAmount,
                                            ToStringFast(reason), ToStringFast(reasonAction), lastValue, diffType,
                                            Engine::ToSnakeCase(reasonId), reasonStep, reasonEventUuid, transactionId);
}

std::optional<std::string> TallymetricEventHelper::ToSnakeCase(std::string_view input) {
  return input.empty() ? std::nullopt : std::optional(Engine::ToSnakeCase(input));
}

// STAND-IN: these operations send nothing yet.
void TallymetricEventHelper::Initialize() {}
void TallymetricEventHelper::SetKnotwellUserData() {}
void TallymetricEventHelper::SetUserData(std::shared_ptr<TallymetricData::UserData>, std::shared_ptr<TallymetricData::UserDataLite>) {}
void TallymetricEventHelper::UpdateUserDataGold(std::int64_t) {}
void TallymetricEventHelper::UpdateUserDataStar(int) {}
void TallymetricEventHelper::UpdateUserDataHealth() {}
void TallymetricEventHelper::UpdateUserDataLevel(int) {}
void TallymetricEventHelper::UpdateUserDataExperience(int) {}
void TallymetricEventHelper::UpdateUserDataEndlessLeagueInfo() {}
void TallymetricEventHelper::CreateKnotwellData(LevelJoinType, const Level&) {}
void TallymetricEventHelper::AddCompletedTarget(int) {}
void TallymetricEventHelper::UseSuperPower(Game::Enum::SuperPowerType) {}
void TallymetricEventHelper::AddLink(int) {}
void TallymetricEventHelper::CreatedSpecialPiece(Game::Enum::PieceType) {}
void TallymetricEventHelper::UsedSpecialPiece(Game::Enum::PieceType) {}
void TallymetricEventHelper::AddSpecialLink(Game::SpecialPiece::SpecialComboPieceType, int, bool) {}
void TallymetricEventHelper::BuyExtraMove(int) {}
void TallymetricEventHelper::CreatePlane() {}
void TallymetricEventHelper::UsePlane() {}
void TallymetricEventHelper::SetBoosterUsed(Game::Enum::BoosterType) {}
void TallymetricEventHelper::SendKnotwellData(const Level&, ResultStatus) {}
void TallymetricEventHelper::SendLevelEvent(ProgressType) {}
void TallymetricEventHelper::SendClickEvent(const std::string&, const std::string&) {}
void TallymetricEventHelper::SendNotificationConsentEvent(ConsentResult, const std::string&) {}
void TallymetricEventHelper::SendGameEventEvent(std::int64_t, GameEventType, std::int64_t, GameEventJoinType, std::int64_t, MissionStatus, const std::string&, std::int64_t, std::int64_t, std::optional<Engine::DateTime>, const std::string&, const std::optional<std::vector<std::string>>&) {}
void TallymetricEventHelper::SendEventJoinEvent(std::int64_t, GameEventJoinType, GameEventType) {}
void TallymetricEventHelper::SendSocialEvent(const std::string&, const std::string&, const std::string&, const std::string&) {}
void TallymetricEventHelper::SendTutorialEvent(TutorialStep, int, const std::string&) {}
void TallymetricEventHelper::SendUpgradeEvent(ProgressionType, std::int64_t, std::int64_t, UpgradeType) {}
void TallymetricEventHelper::SendErrorEvent(const std::string&, const TallymetricData::ErrorMessageData&) {}
void TallymetricEventHelper::SendBundleJoinEvent(const std::string&, BundleType, const std::string&, const std::string&, const std::vector<TallymetricData::IAPItemData>&, const std::string&) {}
void TallymetricEventHelper::SendUserTagEvent(const std::string&) {}
void TallymetricEventHelper::SendEndlessLeagueLogEvent(const std::string&, int, int, int) {}
void TallymetricEventHelper::SendTeamEventData(const TallymetricData::SocialData&) {}
void TallymetricEventHelper::SendNativeSoundStatus(bool) {}
