/*
 * Sends requests through CZR_Url to a WebServer on this machine and checks both directions: which
 * answers are accepted, and what a posted form looks like on the wire. For the latter the server
 * returns the request as the body of its answer.
 */
#include "core/net/Url.h"

#include <gmock/gmock.h>

#include "tests/core/WebServer.h"

using namespace std::chrono_literals;
using namespace testing;

TEST(Url, OnlyAWholeGoodAnswerCounts) {
  const struct {
    std::string sent;
    std::optional<std::string> got;
  } cases[] = {
      {WebServer::Answer("2.25"), "2.25"},
      {WebServer::Answer(""), ""},
      {WebServer::Answer("", "302 Found\r\nLocation: /moved"), "there"},
      {WebServer::Answer("", "302 Found\r\nLocation: file:///etc/passwd"), {}},
      {WebServer::Answer("", "302 Found\r\nLocation: /"), {}},
      {WebServer::Answer("gone", "404 Not Found"), {}},
      {WebServer::Answer(std::string(101, 'x')), {}},
      {"HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf", {}},
      {"rubbish\n", {}},
      {"", {}},
  };
  for (const auto& [sent, got] : cases) {
    const WebServer server([&](const std::string& request) {
      // Only the redirect to /moved arrives somewhere; the one to "/" meets the same redirect
      // again and must be given up.
      return request.starts_with("GET /moved ") ? WebServer::Answer("there") : sent;
    });
    // At most 100 bytes are accepted, so the answer of 101 fails. The silent server can only end
    // by the time limit, hence 0s.
    const std::optional<Bytes> answer = CZR_Url(server.GetAddress(), sent.empty() ? 0s : 60s).Get(100);
    EXPECT_EQ(answer ? std::optional(std::string(ZR_AsText(*answer))) : std::nullopt, got) << sent;
  }
  EXPECT_FALSE(CZR_Url("file:///etc/passwd").Get(1'000'000));
}

TEST(Url, FormsAreEncodedAndFilesGoInParts) {
  const WebServer echo([](const std::string& request) { return WebServer::Answer(request); });
  const auto post = [&](const std::vector<FormField>& fields) {
    return std::string(ZR_AsText(CZR_Url(echo.GetAddress()).Post(fields, 10'000).value_or(Bytes())));
  };
  EXPECT_THAT(post({{"user", "a b&c"}, {"x", "é"}}),
              AllOf(StartsWith("POST / "), EndsWith("\r\n\r\nuser=a%20b%26c&x=%C3%A9")));
  // The length is given because the text would otherwise end at its zero byte. A field with a file
  // name turns the form into parts.
  const std::string bytes("P\0K", 3);
  EXPECT_THAT(post({{"title", "a b"}, {"file", bytes, "my.zip"}}),
              AllOf(HasSubstr("name=\"title\"\r\n\r\na b\r\n"), HasSubstr("filename=\"my.zip\""), HasSubstr(bytes)));
}
