// Gives the lower folders what they ask of higher ones (StateConnections.h, NetworkConnections.h, FlowConnections.h).
// What a single screen answers, that screen connects itself.
#pragma once

// Badges, scores and the child's country. All that keeps a child's progress needs this, also without a screen.
void ConnectProgress();
// Scene loads, overlays and the sign-up.
void ConnectScreens();
