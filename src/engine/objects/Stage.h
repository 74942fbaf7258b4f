// The stage holds all running objects: the scene, and above it the objects that survive scene changes. Templates and
// half-built trees aren't on the stage, so they never run.
#pragma once

#include "engine/objects/SceneObject.h"

namespace Stage {

SceneObject& Scene();    // the root of the running scene
SceneObject& Lasting();  // the root of objects that survive scene changes; drawn above the scene
// Returns the scene, and then each lasting object, from back to front.
std::vector<Ref<SceneObject>> Layers();
Ref<SceneObject> Find(std::string_view name);  // in the scene or the lasting objects, even if hidden

// Destroys the running scene and starts a new one.
void SetScene(Ref<SceneObject> root, float canvasUnitsPerWorldUnit);

// Returns how many canvas units make one world unit in the running scene.
float CanvasUnitsPerWorldUnit();

// Returns the size of the canvas, in canvas units.
Vec2 Size();
void SetSize(Vec2 size);

// For the frame loop:
void StartNewComponents();  // calls Start on newly active components, parents first
void Update();
void LateUpdate();
void FreeDestroyedObjects();
void Clear();  // called when the app ends

// Set and read a flag that says whether anything visible may have changed since the screen was last drawn.
// ConsumeRedrawRequest also resets it.
void RequestRedraw();
bool NeedsRedraw();
bool ConsumeRedrawRequest();
// Only for use within engine/objects:
void InvalidateUpdateOrder();  // call when the tree changes, or a component starts or stops running
void MarkStartPending();       // call when a running component still needs its Start

}  // namespace Stage
