/*
 * Checks the path of a record from Logger through LoggerManagerImpl to the writers: which levels
 * and categories pass, what a filter changes, how text is formatted, and what happens when a
 * writer fails or logs something itself. The fixture owns a manager with one recording writer, so
 * levels and writers set on it do not reach other tests. The last test alone uses the process-wide
 * manager.
 */
#include "CommonSdk/Logging/Hostside/HostsideLoggerWriter.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"

#include <gmock/gmock.h>

#include <thread>

namespace Kelvane::CommonSdk {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

struct RecordingWriter : FormattingLogWriter {
    // The places are 1 level, 2 category, 3 text, 4 method and 5 line. A record without a method
    // keeps the dot, as in ERROR Game.Shop. no price.
    explicit RecordingWriter(std::string id = "") : id(std::move(id)) { SetFormat("{1} {2}.{4} {3}"); }

    std::string_view Id() const override { return id; }
    void WriteFormatted(LogLevel, const std::string &, const std::string &line, const std::exception_ptr &e) override {
        lines.push_back(WithException(line, e));
        // Called after the line is kept, so a throwing onWrite does not lose it.
        if (onWrite)
            onWrite();
    }

    std::string id;
    std::vector<std::string> lines;
    std::function<void()> onWrite;
};

template <typename T>
struct Shop {
    // Gives the line of the first Warn, so the two must stay exactly two lines apart: a line put
    // between them breaks KnowsTheCallingMethodAndLine.
    static constexpr int line = __LINE__ + 2;
    std::vector<T> Buy(std::function<void(int)>) {
        log.Warn("direct");
        [this](auto) { log.Warn("in a lambda"); }(0);
        log.Warn("with {0}", "format");
        return {};
    }
    Logger &log;
};

struct Logging : testing::Test {
    Logging() { manager.AddWriter("recorder", writer); }

    std::shared_ptr<RecordingWriter> writer = std::make_shared<RecordingWriter>();
    LoggerManagerImpl manager;
    Logger &log = manager.GetLogger("Game.Shop");
};

}

TEST(LogInfo, IsOneLineOfText) {
    struct LineWriter : FormattingLogWriter {
        void WriteFormatted(LogLevel, const std::string &, const std::string &text,
                            const std::exception_ptr &) override {
            line = text;
        }
        std::string line;
    } writer;

    LogInfo record(LogLevel::Error, "Game.Shop", "no price");
    // One millisecond before the second day, which shows that seconds are cut off, not rounded:
    // 23:59:59.999 prints as 23:59:59.
    record.timestamp = 86399999;
    record.methodName = "Buy";
    record.lineNumber = 7;
    writer.WriteImmediate(record);
    EXPECT_EQ(writer.line, "1970-01-01T23:59:59Z  ERROR Game.Shop.Buy:7 no price");
}

TEST_F(Logging, KnowsTheCallingMethodAndLine) {
    writer->SetFormat("{4}:{5} {3}");
    // Method names are cut down to the plain name, even inside a template or a lambda. A call with
    // format arguments has neither method nor line, which gives :0.
    Shop<int>{log}.Buy({});
    EXPECT_THAT(writer->lines,
                ElementsAre("Buy:" + ToText(Shop<int>::line) + " direct", StartsWith("Buy:"), ":0 with format"));
    EXPECT_EQ(&manager.GetLogger<Shop<int>>(), &manager.GetLogger("Kelvane.CommonSdk.Shop"));
}

TEST_F(Logging, MakesNoTextForWhatNobodyTakes) {
    int made = 0;
    const auto makeText = [&made] {
        ++made;
        return std::string("costly");
    };
    log.Debug(makeText);
    EXPECT_EQ(made, 0);
    log.Info(makeText);
    EXPECT_EQ(made, 1);
    EXPECT_THAT(writer->lines, ElementsAre(HasSubstr("costly")));
}

TEST_F(Logging, AttachesTheExceptionOrTheStackThatIsAskedFor) {
    const auto error = std::make_exception_ptr(FormatError("bad number"));
    log.Error(error, "no price for {0}", 3);
    // Without an exception, Attach adds a StackTraceException; with one, the given exception
    // follows the message.
    log.Error("odd", StackTrace::Attach);
    log.Log(LogLevel::Error, error, "both", StackTrace::Attach);
    EXPECT_THAT(writer->lines,
                ElementsAre(StartsWith("ERROR Game.Shop. no price for 3\nFormatError: bad number\n  at "),
                            HasSubstr("StackTraceException: stack trace\n  at "),
                            HasSubstr("both\nFormatError: bad number")));
}

TEST_F(Logging, LevelsFollowTheLongestPrefix) {
    const auto service = std::make_shared<RecordingWriter>("Service");
    manager.AddWriter(service);
    manager.AddCategory("a.b", LogLevel::Debug);
    manager.AddCategory("a.b.c.Run", LogLevel::Error);
    manager.AddCategory("quiet", LogLevel::None);
    manager.AddCategory("quiet", LogLevel::Warn, "Service");
    manager.SetDefaultLogLevel(LogLevel::Warn);

    struct Case {
        const char *category;
        LogLevel level;
        const char *method;
        size_t writers;
    };
    for (const auto &[category, level, method, writers] : std::initializer_list<Case>{
             {"a.b.c", LogLevel::Debug, "", 2},
             {"a.b", LogLevel::Debug, "", 2},
             {"a.bc", LogLevel::Debug, "", 0},
             {"a", LogLevel::Info, "", 0},
             {"a", LogLevel::Warn, "", 2},
             {"a.b.c", LogLevel::Warn, "Run", 0},
             {"a.b.c", LogLevel::Error, "Run", 2},
             {"a.b.c.d", LogLevel::Warn, "Run", 2},
             {"quiet.x", LogLevel::Error, "", 1}, // Only the writer whose own levels are wider.
             {"quiet.x", LogLevel::Info, "", 0},
             {"a.b", LogLevel::None, "", 0},
             {"", LogLevel::Warn, "", 2},
         })
        EXPECT_EQ(manager.ShouldLog(manager.GetLogger(category), level, method)->size(), writers) << category << method;

    // Changes must also affect loggers that have been looked up before.
    manager.RemoveCategory("a.b");
    EXPECT_FALSE(manager.GetLogger("a.b.c").IsLevelEnabled(LogLevel::Debug));
    manager.RemoveWriter("Service");
    EXPECT_EQ(manager.ShouldLog(manager.GetLogger("a"), LogLevel::Warn, "")->size(), 1u);
}

TEST_F(Logging, ReportsLevelsForAnUnknownWriter) {
    // No writer has the id Service, and the manager reports this through the writers it does have.
    manager.AddCategory("a", LogLevel::Debug, "Service");
    EXPECT_THAT(writer->lines,
                ElementsAre(StartsWith("ERROR LoggerManager.ChangeLevels No ILogWriter with id 'Service' exists!\n")));
}

TEST_F(Logging, FilterChangesAndDropsRecords) {
    // The filter sees records before their level is tested, so a Debug record raised to Warn gets
    // through. Returning no value drops the record, and when the filter throws, an Error line
    // still comes out.
    manager.SetLogFilter([](const LogInfo &record) -> std::optional<LogInfo> {
        if (record.MessageText() == "secret")
            return std::nullopt;
        if (record.MessageText() == "broken")
            throw FormatError("filter");
        LogInfo changed = record;
        changed.level = LogLevel::Warn;
        return changed;
    });
    log.Debug("raised");
    log.Error("secret");
    log.Error("broken");
    EXPECT_THAT(writer->lines, ElementsAre(StartsWith("WARN "), StartsWith("ERROR ")));
}

TEST_F(Logging, AFailingWriterDisturbsNeitherTheCallerNorTheOthers) {
    const auto second = std::make_shared<RecordingWriter>("second");
    manager.AddWriter(second);
    // The exception reaches neither the caller nor second, and its message goes to the engine
    // console instead.
    writer->onWrite = [] { throw FormatError("disk full"); };
    std::vector<std::string> console;
    const Connection connection =
        Console::AddHandler([&](const ConsoleEntry &entry) { console.push_back(entry.text); });
    log.Info("one");
    Console::RemoveHandler(connection);
    EXPECT_EQ(second->lines.size(), 1u);
    EXPECT_THAT(console, ElementsAre("disk full"));
}

TEST_F(Logging, SimplerWritersGetTheText) {
    struct Simple : ILoggerWriter {
        Action Write(const LogInfo &, const std::string &text, const std::exception_ptr &) override {
            return [this, text] { heard = text; };
        }
        std::string heard;
    };
    struct Lazy : ILoggerWriterAsync {
        // This interface gets the function, not the text, and so can leave making the text to the
        // Action.
        Action Write(LogLevel, const std::string &category, const LogMessage::Function &message,
                     const std::exception_ptr &) override {
            return [this, category, message] { heard = category + " " + message(); };
        }
        std::string heard;
    };
    const auto simple = std::make_shared<Simple>();
    const auto lazy = std::make_shared<Lazy>();
    manager.AddWriter("simple", simple);
    manager.AddWriter("lazy", lazy);
    log.Info([] { return std::string("open"); });
    EXPECT_EQ(simple->heard, "open");
    EXPECT_EQ(lazy->heard, "Game.Shop open");
}

TEST_F(Logging, KeepsTheLibrarysOwnRecordsOutOfAWritersWork) {
    Logger &own = manager.GetLogger("Kelvane.CommonSdk.Http");
    writer->onWrite = [&] {
        writer->onWrite = nullptr;
        // While a writer is at work, the library's own categories are refused on that thread, or
        // writing one record could produce the next without end. The game's records and other
        // threads are not affected.
        own.Error("while writing");
        log.Error("from the game");
        std::thread([&] { own.Error("from another thread"); }).join();
    };
    log.Info("first");
    EXPECT_THAT(writer->lines,
                ElementsAre(HasSubstr("first"), HasSubstr("from the game"), HasSubstr("from another thread")));

    writer->lines.clear();
    manager.EnableLogging(); // One too many.
    // A surplus EnableLogging is not saved up: one DisableLogging still turns the library's
    // records off, and one EnableLogging turns them on again.
    manager.DisableLogging();
    own.Error("refused");
    EXPECT_THAT(writer->lines, IsEmpty());
    manager.EnableLogging();
    own.Error("taken");
    EXPECT_THAT(writer->lines, ElementsAre(HasSubstr("taken")));
}

TEST_F(Logging, WorksFromManyThreads) {
    std::atomic<int> written = 0;
    struct Counter : ILogWriter {
        explicit Counter(std::atomic<int> &count) : count(count) {}
        Action Write(const LogInfo &) override {
            return [this] { ++count; };
        }
        std::atomic<int> &count;
    };
    manager.AddWriter("recorder", std::make_shared<Counter>(written));
    std::vector<std::thread> threads;
    for (int t = 0; t < 4; ++t)
        threads.emplace_back([&, t] {
            // Levels change while records are written, and t * i makes threads share loggers: 1 *
            // 2 and 2 * 1 are both thread2. 4 threads with 500 records each must give 2000, with
            // none lost.
            for (int i = 0; i < 500; ++i) {
                manager.AddCategory("other" + ToText(i), LogLevel::Debug);
                manager.GetLogger("thread" + ToText(t * i)).Info("x");
            }
        });
    for (std::thread &thread : threads)
        thread.join();
    EXPECT_EQ(written, 2000);
}

TEST(LoggerManager, StartsWithTheEngineConsoleAndSurvivesAReset) {
    std::vector<std::string> console;
    // Obtained before ResetProcessState and used after it: the reference has to stay valid, and
    // the reset has to bring back the console writer and a level that lets Info through.
    Logger &log = LoggerManager::GetLogger("Game.Flow");
    const auto logOnce = [&] {
        const Connection connection =
            Console::AddHandler([&](const ConsoleEntry &entry) { console.push_back(entry.text); });
        log.Debug("hidden");
        log.Info("shown");
        Console::RemoveHandler(connection);
    };
    logOnce();
    LoggerManager::Instance().ClearWriters();
    LoggerManager::Instance().SetDefaultLogLevel(LogLevel::None);
    ResetProcessState();
    logOnce();
    EXPECT_THAT(console, testing::SizeIs(2));
    // The method is TestBody because the lambda logs under the name of the function around it.
    EXPECT_THAT(console,
                testing::Each(testing::MatchesRegex("ServiceLoggerWriter: .*Z   INFO Game.Flow.TestBody:.*shown")));
}

}
