/*
 * Checks the client's logging from the logger call to the console, the queue and the saved state.
 * LogSurroundings plays the services that the manager is given, with a clock, a timer and a store
 * that the tests work by hand. ClientLog makes a manager current in Start and clears it when a
 * test ends; the tests that look at the console alone run without one.
 */
#include "CommonSdk/Injection/HostCommonService.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Settings/CommonSettings.h"
#include "GameServices/GS.h"
#include "GameServices/configurationv2/HardcodedConfigurationV2.h"
#include "GameServices/debug/DefaultDebug.h"
#include "GameServices/log/DefaultLogManager.h"
#include "GameServices/log/Logger.h"
#include "GameServices/system/NullSystemServices.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/Console.h"

#include <gmock/gmock.h>

#include <thread>

namespace gs::log {

using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;

namespace {

// All services that a log manager needs.
struct LogSurroundings : system::NullSystemServices,
                         configurationv2::HardcodedConfigurationV2,
                         persist::Persistence,
                         oob::OOBManager {
    struct Handle : persist::PersistenceHandle {
        bool Ok() const override { return true; }
        const std::string &Key() const override { return key; }
        // Saves at once and ignores the callback. The state is taken before whileSaving runs, so
        // what that hook logs is not part of it.
        void Persist(const Callback &) override {
            saved = source->Persist(key);
            whileSaving();
        }
        void Unregister() override {}

        std::string key;
        persist::Persistable *source = nullptr;
        Dictionary saved = nullptr;
        Action whileSaving;
    };

    int64_t EpochMilliseconds() const override { return now; }
    bool IsMainThread() const override { return std::this_thread::get_id() == mainThread; }
    // Keeps only the latest action and does not run it; a test calls delayed when the time is to
    // have come.
    Action DelayedExecution(int64_t, Action action) override { return delayed = action; }

    // Each manager gets the same handle, so a second one recovers what the first one saved, as
    // after a restart of the client.
    std::shared_ptr<persist::PersistenceHandle> Register(persist::Persistable &source,
                                                         const std::optional<std::string> &) override {
        handle->source = &source;
        if (handle->saved)
            source.Recover("", 0, handle->saved);
        return handle;
    }
    void Flush(const std::string &) override {}
    void Flush(persist::Persistable &) override {}
    void Commit() override {}
    bool IsSupported() const override { return true; }

    void Register(std::string_view, oob::OOBSource &) override {}
    void Unregister(std::string_view) override {}
    void ProcessRequest(const Dictionary &) override {}
    void ProcessResponse(const Dictionary &) override {}

    const std::thread::id mainThread = std::this_thread::get_id();
    int64_t now = 0;
    Action delayed;
    const std::shared_ptr<Handle> handle = std::make_shared<Handle>();
};

class ClientLog : public testing::Test, public Target {
protected:
    ClientLog() {
        around.SetGs({{"logging", Dictionary{{"gs.shop", 1}}}});
        Console::AddHandler({this, [this](const ConsoleEntry &entry) { console.push_back(entry.text); }});
    }
    ~ClientLog() override { LogManager::SetCurrent(nullptr); }

    void Start() {
        manager = di::MakeService<DefaultLogManager>(flags, around, around, around, around);
        LogManager::SetCurrent(manager);
    }
    std::vector<std::string> Queued() const {
        std::vector<std::string> texts;
        for (const Value &entry : manager->GetLogSince(manager->StartSeq(), DefaultLogManager::MAX_ENTRIES))
            texts.emplace_back(entry.AsDictionary()["f"].AsText());
        return texts;
    }

    LogSurroundings around;
    debug::DefaultDebug flags{nullptr};
    std::shared_ptr<DefaultLogManager> manager;
    std::vector<std::string> console;
    const DefaultLogger shop = LoggerFactory::GetLogger("gs.shop.Offers");
};

}

TEST_F(ClientLog, TheDebugFlagSaysWhatReachesTheConsole) {
    // Levels count up from Debug at 0. The longest matching name wins, here gs.shop over gs, but
    // only whole parts match: gs.sh does not cover gs.shop.Offers, so the default applies. A flag
    // that is no level leaves Error.
    const std::tuple<Value, LogLevel> lowestByFlag[] = {
        {Value(), LogLevel::Error},
        {true, LogLevel::Debug},
        {"2", LogLevel::Warn},
        {"loud", LogLevel::Error},
        {Dictionary{{"gs", 0}, {"gs.shop", 1}, {".default", 3}}, LogLevel::Info},
        {Dictionary{{"gs.sh", 0}, {".default", 2}}, LogLevel::Warn},
    };
    for (const auto &[flag, lowest] : lowestByFlag) {
        GS::Debug("gsLogging", flag);
        for (const LogLevel level : {LogLevel::Debug, LogLevel::Info, LogLevel::Warn, LogLevel::Error})
            EXPECT_EQ(shop.IsLevelEnabled(level), level >= lowest) << NameOf(level) << " above " << NameOf(lowest);
    }
}

TEST_F(ClientLog, AnyArgumentsGiveALine) {
    shop.Error("{0} {1} {2:F1} {3}", Dictionary{{"a", List{1}}}, nullptr, Value(0.25), LogLevel::Warn);
    shop.Error("{0} and {1}", "one");
    shop.Error("{plain}");
    shop.Error("failed", std::make_exception_ptr(FormatError("cause")));
    // A line with too few arguments is still written, between marks, and does not throw into the
    // caller. Text without arguments keeps its braces, and an error adds a line of its own, so
    // four calls give five entries.
    EXPECT_THAT(console, ElementsAre(EndsWith(R"( Error gs.shop.Offers {"a":[1]} (null) 0.3 Warn)"),
                                     EndsWith("!!![{0} and {1}|one]!!!"), EndsWith("{plain}"), EndsWith("failed"),
                                     "FormatError: cause"));
}

TEST_F(ClientLog, TheCommonLibrarysRecordsComeHereWhileItsServiceIsOff) {
    using namespace Kelvane::CommonSdk;
    Folders::SetRoot(testing::TempDir() + ToText(Uuid::Random()));
    Start();
    LoggerManager::Instance().RemoveWriter(LogWriter::HostsideLogWriter);
    for (const bool isServiceOn : {false, true}) {
        HostCommonService::Init(CommonSettingsBuilder::Create("game").LogServiceEnable(isServiceOn).Build());
        LoggerManager::Instance().AddCategory("gs.shop", Kelvane::CommonSdk::LogLevel::Warn);
        LoggerManager::GetLogger("gs.shop").Warn("service on: {0}", isServiceOn);
        HostCommonService::Dispose();
    }
    // The loop logs once with the service off and once with it on; just the first record may reach
    // the queue.
    EXPECT_THAT(Queued(), ElementsAre(EndsWith("service on: False")));
}

TEST_F(ClientLog, EntriesStayUntilTheyAreAcknowledged) {
    Start();
    for (int i = 0; i < 300; ++i, around.now += 5000)
        shop.Info("{0}", i);
    EXPECT_THAT(console, IsEmpty());
    // The new manager takes over the saved state, so the checks below also cover recovery.
    Start();

    const auto request = [&] {
        const Dictionary part = manager->OobBuildRequest().AsDictionary();
        return !part ? "none"
                     : Format("{0}+{1}{2}", part["s"].Get<int32_t>(), part["e"].AsList().Count(),
                              part.Has("l") ? " lost " + ToText(part["l"].Get<int32_t>()) : "");
    };
    // Entries are numbered from 0. Of 300 the oldest 44 are lost, 256 remain, and the request
    // carries 32 of them. While it is unanswered, the next one is empty.
    EXPECT_EQ(request(), "44+32 lost 44");
    EXPECT_EQ(request(), "none");
    // After 44 + 32 the next part starts at 76, and the loss is not told again. An older number
    // such as 3 leaves the queue as it is and has the same part sent once more. 1000 lies past the
    // end and just empties the queue, so the next entry is still number 300.
    for (const auto &[acknowledged, next] : {std::pair(76, "76+32"), {3, "76+32"}, {290, "290+10"}, {1000, "none"}}) {
        manager->OobProcessResponse(Dictionary{{"s", acknowledged}});
        EXPECT_EQ(request(), next);
    }
    shop.Info("later");
    EXPECT_EQ(request(), "300+1");
}

TEST_F(ClientLog, SpamIsReportedOnceAndCanBeFilteredOut) {
    Start();
    // At 2.5 seconds apart the fourth line sets off the report; at 5 seconds apart, in the test
    // above, 300 lines did not.
    for (int i = 0; i < 6; ++i, around.now += 2500)
        shop.Warn("no {0}", i);
    const std::string hash = LogRegistryManager::GetLogHash(LogLevel::Warn, shop.Name(), "no {0}");
    EXPECT_THAT(Queued(),
                ElementsAre("no 0", "no 1", "no 2", "no 3",
                            "(" + hash + ") spammy error found in gs.shop.Offers.\n\n(Warn) no {0}", "no 4", "no 5"));
    for (const int share : {0, 1}) {
        around.SetGs({{"logging", Dictionary{{"gs", 0}}},
                      {"logging_filter", Dictionary{{shop.Name(), Dictionary{{hash, share}}}}}});
        around.NotifyUpdate();
        shop.Warn("no {0}", "more");
        // Six lines and one report make 7 entries. A share of 0 drops the new line, and 1 lets it
        // through, which gives 8.
        EXPECT_EQ(manager->CurrentSeq(), 7 + share);
    }
}

TEST_F(ClientLog, OnlyTheMainThreadSavesAndNeverForWhatTheSavingLogs) {
    Start();
    int saves = 0;
    // Logging while saving queues an entry but must not start another save, which would log again
    // without end.
    around.handle->whileSaving = [&] { shop.Info("save {0}", ++saves); };
    std::thread([&] { shop.Info("from afar"); }).join();
    EXPECT_THAT(Queued(), IsEmpty());
    // The other thread's entry waits until the delayed action runs on the main thread.
    around.delayed();
    EXPECT_THAT(Queued(), ElementsAre("from afar", "save 1"));

    manager->Dispose();
    shop.Info("too late");
    EXPECT_EQ(saves, 1);
}

}
