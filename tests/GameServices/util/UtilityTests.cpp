/*
 * Checks the small helpers beneath the client on their own, without starting one: conversions,
 * buffers, back-off times, requests and the byte pipe. Most cases compare a result with a worked
 * value at a limit, such as a full buffer or the size at which compression begins. The pipe tests
 * run a second thread, as its writer and reader may have to wait for each other.
 */
#include "Foundation/Json.h"
#include "GameServices/net/HttpDate.h"
#include "GameServices/net/NetworkRequest.h"
#include "GameServices/net/PipelineStream.h"
#include "GameServices/system/NullSystemServices.h"
#include "GameServices/util/ErrorUtils.h"
#include "GameServices/util/ExponentialBackOff.h"
#include "GameServices/util/FIFOBuffer.h"
#include "GameServices/util/NumericUtils.h"
#include "GameServices/util/RingBuffer.h"
#include "GameServices/util/SocialUtils.h"
#include "GameServices/util/Utils.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <future>
#include <numeric>

namespace gs::util {

using net::NetworkRequest;
using testing::ElementsAre;

TEST(ClientUtilities, NamesIdsAndTexts) {
    // The number is taken as eight bytes, lowest first, so 1 is 01 followed by seven zeros. "AQ=="
    // holds a single byte and is too short to be read back.
    EXPECT_EQ(NumericUtils::ToBase64URLSafe(1), "AQAAAAAAAAA=");
    EXPECT_EQ(NumericUtils::ToLongFromBase64URLSafe("__________8="), -1);
    EXPECT_THROW(NumericUtils::ToLongFromBase64URLSafe("AQ=="), OutOfRangeError);

    EXPECT_TRUE(SocialUtils::IsValidSocialId(SocialUtils::GetSocialId("facebook", "1")));
    for (const char *invalid : {"fb", "siwa", "xy123"})
        EXPECT_FALSE(SocialUtils::IsValidSocialId(invalid)) << invalid;
    EXPECT_EQ(SocialUtils::AdaptSocialIdToGsFormat("siwa", "0.a"), "siwa0-a");
    EXPECT_EQ(SocialUtils::AdaptSocialIdFromGsFormat("fb0-a"), "fb0-a");

    EXPECT_EQ(Utils::CompareObjects(2, 2.0), 0);
    // As doubles these two would be equal, so whole numbers have to be compared as such.
    EXPECT_EQ(Utils::CompareObjects(INT64_MAX - 1, INT64_MAX), -1);
    EXPECT_THROW(Utils::CompareObjects("2", 2), Error);
    // With too few arguments the format and what was given come back in a marked text, and nothing
    // is thrown.
    EXPECT_EQ(Utils::SafeFormat("{0}{1}", std::array{FormatArgument("a")}), "!!![{0}{1}|a]!!!");
    EXPECT_EQ(Json::Stringify(Utils::ParseQueryString("app://x?a=1&b")), R"({"a":"1","b":""})");

    const Dictionary error = ErrorUtils::ErrorAsData(std::make_exception_ptr(FormatError("torn")));
    EXPECT_EQ(error["t"].AsText(), "Foundation.FormatError");
    EXPECT_THAT(Json::Stringify(error["s"]), testing::HasSubstr(R"x("m":"TestBody()")x"));
}

TEST(ClientUtilities, ARingKeepsTheLastRecords) {
    RingBuffer ring(3);
    const std::vector<Dictionary> records(4);
    for (const Dictionary &record : records)
        ring.Push(record);
    EXPECT_TRUE(ring.Elements() == std::vector(records.begin() + 1, records.end()));
    // Four records went into three places, so the first is gone. The current element is the oldest
    // one left, records[1].
    EXPECT_TRUE(ring.GetLastElement() == records[3] && ring.GetCurrentElement() == records[1]);
}

TEST(ClientUtilities, AByteQueueWrapsAndGivesWhatIsThere) {
    util::FIFOBuffer queue(8);
    Bytes target(10);
    queue.Write(std::string_view("abcdef"));
    queue.Read(target, 0, 4);
    // Two of the eight places are still taken by "ef", so these five bytes wrap round and leave
    // one free. The next two do not fit and are refused whole, as the final read shows.
    queue.Write(std::string_view("ghijk"));
    EXPECT_THROW(queue.Write(std::string_view("lm")), ArgumentError);
    EXPECT_EQ(ByteView(target).Text().substr(0, size_t(queue.Read(target))), "efghijk");
}

TEST(ClientUtilities, TheBackOffDoublesUpToItsLimit) {
    struct : system::NullSystemServices {
        // Notes the bounds and returns the lower one, which makes the random choice predictable.
        int32_t RandomInt(int32_t start, int32_t end) override { return bounds.emplace_back(start, end).first; }
        std::vector<std::pair<int, int>> bounds;
    } sys;
    ExponentialBackOff backOff(sys);
    for (int i = 0; i < 7; ++i)
        backOff.NextBackOff();
    backOff.Reset();
    backOff.NextBackOff();
    using P = std::pair<int, int>;
    // The bounds lie half below and half above a delay that starts at 10000 and doubles. The sixth
    // would be 320000 but is held at 300000, which also caps the upper bound. Reset returns to the
    // start.
    EXPECT_THAT(sys.bounds, ElementsAre(P(5000, 15000), P(10000, 30000), P(20000, 60000), P(40000, 120000),
                                        P(80000, 240000), P(150000, 300000), P(150000, 300000), P(5000, 15000)));
}

TEST(ClientUtilities, RequestsEncodeTheirBodiesAndQueries) {
    for (const size_t size : {200, 201}) {
        // The two quotes of the JSON text make up the missing two bytes, so the body is exactly
        // 200 or 201 bytes long, on either side of the compression limit.
        const NetworkRequest request({.contentType = "application/json", .body = std::string(size - 2, 'x')});
        EXPECT_EQ(request.ContentEncoding(), size == 200 ? "identity" : "gzip");
        EXPECT_EQ(size == 200 ? request.Body : GZipDecompress(request.Body), ByteView(*request.RawBodyString).Copy());
    }
    const NetworkRequest form({.contentType = "application/x-www-form-urlencoded",
                               .body = Dictionary{{"n", nullptr}, {"a", 1}, {"b", Dictionary{{"c", "x y"}}}}});
    // The null entry is dropped. The inner dictionary becomes the text c=x y, which is encoded
    // once as a whole.
    EXPECT_EQ(form.RawBodyString, "a=1&b=c%3Dx%20y");
    for (const auto &[url, whole] : {std::pair("u", "u?k=%26"), {"u?", "u?k=%26"}, {"u?a", "u?a&k=%26"}})
        EXPECT_EQ(NetworkRequest({.url = url, .queryParams = {{"k", "&"}}}).BuildUrl(), whole);

    net::NetworkResponse response;
    // 0xE9 is é in ISO 8859-1 but no complete character in UTF-8, so the right text proves that
    // the header was heeded.
    response.Body = {0xE9};
    response.SetHeaders({{"Content-Encoding", "iso-8859-1"}});
    EXPECT_EQ(response.GetStringBody(), "é");
    for (const char *date :
         {"Sun, 06 Nov 1994 08:49:37 GMT", "Sunday, 06-Nov-94 08:49:37 GMT", "Sun Nov  6 08:49:37 1994"})
        EXPECT_EQ(net::HttpDate::Parse(date).ToUtc().UnixSeconds(), 784111777) << date;
}

TEST(PipelineStream, CarriesPiecesOfAnySize) {
    Bytes sent(50'000);
    std::iota(sent.begin(), sent.end(), 0);
    net::PipelineStream pipe;
    const std::jthread producer([&] {
        pipe.Write(ByteView(sent).first(3000));
        pipe.Write(ByteView(sent).subspan(3000));
        pipe.Flush();
    });
    MemoryStream received(pipe.ReadBytes(7));
    // Moves to the end of the seven bytes already read, so that CopyTo appends the rest instead of
    // writing over them.
    received.SetPosition(7);
    pipe.CopyTo(received);
    EXPECT_EQ(received.Content(), sent);
}

TEST(PipelineStream, NeitherSideWaitsForOneThatHasFailed) {
    net::PipelineStream abandoned(8);
    auto writer = std::async(std::launch::async, [&] { abandoned.Write(Bytes(100)); });
    // Returns once the writer has filled the eight places, so the writer is surely at work with
    // most of its 100 bytes left when the pipe is closed.
    abandoned.ReadBytes(8);
    abandoned.Close();
    EXPECT_THROW(writer.get(), InvalidOperationError);

    net::PipelineStream broken(8);
    auto reader = std::async(std::launch::async, [&] { broken.ReadToEnd(); });
    // The reader may be waiting already or may come later. In both cases it must get this very
    // error, which get() throws again here.
    broken.Fail(std::make_exception_ptr(FormatError("torn")));
    EXPECT_THROW(reader.get(), FormatError);
}

}
