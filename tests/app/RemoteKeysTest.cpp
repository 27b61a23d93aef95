/*
 * Compares the remote configuration keys that the game declares with a fixed list of their types,
 * names and default values. A template walks the description of a configuration class and turns
 * each member into a line of the same form as the list. The test collects the lines of four
 * classes and compares them with the list without regard to order. A key that is added, removed,
 * renamed or given another type or default therefore fails until the list is changed too.
 */
#include "engine/base/Text.h"
#include "engine/data/Record.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/config/ThemeRemoteSettings.h"
#include "sdk/core/remote_config/AdapterRemoteConfigs.h"
#include "support/GameTest.h"

namespace {

// The remote config service relies on these names, types and default values.
constexpr std::string_view Keys = R"(string LevelOrder = DL1,DL2,DL3,...,DL649,DL650
string LevelOverrideConfig = []
int NormalDifficultyCoinReward = 10
int HardDifficultyCoinReward = 50
int VeryHardDifficultyCoinReward = 100
int MinAcceptedBasicPieceLinkCount = 3
int RocketMinRequirement = 5
int BombMinRequirement = 8
int BlasterMinRequirement = 11
bool AreSpecialPiecesLinkable = false
bool LinkInstantDestroy = false
bool LongLinkVfx = false
bool LinkAoeActive = false
bool IsUnlinkRadiusAmplified = false
bool IsLinkCancelOnReturnToFirstActive = false
bool IsLinkCancelOnlyForOuterCells = false
bool IsRecursiveLinkActive = true
bool RainbowBlasterIsActive = true
float LinkRadiusAmplifier = 0
float UnLinkPieceCoverageRadius = 0.15
float UnLinkPieceCoverageRadiusForFirstPiece = 0.25
float LinkCancelRadiusForOuterBorders = 2.5
int SmartLinkNonDiagonalAngleWeight = 15
bool PlayOnRocketSmartSpawn = true
bool PropellerSmartSpawn = true
bool SingleHitBlasterBombCombo = true
bool ColorBlasterBasicSideDamage = true
bool MultipleGoldGainPerHitActive = true
int PlayOnRocketSmartSpawnPercent = 80
bool rocketUseSmartSpawn = false
bool ComboConsumesAllSpecials = false
bool BombExplosionNerfActive = false
bool AboveObstacleHasHigherPriority = false
int RocketGoldGainPerHit = 1
int BombGoldGainPerHit = 3
int PropellerGoldGainPerHit = 5
int ColorBlasterGoldGainPerHit = 3
int PropellerUnlockLevel = 10
int PropellerSpawnLinkCount = 0
int PropellerSpawnScore = 5
int PropellerTutorialSpawnScore = 2
int BarFillConstant = 5
int PropellerSpawnPoint = 1
int RocketSpawnPoint = 1
int BombSpawnPoint = 1
int ColorBlasterSpawnPoint = 1
int PropellerBlasterComboType = 1
bool PropellerSpawnBasicFill = false
bool WeakPropellerIsActive = false
bool WeakPropellerBigDoubleCombo = false
bool TriplePropellerIsActive = false
bool TripleWeakPropellerIsActive = false
int InGamePlaneTooltipMaxLevel = 100
int RocketSpawnerPriorityNerfThreshold = 3
int BoosterRocketUnlockLevel = 11
int BoosterBombUnlockLevel = 11
int BoosterColorBlasterUnlockLevel = 11
int TileBreakerUnlockLevel = 12
int RowBreakerUnlockLevel = 15
int ColumnBreakerUnlockLevel = 17
int TileBreakerUnlockCount = 4
int RowBreakerUnlockCount = 4
int ColumnBreakerUnlockCount = 4
bool FreeBoostersAtUnlock = false
int RocketBoosterPurchaseAmount = 3
int BombBoosterPurchaseAmount = 3
int ColorBlasterBoosterPurchaseAmount = 3
int RocketBoosterPurchaseCost = 900
int BombBoosterPurchaseCost = 1500
int ColorBlasterBoosterPurchaseCost = 1900
int TileBreakerPurchaseAmount = 3
int RowBreakerPurchaseAmount = 3
int ColumnBreakerPurchaseAmount = 3
int TileBreakerPurchaseCost = 1900
int RowBreakerPurchaseCost = 3900
int ColumnBreakerPurchaseCost = 3900
int WinStreakUnlockLevel = 25
int MaxWinStreakCount = 3
int[] WinStreak1RewardTypes = 2
int[] WinStreak2RewardTypes = 2,3
int[] WinStreak3RewardTypes = 2,3,4
int[] WinStreak1RewardCounts = 1
int[] WinStreak2RewardCounts = 1,1
int[] WinStreak3RewardCounts = 1,1,1
int[] MoveGoldPurchaseCosts = 900,1900,2900,3900,4900
int[] MoveGoldPurchaseAmounts = 5,5,5,5,5
string MoveGoldPurchaseSpecials = 0,1,1_2,2_3,3_3
int MaximumPlayOnInsistCount = 2
bool ConsecutiveFailBonusMoveActive = true
int ConsecutiveFailBonusMoveLevel = 1
int ConsecutiveFailBonusMoveActiveFail = 5
int ConsecutiveFailBonusMoveCount = 5
int ConsecutiveFailBonusMoveMax = 30
bool FreeFirstPlayOnActive = false
bool FreeFirstPlayOnForceTutorial = false
int FreeFirstPlayOnMaxLevel = 50
int RewardedMoveADLimit = 0
int RewardedMoveADInterval = 0
int RewardedMoveADMoveCount = 3
int LastMovesWarningCount = 0
int EndLevelCoinState = 0
int TapToSkipTapCount = 1
int TapToSkipActivationLevel = 2
int TapToSkipOffLevel = 15
bool useDynamicMoveUI = true
bool OnBoardNewLevelElementTutorialActive = true
bool TargetMoveReminderTutorialsActive = true
bool ElementLandingTutorial = false
bool FewBasicParticlesActive = false
bool VariableBasicPieceDestroyAnimsActive = false
int TargetMoveReminderTutorialsMinLevel = 11
int TargetMoveReminderTutorialsMaxLevel = 20
int TargetMoveReminderTutorialsMaxMove = 10
int HintLoadingScreenActiveLevel = 5
int HintLoadingScreenImpressionRate = 5
int HintLoadingScreenLevelLimit = 40
bool FbLoginBannerForceShow = false
bool FbFriendsBannerForceShow = false
int FbLoginBannerMinLevel = 11
int MoveBasicPieceProgressionReward = 5
int MoveSpecialPieceProgressionReward = 1
int MoveBreakWithSpecialReward = 10
int UsernameChangeCount = 1
int PerformanceMinFPS = 40
bool IsReportingActive = false
int TargetFrameRate = 60
int InitialGoldAmount = 1000
string MinimumVersion =
string AdminUserIds =
string AdminAdvertisingIds =
int ThemeId = 0
string NarrativeConfiguration = 0-2
string IAPInfoConfig =
string ABTestConfig1 =
string ABTestConfig2 =
string ABTestConfig3 =
string ABTestConfig4 =
string ABTestConfig5 =
string ABTestConfig6 =
string ABTestConfig7 =
string ABTestConfig8 =
string ABTestConfig9 =
string ABTestConfig10 =)";

// Appends one line for each described member of T, such as "int ThemeId = 0". The value is read
// from the member as it is now, so the result shows defaults just as long as nothing has changed
// the configuration before.
template <class T>
void Describe(std::vector<std::string>& lines) {
  // A member of a type that is not in this table makes the lookup with at() below throw, so a key
  // of a new kind needs an entry here first.
  static const std::map<std::type_index, std::string> types{{typeid(bool), "bool"},
                                                            {typeid(int), "int"},
                                                            {typeid(float), "float"},
                                                            {typeid(std::string), "string"},
                                                            {typeid(std::vector<int>), "int[]"}};
  for (const Engine::RecordMember& key : Engine::DescriptionOf<T>().Members) {
    const Engine::JsonValue json = Engine::WriteValue(*key.Type, key.In());
    // A text is taken without its JSON quotes, so that it reads like the value a person would
    // enter; other values are written as JSON.
    std::string value = json.AsText() ? *json.AsText() : ToText(json);
    // A list loses its brackets: [2,3] becomes 2,3. The type at the start of the line still tells
    // it from a text with commas.
    if (json.IsList()) value = value.substr(1, value.size() - 2);
    // A value of more than 100 characters is cut to its first and last 12. For LevelOrder these
    // are "DL1,DL2,DL3," and ",DL649,DL650", which with the dots between them give the first row
    // of the list. For so long a value, the row covers its two ends.
    if (value.size() > 100) value = value.substr(0, 12) + "..." + value.substr(value.size() - 12);
    // An empty value gets no space after the equals sign, because the rows in the list end there,
    // as in "string MinimumVersion =".
    lines.push_back(types.at(*key.Type->Type) + " " + key.Name + " =" + (value.empty() ? "" : " ") + value);
  }
}

// Adds nothing to its base; it gives the test a name of its own.
class RemoteKeysTest : public GameTest {};

TEST_F(RemoteKeysTest, NamesTypesAndDefaultsAreUnchanged) {
  std::vector<std::string> lines;
  Describe<RemoteConfigs>(lines);
  Describe<ThemeRemoteSettings>(lines);
  Describe<StoreRemoteConfigs>(lines);
  Describe<ABRemoteConfigs>(lines);
  const auto expected = Engine::Split(Keys, '\n');
  // The matcher pairs each line with one row of the list, so a key that two classes declare would
  // be noticed as well. The order is left open, since the rows need not follow the order of the
  // classes or of their members.
  EXPECT_THAT(lines, testing::UnorderedElementsAreArray(expected.begin(), expected.end()));
}

}  // namespace
