#pragma once

// From which level on there is the progressive event.
struct ProgressiveEventRemoteSettings {
  static inline int ProgressiveEventStartLevel = 28;
};
