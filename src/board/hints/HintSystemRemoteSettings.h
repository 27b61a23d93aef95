#pragma once
#include "engine/base/Describe.h"

// Remote config of the hints.
struct HintSystemRemoteSettings {
  static inline int HintWaitTime = 3;  // idle seconds before a hint, and between two hints
  static inline int UseSmartHint = 1;
  static inline int SmartMaxLinkLength = 13;
  static inline int NonSmartMaxLinkLength = 4;
  static inline bool SpecialHintOnBasicPieces = false;  // icons stay on all long links
  static inline bool AssistingSpecialHints = true;      // icons on the link that is being hinted
  static inline bool SpecialHintsDuringLink = true;     // icons on the pieces that the dragged link can reach
  static inline bool TargetHighlightOnBoard = false;
  static inline int MaxDifferentTargetLinkCount = 5;

  BOOST_DESCRIBE_CLASS(HintSystemRemoteSettings, (),
                       (HintWaitTime, UseSmartHint, SmartMaxLinkLength, NonSmartMaxLinkLength, SpecialHintOnBasicPieces,
                        AssistingSpecialHints, SpecialHintsDuringLink, TargetHighlightOnBoard,
                        MaxDifferentTargetLinkCount),
                       (), ())
};
