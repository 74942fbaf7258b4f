#include <gtest/gtest.h>

#include "core/Deployment.h"
#include "engine/storage/StoredSettings.h"
#include "state/document/DayAndSeason.h"
#include "support/ProductSettings.h"

TEST(ParentDashboard, AddressDependsOnTheRegionAndTheDevelopersEnvironment) {
  Deployment before = Deployment::Get();
  Deployment::Get().production.parents = "uk.example";
  Deployment::Get().usProduction.parents = "us.example";
  Deployment::Get().usQa.parents = "us-qa.example";
  struct {
    ProductSettings::Form form;
    const char *region, *server, *address;
  } cases[] = {{ProductSettings::Release, "", "US-QA", "https://uk.example"},
               {ProductSettings::Release, "us", "", "https://us.example"},
               {ProductSettings::Development, "us", "", "https://uk.example"},
               {ProductSettings::Development, "us", "LIVE", "https://uk.example"},
               {ProductSettings::Development, "", "US-QA", "https://us-qa.example"},
               {ProductSettings::Development, "", "US-LIVE", "https://us.example"}};
  for (auto& [form, region, server, address] : cases) {
    ProductSettings settings("maths", form);
    StoredSettings::SetText("region", region);
    StoredSettings::SetText("server", server);
    EXPECT_EQ(Util::GetParentDashboardUrl(), address) << region << " " << server;
  }
  for (const char* name : {"region", "server"}) StoredSettings::Delete(name);
  Deployment::Get() = before;
}
