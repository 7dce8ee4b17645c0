/*
 * Exercises the parts that report on the device: storage sizes, pause state, network state,
 * country code, identifiers and access time support. Native sides are replaced by small structs
 * that count their questions, and time limits are checked with a manual clock. Some tests touch
 * state outside themselves, such as LC_ALL or a temporary folder, so they end by setting or
 * clearing it again.
 */
#include "CommonSdk/Platform/AppStateMonitor.h"
#include "CommonSdk/Platform/CountryCodeProvider.h"
#include "CommonSdk/Platform/NetworkState.h"
#include "CommonSdk/Platform/PlatformIdentifiers.h"
#include "CommonSdk/Platform/Storage.h"
#include "CommonSdk/Platform/StorageValue.h"
#include "Foundation/Files.h"

#include "CommonSdk/SteppedExecutor.h"

#include <gmock/gmock.h>

namespace Kelvane::CommonSdk {

using testing::ElementsAre;

TEST(StorageValue, KnowsItsUnits) {
    // The constructor takes bytes, so 1500000 reads as 1.5 MB, while SetValue counts in the
    // value's own unit: 2 KiB are 2048 bytes.
    DecimalStorageValue decimal(1'500'000, DecimalStorageUnits::MB);
    EXPECT_EQ(decimal.Value(), 1.5);
    EXPECT_EQ(decimal.As(DecimalStorageUnits::KB), 1500);
    BinaryStorageValue binary(0, BinaryStorageUnits::KiB);
    binary.SetValue(2);
    EXPECT_EQ(binary.UnsignedBytes(), 2048u);
}

TEST(AppStateMonitor, FollowsTheApp) {
    CommonAppBehavior app;
    AppStateMonitor monitor(app);
    std::vector<bool> states;
    monitor.AppStateHandler.Add([&](const AppStateMonitor &, AppState state) { states.push_back(state.paused); });
    EXPECT_FALSE(monitor.State().paused);
    app.Pause();
    EXPECT_TRUE(monitor.State().paused);
    app.Resume();
    EXPECT_THAT(states, ElementsAre(true, false));
}

namespace {

struct Network : testing::Test {
    Network() {
        isReachable = true;
        state.OnNetworkStateChange.Add([this](bool online) { changes.push_back(online); });
    }

    void FailAfter(double seconds) {
        clock.Advance(TimeSpan::FromSeconds(seconds));
        state.NetworkFailed();
    }

    // Static because the lambda given to state captures nothing, and therefore set again in the
    // constructor for each test.
    static inline bool isReachable;
    ManualClock clock;
    // Five failures within 10 seconds mean offline. After more than 60 seconds the lambda is asked
    // whether the network is back.
    NetworkState state{5, TimeSpan::FromSeconds(10), TimeSpan::FromSeconds(60), TimeFunctions::Instance(),
                       [] { return isReachable; }};
    std::vector<bool> changes;
};

}

TEST_F(Network, GoesOfflineAfterManyFailuresAndComesBackWhenAsked) {
    EXPECT_TRUE(state.Online());
    for (int i = 0; i < 4; ++i)
        FailAfter(2.5);
    EXPECT_TRUE(state.Online());
    FailAfter(2.5); // The first failure is exactly as old as the window is long.
    EXPECT_FALSE(state.Online());
    // A further failure while offline is not reported again. The leading true is the first online
    // state, which counts as a change.
    FailAfter(0);
    EXPECT_THAT(changes, ElementsAre(true, false));

    clock.Advance(TimeSpan::FromSeconds(60));
    EXPECT_FALSE(state.Online());
    clock.Advance(TimeSpan::FromMilliseconds(1));
    // A failed attempt does not start the 60 seconds anew: the next question, with the clock
    // unmoved, already brings the network back.
    isReachable = false;
    EXPECT_FALSE(state.Online());
    isReachable = true;
    EXPECT_TRUE(state.Online());
    EXPECT_THAT(changes, ElementsAre(true, false, true));
}

TEST_F(Network, BearsFailuresThatAreFarApart) {
    EXPECT_TRUE(state.Online());
    // Five failures in a row span 4 * 2.6 = 10.4 seconds here, just over the window of 10.
    for (int i = 0; i < 20; ++i)
        FailAfter(2.6);
    EXPECT_TRUE(state.Online());
}

TEST(CountryCodeProvider, AsksTheDeviceOnceAndThenTheRuntime) {
    struct Device : INativeCountryCode {
        explicit Device(std::optional<std::string> answer) : answer(std::move(answer)) {}
        std::optional<std::string> CountryCode() override {
            ++questions;
            return answer;
        }
        std::optional<std::string> answer;
        int questions = 0;
    };
    // An empty text is an answer too, so it is kept and the device is not asked again. With
    // nullopt the locale decides instead.
    const auto device = std::make_shared<Device>("");
    CountryCodeProvider provider(device);
    EXPECT_EQ(provider.CountryCode(), "");
    provider.CountryCode();
    EXPECT_EQ(device->questions, 1);

    const char *before = std::getenv("LC_ALL");
    // Copied because setenv may invalidate the text that getenv returned.
    const std::string saved = before ? before : "";
    setenv("LC_ALL", "de_CH.UTF-8@euro", 1);
    EXPECT_EQ(CountryCodeProvider(std::make_shared<Device>(std::nullopt)).CountryCode(), "CH");
    setenv("LC_ALL", saved.c_str(), 1);
}

TEST(PlatformIdentifiers, AreAskedForOncePerRefresh) {
    EXPECT_EQ(DeviceId::Create(DeviceIdType::AndroidId, ""), DeviceId());
    EXPECT_EQ(DeviceId::Create(DeviceIdType::Unknown, "x"), DeviceId());
    EXPECT_EQ(DeviceId::Create(DeviceIdType::AndroidId, "x").ToString(), R"({"Type":"AndroidId","Id":"x"})");

    struct Device : UnknownPlatformIdentifiersNative {
        // The return type is qualified because the method of the same name hides it inside the
        // struct.
        CommonSdk::AdvertisingId AdvertisingId() override {
            return CommonSdk::AdvertisingId::Create(AdvertisingIdType::GoogleAdvertisingId, ToText(++questions));
        }
        int questions = 0;
    };
    SteppedExecutor executor;
    PlatformIdentifiersFactory factory(std::make_shared<Device>(), executor.executor);
    int changes = 0;
    factory.IdentifiersChanged.Add([&] { ++changes; });
    EXPECT_EQ(factory.GetPlatformIdentifiers()->Get().advertisingId.id, "1");
    EXPECT_EQ(factory.GetPlatformIdentifiers()->Get().advertisingId.id, "1");
    factory.Refresh();
    EXPECT_EQ(factory.GetPlatformIdentifiers()->Get().advertisingId.id, "2");
    EXPECT_EQ(changes, 1);
}

TEST(Storage, MeasuresTheFileSystemAndTriesItsAccessTimes) {
    const std::filesystem::path folder = testing::TempDir() + "CommonSdkStorage";
    std::filesystem::remove_all(folder);
    SteppedExecutor executor;
    Storage storage(folder / "data", executor.executor);
    EXPECT_GT(storage.Free(), 0);
    EXPECT_GE(storage.Total(), storage.Free());

    const FuturePtr<bool> failing = storage.AccessTimeSupport();
    EXPECT_EQ(storage.AccessTimeSupport(), failing);
    // Taking the folder away makes the running check fail. The clock starts at 1000, so the two
    // frames come 1501 and 1502 ms later.
    std::filesystem::remove_all(folder / "data");
    executor.StepAt(1000 + 1501);
    executor.StepAt(1000 + 1502);
    EXPECT_THROW(failing->Get(0), FileError);

    // A failure is not kept, so this call starts a new check, whereas a success is handed out
    // again below.
    const FuturePtr<bool> repeated = storage.AccessTimeSupport();
    executor.StepAt(10000);
    executor.StepAt(10001);
    EXPECT_TRUE(repeated->IsDone());
    // The result itself is left open, since it depends on how the file system keeps access times.
    EXPECT_FALSE(repeated->Exception());
    EXPECT_EQ(storage.AccessTimeSupport(), repeated);
    EXPECT_TRUE(IsEmptyDirectory(folder));

    // With a file in place of the folder the answer is false at once, without a frame.
    WriteFile(folder / "file", "");
    EXPECT_FALSE(Storage(folder / "file", executor.executor).AccessTimeSupport()->Get(0));
    std::filesystem::remove_all(folder);
}

}
