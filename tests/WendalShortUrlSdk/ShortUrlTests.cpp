/*
 * Checks that a shortened link leads back to its long address with the query intact, and that
 * unusable addresses and backend faults end in an exception.
 */
#include "AuthSdk/AccountFixture.h"
#include "SocialFrameSdk/BadBackends.h"

#include "Hostside/Web/WebRequest.h"
#include "WendalShortUrlSdk/WendalShortUrl.h"

namespace Kelvane::WendalShortUrlSdk {
namespace {

class ShortUrlTest : public AccountTest {
protected:
    ShortUrlTest() {
        LogIn();
        WendalShortUrl::Init();
    }
    std::string Shorten(const std::string &url) { return Await(WendalShortUrl::Service()->Shorten({url})); }
};

TEST_F(ShortUrlTest, TheShortLinkLeadsToTheLongOne) {
    // The escapes must survive shortening: link=a%3Fb%3Dc has to arrive as the single value a?b=c.
    WebRequest visit("GET", Shorten(backend.Address() + "/pictures/7?link=a%3Fb%3Dc"));
    visit.Send();
    // The limit of 100 steps turns a visit that never ends into a failed check instead of a hang.
    for (int frame = 0; frame < 100 && !visit.IsOver(); ++frame)
        Step();
    EXPECT_EQ(visit.ResponseCode(), 200);
    ASSERT_EQ(backend.Requests("/pictures/7").size(), 1u);
    EXPECT_EQ(backend.Requests("/pictures/7")[0].query.find("link")->second, "a?b=c");

    for (const char *noAddress : {"", "file:///etc/passwd", "http://a/\r\nSet-Cookie: b"})
        EXPECT_THROW(Shorten(noAddress), GenericException) << noAddress;
}

TEST_F(ShortUrlTest, ABadBackendFailsTheCall) {
    for (const auto &[name, fault] : BadBackends()) {
        backend.AddFault("/shorturl/", fault);
        const auto link = WendalShortUrl::Service()->Shorten({"http://a/"});
        EXPECT_ANY_THROW(Await(link)) << name;
        // Shows that the future itself has ended, not just the wait for it.
        EXPECT_TRUE(link->IsDone()) << name;
    }
}

}
}
