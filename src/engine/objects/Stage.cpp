#include "engine/objects/Stage.h"

#include "engine/objects/Guard.h"
#include "engine/objects/ObjectLifecycle.h"

namespace {
struct StageState {
  SceneObject* scene = nullptr;
  SceneObject* lasting = nullptr;
  Vec2 size{1920, 1090};
  float worldUnit = 100;
  bool needsRedraw = true;
  bool updateOrderChanged = true;
  bool isStartPending = false;
  std::vector<Ref<Component>> updating, lateUpdating;  // in tree order
};
StageState stage;

SceneObject* MakeRoot(const char* name) {
  auto* root = new SceneObject(name);
  root->SetPivot({0, 0});  // canvas positions start at the bottom left
  root->SetSizeDelta(stage.size);
  ObjectLifecycle::MarkOnStage(*root);
  return root;
}

void CollectUpdatedComponentsIfChanged() {
  if (!stage.updateOrderChanged) return;
  stage.updateOrderChanged = false;

  stage.updating.clear();
  stage.lateUpdating.clear();
  for (SceneObject* root : {&Stage::Scene(), &Stage::Lasting()}) {
    for (const Ref<Component>& component : ObjectLifecycle::ComponentsInSubtree(*root)) {
      if (!component->IsActiveAndEnabled()) continue;
      if (component->Class().updates) stage.updating.push_back(component);
      if (component->Class().lateUpdates) stage.lateUpdating.push_back(component);
    }
  }
}
}  // namespace

SceneObject& Stage::Scene() {
  if (!stage.scene) stage.scene = MakeRoot("Scene");
  return *stage.scene;
}

SceneObject& Stage::Lasting() {
  if (!stage.lasting) stage.lasting = MakeRoot("Lasting");
  return *stage.lasting;
}

std::vector<Ref<SceneObject>> Stage::Layers() {
  std::vector<Ref<SceneObject>> layers = Lasting().Children();
  layers.insert(layers.begin(), &Scene());
  return layers;
}

static Ref<SceneObject> FindDescendant(const SceneObject& object, std::string_view name) {
  for (SceneObject* child : ObjectLifecycle::ChildrenOf(object)) {
    if (child->name == name) return child;
    if (Ref<SceneObject> found = FindDescendant(*child, name)) return found;
  }
  return {};
}

Ref<SceneObject> Stage::Find(std::string_view name) {
  Ref<SceneObject> found = FindDescendant(Scene(), name);
  return found ? found : FindDescendant(Lasting(), name);
}

void Stage::SetScene(Ref<SceneObject> root, float canvasUnitsPerWorldUnit) {
  for (const Ref<SceneObject>& old : Scene().Children()) Destroy(old);
  stage.worldUnit = canvasUnitsPerWorldUnit;
  if (root) root->SetParent(&Scene(), SceneObject::Keep::LocalTransform);
}

float Stage::CanvasUnitsPerWorldUnit() { return stage.worldUnit; }
Vec2 Stage::Size() { return stage.size; }

void Stage::SetSize(Vec2 size) {
  stage.size = size;
  Scene().SetSizeDelta(size);
  Lasting().SetSizeDelta(size);
}

static void StartPendingComponents() {
  for (SceneObject* root : {&Stage::Scene(), &Stage::Lasting()}) {
    for (const Ref<Component>& component : ObjectLifecycle::ComponentsInSubtree(*root)) {
      if (!component || !ObjectLifecycle::NeedsStart(*component)) continue;
      ObjectLifecycle::MarkStarted(*component);
      CallAndLogErrors(*component, [&] { component->Start(); });
    }
  }
}

// Also starts the objects that are created in another object's Start. Otherwise, they would be drawn before their own
// Start is called.
void Stage::StartNewComponents() {
  constexpr int maxRounds = 20;  // in case objects keep creating each other; the rest is left for the next call
  for (int round = 0; round < maxRounds && stage.isStartPending; ++round) {
    stage.isStartPending = false;
    StartPendingComponents();
  }
}

// Takes a copy of the list, because any call may hide or destroy other components.
static void CallOnStartedComponents(std::vector<Ref<Component>> components, void (Component::*function)()) {
  for (const Ref<Component>& component : components)
    if (component && component->IsActiveAndEnabled() && ObjectLifecycle::IsStarted(*component))
      CallAndLogErrors(*component, [&] { (*component.*function)(); });
}

void Stage::Update() {
  CollectUpdatedComponentsIfChanged();
  CallOnStartedComponents(stage.updating, &Component::Update);
}

void Stage::LateUpdate() {
  CollectUpdatedComponentsIfChanged();
  CallOnStartedComponents(stage.lateUpdating, &Component::LateUpdate);
}

void Stage::Clear() {
  for (SceneObject** root : {&stage.scene, &stage.lasting}) {
    if (*root) Destroy(**root);
    *root = nullptr;
  }
  stage.updating.clear();
  stage.lateUpdating.clear();
  stage.updateOrderChanged = true;
  FreeDestroyedObjects();
}

void Stage::RequestRedraw() { stage.needsRedraw = true; }
bool Stage::NeedsRedraw() { return stage.needsRedraw; }
bool Stage::ConsumeRedrawRequest() { return std::exchange(stage.needsRedraw, false); }
void Stage::InvalidateUpdateOrder() {
  stage.updateOrderChanged = true;
  stage.needsRedraw = true;
}
void Stage::MarkStartPending() { stage.isStartPending = true; }
