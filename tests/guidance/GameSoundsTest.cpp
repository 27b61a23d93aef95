/*
 * Checks what a player hears, from single moves on a board to a whole game with its menus. Some
 * tests collect the names of audible clips frame by frame, while others record the mixed output
 * and compare its loudness. A log or a recording covers the time since it was last taken, so the
 * tests empty it before the part that they want to judge. Music is checked only after its fades
 * have had time to end.
 */
#include <algorithm>
#include <cmath>
#include <set>

#include "app/debug/autoplay/AutoPlayer.h"
#include "engine/assets/Templates.h"
#include "engine/data/EnumWords.h"
#include "engine/objects/Scenes.h"
#include "engine/sound/Sounds.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/tutorials/TutorialManager.h"
#include "player/GlobalSaveData.h"
#include "support/GameTest.h"
#include "support/LevelRows.h"
#include "support/PlayTest.h"
#include "support/WholeGameTest.h"

namespace {

// Collects the names of all clips that are audible in any frame.
class SoundLog : public Tracked {
 public:
  explicit SoundLog(Engine::Loop& world) {
    // Reads the audible clips in each frame, because a short effect may begin and end between two
    // checks of a test.
    world.In(Engine::Phase::Sound).Add(this, [this] {
      for (const Engine::SoundClip& clip : Engine::Sounds::Current().Audible()) _heard.insert(clip.Name());
    });
  }
  // Empties the log, so the next check sees only clips heard after this call.
  std::set<std::string> Take() { return std::exchange(_heard, {}); }

 private:
  std::set<std::string> _heard;
};

// Further clips are allowed, since a move can set off more sounds than the ones being tested.
auto Includes(std::vector<std::string> clips) { return testing::IsSupersetOf(clips); }

class LinkMixTest : public GameTest {};

TEST_F(LinkMixTest, TonesOfLongLinksAreHeardAndStayBelowABomb) {
  // Recording has to be on before the first sound, as peak reads the recorded samples.
  Engine::Sounds::Current().StartRecording();
  const AudioManager& audio = *Engine::Templates::Find("guidance/AudioManager")->Copy().Get<AudioManager>();
  // Runs half a second and returns the highest sample of that time, or 0 if nothing was recorded.
  const auto peak = [&] {
    World->Run(0.5);
    const std::vector<float> mix = Engine::Sounds::Current().TakeRecording();
    return mix.empty() ? 0 : *std::ranges::max_element(mix);
  };
  audio.SoundController->PlaySound(Game::Audio::AudioEnum::Bomb);
  const float bomb = peak();
  for (const int length : {3, 8, 15, 20, 30, 40}) {
    audio.LinkSoundController->PlayPitchingSound(length);
    // Tones have to lie between a quarter of the bomb's peak and the full peak. For a bomb at 0.8
    // that is between 0.2 and 0.8.
    EXPECT_THAT(peak(), testing::AllOf(testing::Gt(bomb / 4), testing::Lt(bomb))) << length;
  }
}

class BoardSoundsTest : public PlayTest {};

TEST_F(BoardSoundsTest, EveryKindOfMoveIsHeard) {
  Engine::Sounds::Current().isSilent = true;
  Engine::Templates::Find("guidance/AudioManager")->Copy();
  SoundLog log(*World);
  const struct {
    std::string Row;
    int LinkLength;  // from the left; 1 is a tap
    std::vector<std::string> Sounds;
  } cases[] = {
      {"G G G R Y B", 3, {"link-mod", "break-leaf"}},
      {"G G G G G B", 5, {"special-piece"}},
      {"G G G OB Y B", 3, {"break-wood"}},
      {"RH OS SB OH ORS Ba",
       1,
       {"rocketv2", "break-stone", "break-glass", "ticket-box-hit", "single-blip", "break-bulb"}},
      {"RH EP C LBu G_SC OI", 1, {"popcorn-burst", "break-paper", "light-on", "break-cloth", "freezer-jar-break"}},
      {"Bo G Y R Y B", 1, {"bomb"}},
      {"Pr G Y R Y B", 1, {"propeller-fly", "propeller-blue-rocket-hit"}},
      {"RB G Y R Y B", 1, {"color-blaster-start", "color-blaster-bg", "bomb"}},
      {"RH RV Y R Y B", 1, {"rocketv2"}},
      {"RH Bo Y R Y B", 1, {"bomb-rocket-combo", "rocketv2", "bomb"}},
      {"Bo Bo Y R Y B", 1, {"bomb-fuse", "bomb"}},
      {"Pr Bo Y R Y B", 1, {"propeller-fly", "bomb"}},
      {"RB RH Y R Y B", 1, {"color-blaster-start", "special-piece", "rocketv2"}},
      {"RB Pr Y R Y B", 1, {"color-blaster-start", "propeller-combo-rockets"}},
      {"RB RB Y R Y B", 1, {"color-blaster-start", "color-blaster-bg", "bomb"}},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.Row);
    // The row under test is the last one, which is row 0 of the board. The rows above supply
    // neighbours and pieces that fall.
    Start(LevelFromRows({"R R R B B B", "P P P Y Y Y", each.Row}, "900_G", "P:1,Y:1,B:1"));
    ASSERT_TRUE(Wait());
    // Sounds of the previous case must have ended before the log is emptied, or they would count
    // for this one.
    ASSERT_TRUE(World->RunUntil([] { return Engine::Sounds::Current().Audible().empty(); }, 4));
    log.Take();
    std::vector<Vec2Int> cells;
    // A length of 3 gives the cells (0,0), (1,0) and (2,0), and a length of 1 only the first cell.
    for (int x = 0; x < each.LinkLength; ++x) cells.push_back({x, 0});
    Player->Draw(cells);
    // Leaves time for sounds that come late, such as hits after a flight.
    World->Run(1.2);
    ASSERT_TRUE(Wait());
    EXPECT_THAT(log.Take(), Includes(each.Sounds));
  }
}

class GameSoundsTest : public WholeGameTest {
 protected:
  GameSoundsTest() { Engine::Sounds::Current().StartRecording(); }

  // The loop that plays once the fades have ended, or an empty text.
  std::string Music() {
    World->Run(1.3);
    std::string music;
    for (const Engine::SoundClip& clip : Engine::Sounds::Current().Audible())
      if (clip.Name().starts_with("music-")) music += clip.Name();
    return music;
  }
  // The level of the loudest 0.15 s in the coming seconds.
  double Decibels(double seconds) {
    // Discards what was recorded before the measured time.
    Engine::Sounds::Current().TakeRecording();
    World->Run(seconds);
    const std::vector<float> mix = Engine::Sounds::Current().TakeRecording();
    // 0.15 s at 44100 frames a second are 6615 frames, with two samples in each.
    constexpr std::size_t Window = 2 * 6'615;
    // The small start value keeps the logarithm finite. Complete silence gives about -161 dB.
    double sum = 0, most = 1e-12;
    for (std::size_t i = 0; i < mix.size(); ++i) {
      // Keeps a running sum of squares: the new sample is added and the one that leaves the window
      // is subtracted, so the window need not be summed again at each step.
      sum += std::pow(mix[i], 2) - (i < Window ? 0 : std::pow(mix[i - Window], 2));
      most = std::max(most, sum);
    }
    // Turns the mean square into decibels. A constant level of 0.1 has a mean square of 0.01,
    // which is -20 dB.
    return 10 * std::log10(most / Window);
  }
};

TEST_F(GameSoundsTest, TheFirstStartOpensALevelWithTheLevelMusic) {
  // With tutorials on, the first start goes straight into a level without a tap in the menu.
  TutorialManager::AreTutorialsDisabled = false;
  Engine::Scenes::Load(Engine::Scenes::Loading);
  ASSERT_TRUE(WaitFor(GameState::Gameplay));
  EXPECT_EQ(Music(), "music-level");
}

TEST_F(GameSoundsTest, ALevelIsHeardFromItsStartToItsRewards) {
  SoundLog log(*World);
  ASSERT_TRUE(Begin());
  EXPECT_EQ(Music(), "music-menu");
  GlobalSaveData::_playerGold = 10'000;
  ASSERT_TRUE(TapIntoLevel());
  EXPECT_EQ(Music(), "music-level");
  EXPECT_THAT(log.Take(), Includes({"button-click"}));

  Do("debug lose");
  ASSERT_TRUE(WaitFor("OutOfMovePanel"));
  // Running out of moves silences the music, and it must return after both a continue and a retry.
  EXPECT_EQ(Music(), "");
  EXPECT_THAT(log.Take(), Includes({"out-of-move-banner-in", "out-of-move-banner-out", "woosh"}));
  Do("tap OutOfMovePanel/continue");
  ASSERT_TRUE(WaitForTurn());
  EXPECT_EQ(Music(), "music-level") << "after a continue";

  Do("debug lose");
  // Closing the panel instead of continuing leads to the fail panel.
  Do("tap OutOfMovePanel/close");
  ASSERT_TRUE(WaitFor("GameFailPanel"));
  EXPECT_THAT(log.Take(), Includes({"soft-fail"}));
  Do("tap GameFailPanel/confirm");
  ASSERT_TRUE(WaitForTurn());
  EXPECT_EQ(Music(), "music-level") << "after a retry";

  // Gives the autoplayer enough moves to reach the goals.
  Do("debug moves 30");
  Do("autoplay");
  ASSERT_TRUE(WaitFor("GameSuccessPanel"));
  EXPECT_EQ(Music(), "");
  EXPECT_THAT(log.Take(), Includes({"link-mod", "mission-item-completed", "level-complete", "special-piece",
                                    "coin-single", "well-done-success"}));
  Do("tap GameSuccessPanel/continue");
  // The stars and the gold need time to appear and arrive before their sounds can be in the log.
  World->Run(3);
  EXPECT_EQ(Music(), "music-menu");
  EXPECT_THAT(log.Take(), Includes({"star-spawn", "star-gain", "star-reach", "gold-spawn"}));
}

TEST_F(GameSoundsTest, TheSwitchesHoldInALevelAndAfterARestart) {
  ASSERT_TRUE(Begin());
  for (const char* control : {"MenuPanel/options", "switches/music", "switches/sound", "MainMenuOptionsPopup/close"})
    Do(Format("tap {}", control));
  // The first pass tests the switches in the running game. It then ends the game, so the second
  // pass shows whether they were saved.
  for (int start = 0; start < 2; ++start) {
    SoundLog log(*World);
    if (start > 0) ASSERT_TRUE(Begin());
    ASSERT_TRUE(TapIntoLevel());
    // A move would normally be heard, so an empty log shows that the sound switch holds too.
    ASSERT_TRUE(AutoPlayer(*World).Move());
    ASSERT_TRUE(WaitForTurn());
    EXPECT_THAT(log.Take(), testing::IsEmpty()) << "start " << start;
    if (start == 0) Kill();
  }
  Do("tap settings");
  Do("tap BoardOptionsPopup/music");
  EXPECT_EQ(Music(), "music-level");
}

TEST_F(GameSoundsTest, EffectsStandOutFromTheMusic) {
  using Game::Audio::AudioEnum;
  ASSERT_TRUE(Begin());
  const double menuMusic = Decibels(8);
  ASSERT_TRUE(StartLevel());
  // Effects are compared with the louder of the two pieces of music.
  const double music = std::max(menuMusic, Decibels(8));
  // If the music were almost silent, the comparison below would prove nothing.
  EXPECT_GT(music, -32);
  // With the music off, the measured level is that of the effect alone.
  AudioManager::Instance()->MusicController->ToggleMute(true);
  // The second number is the lead in decibels, where 6 dB is about twice the amplitude. With music
  // at -25 dB the bomb has to exceed -19 dB.
  const std::pair<AudioEnum, double> cases[] = {
      {AudioEnum::LinkMod, 0}, {AudioEnum::Rocketv2, 2}, {AudioEnum::LevelComplete, 6}, {AudioEnum::Bomb, 6}};
  for (const auto& [id, lead] : cases) {
    AudioManager::Play(id);
    EXPECT_GT(Decibels(2.6), music + lead) << Engine::EnumName(id);
  }
}

TEST_F(GameSoundsTest, ALongerLinkSoundsLouder) {
  ASSERT_TRUE(Begin());
  AudioManager& audio = *AudioManager::Instance();
  audio.MusicController->ToggleMute(true);
  World->Run(0.5);
  // Lies below an audible tone but above the -161 dB of silence, so a missing first tone fails as
  // well.
  double before = -100;
  for (const int length : {2, 6, 11}) {
    Decibels(0.5);  // the last tone fades
    audio.LinkSoundController->PlayPitchingSound(length);
    // This time is shorter than the window, so the result comes out too low by nearly the same
    // amount for each length. The values can still be compared with each other.
    const double loudness = Decibels(0.1);
    EXPECT_GT(loudness, before) << length;
    before = loudness;
  }
}

TEST_F(GameSoundsTest, MusicStartsWhileEffectsTakeAllVoices) {
  ASSERT_TRUE(Begin());
  AudioManager& audio = *AudioManager::Instance();
  audio.MusicController->ToggleMute(true);
  // Plays on the source directly, because the controller would refuse a clip that is still locked.
  for (int i = 0; i < 40; ++i) audio.SoundController->Source->PlayOnce(Engine::SoundClip::Find("woosh"));
  World->Run(0.1);
  audio.MusicController->ToggleMute(false);
  World->Run(1.5);
  // The limit is far above the level of silence, so the music must have found a voice.
  EXPECT_GT(Decibels(1), -40);
}

}  // namespace
