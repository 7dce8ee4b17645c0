/*
 * Makes the backend's services and routes requests to them. Load() makes every registered service,
 * whose constructor may add paths with OnPath() and ask for other services through Get(). Serve()
 * wraps each request in a transaction, has Dispatch() find the handler, and turns errors into
 * answers. The clock's offset, the first start and the count of seeded draws live in the table
 * "kept", so they outlast a restart with the same file.
 */
#include "StandIns/Backend/Frame.h"

#include "Foundation/Bytes.h"
#include "Foundation/Conversion.h"
#include "Foundation/Format.h"
#include "Foundation/Lenient.h"
#include "Foundation/Uri.h"

#include <algorithm>

namespace StandIns {

using Kelvane::CommonSdk::SettingSlip;

static bool IsBraces(const std::string &step) { return step.starts_with('{'); }

static int64_t NumberOrZero(const Value &value) { return value.IsNull() ? 0 : Convert<int64_t>(value); }

Service::Service(Frame &frame) : frame(frame), database(frame.Database()) {}

Frame::Frame(const std::filesystem::path &databaseFile, std::optional<int32_t> randomSeed, SettingsCheck settingsCheck)
    : randomSeed(randomSeed), settingsCheck(std::move(settingsCheck)), database(databaseFile) {
    database.Define("CREATE TABLE IF NOT EXISTS kept(name TEXT PRIMARY KEY, wrapped JSON)");
    if (Kept("firstStart").IsNull())
        Keep("firstStart", Now().UnixMilliseconds());
}

Frame::~Frame() = default;

DateTime Frame::Now() { return DateTime::UtcNow() + TimeSpan::FromTicks(NumberOrZero(Kept("clockOffset"))); }

// Adds to the offset that was kept before, so two moves of a minute make 1,200,000,000 ticks of
// 100 ns.
void Frame::MoveClock(TimeSpan span) { Keep("clockOffset", NumberOrZero(Kept("clockOffset")) + span.Ticks()); }

DateTime Frame::FirstStart() { return DateTime::FromUnixMilliseconds(NumberOrZero(Kept("firstStart"))); }

// Returns random bytes, which a seed makes repeatable. The database then counts the draws, so that none comes again
// after a restart.
std::array<uint8_t, 16> Frame::RandomBytes() {
    std::array<uint8_t, 16> bytes;
    if (!randomSeed) {
        FillRandom(bytes);
        return bytes;
    }
    const int64_t draw = NumberOrZero(Kept("draws")) + 1;
    Keep("draws", draw);
    // The third draw with the seed 7 hashes "7/3".
    return Md5(Format("{0}/{1}", *randomSeed, draw));
}

std::string Frame::NewId() { return ToHex(RandomBytes()); }

RandomGenerator Frame::NewRandom() {
    RandomGenerator random;
    random.SetState(std::bit_cast<RandomState>(RandomBytes()));
    return random;
}

// The "className" of the event's model stands in "data" for a user event, and beside it for all others.
std::vector<SettingSlip> Frame::UnreadableSettings(const Dictionary &definition) const {
    const Dictionary data = DictionaryAt(definition, "data");
    const Value own = ValueAt(definition, "className"), model = own.IsNull() ? ValueAt(data, "className") : own;
    if (!settingsCheck || !data || !model.IsText())
        return {};
    std::vector<SettingSlip> slips = settingsCheck(model.AsText(), data);
    std::erase_if(slips, [](const SettingSlip &slip) { return slip.isUnknown || slip.isInItem; });
    return slips;
}

Value Frame::Kept(std::string_view name) {
    const Value wrapped = database.Cell("SELECT wrapped FROM kept WHERE name = ?", {name});
    return wrapped.IsNull() ? Value() : wrapped.AsList()[0];
}

// Wraps the value in a list, so that it is stored as JSON text and comes back with its type: a
// bare true would be bound as the integer 1, but is stored as [true].
void Frame::Keep(std::string_view name, const Value &value) {
    const List wrapped;
    wrapped.Add(value);
    database.Run("REPLACE INTO kept VALUES(?, ?)", {name, wrapped});
}

void Frame::Wipe() { database.EmptyTablesBut("kept"); }

std::map<std::string_view, Frame::Maker> &Frame::Makers() {
    // Made on first use, since BACKEND_SERVICE registers during static initialization, when a
    // global of this source might not exist yet.
    static std::map<std::string_view, Maker> makers;
    return makers;
}

Service &Frame::Get(const Maker &maker) {
    // Enters an empty pointer before making the service. If A's constructor asks for B, and B's
    // for A, the second request for A finds that empty entry and throws instead of recursing
    // without end.
    const auto [entry, isNew] = services.try_emplace(maker.type);
    if (isNew)
        entry->second = maker.make(*this);
    if (!entry->second)
        throw InvalidOperationError("Two services of the backend need each other to be made");
    return *entry->second;
}

void Frame::Load(const std::filesystem::path &seedFolder) {
    if (isLoaded && seed->IsStillIn(seedFolder))
        return;
    // Stays false if a constructor throws, so that the next call starts anew. The old routes must
    // go, since they would stand before equal new ones and lead to handlers of destroyed services.
    isLoaded = false;
    routes.clear();
    services.clear();
    seed.emplace(seedFolder, FirstStart());
    for (const auto &[name, maker] : Makers())
        Get(maker);
    seed->ReportUnread();
    isLoaded = true;
}

void Frame::OnPath(std::string_view method, std::string_view pattern, Handler handler) {
    const std::vector<std::string> steps = Split(pattern, '/');
    const size_t braces = size_t(std::ranges::count_if(steps, IsBraces));
    // Keeps the routes sorted by their number of braces, so that Dispatch() can take the first
    // that fits: "/clubs/mine" with 0 stands before "/clubs/{id}" with 1. Among equals, the one
    // registered first wins.
    routes.insert(std::ranges::upper_bound(routes, braces, {}, &Route::braces),
                  {std::string(method), steps, braces, std::move(handler)});
}

void Frame::ReportUnknown(std::string what) {
    constexpr size_t mostReports = 100;
    if (unknown.size() < mostReports)
        unknown.push_back(std::move(what));
}

Answer Frame::Serve(Request request) {
    try {
        // Ends with the try block, so an error's changes are undone before its answer is made.
        // Refusal and DatabaseError must be caught before Error, their base, which would make both
        // a 400.
        Database::Transaction transaction(database);
        Answer answer = Dispatch(request);
        transaction.Commit();
        return answer;
    } catch (const Refusal &refusal) {
        return refusal.answer;
    } catch (const DatabaseError &error) {
        return Refusal(500, error.Message()).answer;
    } catch (const Error &error) {
        // Shortens the message, since errors about a tree quote the whole tree.
        return Refusal(400, error.Message().substr(0, 300)).answer;
    }
}

Answer Frame::Dispatch(Request &request) {
    std::vector<std::string> steps = Split(request.path, '/');
    // Unescapes only after splitting, so that "a%2Fb" stays one step, "a/b".
    for (std::string &step : steps)
        step = Uri::UnescapeDataString(step);
    const std::string method = request.method == "HEAD" ? "GET" : request.method;
    const auto fits = [](const std::string &wanted, const std::string &step) {
        return IsBraces(wanted) || wanted == step;
    };
    for (const Route &route : routes) {
        if (route.method != method || !std::ranges::equal(route.steps, steps, fits))
            continue;
        for (size_t i = 0; i < steps.size(); ++i) {
            if (IsBraces(route.steps[i]))
                request.arguments[Trim(route.steps[i], "{}")] = steps[i];
        }
        return route.handler(request);
    }
    // The report is held in memory, so it outlasts the rollback that the refusal causes.
    ReportUnknown(request.method + " " + request.path);
    throw Refusal(404, "There is no such path");
}

}
