/*
 * Follows log records from a logger to the upload request. Most tests run ServiceLoggerWriter on a
 * scripted transport and a stepped clock: records are merged into a batch, sent after a quiet
 * second or at a latest time, tried again on failure and kept in a folder across a pause. They
 * log, move the clock with Wait, then compare LastSent. The last test uses the common services and
 * a test backend instead.
 */
#include "CommonSdk/Http/ScriptedHttp.h"
#include "CommonSdk/Injection/HostCommonService.h"
#include "CommonSdk/Logging/ServiceLoggerWriter.h"
#include "CommonSdk/Platform/PlatformIdentifiers.h"
#include "CommonSdk/Settings/CommonSettings.h"
#include "CommonSdk/Utils/BackOff.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/StageFixture.h"
#include "StandIns/Backend/TestBackend.h"

namespace Kelvane::CommonSdk {

using testing::ElementsAre;

namespace {

class LogUpload : public ScriptedHttpTest {
protected:
    LogUpload() {
        Folders::SetRoot(folder);
        Start();
    }

    // Replaces the running writer, as after a restart.
    void Start() {
        LoggerManager::Instance().RemoveWriter(LogWriter::ServiceLogWriter);
        // The tests are timed to these values: 30'000 milliseconds between tries, 1000 of quiet
        // before sending, 5000 as the latest time, and 4 entries at most.
        const ServiceLoggerWriter::Options options{Uri("http://example.com"),
                                                   std::make_shared<FixedBackoff>(30'000),
                                                   5000,
                                                   1000,
                                                   5000,
                                                   4,
                                                   folder / "Logger",
                                                   LogLevel::Warn,
                                                   true};
        const auto context = std::make_shared<CommonContext>(
            CommonSettings(), NullPlatformIdentifiersFactory(stepped.executor), stepped.executor);
        LoggerManager::Instance().AddWriter(
            std::make_shared<ServiceLoggerWriter>(options, inner, stepped.executor, context, stepped.app));
        LoggerManager::Instance().SetDefaultLogLevel(LogLevel::Info);
    }
    // The entries of the last request, as "Level message×count".
    std::vector<std::string> LastSent() const {
        std::vector<std::string> lines;
        for (const Value &log :
             Json::Parse(inner->sent.at(inner->sent.size() - 1)->BodyAsString()).AsDictionary()["logs"].AsList()) {
            const Dictionary entry = log.AsDictionary();
            lines.push_back(Format("{0} {1}×{2}", entry["level"].AsText(), entry["message"].AsText(),
                                   Convert<int>(entry["visits"])));
        }
        return lines;
    }

    Logger &log = LoggerManager::GetLogger("Game");
};

using LogService = StageTest;

}

TEST_F(LogUpload, RecordsOfAllThreadsAreMergedAndSentOnceItIsQuiet) {
    log.Warn("twice");
    log.Info("too low");
    Console::Warning("from the console");
    // The console log writer puts this prefix on its lines. Such records reach the uploader
    // directly, so taking them from the console as well would count them twice.
    Console::Warning("ServiceLoggerWriter: an echo");
    std::thread([&] { log.Error("twice"); }).join();
    // The record of the other thread is taken in at the step at 600, which restarts the quiet
    // time. 1600 is exactly 1000 later and too early; 1601 is enough.
    Wait(600);
    Wait(1000);
    EXPECT_TRUE(inner->sent.empty());
    Wait(1);
    ASSERT_EQ(inner->sent.size(), 1u);
    EXPECT_THAT(LastSent(), ElementsAre("Warn from the console×1", "Error twice×2"));
}

TEST_F(LogUpload, AStormIsSentAtTheLatestLatencyWithWordOfWhatWasDropped) {
    // The gaps of 900 never reach the quiet time, so the latest time of 5000 applies, at the step
    // at 5400. Six records exceed the limit of 4: 0 and 1 are dropped, and an extra entry counts
    // them.
    for (int i = 0; i < 6; ++i) {
        log.Warn("{0}", i);
        Wait(900);
    }
    ASSERT_EQ(inner->sent.size(), 1u);
    EXPECT_THAT(LastSent(), ElementsAre("Warn 2×1", "Warn 3×1", "Warn 4×1", "Warn 5×1",
                                        "Error Cache maximum size exceeded, pruning oldest keys.×2"));
}

TEST_F(LogUpload, ABatchIsTriedUntilItIsTakenOrFoundInvalid) {
    log.Warn("first");
    Wait(1001);
    inner->Answer(500);
    // second is not added to the batch being retried. first is sent three times, until the 400
    // ends it as invalid, and then second and third go together in the fourth request.
    log.Warn("second");
    Wait(30'001);
    inner->Fail(HttpServiceOfflineException());
    Wait(30'001);
    EXPECT_THAT(LastSent(), ElementsAre("Warn first×1"));
    inner->Answer(400);

    LoggerManager::GetLogger("Kelvane.CommonSdk.Any").Warn("third");
    Wait(1001);
    EXPECT_EQ(inner->sent.size(), 4u);
    EXPECT_THAT(LastSent(), ElementsAre("Warn second×1", "Warn third×1"));
}

TEST_F(LogUpload, WhatWasQueuedAtAPauseIsSentAfterTheNextStart) {
    log.Warn("in flight");
    stepped.app.Pause();
    stepped.app.Resume();
    Wait(1001);
    log.Warn("queued");
    stepped.app.Pause();
    // An entry that cannot be used must not hold up the others, and it is gone from the folder at
    // the end as well.
    WriteFile(folder / "Logger" / "damaged" / "entry", R"({"guid":"../../escape"})");
    // Both lists are emptied so that the next answer goes to the new writer's request, not the old
    // one's.
    inner->open.clear();
    inner->sent.clear();

    Start();
    // Stored batches are sent by Start itself, without a Wait, oldest first and one at a time.
    EXPECT_THAT(LastSent(), ElementsAre("Warn in flight×1"));
    inner->Answer(204);
    Wait(1001);
    EXPECT_THAT(LastSent(), ElementsAre("Warn queued×1"));
    inner->Answer(200);
    EXPECT_TRUE(IsEmptyDirectory(folder / "Logger"));
}

TEST_F(LogService, AnErrorReachesTheBackendWithTheContext) {
    Folders::SetRoot(testing::TempDir() + ToText(Uuid::Random()));
    TestBackend backend;
    LoggerManager::Instance().ClearWriters();
    HostCommonService::Init(
        CommonSettingsBuilder::Create("game").LogServiceEnable(true).LogServiceMinLogLevel(LogLevel::Error).Build());
    LoggerManager::GetLogger("Game").Error(std::make_exception_ptr(Error("cause")), "broken");
    Step(10);

    const std::vector<Dictionary> bodies = backend.Bodies("/logs/submit");
    ASSERT_EQ(bodies.size(), 1u);
    EXPECT_EQ(backend.Requests("/logs/submit")[0].path, "/logs/submit");
    EXPECT_EQ(bodies[0]["context"].AsDictionary()["store"], Value("android"));
    EXPECT_EQ(bodies[0]["logs"].AsList()[0].AsDictionary()["exception"], Value("cause"));
}

}
