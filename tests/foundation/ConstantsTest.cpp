/*
 * Checks the values that the game takes from assets, remote settings and defaults, and what
 * happens when one of them is missing or out of range. Constants are read through a manager that
 * must be added to an object first, and the avatar tests also compare the logged errors with the
 * calls that caused them.
 */
#include "engine/objects/Object.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/Constants.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/constants/ProfileFrameConstants.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/profiles/AvatarManager.h"
#include "foundation/records/BackendRecords.h"
#include "support/AssetFolder.h"
#include "support/GameTest.h"

using testing::ElementsAre;

namespace {

class ConstantsTest : public GameTest {};

TEST_F(ConstantsTest, AllAssetsAreThereAndReadable) {
  // Adding the manager has to come first, as the constants below are reached through it.
  Object::New("constants").Add<ConstantsManager>();
  const auto& animations = ConstantsManager::UIAnimationConstants();
  EXPECT_EQ(animations.mainMenuMoveAnimationDuration, 0.35f);  // the struct's default
  EXPECT_EQ(animations.tileBreakerShiftDelay, 0.2f);           // from the asset
  EXPECT_FLOAT_EQ(animations.propellerGenerationAnimationCurve.At(0.6f), 1.15f);
  EXPECT_FLOAT_EQ(animations.mainMenuOutAnimationCurve.At(0.5f), 0.25f);
  EXPECT_FLOAT_EQ(ConstantsManager::ParticleConstants().pieceLinkedScaleTweenTimeScale.At(0.5f), 1.4f);
  EXPECT_EQ(ConstantsManager::ProfileFrameConstants().profileFrameBorderSpritesDictionary.size(), 6u);
}

TEST_F(ConstantsTest, TheRemoteLinkAmplifierIsClamped) {
  using namespace Game::Common::Constants;
  // The remote value is a percentage with limits at both ends: 10 gives 0.1, but 25 is held at
  // 0.20992 instead of 0.25, and -3 at 0.
  for (const auto& [remote, amplifier] : std::map<float, float>{{25, 0.20992f}, {-3, 0}, {10, 0.1f}, {0, 0}}) {
    RemoteConfigs::LinkRadiusAmplifier = remote;
    // A changed remote value reaches the amplifier through this call, so it is repeated for each
    // value.
    InitWithConfiguration();
    EXPECT_FLOAT_EQ(LinkCoverageAmplifier, amplifier);
  }
}

TEST_F(ConstantsTest, DiffInfosAreEqualOnlyIfAllFieldsAre) {
  const DiffInfo info{DiffReason::level_end, DiffReasonAction::complete_level};
  EXPECT_EQ(info, (DiffInfo{DiffReason::level_end, DiffReasonAction::complete_level, ""}));
  // The last field is unset by default, and an explicit 0 is not the same as unset. The empty text
  // above does equal its default.
  EXPECT_NE(info, (DiffInfo{DiffReason::level_end, DiffReasonAction::complete_level, "", 0}));
}

TEST_F(ConstantsTest, ADefaultBackendStatusFormatsAsText) {
  // The code -1 keeps a status that was never filled in apart from an answer with code 0.
  EXPECT_EQ(Game::Common::BackendStatusMessage().ToString(), "StatusCode : -1, StatusMsg : , Available : False");
}

TEST_F(ConstantsTest, AvatarsLoadAndInvalidIndicesLogErrors) {
  using Brivanta::Utility::GenericUtilities::AvatarManager;
  const int count = AvatarManager::GetAvatarSpriteCount();
  EXPECT_GT(count, 0);
  EXPECT_TRUE(AvatarManager::GetRandomAvatarSprite());
  EXPECT_FALSE(AvatarManager::GetAvatarSprite(-1));
  // Valid indices run from 0 to count - 1, so both neighbours of that range are tried. The second
  // error is matched loosely because its text depends on how many avatars the asset has.
  EXPECT_FALSE(AvatarManager::GetAvatarSprite(count));
  EXPECT_THAT(TakeErrors(), ElementsAre("\"-1\" is outside the \"avatarSprites\" length.", testing::_));
}

TEST_F(ConstantsTest, WithoutTheirAssetThereAreNoAvatars) {
  using Brivanta::Utility::GenericUtilities::AvatarManager;
  const AssetFolder empty;
  EXPECT_EQ(AvatarManager::GetAvatarSpriteCount(), 0);
  EXPECT_FALSE(AvatarManager::GetRandomAvatarSprite());
  // The two calls together log a single error, and neither of them fails.
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("is empty")));
}

}  // namespace
