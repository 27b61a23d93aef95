/*
 * Declares the singleton that holds the theme id and the background index of the board. The public
 * fields are filled from outside, while the private ones change through ReInitialize and the two
 * debug methods. The getters combine both at each call, so a changed index shows up in the next
 * answer.
 */
#pragma once
#include <vector>

#include "board/items/Shared.h"
#include "board/items/ThemeInformation.h"
#include "engine/draw/Sprite.h"
#include "foundation/managers/Singleton.h"

// Chooses the theme of the board: its metas and the tiles behind the items.
class ThemeManager : public Singleton<ThemeManager> {
 public:
  struct BackgroundInformation {
    Engine::Sprite backgroundSprite;
    Color backgroundCornerColor;
    BOOST_DESCRIBE_CLASS(BackgroundInformation, (), (backgroundSprite, backgroundCornerColor), (), ())
  };

  // These paths are complete, whereas the custom names in ThemeInformation get their "Themes/"
  // added when they are read.
  static constexpr const char* DefaultPieceMetaFolderPathName = "Themes/DefaultPieceMetas";
  static constexpr const char* DefaultObstacleMetaFolderPathName = "Themes/DefaultObstacleMetas";
  static constexpr const char* DefaultShieldMetaFolderPathName = "Themes/DefaultShieldMetas";
  static constexpr const char* DefaultNavigationMetaFolderPathName = "Themes/DefaultNavigationMetas";
  static constexpr const char* DefaultMissionMetaFolderPathName = "Themes/DefaultMissionMetas";

  // Set by the template of the game's scene.
  ThemeDictionary themeDictionary;
  // When true, GetCurrentThemeInformation returns givenThemeInformation as it is, even if it is
  // null, and the theme id plays no part in the answer.
  bool useGivenThemeInformationOnly = false;
  std::shared_ptr<ThemeInformation> givenThemeInformation;
  std::vector<BackgroundInformation> backgroundInformationList;
  Engine::Sprite connectItemsGameModeBackgroundCellSprite;

  int ThemeId() const { return _themeId; }
  int BackgroundInformationIndex() const { return _backgroundInformationIndex; }
  Shared<ThemeInformation> GetCurrentThemeInformation() const;
  Engine::Sprite GetCurrentThemeGameplayCellBackgroundSprite() const;
  Color GetCurrentThemeGameplayCellBackgroundCornerColor() const;

  // Reads the theme from the remote value, and again when the remote values have arrived.
  void ReInitialize();
  // An id without an entry in the dictionary is ignored and the current theme stays.
  void UpdateThemeIndexFromDebugOptions(int themeId);
  void UpdateBackgroundSpriteIndexFromDebugOptions(int index);

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  // The reference points into backgroundInformationList, so it must not be kept across a change of
  // that list.
  const BackgroundInformation& GetBackground() const;

  int _themeId = 0;
  // May exceed the length of the list, as it is wrapped only when it is read.
  int _backgroundInformationIndex = 0;

  BOOST_DESCRIBE_CLASS(ThemeManager, (Component),
                       (themeDictionary, useGivenThemeInformationOnly, givenThemeInformation, backgroundInformationList,
                        connectItemsGameModeBackgroundCellSprite),
                       (), ())
};
