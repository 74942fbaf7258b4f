// Runs each frame in this order: scene change, system events, pointer and keys; Start, Update, tasks whose wait is
// over, tweens, physics steps; Start of new objects; LateUpdate, layout, drawing, end-of-frame waits, freeing memory.
#pragma once

#include <functional>

namespace FrameLoop {

// `seconds` is the time since the last frame. Game time advances by at most 0.1 s.
void Run(double seconds);

// Runs a frame in which no time passes and nothing is drawn.
void RunFrameWithoutDrawing();

// `draw` is called in each frame in which something has changed. If it's null, nothing is drawn.
void SetDrawCallback(std::function<void()> draw);

// Returns how long the loop may sleep, because nothing will happen by itself in that time.
double SecondsUntilNextWork();

}  // namespace FrameLoop
