/*
 * Connects the HTTP server with the services in the frame, and lets tests disturb the traffic
 * between them. Each request goes through Receive(), which looks for a waiting fault, has the
 * frame answer if the fault allows it, and decides how much of the answer is delivered and when.
 * One recursive mutex guards the frame, the faults and the remembered requests, so requests are
 * served one at a time and Steer() waits its turn.
 */
#include "StandIns/Backend/Backend.h"

#include "StandIns/Backend/Accounts/Accounts.h"
#include "StandIns/Backend/Administration/Administration.h"

#include "Foundation/Conversion.h"
#include "Foundation/Numbers.h"

#include <algorithm>

namespace StandIns {

// "/clubs" fits both "GET /clubs" and "POST /clubs/7", while "POST /clubs" fits only the second.
static bool IsTo(const Request &request, std::string_view pathPart) {
    return Contains(request.method + " " + request.path, pathPart);
}

Backend::Backend(const BackendSettings &settings)
    : frame(settings.databaseFile, settings.isStepped ? std::optional(settings.randomSeed) : std::nullopt,
            settings.settingsCheck) {
    TakePort(settings.port);
    ReadSeed(settings.seedFolder);
    // A secret from the environment is handed to Accounts first. What is published afterwards is
    // read back from there, so both sides agree whether or not one was given. The administration
    // key works the same way.
    if (const std::string given = SharedSecret::OfEnvironment(); !given.empty())
        Steer<Accounts>()->SetSharedSecret(given);
    secret.emplace(Steer<Accounts>()->SharedSecret());
    if (const std::string given = AdministrationKey::OfEnvironment(); !given.empty())
        Steer<Administration>()->SetKey(given);
    administrationKey.emplace(Steer<Administration>()->Key());
    frame.Database().MakeDurable();
    root.emplace(Address());
    // ISteppedServer is a private base, so the conversion has to happen inside this class;
    // emplace() couldn't do it.
    if (settings.isStepped)
        stepping.emplace(static_cast<ISteppedServer &>(*this));
}

// The server's handler uses this object, so the server is closed while all members still exist.
Backend::~Backend() { Stop(); }

// Takes the wanted port. If that is 0, takes the port of the last start if it can, since the address with this port is
// the key of what the game has cached.
void Backend::TakePort(int wanted) {
    const HttpServer::Handler receive = [this](Request request) { return Receive(std::move(request)); };
    const Value last = frame.Kept("port");
    try {
        // If the last port was 8480 and is taken now, the PortError leads to a free port instead.
        // A port that the caller asked for is not replaced, and the error goes on to the caller.
        server.emplace(wanted != 0 || last.IsNull() ? wanted : Convert<int>(last), receive);
    } catch (const PortError &) {
        if (wanted != 0)
            throw;
        server.emplace(0, receive);
    }
    // A port that the caller chose is not remembered, so it doesn't displace the one that the
    // game's cache depends on.
    if (wanted == 0)
        frame.Keep("port", server->Port());
    frame.address = "http://127.0.0.1:" + std::to_string(server->Port());
}

void Backend::Start() {
    // Comes before listening, so that even the first request can be held.
    held.SetOn(true);
    server->Listen();
}

void Backend::Stop() {
    server->Close([&] { held.SetOn(false); });
}

void Backend::AddFault(std::string pathPart, Fault fault, int count, int passing) {
    const std::lock_guard lock(mutex);
    if (count > 0)
        faults.push_back({std::move(pathPart), std::move(fault), count, passing});
}

void Backend::ClearFaults() {
    const std::lock_guard lock(mutex);
    faults.clear();
}

Backend::Dealings Backend::Exchange(Dealings other) {
    // Both lists change under one lock, so no request can fall between the old and the new ones.
    const std::lock_guard lock(mutex);
    return {std::exchange(faults, std::move(other.faults)), std::exchange(requests, std::move(other.requests))};
}

void Backend::SetDelay(TimeSpan newDelay) {
    const std::lock_guard lock(mutex);
    delay = newDelay;
}

std::vector<Request> Backend::Requests(std::string_view pathPart) const {
    const std::lock_guard lock(mutex);
    std::vector<Request> found;
    std::ranges::copy_if(requests, std::back_inserter(found),
                         [&](const Request &request) { return IsTo(request, pathPart); });
    return found;
}

void Backend::ForgetRequests() {
    const std::lock_guard lock(mutex);
    requests.clear();
}

std::vector<std::string> Backend::TakeUnknown() {
    const std::lock_guard lock(mutex);
    std::vector<std::string> unknown = std::exchange(frame.unknown, {});
    std::ranges::move(std::exchange(foreignAddresses, {}), std::back_inserter(unknown));
    return unknown;
}

bool Backend::Serves(std::string_view address) const {
    if (address == Address() || address.starts_with(Address() + "/"))
        return true;
    const std::lock_guard lock(mutex);
    if (address.starts_with("http"))
        foreignAddresses.emplace_back(address);
    return false;
}

std::optional<Fault> Backend::TakeFault(const Request &request) {
    // The test itself counts down. With `passing` 2, the first two fitting requests make it 1 and
    // 0 and go on to later faults; the third makes it -1 and fails. Faults behind the one that is
    // found don't count this request.
    const auto waiting = std::ranges::find_if(
        faults, [&](WaitingFault &each) { return IsTo(request, each.pathPart) && --each.passing < 0; });
    if (waiting == faults.end())
        return std::nullopt;
    Fault fault = waiting->fault;
    if (--waiting->count == 0)
        faults.erase(waiting);
    return fault;
}

HttpServer::Outcome Backend::Receive(Request request) {
    using enum Fault::Kind;
    const std::optional<int64_t> ticket = TryParse<int64_t>(request.Header(TicketHeader));
    // The ticket serves only for holding the answer, so neither the services nor the remembered
    // requests get to see it.
    request.headers.erase(std::string(TicketHeader));

    std::unique_lock lock(mutex);
    if (stepping)
        requests.push_back(request);
    // The request has been remembered by now, so that Requests() includes the failing ones. A
    // delay applies only to requests with a ticket, and a fault takes precedence over it.
    std::optional<Fault> fault = TakeFault(request);
    if (!fault && ticket && delay > TimeSpan())
        fault = Fault::Slow(delay);
    if (!fault)
        return {frame.Serve(std::move(request))};
    // With the other kinds the services do their work although the client may get the answer late,
    // in part or not at all.
    const bool isApplied = fault->kind != Scripted && fault->kind != Silent;
    const Answer answer = isApplied ? frame.Serve(std::move(request)) : fault->answer;
    // Other requests and Steer() need the mutex while this request is held.
    lock.unlock();

    if (fault->kind == Silent)
        held.Hold(ticket, std::nullopt);
    else if (fault->kind == Slow)
        held.Hold(ticket, fault->delay);
    if (fault->kind == Silent || fault->kind == Lost)
        return {answer, Delivery::Nothing};
    return {answer, fault->kind == CutOff ? Delivery::HalfOfBody : Delivery::Whole};
}

}
