/*
 * Checks how pictures fetched over HTTP are kept on disk, revalidated when stale, and not kept
 * after a failure. Serve scripts the backend's next answer and Fetch runs a request through one of
 * the caches. The width of a picture tells which answer it came from, so a wrong width reveals a
 * wrong source.
 */
#include "CommonSdk/Injection/HostCommonService.h"
#include "CommonSdk/Settings/CommonSettings.h"
#include "Engine/Assets/Images/HttpCacheService.h"
#include "Hostside/ContentFixture.h"
#include "StandIns/Backend/TestBackend.h"

namespace Norvex {

using StandIns::Answer;
using StandIns::Fault;

namespace {

struct ImageCacheTest : ContentTest {
    ImageCacheTest() {
        Kelvane::CommonSdk::HostCommonService::Init(Kelvane::CommonSdk::CommonSettingsBuilder::Create("game").Build());
        caches.emplace(config);
    }

    // Makes the backend answer the next request with a picture of this width.
    void Serve(int width, const std::string &cacheControl = {}) {
        Answer answer = Answer::OfBytes(Texture2D::Create(width, 1)->EncodeToPng(), "image/png");
        // The tag follows from the width: a picture 2 wide gets "tag2", which a later revalidation
        // has to send back.
        answer.headers["ETag"] = "tag" + ToText(width);
        if (!cacheControl.empty())
            answer.headers["Cache-Control"] = cacheControl;
        backend.AddFault("/face", Fault::Scripted(answer));
    }
    HttpCacheService::Result Fetch(HttpImageCache &cache, const std::shared_ptr<Texture2D> &texture = nullptr) {
        const auto result = cache.GetTextureAsync(backend.Address() + "/face", texture);
        // The request finishes during these frames; its value is read right after them.
        Step(4);
        return result->Value();
    }
    int FetchedWidth() { return Require(Fetch(caches->DefaultImageCache()).Texture).Width(); }

    TestBackend backend;
    const HttpCacheService::Config config{{}, {{.Name = "friends"}}};
    std::optional<HttpCacheService> caches;
};

}

TEST_F(ImageCacheTest, APictureIsServedFromTheDiskWhileFreshAndThenRevalidated) {
    Serve(2);
    EXPECT_EQ(FetchedWidth(), 2);
    // New caches hold nothing in memory, so the next picture has to come from the disk.
    caches.emplace(config);
    // Without a Cache-Control header the picture is still fresh after 11 hours, but no longer
    // after 11 + 2 = 13.
    clock.Advance(TimeSpan::FromHours(11));
    EXPECT_EQ(FetchedWidth(), 2);
    EXPECT_EQ(backend.Requests("/face").size(), 1u);

    clock.Advance(TimeSpan::FromHours(2));
    backend.AddFault("/face", Fault::Status(304));
    EXPECT_EQ(FetchedWidth(), 2);
    EXPECT_EQ(backend.Requests("/face").back().Header("If-None-Match"), "tag2");
    // The next fetch doesn't reach the backend, so this answer stays queued until the "friends"
    // cache asks for the same address.
    Serve(3, "public, max-age=60, immutable");
    EXPECT_EQ(FetchedWidth(), 2) << "the 304 has made it fresh again";

    const std::shared_ptr<Texture2D> own = Texture2D::Create(9, 9);
    // The picture is loaded into the texture passed in, which changes from 9 to 3 wide and is
    // itself the result.
    EXPECT_EQ(Fetch(caches->GetImageCache("friends"), own).Texture, own);
    EXPECT_EQ(own->Width(), 3) << "another cache shares nothing";
    // One second past max-age=60; "immutable" doesn't keep the picture fresh any longer.
    clock.Advance(TimeSpan::FromSeconds(61));
    Serve(4);
    EXPECT_EQ(Fetch(caches->GetImageCache("friends")).Texture->Width(), 4);
}

TEST_F(ImageCacheTest, EveryFailureIsAnsweredAndNoneIsKept) {
    // An HTTP error passes on its status without an exception. An unreadable or lost answer has no
    // status, so it gives -1 and an exception.
    const std::pair<Fault, int> cases[] = {
        {Fault::Status(404), 404}, {Fault::Status(503), 503}, {Fault::Malformed(), -1}, {Fault::Lost(), -1}};
    for (const auto &[fault, status] : cases) {
        backend.AddFault("/face", fault);
        const HttpCacheService::Result result = Fetch(caches->DefaultImageCache());
        EXPECT_FALSE(result.DidSucceed());
        EXPECT_EQ(result.StatusCode, status);
        EXPECT_EQ(bool(result.Exception), status == -1);
    }
    // The address is the same as in the failures, so a failure that had been kept would show up
    // here.
    Serve(2);
    EXPECT_EQ(FetchedWidth(), 2);
}

}
