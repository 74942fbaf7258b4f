// A friend's records, next to the child's own.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/objects/Layouts.h"
#include "engine/text/Text.h"
#include "engine/ui/ScrollView.h"
#include "network/operations/BackendRecords.h"

class RecordRow : public Component {
 public:
  Ref<Image> theirValueImage;
  Ref<Text> date, myValue, record, theirValue;

  void ShowTheirValues(bool show);

  FIELDS(theirValueImage, date, myValue, record, theirValue)
};

class SecretFilesRecordTab : public Component {
 public:
  Ref<ScrollView> scrollView;
  Ref<SceneObject> noRecordsText;
  Ref<SceneObject> recordsContent;  // its child "Header" is never removed
  Ref<Image> theirNameHeaderImage;
  Ref<Text> theirNameHeader;
  Template recordRow;

  void ShowRecords();

  FIELDS(scrollView, noRecordsText, recordsContent, theirNameHeaderImage, theirNameHeader, recordRow)

 private:
  void AddRecords(const BackendData::LeaderboardData& theirs, const BackendData::LeaderboardData* mine);
};
