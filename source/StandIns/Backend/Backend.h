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
    // If 0, the backend takes the port of its last start, or any free one if that is taken.
    int port = 0;
    // For tests and tours: the backend keeps pace with stepped frames, draws seeded random values and remembers its
    // requests.
    bool isStepped = false;
    int32_t randomSeed = 1;
    // Finds the settings of an event that the game can't read, which are then left out. Called on any thread, but never
    // on two at once.
    Frame::SettingsCheck settingsCheck;
};

// A real HTTP server on 127.0.0.1, in place of all the game's servers. While it exists, the ServerRoot, the
// SharedSecret and the AdministrationKey are its own. Its services give the answers (see Frame.h). Tests and tours
// steer it from the main thread:
//
//     backend.AddFault("/dsu", Fault::Status(503), 2);
//     backend.Steer<LiveConfiguration>()->Change("game.maxEpisodes", 5);
class Backend : ISteppedServer {
public:
    // The backend has its address from here on, but refuses connections until it is started. Throws if it can't work.
    explicit Backend(const BackendSettings &settings);
    ~Backend();

    // Such as "http://127.0.0.1:8480".
    const std::string &Address() const { return frame.Address(); }
    bool IsRunning() const { return server->IsListening(); }
    void Start();
    // Cuts all open connections.
    void Stop();

    // Gives access to a service, or to the Frame. Requests wait meanwhile, so use it within one statement.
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
    // Reads the seed files again, as at a new start. If they have changed, the services are made anew, but keep their
    // data.
    void ReadSeed(const std::filesystem::path &folder) { Steer()->Load(folder); }
    // Forgets all players and everything of theirs.
    void Wipe() { Steer()->Wipe(); }

    // Lets requests fail that have this text in their method and path, such as "POST /clubs": the next `count`, or
    // Always. The first `passing` of such requests still pass. If several faults fit a request, the first one counts.
    static constexpr int Always = INT_MAX;
    void AddFault(std::string pathPart, Fault fault, int count = 1, int passing = 0);
    void ClearFaults();
    // Sets how long each answer takes, unless a fault says otherwise. Needs BackendSettings::isStepped.
    void SetDelay(TimeSpan newDelay);
    // Whether an answer is on its way.
    bool IsAnswering() const { return held.IsAnyDue(); }

    struct WaitingFault {
        std::string pathPart;
        Fault fault;
        int count;
        int passing;
    };
    // The waiting faults and the received requests. Exchange() replaces both, and returns the old ones.
    struct Dealings {
        std::vector<WaitingFault> faults;
        std::vector<Request> requests;
    };
    Dealings Exchange(Dealings other);

    // The received requests, in order, whose method and path contain `pathPart`. Those that AddFault let fail are
    // included. Always empty without BackendSettings::isStepped.
    std::vector<Request> Requests(std::string_view pathPart = "") const;
    void ForgetRequests();
    // Returns what the game has asked for in vain since the last call: paths, requests and operations that no service
    // knows. With BackendSettings::isStepped also the addresses of other servers, since the game must use none then.
    std::vector<std::string> TakeUnknown();

private:
    bool Serves(std::string_view address) const override;
    bool IsHolding(int64_t ticket) const override { return held.IsHolding(ticket); }
    void LetGoIfDue(int64_t ticket) override { held.LetGoIfDue(ticket); }
    void Abandon(int64_t ticket) override { held.LetGo(ticket); }

    void TakePort(int wanted);
    HttpServer::Outcome Receive(Request request);
    std::optional<Fault> TakeFault(const Request &request);

    // Guards the frame, the faults and the requests.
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
