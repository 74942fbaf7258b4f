// The base class of everything visible. It fills a mesh, in the object's local units relative to its pivot.
//
//   class Badge : public Graphic {
//     void PopulateMesh(Mesh& mesh) override { AddCircle(mesh, {}, 40, CornerSegmentCount(40) * 4, GetColor()); }
//   };
#pragma once

#include <optional>
#include <vector>

#include "engine/drawing/Painter.h"
#include "engine/drawing/graphics/Shapes.h"
#include "engine/drawing/graphics/Visual.h"

class Graphic : public Visual {
 public:
  Graphic() : Visual(Role::Graphic) {}

  bool catchesTouches = true;  // even at opacity 0
  // Draws it last in its layer of the stage, with all its children. Masks and partly faded groups around it don't
  // affect it.
  bool drawOnTop = false;

  const Color& GetColor() const { return color; }
  void SetColor(const Color& value);
  float Opacity() const { return color.a; }
  void SetOpacity(float opacity) { SetColor(color.WithAlpha(opacity)); }

  // Marks the mesh as out of date, so that it is rebuilt before it is drawn again. Resizing the object does the same.
  void MarkDirty();
  // Returns the mesh, after rebuilding it if it is out of date.
  const Mesh& CurrentMesh();

  // Fills the empty mesh with vertices in their final colours.
  virtual void PopulateMesh(Mesh& mesh) {}
  virtual Picture ShownPicture() const { return {}; }
  // Graphics that aren't a single mesh, such as text, override this to draw themselves.
  virtual void Paint(Painter& painter);
  // Draws a ring around the shape. Text strokes its letters instead.
  virtual void PaintOutline(Painter& painter, const Color& ringColor, float width);

  // Returns the rounded rectangle that the graphic fills, if any. Only such a graphic can have a soft shadow.
  virtual std::optional<RoundedRect> FilledRoundedRect() const { return {}; }
  // Returns the convex outline that a mask on this object clips to, in local units.
  virtual std::vector<Vec2> ConvexOutline() const;
  // Returns bounds that contain everything the graphic draws, except for its effects.
  virtual Rect DrawnBounds() { return CurrentMesh().Boundary().bounds; }
  // Returns true if the graphic catches a touch at this point, in local units.
  virtual bool CatchesTouchAt(Vec2 localPoint) const {
    return catchesTouches && object->LocalRect().Contains(localPoint);
  }

  FIELDS(color, catchesTouches, drawOnTop)

 protected:
  Color color;

  Rect LocalRect() const { return object->LocalRect(); }
  // Returns the number of segments that a corner of this radius needs at the current scale.
  int CornerSegmentCount(float radius) const { return CornerSegments(radius * builtScale); }

  // Returns the size of a pixel in local units.
  float UnitsPerPixel() const { return 1 / std::max(builtScale, 0.001f); }

 private:
  friend class SceneRenderer;
  Mesh mesh;
  bool dirty = true;
  Rect builtFor;
  float builtScale = 1;  // pixels per unit

  // How SceneRenderer has last drawn the graphic.
  struct LastDrawn {
    Transform transform;
    float scale = 1;  // pixels per unit
    bool inMotion = false;
    double moveTime = -1;  // game time
  } lastDrawn;
};
