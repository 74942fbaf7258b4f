// Sets the functions that folders need from later layers (StateConnections.h, NetworkConnections.h,
// FlowConnections.h). A function that belongs to a single screen is set by that screen.
#pragma once

// Connects badges, scores and the child's country. Every program that stores a child's progress needs this, even
// without a screen.
void ConnectProgressHooks();
// Connects scene loading, overlays and the sign-up.
void ConnectScreenHooks();
