#include "QuestionPictures.h"

#include <stdexcept>

#include "Drawings.h"
#include "tools/content/checks/RowText.h"

std::optional<std::string> DrawQuestionPicture(const std::string& name) {
  std::vector<std::string> parts = Pieces(name, '_');
  if (parts.size() < 2) return {};
  for (const drawings::Kind& kind : drawings::AllKinds()) {
    if (!std::string_view(kind.example).starts_with(parts[0] + "_")) continue;
    drawings::Canvas canvas;
    try {
      kind.draw(canvas, drawings::Parts({parts.begin() + 1, parts.end()}));
    } catch (const std::runtime_error& problem) {
      throw std::runtime_error("cannot draw " + name + ": " + problem.what() + ". Write it like " + kind.example);
    }
    return canvas.Svg();
  }
  return {};
}
