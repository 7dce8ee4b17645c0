/*
 * Checks how log calls turn into records and which of them are written. The fixture swaps the
 * writers of the shared LoggerManager for one that flattens each record into a line of text. The
 * tests then log through a category's logger, the client's log manager or the caught-exception
 * logger, and compare the lines. Levels are opened per category through LoggingService, so several
 * tests first log while a level is closed and again once it is open. The trace file and the naming
 * of callers are checked without that writer.
 */
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Logging/ConditionalLogger.h"
#include "Engine/Services/Logging/ILogContextHandler.h"
#include "Engine/Services/Logging/MethodBaseExt.h"
#include "Engine/Services/Logging/ServiceLogManager.h"
#include "Engine/Services/Yielders.h"

#include "CommonSdk/Http/HttpServiceException.h"
#include "CommonSdk/Injection/HostCommonService.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Settings/CommonSettings.h"
#include "Engine/EngineFixture.h"
#include "Foundation/Files.h"
#include "Hostside/Device/Folders.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace Norvex {

namespace {

struct LogLines : Kelvane::CommonSdk::ILogWriter {
    Action Write(const Kelvane::CommonSdk::LogInfo &record) override {
        lines.push_back(NameOf(record.level) + " " + record.category + "." + record.methodName + " " +
                        record.MessageText() + (record.exception ? " !" : "") + record.logContext);
        // Each record overwrites this, also one without an exception, so it tells about the latest
        // record alone.
        lastException = record.exception;
        return {};
    }
    std::vector<std::string> lines;
    std::exception_ptr lastException;
};

struct ContextHandler : ILogContextHandler {
    void SetLastRoutineInfo(std::string_view method, int32_t line) override { last = method; }
    std::string GetFullContext() override { return " in " + last; }
    std::string GetContext() const override { return last; }
    std::string last = "nothing";
};

class LoggingTest : public EngineTest {
protected:
    // The manager outlives a test, so the writer of the test before has to go first. The default
    // level is Trace so that the manager holds nothing back and the levels of the categories
    // decide what arrives.
    LoggingTest() {
        Kelvane::CommonSdk::LoggerManager::Instance().ClearWriters();
        Kelvane::CommonSdk::LoggerManager::Instance().AddWriter("test", log);
        Kelvane::CommonSdk::LoggerManager::Instance().SetDefaultLogLevel(LogLevel::Trace);
    }
    // Empties the list as it reads it, so an expectation sees just the lines written since the
    // last call.
    std::vector<std::string> TakeLines() { return std::exchange(log->lines, {}); }

    std::shared_ptr<LogLines> log = std::make_shared<LogLines>();
    TypedLogger &shop = LoggingService::GetLogger("Game.Shop");
};

}

TEST_F(LoggingTest, ALevelOpensForExactlyItsCategory) {
    EXPECT_FALSE(shop.Warn());
    // Error is open without any setup while Warn is not. LogNoStack gets no arguments here, so
    // "{0}" stays in the text.
    shop.Error()->LogNoStack("no price for {0}");
    services.Resolve<LoggingService>()->SetLevel("Game.Shop", LogLevel::Debug);
    // A level is not inherited along the dots: opening Game.Shop leaves Game.Shop.Offers closed.
    EXPECT_FALSE(LoggingService::GetLogger("Game.Shop.Offers").Debug());
    ILogProvider *debug = shop.Debug();
    ASSERT_TRUE(shop.Error());
    // `debug` keeps writing at the Debug level, even after a request for the Error level.
    debug->LogNoStack("open");
    EXPECT_THAT(TakeLines(), ElementsAre("Error Game.Shop.TestBody no price for {0}", "Debug Game.Shop.TestBody open"));
}

TEST_F(LoggingTest, OneCallWritesTheTextItsPlaceAndWhatWasThrown) {
    // Dropped, since Warn is still closed for this category. The first expected line is therefore
    // the one with the 5.
    shop.Warn("no price for {0}", "flour");
    shop.Error("no price for {0} but {1}", std::string("flour"), 5);
    // Without arguments the text is not treated as a format, so braces that hold no valid
    // placeholder do no harm.
    shop.Error("{as it is}");
    const std::exception_ptr thrown = std::make_exception_ptr(Error("closed"));
    shop.Error(thrown, "no {0}", "key");
    EXPECT_EQ(log->lastException, thrown);
    // The call site's method name replaces that of the real caller, hence Game.Shop.Buy below.
    shop.Error({"from afar", CallSite("Buy", std::source_location::current())});
    services.Resolve<LoggingService>()->SetLevel("Game.Shop", LogLevel::Warn);
    shop.Warn("empty");
    // All five lines end in " !", though one call alone passed an exception: this short form
    // attaches one itself, unlike LogNoStack.
    EXPECT_THAT(TakeLines(), ElementsAre("Error Game.Shop.TestBody no price for flour but 5 !",
                                         "Error Game.Shop.TestBody {as it is} !", "Error Game.Shop.TestBody no key !",
                                         "Error Game.Shop.Buy from afar !", "Warn Game.Shop.TestBody empty !"));
}

TEST_F(LoggingTest, RecordsTellTheContextOfTheApp) {
    const auto handler = std::make_shared<ContextHandler>();
    services.BindInstance<ILogContextHandler>(handler);
    // Called for its side effect: it reports the calling method to the bound handler. Without it
    // the record would end in " in nothing".
    Yielders::WaitForSeconds(1);
    shop.Error()->LogNoStack("closed");
    EXPECT_THAT(TakeLines(), ElementsAre("Error Game.Shop.TestBody closed in TestBody"));
}

TEST_F(LoggingTest, TheClientsRecordsFollowTheSameLevelsWhileTheLogServiceIsOn) {
    using Level = gs::log::LogLevel;
    using namespace Kelvane::CommonSdk;
    ServiceLogManager manager(nullptr);
    // Before HostCommonService is initialised with its log service enabled, not even errors pass.
    EXPECT_FALSE(manager.IsLogEnabled("gs.shop", Level::Error));
    Folders::SetRoot(testing::TempDir() + ToText(Uuid::Random()));
    HostCommonService::Init(CommonSettingsBuilder::Create("game").LogServiceEnable(true).Build());
    // Set again after Init, and the lines so far are thrown away, so that the comparison covers
    // the client's records alone.
    LoggerManager::Instance().SetDefaultLogLevel(LogLevel::Trace);
    TakeLines();

    manager.Log(Level::Warn, "gs.shop", "unheard", {});
    services.Resolve<LoggingService>()->SetLevel("gs.shop", LogLevel::Warn);
    manager.Log(Level::Warn, "gs.shop", "no {0}", std::initializer_list<gs::log::LogArgument>{"price"});
    // Max has no counterpart of its own and arrives as Error. The category was given no level, yet
    // errors pass, and the empty argument list leaves the braces alone.
    manager.Log(Level::Max, "gs.other", "{as it is}", {});
    EXPECT_THAT(TakeLines(), ElementsAre("Warn gs.shop.Log no price !", "Error gs.other.Log {as it is} !"));
}

TEST_F(LoggingTest, CaughtExceptionsAreErrorsUnlessTheyOnlyCameTooLate) {
    const auto late = std::make_exception_ptr(Kelvane::CommonSdk::HttpServiceTimeoutException("late"));
    // A timeout is logged as a warning, so this first call writes nothing. The same exception
    // appears once the category is opened for Warn, while the FormatError is a real error.
    CaughtExceptionLogger::Error<EventService>(late);
    services.Resolve<LoggingService>()->SetLevel("Norvex.EventService", LogLevel::Warn);
    CaughtExceptionLogger::Error<EventService>(late);
    CaughtExceptionLogger::Error<EventService>(std::make_exception_ptr(FormatError("odd")));
    EXPECT_THAT(TakeLines(), ElementsAre(HasSubstr("Warn Norvex.EventService.Error Caught exception: late"),
                                         "Error Norvex.EventService.Error Caught exception: odd !"));
}

TEST_F(LoggingTest, NothingIsWrittenAtTheLevelNone) { EXPECT_EQ(shop.IsLevelEnabled(LogLevel::None), nullptr); }

TEST_F(LoggingTest, TracesCanGoToAFileThatKeepsEarlierSessions) {
    Folders::SetRoot(testing::TempDir() + "Traces");
    ConditionalLogger::SetLogToFile(true);
    ConditionalLogger::DoLog("one");
    // Starts a new session but keeps the file: the next line is written after a second header,
    // below the text of the first session.
    ConditionalLogger::OnDomainReload();
    ConditionalLogger::DoLog("two");
    EXPECT_THAT(ReadFile(Folders::PersistentData() / "conditional_log.txt"),
                testing::MatchesRegex("\n-+ Session Start .* -+\none\n\n-+ Session Start .* -+\ntwo\n"));
}

// A template with a parameter, so that the compiler's name for the function carries template
// arguments and a parameter list that have to be stripped. The second name is taken inside a
// lambda that is called on the spot.
template <typename T>
struct NamedCaller {
    static std::vector<std::string> Names(int) {
        return {MethodBaseExt::CleanFullName(std::source_location::current()),
                [] { return MethodBaseExt::CleanFullName(std::source_location::current()); }()};
    }
};

TEST(MethodBaseExt, NamesTheCaller) {
    // For a lambda the class gives way to the CLOSURE mark, but the enclosing method is still
    // named.
    EXPECT_THAT(NamedCaller<int>::Names(0), ElementsAre("NamedCaller.Names", "<color=red>CLOSURE</color>.Names"));
}

}
