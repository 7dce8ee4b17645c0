#include "StandIns/Backend/Social/ShortLinks.h"

#include "StandIns/Backend/Accounts/Accounts.h"
#include "StandIns/Backend/Protocol/Trees.h"
#include "StandIns/Backend/Social/Newcomers.h"
#include "StandIns/Backend/Social/SocialRequests.h"

namespace StandIns {

ShortLinks::ShortLinks(Frame &frame) : Service(frame) {
    database.Define("CREATE TABLE IF NOT EXISTS shortLinks(code TEXT PRIMARY KEY, url TEXT)");
    frame.OnPath("POST", "/shorturl/shorten", std::bind_front(&ShortLinks::Shorten, this));
    frame.OnPath("GET", "/s/{code}", std::bind_front(&ShortLinks::Follow, this));
}

Answer ShortLinks::Shorten(const Request &request) {
    frame.Get<Accounts>().Caller(request);
    const std::string url = RequiredText(BoundedBody(request), "url");
    // The address is later sent in a header, so it may only have plain characters.
    const bool isPlain = std::ranges::all_of(url, [](char letter) { return letter > ' ' && letter <= '~'; });
    if (!isPlain || url.size() > 4096 || !(url.starts_with("http://") || url.starts_with("https://")))
        throw SocialRefusal(400, "That is no web address");
    const std::string code = frame.NewId().substr(0, 12);
    database.Run("INSERT INTO shortLinks VALUES(?, ?)", {code, url});
    frame.Get<Newcomers>().AwaitOneThrough(url);
    return Answer::OfJson(Dictionary{{"result", frame.Address() + "/s/" + code}});
}

Answer ShortLinks::Follow(const Request &request) {
    const Value url = database.Cell("SELECT url FROM shortLinks WHERE code = ?", {request.arguments.at("code")});
    if (url.IsNull())
        throw SocialRefusal(404, "There is no such link");
    if (request.Header("accept") == "text/uri-list")
        return Answer::OfBytes(std::string(url.AsText()), "text/uri-list");
    return {.status = 302, .headers = {{"Location", std::string(url.AsText())}}};
}

BACKEND_SERVICE(ShortLinks)

}
