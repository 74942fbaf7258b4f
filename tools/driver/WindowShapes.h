// The window shapes in which every screen must look right.
#pragma once

struct WindowShape {
  const char* name;
  int width, height;
};

inline constexpr WindowShape windowShapes[] = {{"usual", 1280, 727}, {"narrow", 1024, 768}, {"wide", 1560, 720}};

// An off-screen window can't draw beyond its initial size, so if you're going to resize it, create it with this size.
inline constexpr WindowShape enclosingWindowShape = {"", 1560, 768};
