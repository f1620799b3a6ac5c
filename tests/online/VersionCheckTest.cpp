#include "online/VersionCheck.h"

#include <gtest/gtest.h>

#include "tests/core/WebServer.h"

TEST(VersionCheck, OnlyAHigherMinorVersionIsAnUpdate) {
  const std::pair<std::string, std::optional<bool>> cases[] = {{"2.25", true},       {" 2.100.7 beta\n", true},
                                                               {"2.24", false},      {"2.3", false},
                                                               {"3.30", false},      {"2", {}},
                                                               {"2.", {}},           {"", {}},
                                                               {"<p>v2.25</p>", {}}, {"2.99999999999999999999", {}}};
  for (const auto& [answer, isNewer] : cases) {
    const WebServer server([&](const std::string& request) {
      EXPECT_TRUE(request.starts_with("GET /update/version?product=6980 ")) << request;
      return WebServer::Answer(answer);
    });
    const std::optional<VersionCheck> check = VersionCheck::Query(server.GetAddress() + "/");
    EXPECT_EQ(check ? std::optional(check->IsNewer()) : std::nullopt, isNewer) << answer;
  }
}
