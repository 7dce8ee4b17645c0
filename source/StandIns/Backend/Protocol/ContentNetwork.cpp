/*
 * Registers one GET path for each page when it is constructed, and one pattern for bundles, which
 * are looked up in the seed at each request. Both end in FileAnswer, which tags the content with
 * its MD5, so that a client that has the same content gets a 304 without a body.
 */
#include "StandIns/Backend/Protocol/ContentNetwork.h"

#include "Foundation/Bytes.h"

namespace StandIns {

static std::string ContentTypeOf(std::string_view file) {
    constexpr std::pair<std::string_view, const char *> types[] = {{".html", "text/html; charset=utf-8"},
                                                                   {".json", "application/json"},
                                                                   {".png", "image/png"},
                                                                   {".svg", "image/svg+xml"},
                                                                   {".xml", "application/xml"},
                                                                   {".zip", "application/zip"}};
    for (const auto &[ending, type] : types) {
        if (file.ends_with(ending))
            return type;
    }
    return "application/octet-stream";
}

static Answer FileAnswer(const Request &request, std::string_view name, const std::string &content) {
    const std::string tag = '"' + ToHex(Md5(content)) + '"';
    // The header may list several tags, so this searches in it instead of comparing. The quotes
    // are part of the tag, so only a whole one matches.
    Answer answer = Contains(request.Header("If-None-Match"), tag) ? Answer::OfStatus(304)
                                                                   : Answer::OfBytes(content, ContentTypeOf(name));
    answer.headers["ETag"] = tag;
    return answer;
}

ContentNetwork::ContentNetwork(Frame &frame) : Service(frame) {
    FileSet pages = frame.Seed().Files("pages");
    // Only fills a gap: emplace leaves the file alone if the seed's pages have their own.
    pages.emplace("crossdomain.xml", "<?xml version=\"1.0\"?>\n<cross-domain-policy/>\n");
    // "help/index.html" is served at "/help/", but a top-level "index.html" at "/index.html", as
    // its name contains no slash to match. The handler captures a copy of the page, because the
    // local set is gone when requests arrive.
    for (const auto &page : pages)
        frame.OnPath("GET", "/" + Replace(page.first, "/index.html", "/"),
                     [page](const Request &request) { return FileAnswer(request, page.first, page.second); });
    frame.OnPath("GET", "/cdn/{platform}/{version}/{bundle}/{hash}",
                 std::bind_front(&ContentNetwork::ServeBundle, this));
}

// Finds a bundle by its hash alone, since the versions of one bundle lie in folders of different names. The game sends
// the hash of the archive or, if its manifest doesn't list the bundle, that of the name.
Answer ContentNetwork::ServeBundle(const Request &request) {
    const std::string &hash = request.arguments.at("hash");
    for (const auto &[name, bundle] : frame.Seed().Bundles()) {
        if (hash == bundle.hash || hash == ToHex(Md5(name)))
            return FileAnswer(request, ".zip", bundle.archive);
    }
    throw Refusal(404, "There is no such bundle");
}

BACKEND_SERVICE(ContentNetwork)

}
