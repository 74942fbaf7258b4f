#include "shot/DemoVisit.h"

#include "core/Deployment.h"

std::filesystem::path DemoVisit::CopyOfServices() const {
  std::filesystem::copy(Demo::ServicesFolder(filledFolder), Demo::ServicesFolder(scratch.path));
  return Demo::ServicesFolder(scratch.path);
}

DemoVisit::DemoVisit(AppOptions& options, std::string child) {
  const Services::People people = Services::People::Read(Demo::peopleFile);
  if (child.empty()) child = people.children.at(0).account.username;
  const auto isChild = [&](const Services::People::Child& each) { return each.account.username == child; };
  if (std::ranges::none_of(people.children, isChild)) throw std::runtime_error("The demo has no child " + child);

  // Only keeps this installation's key pair, because the demo must never use a real backend.
  const Deployment own = Deployment::Get();
  const Deployment onlyKeys{.encryptionKey = own.encryptionKey, .encryptionIV = own.encryptionIV};
  Deployment::Get() = onlyKeys.WithDefaultHost(server.Address().c_str());

  options.dataFolder = scratch.path / "device";
  options.whenSignedIn = [=, this, afterwards = options.whenSignedIn] {
    Demo::SignIn(service, child);
    if (afterwards) afterwards();
  };
}
