/*
 * Runs HTTP requests with libcurl, either many at once between frames or one at a time on a
 * blocking thread. Begin builds a Transfer from the request's settings; Send puts it into
 * WebLoop's set, while SendAndWait drives a set of its own. The library's callbacks store headers
 * in the request and body bytes in `pending`. HandOver later passes the bytes on, watches for
 * silence and calls Finish, which drops the Transfer before it raises OnCompleted. Requests to a
 * stepped server share the loop's set, but the frame waits for them.
 */
#include "Hostside/Web/WebRequest.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Web/SteppedServer.h"
#include "Hostside/Web/WebLoop.h"

#include <curl/curl.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <mutex>

namespace Hostside {

static constexpr const char *protocols = "http,https";
static constexpr const char *timeoutText = "Request timeout";
static constexpr long mostRedirects = 20;
static constexpr size_t mostHeaderBytes = 1 << 20;

// One mutex serves every kind of lock the library asks for. It is recursive, so a thread that
// holds it for one kind can take it again for another.
struct CookieJar::Shared {
    Shared() {
        const curl_lock_function lock = [](CURL *, curl_lock_data, curl_lock_access, void *held) {
            static_cast<std::recursive_mutex *>(held)->lock();
        };
        const curl_unlock_function unlock = [](CURL *, curl_lock_data, void *held) {
            static_cast<std::recursive_mutex *>(held)->unlock();
        };
        curl_share_setopt(handle, CURLSHOPT_USERDATA, &mutex);
        curl_share_setopt(handle, CURLSHOPT_LOCKFUNC, lock);
        curl_share_setopt(handle, CURLSHOPT_UNLOCKFUNC, unlock);
        curl_share_setopt(handle, CURLSHOPT_SHARE, CURL_LOCK_DATA_COOKIE);
    }
    ~Shared() { curl_share_cleanup(handle); }

    std::recursive_mutex mutex;
    CURLSH *const handle = curl_share_init();
};

CookieJar::CookieJar() : shared(std::make_unique<Shared>()) {}

CookieJar::~CookieJar() = default;

// The hosts that the user has named, and this machine.
static std::string HostsWithoutProxy() {
    const char *named = getenv("no_proxy") ? getenv("no_proxy") : getenv("NO_PROXY");
    const std::string others = named ? named : "";
    return others == "*" ? others : "localhost,127.0.0.0/8,::1," + others;
}

// The HTTP library's side of a request. Its callbacks only store what arrives. The request's handlers are called later,
// since they may end the request.
struct WebRequest::Transfer {
    explicit Transfer(WebRequest &request);

    template <typename T>
    void Set(CURLoption option, T value) {
        curl_easy_setopt(handle.get(), option, value);
    }
    template <typename T>
    T Get(CURLINFO info) const {
        T value{};
        curl_easy_getinfo(handle.get(), info, &value);
        return value;
    }
    void SetMethod();
    void SetHeaders();
    void AddHeader(const std::string &line);
    // Lets all transfers of the set go on as far as they can at once, and notes which have ended.
    static void Perform(CURLM *set);

    static size_t TakeHeader(const char *text, size_t size, size_t count, Transfer *transfer);
    static size_t TakeData(const char *text, size_t size, size_t count, Transfer *transfer);
    WebFailure Failure() const;
    std::string FailureText() const;

    struct Free {
        void operator()(CURL *made) const { curl_easy_cleanup(made); }
        void operator()(curl_slist *made) const { curl_slist_free_all(made); }
    };

    WebRequest &request;
    // The order of these members matters: they are destroyed from the bottom up, so `handle` goes
    // first, while the header lines and the cookie share that it uses still exist.
    const std::shared_ptr<CookieJar> cookies = request.cookies;
    std::unique_ptr<curl_slist, Free> headerLines;
    std::unique_ptr<CURL, Free> handle{curl_easy_init()};

    bool isInLoop = false;
    // Whether the request goes to the server that tests and tours run inside this program (ISteppedServer). The ticket
    // is the request's number; 0 until it has been sent.
    bool isStepped = false;
    int64_t ticket = 0;

    Bytes pending;
    size_t headerBytes = 0;
    bool isTooLong = false;
    bool hasAnnouncedLength = false;
    bool hasEnded = false;
    CURLcode result = CURLE_OK;

    // The number of bytes that have moved in both directions, and when it changed last.
    int64_t moved = 0;
    TimeSpan lastMove = Clock::Current().Monotonic();
};

WebRequest::Transfer::Transfer(WebRequest &request) : request(request) {
    Set(CURLOPT_PRIVATE, this);
    Set(CURLOPT_URL, request.address.c_str());
    Set(CURLOPT_PROTOCOLS_STR, protocols);
    Set(CURLOPT_REDIR_PROTOCOLS_STR, protocols);
    Set(CURLOPT_MAXREDIRS, mostRedirects);
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_NOPROXY, HostsWithoutProxy().c_str());
    if (cookies) {
        Set(CURLOPT_SHARE, cookies->shared->handle);
        Set(CURLOPT_COOKIEFILE, "");
    }
    Set(CURLOPT_HEADERFUNCTION, &TakeHeader);
    Set(CURLOPT_HEADERDATA, this);
    Set(CURLOPT_WRITEFUNCTION, &TakeData);
    Set(CURLOPT_WRITEDATA, this);
    SetMethod();
    SetHeaders();
}

void WebRequest::Transfer::SetMethod() {
    const std::string &method = request.method;
    const bool hasBody = !request.body.empty() || method == "POST" || method == "PUT" || method == "PATCH";
    if (hasBody) {
        if (!request.headers.contains("Content-Type"))
            AddHeader("Content-Type: application/octet-stream");
        // The size comes first, since the next call copies that many bytes; without it, the copy
        // would stop at the first zero byte. A null pointer would make the library ask a read
        // callback for the body.
        Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
        Set(CURLOPT_COPYPOSTFIELDS, request.body.data() ? reinterpret_cast<const char *>(request.body.data()) : "");
    }
    // A body already implies POST, and none implies GET, so only other cases are named: PUT with a
    // body, DELETE without one, and GET with a body, which would otherwise go as POST.
    if (method == "HEAD")
        Set(CURLOPT_NOBODY, 1L);
    else if (method != (hasBody ? "POST" : "GET"))
        Set(CURLOPT_CUSTOMREQUEST, method.c_str());
    // Redirects are followed only for these methods. The library would send any other request again with the same
    // method, even if the server asks for a GET of the new address.
    Set(CURLOPT_FOLLOWLOCATION, long(method == "GET" || method == "HEAD" || method == "POST"));
}

void WebRequest::Transfer::SetHeaders() {
    // The library reads "Name;" as a header without a value, whereas "Name:" removes the header.
    // The latter form is used below to drop the library's own "Expect: 100-continue".
    for (const auto &[name, value] : request.headers)
        AddHeader(value.empty() ? name + ";" : name + ": " + value);
    if (!request.usesContinue)
        AddHeader("Expect:");
}

void WebRequest::Transfer::AddHeader(const std::string &line) {
    // The library keeps the pointer, not a copy, so the list stays owned here. `release` comes
    // first because the append extends the old list, which `reset` would otherwise free.
    headerLines.reset(curl_slist_append(headerLines.release(), line.c_str()));
    Set(CURLOPT_HTTPHEADER, headerLines.get());
}

void WebRequest::Transfer::Perform(CURLM *set) {
    int count = 0;
    curl_multi_perform(set, &count);
    while (const CURLMsg *message = curl_multi_info_read(set, &count)) {
        Transfer *transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        transfer->hasEnded = true;
        transfer->result = message->data.result;
    }
}

size_t WebRequest::Transfer::TakeHeader(const char *text, size_t size, size_t count, Transfer *transfer) {
    const std::string line = Trim({text, size * count});
    WebRequest &request = transfer->request;
    transfer->headerBytes += size * count;
    // Returning fewer bytes than were offered makes the library end the transfer with a write
    // error. The count runs on across redirects, so the 1,048,576 bytes are the limit for all
    // responses of the transfer together.
    if (transfer->headerBytes > mostHeaderBytes)
        return 0;
    const size_t colon = line.find(':');
    if (line.starts_with("HTTP/")) {
        // A new status line begins another response: that of a redirect, or the last one.
        request.statusLine = line;
        request.responseHeaders.clear();
    } else if (colon != std::string::npos) {
        std::string &value = request.responseHeaders[Trim(line.substr(0, colon))];
        value += (value.empty() ? "" : ", ") + Trim(line.substr(colon + 1));
    }
    return size * count;
}

size_t WebRequest::Transfer::TakeData(const char *text, size_t size, size_t count, Transfer *transfer) {
    const ByteView piece(std::string_view(text, size * count));
    WebRequest &request = transfer->request;
    request.received += int64_t(piece.size());
    // The piece is counted before the check but not stored if it breaks the limit: with a limit of
    // 100, 90 bytes and then 20 make `received` 110, and only the 90 are kept.
    transfer->isTooLong = request.sizeLimit > 0 && request.received > request.sizeLimit;
    if (transfer->isTooLong)
        return 0;
    transfer->pending.insert(transfer->pending.end(), piece.begin(), piece.end());
    return piece.size();
}

WebFailure WebRequest::Transfer::Failure() const {
    if (result == CURLE_COULDNT_RESOLVE_HOST || result == CURLE_COULDNT_CONNECT)
        return WebFailure::NoConnection;
    if (result == CURLE_OPERATION_TIMEDOUT)
        return WebFailure::Timeout;
    return result == CURLE_OK ? WebFailure::None : WebFailure::Other;
}

// Callers recognise a missing connection by the text "No Internet Connection".
std::string WebRequest::Transfer::FailureText() const {
    if (isTooLong)
        return "The answer is too long";
    if (result == CURLE_OPERATION_TIMEDOUT)
        return timeoutText;
    if (result == CURLE_COULDNT_RESOLVE_HOST)
        return "Cannot resolve destination host";
    if (result == CURLE_COULDNT_CONNECT)
        return Get<long>(CURLINFO_OS_ERRNO) == ENETUNREACH ? "No Internet Connection"
                                                           : "Cannot connect to destination host";
    return result == CURLE_OK ? "" : curl_easy_strerror(result);
}

// --- Requests ---

WebRequest::WebRequest(std::string method, std::string address)
    : method(std::move(method)), address(std::move(address)) {}

WebRequest::~WebRequest() { Abort(); }

void WebRequest::SetHeader(std::string_view name, std::string_view value) {
    // The explicit length keeps the zero byte in the set; it would cut the line short in
    // AddHeader.
    constexpr std::string_view lineEnds("\r\n\0", 3);
    if (name.empty() || name.find_first_of(lineEnds) != name.npos || value.find_first_of(lineEnds) != value.npos)
        throw ArgumentError("A header is one line");
    headers.insert_or_assign(std::string(name), value);
}

void WebRequest::Begin() {
    // Abort also leaves State::New, so a request aborted before sending can't be sent later. The
    // Transfer copies headers and body now, so later changes don't reach it.
    if (state != State::New)
        throw InvalidOperationError("A request is sent only once");
    state = State::Sent;
    transfer = std::make_unique<Transfer>(*this);
}

void WebRequest::Send() {
    Begin();
    WebLoop::Current().Add(*this);
}

void WebRequest::SendAndWait(TimeSpan limit, std::stop_token stop) {
    Begin();
    // 0 would mean no limit at all, so a limit below one millisecond becomes 1.
    transfer->Set(CURLOPT_TIMEOUT_MS, std::max(1L, long(limit.TotalMilliseconds())));
    const std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> set(curl_multi_init(), &curl_multi_cleanup);
    // Declared after `set` and so destroyed before it: a stop request can't wake a set that is
    // gone. The wake-up cuts short the poll below, which otherwise sleeps for up to a second.
    const std::stop_callback wake(stop, [&] { curl_multi_wakeup(set.get()); });
    curl_multi_add_handle(set.get(), transfer->handle.get());
    for (Transfer::Perform(set.get()); !transfer->hasEnded && !stop.stop_requested(); Transfer::Perform(set.get()))
        curl_multi_poll(set.get(), nullptr, 0, 1000, nullptr);
    // The handle leaves the set before HandOver or Finish destroys it with the Transfer. HandOver
    // runs only once here, so a download handler gets all received bytes in one piece.
    curl_multi_remove_handle(set.get(), transfer->handle.get());
    if (transfer->hasEnded)
        HandOver();
    else
        Finish(WebFailure::Other, "Request aborted");
}

void WebRequest::Abort() {
    // SendAndWait doesn't set `isInLoop`, so ending such a request leaves the main thread's loop
    // alone. Remove still needs the Transfer, so it comes before the reset.
    if (transfer && transfer->isInLoop)
        WebLoop::Current().Remove(*this);
    transfer = nullptr;
    state = State::Over;
}

float WebRequest::UploadProgress() const {
    if (!transfer)
        return state == State::Over ? 1 : 0;
    return body.empty() ? 1 : float(transfer->Get<curl_off_t>(CURLINFO_SIZE_UPLOAD_T)) / float(body.size());
}

float WebRequest::DownloadProgress() const {
    if (!transfer)
        return state == State::Over ? 1 : 0;
    constexpr int64_t halfway = 64 << 10;
    const int64_t length = transfer->Get<curl_off_t>(CURLINFO_CONTENT_LENGTH_DOWNLOAD_T);
    // Without a length, the end is assumed to be 65,536 bytes further on: 65,536 received bytes
    // give 0.5, and 196,608 give 0.75.
    return float(received) / float(length > 0 ? length : received + halfway);
}

std::string WebRequest::Error() const { return IsHttpError() ? statusLine : failureText; }

void WebRequest::HandOver() {
    if (!transfer)
        return;
    // Handlers may end this request and destroy the object, so `self` is checked after each call.
    const Ref<WebRequest> self = this;
    const Bytes piece = std::exchange(transfer->pending, {});
    code = int(transfer->Get<long>(CURLINFO_RESPONSE_CODE));
    // The copy keeps the handler alive even if it destroys this request during a call.
    if (const std::shared_ptr<DownloadHandler> taker = handler) {
        try {
            HandOverTo(*taker, piece);
        } catch (...) {
            Console::Exception(std::current_exception());
            if (self)
                Finish(WebFailure::Other, "The download handler has failed");
        }
        if (!self || !transfer)
            return;
    } else {
        responseBody.insert(responseBody.end(), piece.begin(), piece.end());
    }

    const TimeSpan now = Clock::Current().Monotonic();
    // Body, headers and upload all count as movement, so a slow upload isn't taken for silence.
    // The clock restarts only when the sum has changed since the last call.
    const int64_t moved = received + int64_t(transfer->headerBytes) + transfer->Get<curl_off_t>(CURLINFO_SIZE_UPLOAD_T);
    if (std::exchange(transfer->moved, moved) != moved)
        transfer->lastMove = now;
    if (transfer->hasEnded)
        Finish(transfer->Failure(), transfer->FailureText());
    else if (now - transfer->lastMove >= silenceLimit)
        Finish(WebFailure::Timeout, timeoutText);
}

void WebRequest::HandOverTo(DownloadHandler &taker, ByteView piece) {
    const Ref<WebRequest> self = this;
    const bool isWhole = transfer->hasEnded && transfer->result == CURLE_OK;
    const int64_t length = transfer->Get<curl_off_t>(CURLINFO_CONTENT_LENGTH_DOWNLOAD_T);
    // The length is negative if unknown. It is announced once, before the first piece; an empty
    // body has no piece, so its length of 0 is announced at the successful end.
    if (length >= 0 && (isWhole || !piece.empty()) && !std::exchange(transfer->hasAnnouncedLength, true))
        taker.ReceiveContentLength(length);
    const bool goesOn = piece.empty() || taker.ReceiveData(piece);
    if (!self || !transfer)
        return;
    if (!goesOn)
        Finish(WebFailure::Other, "The download handler wants no more");
    else if (isWhole)
        taker.CompleteContent();
}

void WebRequest::Finish(WebFailure kind, std::string reason) {
    failure = kind;
    failureText = std::move(reason);
    // A failure can follow a response that has begun, such as a 404 and then silence. Without the
    // reset, Error() would give the status line instead of the reason.
    if (failure != WebFailure::None)
        code = 0;
    // The request is over before the signal, so handlers see its final state. Raising comes last,
    // since a handler may destroy the object.
    Abort();
    OnCompleted.Raise();
}

// --- Transfer loop ---

static constinit ProcessWide<WebLoop> loop;

// Plain globals, since the server must outlast ResetProcessState, which empties each ProcessWide.
static constinit ISteppedServer *steppedServer = nullptr;
// Counts on across loops, so a new loop doesn't reuse numbers. The first ticket is 1, as 0 means
// not yet sent.
static constinit int64_t lastTicket = 0;

SteppedServerScope::SteppedServerScope(ISteppedServer &server) : previous(std::exchange(steppedServer, &server)) {}

SteppedServerScope::~SteppedServerScope() { steppedServer = previous; }

WebLoop &WebLoop::Current() { return loop.Get(); }

WebLoop::WebLoop() : transfers(curl_multi_init()) {
    FrameLoop::Current().AddStep(FramePhase::Input, Delegate(this, &WebLoop::Run));
}

WebLoop::~WebLoop() {
    while (!requests.empty())
        requests.back()->Abort();
    curl_multi_cleanup(transfers);
}

void WebLoop::Add(WebRequest &request) {
    WebRequest::Transfer &transfer = *request.transfer;
    requests.push_back(&request);
    transfer.isInLoop = true;
    transfer.isStepped = steppedServer && steppedServer->Serves(request.address);
    // A stepped request joins the set only in RunStepped, once its ticket header is in place.
    if (!transfer.isStepped)
        curl_multi_add_handle(transfers, transfer.handle.get());
}

void WebLoop::Remove(WebRequest &request) {
    const WebRequest::Transfer &transfer = *request.transfer;
    std::erase(requests, &request);
    curl_multi_remove_handle(transfers, transfer.handle.get());
    if (steppedServer && transfer.ticket != 0 && !transfer.hasEnded)
        steppedServer->Abandon(transfer.ticket);
}

void WebLoop::SendAnewAfterFork() {
    for (WebRequest *request : requests) {
        std::unique_ptr<WebRequest::Transfer> &transfer = request->transfer;
        if (transfer->ticket == 0 || transfer->hasEnded)
            continue;
        curl_multi_remove_handle(transfers, transfer->handle.get());
        // The new Transfer has ticket 0, so the next Run gives it a fresh number and sends it. The
        // old handle has to leave the set before this assignment destroys it.
        transfer = std::make_unique<WebRequest::Transfer>(*request);
        transfer->isInLoop = transfer->isStepped = true;
    }
}

void WebLoop::RunStepped(WebRequest &request) {
    WebRequest::Transfer &transfer = *request.transfer;
    if (transfer.ticket == 0) {
        transfer.ticket = ++lastTicket;
        transfer.AddHeader(Join(": ", {ISteppedServer::TicketHeader, std::to_string(transfer.ticket)}));
        curl_multi_add_handle(transfers, transfer.handle.get());
    }
    if (!steppedServer)
        return;
    // An answer that is due is released before the wait, so it can still arrive in this frame.
    // Perform drives the whole set, so other requests move on meanwhile.
    steppedServer->LetGoIfDue(transfer.ticket);
    for (WebRequest::Transfer::Perform(transfers); !transfer.hasEnded && !steppedServer->IsHolding(transfer.ticket);
         WebRequest::Transfer::Perform(transfers))
        curl_multi_poll(transfers, nullptr, 0, 1, nullptr);
}

void WebLoop::Run() {
    if (requests.empty())
        return;
    // Perform stores results without calling handlers, so `requests` doesn't change during this
    // loop.
    for (WebRequest *request : requests) {
        if (request->transfer->isStepped)
            RunStepped(*request);
    }
    WebRequest::Transfer::Perform(transfers);
    // Copied, since handlers may begin and end other requests.
    const std::vector<Ref<WebRequest>> present(requests.begin(), requests.end());
    for (const Ref<WebRequest> &request : present) {
        // The reference is empty if an earlier handler destroyed the request; if it was only
        // aborted, HandOver returns at once. Requests begun by handlers aren't in the copy and
        // wait for the next frame.
        if (request)
            Guarded([&] { request->HandOver(); });
    }
}

}
