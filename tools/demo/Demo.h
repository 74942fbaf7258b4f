// The demo: local services with the people from content/demo.txt, and all the work that the file gives them.
#pragma once

#include <filesystem>
#include <string>

#include "services/People.h"

namespace Demo {

inline constexpr char peopleFile[] = "content/demo.txt";

// `folder` holds the demo's data. If the file or the day has changed, the folder is emptied and filled again, unless an
// app is using it. Call this before the app starts. Throws if it fails.
void Fill(const std::filesystem::path& folder, const std::filesystem::path& file = peopleFile);
inline std::filesystem::path ServicesFolder(const std::filesystem::path& folder) {
  return folder / Services::serviceName;
}

// Returns a message for the terminal that lists who you can sign in as.
std::string Invitation(const Services::People& people);

// Starts the app as this product, plays every child's days in it, and saves them. Call it only once per process.
void PlayDays(Services::Service& service, const Services::People& people, int productId,
              const std::filesystem::path& device);
// Does the same in an app that's already running and shows no scene. Leaves the clock at the time of the last exercise.
void PlayDaysInRunningApp(Services::Service& service, const Services::People& people);

// Signs the child with this username in to the running app, with their parent and their document.
void SignIn(Services::Service& service, const std::string& username);

}  // namespace Demo
