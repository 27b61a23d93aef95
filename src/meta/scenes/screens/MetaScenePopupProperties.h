#pragma once
#include <memory>

#include "ui/framework/WindowProperties.h"

class MetaSceneInformation;

// What the diary's scene popup is opened with.
class MetaScenePopupProperties : public WindowProperties {
 public:
  explicit MetaScenePopupProperties(std::shared_ptr<MetaSceneInformation> record = {}, bool mustBeUnloaded = false)
      : metaSceneInformation(std::move(record)), mustBeUnloaded(mustBeUnloaded) {}

  std::shared_ptr<MetaSceneInformation> metaSceneInformation;
  bool mustBeUnloaded;  // the record was loaded for this popup
};
