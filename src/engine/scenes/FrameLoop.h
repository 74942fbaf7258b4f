// One frame of the app, in this order: scene change, events of the system, pointer and keys; Start, Update,
// waits that are over, tweens, physics steps; Start of what was made meanwhile; LateUpdate, layout, drawing,
// end-of-frame waits, freeing.
#pragma once

#include <functional>

namespace FrameLoop {

// `seconds`: since the last frame; game time grows by at most 0.1 s.
void Run(double seconds);

// A frame between two pictures. No time passes, and nothing is drawn.
void RunUnseen();

// Called in frames in which something has changed; without one nothing is drawn.
void SetDrawing(std::function<void()> draw);

// How long nothing will happen by itself: the loop may sleep as long.
double SecondsUntilNext();

}  // namespace FrameLoop
