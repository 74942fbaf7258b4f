#include "Drawings.h"

#include <fmt/format.h>
#include <pugixml.hpp>

#include <algorithm>
#include <set>
#include <sstream>
#include <stdexcept>

#include "engine/values/Geometry.h"
#include "engine/values/Pattern.h"

namespace {

using SvgNode = pugi::xml_node;

SvgNode ReadSvg(pugi::xml_document& document, const std::string& svg) {
  const pugi::xml_parse_result result = document.load_string(svg.c_str());
  if (!result) throw std::runtime_error(fmt::format("this is not an SVG file: {}", result.description()));
  if (!document.child("svg")) throw std::runtime_error("this is not an SVG file");
  return document.child("svg");
}

std::vector<SvgNode> ElementsFrom(SvgNode root) {
  std::vector<SvgNode> elements;
  for (const pugi::xpath_node& found : root.select_nodes("descendant-or-self::*")) elements.push_back(found.node());
  return elements;
}

Vec2 MiddleOf(SvgNode svg) {
  float x = 0, y = 0;
  float width = svg.attribute("width").as_float();
  float height = svg.attribute("height").as_float();
  std::string box = svg.attribute("viewBox").value();
  std::ranges::replace(box, ',', ' ');
  if (!box.empty()) std::istringstream(box) >> x >> y >> width >> height;
  return {x + width / 2, y + height / 2};
}

// A drawing, or one of its groups, while it's being pasted into another drawing.
class PastedDrawing {
 public:
  // Pastes the drawing `source` on top of everything in `target`.
  static PastedDrawing Paste(SvgNode source, SvgNode target) {
    static const std::set<std::string_view> ofTheWhole = {"width", "height", "viewBox", "xmlns", "version", "id"};
    SvgNode group = target.append_child("g");
    SvgNode inner = group.append_child("g");
    for (pugi::xml_attribute attribute : source.attributes())
      if (!ofTheWhole.contains(attribute.name())) inner.append_copy(attribute);
    for (SvgNode child : source.children()) inner.append_copy(child);
    SvgNode gradients = group.prepend_child("defs");  // kept separately, in case their group is removed
    for (SvgNode element : ElementsFrom(inner))
      if (IsGradient(element)) gradients.append_move(element);
    return PastedDrawing(group, MiddleOf(source));
  }

  // Removes everything except this group. Its parents stay, because they may move and colour it.
  void KeepOnly(const std::string& name) {
    for (SvgNode kept = Named(name); kept.parent() != group; kept = kept.parent()) {
      std::vector<SvgNode> siblings(kept.parent().begin(), kept.parent().end());
      for (SvgNode sibling : siblings)
        if (sibling != kept) Remove(sibling);
    }
  }

  // Makes the names unique, because two drawings may both have a gradient called "shade".
  void RenameGradients(const std::string& prefix) {
    static const Pattern reference(R"(url\(#)");
    for (SvgNode element : ElementsFrom(group)) {
      for (pugi::xml_attribute attribute : element.attributes()) {
        const std::string name = attribute.name();
        std::string value = attribute.value();
        if (IsGradient(element) && name == "id") value = prefix + value;
        else if (name.ends_with("href") && value.starts_with('#')) value.insert(1, prefix);
        else value = reference.Replace(value, "url(#" + prefix);
        attribute = value.c_str();
      }
    }
  }

  // Changes the drawing, for example by "moved 0 -20, mirrored". Commas between the steps are optional.
  void DoSteps(std::string steps) {
    while (!steps.empty()) {
      const size_t length = DoFirstStep(steps);
      steps.erase(0, steps.find_first_not_of(", ", length));
    }
  }

 private:
  SvgNode group;
  Vec2 middle;  // the drawing's centre, after all moves so far

  PastedDrawing(SvgNode group, Vec2 middle) : group(group), middle(middle) {}

  // Returns the length of the step's text.
  size_t DoFirstStep(const std::string& steps) {
    static const std::string number = R"( (-?\d+(?:\.\d+)?))";
    static const std::string about = "(?: about" + number + number + ")?";
    struct Change {
      Pattern form;
      void (PastedDrawing::*apply)(const Pattern::Match& step);
    };
    static const Change changes[] = {{Pattern("^(mirrored|flipped)"), &PastedDrawing::Mirror},
                                     {Pattern("^moved" + number + number), &PastedDrawing::Move},
                                     {Pattern("^turned" + number + about), &PastedDrawing::Turn},
                                     {Pattern("^scaled" + number + about), &PastedDrawing::Scale},
                                     {Pattern(R"(^without ([^ ,]+))"), &PastedDrawing::RemoveGroup},
                                     {Pattern(R"(^(#\w{6}) to (#[0-9A-Fa-f]{6})\b)"), &PastedDrawing::Recolour}};
    for (const Change& change : changes) {
      const auto step = change.form.Find(steps);
      if (!step) continue;
      (this->*change.apply)(*step);
      return step->text.size();
    }
    throw std::runtime_error(fmt::format("\"{}\" is not a step that can change a drawing", steps));
  }

  static bool IsGradient(SvgNode element) { return std::string_view(element.name()).ends_with("Gradient"); }

  SvgNode Named(const std::string& name) const {
    SvgNode found = group.find_node([&](SvgNode node) { return name == node.attribute("id").value(); });
    if (!found) throw std::runtime_error(fmt::format("the drawing has no group \"{}\"", name));
    return found;
  }

  static void Remove(SvgNode node) { node.parent().remove_child(node); }

  Vec2 PivotOf(const Pattern::Match& step) const {
    return step[2].empty() ? middle : Vec2(std::stof(step[2]), std::stof(step[3]));
  }

  void Mirror(const Pattern::Match& step) {
    TransformAbout(middle, step.text == "mirrored" ? "scale(-1 1)" : "scale(1 -1)");
  }
  void Move(const Pattern::Match& step) {
    Transform(fmt::format("translate({} {})", step[1], step[2]));
    middle += Vec2(std::stof(step[1]), std::stof(step[2]));
  }
  void Turn(const Pattern::Match& step) { TransformAbout(PivotOf(step), "rotate(" + step[1] + ")"); }
  void Scale(const Pattern::Match& step) { TransformAbout(PivotOf(step), "scale(" + step[1] + ")"); }
  void RemoveGroup(const Pattern::Match& step) { Remove(Named(step[1])); }

  void Transform(const std::string& last) {
    if (!group.attribute("transform")) group.append_attribute("transform");
    group.attribute("transform") = (last + " " + group.attribute("transform").value()).c_str();
  }

  void TransformAbout(Vec2 pivot, const std::string& change) {
    Transform(fmt::format("translate({} {}) {} translate({} {})", pivot.x, pivot.y, change, -pivot.x, -pivot.y));
  }

  void Recolour(const Pattern::Match& step) {
    const std::string from = step[1];
    const std::string to = step[2];
    const Pattern colour("(?i)" + from + R"(\b)");
    bool found = false;
    for (SvgNode element : ElementsFrom(group)) {
      for (pugi::xml_attribute attribute : element.attributes()) {
        found |= colour.IsFoundIn(attribute.value());
        attribute = colour.Replace(attribute.value(), to).c_str();
      }
    }
    if (!found) throw std::runtime_error("the drawing doesn't have the colour " + from);
  }
};

// A part of a recipe, such as "pets/faces:happy moved 0 -20".
struct Ingredient {
  std::string drawing;
  std::string group;  // the only group of the drawing that is used, or empty for all of it
  std::string steps;  // how it's changed, such as "moved 0 -20"
};

Ingredient ReadIngredient(const std::string& text) {
  // The name may be followed by a group and by steps: "pets/faces:happy moved 0 -20, mirrored".
  static const Pattern form(R"(^([^ ,:]+)(?::([^ ,]+))?[ ,]*(.*)$)");
  const auto found = form.Find(text);
  if (!found) return {.drawing = text};
  return {.drawing = (*found)[1], .group = (*found)[2], .steps = (*found)[3]};
}

// Gives the new drawing the size and coordinates of an existing one.
void CopySize(SvgNode from, SvgNode to) {
  for (const char* attribute : {"xmlns", "width", "height", "viewBox"}) to.append_copy(from.attribute(attribute));
}

}  // namespace

void CheckDrawing(const std::string& svg) {
  static const std::set<std::string_view> leftOut = {"text", "use", "mask", "clipPath", "image"};
  pugi::xml_document document;
  for (SvgNode element : ElementsFrom(ReadSvg(document, svg)))
    if (leftOut.contains(element.name()))
      throw std::runtime_error(fmt::format("<{}> can't be drawn: use shapes, paths and gradients", element.name()));
}

std::string PutTogether(const std::string& recipe, const std::map<std::string, std::string>& drawings) {
  static const Pattern plus(R"( \+ )");
  static const Pattern blanks(R"(\s+)");
  pugi::xml_document result;
  SvgNode svg = result.append_child("svg");
  int count = 0;
  for (const std::string& text : plus.Split(blanks.Replace(recipe, " "))) {
    const Ingredient ingredient = ReadIngredient(text);
    const auto drawing = drawings.find(ingredient.drawing);
    if (drawing == drawings.end())
      throw std::runtime_error(fmt::format("there is no drawing \"{}\"", ingredient.drawing));

    pugi::xml_document document;
    const SvgNode source = ReadSvg(document, drawing->second);
    ++count;
    const bool isFirst = count == 1;
    if (isFirst) CopySize(source, svg);

    PastedDrawing pasted = PastedDrawing::Paste(source, /*target=*/svg);
    pasted.RenameGradients(fmt::format("p{}", count));
    if (!ingredient.group.empty()) pasted.KeepOnly(ingredient.group);
    pasted.DoSteps(ingredient.steps);
  }
  std::ostringstream text;
  result.save(text, "", pugi::format_raw | pugi::format_no_declaration);
  return text.str();
}
