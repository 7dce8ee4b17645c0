#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Signal.h"
#include "Foundation/Text.h"
#include "Foundation/Time.h"
#include "Hostside/Frames/Routine.h"

#include <map>
#include <memory>
#include <stop_token>
#include <string>

namespace Hostside {

using WebHeaders = std::map<std::string, std::string, LessIgnoringCase>;

// Takes the body of a response piece by piece, instead of keeping it in memory. An exception ends the request.
class DownloadHandler {
public:
    virtual ~DownloadHandler() = default;

    // Called before the first piece, if the server announces the length.
    virtual void ReceiveContentLength(int64_t length) {}
    // Called with each piece of the body. Returning false ends the request.
    virtual bool ReceiveData(ByteView piece) = 0;
    // Called when the whole body has arrived.
    virtual void CompleteContent() {}
};

// Cookies that servers have set and expect back (RFC 6265), in memory. Requests on any threads may share one jar.
class CookieJar {
public:
    CookieJar();
    ~CookieJar();

private:
    friend class WebRequest;
    struct Shared;

    const std::unique_ptr<Shared> shared;
};

// Why a request has got no complete answer.
enum class WebFailure : uint8_t {
    None,
    // The server's name is unknown, there is no way to it, or it refuses the connection.
    NoConnection,
    Timeout,
    Other
};

// One request over HTTP. It makes progress between frames, so everything here, handlers included, happens on the main
// thread. It can be polled or awaited, and ends when the object is destroyed.
//
//     WebRequest request("GET", address);
//     request.Send();
//     co_await request;
//     if (request.ResponseCode() == 200)
//         Show(request.Body());
//
// Only http and https are spoken, also after redirects, and the certificates of servers are checked. No proxy
// is asked for addresses of this machine. A body without a "Content-Type" goes as "application/octet-stream".
class WebRequest final : public Target, public IWaitable {
public:
    WebRequest(std::string method, std::string address);
    ~WebRequest() override;
    WebRequest(const WebRequest &) = delete;
    WebRequest &operator=(const WebRequest &) = delete;

    // --- Before sending ---

    // Replaces an earlier header of the same name. Throws an ArgumentError for texts that would begin another line.
    void SetHeader(std::string_view name, std::string_view value);
    void SetBody(Bytes bytes) { body = std::move(bytes); }
    // Asks the server whether it wants a large body before sending it.
    void SetUsesContinue(bool uses) { usesContinue = uses; }
    void SetDownloadHandler(std::shared_ptr<DownloadHandler> newHandler) { handler = std::move(newHandler); }
    void SetCookies(std::shared_ptr<CookieJar> jar) { cookies = std::move(jar); }
    // The longest time for which nothing at all may happen before the request fails. While data keeps moving, it may
    // take any time.
    void SetSilenceLimit(TimeSpan limit) { silenceLimit = limit; }
    // Limits the length of the response's body: a longer one is a failure, so that no server can fill the memory. 0
    // sets no limit, for download handlers.
    void SetSizeLimit(int64_t bytes) { sizeLimit = bytes; }

    void Send();
    // Replaces Send on threads without frames: returns when the request is over. Only this thread may touch the object.
    // The limit is in real time for the whole exchange, and replaces the silence limit.
    void SendAndWait(TimeSpan limit, std::stop_token stop = {});
    // Ends the request. Nothing follows, not even OnCompleted.
    void Abort();

    // --- During the request and afterwards ---

    bool IsOver() const override { return state == State::Over; }
    // Not raised if the request was aborted.
    Signal<WebRequest> OnCompleted;

    // From 0 to 1. If the length is unknown, it only comes nearer to 1 until the end.
    float UploadProgress() const;
    float DownloadProgress() const;
    int64_t DownloadedBytes() const { return received; }

    // Whether no complete answer has arrived: there was no connection, silence, too long a body, or the request was
    // ended from this side. An answer with a code of 400 or more is a complete one.
    bool IsConnectionError() const { return Failure() != WebFailure::None; }
    WebFailure Failure() const { return failure; }
    bool IsHttpError() const { return ResponseCode() >= 400; }
    // What went wrong, in words, also if the server answered with an error. Empty if all went well.
    std::string Error() const;

    // 0 until there is a response, and after a connection error.
    int ResponseCode() const { return code; }
    // The headers of the response; after redirects, those of the last one. Values of the same name are joined with a
    // comma and a space.
    const WebHeaders &ResponseHeaders() const { return responseHeaders; }
    // Empty with a download handler.
    const Bytes &Body() const { return responseBody; }

private:
    friend class WebLoop;
    enum class State : uint8_t { New, Sent, Over };
    struct Transfer;

    // Passes on what has arrived since the last frame.
    void HandOver();
    void HandOverTo(DownloadHandler &taker, ByteView piece);
    void Begin();
    void Finish(WebFailure kind, std::string reason);

    const std::string method;
    const std::string address;
    WebHeaders headers;
    Bytes body;
    bool usesContinue = true;
    std::shared_ptr<DownloadHandler> handler;
    std::shared_ptr<CookieJar> cookies;
    TimeSpan silenceLimit = TimeSpan::FromSeconds(60);
    int64_t sizeLimit = 64 << 20;

    State state = State::New;
    std::unique_ptr<Transfer> transfer;
    int code = 0;
    std::string statusLine;
    WebHeaders responseHeaders;
    Bytes responseBody;
    int64_t received = 0;
    WebFailure failure = WebFailure::None;
    std::string failureText;
};

}

using namespace Hostside;
