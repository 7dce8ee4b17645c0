#include "StandIns/Backend/Http/HttpServer.h"

#include "Foundation/Format.h"

// The library's settings must be the same as when it was built, since they change the layout of its classes.
#define CPPHTTPLIB_OPENSSL_SUPPORT 1
#define CPPHTTPLIB_ZLIB_SUPPORT 1
#define CPPHTTPLIB_BROTLI_SUPPORT 1
#include <httplib.h>

#include <list>
#include <mutex>
#include <set>
#include <thread>

// The library only reads requests and writes answers. The sockets are our own: the library's thread pool, short backlog
// and way of stopping don't suit a server that holds requests back and is restarted within tests.
namespace StandIns {

namespace {

constexpr size_t mostBodyBytes = 8 << 20;
constexpr size_t mostFirstLineBytes = 1 << 20;
constexpr timeval socketPatience{.tv_sec = 10};

class Socket {
public:
    explicit Socket(int descriptor) : descriptor(descriptor) {}
    Socket(Socket &&other) : descriptor(std::exchange(other.descriptor, -1)) {}
    ~Socket() {
        if (descriptor >= 0)
            close(descriptor);
    }

    static Socket BoundTo(int port, int kind = SOCK_STREAM) {
        Socket made(socket(AF_INET, kind | SOCK_CLOEXEC, 0));
        // The closed connections of an earlier start linger for a minute, and would block the port.
        if (kind == SOCK_STREAM)
            made.SetOption(SOL_SOCKET, SO_REUSEADDR, 1);
        const sockaddr_in place{
            .sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
        if (bind(made, reinterpret_cast<const sockaddr *>(&place), sizeof place) != 0)
            throw PortError(Format("Port {0} can't be used: {1}", port, std::strerror(errno)));
        return made;
    }

    operator int() const { return descriptor; }

    int Port() const {
        sockaddr_in place{};
        socklen_t size = sizeof place;
        getsockname(descriptor, reinterpret_cast<sockaddr *>(&place), &size);
        return ntohs(place.sin_port);
    }

    template <typename T>
    void SetOption(int level, int option, const T &value) const {
        setsockopt(descriptor, level, option, &value, sizeof value);
    }

private:
    int descriptor;
};

struct Place {
    // Takes the given port, or any free one for 0. A temporary socket finds the free port, and `door` is then bound to
    // its number: if `door` were bound to 0, it would lose its port when it stops listening.
    static Place Take(int port) {
        const Socket found = Socket::BoundTo(port);
        try {
            return {Socket::BoundTo(found.Port()), Socket::BoundTo(found.Port(), SOCK_DGRAM)};
        } catch (const PortError &) {
            if (port != 0)
                throw;
            return Take(0);
        }
    }

    Socket door;
    // A datagram socket that keeps other servers off the port. `door` alone can't: until it listens, other sockets can
    // be bound to the same port.
    Socket claim;
};

// Holds back what the library writes until Deliver() tells how much of it is sent.
class SocketStream final : public httplib::Stream {
public:
    explicit SocketStream(const Socket &peer) : peer(peer) {}

    bool is_readable() const override { return true; }
    bool is_writable() const override { return true; }
    void get_remote_ip_and_port(std::string &, int &) const override {}
    void get_local_ip_and_port(std::string &, int &) const override {}
    socket_t socket() const override { return peer; }

    ssize_t read(char *target, size_t size) override {
        if (!unreadOfFirstLine.empty())
            return ssize_t(Take(unreadOfFirstLine, target, size));
        // Sends what was written until now, as the client may be waiting for a "100 Continue".
        Deliver(Delivery::Whole);
        if (unread.empty()) {
            ssize_t count = 0;
            do
                count = recv(peer, received.data(), received.size(), 0);
            while (count < 0 && errno == EINTR);
            if (count <= 0)
                return count;
            unread = {received.data(), size_t(count)};
        }
        return ssize_t(Take(unread, target, size));
    }

    ssize_t write(const char *source, size_t size) override {
        written.append(source, size);
        return ssize_t(size);
    }

    // Takes the query out of the first line, and returns it. The library refuses first lines of more than 8 KB, but
    // requests for many things by name are longer.
    std::string TakeQuery() {
        std::string line;
        char letter;
        while (!line.ends_with('\n') && line.size() < mostFirstLineBytes && read(&letter, 1) == 1)
            line += letter;
        const size_t start = line.find('?'), end = line.rfind(' ');
        std::string query;
        if (end != line.npos && start < end) {
            query = line.substr(start + 1, end - start - 1);
            line.erase(start, end - start);
        }
        firstLine = std::move(line);
        unreadOfFirstLine = firstLine;
        return query;
    }

    void Deliver(Delivery delivery) {
        std::string_view rest = delivery == Delivery::Nothing ? std::string_view() : written;
        if (delivery == Delivery::HalfOfBody) {
            const size_t bodySize = rest.size() - (rest.find("\r\n\r\n") + 4);
            rest.remove_suffix(bodySize - bodySize / 2);
        }
        while (!rest.empty()) {
            const ssize_t count = send(peer, rest.data(), rest.size(), MSG_NOSIGNAL);
            if (count < 0 && errno != EINTR)
                break;
            rest.remove_prefix(size_t(std::max<ssize_t>(count, 0)));
        }
        written.clear();
    }

private:
    static size_t Take(std::string_view &source, char *target, size_t size) {
        const size_t count = source.copy(target, size);
        source.remove_prefix(count);
        return count;
    }

    const Socket &peer;
    std::array<char, 16384> received;
    std::string_view unread;
    std::string firstLine;
    std::string_view unreadOfFirstLine;
    std::string written;
};

// The query of the request that this thread answers, and how much of the answer is to be sent.
thread_local std::string threadQuery;
thread_local Delivery threadDelivery = Delivery::Whole;

Request RequestOf(const httplib::Request &read, std::string body, std::vector<FormPart> form) {
    // Uses the path with its escapes: in the path that the library has decoded, escaped slashes look like those between
    // the parts.
    Request request{.method = read.method,
                    .path = read.target,
                    .headers = {read.headers.begin(), read.headers.end()},
                    .body = std::move(body),
                    .form = std::move(form)};
    httplib::detail::parse_query_text(threadQuery, request.query);
    for (const char *added : {"REMOTE_ADDR", "REMOTE_PORT", "LOCAL_ADDR", "LOCAL_PORT"})
        request.headers.erase(added);
    return request;
}

}

class HttpServer::Listener : httplib::Server {
public:
    Listener(int port, HttpServer::Handler handler) : place(Place::Take(port)) {
        const auto answer = [handler = std::move(handler)](const httplib::Request &read, httplib::Response &response,
                                                           std::string body, std::vector<FormPart> form = {}) {
            Outcome outcome = handler(RequestOf(read, std::move(body), std::move(form)));
            response.status = outcome.answer.status;
            response.headers.insert(outcome.answer.headers.begin(), outcome.answer.headers.end());
            response.body = std::move(outcome.answer.body);
            threadDelivery = outcome.delivery;
        };
        const auto answerPlain = [answer](const httplib::Request &read, httplib::Response &response) {
            answer(read, response, read.body);
        };
        // Reads forms itself, since the library alone would refuse those of more than 8 KB.
        const auto answerWithBody = [answer](const httplib::Request &read, httplib::Response &response,
                                             const httplib::ContentReader &reader) {
            std::string body;
            std::vector<FormPart> form;
            // Counts the bytes once more, as the library's own limit is for what arrives, which may be compressed.
            size_t total = 0;
            const auto take = [&](const char *part, size_t size) {
                total += size;
                return total <= mostBodyBytes && ((form.empty() ? body : form.back().content).append(part, size), true);
            };
            const auto begin = [&](const httplib::MultipartFormData &part) {
                form.push_back({part.name, part.filename, ""});
                return true;
            };
            if (read.is_multipart_form_data() ? reader(begin, take) : reader(take))
                answer(read, response, std::move(body), std::move(form));
            else if (total > mostBodyBytes)
                response.status = 413;
        };
        Get(".*", answerPlain).Delete(".*", answerPlain);
        Post(".*", answerWithBody).Put(".*", answerWithBody).Patch(".*", answerWithBody);
        set_payload_max_length(mostBodyBytes);
    }

    int Port() const { return place.door.Port(); }
    bool IsListening() const { return isListening; }

    void Listen() {
        if (IsListening())
            return;
        if (::listen(place.door, SOMAXCONN) != 0)
            throw PortError(Format("Port {0} can't be used: {1}", Port(), std::strerror(errno)));
        const std::lock_guard lock(mutex);
        try {
            AddThread();
        } catch (const std::system_error &error) {
            shutdown(place.door, SHUT_RDWR);
            throw PortError(Format("Nobody can serve port {0}: {1}", Port(), error.what()));
        }
        isListening = true;
    }

    void Close(const std::function<void()> &release) {
        if (!IsListening())
            return;
        {
            const std::lock_guard lock(mutex);
            isListening = false;
            shutdown(place.door, SHUT_RDWR);
            for (const int peer : peers)
                shutdown(peer, SHUT_RDWR);
        }
        release();
        threads.clear();
    }

private:
    void AddThread() { threads.emplace_back(&Listener::Work, this); }
    // If the system refuses a thread, the next connection waits until another one is free.
    void TryToAddThread() {
        try {
            AddThread();
        } catch (const std::system_error &) {
        }
    }

    // Serves one connection after another until the server no longer listens.
    void Work() {
        for (;;) {
            const Socket peer(accept4(place.door, nullptr, nullptr, SOCK_CLOEXEC));
            std::unique_lock lock(mutex);
            if (!isListening)
                return;
            if (peer < 0) {
                // Waits after an error, such as when the program has too many files open.
                lock.unlock();
                std::this_thread::sleep_for(std::chrono::milliseconds(10));
                continue;
            }
            const auto served = peers.insert(peer).first;
            // One thread always waits for the next connection.
            if (peers.size() == threads.size())
                TryToAddThread();
            lock.unlock();
            Serve(peer);
            lock.lock();
            peers.erase(served);
        }
    }

    void Serve(const Socket &peer) {
        peer.SetOption(SOL_SOCKET, SO_RCVTIMEO, socketPatience);
        peer.SetOption(SOL_SOCKET, SO_SNDTIMEO, socketPatience);
        peer.SetOption(IPPROTO_TCP, TCP_NODELAY, 1);
        SocketStream stream(peer);
        threadQuery = stream.TakeQuery();
        threadDelivery = Delivery::Whole;
        bool isClosed = false;
        // Newer versions of the library also ask for the addresses of both sides.
        [&](auto &server) {
            if constexpr (requires { server.process_request(stream, "", 0, "", 0, true, isClosed, nullptr); })
                server.process_request(stream, "", 0, "", 0, true, isClosed, nullptr);
            else
                server.process_request(stream, true, isClosed, nullptr);
        }(*this);
        stream.Deliver(threadDelivery);
        shutdown(peer, SHUT_RDWR);
    }

    const Place place;

    std::mutex mutex;
    bool isListening = false;
    // The open connections, each served by a thread of its own.
    std::set<int> peers;
    // The threads end once the server no longer listens.
    std::list<std::jthread> threads;
};

HttpServer::HttpServer(int port, Handler handler) : listener(std::make_unique<Listener>(port, std::move(handler))) {}

HttpServer::~HttpServer() {
    Close([] {});
}

int HttpServer::Port() const { return listener->Port(); }

bool HttpServer::IsListening() const { return listener->IsListening(); }

void HttpServer::Listen() { listener->Listen(); }

void HttpServer::Close(const std::function<void()> &release) { listener->Close(release); }

}
