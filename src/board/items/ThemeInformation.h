/*
 * Tells for pieces, obstacles, shields and teleports whether a theme keeps the default metas and
 * which folder holds its own. The fields store bare folder names, and the methods turn them into
 * paths. ThemeDictionary maps theme ids to these records.
 */
#pragma once
#include <memory>
#include <string>

#include "engine/base/Describe.h"
#include "foundation/records/SerializedDictionary.h"

// The meta folders with which a theme overrides the default ones. An empty name overrides nothing.
class ThemeInformation {
 public:
  // The flags and the folder names are independent: the path methods do not look at the flags, so
  // a caller has to check both.
  bool useDefaultPieceMeta = true;
  std::string customPieceMetaFolderPathName;
  bool useDefaultObstacleMeta = true;
  std::string customObstacleMetaFolderPathName;
  bool useDefaultShieldMeta = true;
  std::string customShieldMetaFolderPathName;
  bool useDefaultNavigationMeta = true;
  std::string customNavigationMetaFolderPathName;

  std::string CustomPieceMetaFolderPathName() const { return PathOf(customPieceMetaFolderPathName); }
  std::string CustomObstacleMetaFolderPathName() const { return PathOf(customObstacleMetaFolderPathName); }
  std::string CustomShieldMetaFolderPathName() const { return PathOf(customShieldMetaFolderPathName); }
  std::string CustomNavigationMetaFolderPathName() const { return PathOf(customNavigationMetaFolderPathName); }

 private:
  // "Winter" becomes "Themes/Winter". An empty name stays empty instead of becoming "Themes/", so
  // callers can test for it.
  static std::string PathOf(const std::string& folder) { return folder.empty() ? folder : "Themes/" + folder; }

  BOOST_DESCRIBE_CLASS(ThemeInformation, (),
                       (useDefaultPieceMeta, customPieceMetaFolderPathName, useDefaultObstacleMeta,
                        customObstacleMetaFolderPathName, useDefaultShieldMeta, customShieldMetaFolderPathName,
                        useDefaultNavigationMeta, customNavigationMetaFolderPathName),
                       (), ())
};

using ThemeDictionary = SerializedDictionary<int, std::shared_ptr<ThemeInformation>>;
