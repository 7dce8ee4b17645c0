/*
 * Checks when feature bundles are loaded, who gets the answers and what happens after a failed
 * download. The fixture serves two downloadable bundles and records each state change as a short
 * text. A test then builds the service through Start, dispatches FeaturesMayLoad to let loading
 * begin, and steps frames so that downloads and callbacks can run.
 */
#include "Engine/Assets/FeatureService.h"

#include "Engine/Assets/BundleFixture.h"
#include "Engine/TestClient.h"
#include "GameServices/persist/NullPersistence.h"

namespace Norvex {

using testing::ElementsAre;

namespace {

struct FeaturesMayLoad : ContextlessEvent {
    static void Describe(TypeDescription<FeaturesMayLoad> type) {}
};
struct OvenFeature : IFeature {
    static void Describe(TypeDescription<OvenFeature> type) {}
};
struct SnowFeature : IFeature {
    static void Describe(TypeDescription<SnowFeature> type) {}
};

// The bundle "oven" is built in; "snow" and "ice" are downloads.
struct FeatureServiceTest : BundleFixture {
    FeatureServiceTest() {
        std::filesystem::create_directory(ContentLoader::Current().Root() / "oven");
        Restart();
        Configure({{"b", Dictionary{{"snow", Serve("snow", {{"a.txt", "snow"}})},
                                    {"ice", Serve("ice", {{"a.txt", "ice"}})}}}});
        services.BindInstance<gs::Client>(client);
        Services::Event()->AddEventHandler<FeatureService::FeatureStateChangeEvent>(
            [this](const FeatureService::FeatureStateChangeEvent &event) {
                // Bundle, old status, new status: "snow 2>1" means that snow went from status 2 to
                // status 1.
                changes.push_back(Format("{0} {1}>{2}{3}", event.CurrentState->AssetBundle, event.previousStatus,
                                         event.CurrentState->Status, event.IsFromConstruction ? " at the start" : ""));
            });
    }
    // Builds the service only now, after the handler above is registered, so that changes made
    // during construction are recorded too. Must be called before features is used.
    void Start(bool loadsIceUnasked) {
        features.emplace(FeatureService::Config{
            &Type::Of<FeaturesMayLoad>(),
            {{&Type::Of<OvenFeature>(), "oven"}, {nullptr, "misspelt"}, {&Type::Of<SnowFeature>(), "snow"}},
            {{"skating", "ice", loadsIceUnasked}}});
    }

    gs::persist::NullPersistence persistence;
    const std::shared_ptr<TestClient> client = std::make_shared<TestClient>(persistence);
    std::optional<FeatureService> features;
    std::vector<std::string> changes;
};

}

DESCRIBED_TYPE(FeaturesMayLoad, "Tests.FeaturesMayLoad")
DESCRIBED_TYPE(OvenFeature, "Tests.OvenFeature")
DESCRIBED_TYPE(SnowFeature, "Tests.SnowFeature")

TEST_F(FeatureServiceTest, LoadsWaitForTheStartEventAndShareOneDownload) {
    Start(true);
    std::vector<SnowFeature *> answers;
    // Both requests come before the start event. They have to be kept, and later answered with the
    // same feature from one download.
    for (int i = 0; i < 2; ++i)
        features->LoadFeature<SnowFeature>([&](SnowFeature *feature) { answers.push_back(feature); });
    // Even the built-in bundle isn't there at once; it takes a few frames, but no start event.
    EXPECT_FALSE(features->GetFeature<OvenFeature>());
    Step(3);
    EXPECT_TRUE(features->GetFeature<OvenFeature>());
    EXPECT_THAT(Downloads(), testing::IsEmpty());

    Services::Event()->Dispatch<FeaturesMayLoad>();
    Step(5);
    SnowFeature *snow = features->GetFeature<SnowFeature>();
    EXPECT_TRUE(snow && features->AreBundlesReady({"skating"}, false));
    EXPECT_THAT(answers, ElementsAre(snow, snow));
    EXPECT_EQ(Downloads().size(), 2u);
    // Oven goes straight from 0 to 1, while the downloads pass through 2. Nobody asked for ice: it
    // is loaded because Start was given true.
    EXPECT_THAT(changes, ElementsAre("oven 0>1 at the start", "ice 0>2", "snow 0>2", "ice 2>1", "snow 2>1"));
    EXPECT_THROW(features->GetFeatureStatus<IFeature>(), MissingKeyError);
}

TEST_F(FeatureServiceTest, AFailureIsAnsweredAndTriedAgainAfterHalfAMinuteWithAConnection) {
    Start(false);
    Services::Event()->Dispatch<FeaturesMayLoad>();
    // Lets the given time pass in frames of 100 ms, so 31 seconds are 310 frames, then asks for
    // the bundle. If no answer has come after four more frames, value() throws instead of passing
    // off a missing answer as false.
    const auto loadAfter = [&](int seconds) {
        Step(seconds * 10, TimeSpan::FromMilliseconds(100));
        std::optional<bool> answer;
        features->LoadBundleOnlyFeature("skating", [&](bool isReady) { answer = isReady; });
        Step(4);
        return answer.value();
    };
    client->SetConnected(false);
    EXPECT_FALSE(loadAfter(0));
    EXPECT_FALSE(loadAfter(31));
    client->SetConnected(true);
    backend.AddFault("/cdn/", StandIns::Fault::Status(503));
    EXPECT_FALSE(loadAfter(0));
    EXPECT_FALSE(loadAfter(29));
    // One request in all: the attempts without a connection sent none, and 29 seconds after the
    // 503 it was too early for another. Two more seconds pass the half minute.
    EXPECT_EQ(Downloads().size(), 1u);
    EXPECT_TRUE(loadAfter(2));

    // The unknown name makes the whole answer false although skating is ready, and the error lists
    // just the unknown one.
    EXPECT_FALSE(features->AreBundlesReady({"flying", "skating"}, true));
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("Failed to download"), testing::HasSubstr("[flying]")));
}

}
