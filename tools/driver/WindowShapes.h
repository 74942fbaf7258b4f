// The windows in which every screen has to look right.
#pragma once

struct WindowShape {
  const char* name;
  int width, height;
};

inline constexpr WindowShape windowShapes[] = {{"usual", 1280, 727}, {"narrow", 1024, 768}, {"wide", 1560, 720}};

// A window in memory cannot draw beyond the size with which it was made. One that will change its shape begins so.
inline constexpr WindowShape roomForAllShapes = {"", 1560, 768};
