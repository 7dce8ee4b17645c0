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

// Takes the body of a response piece by piece, in place of keeping it in memory. What it throws ends the request.
class DownloadHandler {
public:
    virtual ~DownloadHandler() = default;

    // Before the first piece, where the server announces it.
    virtual void ReceiveContentLength(int64_t length) {}
    // False ends the request.
    virtual bool ReceiveData(ByteView piece) = 0;
    // The whole body has come.
    virtual void CompleteContent() {}
};

// What servers have set and expect back (RFC 6265), in memory. Requests of any threads may share one.
class CookieJar {
public:
    CookieJar();
    ~CookieJar();

private:
    friend class WebRequest;
    struct Shared;

    const std::unique_ptr<Shared> shared;
};

// Why no whole answer has come.
enum class WebFailure : uint8_t {
    None,
    // The server's name is unknown, there is no way to it, or it refuses the connection.
    NoConnection,
    Timeout,
    Other
};

// One request over HTTP. It makes progress between frames, so everything here, handlers included, happens on the main
// thread. It can be polled or awaited; with the object, the request ends.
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

    // Takes the place of an earlier one. An ArgumentError for texts that would begin another line.
    void SetHeader(std::string_view name, std::string_view value);
    void SetBody(Bytes bytes) { body = std::move(bytes); }
    // Asks the server whether it wants a large body before sending it.
    void SetUsesContinue(bool uses) { usesContinue = uses; }
    void SetDownloadHandler(std::shared_ptr<DownloadHandler> newHandler) { handler = std::move(newHandler); }
    void SetCookies(std::shared_ptr<CookieJar> jar) { cookies = std::move(jar); }
    // How long nothing at all may happen. A request that keeps moving may take any time.
    void SetSilenceLimit(TimeSpan limit) { silenceLimit = limit; }
    // A longer body is a failure, so that no server can fill the memory. 0 sets no limit, for download handlers.
    void SetSizeLimit(int64_t bytes) { sizeLimit = bytes; }

    void Send();
    // In place of Send, on any thread, which then is the only one to touch this object: returns when the request is
    // over. It needs no frames. The limit is real time for the whole exchange, and takes the place of the silence
    // limit.
    void SendAndWait(TimeSpan limit, std::stop_token stop = {});
    // Nothing comes after this, no completion either.
    void Abort();

    // --- While it runs and afterwards ---

    bool IsOver() const override { return state == State::Over; }
    // Not when it was aborted.
    Signal<WebRequest> OnCompleted;

    // From 0 to 1. Where the length is unknown it only comes nearer to 1 until the end.
    float UploadProgress() const;
    float DownloadProgress() const;
    int64_t DownloadedBytes() const { return received; }

    // No whole answer has come: no connection, silence, too long a body, or an end from this side. An answer with a
    // code of 400 and more is one.
    bool IsConnectionError() const { return Failure() != WebFailure::None; }
    WebFailure Failure() const { return failure; }
    bool IsHttpError() const { return ResponseCode() >= 400; }
    // What went wrong, in words; empty for a good answer.
    std::string Error() const;

    // 0 as long as there is none, and for good after a connection error.
    int ResponseCode() const { return code; }
    // Of the last response, when redirects came before. Several of one name are joined with ", ".
    const WebHeaders &ResponseHeaders() const { return responseHeaders; }
    // Empty with a download handler.
    const Bytes &Body() const { return responseBody; }

private:
    friend class WebLoop;
    enum class State : uint8_t { New, Sent, Over };
    struct Transfer;

    // Passes on what has come since the last frame.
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
