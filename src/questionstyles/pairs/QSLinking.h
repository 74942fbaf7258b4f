// The child draws a line from the socket of each upper tile to the socket of its partner below.
//
// Question fields: `a` to `d` are pairs, "cat|kitten". The first parts are the upper tiles.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/drawing/graphics/Line.h"
#include "engine/tweens/Tween.h"
#include "questionstyles/QuestionStyle.h"
#include "ui/buttons/CTAButton.h"

// A line with two round ends. End 0 belongs to the upper row, end 1 to the lower one.
class LinkLine : public Component {
 public:
  Ref<Line> line;
  Ref<SceneObject> topEnd, bottomEnd;
  static constexpr int loose = -1;
  std::array<int, 2> sockets = {loose, loose};  // the socket of each end

  SceneObject& End(int end) const { return end == 0 ? *topEnd : *bottomEnd; }
  void UpdateLine() { line->SetPoints({topEnd->LocalPosition(), bottomEnd->LocalPosition()}); }

  FIELDS(line, topEnd, bottomEnd)
};

class QSLinking : public QuestionStyle {
 public:
  Ref<SceneObject> topTileTemplate, bottomTileTemplate;
  Ref<SceneObject> topGroup, bottomGroup;
  Ref<CTAButton> resetButton;
  Ref<LinkLine> linkTemplate;
  Ref<SceneObject> lines;  // these don't catch touches, so a press always reaches the socket

  void LoadQuestion(const Question& questionData) override;
  void ResetLinks();

  FIELDS(topTileTemplate, bottomTileTemplate, topGroup, bottomGroup, resetButton, linkTemplate, lines)
  ACTIONS(ResetLinks)

 private:
  static constexpr int upperRow = 0, lowerRow = 1;

  struct Socket {
    Ref<SceneObject> object;
    Ref<Graphic> outline;  // the tile's outline
    std::string value;     // the first part of its pair
  };
  std::array<std::vector<Socket>, 2> sockets;  // the upper and the lower row
  std::vector<Ref<LinkLine>> links;
  Color mainColour;

  Ref<LinkLine> held;
  int heldEnd = 0;
  std::optional<int> originSocket;  // the socket that the end was pulled off, or nullopt if the line is new
  bool wasDragged = false;

  void ApplyRandomColour();
  void WidenTiles();
  void AddTile(int row, const std::string& content, const std::string& value);
  Ref<LinkLine> LinkAt(int row, int socket) const;
  Vec2 SocketPosition(int row, int socket) const { return sockets[row][socket].object->ConvertPointTo(*lines, {}); }
  Ref<LinkLine> AddLink(int row, int socket);
  void BeginLinkDrag(int row, int socket);
  void DragLinkEnd(Vec2 finger);
  void Release();
  void Attach(const Ref<LinkLine>& link, int end, int socket);
  void Remove(const Ref<LinkLine>& link, int looseEnd);
  std::optional<int> NearestSocketInRange(const LinkLine& link, int end) const;
  Tween MoveLinkEnd(const Ref<LinkLine>& link, int end, Vec2 position);
  void OnLinksChanged();
  void CheckAnswer();
};
