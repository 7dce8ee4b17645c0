#pragma once

#include "Hostside/Web/ServerRoot.h"
#include "Hostside/Web/SharedSecret.h"
#include "Hostside/Web/SteppedServer.h"
#include "StandIns/Backend/Fault.h"
#include "StandIns/Backend/Frame.h"
#include "StandIns/Backend/HeldRequests.h"
#include "StandIns/Backend/Http/HttpServer.h"

#include <climits>
#include <mutex>

namespace StandIns {

struct BackendSettings {
    // Without a folder the seed is empty, without a file the database is in memory.
    std::filesystem::path seedFolder;
    std::filesystem::path databaseFile;
    // 0: that of the last start if it is free, else any.
    int port = 0;
    // For tests and tours: it keeps pace with stepped frames, draws seeded random values and remembers its requests.
    bool isStepped = false;
    int32_t randomSeed = 1;
    // What the game can't read of an event's settings doesn't reach it. Called on any thread, one at a time.
    Frame::SettingsCheck settingsCheck;
};

// Stands in for all the game's servers: a real HTTP server on 127.0.0.1, which is the ServerRoot and fills the
// SharedSecret and the AdministrationKey as long as it exists. What it answers is up to its services (see Frame.h).
// Tests and tours steer it from the main thread:
//
//     backend.AddFault("/dsu", Fault::Status(503), 2);
//     backend.Steer<LiveConfiguration>()->Change("game.maxEpisodes", 5);
class Backend : ISteppedServer {
public:
    // It has its address from here on, but refuses connections until it is started. Throws where it can't work.
    explicit Backend(const BackendSettings &settings);
    ~Backend();

    // Such as "http://127.0.0.1:8480".
    const std::string &Address() const { return frame.Address(); }
    bool IsRunning() const { return server->IsListening(); }
    void Start();
    // Cuts all open connections.
    void Stop();

    // Reaches a service, or the frame, between two requests. Use it within one statement.
    template <typename T>
    class Access {
    public:
        Access(Backend &backend, T &target) : lock(backend.mutex), work(backend.frame.Database()), target(target) {}
        ~Access() noexcept(false) {
            if (std::uncaught_exceptions() == errorsBefore)
                work.Commit();
        }
        T *operator->() const { return &target; }

    private:
        const std::lock_guard<std::recursive_mutex> lock;
        Database::Transaction work;
        T &target;
        const int errorsBefore = std::uncaught_exceptions();
    };
    template <typename T = Frame>
    Access<T> Steer() {
        if constexpr (std::same_as<T, Frame>)
            return {*this, frame};
        else
            return {*this, frame.Get<T>()};
    }
    // As at a new start: if it has changed, the services are made anew. All else stays.
    void ReadSeed(const std::filesystem::path &folder) { Steer()->Load(folder); }
    // Forgets all players and everything of theirs.
    void Wipe() { Steer()->Wipe(); }

    // For the next requests that have this text in their method and path, such as "POST /clubs", once so many others
    // have passed. A request takes the first fault that fits.
    static constexpr int Always = INT_MAX;
    void AddFault(std::string pathPart, Fault fault, int count = 1, int passing = 0);
    void ClearFaults();
    // How long each answer takes on the way to stepped frames, where no fault says otherwise.
    void SetDelay(TimeSpan newDelay);
    // Whether an answer is on its way.
    bool IsAnswering() const { return held.IsAnyDue(); }

    struct WaitingFault {
        std::string pathPart;
        Fault fault;
        int count;
        int passing;
    };
    // The faults that wait, and the requests that came: set aside, or put back.
    struct Dealings {
        std::vector<WaitingFault> faults;
        std::vector<Request> requests;
    };
    Dealings Exchange(Dealings other);

    // Those that have this text in their method and path, in their order, faulted ones too. Only a stepped backend has
    // any.
    std::vector<Request> Requests(std::string_view pathPart = "") const;
    void ForgetRequests();
    // What was asked for since the last call and no service knows: paths, requests and operations; and while the
    // backend is stepped, addresses of other servers, since the game has none but this one.
    std::vector<std::string> TakeUnknown();

private:
    bool Serves(std::string_view address) const override;
    bool IsHolding(int64_t ticket) const override { return held.IsHolding(ticket); }
    void LetGoIfDue(int64_t ticket) override { held.LetGoIfDue(ticket); }
    void Abandon(int64_t ticket) override { held.LetGo(ticket); }

    void TakePort(int wanted);
    HttpServer::Outcome Receive(Request request);
    std::optional<Fault> TakeFault(const Request &request);

    // Over the frame, the faults and the requests.
    mutable std::recursive_mutex mutex;
    Frame frame;
    std::vector<WaitingFault> faults;
    TimeSpan delay;
    std::vector<Request> requests;
    mutable std::vector<std::string> foreignAddresses;

    HeldRequests held;
    std::optional<HttpServer> server;
    std::optional<ServerRoot> root;
    std::optional<SharedSecret> secret;
    std::optional<AdministrationKey> administrationKey;
    std::optional<SteppedServerScope> stepping;
};

}
