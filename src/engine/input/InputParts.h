// What the files of this folder do for Input::Update and Input::Reset. Inside the input folder only.
#pragma once

class SceneObject;

namespace InputParts {
void UpdatePointer();
void UpdateKeys();
void ResetPointer();
void ResetKeys();
void EndEditingOutside(const SceneObject* pressed);  // a press elsewhere takes the focus away
}  // namespace InputParts
