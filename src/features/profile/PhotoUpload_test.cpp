/*
 * Checks how the store's replies are read and which hosts count as its own. Nothing goes over the
 * network: the parsers get literal replies, and the domain test is called directly. Malformed
 * input must give an empty or failed result rather than an exception.
 */
#include "features/profile/PhotoUpload.h"

#include <gtest/gtest.h>

#include "app/Servers.h"

namespace velora {
namespace {

using Outcome = PhotoUpload::Outcome;

TEST(PhotoUpload, FindsTheHostInWhateverStandsAroundIt) {
  const std::string route = R"({"domain":{"default":"b"},"a":{"u":"a.example"},"b":{"u":"up.b.example:81"}})";
  EXPECT_EQ(PhotoUpload::hostIn("photoRoute(" + route + "); // ok"), "up.b.example:81");
  // The cases break off at different steps: no braces, reversed or single ones, a domain that is
  // no object, a missing entry, and an address that is a number.
  for (const char* broken :
       {"", "}{", "{", R"({"domain":"b","b":{"u":"x"}})", R"({"domain":{"default":"b"}})",
        R"({"domain":{"default":"b"},"b":{"u":7}})", "[1]"}) {
    EXPECT_EQ(PhotoUpload::hostIn(broken), "") << broken;
  }
}

TEST(PhotoUpload, ReadsOneOutcomeOfEachReply) {
  // The second case holds both an error and an address, and the error must win.
  const std::tuple<std::string, Outcome::End, std::string> cases[] = {
      {R"(cb({"url":"http://p.example/1.jpg"}))", Outcome::Stored, "http://p.example/1.jpg"},
      {R"({"error":"满了","url":"http://p.example/1.jpg"})", Outcome::Refused, "满了"},
      {R"({"error":{"code":-3}})", Outcome::Refused, R"({"code":-3})"},
      {R"({"url":"file:///etc/passwd"})", Outcome::Failed, ""},
      {R"({"url":""})", Outcome::Failed, ""},
      {"busy", Outcome::Failed, ""},
  };
  for (const auto& [reply, end, text] : cases) {
    const Outcome outcome = PhotoUpload::outcomeIn(reply);
    EXPECT_EQ(outcome.end, end) << reply;
    EXPECT_EQ(outcome.text, text) << reply;
  }
}

TEST(PhotoUpload, SendsPicturesToTheStoresOwnHostsOnly) {
  for (const char* own : {"photos.example", "up3.photos.example", "up3.photos.example:8080"}) {
    EXPECT_TRUE(Servers::belongs(own, "photos.example")) << own;
  }
  // Here the domain is only the tail of a longer name, or stands in front, in a path, behind a #
  // or an @, or the port is malformed.
  for (const char* other : {"evilphotos.example", "photos.example.evil", "evil.example/photos.example", "",
                            "evil.example#.photos.example", "a@photos.example", "photos.example:80:evil",
                            ".photos.example/x", "photos.example:8x"}) {
    EXPECT_FALSE(Servers::belongs(other, "photos.example")) << other;
  }
  EXPECT_FALSE(Servers::belongs("photos.example", "")) << "no domain is set";
}

}  // namespace
}  // namespace velora
