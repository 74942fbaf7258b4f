// Shows a series of pictures on the Image of the same object.
//
//   <image name="monkey" component="PictureSequence" size="200 200">
//     <list field="clips">
//       <item name="Wait" pictures="monkey/sit monkey/blink" length="2"/>
//       <item name="Climb" pictures="monkey/up1 monkey/up2 monkey/up3" length="0.26" loops="no"/>
//     </list>
//   </image>
//
// The first clip starts within the call that shows the object or enables the component (SetEnabled). When the component
// is disabled, the last picture stays.
#pragma once

#include "engine/drawing/pictures/Picture.h"
#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"

class PictureSequence : public Component {
 public:
  struct PictureClip {
    std::string name;
    std::vector<Picture> pictures;  // each is shown for the same length of time; list one twice to show it for longer
    float length = 1;               // seconds for all pictures together
    bool loops = true;              // if false, the last picture stays
    RECORD(name, pictures, length, loops)
  };
  std::vector<PictureClip> clips;

  // Plays from the start. Does nothing while hidden or disabled. If the name is unknown, logs an error.
  void Play(const std::string& name);
  bool IsPlaying() const { return playing.IsRunning(); }
  // Returns the length in seconds of the clip that was started last. While disabled, returns that of the first clip.
  float CurrentClipLength() const { return current < clips.size() ? clips[current].length : 0; }

  void OnEnable() override { Begin(0); }
  void OnDisable() override;
  FIELDS(clips)
  ACTIONS(Play)

 private:
  void Begin(size_t index);
  Routine Run(PictureClip clip);

  size_t current = 0;
  Routine playing;
};
