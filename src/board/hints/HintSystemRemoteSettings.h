#pragma once

// What of the hints can be changed from afar.
struct HintSystemRemoteSettings {
  static inline bool SpecialHintOnBasicPieces = false;
  static inline bool SpecialHintsDuringLink = true;
};
