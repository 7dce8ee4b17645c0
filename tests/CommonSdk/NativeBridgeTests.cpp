/*
 * Checks how requests to native code are matched with their answers. A request hands out a
 * callback key, and an answer is one text of the form key:status:payload, where 0 completes the
 * future with the payload and 1 fails it. Frames, messages and the clock are driven by hand, so
 * time-outs need no waiting. The last test covers an executor that has no native side.
 */
#include "CommonSdk/Executor/NativeExecutor.h"
#include "CommonSdk/SteppedExecutor.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Kelvane::CommonSdk {

namespace {

class NativeBridgeTest : public testing::Test {
protected:
    // Sends a request, passes in the answer (KEY stands for the callback key from the bridge) and returns the logged
    // lines.
    std::string LogOf(std::string answer) {
        // The limit is 100 ms and the clock starts at 1000, so a frame at 1101 finds an unanswered
        // request expired.
        future = bridge.ExecuteAsync(100, [this](const std::string &callbackKey) { key = callbackKey; });
        // The search resumes at the start of the inserted key. It still ends, because the key
        // holds only small hex digits and hyphens.
        for (size_t place = 0; (place = answer.find("KEY", place)) != std::string::npos;)
            answer.replace(place, 3, key);
        testing::internal::CaptureStderr();
        executor.app.ReceiveNativeMessage(answer);
        return testing::internal::GetCapturedStderr();
    }

    SteppedExecutor executor;
    NativeBridgeExecutor bridge{executor.executor, executor.app};
    std::string key;
    FuturePtr<INativeExecutor::Reply> future;
};

}

TEST_F(NativeBridgeTest, AnswersReachTheirRequest) {
    const struct {
        std::string message;
        std::string payload;
        bool fails = false;
    } cases[] = {
        {"KEY:0:", ""},
        {"KEY:0:{\"a\":1}", "{\"a\":1}"},
        {"KEY:0:b:1:c:0:d", "b:1:c:0:d"},
        {"KEY:0:first line\nsecond line", "first line"},
        {"noise:KEY:0:x", "x"},
        {"KEY:1:no such thing", "no such thing", true},
        {"KEY:1:", "", true},
    };
    for (const auto &[message, payload, fails] : cases) {
        EXPECT_EQ(LogOf(message), "");
        ASSERT_TRUE(future->IsDone()) << message;
        if (fails)
            EXPECT_EQ(MessageOf(future->Exception()), payload);
        else
            EXPECT_EQ(future->Get(), payload);
    }
    EXPECT_THAT(key, testing::MatchesRegex("[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}"));
    // If the answer had left the time-out running, it would expire here.
    executor.StepAt(2000);
    EXPECT_THROW(future->Get(0), NativeExecutorException);
    // The last case failed with an empty text, so an empty message shows that the time-out did not
    // replace it.
    EXPECT_EQ(MessageOf(future->Exception()), "");
}

TEST_F(NativeBridgeTest, OtherMessagesAreLoggedAndCompleteNothing) {
    // A second line is fine after a valid answer, but two answers in one text are refused as a
    // whole.
    for (const std::string message : {"", "KEY", "KEY:2:x", "KEY:0", ":0:x", "KEY:0:a\nKEY:0:b"}) {
        EXPECT_THAT(LogOf(message), testing::HasSubstr("Improperly formatted message from native code: "));
        EXPECT_FALSE(future->IsDone()) << message;
    }
    EXPECT_THAT(LogOf("other:0:x"), testing::HasSubstr("Native Function Key other does not exist!"));
    EXPECT_FALSE(future->IsDone());
}

TEST_F(NativeBridgeTest, ARequestEndsOnce) {
    future = bridge.ExecuteAsync(100, [this](const std::string &callbackKey) { key = callbackKey; });
    executor.StepAt(1101);
    EXPECT_EQ(MessageOf(future->Exception()), "The native request timed out!");
    testing::internal::CaptureStderr();
    executor.app.ReceiveNativeMessage(key + ":0:late");
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr(key + " does not exist!"));

    // An error thrown while the request is being sent ends up in the future instead of leaving
    // ExecuteAsync.
    future = bridge.ExecuteAsync(100, [](const std::string &) { throw Error("E"); });
    EXPECT_EQ(MessageOf(future->Exception()), "E");
}

TEST_F(NativeBridgeTest, JsonAnswersAreRead) {
    const auto ask = [this](const std::string &payload) {
        // The answer comes in before ExecuteAsync has returned, so the key must be registered
        // before the callback runs.
        return ExecuteAsync<int>(bridge, 100, [this, payload](const std::string &callbackKey) {
            executor.app.ReceiveNativeMessage(callbackKey + ":0:" + payload);
        });
    };
    EXPECT_EQ(ask("12")->Get(0), 12);
    EXPECT_THROW(ask("{")->Get(0), FormatError);
}

TEST_F(NativeBridgeTest, WithoutANativeSideNothingRuns) {
    NativeExecutor none(executor.executor);
    const auto five = [] { return 5; };
    EXPECT_EQ(bridge.Execute(five), 5);
    // Without a native side the function is not run and the result is a value-initialized int.
    EXPECT_EQ(none.Execute(five), 0);
    EXPECT_EQ(none.ExecuteAsync(100, [](const std::string &) { FAIL(); })->Get(0), std::nullopt);
}

}
