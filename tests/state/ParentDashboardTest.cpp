#include <gtest/gtest.h>

#include "core/Deployment.h"
#include "engine/storage/StoredSettings.h"
#include "state/document/DayAndSeason.h"
#include "support/ScopedProductSettings.h"

TEST(ParentDashboard, AddressDependsOnTheRegionAndTheDevelopersEnvironment) {
  Deployment before = Deployment::Get();
  Deployment::Get().production.parents = "uk.example";
  Deployment::Get().usProduction.parents = "us.example";
  Deployment::Get().usQa.parents = "us-qa.example";
  // Released apps follow the region, and developers' builds the chosen server.
  struct {
    ScopedProductSettings::Form form;
    const char *region, *server, *address;
  } cases[] = {{ScopedProductSettings::Release, "", "US-QA", "https://uk.example"},
               {ScopedProductSettings::Release, "us", "", "https://us.example"},
               {ScopedProductSettings::Development, "us", "", "https://uk.example"},
               {ScopedProductSettings::Development, "us", "LIVE", "https://uk.example"},
               {ScopedProductSettings::Development, "", "US-QA", "https://us-qa.example"},
               {ScopedProductSettings::Development, "", "US-LIVE", "https://us.example"}};
  for (auto& [form, region, server, address] : cases) {
    ScopedProductSettings settings("maths", form);
    StoredSettings::SetText("region", region);
    StoredSettings::SetText("server", server);
    EXPECT_EQ(Util::GetParentDashboardUrl(), address) << region << " " << server;
  }
  for (const char* name : {"region", "server"}) StoredSettings::Delete(name);
  Deployment::Get() = before;
}
