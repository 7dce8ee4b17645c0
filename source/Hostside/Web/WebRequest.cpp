#include "Hostside/Web/WebRequest.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Web/WebLoop.h"

#include <curl/curl.h>

#include <algorithm>
#include <cerrno>

namespace Hostside {

static constexpr const char *protocols = "http,https";
static constexpr long mostRedirects = 20;
static constexpr size_t mostHeaderBytes = 1 << 20;

// The library's side of a request. While it is at work it only notes here what comes, so that nobody's code can
// disturb it.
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

    static size_t TakeHeader(const char *text, size_t size, size_t count, Transfer *transfer);
    static size_t TakeData(const char *text, size_t size, size_t count, Transfer *transfer);
    std::string FailureText() const;

    struct Free {
        void operator()(CURL *made) const { curl_easy_cleanup(made); }
        void operator()(curl_slist *made) const { curl_slist_free_all(made); }
    };

    WebRequest &request;
    std::unique_ptr<curl_slist, Free> headerLines;
    std::unique_ptr<CURL, Free> handle{curl_easy_init()};

    Bytes pending;
    size_t headerBytes = 0;
    bool isTooLong = false;
    bool hasAnnouncedLength = false;
    bool hasEnded = false;
    CURLcode result = CURLE_OK;

    // All bytes that have moved either way, and when that changed last.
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
    Set(CURLOPT_HEADERFUNCTION, &TakeHeader);
    Set(CURLOPT_HEADERDATA, this);
    Set(CURLOPT_WRITEFUNCTION, &TakeData);
    Set(CURLOPT_WRITEDATA, this);
    SetMethod();
    SetHeaders();
}

void WebRequest::Transfer::SetMethod() {
    const std::string &method = request.method;
    const bool hasBody = !request.body.empty() || method == "POST";
    if (hasBody) {
        Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
        Set(CURLOPT_COPYPOSTFIELDS, request.body.data() ? reinterpret_cast<const char *>(request.body.data()) : "");
    }
    if (method == "HEAD")
        Set(CURLOPT_NOBODY, 1L);
    else if (method != (hasBody ? "POST" : "GET"))
        Set(CURLOPT_CUSTOMREQUEST, method.c_str());
    // Others would be repeated as they are, even where the server wants the new place only read.
    Set(CURLOPT_FOLLOWLOCATION, long(method == "GET" || method == "HEAD" || method == "POST"));
}

void WebRequest::Transfer::SetHeaders() {
    const auto add = [&](const std::string &line) {
        headerLines.reset(curl_slist_append(headerLines.release(), line.c_str()));
    };
    for (const auto &[name, value] : request.headers)
        add(value.empty() ? name + ";" : name + ": " + value);
    if (!request.usesContinue)
        add("Expect:");
    Set(CURLOPT_HTTPHEADER, headerLines.get());
}

size_t WebRequest::Transfer::TakeHeader(const char *text, size_t size, size_t count, Transfer *transfer) {
    const std::string line = Trim({text, size * count});
    WebRequest &request = transfer->request;
    transfer->headerBytes += size * count;
    if (transfer->headerBytes > mostHeaderBytes)
        return 0;
    const size_t colon = line.find(':');
    if (line.starts_with("HTTP/")) {
        // Of a redirect, or the last one.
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
    transfer->isTooLong = request.sizeLimit > 0 && request.received > request.sizeLimit;
    if (transfer->isTooLong)
        return 0;
    transfer->pending.insert(transfer->pending.end(), piece.begin(), piece.end());
    return piece.size();
}

// Callers tell a missing connection from other failures by the text.
std::string WebRequest::Transfer::FailureText() const {
    if (isTooLong)
        return "The answer is too long";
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
    constexpr std::string_view lineEnds("\r\n\0", 3);
    if (name.empty() || name.find_first_of(lineEnds) != name.npos || value.find_first_of(lineEnds) != value.npos)
        throw ArgumentError("A header is one line");
    headers.insert_or_assign(std::string(name), value);
}

void WebRequest::Send() {
    if (state != State::New)
        throw InvalidOperationError("A request is sent only once");
    state = State::Sent;
    transfer = std::make_unique<Transfer>(*this);
    WebLoop::Current().Add(*this);
}

void WebRequest::Abort() {
    if (transfer)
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
    return float(received) / float(length > 0 ? length : received + halfway);
}

std::string WebRequest::Error() const { return failure.empty() && IsHttpError() ? statusLine : failure; }

void WebRequest::HandOver() {
    if (!transfer)
        return;
    // Handlers may end this request, and the object with it.
    const Ref<WebRequest> self = this;
    const Bytes piece = std::exchange(transfer->pending, {});
    code = int(transfer->Get<long>(CURLINFO_RESPONSE_CODE));
    if (const std::shared_ptr<DownloadHandler> taker = handler) {
        try {
            HandOverTo(*taker, piece);
        } catch (...) {
            Console::Exception(std::current_exception());
            if (self)
                Finish("The download handler has failed");
        }
        if (!self || !transfer)
            return;
    } else {
        responseBody.insert(responseBody.end(), piece.begin(), piece.end());
    }

    const TimeSpan now = Clock::Current().Monotonic();
    const int64_t moved = received + int64_t(transfer->headerBytes) + transfer->Get<curl_off_t>(CURLINFO_SIZE_UPLOAD_T);
    if (std::exchange(transfer->moved, moved) != moved)
        transfer->lastMove = now;
    if (transfer->hasEnded)
        Finish(transfer->FailureText());
    else if (now - transfer->lastMove >= silenceLimit)
        Finish("Request timeout");
}

void WebRequest::HandOverTo(DownloadHandler &taker, ByteView piece) {
    const Ref<WebRequest> self = this;
    const bool isWhole = transfer->hasEnded && transfer->result == CURLE_OK;
    const int64_t length = transfer->Get<curl_off_t>(CURLINFO_CONTENT_LENGTH_DOWNLOAD_T);
    if (length >= 0 && (isWhole || !piece.empty()) && !std::exchange(transfer->hasAnnouncedLength, true))
        taker.ReceiveContentLength(length);
    const bool goesOn = piece.empty() || taker.ReceiveData(piece);
    if (!self || !transfer)
        return;
    if (!goesOn)
        Finish("The download handler wants no more");
    else if (isWhole)
        taker.CompleteContent();
}

void WebRequest::Finish(std::string reason) {
    failure = std::move(reason);
    if (!failure.empty())
        code = 0;
    Abort();
    OnCompleted.Raise();
}

// --- The loop ---

static constinit ProcessWide<WebLoop> loop;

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
    requests.push_back(&request);
    curl_multi_add_handle(transfers, request.transfer->handle.get());
}

void WebLoop::Remove(WebRequest &request) {
    std::erase(requests, &request);
    curl_multi_remove_handle(transfers, request.transfer->handle.get());
}

void WebLoop::Run() {
    if (requests.empty())
        return;
    int count = 0;
    curl_multi_perform(transfers, &count);
    while (const CURLMsg *message = curl_multi_info_read(transfers, &count)) {
        WebRequest::Transfer *transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        transfer->hasEnded = true;
        transfer->result = message->data.result;
    }
    // Whoever hears of a request may begin and end others.
    const std::vector<Ref<WebRequest>> present(requests.begin(), requests.end());
    for (const Ref<WebRequest> &request : present) {
        if (request)
            Guarded([&] { request->HandOver(); });
    }
}

}
