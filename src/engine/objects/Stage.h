// The running screen: the scene's objects, and the lasting ones above them. The frame loop calls the
// steps; templates and half-built trees stand outside and never run.
#pragma once

#include "engine/objects/SceneObject.h"

namespace Stage {

SceneObject& Scene();    // the root of the running scene
SceneObject& Lasting();  // the root of what survives scene changes, drawn above the scene
// The scene, then each lasting object: from the back to the front.
std::vector<Ref<SceneObject>> Layers();
Ref<SceneObject> Find(std::string_view name);  // anywhere in the scene, hidden ones too

// Puts another scene in the running one's place: the old one is destroyed, the new one comes alive.
void SetScene(Ref<SceneObject> root, float worldUnit);

// Canvas units of one world unit, as the running scene states it.
float WorldUnit();

// The canvas: everything is measured in its units.
Vec2 Size();
void SetSize(Vec2 size);

void StartNew();  // Start of all that became active since the last call, parents first
void Update();
void LateUpdate();
void FreeDestroyed();
void Clear();  // the app ends

// Something visible may have changed since the last drawing.
void MarkChanged();
bool IsChanged();
bool TakeChanged();
// Inside the object folder only:
void MarkOrderChanged();  // the tree or what runs in it changed
void MarkToStart();       // a component runs that has not had its Start

}  // namespace Stage
