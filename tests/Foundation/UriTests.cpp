/*
 * Holds Uri's parsing, normal form, refusals, parts and escaping to fixed examples, and checks
 * which parts UriBuilder leaves alone.
 */
#include "Foundation/Errors.h"
#include "Foundation/Uri.h"

#include <gtest/gtest.h>

TEST(Uri, IsReadIntoItsNormalForm) {
    // Port 80 is dropped for http but kept for https, so the default depends on the scheme. A
    // percent sign without two hex digits is data and becomes %25, while %2F stays escaped.
    const std::pair<const char *, const char *> cases[] = {
        {" HTTP://Play.Example.COM:80 ", "http://play.example.com/"},
        {"https://example.com:80/a/./b/../c/..", "https://example.com:80/a/"},
        {"http://example.com/../../a//b", "http://example.com/a//b"},
        {"http://example.com\\a b/%2F%zz?q={é}#x y#", "http://example.com/a%20b/%2F%25zz?q=%7B%C3%A9%7D#x%20y%23"},
        {"http://example.com/a\r\nHost: b", "http://example.com/a%0D%0AHost:%20b"},
        {"http://[::1]:8080?a", "http://[::1]:8080/?a"},
        {"file:///tmp/a", "file:///tmp/a"},
        {"mailto:ann@example.com", "mailto:ann@example.com"},
    };
    for (const auto &[text, normal] : cases) {
        EXPECT_EQ(Uri(text).AbsoluteUri(), normal);
        // The normal form must parse to an equal Uri: %25zz may not grow into %2525zz.
        EXPECT_EQ(Uri(normal), Uri(text));
    }
}

TEST(Uri, RefusesWhatIsNoAbsoluteAddress) {
    for (const char *text : {"", "/logs", "example.com/a", "1a://b", "http://", "http:a", "http://a b/",
                             "x:", "http://a:65536", "http://a:-1", "http://a:8x", "http://[::1", "http://[g]/"}) {
        EXPECT_FALSE(Uri::TryParse(text)) << text;
        EXPECT_THROW(Uri{text}, FormatError) << text;
    }
}

TEST(Uri, TellsItsPieces) {
    // What stands before the @ is user info, so the loopback address there must not decide the
    // host.
    const Uri uri("https://127.0.0.1@127.example.com/a%20b?c=d#e");
    EXPECT_EQ(uri.Host(), "127.example.com");
    EXPECT_FALSE(uri.IsLoopback());
    EXPECT_EQ(uri.Port(), 443);
    EXPECT_EQ(uri.PathAndQuery(), "/a%20b?c=d");
    EXPECT_TRUE(Uri("http://127.0.0.1:5000").IsLoopback());
    EXPECT_EQ(Uri::FromFile("/a b/100%20#?.txt").LocalPath(), "/a b/100%20#?.txt");
}

TEST(Uri, EscapesDataAndWholeAddresses) {
    EXPECT_EQ(Uri::EscapeDataString("a b/é~%20"), "a%20b%2F%C3%A9~%2520");
    EXPECT_EQ(Uri::EscapeUriString("http://a/b c?d={e}&f=%20"), "http://a/b%20c?d=%7Be%7D&f=%20");
    // A plus sign stays a plus sign, and broken escapes pass through unchanged.
    EXPECT_EQ(Uri::UnescapeDataString("a%20b+%c3%A9%2%-1%"), "a b+é%2%-1%");
}

TEST(Uri, BuilderChangesOnlyPathAndQuery) {
    UriBuilder builder("https://ann@example.com:8443/old?old#end");
    // The question mark becomes %3F, since it would otherwise start the query.
    builder.SetPath("a\\b%2F?");
    builder.SetQuery("c=#");
    EXPECT_EQ(builder.Uri().AbsoluteUri(), "https://ann@example.com:8443/a/b%2F%3F?c=%23#end");
}
