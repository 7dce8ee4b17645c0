#pragma once

#include "CommonSdk/Data/SettingSlip.h"
#include "Foundation/Random.h"
#include "StandIns/Backend/Database.h"
#include "StandIns/Backend/Http/Exchange.h"
#include "StandIns/Backend/Seed.h"

#include <functional>
#include <optional>
#include <typeindex>

namespace StandIns {

class Frame;

// One feature of the backend, in a file pair of its own. Its constructor makes its tables and registers its paths; the
// source file ends with BACKEND_SERVICE(Class). Its public functions are for other services, tests and tours.
// content/backend/README.md has an example.
//
// Services run one at a time, each request in one transaction, but on changing threads. So what they remember belongs
// in the database, and they never hand out a tree that they keep. They use no process-wide state, since the game may
// reset that while they run. An error that leaves a handler makes the answer a 400, unless it is a Refusal or a
// DatabaseError.
class Service {
public:
    explicit Service(Frame &frame);
    virtual ~Service() = default;

protected:
    Frame &frame;
    Database &database;
};

// What all services use: the clock, random values, the database, the seed, the table of paths, and each other.
class Frame {
public:
    using Handler = std::function<Answer(const Request &request)>;

    using SettingsCheck = Kelvane::CommonSdk::SettingsCheck;

    // Without a random seed, random values come from the system. Without a check, all settings of events count as
    // right.
    Frame(const std::filesystem::path &databaseFile, std::optional<int32_t> randomSeed, SettingsCheck settingsCheck);
    ~Frame();

    // The program's time, moved by all spans of MoveClock().
    DateTime Now();
    void MoveClock(TimeSpan span);
    DateTime FirstStart();

    // Returns 128 random bits as hexadecimal digits.
    std::string NewId();
    RandomGenerator NewRandom();

    StandIns::Database &Database() { return database; }
    StandIns::Seed &Seed() { return *seed; }
    // Such as "http://127.0.0.1:8480".
    const std::string &Address() const { return address; }
    // Returns the unreadable settings under "data" in the definition of an event.
    std::vector<Kelvane::CommonSdk::SettingSlip> UnreadableSettings(const Dictionary &definition) const;

    // Single values that belong to no player. They outlast a wipe, as do all tables whose names begin with "kept". A
    // value that was never kept is null.
    Value Kept(std::string_view name);
    void Keep(std::string_view name, const Value &value);

    // The service of that class, which is made when it is first asked for.
    template <std::derived_from<Service> T>
    T &Get() {
        return static_cast<T &>(Get(Maker::Of<T>()));
    }

    // Registers the handler of a path. The braces in a pattern such as "/clubs/{id}/members" take any one step. If
    // several patterns fit, the one with the fewest braces counts. A "GET" answers "HEAD" too.
    void OnPath(std::string_view method, std::string_view pattern, Handler handler);
    // Reports something that was asked for and that no service knows. Tours fail on it.
    void ReportUnknown(std::string what);

    template <std::derived_from<Service> T>
    static bool Register(std::string_view name) {
        return Makers().emplace(name, Maker::Of<T>()).second;
    }

private:
    friend class Backend;

    struct Maker {
        template <typename T>
        static Maker Of() {
            return {typeid(T), [](Frame &frame) -> std::unique_ptr<Service> { return std::make_unique<T>(frame); }};
        }

        std::type_index type;
        std::unique_ptr<Service> (*make)(Frame &frame);
    };
    struct Route {
        std::string method;
        std::vector<std::string> steps;
        size_t braces;
        Handler handler;
    };

    // The services by name, so that their order doesn't depend on linking.
    static std::map<std::string_view, Maker> &Makers();
    Service &Get(const Maker &maker);
    // Reads the seed and makes all services anew, unless the seed is as before.
    void Load(const std::filesystem::path &seedFolder);
    Answer Serve(Request request);
    Answer Dispatch(Request &request);
    void Wipe();
    std::array<uint8_t, 16> RandomBytes();

    const std::optional<int32_t> randomSeed;
    const SettingsCheck settingsCheck;
    StandIns::Database database;
    std::optional<StandIns::Seed> seed;
    // True once all services are there.
    bool isLoaded = false;
    std::string address;
    std::vector<Route> routes;
    std::map<std::type_index, std::unique_ptr<Service>> services;
    std::vector<std::string> unknown;
};

}

#define BACKEND_SERVICE(Class)                                                                                         \
    [[maybe_unused]] static const bool isRegistered##Class = StandIns::Frame::Register<Class>(#Class);
