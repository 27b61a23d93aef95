/*
 * Checks the skeleton and animator files that ship with the game, rather than samples written for
 * a test. One test compares a table of figures with the loaded data. The other two list the asset
 * folders themselves, so a new file is covered without a change here. Skeletons are also played
 * from start to end in a renderer, which brings out faults that reading the data alone would not
 * show.
 */
#include <set>

#include "engine/assets/AssetFile.h"
#include "engine/base/Folders.h"
#include "engine/draw/Sprite.h"
#include "engine/objects/Object.h"
#include "engine/skeleton/AnimatorData.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "support/EngineTest.h"

using namespace Engine;

namespace {

// Gives the names under which Find looks the assets up: the folder and the slash after it are cut
// off, so "skeletons/bomb" becomes "bomb". Files in deeper folders would keep the rest of their
// path.
std::vector<std::string> NamesIn(const std::string& folder) {
  std::vector<std::string> names;
  for (const std::string& path : ListAssets(AssetRoot(), folder, ".json"))
    names.push_back(path.substr(folder.size() + 1));
  return names;
}

class SkeletonAssetsTest : public EngineTest {};

// Gameplay timing depends on the names and lengths of these clips.
TEST_F(SkeletonAssetsTest, SkeletonsHaveTheClipsSkinsAndBonesTheGameUses) {
  // The length is compared exactly, so it has to be written as the same decimal number as in the
  // file; 0.6f and a file's 0.6 round to the same float.
  struct Clip {
    const char* Name;
    float Seconds;
  };
  // What is listed must exist, but a figure may have more than is listed here. An empty list
  // checks nothing, so a figure whose clip changes its name or length needs its row changed
  // together with the code that plays it.
  const struct {
    const char* Figure;
    std::vector<Clip> Clips;
    std::vector<const char*> Skins, Bones;
  } wanted[] = {
      {"rocket-vertical", {{"Idle", 1}, {"InGameGeneration", 0.5f}, {"OnLevelStartGeneration", 0.6f}}, {}, {}},
      {"rocket-horizontal", {{"Idle", 1}, {"InGameGeneration", 0.5f}, {"OnLevelStartGeneration", 0.6f}}, {}, {}},
      {"bomb", {{"Idle", 1}, {"InGameGeneration", 0.5f}, {"OnLevelStartGeneration", 0.6f}}, {}, {}},
      {"bird", {{"Idle", 1}, {"Escape", 0.33f}, {"Dropping", 0.4f}}, {}, {}},
      {"large-bird", {{"Idle", 1.2f}, {"Escape", 0.65f}, {"Dropping", 0.4f}}, {}, {}},
      {"color-blaster",
       {{"Idle", 1},
        {"InGameGeneration", 0.5f},
        {"OnLevelStartGeneration", 0.6f},
        {"ColorBlasterRedExplosionStart", 1.1f},
        {"ColorBlasterRedExplosionLoop", 0.6f},
        {"ColorBlasterGreenExplosionStart", 1.1f},
        {"ColorBlasterGreenExplosionLoop", 0.6f},
        {"ColorBlasterBlueExplosionStart", 1.1f},
        {"ColorBlasterBlueExplosionLoop", 0.6f},
        {"ColorBlasterPurpleExplosionStart", 1.1f},
        {"ColorBlasterPurpleExplosionLoop", 0.6f},
        {"ColorBlasterYellowExplosionStart", 1.1f},
        {"ColorBlasterYellowExplosionLoop", 0.6f},
        {"ColorBlasterCoinExplosionStart", 1.1f},
        {"ColorBlasterCoinExplosionLoop", 0.6f},
        {"ColorBlasterColorBlasterExplosionStart", 1.1f},
        {"ColorBlasterColorBlasterExplosionLoop", 0.6f}},
       {"red", "green", "blue", "purple", "yellow", "gold", "colorful", "crimson"},
       {}},
      {"combo-bomb-with-bomb", {{"BombWithBomb", 1.25f}}, {}, {}},
      {"ticket-box", {{"TicketBoxJump", 0.6f}, {"CollectionItem", 1.4f}, {"Close", 0.5f}}, {}, {}},
      {"win-streak",
       {{"WinStreak1", 3.5f}, {"WinStreak2", 3.5f}, {"WinStreak3", 3.5f}},
       {},
       {"slot1", "slot2", "slot3"}},
      {"propeller", {{"IdleSelfLoopOnHp1", 1}, {"Idle", 0.8f}}, {"blue", "red"}, {}},
      {"combo-propeller-with-propeller", {{"PropellerCw", 1.2f}, {"PropellerCcw", 1.2f}}, {"blue", "red"}, {}},
      {"tile-breaker", {{"TileBreaker", 1.3f}}, {}, {}},
      {"combo-rocket-with-bomb", {{"RocketVerticalWithBomb", 0.65f}, {"RocketHorizontalWithBomb", 0.65f}}, {}, {}},
      {"road-block",
       {{"RoadBlockLeft", 0.4f}, {"RoadBlockRight", 0.4f}, {"RoadBlockUp", 0.4f}, {"RoadBlockDown", 0.4f}},
       {},
       {}},
      {"bubble-spawner", {{"Idle", 1.2f}}, {}, {}},
      {"bubble", {{"IdleSelfLoopOnHp1", 1}, {"IdleConditional", 1.2f}, {"BubbleSpawning", 2}}, {}, {}},
      {"paint-bucket", {{"Idle", 1.2f}}, {"red", "green", "blue", "purple", "yellow"}, {}},
      {"explosive-piece", {{"Idle", 1}, {"IdleOnHp2", 1}, {"TakeDamage2", 0.6f}}, {}, {}},
      {"bottle-holder", {{"BottleHolderBottleShake", 0.4f}}, {"green", "yellow", "blue", "red", "pink"}, {}},
      {"light-bulb", {{"Close", 0.3f}, {"TakeDamage2", 0.3f}}, {"red", "green", "blue", "purple", "yellow"}, {}},
      {"curtain-chain",
       {{"TakeDamage", 0.35f},
        {"TakeDamage2", 0.35f},
        {"TakeDamage3", 0.35f},
        {"TakeDamage4", 0.35f},
        {"TakeDamage5", 0.35f},
        {"TakeDamage6", 0.35f},
        {"TakeDamage7", 0.35f},
        {"Destroy", 0.7f},
        {"Destroy2", 0.7f},
        {"Destroy3", 0.7f},
        {"Destroy4", 0.7f},
        {"Destroy5", 0.7f},
        {"Destroy6", 0.7f},
        {"Destroy7", 0.7f}},
       {"green", "yellow", "blue", "red", "purple"},
       {"count0", "count6", "count5", "count4", "count3", "count2", "count"}},
      {"rocket-spawner",
       {{"Idle", 1.2f},
        {"IdleOnHp2", 1.2f},
        {"IdleOnHp3", 1.2f},
        {"TakeDamage3", 0.4f},
        {"TakeDamage2", 0.4f},
        {"Destroy", 0.5f}},
       {},
       {}},
      {"cloud-maker", {{"Idle", 1.2f}, {"IdleOnHp2", 1.2f}, {"IdleOnHp3", 1.2f}}, {}, {}},
      {"pie-oven", {{"TakeDamage", 1.2f}, {"CollectionItem", 1.2f}, {"OnClick", 0.3f}}, {}, {}},
      {"character-in-game",
       {{"Idle", 2}, {"Scared", 0.8f}, {"ScaredIdle", 1.5f}, {"Wave", 1.5f}, {"Win", 1.6f}, {"WinFromScared", 1.6f}},
       {},
       {}},
      {"success-character", {{"Initial", 1.5f}, {"Idle", 2}}, {}, {}},
      {"level-complete-logo", {{"Logo", 2.2f}}, {}, {}},
      {"breaking-heart", {{"Break", 1.2f}}, {}, {}},
      {"row-breaker-button", {{"Drive", 2.6f}}, {}, {}},
      {"row-breaker", {{"Drive", 1.8f}}, {}, {}},
      {"column-breaker", {{"Dive", 1}, {"Spin", 0.6f}}, {}, {}},
      {"propeller-meter", {{"Idle", 1.2f}, {"Generation", 1.5f}, {"Placement", 1}}, {"red", "blue"}, {}},
      {"chest-gold", {{"Entrance", 0.8f}, {"Idle", 1.5f}, {"Opening", 1.6f}}, {"default"}, {"Particle", "Root"}},
      {"chest-silver", {{"Entrance", 0.8f}, {"Idle", 1.5f}, {"Opening", 1.6f}}, {"default"}, {"Particle", "Root"}},
      {"chest-bronze", {{"Entrance", 0.8f}, {"Idle", 1.5f}, {"Opening", 1.6f}}, {"default"}, {"Particle", "Root"}},
      {"piggy", {{"Idle", 1.4f}, {"Break", 1}}, {}, {}},
      {"progressive-event", {{"Enter", 1.2f}, {"Idle", 3}}, {}, {"Blue"}},
      {"team-progressive-header", {{"Enter", 1.2f}, {"Idle", 2.4f}}, {}, {}},
      {"badge-race-header", {{"Enter", 1.6f}, {"Idle", 3}}, {}, {}},
  };
  for (const auto& want : wanted) {
    // A figure without a file does not end the test: Find logs an error and returns data without
    // clips, so each clip in the row is reported as a failure.
    const auto figure = SkeletonData::Find(want.Figure);
    for (const Clip& clip : want.Clips) {
      // Null for an unknown name, hence the test before the length is read. A missing clip and one
      // of the wrong length give the same message.
      const AnimationClip* found = figure->FindClip(clip.Name);
      EXPECT_TRUE(found && found->Duration == clip.Seconds) << want.Figure << " " << clip.Name;
    }
    for (const char* skin : want.Skins) EXPECT_TRUE(figure->FindSkin(skin)) << want.Figure << " " << skin;
    // Bones are found by index. Zero is a valid bone, and a negative number means that there is
    // none.
    for (const char* bone : want.Bones) EXPECT_GE(figure->FindBone(bone), 0) << want.Figure << " " << bone;
  }
}

// Plays each clip once per skin, since a skin can bring sprites of its own. One renderer serves
// all figures, so it also has to cope with changing from one skeleton to the next.
TEST_F(SkeletonAssetsTest, EveryClipRunsInEverySkinWithSpritesThatExist) {
  SkeletonRenderer& shown = Object::New("figure").Add<SkeletonRenderer>();
  for (const std::string& name : NamesIn("skeletons")) {
    const auto figure = SkeletonData::Find(name);
    for (const SkeletonData::Skin& skin : figure->Skins) {
      // The data comes before the skin, because the skin is looked up by name in the current data.
      shown.SetData(figure);
      shown.SetSkin(skin.Name);
      for (const AnimationClip& clip : figure->Clips) {
        // The callback holds a reference to this counter, so the entry may advance only inside
        // this round. The next Play replaces the entry, and a replaced one does not complete.
        int ends = 0;
        shown.Play(clip).OnComplete(&shown, [&ends] { ++ends; });
        // Build the meshes throughout the clip; a missing sprite logs an error.
        for (int i = 0; i <= 20; ++i) {
          // The first round advances by nothing, which applies the pose at time 0; Play alone does
          // not move the bones. The 20 steps after it make up the whole length: a clip of 1.2 s
          // moves on by 0.06 s each time.
          shown.Advance(i == 0 ? 0 : clip.Duration / 20);
          shown.Parts();
        }
        // Neither none nor two: the clip is not looped, and its end must be reported by the last
        // step at the latest.
        EXPECT_EQ(ends, 1) << name << " " << clip.Name;
      }
    }
  }
}

// Looks only at whether there are states at all; their clips and the ways between them are not
// checked here.
TEST_F(SkeletonAssetsTest, EveryAnimatorFileHasStates) {
  for (const std::string& name : NamesIn("animators")) EXPECT_FALSE(AnimatorData::Find(name)->States.empty()) << name;
}

}  // namespace
