// The base of everything that is seen: it fills a mesh, in the object's own units around its pivot.
//
//   class Badge : public Graphic {
//     void PopulateMesh(Mesh& mesh) override { AddCircle(mesh, {}, 40, CornerDetail(40) * 4, GetColor()); }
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

  bool catchesTouches = true;  // at opacity 0 too
  bool aboveAll = false;       // drawn with all below it last in its layer of the stage, outside every mask

  const Color& GetColor() const { return color; }
  void SetColor(const Color& value);
  float Opacity() const { return color.a; }
  void SetOpacity(float opacity) { SetColor(color.WithAlpha(opacity)); }

  // The mesh is filled again before the next drawing. A new size does the same.
  void MarkDirty();
  // The mesh as it was drawn last, made afresh when it is out of date.
  const Mesh& CurrentMesh();

  // Fills the empty mesh with vertices in their final colours.
  virtual void PopulateMesh(Mesh& mesh) {}
  virtual Picture ShownPicture() const { return {}; }
  // What does not consist of one mesh, such as text, draws itself here.
  virtual void Paint(Painter& painter);
  // A ring outside the shape. Text draws stroked letters instead.
  virtual void PaintOutline(Painter& painter, const Color& ringColor, float width);

  // The rounded rectangle that the graphic fills, if it does: its shadow can be soft.
  virtual std::optional<RoundBox> FilledBox() const { return {}; }
  // Convex, in local units: what a mask on this object cuts to.
  virtual std::vector<Vec2> ConvexOutline() const;
  // Nothing is drawn beyond this, effects aside.
  virtual Rect DrawnBounds() { return CurrentMesh().Rim().bounds; }
  // Whether a touch at this place, in local units, is meant for it.
  virtual bool Catches(Vec2 local) const { return catchesTouches && object->LocalRect().Contains(local); }

  FIELDS(color, catchesTouches, aboveAll)

 protected:
  Color color;

  Rect LocalRect() const { return object->LocalRect(); }
  // Segments that a corner of this radius needs, as large as it is drawn now.
  int CornerDetail(float radius) const { return CornerSegments(radius * builtScale); }

  // Of a pixel, in local units.
  float PixelSize() const { return 1 / std::max(builtScale, 0.001f); }

 private:
  friend class DrawTree;
  Mesh mesh;
  bool dirty = true, drawnInMotion = false;
  Rect builtFor;
  float builtScale = 1, drawnScale = 1;  // pixels per unit
  Transform drawnAt;
  double movedAt = -1;  // game time
};
