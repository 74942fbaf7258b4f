// The demo: local services that know those of content/demo.txt, with all the work that it gives them.
#pragma once

#include <filesystem>
#include <string>

#include "services/People.h"

namespace Demo {

inline constexpr char peopleFile[] = "content/demo.txt";

// `folder` is a home for data, with a folder for the services and one for each product. It is emptied and filled anew
// when the file or the day has changed, unless an app is using it. Call it before the app is started; throws.
void Fill(const std::filesystem::path& folder, const std::filesystem::path& file = peopleFile);
inline std::filesystem::path ServicesFolder(const std::filesystem::path& folder) {
  return folder / Services::serviceName;
}

// Whom to sign in as, for the terminal.
std::string Invitation(const Services::People& people);

// Starts the app as this product, plays every child's days in it, and saves them. Once in a process.
void PlayDays(Services::Service& service, const Services::People& people, int productId,
              const std::filesystem::path& device);
// The same in an app that runs already, and shows no scene. Afterwards the clock stands at the last exercise.
void PlayDaysInRunningApp(Services::Service& service, const Services::People& people);

// The child of this name becomes the running app's, with its parent and its document.
void SignIn(Services::Service& service, const std::string& username);

}  // namespace Demo
