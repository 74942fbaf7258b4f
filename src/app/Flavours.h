// The two small flavours of the app, where nobody signs in and nothing is recorded: five questions for a visitor, whose
// results lead on to the whole app, and the preview of a lesson. A web page around them may choose what they show.
#pragma once

struct FlavourRequest {
  enum Kind { WholeApp, SampleQuestions, PreviewExtras } kind = WholeApp;
  int number = -1;  // the school year, or the lesson's concept. -1: the product chooses, or the page
};

namespace Flavours {

void Choose(FlavourRequest request);  // for the app that starts next
void Apply();                         // the start's part, once the product is there

}  // namespace Flavours
